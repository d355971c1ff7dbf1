#pragma once
#include "engine/core/ref.h"
#include <string>
#include <vector>

namespace engine {

// A file with many resources, packed by tools/asset_builder/pack.py. From its opening to the end of the program
// they stand in place of the shipped ones of the same paths; what was loaded before stays as it is.
class AssetBundle : public Object {
public:
    static Ref<AssetBundle> Open(const std::string& file);  // raises when it can't be read
    std::vector<std::string> paths;
};

}
