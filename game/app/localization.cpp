/*
 * Reads the texts of the listed languages into one store at first use and hands out the words of
 * the current one. English, first in the list, is the measure: a language can be chosen only if it
 * has every English key. A change swaps the word map, then renews font and labels, and calls
 * onChanged last, so that listeners such as LocalizedLabel already read the new words.
 */
#include "game/app/localization.h"
#include "engine/core/lists.h"
#include "engine/core/guard.h"

namespace app {

static Registered<LocalizedLabel> localizedLabel;

static const char* const order[] = {"English", "Russian", "Portuguese", "Vietnamese",        "German",
                                    "Spanish", "French",  "Italian",    "Japanese",          "Indonesian",
                                    "Thai",    "Korean",  "Filipino",   "ChineseSimplified", "ChineseTraditional"};

namespace {
using Words = OrderedMap<std::string>;

Words ReadWords(const std::string& language) {
    Words all;
    for (auto& file : Assets::LoadAll<TextAsset>("Texts/" + language)) {
        Guard(LogLevel::Error, "texts", [&] {
            json::Reader reader(file->text, file->path);
            reader.Members([&](std::string_view key) {
                // The text is read even for a key that turns out to be there twice, since the
                // reader has to get past it. The first text stays.
                std::string name(key), words(reader.Text());
                if (all.Contains(name)) LogError("{}: \"{}\" is there twice", file->path, name);
                else all[name] = std::move(words);
            });
        });
    }
    return all;
}

struct Store {
    OrderedMap<Words> languages;
    std::vector<std::string> complete;
    std::string current = order[0];
    const Words* words = nullptr;

    Store() {
        for (auto* language : order)
            if (auto all = ReadWords(language); !all.empty()) languages[language] = std::move(all);
        auto& first = languages[order[0]];
        for (auto& [language, own] : languages) {
            std::string missing;
            // Only the first missing key is kept, for the warning. Keys that English lacks do not
            // count against a language.
            for (auto& [key, words] : first)
                if (missing.empty() && !own.Contains(key)) missing = key;
            if (missing.empty()) complete.push_back(language);
            else LogWarning("{} lacks the text {}", language, missing);
        }
        // No language is added after this, so pointers into the map stay good.
        words = &first;
    }
};
Store& Texts() {
    // A local static, so the files are read when a text or language is first asked for, not at
    // program start.
    static Store store;
    return store;
}
}

const std::vector<std::string>& Localization::Languages() { return Texts().complete; }
const std::string& Localization::CurrentLanguage() { return Texts().current; }
void Localization::SetCurrentLanguage(const std::string& name) {
    auto& store = Texts();
    // An unknown or incomplete language changes nothing and tells nobody.
    if (name == store.current || !Holds(store.complete, name)) return;
    store.current = name;
    store.words = &store.languages[name];
    Font::SetLanguage(name);
    Label::LayOutAnew();
    onChanged();
}
void Localization::ApplyChangeLanguage(const std::string& name) {
    // An unknown name is tried again up to its first bracket, slash or hyphen: "Spanish (Mexico)"
    // becomes "Spanish". A name without any of these is tried whole and changes nothing.
    SetCurrentLanguage(Holds(Languages(), name)
                           ? name
                           : std::string(Trim(std::string_view(name).substr(0, name.find_first_of("([/-")))));
}
const std::string& Localization::Translation(std::string_view key) {
    // Static, because the result is a reference that must outlive the call.
    static const std::string none;
    auto* found = Texts().words->Find(key);
    return found ? *found : none;
}
bool Localization::HasTerm(std::string_view key) {
    for (auto& [name, words] : Texts().languages)
        if (words.Contains(key)) return true;
    return false;
}

std::string LocalizationText::GetString(std::string_view key, bool returnKeyIfEmpty) {
    auto& text = Localization::Translation(key);
    // An empty text is returned as it is if some language has the key: the term exists and merely
    // has no words here. Only a key that no language knows is reported and shown itself.
    if (!text.empty() || !returnKeyIfEmpty || key.empty() || Localization::HasTerm(key)) return text;
    static std::set<std::string, std::less<>> reported;
    // Each unknown key is logged once, however often it is asked for.
    if (reported.emplace(key).second) LogError("there is no text \"{}\"", key);
    return std::string(key);
}

void LocalizedLabel::OnEnable() {
    Localization::onChanged.Add(this, &LocalizedLabel::Show);
    Show();
}
void LocalizedLabel::Show() {
    if (auto label = Get<Label>()) label->text = LocalizationText::GetString(key);
}

}
