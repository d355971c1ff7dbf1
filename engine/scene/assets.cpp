#include "engine/scene/assets.h"
#include "engine/core/guard.h"
#include "engine/scene/asset_bundle.h"
#include <filesystem>
#include <fstream>
#include <map>
#include <zip.h>

namespace engine {
namespace {

// A packed file, read piece by piece.
class Archive {
public:
    explicit Archive(const std::string& file) : opened(zip_open(file.c_str(), ZIP_RDONLY, nullptr), &zip_discard) {
        if (!opened) Raise(ErrorKind::BadData, file + " is no bundle of resources");
    }
    std::vector<std::string> Names() const {
        std::vector<std::string> names;
        for (zip_int64_t i = 0; i < zip_get_num_entries(opened.get(), 0); ++i) {
            if (const char* name = zip_get_name(opened.get(), zip_uint64_t(i), 0)) names.push_back(name);
        }
        return names;
    }
    std::string Read(const std::string& name) const {
        zip_stat_t entry;
        std::unique_ptr<zip_file_t, int (*)(zip_file_t*)> file(zip_fopen(opened.get(), name.c_str(), 0), &zip_fclose);
        if (!file || zip_stat(opened.get(), name.c_str(), 0, &entry) != 0) Raise(ErrorKind::BadData, "can't be read");
        std::string bytes(entry.size, '\0');
        if (zip_fread(file.get(), bytes.data(), bytes.size()) != zip_int64_t(bytes.size()))
            Raise(ErrorKind::BadData, "is damaged");
        return bytes;
    }

private:
    std::unique_ptr<zip_t, void (*)(zip_t*)> opened;
};

struct KindOfAsset {
    std::string ending;
    const Type* (*type)();
    Assets::Reader read;
};
std::vector<KindOfAsset>& Kinds() {
    static std::vector<KindOfAsset> all;
    return all;
}

struct Entry {
    std::string path;         // as it is written on disk, without its ending
    std::string file, bytes;  // bytes stand in for a file
    const KindOfAsset* kind = nullptr;
    bool tried = false;
    Ref<Object> asset;
    std::shared_ptr<Archive> archive;  // that holds the file
};

std::string Folded(std::string_view path) {
    std::string key(path);
    for (char& c : key)
        if (c >= 'A' && c <= 'Z') c += 'a' - 'A';
    return key;
}

const KindOfAsset* KindOf(std::string_view file) {
    const KindOfAsset* best = nullptr;
    for (auto& kind : Kinds())
        if (file.ends_with(kind.ending) && (!best || kind.ending.size() > best->ending.size())) best = &kind;
    return best;
}

// Resources lie beside the program: those that the build made, and those written by hand.
std::vector<std::filesystem::path> Roots() {
    auto folder = std::filesystem::read_symlink("/proc/self/exe").parent_path();
    return {folder / "resources", folder / "assets"};
}

// All resources by their folded paths. Later roots take the place of earlier ones.
std::map<std::string, Entry, std::less<>>& Index() {
    static std::map<std::string, Entry, std::less<>> index = [] {
        std::map<std::string, Entry, std::less<>> all;
        for (auto& root : Roots()) {
            std::error_code missing;
            for (auto& file : std::filesystem::recursive_directory_iterator(root, missing)) {
                if (!file.is_regular_file()) continue;
                auto name = file.path().native().substr(root.native().size() + 1);
                auto* kind = KindOf(name);
                if (!kind) continue;
                auto path = name.substr(0, name.size() - kind->ending.size());
                auto& entry = all[Folded(path)];
                if (!entry.file.empty() && entry.kind != kind) LogWarning("{} stands for two kinds of resources", path);
                entry = {path, file.path().string(), {}, kind};
            }
        }
        return all;
    }();
    return index;
}

Entry* FindEntry(std::string_view path) {
    auto found = Index().find(Folded(path));
    return found == Index().end() ? nullptr : &found->second;
}

const Ref<Object>& LoadEntry(Entry& entry) {
    if (std::exchange(entry.tried, true)) return entry.asset;
    auto* scene = std::exchange(Region::Current(), &Region::Process());
    Guard(LogLevel::Error, "resource " + entry.path, [&] {
        std::string bytes = entry.bytes;
        if (entry.archive) {
            bytes = entry.archive->Read(entry.file);
        } else if (!entry.file.empty()) {
            std::ifstream in(entry.file, std::ios::binary);
            bytes.resize(std::filesystem::file_size(entry.file));
            if (!in.read(bytes.data(), std::streamsize(bytes.size()))) Raise(ErrorKind::BadData, "cannot be read");
        }
        entry.asset = entry.kind->read(entry.path, std::move(bytes));
        if (auto* asset = dynamic_cast<Asset*>(entry.asset.Raw())) {
            asset->path = entry.path;
            asset->name = entry.path.substr(entry.path.rfind('/') + 1);
        }
    });
    Region::Current() = scene;
    return entry.asset;
}

struct Wanted {
    std::string path;
    const Type* type;
    Callback<Ref<Object>> success;
    Callback<std::string> failure;
};
std::vector<Wanted> wanted;

bool Fits(const Ref<Object>& asset, const Type* type) {
    if (!asset) return false;
    auto* real = Type::Of(*asset);
    return real ? real->Is(type) : *type->info == typeid(*asset.Raw());
}

Ref<Object> ReadText(const std::string&, std::string&& bytes) {
    auto asset = Make<TextAsset>();
    asset->text = std::move(bytes);
    return asset;
}
Assets::Kind text(".txt", &TypeOf<TextAsset>, &ReadText), json(".json", &TypeOf<TextAsset>, &ReadText);
Registered<TextAsset> registered;

}

Assets::Kind::Kind(const char* ending, const Type* (*type)(), Reader reader) {
    Kinds().reserve(64);
    Kinds().push_back({ending, type, reader});
}

bool Assets::Exists(std::string_view path) { return !path.empty() && FindEntry(path); }

Ref<Object> Assets::Load(std::string_view path, const Type* type) {
    auto* entry = path.empty() ? nullptr : FindEntry(path);
    if (!entry || (type && !entry->kind->type()->Is(type))) return {};
    auto& asset = LoadEntry(*entry);
    return !type || Fits(asset, type) ? asset : Ref<Object>();
}
Ref<Object> Assets::AtHand(std::string_view path) {
    auto* entry = path.empty() ? nullptr : FindEntry(path);
    return entry ? entry->asset : Ref<Object>();
}

std::vector<std::string> Assets::Folder(std::string_view folder) {
    std::vector<std::string> all;
    std::string start = Folded(folder);
    if (!start.empty() && start.back() != '/') start += '/';
    for (auto i = Index().lower_bound(start); i != Index().end() && i->first.starts_with(start); ++i)
        all.push_back(i->second.path);
    return all;
}

void Assets::Request(std::string_view path, const Type* type, Callback<Ref<Object>> success,
                     Callback<std::string> failure) {
    auto* entry = path.empty() ? nullptr : FindEntry(path);
    if (entry && entry->asset && Fits(entry->asset, type)) success(entry->asset);
    else wanted.push_back({std::string(path), type, std::move(success), std::move(failure)});
}

void Assets::Answer() {
    for (auto& request : std::exchange(wanted, {})) {
        Guard(LogLevel::Exception, request.path, [&] {
            if (auto asset = Load(request.path, request.type)) request.success(asset);
            else request.failure(request.path);
        });
    }
}

Ref<Object> Assets::ReadSettings(const Type* type) {
    auto record = type->make();
    std::string path = std::string("Settings/") + type->name;
    if (auto text = Load<TextAsset>(path)) {
        Guard(LogLevel::Error, "settings " + path,
              [&] { json::Read(type, type->fromObject(record.Raw()), text->text); });
    }
    return record;
}

static std::map<std::string, std::optional<Entry>> replaced;  // what stood there, if anything, before a test

void Assets::Put(std::string_view path, std::string_view ending, std::string bytes) {
    const std::string key = Folded(path);
    auto* before = FindEntry(path);
    replaced.try_emplace(key, before ? std::optional(*before) : std::nullopt);
    Index()[key] = {std::string(path), {}, std::move(bytes), KindOf(ending)};
}

Ref<AssetBundle> AssetBundle::Open(const std::string& file) {
    auto archive = std::make_shared<Archive>(file);
    auto bundle = Make<AssetBundle>();
    for (const std::string& name : archive->Names()) {
        const auto* kind = KindOf(name);
        if (!kind) continue;
        const std::string path = name.substr(0, name.size() - kind->ending.size());
        Index()[Folded(path)] = {
            .path = path, .file = name, .bytes = {}, .kind = kind, .asset = {}, .archive = archive};
        bundle->paths.push_back(path);
    }
    return bundle;
}

void Assets::Forget() {
    for (auto& [path, before] : std::exchange(replaced, {}))
        if (before) Index()[path] = *before;
        else Index().erase(path);
    for (auto& [path, entry] : Index()) {
        entry.asset = nullptr;
        entry.tried = false;
    }
}

template const Type* TypeOf<Asset>();
template const Type* TypeOf<TextAsset>();

}
