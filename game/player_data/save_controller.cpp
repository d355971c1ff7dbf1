/*
 * Keeps the account on disk and finds the newest playable copy of it at the start. A request to
 * save only sets a timer; OnSimTime counts it down and ForceSave writes the main file, which in
 * turn starts the idle backup timers. The backups wait for SetValidated, so an account that loads
 * but fails its later checks can't replace an older good file. Loading goes through the files from
 * new to old, and FallBack resumes that walk after the file whose account was refused.
 */
#include "game/player_data/save_controller.h"
#include "engine/io/files.h"
#include "engine/core/json.h"
#include "game/app/game_static_data.h"
#include "game/app/service.h"
#include "engine/core/guard.h"
#include "game/records/user_data.h"
#include "game/app/time_utils.h"

namespace player_data {

// Seconds by backup index, counted from the first successful save after that backup fell idle;
// later saves don't start the count again.
static constexpr float backupDelay[2] = {5, 60};
static constexpr float retryDelay = 10;
static constexpr float longestPostponed = 15;  // a player who enhances and sells without a rest would lose all of it

std::string SaveAndLoadDataController::FilePath() { return files::Persistent() + "/playerInfo.data"; }
std::string SaveAndLoadDataController::FilePath2() { return files::Persistent() + "/data/playerInfo2.data"; }
std::string SaveAndLoadDataController::BackupPath(int index) {
    return fmt::format("{}/data/playerInfo{}.data", files::Persistent(), index + 3);
}

// Writes the mark, then the record's JSON as one quoted JSON string. The text is filled with
// quotes at its exact length, so the closing one is already there. With {"a":1}, 7 characters and
// 2 escapes plus 2 quotes make 11 after the mark. Escaping just quotes and backslashes is enough
// as long as the JSON is printable ASCII.
std::string SaveAndLoadDataController::ToText(const Ref<UserData>& record) {
    const std::string plain = json::From(record, false);  // printable ASCII
    auto escaped = [](char c) { return c == '"' || c == '\\'; };
    std::string text(
        files::mark.size() + plain.size() + std::size_t(std::count_if(plain.begin(), plain.end(), escaped)) + 2, '"');
    char* to = std::copy(files::mark.begin(), files::mark.end(), text.data()) + 1;
    // The backslash is written each time, but the position moves past it only for a character that
    // needs it; otherwise the character overwrites it.
    for (char c : plain) {  // without a branch: every seventh letter is a quote
        *to = '\\';
        to += escaped(c);
        *to++ = c;
    }
    return text;
}

// The reader's own messages quote keys and numbers, which must not reach logs and crash reports.
static Ref<UserData> ReadQuietly(std::string_view source, FunctionRef<std::string()> recordText) {
    Ref<UserData> record;
    try {
        // recordText runs inside the try as well, so its errors are replaced by the neutral
        // message below. A JSON null raises too, so callers get a record they can dereference.
        record = json::To<Ref<UserData>>(recordText());
    } catch (const Error&) {
    }
    if (!record) Raise(ErrorKind::BadData, fmt::format("{}: no readable account in it", source));
    return record;
}

Ref<UserData> SaveAndLoadDataController::FromText(std::string_view text, std::string_view source) {
    return ReadQuietly(source, [&] { return json::To<std::string>(text); });
}

// ---- Writing

void SaveAndLoadDataController::SetTarget(const Ref<UserData>& record) {
    target = record;
    // A new target has to earn its backups again, whatever the one before it had passed.
    validated = false;
}

void SaveAndLoadDataController::SetValidated() {
    validated = true;
    // With no path remembered, FallBack finds nothing to start from and returns false.
    loadedFrom.clear();
}

void SaveAndLoadDataController::SaveFile(const std::string& path) {
    target->lasTimePlayed = app::TimeUtils::CurrentTimeInSecond();
    files::Write(path, ToText(target));
}

bool SaveAndLoadDataController::ForceSave() {
    if (!target) return false;
    try {
        SaveFile(FilePath2());
    } catch (const std::exception& error) {
        LogError("the game can't be saved: {}", ErrorText(error));
        // Only the first failure of a run sets failureUntold; the retries every 10 seconds stay
        // silent until a write succeeds.
        if (!std::exchange(failing, true)) failureUntold = true;
        time = retryDelay;
        return false;
    }
    failing = false;
    failureUntold = false;
    // A backup that is already counting keeps its time, or frequent saves would put it off
    // forever.
    for (int i = 0; i < 2; ++i)
        if (timeBackup[i] < 0) timeBackup[i] = backupDelay[i];
    return true;
}

// Reads the failing flag and not ForceSave's result, which is also false when there is no target.
bool SaveAndLoadDataController::TrySaving() {
    ForceSave();
    failureUntold = false;
    return !failing;
}

void SaveAndLoadDataController::OnSimTime(std::uint32_t dt) {
    auto& session = app::Session();
    if (session && session->GetCurrentScene() == "Dungeon") return;
    const float seconds = float(dt) / 1000;
    if (time > 0) WriteWhenDue(seconds);
    if (validated) CountDownBackups(seconds);
    const bool isLoading = session && session->IsInLoadingScene();
    // While a scene loads, the exchange isn't reached, so the message stays pending for a later
    // tick.
    if (!isLoading && std::exchange(failureUntold, false)) onCannotSave();
}

void SaveAndLoadDataController::WriteWhenDue(float seconds) {
    time -= seconds;
    postponed += seconds;
    // Each request sets the time back to 2 seconds, so a request every second would never let it
    // run out; after 15 seconds the write happens anyway. The rest of the time keeps running and
    // brings one more write for the latest changes.
    if (time > 0 && postponed < longestPostponed) return;
    postponed = 0;
    ForceSave();
}

void SaveAndLoadDataController::CountDownBackups(float seconds) {
    for (int i = 0; i < 2; ++i) {
        // The subtraction that takes the timer below 0 triggers the write and also leaves it idle
        // until the next successful ForceSave. Both timers begin at 0, so the first tick after
        // validation that has a target writes both backups.
        if (timeBackup[i] < 0 || (timeBackup[i] -= seconds) >= 0 || !target) continue;
        Guard(LogLevel::Error, "backup " + std::to_string(i + 1), [&] { SaveFile(BackupPath(i)); });
    }
}

void SaveSoon() {
    if (auto& saves = app::Service::Get<SaveAndLoadDataController>()) saves->Save();
}
bool SaveNow() {
    auto& saves = app::Service::Get<SaveAndLoadDataController>();
    return saves && saves->ForceSave();
}

// ---- Reading

static std::vector<std::string> NewestFirst() {
    using Saves = SaveAndLoadDataController;
    // LoadUserData and FallBack both rely on this order: a later entry counts as older.
    return {Saves::FilePath2(), Saves::BackupPath(0), Saves::BackupPath(1)};
}

static Ref<UserData> Playable(Ref<UserData> account, const std::string& path) {
    const std::string flaw = account->FindFlaw();
    if (!flaw.empty()) Raise(ErrorKind::BadData, fmt::format("{}: {}", path, flaw));
    return account;
}

// So that neither this start nor the next stumbles over it again.
static void PutAside(const std::string& path) {
    Guard(LogLevel::Error, [&] { LogError("the unusable save is kept in {}", files::MoveAside(path)); });
}

// Looks only for files, not at what they hold, so LoadUserData can still raise after a true.
bool SaveAndLoadDataController::HasUserData() const {
    for (auto& path : NewestFirst())
        if (!files::IsMissing(path)) return true;
    return !files::IsMissing(FilePath());
}

Ref<UserData> SaveAndLoadDataController::LoadUserData() {
    std::exception_ptr firstError;
    std::vector<std::string> damaged;
    Ref<UserData> account;
    for (auto& path : NewestFirst()) {
        if (files::IsMissing(path)) continue;
        const std::string text = files::ReadText(path);  // its error is no damage, and ends the search
        try {
            account = Playable(FromText(text, path), path);
            loadedFrom = path;
            break;
        } catch (const std::exception& error) {
            LogError("{}", error.what());
            damaged.push_back(path);
            if (!firstError) firstError = std::current_exception();
        }
    }
    // Reached only if each read went through. An error from ReadText leaves before this, and then
    // even the files found damaged stay in place.
    for (auto& path : damaged) PutAside(path);
    if (account) return account;
    if (firstError) std::rethrow_exception(firstError);  // an old release's file is for the next start
    return LoadLegacyFile();
}

Ref<UserData> SaveAndLoadDataController::LoadLegacyFile() {
    const std::string path = FilePath();
    if (files::IsMissing(path)) Raise(ErrorKind::InvalidOperation, "Not found file data");
    const std::string bytes = files::Read(path);
    try {
        // The account becomes the target here because the Save below has to write it to the new
        // file, which the next start finds first.
        SetTarget(Playable(ReadQuietly(path, [&] { return files::Unframe(bytes); }), path));
    } catch (const std::exception&) {
        PutAside(path);
        throw;
    }
    Save();
    return target;
}

// If the main file was refused and the first backup fails too, but the second passes, the first
// two are put aside. If none passes, all of them stay where they are.
bool SaveAndLoadDataController::FallBack(FunctionRef<void(const Ref<UserData>&)> validate) {
    const auto paths = NewestFirst();
    const auto failed = std::find(paths.begin(), paths.end(), loadedFrom);
    if (failed == paths.end()) return false;
    for (auto older = std::next(failed); older != paths.end(); ++older) {
        if (files::IsMissing(*older)) continue;
        const std::string text = files::ReadText(*older);
        try {
            validate(Playable(FromText(text, *older), *older));
        } catch (const std::exception& error) {
            LogError("{}", ErrorText(error));
            continue;
        }
        // Only now is it certain that the fault lay in those files and not in the game.
        for (auto path = failed; path != older; ++path)
            if (files::Exists(*path)) PutAside(*path);
        // Writes whatever target holds by now, so the main file exists again at once.
        ForceSave();
        return true;
    }
    return false;
}

}
