#pragma once
#include <string>
#include <vector>

namespace soak {

// Does what the game wants of a player before he may do as he likes: follows lessons, ends the fights into which they
// lead, answers one popup after another and goes back, until that screen is free. Answers the names of the popups that
// came by themselves.
std::vector<std::string> ClearTheWay(const std::string& screen = "MainScenePopup");

}
