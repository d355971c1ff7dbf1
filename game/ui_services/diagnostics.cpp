#include "game/ui_services/diagnostics.h"
#include "engine/core/log.h"
#include "engine/core/time.h"
#include "game/records/preference_store.h"
#include <fmt/format.h>

namespace ui_services {

static Registered<HUDFPS, DebugLogOptions> registered;

void DebugLogOptions::OnCreate() {
    gameObject->KeepThroughScenes();
    instance = this;
    DoApply();
}

void DebugLogOptions::DoApply() {
#ifdef NDEBUG
    bool all = false;
#else
    bool all = enableAllForDevelopmentBuild;
#endif
    LogStream::Enable(LogLevel::Information, all || logInfo);
    LogStream::Enable(LogLevel::Warning, all || logWarning);
    LogStream::Enable(LogLevel::Error, all || logError);
}

void HUDFPS::OnCreate() {
    gameObject->KeepThroughScenes();
    instance = this;
    Enable = Preferences::GetBool(player_data::PreferenceStore::FPS);
}

void HUDFPS::OnStart() {
    Time::targetRate = 60;
    StartTask(Read());
}

void HUDFPS::OnFrame() {
    seconds += Time::RealDelta();
    ++frames;
    if (label->Enabled() != Enable) label->SetEnabled(Enable);
}

Routine HUDFPS::Read() {
    for (;; co_yield Seconds{frequency}) {
        float rate = seconds > 0 ? float(frames) / seconds : 0;
        label->text = fmt::format("FPS: {:.{}f}", rate, std::clamp(nbDecimal, 0, 10));
        label->color = rate >= 30 ? Color{} : rate > 10 ? Color::Hex(0xff4d5e) : Color::Hex(0xffc46b);
        seconds = 0;
        frames = 0;
    }
}

}
