#pragma once
#include "engine/ui/lists.h"
#include "game/records/items/inventory.h"
#include "game/records/items/rune_kinds.h"

namespace items {

class ItemCell;
class RuneSimpleInfoView;

// A line of the preview: a name with one value, with the two ends of a range, or alone.
struct ReforgeLine {
    std::string name;
    std::vector<std::string> values;
};

class ReforgeStatRowView : public Component {
    RECORD(ReforgeStatRowView, Component)
    FIELD(Ref<Label>, lb_type);
    FIELD(Ref<Label>, lb_value);

    void Show(const ReforgeLine& line);
    void Hide() { gameObject->SetActive(false); }
};

// What an ore would roll anew: on the left as it is, on the right what may come of it.
class ReforgeChangePreview : public Component {
    RECORD(ReforgeChangePreview, Component)
    FIELD(Ref<GameObject>, arrow);
    FIELD(Ref<Table>, leftContainer);
    FIELD(Ref<Table>, rightContainer);
    FIELD(Ref<GameObject>, rowPrefab);
    FIELD(int, maxRow) = 4;

    void Show(const Ref<EquipmentCollectData>& item, ReforgeType type);  // Undefined hides it
    void Hide() { gameObject->SetActive(false); }

    static std::vector<ReforgeLine> Current(const Ref<EquipmentCollectData>& item, ReforgeType type);
    static std::vector<ReforgeLine> Prediction(const Ref<EquipmentCollectData>& item, ReforgeType type);

protected:
    void OnCreate() override;
};

// The panel on which an ore is chosen for a piece and the reforge is begun.
class RuneManagerPopupEquipmentForge : public Component {
    RECORD(RuneManagerPopupEquipmentForge, Component)
    FIELD(Ref<ItemCell>, equipmentCard);
    FIELD(Ref<RuneSimpleInfoView>, runeCard);
    FIELD(Ref<Label>, lbReforeTime);
    FIELD(Ref<ReforgeChangePreview>, changePreview);
    FIELD(Ref<Label>, hint);  // while no ore is chosen
    FIELD(Ref<GameObject>, btnReforgeFree);
    FIELD(Ref<GameObject>, btnReforgePrice);
    FIELD(Ref<Label>, lbReforePrice);
    FIELD(Ref<Table>, tablePrice);
    FIELD(Ref<GameObject>, btnClose);

    void ListenerOnClose(Callback<> action) { onClose = std::move(action); }
    void Show(const Ref<EquipmentCollectData>& item);     // with no ore chosen
    void SetRune(const Ref<Rune>& rune);                  // the chosen kind again puts it back
    void Refresh(const Ref<EquipmentCollectData>& item);  // keeps the ore while it can still be used
    void Hide() { gameObject->SetActive(false); }

protected:
    void OnCreate() override;

private:
    void ShowItem(const Ref<EquipmentCollectData>& item);
    void Choose(Ref<Rune> rune);
    void PressReforge();
    void SendReforge();
    void Close();

    Ref<EquipmentCollectData> equipmentCollectData;
    Ref<Rune> runeData;
    Callback<> onClose;
};

}
