#pragma once
#include "engine/ui/touch.h"

namespace player_data {
class ItemInfo;
}

namespace items {
using namespace engine;

// The face of a drawn card: the picture and tier of its equipment, rune or pet, and a button that tells more.
class ItemInfo3DCoreView : public Component {
    RECORD(ItemInfo3DCoreView, Component)
    FIELD(Ref<Sprite>, icon);
    FIELD(Ref<Label>, tierLb);
    FIELD(Ref<GameObject>, btn_detail);

    void Show(const Ref<player_data::ItemInfo>& info);
    void EnableViewInfo(bool on) { btn_detail->SetActive(on); }
    void ShowInfo();  // beside what the hero uses now

protected:
    void OnCreate() override;

private:
    void ViewDetail();
    Ref<player_data::ItemInfo> itemInfo;
};

}
