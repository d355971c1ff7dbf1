#pragma once
#include "engine/io/realtime_database.h"

// The server marks a reward as claimed before the hero gets it. Should its answer be lost, or the game end before the
// reward is saved, the claim is still open in the hero's records, and what the server has marked is his to take.
namespace online::claims {
using namespace engine;

// Why a claim fails, by the keys of texts.
inline constexpr const char* cannotSave = "ERROR_WHEN_SAVE";
inline constexpr const char* alreadyClaimed = "Already claimed";

bool IsOpen(const std::string& claim);
bool Open(const std::string& claim);   // before the server is asked; false when it can't be saved, on a full disk
void Close(const std::string& claim);  // just before the reward goes into the hero's records: one save holds both

// The seasons whose reward the hero has an open claim for, as the service wants to hear of them: "9,7" or "none".
std::string SeasonsOfOpen(std::string_view mode, const std::string& userId);

// A claim that the database marks at `path` with "true". Both answer with success and a message.
enum class Status { Unknown, AlreadyClaimed, YetToBeClaimed };
void ReadStatus(const Ref<RealtimeDatabase>& database, const std::string& path,
                Callback<bool, std::string, Status> callback);
void Claim(const Ref<RealtimeDatabase>& database, const std::string& path, Callback<bool, std::string> callback);

}
