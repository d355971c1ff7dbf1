#pragma once
#include "engine/ui/touch.h"
#include "game/doors/shop_signals.h"

namespace lobby {
using namespace engine;

// A button that is grey until its feature opens, and meanwhile tells what that takes.
class MainSceneButton : public Component {
    RECORD(MainSceneButton, Component)
    FIELD(Color, colorUnlock);  // of its labels
    FIELD(Color, colorLock);    // of its labels
    FIELD(Ref<GameObject>, btnClick);
    FIELD(Ref<GameObject>, wg_active);  // what turns grey
    FIELD(Ref<GameObject>, wg_lock);    // lies over it, with one label

    enum class LockType { Level, Map };
    virtual void Check();

protected:
    virtual void ShowPopup() = 0;
    virtual bool IsUnlock() = 0;
    virtual LockType GetLockType() = 0;
    virtual int LevelRequireUnlock() = 0;
    virtual std::string MapRequireUnlock() = 0;
    virtual std::string WhatAwaits() { return {}; }  // behind the lock; told at a tap on it
    void OnCreate() override;

private:
    void Click();
    std::string Requirement(bool isShort);
};

class MainSceneButtonStore : public MainSceneButton {
    RECORD(MainSceneButtonStore, MainSceneButton)
    FIELD(shop::ShopTabType, tabType) = shop::ShopTabType::Crystal;

protected:
    void ShowPopup() override;
    bool IsUnlock() override;
    LockType GetLockType() override { return LockType::Map; }
    int LevelRequireUnlock() override;
    std::string MapRequireUnlock() override;
};

// Turns one page for each drag over anything below it.
class MenuPageController : public Component {
    RECORD(MenuPageController, Component)
    Callback<> nextPageAction, previousPageAction;

protected:
    void OnCreate() override;

private:
    void OnDragStart() { enableChangePage = true; }
    void OnDrag(Ref<GameObject>, Vector2 delta);
    bool enableChangePage = false;
};

}
