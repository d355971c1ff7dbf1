#pragma once
#include "engine/core/describe.h"

// The backend's database hands back an object whose keys are all small whole numbers as a list, which no map can be
// read from. So records that go there have "_" behind every key of their maps. Both walks change a record in place,
// which must share nothing with itself: make a copy first.
namespace player_data {
using namespace engine;

class Appender : public Object {
public:
    template <class T>
    void AppendPostfixToDictionaryKeys(T& record) {  // raises on a map that isn't known to the walk
        Walk(TypeOf<T>(), &record);
    }

private:
    static void Walk(const Type* type, void* record);
};

void RemovePostfixFromDictionaryKeys(const Type* type, void* record);
template <class T>
void RemovePostfixFromDictionaryKeys(T& record) {
    RemovePostfixFromDictionaryKeys(TypeOf<T>(), &record);
}

}
