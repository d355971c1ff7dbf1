#pragma once
#include <functional>
#include <memory>
#include <string>
#include <type_traits>

// Plays the real game off-screen, with a clock of its own, so that every run is the same.
namespace runner {

struct Options {
    std::string out;        // the folder for pictures
    std::string data;       // the game's own folder
    bool keepData = false;  // it was named by the user, and is never emptied
    std::string language;   // empty: the game chooses
    std::string notice;     // the key of one that is tried at each shot; empty: none
    int width = 1280;
    int height = 720;
    int seed = 0;
    bool isDevelopment = false;  // the next start leads to the developers' scene
};
inline Options options;

// Ends the run. It is no std::exception, so that the game's own handlers let it through.
struct Failure {
    std::string reason;
};
[[noreturn]] void Fail(std::string reason);

// ---- From the start of the game to its end

// Starts the game, plays, and ends it as a player would. False after a failure, which has then been printed.
// The game starts once in a process; what follows it finds its files, and the clock goes on.
bool PlayInOwnProcess(const std::function<void()>& play);
bool PlayInThisProcess(const std::function<void()>& play);  // the last time

void StartGame();  // in a program that has a main loop of its own, and never ends the game

// The save as the last process has left it, with its clock. While none runs it can be put aside, and taken up again by
// a later run.
void KeepSave(const std::string& folder);
void TakeUpSave(const std::string& folder);

// As PlayInOwnProcess, for a play that ends by `kill -9`: through Kill, or KillAtFileEvent.
bool PlayUntilKilled(const std::function<void()>& play);
[[noreturn]] void Kill();
void KillAtFileEvent(const std::string& folder, int count);  // a file there is made, written, closed or moved

// Between two starts: the device was off for so long, or was set to an earlier time.
void SetClock(double secondsLater);

// What is being done, printed before the reason of a failure.
void SetPlace(std::string place);

// A plain value that the processes of a run share. Make it before they begin.
void* SharedMemory(std::size_t size);
template <class T>
T& Shared() {
    static_assert(std::is_trivially_copyable_v<T>);
    return *std::construct_at(static_cast<T*>(SharedMemory(sizeof(T))));
}

// ---- While it runs

inline constexpr double frameTime = 1.0 / 60;

void Frame(double seconds = frameTime);  // fails when an error was logged; does nothing once the game has ended
void Pass(double seconds);
bool WaitUntil(const std::function<bool()>& done, double seconds);  // false: the time ran out
void MoveClock(double seconds);                                     // as if the device had slept
void SetDeviceClock(double seconds);                                // by its owner's hand; below 0: back
double SecondsPlayed();                                             // since this start
bool HasEnded();                                                    // by itself, as after "Quit"

// Allows error lines that hold this text. One must come before the game ends.
void ExpectError(std::string part);

void SavePicture(const std::string& name);
void StartFilm(std::string name, double interval);  // NAME-01.png and so on, while the play goes on
void StopFilm();

}
