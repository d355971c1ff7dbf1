#include "engine/ui/web_view.h"
#include "engine/core/text.h"
#include "engine/io/input.h"
#include "engine/io/web.h"
#include "engine/io/window_keys.h"
#include "engine/scene/assets.h"
#include "engine/ui/touch.h"

namespace engine {

static Registered<WebView> registered;

Ref<WebView> WebView::Create() { return Copy(Assets::Load<GameObject>("Platform/WebView"))->Get<WebView>(); }

void WebView::OnCreate() { OnClick(close).Add(this, &WebView::SayClose); }

// Late, so that the game has already passed over this frame's back key.
void WebView::OnLateFrame() {
    if (Input::Pressed(backKey)) Touches::Click(close);
}

void WebView::Load(const std::string& page) {
    address = page;
    words->text.clear();
    spinner->SetActive(true);
    WebRequest::Get(page)->onDone.Add(this, &WebView::Show);
}

void WebView::Show(const Ref<WebRequest>& page) {
    spinner->SetActive(false);
    words->text = PlainText(page->Text().empty() ? page->Error() : page->Text());
}

std::string WebView::PlainText(std::string_view page) {
    std::string text;
    for (std::size_t i = 0; i < page.size(); ++i) {
        if (page[i] != '<') {
            text += page[i];
            continue;
        }
        const std::size_t end = std::min(page.find('>', i), page.size());
        if (page.substr(i, end - i) == "</p") text += '\n';
        i = end;
    }
    return std::string(Trim(text));
}

}
