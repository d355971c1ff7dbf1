#pragma once
#include <atomic>
#include <string>

// Notices that the desktop shows for the game while its window is away. None comes once the game has ended.
namespace engine::reminders {

int Post(double seconds, const std::string& title, const std::string& text);  // after that time; its id
void CancelAll();

inline std::atomic<bool> areShown = true;  // not in playtests

}
