#include "engine/io/compression.h"
#include "engine/io/device.h"
#include "tests/unit/stage.h"
#include "tests/unit/temporary_folder.h"

using namespace engine;

TEST(Files, ReplaceWholeFilesAndKeepUnreadableOnes) {
    TemporaryFolder folder;
    const std::string path = folder.path + "//data/a.txt";
    files::Write(path, "long old content");
    files::Write(path, "\xEF\xBB\xBFnew");
    EXPECT_EQ(files::ReadText(path), "new");
    EXPECT_EQ(folder.Count(), 2);
    const std::string first = files::MoveAside(path);
    EXPECT_FALSE(files::Exists(path));
    files::Write(path, "second");
    EXPECT_NE(files::MoveAside(path), first);
    EXPECT_EQ(files::ReadText(first), "new");
    EXPECT_THROW(files::Read(path), Error);
    EXPECT_THROW(files::Write(first + "/below a file", "x"), Error);
}

TEST(Files, FramedTexts) {
    EXPECT_EQ(files::Frame("ab"), std::string("\0\1\0\0\0\xFF\xFF\xFF\xFF\1\0\0\0\0\0\0\0\6\1\0\0\0\2ab\x0B", 26));
    for (std::size_t length : {0, 127, 128, 70000}) {
        std::string text(length, 'x'), frame = files::Frame(text);
        EXPECT_EQ(files::Unframe(frame), text);
        for (std::size_t cut : {std::size_t(3), frame.size() - 1})
            EXPECT_THROW(files::Unframe(frame.substr(0, cut)), Error);
    }
}

TEST(Preferences, ValuesSurviveARestart) {
    TemporaryFolder folder;
    Preferences::SetBool("muteSound", true);
    Preferences::SetString("name", "Mưa \"x\"");
    Preferences::SetFloat("volume", 0.1f);
    EXPECT_EQ(Preferences::GetInt("muteSound"), 1);
    Preferences::Flush();
    Preferences::Reload();
    EXPECT_TRUE(Preferences::GetBool("muteSound"));
    EXPECT_EQ(Preferences::GetString("name"), "Mưa \"x\"");
    EXPECT_EQ(Preferences::GetFloat("volume"), 0.1f);
    EXPECT_EQ(Preferences::GetString("muteSound", "other kind"), "other kind");
    Preferences::SetString("muteSound", "now a text");
    EXPECT_FALSE(Preferences::GetBool("muteSound"));
    Preferences::DeleteKey("muteSound");
    EXPECT_FALSE(Preferences::HasKey("muteSound"));
}

using PreferencesInPlay = Stage;
TEST_F(PreferencesInPlay, ReachTheDiskWithinASecondOfTheGamesClock) {
    TemporaryFolder folder;
    Preferences::SetInt("a", 1);
    Frame(0.9);
    EXPECT_EQ(folder.Count(), 0);
    Frame(0.2);
    EXPECT_EQ(folder.Count(), 1);
}

TEST(Preferences, AnUnreadableFileIsKept) {
    TemporaryFolder folder;
    files::Write(folder.path + "/preferences.json", "{\"ints\":{\"a\":");
    EXPECT_EQ(Preferences::GetInt("a", 7), 7);
    Preferences::SetInt("a", 8);
    Preferences::Flush();
    EXPECT_EQ(files::Read(folder.path + "/preferences.json.unreadable1"), "{\"ints\":{\"a\":");
    Preferences::Reload();
    EXPECT_EQ(Preferences::GetInt("a"), 8);
}

TEST(Compression, RoundTripsAndDamage) {
    std::string varied;
    for (int i = 0; i < 50000; ++i) varied += std::to_string(i % 977 * 31);
    for (auto& text : {std::string(), std::string("abc"), varied}) {
        auto gzip = compression::Gzip(text), lzma = compression::Lzma(text);
        EXPECT_EQ(compression::Gunzip(gzip), text);
        EXPECT_EQ(compression::Unlzma(lzma), text);
        EXPECT_THROW(compression::Gunzip(std::string_view(gzip).substr(0, gzip.size() - 9)), Error);
        if (text.size() > 100) {
            EXPECT_THROW(compression::Unlzma(std::string_view(lzma).substr(0, lzma.size() / 2)), Error);
        }
    }
    EXPECT_EQ(compression::Lzma("abc").substr(0, 13), std::string("\x5D\0\0\x20\0\3\0\0\0\0\0\0\0", 13));
    std::string bomb = compression::Lzma(std::string(1 << 20, 'x'));
    EXPECT_THROW(compression::Unlzma(bomb, 1000), Error);
    EXPECT_THROW(compression::Gunzip(compression::Gzip(varied), varied.size() - 1), Error);
}

TEST(Compression, StreamsOfOtherEncoders) {  // unknown length, end marker
    unsigned char abc[] = {0x5D, 0,    0,    0x80, 0,    0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF,
                           0,    0x30, 0x98, 0x88, 0xA4, 0x4A, 0x8E, 0x9F, 0xFF, 0xF6, 0x63, 0x80, 0};
    const std::string_view stream((const char*)abc, sizeof abc);
    EXPECT_EQ(compression::Unlzma(stream), "abc");
    std::fill(abc + 1, abc + 5, 0xFF);
    EXPECT_EQ(compression::Unlzma(stream, 3), "abc") << "a dictionary of 4 GB is never made";
}

TEST(Device, TheIdentifierStays) {
    TemporaryFolder folder;
    device::Simulate({});  // other tests have one of their own
    const std::string id = device::Identifier();
    EXPECT_EQ(id.size(), 32u);
    EXPECT_EQ(id, device::Identifier());
}
