/*
 * Puts a posed hero on the loading screen. Active looks the hero up in the settings and starts
 * Display, which places the stage, asks for a model dressed in a randomly drawn set and writes the
 * title. When the model arrives, Pose fades it in, scales it and freezes it on one frame of a
 * randomly drawn clip. The draws share one generator, which is seeded at its first use.
 */
#include "game/start/loading_hero.h"
#include "engine/render/clips.h"
#include "game/app/localization.h"
#include "game/battle/models/dressed_models.h"
#include "game/battle/models/model_preview.h"
#include "game/config/items/equipment_visuals.h"
#include "game/heroes/roster/roster.h"

namespace start {

static const Registered<LoadingSceneHeroes, LoadingSceneCharacterControl> registered;
static constexpr float framesASecond = 30;
static constexpr float fadeInSeconds = 0.2f;
static constexpr float unitsOfTheStage = 100;  // of the interface, for one of the model's camera

// Seeded by the game's clock, so that a repeated run loads the same hero, and takes as long.
Random& LoadingSceneDraws() {
    static Random draws{int(Time::Utc())};
    return draws;
}

void FadeHero(const Ref<GameObject>& hero, float from, float to, float seconds, Callback<> end) {
    auto show = [hero](float alpha) {
        for (auto& renderer : hero->AllBelow<Renderer>(true)) renderer->OwnMaterial()->SetFloat("_Alpha", alpha);
    };
    // The first value is set at once, so the hero's look doesn't depend on when the motion takes
    // its first step.
    show(from);
    Motion::Start(hero, from, to, seconds, Easing::Linear, show, std::move(end));
}

template <class T>
static const T* AnyOf(const std::vector<T>& all) {
    // The upper bound of Range is exclusive: three entries give index 0, 1 or 2. An empty list
    // makes no draw. The result points into the list, so the list must outlive it.
    return all.empty() ? nullptr : &all[std::size_t(LoadingSceneDraws().Range(0, int(all.size())))];
}

const LoadingSceneCharacterConfig* LoadingSceneHeroes::GetCharacterConfig(int groupId) const {
    auto found = std::ranges::find(CharacterConfigs, groupId, &LoadingSceneCharacterConfig::groupId);
    return found == CharacterConfigs.end() ? nullptr : &*found;
}

std::string LoadingSceneCharacterControl::GetTitle(int groupId) {
    if (groupId < 1 || groupId > 4) return "";
    return app::LocalizationText::GetString(fmt::format("CHARACTER_{}_TITLE", groupId));
}

battle::DisplayCharacterInfo LoadingSceneCharacterControl::GetDisplayCharacterInfo() {
    battle::DisplayCharacterInfo look;
    auto* set = AnyOf(Assets::Settings<LoadingSceneHeroes>()->sets);
    if (!set) return look;
    auto visuals = config::GetConfig<config::EquipmentVisualConfig>();
    // A piece without a known visual is skipped and leaves its slot at the default look.
    for (auto& piece : set->list)
        if (auto visual = visuals->FindEquipmentVisualInfo(piece.EquipmentType, piece.visualId))
            look.UpdateInfo(piece.EquipmentType, {piece.visualId, visual->MaxRarity(), true});
    return look;
}

void LoadingSceneCharacterControl::Active(int groupId) {
    if (auto* hero = Assets::Settings<LoadingSceneHeroes>()->GetCharacterConfig(groupId)) StartTask(Display(*hero));
}

// The hero is taken by value, because the routine goes on after Active has returned and keeps its
// own copy across the wait.
Routine LoadingSceneCharacterControl::Display(LoadingSceneCharacterConfig hero) {
    modelRoot->right.relative = hero.relativePosY;
    modelRoot->right.offset = std::trunc(hero.absolutePosY);
    modelRoot->bottom.relative = hero.relativePosX;
    modelRoot->bottom.offset = std::trunc(hero.absolutePosX);
    co_yield EndOfFrame{};

    if (model) model->Destroy();
    // The callback holds the control and a copy of the hero, so it doesn't need this routine to be
    // still running when the figure arrives.
    auto pose = [self = Ref(this), hero](Ref<GameObject> figure) { self->Pose(figure, hero); };
    battle::LoadModelReview(hero.groupId, 1, GetDisplayCharacterInfo(),
                            Make<battle::LoadingSceneLoadModelLogic>(modelRoot->gameObject, root3D), pose);
    lbTitle->text = GetTitle(hero.groupId);
    lbTitle->color = hero.mainColor;
    lbTitle->outlineColor = hero.outlineColor;
    lbTitle->outline = hero.outlineSize.x;
}

void LoadingSceneCharacterControl::Pose(const Ref<GameObject>& figure, const LoadingSceneCharacterConfig& hero) {
    model = figure;
    FadeHero(model, 0, 1, fadeInSeconds);
    // A configured scale of 200 becomes 200 / 100 = 2.
    const float scale = hero.scale / unitsOfTheStage;
    model->SetLocalScale({scale, scale, scale});
    if (auto preview = model->Get<battle::ModelPreview>()) preview->Remove();
    auto clips = model->GetBelow<ClipPlayer>(true);
    clips->playAutomatically = false;

    auto poses = hero.Animations;
    // Disabled poses and those whose clip the model lacks go before the draw, so whatever is drawn
    // can be played. If none is left, the figure keeps its own rotation and no clip is started.
    std::erase_if(poses, [&](auto& pose) { return !pose.enable || !clips->Find(pose.animationName); });
    auto* pose = AnyOf(poses);
    if (!pose) return;
    auto clip = clips->Find(pose->animationName);
    // Frame 45 lies at 45 / 30 = 1.5 seconds; speed 0 then holds the clip there.
    clip->time = float(pose->frame) / framesASecond;
    clip->speed = 0;
    clips->Play(pose->animationName);
    model->SetLocalEulerAngles(pose->rotate);
}

}
