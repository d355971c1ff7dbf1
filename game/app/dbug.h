#pragma once
#include "engine/core/log.h"
#include "engine/core/text.h"

namespace app {

// Writes its values as one line of information, with nothing between them: Dbug::Log("wave ", 3).
struct Dbug {
    template <class... V>
    static void Log(const V&... messages) {
        if (engine::LogStream::Enabled(engine::LogLevel::Information))
            engine::Log("{}", (std::string() + ... + engine::FormatValue(messages).Text("")));
    }
};

}
