#pragma once
#include "engine/scene/tween.h"
#include "engine/ui/touch.h"
#include "game/bag/equipment/item_card_view.h"
#include "game/records/item_info.h"

namespace shop {
using namespace engine;

// What kind of thing a card hides, which its back and its pack tell.
ENUM(DrawCardType, WEAPON = 0, CHEST_ARMOR, HELMET, PANT, AMULET, RING, COSMETIC_WEAPON, COSMETIC_HELMET,
     COSMETIC_CHEST_ARMOR, COSMETIC_WING, RUNE, PET, ORE_RUNE, ANCIENT)
DrawCardType GetDrawCardType(const player_data::ItemInfo& item);

// Gives all card art below it the look of one kind: of the sprite card_texture_back_weapon, only the last word changes.
class DrawCardChangeTexture : public Component {
    RECORD(DrawCardChangeTexture, Component)
    void SetCardType(DrawCardType type);
};

// One card, face down at first. It turns over once, by a tap or when it is told to.
class DrawShopBoughtCardView : public Component {
    RECORD(DrawShopBoughtCardView, Component)
    FIELD(Ref<GameObject>, card);  // what turns
    FIELD(Ref<GameObject>, back);
    FIELD(Ref<GameObject>, front);
    FIELD(Ref<items::ItemInfo3DCoreView>, itemView);
    FIELD(Ref<Sprite>, sp_rarity);
    FIELD(Ref<Label>, lb_name);
    FIELD(Ref<Label>, lb_rarity);
    FIELD(Ref<GameObject>, light);  // behind a precious one, from the first moment
    FIELD(Ref<GameObject>, flash);  // as that shows its face
    FIELD(float, turnDuration) = 0.3f;
    FIELD(float, highTurnDuration) = 0.5f;
    FIELD(float, delaySetToDone) = 0.2f;
    static constexpr float detailDelay = 0.7f;
    static bool IsHighQuality(const player_data::ItemInfo& item);

    void Show(const Ref<player_data::ItemInfo>& item);
    void FlyTo(const Vector3& from, const Vector3& place, float delay);
    void Activate() { touch->SetEnabled(true); }
    void TurnOver();  // only the first time
    bool IsOpen() const { return isOpen; }
    CallbackList<> onHighGrade;  // a precious one shows its face

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    void ShowFace(const Ref<player_data::ItemInfo>& item);
    void Turn(float progress);
    void Reveal();
    Ref<TouchArea> touch;
    bool isOpen = false, isHigh = false;
    float countdown = 0;  // to the button that tells more
};

}
