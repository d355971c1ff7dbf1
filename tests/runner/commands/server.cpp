#include "engine/io/backend.h"
#include "game/online/backend/connection.h"
#include "tests/runner/command.h"
#include "tests/runner/friends.h"

namespace runner {

static const ScriptCommand server("server gone|back", "nothing online is answered until it is back",
                                  [](const Words& words) {
                                      if (words[0] == "back") return online::ConnectBackend(serverAddress);
                                      engine::backend::Configure(
                                          {.address = "http://127.0.0.1:1", .seed = {}, .guestDomain = {}});
                                  });

}
