#pragma once
#include "engine/core/dictionary.h"
#include "engine/ui/widgets.h"

namespace engine {

// What a page asks of the game: "reward", with "type", "value" and "id".
struct WebMessage {
    std::string page;  // its address
    std::string path;
    OrderedMap<std::string> arguments;
};

// A page over the whole screen. This view shows its plain words; its button and the back key say "close" for it.
class WebView : public Component {
    RECORD(WebView, Component)
    FIELD(Ref<Label>, words);
    FIELD(Ref<GameObject>, spinner);  // until the page is there
    FIELD(Ref<GameObject>, close);
    CallbackList<WebMessage> onMessage;

    static Ref<WebView> Create();
    void Load(const std::string& address);
    static std::string PlainText(std::string_view page);

protected:
    void OnCreate() override;
    void OnLateFrame() override;

private:
    void Show(const Ref<class WebRequest>& page);
    void SayClose() { onMessage({address, "close", {}}); }
    std::string address;
};

}
