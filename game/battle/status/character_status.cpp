/*
 * Holds a fighter to one status at a time and compares ranks when another asks for its place.
 */
#include "game/battle/status/character_status.h"

namespace battle {

void CharacterStatusComponent::ChangeStatus(const Ref<ICharacterStatus>& status) {
    if (!AvailableChangeStatus(status)) return;
    // The old status exits while it is still CurStatus, and the new one enters when it already is.
    CurStatus->Exit();
    CurStatus = status;
    status->Enter();
}

bool CharacterStatusComponent::AvailableChangeStatus(const Ref<ICharacterStatus>& status) const {
    return status->IsExit() || GetPriority(status->CharacterStatus()) <= GetPriority(CurStatus->CharacterStatus());
}

// Stun (5) can't replace Freeze (3), but Freeze replaces Stun. Default ranks 99, behind the other
// named kinds, and a value outside the enum comes last.
float CharacterStatusComponent::GetPriority(Status kind) {
    if (kind == Status::Default) return 99;
    return kind >= Status::Death && kind < Status::Default ? float(kind) : 9999999;
}

CharacterStatusSystem::CharacterStatusSystem(bool subscribeSimTime)
    : EntityProcessingSystemWithTime(Aspect::All<CharacterStatusComponent>(), subscribeSimTime) {}

void CharacterStatusSystem::Process(const Ref<Entity>& entity, float deltaTime) {
    auto status = entity->GetComponent<CharacterStatusComponent>();
    if (status->CurStatus->IsExit()) status->ChangeStatus(Make<DefaultStatus>());
    else status->CurStatus->Update(deltaTime);
}

}
