/*
 * Gives tutorial popups their common base: input handlers that pass clicks, drags and the back key
 * to the derived class, and a Show that sets the stage and title before OnShow.
 */
#include "game/tutorial/tutorial_popup.h"
#include "engine/render/camera.h"
#include "engine/ui/touch.h"
#include "game/app/application_handler.h"
#include "game/app/localization.h"

namespace tutorial {

using app::LocalizationText;

Rect ScreenIn(const Ref<GameObject>& object) {
    const Bounds view = Camera::For(object->layer)->View();
    const Matrix into = object->World().Inverse();
    // With a view from -8 to 8 and an unrotated object of scale 2 at the origin, x is -4 and the
    // width 8.
    const Vector3 least = into.Point(view.least), most = into.Point(view.most);
    return {least.x, least.y, most.x - least.x, most.y - least.y};
}

void TutorialPopup::OnCreate() {
    Touches::onClick.Add(this, [this](Ref<GameObject> object) {
        // Handlers stay subscribed, so listening is checked at each event.
        if (IsListening()) OnClick(object);
    });
    Touches::onDrag.Add(this, [this](Ref<GameObject> object, Vector2) {
        if (IsListening()) OnDrag(object);
    });
    app::ApplicationHandler::onBack.Add(this, [this] {
        if (IsListening()) OnBack();
    });
}

void TutorialPopup::Show(const Ref<TutorialStage>& shown) {
    stage = shown;
    const std::string& title = stage->Parameter().tittle;
    label_tittle->gameObject->Parent()->SetActive(!title.empty());
    if (!title.empty()) label_tittle->text = "[i]" + LocalizationText::GetString(title) + "[/i]";
    gameObject->SetActive(true);
    OnShow();
}

}
