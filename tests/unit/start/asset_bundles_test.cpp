/*
 * Downloads bundles from a local server into a temporary folder and checks which are kept,
 * replaced or fetched again. Fetch makes a new manager with a list for one version, waits for its
 * answer in `heard` and returns it. Word then opens the bundle through that manager and reads the
 * one text in it, which tells the versions apart. Calling Fetch again plays the next start of the
 * game over the same folder.
 */
#include "game/outside/asset_bundles.h"
#include "engine/core/text.h"
#include "engine/io/files.h"
#include "engine/scene/assets.h"
#include "tests/unit/await.h"
#include "tests/unit/local_server.h"
#include "tests/unit/packed_bundle.h"
#include "tests/unit/stage.h"
#include "tests/unit/temporary_folder.h"

using namespace services;

struct Bundles : Stage {
    TemporaryFolder folder;
    LocalServer server;
    // Either "fetched" or the text of an error. Empty means no answer yet, which is what Fetch
    // waits on.
    std::string heard;

    Ref<AssetBundleManager> Fetch(const std::string& version, const std::string& names = "words") {
        config::AssetsVersionConfig list;
        for (auto& name : engine::Split(names, " ")) {
            list.assets[name] = {.bundleName = name, .host = server.address, .dir = "b", .version = version, .size = 1};
        }
        auto manager = Make<AssetBundleManager>();
        manager->SetAssetBundlesData(list);
        // Cleared before the download begins, or an answer given within the call would be wiped
        // out.
        heard.clear();
        manager->DownloadAssetBundles([this] { heard = "fetched"; },
                                      [this](const std::string& error) { heard = error; }, {});
        Await([&] { return !heard.empty(); }, [&] { Frame(0.001); });
        return manager;
    }
    // Gives an empty string both when the bundle can't be loaded and when it has no such text.
    static std::string Word(const Ref<AssetBundleManager>& manager) {
        if (!manager->LoadBundle("words")) return "";
        auto text = Assets::Load<TextAsset>("Downloaded/Word");
        return text ? text->text : "";
    }
};

TEST_F(Bundles, AreFetchedOnceForEachVersion) {
    // The server's paths are made of the list's dir, its version and the bundle's name.
    server.Set("/b/1/words", {PackedBundle("lantern")});
    server.Set("/b/2/words", {PackedBundle("road")});
    auto first = Fetch("1");
    EXPECT_EQ(heard, "fetched");
    EXPECT_TRUE(first->AssetBundleRequireDownload().empty());
    EXPECT_EQ(Word(first), "lantern");
    EXPECT_EQ(Word(Fetch("2")), "road");
}

TEST_F(Bundles, WhatFailsLeavesTheOldOne) {
    server.Set("/b/1/words", {PackedBundle("lantern")});
    Fetch("1");
    server.Set("/b/2/words", {PackedBundle("road"), 200, LocalServer::End::Cut});
    // Version 3 was never set on the server. After either failure the bundle still counts as one
    // to download, while the old file goes on being used.
    for (const char* version : {"2", "3"}) {  // cut off; an error page
        auto manager = Fetch(version);
        EXPECT_NE(heard, "fetched");
        EXPECT_EQ(manager->AssetBundleRequireDownload().size(), 1u);
        EXPECT_EQ(Word(manager), "lantern") << version;
    }
}

TEST_F(Bundles, ADamagedFileOrRecordIsNoHindrance) {
    server.Set("/b/1/words", {PackedBundle("lantern")});
    Fetch("1");
    const std::string records = AssetBundleManager::GetDirectory() + "/AssetBundlesDownloaded.txt";
    EXPECT_EQ(files::Unframe(files::Read(records)), R"([{"bundleName":"words","version":"1"}])");
    // Three kinds of damage at once: the record, the remains of a download and the bundle itself.
    files::Write(records, "torn");
    files::Write(AssetBundleManager::GetDirectory() + "/words.part", "killed in mid-download");
    files::Write(AssetBundleManager::GetDirectory() + "/words", "torn");
    auto manager = Make<AssetBundleManager>();
    // This manager has fetched nothing, so it meets the torn file as it lies there and must refuse
    // it.
    EXPECT_FALSE(manager->LoadBundle("words"));
    EXPECT_EQ(Word(Fetch("1")), "lantern");
}

TEST_F(Bundles, OneThatIsNoneIsFetchedAgain) {
    server.Set("/b/1/words", {"<html>Sign in to this network first.</html>"});
    auto manager = Fetch("1");
    EXPECT_FALSE(manager->LoadBundle("words"));
    // The page arrived whole but holds no bundle. It must stay on the list of what to download, or
    // the same version would not be asked for again below.
    EXPECT_EQ(manager->AssetBundleRequireDownload().size(), 1u);
    server.Set("/b/1/words", {PackedBundle("lantern")});
    EXPECT_EQ(Word(Fetch("1")), "lantern");
}

TEST_F(Bundles, ARecordThatCantBeWrittenIsTold) {
    server.Set("/b/1/words", {PackedBundle("lantern")});
    // Writing a file below the record's path makes that path a folder, so the record can't be
    // written there.
    files::Write(AssetBundleManager::GetDirectory() + "/AssetBundlesDownloaded.txt/in", "the way");
    Fetch("1");
    EXPECT_NE(heard, "fetched");
    EXPECT_NE(heard, "") << "the title would wait for ever";
}

TEST_F(Bundles, NamesLeadNowhereElse) {
    server.Set("/b/1/words", {PackedBundle("lantern")});
    // Names that climb out of the folder, lead into another or would overwrite the record are
    // passed over without an error. Only the last is fetched.
    Fetch("1", ".. ../../words a/b AssetBundlesDownloaded.txt words");
    EXPECT_EQ(heard, "fetched");
    EXPECT_FALSE(server.WasAskedFor("/b/1/.."));
    EXPECT_TRUE(files::Exists(AssetBundleManager::GetDirectory() + "/words"));
    EXPECT_EQ(folder.Count(), 3) << "the folder, its record and words";
}
