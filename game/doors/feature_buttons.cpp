/*
 * Draws buttons as open or locked and turns menu pages by dragging. Check paints the state, while
 * Click asks IsUnlock again, so a tap follows the present state even if the painting is older.
 * Each kind of button supplies the answers through its overrides; the store takes them from
 * FeatureUtils.
 */
#include "game/doors/feature_buttons.h"
#include "game/app/signals.h"
#include "game/doors/feature_unlock.h"
#include "game/items/display/place_texts.h"
#include "game/ui_services/common_popups.h"

namespace lobby {

using app::LocalizationText;

static const Registered<MainSceneButtonStore, MenuPageController> components;

void MainSceneButton::OnCreate() { OnClick(btnClick).Add(this, &MainSceneButton::Click); }

void MainSceneButton::Check() {
    const bool isOpen = IsUnlock();
    // An empty Ref takes the grey off again, so the same pass serves both directions when Check is
    // repeated.
    const auto material = isOpen ? Ref<Material>() : Assets::Load<Material>("Materials/UI/GrayScale");
    for (auto& sprite : wg_active->AllBelow<Sprite>(true)) sprite->material = material;
    for (auto& label : wg_active->AllBelow<Label>(true)) label->color = isOpen ? colorUnlock : colorLock;
    wg_lock->SetActive(!isOpen);
    if (!isOpen) wg_lock->GetBelow<Label>(true)->text = Requirement(true);
}

void MainSceneButton::Click() {
    if (IsUnlock()) return ShowPopup();
    const std::string awaits = WhatAwaits();
    ui_services::ShowTooltip(awaits.empty() ? Requirement(false) : awaits + " " + Requirement(false));
}

std::string MainSceneButton::Requirement(bool isShort) {
    if (GetLockType() == LockType::Level)
        return LocalizationText::Format("REQUIRED_LEVEL_FORMAT", LevelRequireUnlock());
    return LocalizationText::Format(isShort ? "REQUIRED_MAP_FORMAT_SHORT" : "REQUIRED_MAP_FORMAT",
                                    items::Utils::MarkDifficulty(MapRequireUnlock()));
}

void MainSceneButtonStore::ShowPopup() { app::SignalManager::Get<shop::ShowShopPopupSignal>()->Dispatch(tabType); }
bool MainSceneButtonStore::IsUnlock() { return FeatureUtils::IsUnlockFeature(FeatureName::Store); }
// Requirement does not ask for this while GetLockType answers Map, but the base class demands it
// all the same.
int MainSceneButtonStore::LevelRequireUnlock() { return FeatureUtils::GetLevelUnlock(FeatureName::Store); }
std::string MainSceneButtonStore::MapRequireUnlock() { return FeatureUtils::GetMapUnlockName(FeatureName::Store); }

void MenuPageController::OnCreate() {
    for (auto& area : gameObject->AllBelow<TouchArea>()) {
        area->onDragStart.Add(this, &MenuPageController::OnDragStart);
        area->onDrag.Add(this, &MenuPageController::OnDrag);
    }
}

void MenuPageController::OnDrag(Ref<GameObject>, Vector2 delta) {
    if (!enableChangePage) return;
    // Only the sign of the first movement counts: a delta.x of 3 turns back, -3 turns on, and so
    // does 0. After that the drag is spent until OnDragStart arms the next one.
    delta.x > 0 ? previousPageAction() : nextPageAction();
    enableChangePage = false;
}

}
