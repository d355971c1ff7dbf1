/*
 * Runs the screens for memory shards: a popup with a tab of mirrors and a tab of clips, a popup
 * that scrolls a mirror's story, and one that presents a newly found shard. Signals bound in
 * BindShards open them, and a mirror's buttons send further signals, to its story or to the
 * dungeon that drops a shard. The mirror pictures come from AddMirror, which returns them with all
 * their pieces, so each screen then hides those it doesn't want. The timed screens count from
 * their Show, and the popup for a new shard can't be closed until its delay has passed.
 */
#include "game/heroes/shards/shard_screens.h"
#include "engine/io/input.h"
#include "engine/io/window_keys.h"
#include "engine/render/particles.h"
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/battle/effects/effect_table.h"
#include "game/config/dungeon_config.h"
#include "game/doors/home_button.h"
#include "game/doors/main_scene_entry.h"
#include "game/doors/resource_bar.h"
#include "game/doors/shard_signals.h"
#include "game/doors/world_map_signals.h"
#include "game/items/display/place_texts.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/world_map_utils.h"
#include "game/records/progress_data.h"
#include "game/records/user_data.h"
#include "game/ui_services/common_popups.h"
#include "game/ui_services/screens.h"
#include "game/ui_services/show_popup.h"

namespace lobby {
namespace {

using namespace ui_services;
using app::SignalManager;
using player_data::CurrentHero;

// The number of mirror views that are built. Mirrors beyond it in the config get no view.
constexpr int mirrorsShown = 4;
constexpr float foundBefore = 0.45f;  // how bright the others stand beside a new shard

Ref<config::MemoryShardConfig> ShardTable() { return config::GetConfig<config::MemoryShardConfig>(); }
Ref<SoundManager> Sound() { return app::Service::Get<SoundManager>(); }

Ref<MirrorEffectView> AddMirror(const Ref<GameObject>& parent, int mirrorId) {
    return MemoryShardUtils::InstantiateMirrorVisual(parent, mirrorId)->Get<MirrorEffectView>();
}

// A locked node is refused with a message, and the map isn't opened.
void GoToNode(int nodeId) {
    if (CurrentHero()->worldMapData->GetNodeProgress(nodeId)->status == NodeStatus::LOCKED)
        return Refuse("GO_TO_NODE_LOCKED");
    SignalManager::Get<ShowWorldmapPopupSignal>()->Dispatch(
        {ShowWorldMapType::SpecificNode, {.showInfo = true, .specificNodeId = nodeId}});
}

using ShowMemoryShardPopupCmd =
    ShowPopupCmd<MemoryShardPopup, "GUIPrefabs/MemoryShard/MemoryShardPopup", PopupCamera::UI_2>;

// These two stand at the scene's root, where the camera of their layer sees them.
class ShowViewMemoryShardStoryPopupCmd : public BaseShowPopupCmd {
    Inject<config::MirrorInfo> mirrorInfo;
    void Execute() override {
        Utils::GetCamera(PopupCamera::UI_3);
        GetInstance<ViewMemoryShardStoryPopup>("GUIPrefabs/MemoryShard/ViewMemoryShardStoryPopup", PopupCamera::NONE)
            ->Show(**mirrorInfo);
    }
};

// With isPreload set, the popup is created and handed to callBack but not shown, so nothing plays
// and onFinish isn't passed on. Otherwise callBack still gets the object first, and Show follows.
class ShowCollectNewShardPopupCmd : public BaseShowPopupCmd {
    Inject<bool> isPreload;
    Inject<Callback<Ref<GameObject>>> callBack;
    Inject<config::MemoryShardInfo> shardInfo;
    Inject<Callback<>> onFinish;
    void Execute() override {
        Utils::GetCamera(PopupCamera::UI_3);
        auto popup =
            GetInstance<CollectNewShardPopup>("GUIPrefabs/MemoryShard/CollectNewShardPopup", PopupCamera::NONE);
        (*callBack)(popup->gameObject);
        if (!*isPreload) popup->Show(shardInfo, onFinish);
    }
};

void BindShards(Context& context) {
    context.commandBinder->Bind<ShowMemoryShardPopupSignal>().To<ShowMemoryShardPopupCmd>();
    context.commandBinder->Bind<ShowViewMemoryShardStoryPopupSignal>().To<ShowViewMemoryShardStoryPopupCmd>();
    context.commandBinder->Bind<ShowCollectNewShardPopupSignal>().To<ShowCollectNewShardPopupCmd>();
}

const Registered<MemoryRow, MemoryShardMirrorView, CharacterMirrorContainer, ClipStoryView, ClipStoryContainer,
                 MemoryShardPopupTabView, MemoryShardPopup, ViewMemoryShardStoryPopup, CollectNewShardPopup>
    views;
const app::Feature feature("memory shards", BindShards);
const HomeButton homeButton({.place = "Side/Memories", .open = Sending<ShowMemoryShardPopupSignal>()});
// Leaving the full screen by its back action sends the signal that shows the main scene.
const Screens screens([](PopupManager& popups) {
    popups.AddFullScreen<MemoryShardPopup>();
    popups.SetAutoBack<MemoryShardPopup>(Screens::By<ShowMainScenePopupSignal>());
});

}

// ---- Mirrors

void MemoryShardMirrorView::OnCreate() {
    // Each view works with copies, so a change to its materials doesn't reach the loaded assets or
    // the other views.
    material_uncollected = Material::CopyOf(Assets::Load<Material>("Effect/UI/memoryShard_piece_uncollected"));
    material_collected = Material::CopyOf(Assets::Load<Material>("Effect/UI/memoryShard_piece_collected"));
    // The index is captured by value because the loop variable is gone by the time of a click. The
    // same index picks the shard in TellWhereItDrops.
    for (std::size_t place = 0; place < btn_question.size(); ++place)
        OnClick(btn_question[place]).Add([this, place] { TellWhereItDrops(place); });
    OnClick(btn_view).Add(this, &MemoryShardMirrorView::OpenStory);
}

// May be called again on the same view. The old picture is destroyed first, and a mirror that
// isn't available ends up with no picture, name or question buttons.
void MemoryShardMirrorView::Show(const Ref<config::MirrorInfo>& mirror) {
    gameObject->SetActive(true);
    mirrorInfo = mirror;
    wg_shard->DestroyChildren();
    lb_available->gameObject->SetActive(!IsAvailable());
    for (auto& button : btn_question) button->SetActive(IsAvailable());
    if (IsAvailable()) BuildPicture();
    btn_view->SetActive(IsUnlocked());
    // The count is shown while shards are still missing. Once the mirror is unlocked, the button
    // to its story takes over and the text is emptied.
    lb_found->text = IsAvailable() && !IsUnlocked() ? FoundText() : "";
    lb_name->gameObject->SetActive(IsAvailable());
    if (IsAvailable()) lb_name->text = LocalizationText::GetString(mirror->nameLocalize);
}

// With two shards collected out of four, the text is formatted with 2 and 4.
std::string MemoryShardMirrorView::FoundText() const {
    auto& shards = ShardTable()->GetListShardInfos(GetMirrorId());
    const auto found = std::ranges::count_if(shards, [](auto& shard) { return MemoryShardUtils::IsCollected(*shard); });
    return LocalizationText::Format("MEMORY_FOUND", found, shards.size());
}

// Builds the flat picture: the shining pieces and the full effect are switched off, and the
// materials tell which pieces are found.
void MemoryShardMirrorView::BuildPicture() {
    auto effectView = AddMirror(wg_shard, GetMirrorId());
    // AddMirror has already put the anchors in shard order, so button and anchor of the same index
    // belong to the same shard. The buttons aren't part of the picture and therefore copy its
    // anchors' positions.
    for (std::size_t place = 0; place < btn_question.size(); ++place)
        btn_question[place]->SetPosition(effectView->iconQuestion.at(place)->Position());
    effectView->HideShardEffects();
    effectView->fxShardFull->SetActive(false);
    RevealShard(*effectView);
}

void MemoryShardMirrorView::RevealShard(MirrorEffectView& picture) {
    // In an unlocked mirror the collected pieces get a null material, not the one that marks
    // single finds.
    const Ref<Material> found = IsUnlocked() ? nullptr : material_collected;
    for (std::size_t place = 0; auto& shard : ShardTable()->GetListShardInfos(GetMirrorId()))
        picture.shard.at(place++)->material = MemoryShardUtils::IsCollected(*shard) ? found : material_uncollected;
}

void MemoryShardMirrorView::TellWhereItDrops(std::size_t place) {
    auto& shards = ShardTable()->GetListShardInfos(GetMirrorId());
    // There may be more buttons than configured shards; a click on a surplus one does nothing.
    if (place >= shards.size()) return;
    int nodeId = 0;
    // ParseToNodeId writes nodeId and returns whether it succeeded. A shard whose node can't be
    // read is refused before the dungeon is looked up.
    if (!WorldMapUtils::ParseToNodeId(shards[place]->node, nodeId)) return Refuse("DUNGEON_NOT_EXIST");
    auto node = config::Dungeons()->GetDungeonInfo(nodeId);
    const std::string where = fmt::format("{} ({})", items::Utils::GetNodeName(*node),
                                          items::Utils::GetDifficultyName(node->GetDifficulty()));
    // The empty action belongs to the OK button, and the last one to the way to the map. It
    // captures nodeId by value, since it runs after this method has returned.
    SignalManager::Get<ShowConfirmWithTitlePopupSignal>()->Dispatch(
        {LocalizationText::GetString("NOTE"),
         LocalizationText::Format("DROP_SHARD_FORMAT", where),
         LocalizationText::GetString("BTN_OK"),
         LocalizationText::GetString("BTN_GOTO_MAP"),
         {},
         [nodeId] { GoToNode(nodeId); }});
}

void MemoryShardMirrorView::OpenStory() {
    SignalManager::Get<ShowViewMemoryShardStoryPopupSignal>()->Dispatch(mirrorInfo);
}

// Goes back to the start of the row when the panel's width changes. The exchange stores the new
// width and returns the old, so a change from 800 to 900 resets once and the next frame finds them
// equal.
void MemoryRow::OnLateFrame() {
    const float now = Get<Panel>()->Region().width;
    if (std::exchange(width, now) != now) ResetPosition();
    ScrollView::OnLateFrame();
}

void CharacterMirrorContainer::OnCreate() {
    const int groupId = CurrentHero()->groupId;
    lb_characterName->text = LocalizationText::GetString(fmt::format("CHARACTER_{}_FULLNAME", groupId));
    // The views are made empty here, and UpdateMirror fills them each time the container is shown.
    for (int number = 1; number <= mirrorsShown; ++number) {
        auto view = Utils::InstantiatePrefab<MemoryShardMirrorView>("GUIPrefabs/MemoryShard/MemoryShardMirrorView",
                                                                    table->gameObject);
        view->gameObject->name = fmt::format("Mirror{}", number);
        memoryShardMirrorViews.push_back(view);
    }
    table->Reposition();
}

void CharacterMirrorContainer::Show() {
    gameObject->SetActive(true);
    ScrollView->ResetPosition();
    UpdateMirror();
}

// Pairs views with mirrors in order. With two mirrors the first two views are filled and the other
// two hidden; with none, the notice that more is coming appears instead.
void CharacterMirrorContainer::UpdateMirror() {
    auto& mirrors = ShardTable()->GetMirrorInfos();
    for (std::size_t place = 0; auto& view : memoryShardMirrorViews) {
        if (place < mirrors.size()) view->Show(mirrors[place++]);
        else view->Hide();
    }
    lb_comingsoon->gameObject->SetActive(mirrors.empty());
}

// ---- Clips

void ClipStoryView::OnCreate() { OnClick(btn_play).Add(this, &ClipStoryView::Play); }

// A clip named "intro" is played from "VideoClip/intro", and its poster comes from
// "VideoClip/intro_poster".
void ClipStoryView::Init(const config::ClipInfo& clip) {
    const std::string path = "VideoClip/" + clip.clipName;
    gameObject->name = clip.clipName;
    lb_name->text = LocalizationText::GetString(clip.localizeName);
    poster->texture = Assets::Load<engine::Texture>(path + "_poster");
    Reset();
    // The controller draws into this view's texture widget at that widget's size, and gets Reset
    // as its callback to bring back the button and the name.
    videoPlayerController = Make<VideoPlayerController>(gameObject, Texture->Width(), Texture->Height(), Texture, path,
                                                        Callback<>(this, &ClipStoryView::Reset));
}

void ClipStoryView::Play() {
    btn_play->SetActive(false);
    lb_name->gameObject->SetActive(false);
    StartTask(videoPlayerController->PlayVideo());
}

// Undoes what Play hid and drops the last video frame.
void ClipStoryView::Reset() {
    Texture->texture = nullptr;
    btn_play->SetActive(true);
    lb_name->gameObject->SetActive(true);
}

// The view can be disabled before Init has made the controller, and then there is nothing to stop.
// Otherwise the video ends with the view, which is ready to play again when it returns.
void ClipStoryView::OnDisable() {
    if (!videoPlayerController) return;
    videoPlayerController->Stop();
    Reset();
}

void ClipStoryContainer::OnCreate() {
    for (auto& clip : ShardTable()->GetClipInfos())
        Utils::InstantiatePrefab<ClipStoryView>("GUIPrefabs/MemoryShard/ClipStoryView", table->gameObject)->Init(*clip);
    // Laid out after the last clip has been added, so all of them are counted.
    table->Reposition();
}

void ClipStoryContainer::OnStart() { ScrollView->ResetPosition(); }

// ---- The screen of both

void MemoryShardPopupTabView::OnCreate() { OnClick(gameObject).Add(this, &MemoryShardPopupTabView::Select); }

// The plain label and the active state exclude each other: one of the two is seen at a time.
void MemoryShardPopupTabView::onChange(bool isSelect) {
    wg_active->SetActive(isSelect);
    lb_tab->gameObject->SetActive(!isSelect);
}

void MemoryShardPopup::OnCreate() {
    BasePopup::OnCreate();
    InstantiateUserResourcesView({resourcesContaine,
                                  UserResourcesLeftCornerType::Back,
                                  {this, &MemoryShardPopup::BackPopup},
                                  LocalizationText::GetString("MEMORY_SHARD_POPUP_TITLE")});
    // The tabs report to ChangeTab, which does the switching; a tab doesn't touch the containers
    // itself.
    for (auto& tab : TabViews) tab->onSelect.Add(this, &MemoryShardPopup::ChangeTab);
}

// Each opening starts on the shard tab, whichever was chosen last. Without such a tab the choice
// is left as it is.
void MemoryShardPopup::onEnable() {
    BasePopup::onEnable();
    auto first =
        std::ranges::find_if(TabViews, [](auto& tab) { return tab->tabType == MemoryShardPopupTabType::Shard; });
    if (first != TabViews.end()) (*first)->Select();
}

// Both containers are hidden before one is shown, so they never overlap. Any type but Shard leads
// to the clips. The tabs are told last, each whether it is the chosen one.
void MemoryShardPopup::ChangeTab(MemoryShardPopupTabType tabType) {
    CharacterMirrorContainer->Hide();
    ClipStoryContainer->Hide();
    if (tabType == MemoryShardPopupTabType::Shard) CharacterMirrorContainer->Show();
    else ClipStoryContainer->Show();
    for (auto& tab : TabViews) tab->onChange(tab->tabType == tabType);
}

// ---- A mirror's story

void ViewMemoryShardStoryPopup::OnCreate() {
    BasePopup::OnCreate();
    // The backdrop is added once and kept; Show merely plays it again.
    MemoryShardUtils::AddBackdrop(wg_bgFx);
    OnClick(btn_back).Add(this, &ViewMemoryShardStoryPopup::Back);
    tweenWidget->delay = delayShowWidgetStory;
    tweenWidget->duration = durationShowWidgetStory;
}

// Can be called for another mirror on the same popup, so the old picture and the clock are cleared
// first.
void ViewMemoryShardStoryPopup::Show(const config::MirrorInfo& mirror) {
    SetActive(true);
    // The current music has to be cached before the new one starts, because OnDisable replays what
    // was cached.
    Sound()->CacheBgmAndAmbience();
    Sound()->playMusic(MusicScene::MENU_MEMORYSHARD);
    time = 0;
    wg_shard->DestroyChildren();
    auto effectView = AddMirror(wg_shard, mirror.mirror);
    // The flat pieces and the single shards are both hidden, which leaves the full effect to show
    // the whole mirror.
    effectView->HideFlatShards();
    effectView->HideShardEffects();
    Utils::PlayEffect(wg_bgFx);
    auto hero = CurrentHero();
    StartReading(LocalizationText::GetString(mirror.GetStoryLocalize(hero->groupId, hero->subId)));
    Utils::PlayEffect(effectView->fxShardFull);
    Sound()->PlaySfx(UISfx::MEMORYSHARD_PICUTRE_APPEAR_OUT_COMBAT);
    Utils::ShowPanelWithNextDepth(panel);
}

// The text has to be set before its height is read, since that height decides how far it scrolls:
// a text 500 high moves from 0 to 510.
void ViewMemoryShardStoryPopup::StartReading(const std::string& story) {
    lb_text->text = story;
    tweenPosition->from = {};
    tweenPosition->to = {0, float(lb_text->Height() + 10), 0};
    tweenPosition->delay = delayReadStory;
    tweenPosition->duration = readStoryDuration;
    tweenPosition->Restart();
    ScrollView->ResetPosition();
    // Arms the check in OnFrame, which ends the scrolling early once the whole text has been seen.
    enableCheckTextPosition = true;
    tweenWidget->Restart();
}

void ViewMemoryShardStoryPopup::OnFrame() {
    time += Time::Delta();
    if (!enableCheckTextPosition || !IsAllTextShown()) return;
    // Stops the scrolling where it is. Clearing the flag keeps the bounds from being measured
    // again in later frames.
    tweenPosition->SetEnabled(false);
    enableCheckTextPosition = false;
}

// As the text moves up, its y bound rises. With the bound at -300 and the panel's region at -200
// there is still text to come; 100 further up the two are equal and this is true.
bool ViewMemoryShardStoryPopup::IsAllTextShown() const {
    return Widget::BoundsOf(lb_text->gameObject, ScrollView->gameObject).y >= ScrollView->Get<Panel>()->Region().y;
}

void ViewMemoryShardStoryPopup::Back() {
    if (EnableBack()) BackPopup();
}

void ViewMemoryShardStoryPopup::OnDisable() {
    BasePopup::OnDisable();
    // The sound service may be gone by the time this runs, so it is checked here, unlike in Show.
    if (auto sound = Sound()) sound->ReplayBgmAndAmbience();
}

// ---- A new shard

void CollectNewShardPopup::OnCreate() {
    OnClick(btn_mask).Add(this, &CollectNewShardPopup::Close);
    battle::InstantiateUIFx(battle::EffectPathIndex::MemoryShardFlashFx, flashFxContainer, Panel::ordersPerDepth - 1,
                            true);
    MemoryShardUtils::AddBackdrop(container3d);
}

// Starts three routines side by side. Their delays all count from this call, and so does the time
// after which Close works. The callback is kept for Close.
void CollectNewShardPopup::Show(const Ref<config::MemoryShardInfo>& shardInfo, Callback<> finish) {
    gameObject->SetActive(true);
    time = 0;
    onFinish = std::move(finish);
    wg_shard->DestroyChildren();
    Utils::PlayEffect(flashFxContainer);
    Sound()->PlaySfx(UISfx::MEMORYSHARD_PICTURE_APPEAR_IN_COMBAT);
    StartTask(ShowMirror(shardInfo));
    StartTask(ShowBackdrop());
    StartTask(ShowWords());
}

// The shard is taken by value, because the routine goes on after Show has returned and a reference
// to its argument might no longer hold.
Routine CollectNewShardPopup::ShowMirror(Ref<config::MemoryShardInfo> shardInfo) {
    co_yield Seconds{DELAY_INSTANTIATE_FX};
    auto effectView = AddMirror(wg_shard, shardInfo->mirror);
    effectView->HideFlatShards();
    effectView->fxShardFull->SetActive(false);
    const int groupId = CurrentHero()->groupId;
    lb_name->text = LocalizationText::GetString("MEMORYSHARD_SHARD_NAME");
    lb_desc->text = LocalizationText::GetString(fmt::format("MEMORYSHARD_SHARD_{}_DESC", groupId));
    // The tween waits as long as the shard's effect lasts.
    tweenShard->delay = FX_SHARD_DURATION;
    tweenShard->Restart();
    // Yields the next routine, which carries on with the same picture.
    co_yield ShowNewShard(effectView, shardInfo);
}

// Multiplies the alpha that is there, so 1 becomes 0.45. A second call on the same effect would
// darken it further; here each Show makes a new picture.
static void Dim(GameObject& effect) {
    for (auto& particles : effect.AllBelow<ParticleSystem>(true)) particles->startColor.a *= foundBefore;
}

// Those that were found before stand beside it, and all are bright once the picture is whole.
Routine CollectNewShardPopup::ShowNewShard(Ref<MirrorEffectView> effectView, Ref<config::MemoryShardInfo> shardInfo) {
    for (auto& picture : effectView->shard) picture->alpha = 0;
    // ShowMirror has already waited for the first delay, so just the rest is left: with 2 and 0.5
    // this waits 1.5. A negative rest becomes 0.
    co_yield Seconds{std::max(DELAY_PLAY_FX_NEW_SHARD - DELAY_INSTANTIATE_FX, 0.0f)};
    wgContent->SetActive(true);
    auto& shards = ShardTable()->GetListShardInfos(shardInfo->mirror);
    auto isNew = [&](auto& shard) { return shard->shard == shardInfo->shard; };
    // The new shard counts as found whether or not the inventory lists it yet.
    auto isFound = [&](auto& shard) { return isNew(shard) || MemoryShardUtils::IsCollected(*shard); };
    const bool isWhole = std::ranges::all_of(shards, isFound);
    // Say 1 and 2 were collected and 3 is new, out of four: 1 and 2 play dimmed, 3 plays bright
    // and 4 is switched off. Had 4 been collected too, the picture would be whole and none would
    // be dimmed.
    for (std::size_t place = 0; auto& shard : shards) {
        auto& effect = effectView->fxShard.at(place++);
        // Dimmed before it is played, because the start colour applies to particles as they are
        // born.
        if (!isNew(shard) && !isWhole) Dim(*effect);
        if (isFound(shard)) Utils::PlayEffect(effect);
        else effect->SetActive(false);
    }
}

Routine CollectNewShardPopup::ShowBackdrop() {
    co_yield Seconds{DELAY_ENABLE_CAMERA3d};
    container3d->SetActive(true);
}

Routine CollectNewShardPopup::ShowWords() {
    // Set back to its start while the container is still hidden, so that it doesn't appear at the
    // end of an earlier run.
    tweenInfoContainer->ResetToBeginning();
    tweenInfoContainer->duration = TWEEN_INFO_CONTAINER_DURATION;
    co_yield Seconds{DELAY_ENABLE_INFO_CONTAINER};
    tweenInfoContainer->gameObject->SetActive(true);
    tweenInfoContainer->Play();
}

void CollectNewShardPopup::OnFrame() {
    time += Time::Delta();
    // The time is checked here as well as in Close, so that a key pressed too early makes no
    // sound.
    if (!Input::Pressed(backKey) || time < DELAY_CAN_CLOSE) return;
    Sound()->PlaySfx(UISfx::BTN_CANCEL);
    Close();
}

// Serves both the mask and the back key, and ignores them until the delay has passed. The popup is
// hidden before onFinish runs, so whatever that opens doesn't find it still on screen.
void CollectNewShardPopup::Close() {
    if (time < DELAY_CAN_CLOSE) return;
    Hide();
    onFinish();
}

void CollectNewShardPopup::Hide() {
    // The object may already be destroyed when this is called.
    if (gameObject) gameObject->SetActive(false);
}

// The routines switch these parts on one by one after their delays. Turning them off here lets the
// next Show begin from the same hidden state.
void CollectNewShardPopup::OnDisable() {
    for (auto& part : {tweenInfoContainer->gameObject, flashFxContainer, container3d, wgContent})
        part->SetActive(false);
}

}
