#pragma once
#include "engine/core/describe.h"
#include "game/app/time_engines.h"
#include "engine/core/callback.h"

namespace player_data {
using namespace engine;

class UserData;

// Keeps the account on the device: one file and two backups that follow it after 5 and 60 seconds.
// A file is always one whole save. One that is damaged is moved aside, and one that can't be reached is left alone.
class SaveAndLoadDataController : public Object, public app::SimTimeObserver {
public:
    // Both raise when a file or its folder can't be reached; loading also when no file holds a playable account.
    bool HasUserData() const;
    Ref<UserData> LoadUserData();
    void SetTarget(const Ref<UserData>& record);

    // Backups are written only of a target that passed the validation. For a loaded one that failed it, the older
    // files are handed to `validate`, which raises for those that fail too; false when none is left.
    void SetValidated();
    bool FallBack(FunctionRef<void(const Ref<UserData>&)> validate);

    void Save() { time = 2; }                   // soon: requests close together make one write, but not for long
    bool ForceSave();                           // now; on pause and quit too. One that fails is tried again
    bool TrySaving();                           // false on a full disk, of which the caller tells, not onCannotSave
    void OnSimTime(std::uint32_t dt) override;  // in dungeons time stands still for saves
    CallbackList<> onCannotSave;                // once for a run of failed writes, when a screen can show it

    static std::string FilePath();   // of an old release, only read
    static std::string FilePath2();  // the save
    static std::string BackupPath(int index);

    // The text of a save file and back. Errors quote nothing of it.
    static std::string ToText(const Ref<UserData>& record);
    static Ref<UserData> FromText(std::string_view text, std::string_view source = {});

private:
    void SaveFile(const std::string& path);
    void WriteWhenDue(float seconds);
    void CountDownBackups(float seconds);
    Ref<UserData> LoadLegacyFile();

    Ref<UserData> target;
    std::string loadedFrom;  // the file of an account that still awaits its validation
    bool validated = false;
    bool failing = false;
    bool failureUntold = false;
    float time = 0;                // above 0: a write is due
    float postponed = 0;           // for so long, by further requests
    float timeBackup[2] = {0, 0};  // below 0: idle
};

// What all the game calls once it has changed the account. Where none is kept, as in a single test, nothing happens.
void SaveSoon();
bool SaveNow();  // whether it is on the disk

}
