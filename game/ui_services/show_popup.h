#pragma once
#include "game/ui_services/popup.h"
#include <algorithm>
#include <tuple>

namespace ui_services {

// A path among the arguments of a template.
template <std::size_t length>
struct PopupPath {
    consteval PopupPath(const char (&path)[length]) { std::copy_n(path, length, text); }
    char text[length];
};

// Most popups are shown with the value of their signal, or with none:
//     using ShowBannerPopupCmd =
//         ShowPopupCmd<BannerPopup, "GUIPrefabs/Popups/BannerPopup", PopupCamera::UI_2, ShowBannerParameter>;
template <class Popup, PopupPath path, PopupCamera camera = PopupCamera::UI_1, class... Parameter>
class ShowPopupCmd : public BaseShowPopupCmd {
    std::tuple<Inject<Parameter>...> parameter;
    void Execute() override {
        auto popup = GetInstance<Popup>(path.text, camera);
        std::apply([&](auto&... value) { popup->Show(*value...); }, parameter);
    }
};

}
