#include "engine/core/json.h"
#include "game/config/config_manager.h"

using namespace config;

// The first line names the table's class, the rest is its text. A text is either taken or refused with an error.
extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    std::string_view text(reinterpret_cast<const char*>(data), size);
    auto line = text.find('\n');
    if (line == text.npos) return -1;
    auto* type = Type::ByName("Scripts.Config." + std::string(text.substr(0, line)));
    if (!type) return -1;
    text.remove_prefix(line + 1);
    try {
        auto record = Cast<IConfig>(type->make());
        json::Read(type, type->fromObject(record.Raw()), text);
        record->OnMapValue(text);
    } catch (const Error&) {
    }
    return 0;
}
