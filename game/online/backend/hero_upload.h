#pragma once
#include "game/app/time_engines.h"
#include "game/online/backend/character_storage.h"

namespace online {

// Keeps the copy of a hero fresh that other players meet. A feature that stores copies of its own derives from this.
class AutoSaveCharacterData : public Object, public app::SimTimeObserver {
public:
    void Enable(const Ref<MainCharacterData>& hero);  // the first copy goes out after a second
    void Follow(const Ref<MainCharacterData>& hero);  // enables it, unless it has him as he is
    void UpdateCooldown(float seconds) { delay = seconds; }
    void OnSimTime(std::uint32_t milliseconds) override;

protected:
    virtual Ref<MainCharacterDataStorage> Storage() const = 0;
    virtual void OnSaved() {}

private:
    Ref<MainCharacterData> mainCharacterData;
    bool isEnabled = false;
    float time = 1800, delay = 3600;
    std::string copied;  // his state in the last copy
    int copiedDuelTime = 0;
};

}
