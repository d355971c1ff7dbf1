#pragma once
#include "engine/scene/asset_bundle.h"
#include "game/config/remote/assets_version_config.h"

namespace services {
using namespace engine;

struct AssetBundlesDownloaded {
    RECORD(AssetBundlesDownloaded)
    FIELD(std::string, bundleName);
    FIELD(std::string, version);
};

// Fetches the bundles that the table AssetsVersionConfig lists, and keeps them with the player's data. A bundle counts
// as there once the whole of its version has come.
class AssetBundleManager : public Object {
public:
    void SetAssetBundlesData(const config::AssetsVersionConfig& list);
    std::vector<config::AssetsBundleData> AssetBundleRequireDownload();  // missing or outdated

    // One after another. The first that fails ends the row, and is told by onError.
    void DownloadAssetBundles(Callback<> onFinish, Callback<std::string> onError, Callback<float> progress);

    // Puts its resources in place of the shipped ones; once. None where it isn't there or can't be read; the
    // next start fetches it again.
    Ref<AssetBundle> LoadBundle(const std::string& bundleName);
    void LoadBundles();  // all that are listed

    static std::string GetDirectory();

private:
    using Records = std::vector<AssetBundlesDownloaded>;
    const Records& AssetBundlesDownloadedData();
    // Both give what went wrong, if anything did.
    std::string SaveDownloadedData(Records changed);
    std::string DownloadComplete(const config::AssetsBundleData& bundle);

    Routine Download(Callback<> onFinish, Callback<std::string> onError, Callback<float> progress);

    std::vector<config::AssetsBundleData> listAssets;  // the largest first
    std::optional<Records> downloaded;                 // as on the disk, once it was read
    OrderedMap<Ref<AssetBundle>> opened;
};

}
