#pragma once
#include "game/doors/card_signals.h"
#include "game/shop/cards/card_view.h"
#include "game/ui_services/popup.h"

namespace shop {

// When what happens: frames of a thirtieth of a second, from the beginning of the show.
struct DrawFrameData {
    RECORD(DrawFrameData)
    FIELD(int, switchFrame) = 0;  // the cards appear
    FIELD(int, endFrame) = 0;     // the cards can be turned over
};

// Shows what was drawn. A pack bursts open and deals its cards; a single card turns over by itself.
class DrawShopBoughtPopup : public ui_services::BasePopup {
    RECORD(DrawShopBoughtPopup, ui_services::BasePopup)
    FIELD(Ref<GameObject>, closeBtn);
    FIELD(Ref<GameObject>, closeBtnLarge);  // around the cards
    FIELD(Ref<GameObject>, openAllBtn);
    FIELD(Ref<GameObject>, btnBuyMore);
    FIELD(Ref<Label>, lb_about);
    FIELD(Ref<Label>, lb_price);
    FIELD(Ref<Sprite>, sp_currency);
    FIELD(Ref<GameObject>, bgSingle);
    FIELD(Ref<GameObject>, bgPack);
    FIELD(Ref<DrawCardChangeTexture>, pack);
    FIELD(Ref<GameObject>, burst);  // as the pack opens
    FIELD(Ref<GameObject>, packCardContainer);
    FIELD(Ref<Tweener>, shake);
    FIELD(DrawFrameData, frameSingle);
    FIELD(DrawFrameData, framePack);
    FIELD(float, singleScale) = 2;  // of a card that comes alone
    FIELD(Vector2, cardStep);       // from one place to the next
    FIELD(float, fxCardHighDuration) = 0.7f;
    static constexpr float FPS = 30;
    static constexpr int MAX_CARDS = 11;

    void Show(const ShowShopTreasureChestFxParameter& parameter);
    void OnDrawHighGradeCard() { shake->Restart(); }
    bool EnableBack() override { return closeBtn->ActiveSelf() || openAllBtn->ActiveSelf(); }
    void ExecuteBack() override { closeBtn->ActiveSelf() ? Close() : TurnAll(); }
    Ref<GameObject> BackButton() override { return closeBtn->ActiveSelf() ? closeBtn : openAllBtn; }

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    using Items = player_data::ItemList;
    void Clear();
    void TakeItems(Items items);
    void PlaceCards();
    Vector3 PlaceOf(int index) const;
    void ActivateCards();
    Routine TurnSingle(int ofShow);
    void TurnAll() { StartTask(OpenAll(shows)); }
    Routine OpenAll(int ofShow);
    void ShowDoneButtons();
    void BuyMore();
    void Close();

    bool IsPack() const { return cardItems.size() > 1; }
    bool Reaches(int frame) const { return elapsed >= float(frame) / FPS; }

    ShowShopTreasureChestFxParameter parameter;
    Items cardItems;                               // the first precious one leads
    DrawCardType cardType = DrawCardType::WEAPON;  // all backs look alike
    std::vector<Ref<DrawShopBoughtCardView>> cards;
    enum class Step { Waiting, Dealt, Done } step = Step::Done;
    float elapsed = 0;
    int shows = 0;  // what an earlier one still waits for is dropped
};

}
