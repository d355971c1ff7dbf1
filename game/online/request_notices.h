#pragma once
#include "game/online/backend/http_request.h"

// How arena and raid show that they wait for the server, and what they tell when it refuses.
namespace online {

void WaitForServer();  // until the next line; the interface is covered meanwhile
void EndWaitForServer();

void WarnOfListeners();  // once, where the server has no encryption

// A search may bring a hero who is unreadable, of a newer version or damaged; then it is tried again, so many times in
// all.
inline constexpr int mostSearches = 5;

void ReturnToMap();

// Why arena or raid can't open: in a popup, after which the player is on the challenge map, also from a field whose
// battle is over. A screen that is open already stays so by `{}`. If the server has only changed, it is asked again.
void ShowRequestError(StatusCode status, Callback<> askAgain, Callback<> afterwards = ReturnToMap);
void ShowRequestTooltip(StatusCode status);

// Whether the server may be one that this device has met at another address, or with another certificate. Then the
// player is asked if it has moved, or has a new one.
bool AskWhetherServerChanged(Callback<> ifSo, Callback<> ifNot = {});

// The words of a failed request. Without a server, this device's full disk may be the reason, and is named.
std::string GetArenaErrorMessage(StatusCode status);
std::string RequestErrorText(const std::string& keysBegin, StatusCode status);  // by a feature's own texts
std::string WordsFor(const std::string& message);  // of a record that couldn't be read or written
std::string WordsForKept(std::string_view key);    // that a result is kept until the server answers

}
