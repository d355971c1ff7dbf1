/*
 * Runs the game in this process or a child, drives its clock frame by frame and turns failures
 * into printed lines and a result. A start goes through StartGame, the play's frames and EndGame;
 * errors from the log are gathered and raised at the end of a frame. The clock and the place lie
 * in memory shared with the parent, so they outlive a killed child and the next start goes on from
 * them. HandOver, SetClock and TakeUpSave change what a start reads, so they belong between two
 * starts.
 */
#include "tests/runner/game.h"
#include "engine/core/date.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/io/backend.h"
#include "engine/io/device.h"
#include "engine/io/files.h"
#include "engine/io/input.h"
#include "engine/io/preferences.h"
#include "engine/io/reminders.h"
#include "engine/io/web.h"
#include "engine/render/screen.h"
#include "engine/scene/loop.h"
#include "engine/scene/scenes.h"
#include "game/app/build_config.h"
#include "game/app/chance.h"
#include "game/app/game_static_data.h"
#include "game/app/localization.h"
#include "game/online/backend/connection.h"
#include "game/records/preference_store.h"
#include "tests/runner/friends.h"
#include <climits>
#include <csignal>
#include <cstring>
#include <filesystem>
#include <fmt/format.h>
#include <sodium.h>
#include <spdlog/spdlog.h>
#include <sys/inotify.h>
#include <sys/mman.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

namespace runner {
namespace {

using namespace engine;

// The error lines of the log, and those among them that were announced.
class ErrorWatch {
public:
    void Expect(std::string part) { expected.push_back({std::move(part)}); }

    // One line may fulfil several announcements, as the loop doesn't stop at the first match. Of
    // the unannounced ones only the first is kept until it is raised.
    void Read(const LogLine& line) {
        if (line.level < LogLevel::Error || line.routine) return;
        bool announced = false;
        for (auto& error : expected) {
            if (line.message.find(error.part) == std::string::npos) continue;
            error.seen = true;
            announced = true;
        }
        if (!announced && !unexpected) unexpected = line.message;
    }

    void FailOnUnexpected() {
        // The exchange empties the slot before Fail throws, so the same error isn't raised again
        // when the game is ended after the failure.
        if (auto message = std::exchange(unexpected, {})) Fail("an error was logged: " + *message);
    }

    void FailOnMissing() const {
        for (auto& error : expected)
            if (!error.seen) Fail("the announced error \"" + error.part + "\" has not come");
    }

private:
    struct Expected {
        std::string part;
        bool seen = false;
    };
    std::vector<Expected> expected;
    std::optional<std::string> unexpected;
};

struct Film {
    std::string name;
    double interval = 0;
    double due = 0;
    int count = 0;
};

// What one start of the game leaves to the next, and to the process that waits for it.
struct Handover {
    std::int64_t clock = 0;
    char place[400] = {};
};

Handover& handover = Shared<Handover>();
ErrorWatch errors;
std::string deviceId = "0123456789abcdef0123456789abcdef";
std::string sharedService;  // the file of the first player, for all others
std::optional<Film> film;
double played = 0;

// The game seeds its generators from the clock, so each seed begins at another moment of the same evening.
std::int64_t FirstMoment() {
    constexpr std::int64_t threeHoursInMilliseconds = 3 * 3600 * 1000;
    // Going through unsigned keeps a negative seed from giving a moment before the evening. Seed 1
    // starts 1001 ms in; seed 10790 gives 10800790 ms, which wraps to 790.
    std::int64_t milliseconds = std::int64_t(unsigned(options.seed)) * 1001 % threeHoursInMilliseconds;
    return Date(2026, 1, 15, 19).ticks + milliseconds * (TimeSpan::second / 1000);
}

// The server draws opponents, companions and ids from here. Ids mustn't come again after a restart.
void SeedServer(std::int64_t clock) {
    static Random dice;
    // The clock is part of the seed, because with the seed alone each restart would draw the same
    // ids again. The same seed at the same second still gives the same draws.
    dice.Seed(options.seed ^ int(clock / TimeSpan::second));
    static constexpr auto draw = [] { return std::uint32_t(dice.Range(INT_MIN, INT_MAX)); };
    static randombytes_implementation seeded{
        .implementation_name = [] { return "seeded"; },
        .random = draw,
        .stir = nullptr,
        .uniform = nullptr,
        .buf = [](void* to, std::size_t size) { std::generate_n(static_cast<unsigned char*>(to), size, draw); },
        .close = nullptr,
    };
    randombytes_set_implementation(&seeded);
}

void ChooseLanguage() {
    using player_data::PreferenceStore;
    if (options.language.empty()) return;
    auto& known = app::Localization::Languages();
    if (std::ranges::find(known, options.language) == known.end()) Fail("there is no language " + options.language);
    // A language already set in the save stays, be it from an earlier start or chosen in play.
    if (Preferences::GetBool(PreferenceStore::HAS_INIT_LANGUAGE)) return;
    Preferences::SetString(PreferenceStore::CACHE_CHANGE_LANGUAGE, options.language);
    Preferences::SetBool(PreferenceStore::HAS_INIT_LANGUAGE, true);
}

void MeetOthers() {
    const std::string own = options.data + "/backend.sqlite";
    // The first player has no shared service and keeps his own file. A link left by an earlier
    // start is recognised without following it, and kept.
    if (sharedService.empty() || std::filesystem::is_symlink(own)) return;
    std::filesystem::create_directories(options.data);
    std::filesystem::create_symlink(sharedService, own);
}

void EndGame() {
    if (!HasEnded()) Input::onQuit();
    Preferences::Flush();
    Loop::End();
    errors.FailOnUnexpected();
}

void Report(const std::string& reason) {
    std::printf("%s: %s\n", handover.place, reason.c_str());
    std::fflush(stdout);
}

bool IsTooEarly() {
    auto& session = app::Session();
    return !options.isDevelopment && (!session || !session->hasStartInit);
}

bool Attempt(const std::function<void()>& step) {
    try {
        step();
        return true;
    } catch (const Failure& failure) {
        Report(failure.reason);
    } catch (const std::exception& error) {
        Report(ErrorText(error));
        if (IsTooEarly())
            std::puts("The game has only begun to load: `enter`, `champion` and `battle` wait until it is ready.");
    }
    return false;
}

// Counts frames, not the clock, so a jump by MoveClock brings no extra pictures. Half a frame of
// tolerance absorbs rounding. With an interval of 0.05 s the pictures fall on frames 1, 3, 6 and
// 9.
void TakeFilmPicture() {
    film->due -= frameTime;
    if (film->due > frameTime / 2) return;
    film->due += film->interval;
    SavePicture(fmt::format("{}-{:02}", film->name, ++film->count));
}

}

void StartGame() {
    std::filesystem::create_directories(options.out);
    // The clock must be set first, because SeedServer reads it.
    Time::Drive(handover.clock ? handover.clock : FirstMoment());
    SeedServer(Time::Utc());
    gameRandom.Seed(options.seed);
    app::RandomEx::Entity.Seed(options.seed);
    files::SetPersistent(options.data);
    if (options.isDevelopment) app::BuildConfig::BeginDevelopment();
    if (!std::getenv("LANTERN_VERBOSE")) spdlog::set_level(spdlog::level::err);  // or its log buries the reason
    LogStream::Lines().Add([](const LogLine& line) { errors.Read(line); });
    Preferences::Reload();
    device::Simulate(deviceId);
    WebRequest::SetOffline(serverAddress.empty());
    reminders::areShown = false;
    backend::AnswerInline(true);
    // The link must be there before the backend is connected, or a later player would get a
    // service of his own.
    MeetOthers();
    online::ConnectBackend(serverAddress);
    Screen::Open(options.width, options.height, true, "Lantern Road");
    Screen::drawFrames = false;
    ChooseLanguage();
    Scenes::Load(0);
    Frame();
}

void HandOver(const std::string& player) {
    // Static, so that a second call doesn't nest its folder in that of the first: players a and b
    // get players/a and players/b side by side.
    static const std::string firstData = options.data;
    options.data = firstData + "/players/" + player;
    deviceId = fmt::format("{:032x}", std::hash<std::string>{}(player));
    // Absolute, since a relative target of a link is resolved from the folder of the link.
    sharedService = std::filesystem::absolute(firstData + "/backend.sqlite");
}

void SetClock(double secondsLater) { handover.clock += std::int64_t(secondsLater * double(TimeSpan::second)); }

void Fail(std::string reason) { throw Failure{std::move(reason)}; }

void SetPlace(std::string place) { std::snprintf(handover.place, sizeof handover.place, "%s", place.c_str()); }

void* SharedMemory(std::size_t size) {
    void* memory = mmap(nullptr, size, PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    if (memory == MAP_FAILED) throw std::bad_alloc();
    return memory;
}

// Each stage has its own Attempt, so a failed play still gets its picture and a failed picture
// still lets the game end. Missing errors are looked for only if all went well, as a play that
// broke off may not have reached them.
bool PlayInThisProcess(const std::function<void()>& play) {
    bool held = Attempt([&] {
        StartGame();
        play();
        errors.FailOnUnexpected();
    });
    if (!held) Attempt([] { SavePicture("failed"); });
    bool ended = Attempt(EndGame);
    return held && ended && Attempt([] { errors.FailOnMissing(); });
}

// The status with which the process has ended.
static int RunProcess(const std::function<void()>& play) {
    // Otherwise the child would inherit unwritten output and print it a second time.
    std::fflush(nullptr);
    pid_t child = fork();
    if (child == 0) {
        prctl(PR_SET_PDEATHSIG, SIGKILL);  // who stops a soak stops its game, too
        std::exit(PlayInThisProcess(play) ? 0 : 1);
    }
    int status = 0;
    if (child > 0 && waitpid(child, &status, 0) > 0) return status;
    Report(fmt::format("the game can't be started: {}", std::strerror(errno)));
    // Reads as a normal exit with 1, so callers see a failure and ReportCrash adds nothing.
    return W_EXITCODE(1, 0);
}

static void ReportCrash(int status) {
    if (WIFSIGNALED(status)) Report(fmt::format("the game crashed: {}", strsignal(WTERMSIG(status))));
}

bool PlayInOwnProcess(const std::function<void()>& play) {
    const int status = RunProcess(play);
    ReportCrash(status);
    return status == 0;
}

bool PlayUntilKilled(const std::function<void()>& play) {
    // Both checks come before Kill, as nothing runs after it. A play that KillAtFileEvent ends
    // earlier doesn't reach them. Any end but SIGKILL, even an exit with 0, gives false.
    const int status = RunProcess([&] {
        play();
        errors.FailOnUnexpected();
        errors.FailOnMissing();
        Kill();
    });
    if (WIFSIGNALED(status) && WTERMSIG(status) == SIGKILL) return true;
    ReportCrash(status);
    return false;
}

static void CopyInPlaceOf(const std::string& target, const std::string& source) {
    // A copy onto an old folder would leave files there that the source no longer has.
    std::filesystem::remove_all(target);
    std::filesystem::copy(source, target, std::filesystem::copy_options::recursive);
}

// Beside the folder, not in it, so that TakeUpSave doesn't copy it into the game's data.
static std::string ClockOf(const std::string& folder) { return folder + ".clock"; }

void KeepSave(const std::string& folder) {
    CopyInPlaceOf(folder, options.data);
    files::Write(ClockOf(folder), std::to_string(handover.clock));
    files::Write(folder + "/device", deviceId);  // or the game's own service would take its hero for another's
}

void TakeUpSave(const std::string& folder) {
    if (!std::filesystem::exists(ClockOf(folder))) throw std::runtime_error("no earlier run has left " + folder);
    CopyInPlaceOf(options.data, folder);
    handover.clock = std::stoll(files::Read(ClockOf(folder)));
}

void Kill() {
    kill(getpid(), SIGKILL);
    std::abort();
}

void KillAtFileEvent(const std::string& folder, int count) {
    // The watch is set before the thread starts, so events count from the return of this call on.
    // The thread is detached, since it waits in read and may never be done.
    const int events = inotify_init();
    if (inotify_add_watch(events, folder.c_str(), IN_CREATE | IN_MODIFY | IN_CLOSE_WRITE | IN_MOVED_TO) < 0)
        Fail(fmt::format("{} can't be watched: {}", folder, std::strerror(errno)));
    std::thread([events, count] {
        char event[sizeof(inotify_event) + NAME_MAX + 1];
        for (int i = 0; i < count; ++i)
            if (read(events, event, sizeof event) < 0) break;
        Kill();
    }).detach();
}

void Frame(double seconds) {
    if (HasEnded()) return;
    if (!serverAddress.empty()) std::this_thread::sleep_for(std::chrono::milliseconds(2));  // its answers take a while
    for (auto level : {LogLevel::Error, LogLevel::Exception}) LogStream::Enable(level, true);  // whatever the game set
    Time::Advance(seconds);
    Loop::Frame();
    played += seconds;
    // Stored in each frame, as a killed process has no later chance.
    handover.clock = Time::Utc();
    if (film) TakeFilmPicture();
    errors.FailOnUnexpected();
}

void Pass(double seconds) {
    // Rounded to whole frames: 1 s is 60, and less than half a frame is none.
    for (auto left = std::lround(seconds / frameTime); left > 0; --left) Frame();
}

// Asks done before each frame and once more at the end, even when it has just held, so done must
// bear being asked twice in a row.
bool WaitUntil(const std::function<bool()>& done, double seconds) {
    for (auto left = std::lround(seconds / frameTime); left > 0 && !done(); --left) Frame();
    return done();
}

void MoveClock(double seconds) {
    Time::Advance(seconds);
    Frame();
}

void SetDeviceClock(double seconds) {
    const double real = Time::Real();
    // What the advance by `real` adds is taken off beforehand. At real 100 and seconds -3600 the
    // clock is driven 3700 s back, then 100 s on: 3600 s back in all.
    Time::Drive(Time::Utc() + std::int64_t((seconds - real) * double(TimeSpan::second)));
    Time::Advance(real);
    Frame();
}

double SecondsPlayed() { return played; }
bool HasEnded() { return Loop::Quitting(); }
void ExpectError(std::string part) { errors.Expect(std::move(part)); }

void SavePicture(const std::string& name) { Screen::Save(fmt::format("{}/{}.png", options.out, name)); }
void StartFilm(std::string name, double interval) { film = Film{std::move(name), interval}; }
void StopFilm() { film.reset(); }

}
