#pragma once
#include "engine/core/callback.h"
#include "engine/core/json.h"
#include "engine/scene/scene.h"

namespace engine {

// Something that is loaded by its resource path and shared by all who use it.
class Asset : public Object {
    RECORD(Asset)
    std::string name;  // the last part of the path
    std::string path;
};

class TextAsset : public Asset {
    RECORD(TextAsset, Asset)
    std::string text;
};

// The game's resources. A path has no extension and is found without regard to letter case; what isn't there is none.
class Assets {
public:
    template <class T>
    static Ref<T> Load(std::string_view path) {
        return Cast<T>(Load(path, TypeOf<T>()));
    }
    static Ref<Object> Load(std::string_view path, const Type* type = nullptr);  // none: of any kind
    static Ref<Object> AtHand(std::string_view path);                            // what has been loaded before
    static bool Exists(std::string_view path);
    template <class T>
    static std::vector<Ref<T>> LoadAll(std::string_view folder) {
        std::vector<Ref<T>> all;
        for (auto& path : Folder(folder))
            if (auto asset = Load<T>(path)) all.push_back(asset);
        return all;
    }
    static std::vector<std::string> Folder(std::string_view folder);  // the paths below it, sorted

    // Answers once, by one of the two callbacks: at once if the asset is at hand, else in a later frame.
    template <class T>
    static void LoadInBackground(std::string_view path, Callback<Ref<T>> success, Callback<std::string> failure = {}) {
        Request(
            path, TypeOf<T>(), [=](const Ref<Object>& asset) { success(Cast<T>(asset)); }, std::move(failure));
    }

    // A settings record: one instance for the whole process, read from "Settings/" and the record's name.
    template <class T>
    static Ref<T> Settings() {
        static Ref<T> record = Cast<T>(ReadSettings(TypeOf<T>()));
        return record;
    }

    // How a kind of asset is made. `ending` is that of its files: ".webp".
    using Reader = Ref<Object> (*)(const std::string& path, std::string&& bytes);
    struct Kind {
        Kind(const char* ending, const Type* (*type)(), Reader reader);
    };

    // Tests put texts and pictures in place of files. Forget drops all that was loaded, and brings the files back.
    static void Put(std::string_view path, std::string_view ending, std::string bytes);
    static void Forget();

private:
    friend class Loop;
    static Ref<Object> ReadSettings(const Type* type);
    static void Request(std::string_view path, const Type* type, Callback<Ref<Object>> success,
                        Callback<std::string> failure);
    static void Answer();  // once a frame
};

extern template const Type* TypeOf<Asset>();
extern template const Type* TypeOf<TextAsset>();

}
