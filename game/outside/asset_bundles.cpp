/*
 * Keeps the listed bundles on disk and a record file beside them that tells which version of each
 * has come. The list must be set first, for both fetching and opening walk through it. A fetch
 * compares the list with the record, loads what differs bundle by bundle, and records each one as
 * soon as it is complete. Opening goes the other way: a bundle that can't be opened loses its
 * record, so the next comparison finds it missing.
 */
#include "game/outside/asset_bundles.h"
#include "engine/core/log.h"
#include "engine/io/files.h"
#include "engine/io/web.h"
#include "game/app/coroutiner.h"
#include <filesystem>

namespace services {

using config::AssetsBundleData;

std::string AssetBundleManager::GetDirectory() { return files::Persistent() + "/Bundles"; }
static std::string AssetBundlesDownloadedPath() {
    return AssetBundleManager::GetDirectory() + "/AssetBundlesDownloaded.txt";
}

// The list may come from elsewhere, and its names become files.
static bool IsPlainName(const std::string& name) {
    // A slash would lead into another directory, a leading dot covers "." and "..", and a zero
    // byte would cut the path short where it is handed on as a C string. The last test refuses
    // "AssetBundlesDownloaded.txt", since a bundle of that name would overwrite the record itself.
    return !name.empty() && !name.starts_with('.') && name.find('/') == name.npos && name.find('\0') == name.npos &&
           !AssetBundlesDownloadedPath().ends_with("/" + name);
}

// Replaces the whole former list. Refused names are dropped here once, so the methods that build
// paths from the list needn't check them again.
void AssetBundleManager::SetAssetBundlesData(const config::AssetsVersionConfig& list) {
    listAssets = list.GetList();
    std::erase_if(listAssets, [](const AssetsBundleData& bundle) {
        if (IsPlainName(bundle.bundleName)) return false;
        LogError("a bundle can't be called \"{}\"", bundle.bundleName);
        return true;
    });
}

// ---- What is there

static std::vector<AssetBundlesDownloaded> ReadRecords() {
    const std::string path = AssetBundlesDownloadedPath();
    // No file is the ordinary case before the first fetch, so it gives an empty record without a
    // warning.
    if (files::IsMissing(path)) return {};
    try {
        return json::To<std::vector<AssetBundlesDownloaded>>(files::Unframe(files::Read(path)), path);
    } catch (const std::exception& error) {
        LogWarning("all bundles are fetched again, for {} can't be read: {}", path, error.what());
        return {};
    }
}

// The disk is read at the first call only. The reference shows the member itself, which a later
// save replaces, so callers who want to change the records take a copy.
const AssetBundleManager::Records& AssetBundleManager::AssetBundlesDownloadedData() {
    if (!downloaded) downloaded = ReadRecords();
    return *downloaded;
}

std::string AssetBundleManager::SaveDownloadedData(Records changed) {
    try {
        // The file is written before the member changes. If writing throws, the member still holds
        // the former records and claims nothing that the disk lacks.
        files::Write(AssetBundlesDownloadedPath(), files::Frame(json::From(changed, false)));
        downloaded = std::move(changed);
        return {};
    } catch (const std::exception& error) {
        LogWarning("what bundles there are isn't recorded: {}", error.what());
        return error.what();
    }
}

// Keeps one record per name: with "a" recorded at version "1", a fetched "a" of version "2"
// changes that entry, while an unknown "b" is appended.
std::string AssetBundleManager::DownloadComplete(const AssetsBundleData& bundle) {
    Records records = AssetBundlesDownloadedData();
    auto known = std::ranges::find(records, bundle.bundleName, &AssetBundlesDownloaded::bundleName);
    if (known == records.end()) records.push_back({bundle.bundleName, bundle.version});
    else known->version = bundle.version;
    return SaveDownloadedData(std::move(records));
}

// Name and version must both match, as text. With a, b and c listed, a recorded at the listed
// version and b at another, the result is b and c, in the order of the list.
std::vector<AssetsBundleData> AssetBundleManager::AssetBundleRequireDownload() {
    auto missing = listAssets;
    std::erase_if(missing, [&records = AssetBundlesDownloadedData()](const AssetsBundleData& bundle) {
        return std::ranges::any_of(records, [&](const AssetBundlesDownloaded& record) {
            return record.bundleName == bundle.bundleName && record.version == bundle.version;
        });
    });
    return missing;
}

// ---- Fetching and opening

void AssetBundleManager::DownloadAssetBundles(Callback<> onFinish, Callback<std::string> onError,
                                              Callback<float> progress) {
    app::VORNCoroutiner::StartCoroutine(Download(std::move(onFinish), std::move(onError), std::move(progress)));
}

Routine AssetBundleManager::Download(Callback<> onFinish, Callback<std::string> onError, Callback<float> progress) {
    // The work is settled here, before the first wait; the records that are saved on the way don't
    // alter this copy.
    const auto missing = AssetBundleRequireDownload();
    std::error_code untold;  // the download fails then, and says why
    std::filesystem::create_directories(GetDirectory(), untold);
    for (std::size_t i = 0; i < missing.size(); ++i) {
        auto request = WebRequest::Download(missing[i].GetUrl(), GetDirectory() + "/" + missing[i].bundleName);
        while (!request->Done()) {
            // Each bundle has an equal share, whatever its size. Halfway through the second of
            // four this tells (0.5 + 1) / 4 = 0.375. The clamp keeps a request from reaching
            // beyond its own share.
            progress((std::clamp(request->Progress(), 0.0f, 1.0f) + float(i)) / float(missing.size()));
            co_yield NextFrame{};
        }
        if (!request->Error().empty()) co_return onError(request->Error());
        // Recording inside the loop lets a run that breaks off at the third bundle keep the first
        // two. A bundle that can't be recorded ends the run too, as it would count as missing at
        // the next start.
        if (const std::string error = DownloadComplete(missing[i]); !error.empty()) co_return onError(error);
    }
    // Reached at once when nothing was missing; progress isn't called then, and nothing is divided
    // by zero.
    onFinish();
}

void AssetBundleManager::LoadBundles() {
    for (auto& bundle : listAssets) LoadBundle(bundle.bundleName);
}

Ref<AssetBundle> AssetBundleManager::LoadBundle(const std::string& bundleName) {
    if (auto* known = opened.Find(bundleName)) return *known;
    try {
        // The right side is evaluated first, so a bundle that throws leaves no empty entry in
        // opened, and a later call tries it again.
        return opened[bundleName] = AssetBundle::Open(GetDirectory() + "/" + bundleName);
    } catch (const std::exception& error) {
        LogWarning("the game goes on with what it has: {}", error.what());
        Records records = AssetBundlesDownloadedData();
        // The file is written only if there was a record to drop.
        if (std::erase_if(records, [&](auto& record) { return record.bundleName == bundleName; }))
            SaveDownloadedData(std::move(records));
        return {};
    }
}

}
