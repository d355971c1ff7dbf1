#include "game/player_data/save_controller.h"
#include "engine/io/files.h"
#include "engine/core/json.h"
#include "game/app/game_static_data.h"
#include "game/app/service.h"
#include "game/app/time_utils.h"

namespace player_data {

static constexpr float backupDelay[2] = {5, 60};

std::string SaveAndLoadDataController::FilePath() { return files::Persistent() + "/playerInfo.data"; }
std::string SaveAndLoadDataController::FilePath2() { return files::Persistent() + "/data/playerInfo2.data"; }
std::string SaveAndLoadDataController::BackupPath(int index) {
    return fmt::format("{}/data/playerInfo{}.data", files::Persistent(), index + 3);
}

std::string SaveAndLoadDataController::ToText(const Ref<UserData>& record) {
    const std::string plain = json::From(record, false);  // printable ASCII
    auto escaped = [](char c) { return c == '"' || c == '\\'; };
    std::string text(
        files::mark.size() + plain.size() + std::size_t(std::count_if(plain.begin(), plain.end(), escaped)) + 2, '"');
    char* to = std::copy(files::mark.begin(), files::mark.end(), text.data()) + 1;
    for (char c : plain) {
        *to = '\\';
        to += escaped(c);
        *to++ = c;
    }  // no branch: every seventh letter is a quote
    return text;
}
static Ref<UserData> ReadRecord(std::string_view plain, std::string_view source) {
    auto record = json::To<Ref<UserData>>(plain, source);
    if (!record) Raise(ErrorKind::BadData, fmt::format("{}: no account in it", source));
    return record;
}
Ref<UserData> SaveAndLoadDataController::FromText(std::string_view text, std::string_view source) {
    return ReadRecord(json::To<std::string>(text, source), source);
}

void SaveAndLoadDataController::SaveFile(const std::string& path) {
    target->lasTimePlayed = app::TimeUtils::CurrentTimeInSecond();
    files::Write(path, ToText(target));
}
void SaveAndLoadDataController::ForceSave() {
    if (!target) return;
    try {
        SaveFile(FilePath2());
        for (int i = 0; i < 2; ++i)
            if (timeBackup[i] < 0) timeBackup[i] = backupDelay[i];
    } catch (const std::exception& error) {
        LogError("the game can't be saved: {}", ErrorText(error));
    }
}

void SaveAndLoadDataController::OnSimTime(std::uint32_t dt) {
    if (auto& state = app::Service::Get<app::GameStaticData>(); state && state->GetCurrentScene() == "Dungeon") return;
    const float seconds = float(dt) / 1000;
    if (time > 0 && (time -= seconds) <= 0) ForceSave();
    for (int i = 0; i < 2; ++i) {
        if (timeBackup[i] < 0 || (timeBackup[i] -= seconds) >= 0 || !target) continue;
        try {
            SaveFile(BackupPath(i));
        } catch (const std::exception& error) {
            LogError("backup {}: {}", i + 1, ErrorText(error));
        }
    }
}

bool SaveAndLoadDataController::HasUserData() const {
    for (auto& path : {FilePath2(), BackupPath(0), BackupPath(1), FilePath()})
        if (files::Exists(path)) return true;
    return false;
}

Ref<UserData> SaveAndLoadDataController::LoadUserData() {
    std::exception_ptr first;
    // Newest first. What can't be read goes aside, so that neither this start nor the next stumbles over it again.
    for (auto& path : {FilePath2(), BackupPath(0), BackupPath(1), FilePath()}) {
        if (!files::Exists(path)) continue;
        try {
            if (path != FilePath()) return FromText(files::ReadText(path), path);
            if (first) break;  // the older game is for the next start, after this one has told what is wrong
            target = ReadRecord(files::Unframe(files::Read(path)), path);
            Save();
            return target;
        } catch (const std::exception& error) {
            if (!first) first = std::current_exception();
            LogError("{}", ErrorText(error));
            LogError("the unreadable save is kept in {}", files::MoveAside(path));
        }
    }
    if (first) std::rethrow_exception(first);
    Raise(ErrorKind::InvalidOperation, "Not found file data");
}

}
