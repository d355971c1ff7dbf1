/*
 * Puts an offer before the player and passes the choice on through the offer's own callbacks.
 * Dispatching ShowViewVideoAdsPopupSignal runs the command bound to it, which shows the popup with
 * the signal's parameter. Both buttons and the back key end in Answer, and the popup itself
 * neither compares nor takes any points.
 */
#include "game/shop/ads/video_offer.h"
#include "engine/core/text.h"
#include "engine/ui/touch.h"
#include "game/app/feature.h"
#include "game/ui_services/popup.h"
#include "game/ui_services/show_popup.h"

namespace shop {
namespace {

class ViewVideoAdsPopup : public ui_services::BasePopup {
    RECORD(ViewVideoAdsPopup, ui_services::BasePopup)
    FIELD(Ref<Label>, lb_desc);
    FIELD(Ref<Label>, lb_current);
    FIELD(Ref<Label>, lb_require);
    FIELD(Ref<GameObject>, btn_cancel);
    FIELD(Ref<GameObject>, btn_confirm);

    void Show(const ShowViewVideoAdsPopupParameter& offer) {
        SetActive(true);
        parameter = offer;
        lb_desc->text = offer.desc;
        lb_current->text = ToText(offer.currentVod);
        lb_require->text = ToText(offer.vodRequire);
    }
    bool EnableBack() override { return true; }
    void ExecuteBack() override { Answer(parameter.cancel); }

protected:
    void OnCreate() override {
        BasePopup::OnCreate();
        OnClick(btn_cancel).Add(this, [this] { Answer(parameter.cancel); });
        OnClick(btn_confirm).Add(this, [this] { Answer(parameter.confirm); });
    }

private:
    // Hides first, so that an action which opens this popup again is not undone by the Hide. The
    // callback comes by value and therefore survives a Show that overwrites `parameter` while it
    // runs.
    void Answer(Callback<> action) {
        Hide();
        action();
    }
    ShowViewVideoAdsPopupParameter parameter;
};

using ShowViewVideoAdsPopupCmd =
    ui_services::ShowPopupCmd<ViewVideoAdsPopup, "GUIPrefabs/Popups/ViewVideoAdsPopup", ui_services::PopupCamera::UI_2,
                              ShowViewVideoAdsPopupParameter>;

void BindVideoOffer(Context& context) {
    context.commandBinder->Bind<ShowViewVideoAdsPopupSignal>().To<ShowViewVideoAdsPopupCmd>();
}

const Registered<ViewVideoAdsPopup> registered;
const app::Feature feature("video offer", BindVideoOffer);

}
}
