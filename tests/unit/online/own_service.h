#pragma once
#include "engine/core/posted.h"
#include "engine/io/backend.h"
#include "game/records/progress_data.h"
#include "tests/unit/await.h"
#include "tests/unit/bag/smithy.h"

namespace online {

// A hero, and the service that the game runs inside itself, with what its seed holds.
struct OwnService : Smithy {
    explicit OwnService(const char* seed) {
        backend::Configure({.address = {}, .seed = [=] { return std::string(seed); }, .guestDomain = {}});
        backend::AnswerInline(true);
        hero->displayName = "Kai";
        hero->timeCreateCharacter = 17;
        hero->worldMapData->AddNode(12);
    }
    ~OwnService() override { backend::Close(); }

    // Runs frames until an answer has come, and gives its values.
    template <class... A, class Ask>
    std::tuple<A...> Wait(Ask ask) {
        std::optional<std::tuple<A...>> answer;
        ask(Callback<A...>([&](const A&... values) { answer.emplace(values...); }));
        auto hasCome = [&] { return answer.has_value(); };
        for (int frame = 0; frame < 1000 && backend::IsInside() && !hasCome(); ++frame) Frame();
        if (!backend::IsInside()) Await(hasCome, [&] { Frame(0.001); });
        EXPECT_TRUE(answer);
        return answer.value();
    }
};

}
