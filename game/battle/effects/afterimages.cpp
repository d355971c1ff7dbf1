#include "game/battle/effects/afterimages.h"
#include "engine/render/model.h"
#include "engine/render/particles.h"
#include "engine/render/trail.h"
#include "game/app/object_pool.h"
#include "game/battle/animation/character_animation.h"
#include "game/battle/effects/effect_table.h"
#include "game/battle/effects/spawning.h"
#include "game/ui_services/utils.h"

namespace battle {

using AnimationMethods::SourceName;

static Registered<DashShadow, DodgeShadow, SkeletalDashShadow> registered;

// ---- The trail

void Afterimages::OnFrame() {
    float seconds = Time::Delta();
    countCD -= seconds;
    if (countCD < 0 && model && CanSpawn()) {
        if (!illus.empty() && LiveCount() > MaxInstances) ReturnIllusion(0);
        Sample(InstanceIllusion());
        countCD = 1 / float(Rate);
    }
    Fade(seconds);
}

void Afterimages::OnEnable() { NotePlace(); }

void Afterimages::OnLateFrame() {
    countReservedTime -= Time::Delta();
    if (countReservedTime < 0) NotePlace();
}

void Afterimages::NotePlace() {
    lastPos = gameObject->Position();
    lastRot = gameObject->EulerAngles();
    countReservedTime = ReservedTime;
}

void Afterimages::OnDisable() {
    countCD = -1;
    while (!illus.empty()) ReturnIllusion(0);
}

bool Afterimages::InWindow(std::string_view animationName, float time) const {
    auto window = std::find_if(frameDatas.rbegin(), frameDatas.rend(),
                               [&](auto& data) { return data.animationName == animationName; });
    if (window == frameDatas.rend()) return false;
    float start = float(window->startFrame) / Clip::frameRate;
    float end = float(window->endFrame) / Clip::frameRate;
    return (time - start) * (time - end) < 0;
}

Ref<GameObject> Afterimages::InstanceIllusion() {
    if (pool.size() <= 1) {
        auto copy = CopyInactive(model);
        pool.push_back({copy, OwnMaterials(copy)});
    }
    illus.push_back(std::move(pool.front()));
    pool.erase(pool.begin());
    auto& illusion = illus.back();
    illusion.duration = InstanceLiveTime;
    illusion.go->SetPosition(lastPos);
    illusion.go->SetEulerAngles(IllusionAngles(lastRot));
    illusion.go->SetActive(true);
    return illusion.go;
}

void Afterimages::Fade(float seconds) {
    for (std::size_t i = 0; i < illus.size();) {
        auto& illusion = illus[i];
        illusion.duration -= seconds;
        float age = InstanceLiveTime > 0 ? (InstanceLiveTime - illusion.duration) / InstanceLiveTime : 1;
        for (auto& own : illusion.mats) own->SetFloat(AlphaName, AlphaOverLifeTime.At(age));
        if (illusion.duration < 0) ReturnIllusion(i);
        else ++i;
    }
}

void Afterimages::ReturnIllusion(std::size_t index) {
    if (auto& copy = illus[index].go) {
        copy->SetActive(false);
        pool.push_back(std::move(illus[index]));
    }
    illus.erase(illus.begin() + std::ptrdiff_t(index));
}

// ---- Models with a clip player

// Leaves the figure alone: no effects that hang on it, no light of its blade, no behaviour but its clips.
static void Strip(const Ref<GameObject>& copy) {
    for (auto& component : std::vector(copy->Components()))
        if (!Cast<ClipPlayer>(component)) component->Remove();
    for (auto& effect : copy->AllBelow<app::GameObjectItem>(true))
        if (effect) effect->gameObject->Destroy();
    for (auto& particles : copy->AllBelow<ParticleSystem>(true)) particles->Remove();
    for (auto& trail : copy->AllBelow<Trail>(true)) trail->Remove();
}

static void Paint(const Ref<GameObject>& copy, const Ref<Material>& look) {
    for (auto& renderer : copy->AllBelow<Renderer>(true)) {
        --renderer->drawOrder;  // behind the fighter
        if (!look || !(Cast<Surface>(renderer) || Cast<MeshRenderer>(renderer))) continue;
        renderer->materials.assign(std::max<std::size_t>(renderer->materials.size(), 1), look);
    }
}

void DashShadow::Prepare(std::optional<Color> color) {
    if (model) model->Destroy();
    model = CopyInactive(gameObject);
    model->name = gameObject->name + " afterimage";
    Strip(model);
    auto look = material ? Material::CopyOf(material) : nullptr;
    if (look && color) look->SetColor("_Color", *color);
    Paint(model, look);
    SetReady(true);
}

void DashShadow::OnStart() {
    hasAnimator = !ignoreAnimator && Get<Animator>();
    animation = Get<ClipPlayer>();
}

void DashShadow::OnFrame() {
    if (ready) Afterimages::OnFrame();
}

bool DashShadow::CanSpawn() const {
    if (hasAnimator || !animation) return false;
    if (permanentActive) return true;
    auto playing = animation->First();
    if (!playing) return false;
    auto key = SourceName(playing->name);
    auto source = animation->Find(key);
    return source && InWindow(key, source->time) && model->Get<ClipPlayer>()->Find(key);
}

std::vector<Ref<Material>> DashShadow::OwnMaterials(const Ref<GameObject>& copy) const {
    std::vector<Ref<Material>> own;
    for (const char* name : {"body", "head", "weapon"}) {
        auto part = copy->FindDeep(name);
        auto surface = part ? part->Get<Surface>() : nullptr;
        if (!surface) {
            if (ui_services::Utils::IsTester()) LogError("{} has no surface \"{}\"", copy->name, name);
            break;
        }
        for (int slot = 0; slot < std::max(int(surface->materials.size()), 1); ++slot)
            own.push_back(surface->OwnMaterial(slot));
    }
    return own;
}

void DashShadow::Sample(const Ref<GameObject>& copy) const {
    auto playing = animation->First();
    if (!playing) return;
    auto player = copy->Get<ClipPlayer>();
    auto pose = player->Find(SourceName(playing->name));
    if (!pose) return Log("name: {}", playing->name);
    pose->SetNormalizedTime(playing->NormalizedTime());
    player->Play(pose->name);
    pose->speed = 0;
}

Ref<DodgeShadow> DodgeShadow::Of(const Ref<GameObject>& fighter) {
    if (!fighter->Get<ClipPlayer>()) return {};
    if (auto known = fighter->Get<DodgeShadow>()) return known;
    auto shadow = fighter->Add<DodgeShadow>();
    std::string path = HackToolsForEffector::Get()->GetEffectPath(EffectPathIndex::DodgeShadowFx);
    if (path.empty()) shadow->Prepare();
    else SpawnEffect(path, Vector3(), {shadow, &DodgeShadow::TakeLookOf});
    return shadow;
}

void DodgeShadow::TakeLookOf(bool, Ref<GameObject> effect) {
    if (auto look = effect ? effect->GetBelow<DodgeShadow>(true) : nullptr) {
        MaxInstances = look->MaxInstances;
        Rate = look->Rate;
        InstanceLiveTime = look->InstanceLiveTime;
        ReservedTime = look->ReservedTime;
        material = look->material;
        AlphaName = look->AlphaName;
        AlphaOverLifeTime = look->AlphaOverLifeTime;
        frameDatas = look->frameDatas;
    }
    Prepare();
}

// ---- Models with a skeletal player

void SkeletalDashShadow::OnStart() { animation = Get<SkeletalPlayer>(); }

bool SkeletalDashShadow::CanSpawn() const {
    auto current = animation ? animation->Current() : nullptr;
    return current && InWindow(current->Name(), current->time);
}

std::vector<Ref<Material>> SkeletalDashShadow::OwnMaterials(const Ref<GameObject>& copy) const {
    auto look = material ? Material::CopyOf(material) : Material::New("Model");
    Paint(copy, look);
    return {look};
}

void SkeletalDashShadow::Sample(const Ref<GameObject>& copy) const {
    auto player = copy->GetBelow<SkeletalPlayer>();
    player->Clear();
    auto pose = player->Set(animation->Current()->Name(), false);
    pose->time = animation->Current()->time;
    pose->timeScale = 0;
}

}
