#pragma once
#include "engine/core/describe.h"
#include "engine/io/realtime_database.h"

// Sends what has stopped the start of the game to the backend, when the player asks for it.
namespace services {
using namespace engine;

struct ExceptionInfo {
    RECORD(ExceptionInfo)
    FIELD(std::string, condition);
    FIELD(std::string, stackTrace);
};

struct ReportCrashInfo {
    RECORD(ReportCrashInfo)
    FIELD(std::string, deviceId);
    FIELD(services::ExceptionInfo, ExceptionInfo);
    FIELD(std::string, version);  // of the game
};

class ReportCrash {
public:
    explicit ReportCrash(Ref<RealtimeDatabase> database) : firebaseDatabase(std::move(database)) {}
    // In place of the device's last one. Answers with whether it was stored, or why not.
    void Report(const ReportCrashInfo& info, Callback<bool, std::string> callback);

private:
    Ref<RealtimeDatabase> firebaseDatabase;
};

}
