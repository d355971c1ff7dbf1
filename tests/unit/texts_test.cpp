/*
 * Checks the translated texts as data and the way they are looked up. Key sets are read from the
 * JSON files of a language folder and compared with English, and then the translations are
 * compared with the English text mark by mark. The current language is shared by the whole
 * process, so both tests end by setting English again.
 */
#include "game/app/localization.h"
#include <gtest/gtest.h>

using namespace app;

// The placeholders and colours of a text: they must be the same in every language.
static std::multiset<std::string> Marks(const std::string& text) {
    // A multiset, because a mark used twice must be there twice, while its position may differ by
    // language. "[ff0000]{0}[-]" gives "[ff0000]", "{0}" and "[-]".
    std::multiset<std::string> marks;
    for (std::size_t i = 0; i < text.size(); ++i)
        if (text[i] == '{' || text[i] == '[') marks.insert(text.substr(i, text.find_first_of("}]", i) - i + 1));
    return marks;
}

static std::set<std::string> KeysOf(const std::string& language) {
    std::set<std::string> keys;
    for (auto& file : Assets::LoadAll<TextAsset>("Texts/" + language)) {
        json::Reader reader(file->text, file->path);
        reader.Members([&](std::string_view key) {
            keys.emplace(key);
            // The value isn't needed, but it has to be read so that the reader gets to the next
            // key.
            reader.Text();
        });
    }
    return keys;
}

static std::set<std::string> LanguagesWithAFolder() {
    std::set<std::string> languages;
    for (auto& path : Assets::Folder("Texts")) languages.insert(Split(path, "/").at(1));
    return languages;
}

TEST(Texts, AreCompleteInEveryLanguage) {
    for (auto& language : LanguagesWithAFolder()) {
        std::vector<std::string> missing;  // a single one takes the language away from its players
        // set_difference needs sorted input, which the sets provide. Keys that only the
        // translation has aren't reported.
        std::ranges::set_difference(KeysOf("English"), KeysOf(language), std::back_inserter(missing));
        EXPECT_EQ(missing, std::vector<std::string>()) << language;
        // Counted rather than searched, so a language offered twice fails as well.
        EXPECT_EQ(std::ranges::count(Localization::Languages(), language), 1) << "players aren't offered " << language;
    }
    ASSERT_GE(Localization::Languages().size(), 2u);
    EXPECT_EQ(Localization::Languages()[0], "English");
    // The loop above starts from the folders, this one from the languages offered, so neither can
    // have an entry that the other lacks unnoticed.
    for (auto& language : Localization::Languages())
        for (auto& file : Assets::LoadAll<TextAsset>("Texts/English")) {
            json::Reader reader(file->text, file->path);
            reader.Members([&](std::string_view key) {
                std::string name(key), english(reader.Text());
                Localization::SetCurrentLanguage(language);
                const std::string& text = Localization::Translation(name);
                EXPECT_EQ(Marks(text), Marks(english)) << language << ' ' << name;
                EXPECT_EQ(text.find_first_of("'\""), text.npos) << language << ' ' << name << ": ’ and “ ” are meant";
                for (auto* otherWay : {"×", "Lv {", "Lv: {"})
                    EXPECT_EQ(text.find(otherWay), text.npos) << language << ' ' << name << ": x3 and Lv.3 are meant";
            });
        }
    Localization::SetCurrentLanguage("English");
}

TEST(Texts, AMissingKeyShowsAsItself) {
    std::string ok = LocalizationText::BTN_OK;
    EXPECT_EQ(ok, "OK");
    EXPECT_EQ(LocalizationText::GetString("NO_SUCH_KEY"), "NO_SUCH_KEY");
    // With false a caller can tell a missing key from a text, instead of showing the key.
    EXPECT_EQ(LocalizationText::GetString("NO_SUCH_KEY", false), "");
    EXPECT_EQ(LocalizationText::GetString("FB_SHARE_URL"), "");  // known, but without words
    EXPECT_EQ(LocalizationText::Format("SKILL_POINT_PURCHASE_CAP", 3, 25), "Bought 3 of 25");
    // An unknown language is refused and the one in use stays.
    Localization::SetCurrentLanguage("Klingon");
    EXPECT_EQ(Localization::CurrentLanguage(), "English");
    Localization::SetCurrentLanguage("Vietnamese");
    EXPECT_EQ(std::string(LocalizationText::BTN_CANCEL), "Hủy");
    Localization::SetCurrentLanguage("English");
}
