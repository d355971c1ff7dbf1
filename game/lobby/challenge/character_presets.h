#pragma once
#include "engine/scene/assets.h"
#include "engine/scene/scene.h"

namespace player_data {
class MainCharacterData;
}

namespace live {
using namespace engine;
using player_data::MainCharacterData;

// The heroes who fight the daily challenge, one for each class, as the cloud would keep them.
class CharacterPresets : public Component {
    RECORD(CharacterPresets, Component)
    FIELD(Ref<TextAsset>, character1Source);
    FIELD(Ref<TextAsset>, character2Source);
    FIELD(Ref<TextAsset>, character3Source);
    FIELD(Ref<TextAsset>, character4Source);
    static constexpr const char* path = "Config/Presets/Challenge/CharacterPresets";

    Ref<MainCharacterData> GetCharacterData(int groupId) const;  // the first for a class without one
    static Ref<MainCharacterData> Convert(const Ref<TextAsset>& source);
};

// Gives a preset the name, the controls, the equipped skills and the looks of the hero who enters.
class ChallengeCharacterGenerator {
public:
    explicit ChallengeCharacterGenerator(const MainCharacterData& source) : source(source) {}
    Ref<MainCharacterData> Generate(const Ref<MainCharacterData>& target) const;

private:
    void TransferSkills(MainCharacterData& target) const;
    void TransferLooks(MainCharacterData& target) const;
    const MainCharacterData& source;
};

}
