/*
 * Measures how hard the hero is hit in a battle, as shares of his full health. From construction
 * to destruction a listener hands each dealt blow to OnBlow, which keeps those that hurt the main
 * character in a short queue. Two windows are summed from that queue, and the report keeps the
 * worst of each beside the heaviest single blow of a mob.
 */
#include "tests/soak/road/bursts.h"
#include "game/battle/ai/ai_body.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/world/entity_world.h"
#include "game/config/stat_builders.h"
#include "tests/runner/game.h"
#include <fmt/format.h>

namespace soak {

using namespace battle;

Bursts::Bursts()
    : listener([this](int target, int caster, float damage, DamageSource) { OnBlow(target, caster, damage); }) {
    DamageCalculationSystem::ListenOnBeDealDamage(listener);
}
Bursts::~Bursts() { DamageCalculationSystem::UnListenOnBeDealDamage(listener); }

void Bursts::OnBlow(int target, int caster, float damage) {
    const AIBody hero = DungeonService::MainCharacter();
    if (damage <= 0 || !hero || hero.entity->Id != target) return;
    const float share = damage / hero.Health().MaxHealth();
    const double now = runner::SecondsPlayed();
    // The new blow goes in before old ones are dropped. Its age is zero, so the trimming loop
    // stops at it at the latest and never meets an empty queue.
    blows.push_back({now, share});
    while (now - blows.front().time > 2) blows.pop_front();
    Compare(1, report.second);
    Compare(2, report.twoSeconds);
    Weigh(caster, share);
}

void Bursts::Compare(double seconds, Worst& worst) const {
    Worst sum;
    for (auto& blow : blows) {
        // The window ends at the newest blow. With blows at 10.0, 10.8 and 11.5 and a window of 1,
        // the first is 1.5 old and skipped, and the other two count.
        if (blows.back().time - blow.time > seconds) continue;
        sum.share += blow.share;
        ++sum.blows;
    }
    if (sum.share > worst.share) worst = sum;
}

void Bursts::Weigh(int caster, float share) {
    const Ref<Entity> striker = DungeonService::World()->GetEntity(caster);
    const auto data = striker ? AIBody(striker).HeroData() : nullptr;
    // The striker may have left the world by now, so missing data ends it before the type is read.
    // On equal shares the earlier striker stays.
    if (share <= report.heaviest || !data || !data->GetHeroLevelStats()->type.starts_with("mob")) return;
    report.heaviest = share;
    report.striker = fmt::format("{}_{}", data->groupId, data->subId);
}

std::string Bursts::Report::Text() const {
    return fmt::format("worst second {:.0f} % by {}, two {:.0f} % by {}, heaviest {:.0f} % by {}", 100 * second.share,
                       second.blows, 100 * twoSeconds.share, twoSeconds.blows, 100 * heaviest,
                       striker.empty() ? "nobody" : striker);
}

}
