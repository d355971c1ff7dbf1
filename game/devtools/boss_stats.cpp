// Over a raid battle: how strong its boss is now and was at first, and how long the table lets the two sides stand.
#include "engine/ui/touch.h"
#include "engine/scene/scenes.h"
#include "game/app/build_config.h"
#include "game/app/localization.h"
#include "game/battle/battle_utils.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/board/dungeon_signals.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/world/entity_world.h"
#include "game/dungeon/hud/dungeon_interface.h"
#include "game/dungeon/run/dungeon_context.h"
#include "game/online/raid/raid_battle.h"
#include "game/online/raid/raid_mode.h"
#include "game/ui_services/utils.h"
#include "game/ui_services/utils_screens.h"
#include <optional>

namespace devtools {
namespace {

using namespace engine;
using battle::AttackComponent;
using battle::DungeonService;
using battle::HealthComponent;

// The figures are turned into text once, when they are read. The fraction is cut off first, so
// 99.9 is formatted as 99.
struct BossStatsTest {
    BossStatsTest(float atk, float hp, float def, float magicRes)
        : atk(Text(atk)), hp(Text(hp)), def(Text(def)), magicRes(Text(magicRes)) {}
    std::string atk, hp, def, magicRes;

private:
    static std::string Text(float value) { return ui_services::Utils::NumberQuantityFormat(int(value)); }
};

// The running mode need not be a raid, so both callers test the result before they use it.
Ref<online::RaidBossModeLogic> Raid() { return Cast<online::RaidBossModeLogic>(battle::RunningMode()); }

// A panel that a button opens and closes. Each frame it reads the boss's figures anew and writes
// them beside those from the first reading, which stay as they were.
class ShowBossStatsTest : public Component {
    RECORD(ShowBossStatsTest, Component)
    FIELD(Ref<GameObject>, btn);
    FIELD(Ref<GameObject>, container);
    FIELD(Ref<Label>, content);

protected:
    void OnCreate() override {
        OnClick(btn).Add([this] { container->SetActive(!container->ActiveSelf()); });
        // The panel starts closed, and the first click opens it.
        container->SetActive(false);
    }
    void OnFrame() override {
        Read();
        // Until a boss with both components has been found, there is nothing to show and the label
        // is left alone.
        if (curBossStats && originalBossStats) Show();
    }

private:
    void Read();
    void Show() const;
    Ref<battle::Entity> bossEntity;
    std::optional<BossStatsTest> curBossStats, originalBossStats;
    int hitCountToKillHero = 0, hitCountUntilDie = 0;
};

// Fills the current figures on each call, but the original ones and the hit counts only on the
// first call that gets through.
void ShowBossStatsTest::Read() {
    // The boss may appear later than this panel, so the tag is looked up each frame until it
    // yields an entity, which is then kept.
    if (!bossEntity) bossEntity = DungeonService::World()->tagManager->GetEntity(battle::BattleUtils::BOSS_TAG);
    // Once the boss is being deleted its components are no longer read, and the panel goes on
    // showing the last figures.
    if (!bossEntity || bossEntity->DeletingState) return;
    auto attack = bossEntity->GetComponent<AttackComponent>();
    auto health = bossEntity->GetComponent<HealthComponent>();
    if (!attack || !health) return;
    curBossStats.emplace(attack->CurAttackDamage(), health->CurHealth(), health->CurDef(), health->CurMagicResist());
    // From the second reading on the method ends here. Without this line the original figures
    // would follow the current ones.
    if (originalBossStats) return;
    // The maximum health stands for the health at first, so a boss that is already hurt at the
    // first reading still shows its full value in brackets.
    originalBossStats.emplace(attack->originalAttackDamage, health->MaxHealth(), health->originalDef,
                              health->originalMagicResist);
    if (auto raid = Raid()) {
        // One vector carries both counts: x is the hits needed to kill the hero, y the hits until
        // the boss dies. Outside a raid both stay 0.
        const Vector2 hits = raid->RaidMonsterStatsLogic()->GetHitCount();
        hitCountToKillHero = int(hits.x);
        hitCountUntilDie = int(hits.y);
    }
}

// Needs both sets of figures, since it dereferences them unchecked; OnFrame sees to that.
void ShowBossStatsTest::Show() const {
    // Wraps a value in the label's colour markup: the opening tag names the colour and [-] ends
    // it.
    auto marked = [](const auto& value) { return fmt::format("[{}]{}[-]", app::BBcodeColor::STAT_STRONGER, value); };
    auto line = [&](const char* name, const std::string& now, const std::string& atFirst) {
        return fmt::format("{}: {} [{}]\n", name, now, marked(atFirst));
    };
    auto &now = *curBossStats, &atFirst = *originalBossStats;
    content->text = line("Atk", now.atk, atFirst.atk) + line("HP", now.hp, atFirst.hp) +
                    line("Def", now.def, atFirst.def) + line("MagicRes", now.magicRes, atFirst.magicRes) +
                    fmt::format("hitCountToKillHero: {}\n", marked(hitCountToKillHero)) +
                    fmt::format("hitCountUntilDie: {}", marked(hitCountUntilDie));
}

const Registered<ShowBossStatsTest> registered;

// Asks for the raid when the dungeon starts, as the running mode is only of interest then. Each
// dungeon interface that is open gets a panel of its own as a child.
void ShowOverRaids() {
    if (!app::BuildConfig::IsDevelopment() || !Raid()) return;
    for (auto& view : Scenes::All<dungeon::DungeonInterfaceView>())
        ui_services::Utils::InstantiatePrefab<ShowBossStatsTest>("GUIPrefabs/Raid/ShowBossStatsTest", view->gameObject);
}

// The binding only adds a listener to the start signal, so an ordinary dungeon costs no more than
// the check in ShowOverRaids.
const dungeon::Bindings bindings("test: boss stats", [](Context& context) {
    context.injectionBinder->Get<battle::OnDungeonStartSignal>()->Add(ShowOverRaids);
});

}
}
