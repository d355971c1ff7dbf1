#include "engine/render/render.h"

namespace engine {

namespace {

// Two names of one thing.
std::string_view Plain(std::string_view property) {
    if (property == "_basetexture") return "_MainTex";
    if (property == "_MainColor") return "_Color";
    return property;
}

struct Known {
    std::string_view name;
    Color value;
    std::string_view shader = {};
};
const Known known[] = {{"_MainTex", {}},
                       {"_Color", {1, 1, 1, 1}},
                       {"_Alpha", {1}},
                       {"_flashColor", {1, 1, 1, 1}},
                       {"_flashValue", {0}},
                       {"_rimlightcolor", {1, 1, 1, 1}},
                       {"_rimlightscale", {0}},
                       {"_Glow", {1}, "Additive"},
                       {"_Grey", {1}, "Grey"},
                       {"_Outer", {1, 1, 1, 1}, "Ring"},
                       {"_Inner", {1, 1, 1, 1}, "Ring"},
                       {"_Breadth", {0}, "Ring"},
                       {"_HoleCenter", {0, 0, 0, 0}, "Mask"},
                       {"_HoleSize", {0, 0, 0, 0}, "Mask"},
                       {"_HoleRound", {0}, "Mask"},
                       {"_HoleSoft", {2}, "Mask"}};

const Known* FindKnown(std::string_view property, std::string_view shader) {
    for (auto& k : known)
        if (k.name == property && (k.shader.empty() || k.shader == shader)) return &k;
    return nullptr;
}

OrderedMap<Color>& Globals() {
    static OrderedMap<Color> all;
    return all;
}

// A material as it is stored.
struct MaterialFile {
    RECORD(MaterialFile)
    FIELD(std::string, shader) = "Sprite";
    FIELD(int, drawOrder) = 0;
    FIELD(bool, cullBack) = false;
    FIELD(OrderedMap<float>, floats);
    FIELD(OrderedMap<Color>, colors);
    FIELD(OrderedMap<std::string>, textures);
};

Registered<Material> registered;
Assets::Kind kind(".material.json", &TypeOf<Material>, [](const std::string&, std::string&& bytes) -> Ref<Object> {
    auto stored = json::To<MaterialFile>(bytes);
    auto material = Material::New(stored.shader);
    material->drawOrder = stored.drawOrder;
    material->cullBack = stored.cullBack;
    for (auto& entry : stored.floats) material->SetFloat(entry.first, entry.second);
    for (auto& entry : stored.colors) material->SetColor(entry.first, entry.second);
    for (auto& entry : stored.textures) {
        auto texture = Assets::Load<Texture>(entry.second);
        if (!texture) Raise(ErrorKind::BadData, "its texture " + entry.second + " is missing");
        material->SetTexture(entry.first, texture);
    }
    return material;
});

}

Ref<Material> Material::New(std::string_view shader) {
    auto material = Make<Material>();
    material->shader = material->name = std::string(shader);
    return material;
}

Ref<Material> Material::CopyOf(const Ref<Material>& other) {
    auto copy = Make<Material>();
    copy->name = other->name;
    copy->path = other->path;
    copy->shader = other->shader;
    copy->drawOrder = other->drawOrder;
    copy->cullBack = other->cullBack;
    copy->values = other->values;
    return copy;
}

const Material::Value* Material::Find(std::string_view property) const {
    property = Plain(property);
    for (auto& value : values)
        if (value.name == property) return &value;
    return nullptr;
}

Material::Value& Material::Own(std::string_view property) {
    if (auto* found = Find(property)) return const_cast<Value&>(*found);
    return values.emplace_back(Value{std::string(Plain(property)), GetColor(property), {}, {}, {1, 1}});
}

bool Material::Has(std::string_view property) const { return Find(property) || FindKnown(Plain(property), shader); }

Color Material::GetColor(std::string_view property) const {
    if (auto* value = Find(property)) return value->color;
    if (auto* global = Globals().Find(Plain(property))) return *global;
    auto* usual = FindKnown(Plain(property), shader);
    return usual ? usual->value : Color{0, 0, 0, 0};
}
void Material::SetColor(std::string_view property, const Color& value) { Own(property).color = value; }
float Material::GetFloat(std::string_view property) const { return GetColor(property).r; }
void Material::SetFloat(std::string_view property, float value) { Own(property).color = {value, value, value, value}; }

Ref<Texture> Material::GetTexture(std::string_view property) const {
    auto* value = Find(property);
    return value ? value->texture : Ref<Texture>();
}
void Material::SetTexture(std::string_view property, const Ref<Texture>& texture) { Own(property).texture = texture; }
Vector2 Material::GetTextureOffset(std::string_view property) const {
    auto* value = Find(property);
    return value ? value->offset : Vector2{};
}
void Material::SetTextureOffset(std::string_view property, Vector2 offset) { Own(property).offset = offset; }
void Material::SetTextureScale(std::string_view property, Vector2 scale) { Own(property).scale = scale; }

void Material::SetGlobalColor(std::string_view property, const Color& value) { Globals()[Plain(property)] = value; }

template const Type* TypeOf<Material>();
template const Type* TypeOf<Ref<Material>>();

}
