#pragma once
#include "game/app/time_engines.h"
#include "game/records/user_data.h"

namespace player_data {

// Keeps the account on the device: one file and two backups that follow it after 5 and 60 seconds.
// A file is always one whole save, and none that can't be read is overwritten or deleted: it is moved aside.
class SaveAndLoadDataController : public Object, public app::SimTimeObserver {
public:
    void Save() { time = 2; }                   // soon: requests close together make one write
    void ForceSave();                           // now; on pause and quit too
    void OnSimTime(std::uint32_t dt) override;  // in dungeons time stands still for saves

    bool HasUserData() const;
    Ref<UserData> LoadUserData();  // raises when no file can be read
    void SetTarget(Ref<UserData> record) { target = std::move(record); }

    static std::string FilePath();  // of an old release, only read
    static std::string FilePath2();
    static std::string BackupPath(int index);

    // The text of a save file and back.
    static std::string ToText(const Ref<UserData>& record);
    static Ref<UserData> FromText(std::string_view text, std::string_view source = {});

private:
    void SaveFile(const std::string& path);

    Ref<UserData> target;
    float time = 0;                // above 0: a write is due
    float timeBackup[2] = {0, 0};  // below 0: idle
};

}
