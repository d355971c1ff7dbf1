/*
 * Switches two opposite icons by the answer of IsNotify, asked on creation, on enabling and
 * whenever DELAY has passed.
 */
#include "game/ui_services/badge.h"
#include "engine/core/time.h"

namespace ui_services {

void AbsButtonNotify::OnCreate() {
    time = 0;
    CheckIconNotify();
}

void AbsButtonNotify::OnEnable() {
    // The hook runs first, so the check sees its changes.
    onEnable();
    CheckIconNotify();
}

void AbsButtonNotify::OnFrame() {
    time += Time::Delta();
    if (time < DELAY) return;
    time = 0;
    CheckIconNotify();
}

void AbsButtonNotify::CheckIconNotify() {
    const bool notify = IsNotify();
    if (icon_notify) icon_notify->SetActive(notify);
    if (incon_not_notify) incon_not_notify->SetActive(!notify);
}

}
