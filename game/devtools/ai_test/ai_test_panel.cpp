/*
 * Runs the developer's panel of the AI test. Typed text becomes a monster request, the win button
 * ends the run, and a toggle shows or hides the gizmos. On creation it also makes two helper
 * objects, one for hit boxes and one that listens for the T key. The gizmo switch is a static
 * shared with the renderer, so the panel sets it on opening and clears it on closing.
 */
#include "game/devtools/ai_test/ai_test_panel.h"
#include "engine/core/text.h"
#include "engine/io/input.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/board/dungeon_signals.h"
#include "game/battle/damage/damage_info.h"
#include "game/battle/damage/health_component.h"
#include "game/devtools/hit_boxes.h"

namespace devtools {
using battle::DungeonService;

namespace {

// The key T lets the hero hit himself once.
class TestStatsAndDamage : public Component {
    RECORD(TestStatsAndDamage, Component)
protected:
    void OnFrame() override {
        auto hero = DungeonService::MainCharacter();
        // Skips the key while a text field is selected, so that typing a "t" there doesn't hurt
        // the hero.
        if (!hero || !Input::Pressed("T") || TextInput::Selected()) return;
        const float damage = hero->GetComponent<battle::AttackComponent>()->CurAttackDamage();
        // The hero is passed as both attacker and target, with his current attack damage as a
        // physical basic attack.
        hero->GetComponent<battle::HealthComponent>()->ReceiveDamage(Make<battle::DamageInfo>(
            battle::DamageSource::BasicAttack, battle::DamageType::Physical, hero, hero, damage));
    }
};

const Registered<TestStatsAndDamage, TestAIInterface> registered;

}

void TestAIInterface::OnCreate() {
    BasePopup::OnCreate();
    OnClick(btn_spawn).Add(this, &TestAIInterface::Spawn);
    OnClick(btn_win).Add(this, &TestAIInterface::TestWin);
    hitBoxes->onChange.Add([](const Ref<Toggle>& box) { battle::SceneGizmoRendererComponent::visible = box->value; });
    // The handler above runs only on a change, so the toggle's initial state has to be applied by
    // hand.
    battle::SceneGizmoRendererComponent::visible = hitBoxes->value;
    GameObject::New("HitBoxes")->Add<HitBoxes>();
    GameObject::New("DamagePoke")->Add<TestStatsAndDamage>();
    lb_id->SetText(defaultID);
    lb_height->SetText(ToText(defaultHeight));
}

void TestAIInterface::OnDestroy() {
    // The flag is static and would outlive the panel, leaving the gizmos on in the next battle.
    battle::SceneGizmoRendererComponent::visible = false;
    BasePopup::OnDestroy();
}

void TestAIInterface::Spawn() {
    // Only the height is replaced: a typed 3 turns the default (16, 3.7, 0) into (16, 3, 0).
    spawnPos.y = ToNumber<float>(lb_height->text);
    auto mob = RequestedMonster::Find(lb_id->text, spawnPos);
    // An id that yields no monster ends here, and nothing is added to the requests.
    if (!mob) return;
    // The panel keeps each request before loading it and doesn't remove it afterwards, so a
    // request lives at least as long as the panel.
    requests.push_back(Make<RequestedMonster>(*mob));
    requests.back()->Load();
}

void TestAIInterface::TestWin() { battle::RunSignal<battle::DungeonWinSignal>()->Dispatch(); }

void InitTestAIInterfaceCmd::Execute() {
    GetInstance<TestAIInterface>("GUIPrefabs/Dungeon/TestAIInterface")->SetActive(true);
}

}
