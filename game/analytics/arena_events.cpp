#include "game/analytics/arena_events.h"
#include "engine/core/log.h"
#include "game/analytics/ancient_events.h"
#include "game/analytics/metric.h"
#include "game/player_data/heroes/hero_classes.h"
#include "game/records/character_data.h"

namespace services {

void SendCoreLoopArena(MetricName name, const CoreloopData& data, int seasonalCode) {
    Metric::Send(name, [&] { return data.Common().AddArenaSeasonalCode(seasonalCode); });
}

void SendCoreLoopArenaRankup(const CoreloopData& data) {
    Metric::Send(MetricName::CoreLoopArenaHighestRank,
                 [&] { return data.Common().AddHighestRankId(data.HighestRankId()); });
}

void SendAncientsEnterPvP(const Ref<player_data::MainCharacterData>& hero) {
    const auto [first, second] = AncientsOf(*hero);
    SendAncientEnterPvP(BaseData(hero), first, second);
}

void SendCoreLoopChooseRune(const std::string& runeName, int seasonalCode) {
    Metric::Send(MetricName::CoreloopChooseRune,
                 [&] { return CustomEventData().AddArenaSeasonalCode(seasonalCode).AddRuneName(runeName); });
}

static std::optional<MetricName> MatchupOf(lobby::CharacterCode main, lobby::CharacterCode opponent) {
    using enum lobby::CharacterCode;
    switch (const auto [first, second] = std::minmax(main, opponent); first) {
        case Max:
            if (second == Dodid) return MetricName::CoreloopMatchupMaxVsDodid;
            if (second == Revad) return MetricName::CoreloopMatchupMaxVsRevad;
            if (second == Mount) return MetricName::CoreloopMatchupMaxVsMount;
            break;
        case Dodid:
            if (second == Revad) return MetricName::CoreloopMatchupDodidVsRevad;
            if (second == Mount) return MetricName::CoreloopMatchupDodidVsMount;
            break;
        case Revad:
            if (second == Mount) return MetricName::CoreloopMatchupRevadVsMount;
            break;
        default: break;
    }
    return {};
}

void SendCoreLoopMatchup(int mainGroupId, int opponentGroupId, bool isMainWinner, int seasonalCode) {
    using lobby::CharacterSelectionUtils;
    if (mainGroupId == opponentGroupId) return;
    Metric::Try([&] {
        const auto main = CharacterSelectionUtils::GetCharacterCode(mainGroupId);
        const auto opponent = CharacterSelectionUtils::GetCharacterCode(opponentGroupId);
        const std::string mainName = CharacterSelectionUtils::GetCharacterFirstName(main);
        const std::string opponentName = CharacterSelectionUtils::GetCharacterFirstName(opponent);
        auto name = MatchupOf(main, opponent);
        if (!name) return Log("Missing config for matchup between {} and {}", mainName, opponentName);
        Metric::Send(*name, [&] {
            return CustomEventData()
                .AddWinner(isMainWinner ? mainName : opponentName)
                .AddArenaSeasonalCode(seasonalCode);
        });
    });
}

}
