/*
 * Writes a crash report as JSON under the device's id in the realtime database, and turns the
 * answer into a yes or a short reason.
 */
#include "game/outside/crash_report.h"
#include "engine/core/json.h"

namespace services {

static constexpr const char* path_to_main_character_data = "/reportCrash";

void ReportCrash::Report(const ReportCrashInfo& info, Callback<bool, std::string> callback) {
    firebaseDatabase->SetJson(fmt::format("{}/{}", path_to_main_character_data, info.deviceId), json::From(info, false),
                              [callback](const DatabaseAnswer& answer) {
                                  const bool isCanceled = answer.end == CallEnd::Canceled;
                                  // Success has an empty reason; whatever fails without being
                                  // canceled is "Faulted".
                                  if (answer) callback(true, "");
                                  else callback(false, isCanceled ? "Canceled" : "Faulted");
                              });
}

}
