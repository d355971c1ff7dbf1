/*
 * Decides what becomes of the game's online requests: they go to the test server, are swallowed,
 * or go to an address where no answer is expected.
 */
#include "engine/io/backend.h"
#include "game/online/backend/connection.h"
#include "tests/runner/command.h"
#include "tests/runner/friends.h"

namespace runner {

using namespace engine;

// Never calls the handler it is given, so the asker goes on waiting.
static void HearNothing(const std::string&, float, const backend::Answered&, const backend::Ask&) {}

static const ScriptCommand server("server gone|silent|back",
                                  "nothing online is answered until it is back; a silent one keeps the game waiting",
                                  [](const Words& words) {
                                      // Lifts an earlier silence first; otherwise "gone" and
                                      // "back" would still end in HearNothing.
                                      backend::Interpose({});
                                      if (words[0] == "back") return online::ConnectBackend(serverAddress);
                                      if (words[0] == "silent") return backend::Interpose(HearNothing);
                                      backend::Configure(
                                          {.address = "http://127.0.0.1:1", .seed = {}, .guestDomain = {}});
                                  });

}
