/*
 * Declares the screens around memory shards: a popup with one tab for mirrors and one for clips, a
 * screen that lets the story of a whole mirror be read, and a view of a newly won shard. In the
 * popup a tab view only announces its MemoryShardPopupTabType, and ChangeTab takes the same type
 * to turn to the matching container. The mirror views and clip views are the entries inside those
 * two containers. The two screens at the end run on time: each keeps its own clock beside a set of
 * adjustable delays.
 */
#pragma once
#include "engine/ui/lists.h"
#include "game/config/heroes/memory_shard_config.h"
#include "game/heroes/shards/mirror.h"
#include "game/ui_services/video.h"

namespace lobby {

// ---- The collection: mirrors on one tab, clips on the other

// It begins anew at its left end when the window gets another width.
class MemoryRow : public engine::ScrollView {
    RECORD(MemoryRow, engine::ScrollView)
protected:
    void OnLateFrame() override;

private:
    float width = 0;
};

// Tells where its shards are found, and leads to its story once it is whole.
class MemoryShardMirrorView : public Component {
    RECORD(MemoryShardMirrorView, Component)
    FIELD(Ref<Label>, lb_name);
    FIELD(std::vector<Ref<GameObject>>, btn_question);
    FIELD(Ref<GameObject>, btn_view);
    FIELD(Ref<GameObject>, wg_shard);
    FIELD(Ref<Label>, lb_available);
    FIELD(Ref<Label>, lb_found);  // where a whole mirror can be read

    void Show(const Ref<config::MirrorInfo>& mirror);
    // The mirror stays in mirrorInfo, so a hidden view still answers for the one it showed last.
    void Hide() { gameObject->SetActive(false); }
    // This and the two getters below read mirrorInfo without asking whether it is there. Show, the
    // one method that takes a mirror, has to come first.
    bool IsAvailable() const { return mirrorInfo->available; }
    // Asked anew at each call and not stored, so the answer can change while the same mirror is on
    // view.
    bool IsUnlocked() const { return MemoryShardUtils::IsComplete(*mirrorInfo); }
    int GetMirrorId() const { return mirrorInfo->mirror; }
    void RevealShard(MirrorEffectView& picture);

protected:
    void OnCreate() override;

private:
    void BuildPicture();
    std::string FoundText() const;
    void TellWhereItDrops(std::size_t place);
    void OpenStory();

    Ref<config::MirrorInfo> mirrorInfo;
    Ref<Material> material_uncollected, material_collected;
};

class CharacterMirrorContainer : public Component {
    RECORD(CharacterMirrorContainer, Component)
    FIELD(Ref<Label>, lb_characterName);
    FIELD(Ref<engine::ScrollView>, ScrollView);
    FIELD(Ref<Table>, table);
    FIELD(Ref<Label>, lb_comingsoon);

    void Show();
    void Hide() { gameObject->SetActive(false); }
    void UpdateMirror();

protected:
    void OnCreate() override;

private:
    std::vector<Ref<MemoryShardMirrorView>> memoryShardMirrorViews;
};

class ClipStoryView : public Component {
    RECORD(ClipStoryView, Component)
    FIELD(Ref<Label>, lb_name);
    FIELD(Ref<GameObject>, btn_play);
    FIELD(Ref<Picture>, Texture);
    FIELD(Ref<Picture>, poster);  // seen while nothing plays

    // The class has no field for the clip itself, so whatever Play and Reset need of it has to be
    // put into the widgets or the video controller here.
    void Init(const config::ClipInfo& clip);
    void Play();
    void Reset();

protected:
    void OnCreate() override;
    void OnDisable() override;

private:
    Ref<ui_services::VideoPlayerController> videoPlayerController;
};

class ClipStoryContainer : public Component {
    RECORD(ClipStoryContainer, Component)
    FIELD(Ref<Table>, table);
    FIELD(Ref<engine::ScrollView>, ScrollView);

    // Takes no data and only switches the object on; preparing the list is left to OnCreate and
    // OnStart.
    void Show() { gameObject->SetActive(true); }
    void Hide() { gameObject->SetActive(false); }

protected:
    void OnCreate() override;
    void OnStart() override;
};

// Clip gets the value 1. The type travels from a tab's tabType through onSelect, and ChangeTab
// takes the same type.
ENUM(MemoryShardPopupTabType, Shard = 0, Clip)

class MemoryShardPopupTabView : public Component {
    RECORD(MemoryShardPopupTabView, Component)
    FIELD(Ref<GameObject>, wg_active);
    FIELD(Ref<Label>, lb_tab);
    // A tab for clips has to have this set to Clip, or its Select would announce Shard.
    FIELD(MemoryShardPopupTabType, tabType) = MemoryShardPopupTabType::Shard;
    CallbackList<MemoryShardPopupTabType> onSelect;

    // Only tells the listeners. The look of the tab does not change until someone calls onChange,
    // so a listener has to answer for both the tab chosen and the one left.
    void Select() { onSelect(tabType); }
    void onChange(bool isSelect);
    void UnSelect() { onChange(false); }

protected:
    void OnCreate() override;
};

class MemoryShardPopup : public ui_services::BasePopup {
    RECORD(MemoryShardPopup, ui_services::BasePopup)
    FIELD(Ref<lobby::CharacterMirrorContainer>, CharacterMirrorContainer);
    // Like the field above, it bears the name of its own type and hides that type inside the
    // class, which is why the type is written with its namespace.
    FIELD(Ref<lobby::ClipStoryContainer>, ClipStoryContainer);
    FIELD(std::vector<Ref<MemoryShardPopupTabView>>, TabViews);
    FIELD(Ref<GameObject>, resourcesContaine);

    void Show() { SetActive(true); }
    void ChangeTab(MemoryShardPopupTabType tabType);
    // Back is accepted at any moment, unlike in the story popup below, which makes the player wait
    // first.
    bool EnableBack() override { return true; }

protected:
    void OnCreate() override;
    void onEnable() override;
};

// ---- Over the whole screen

// A whole mirror, and its story rising slowly.
class ViewMemoryShardStoryPopup : public ui_services::BasePopup {
    RECORD(ViewMemoryShardStoryPopup, ui_services::BasePopup)
    FIELD(float, delayShowWidgetStory) = 2;
    FIELD(float, durationShowWidgetStory) = 0.3f;
    FIELD(float, delayReadStory) = 2;
    FIELD(float, readStoryDuration) = 90;
    FIELD(float, delayCanClose) = 2;
    FIELD(Ref<GameObject>, wg_shard);
    FIELD(Ref<GameObject>, btn_back);
    FIELD(Ref<Label>, lb_text);
    FIELD(Ref<TweenPosition>, tweenPosition);
    FIELD(Ref<TweenAlpha>, tweenWidget);
    FIELD(Ref<GameObject>, wg_bgFx);
    FIELD(Ref<engine::ScrollView>, ScrollView);

    void Show(const config::MirrorInfo& mirror);
    // With the default of 2, a time of 1.9 refuses and 2.0 accepts. When the popup is used again,
    // time has to be back at 0, or the wait would already be over.
    bool EnableBack() override { return time >= delayCanClose; }

protected:
    void OnCreate() override;
    void OnFrame() override;
    void OnDisable() override;

private:
    void StartReading(const std::string& story);
    bool IsAllTextShown() const;
    void Back();

    float time = 0;
    bool enableCheckTextPosition = false;
};

// The shard that a victory has brought, in its mirror.
class CollectNewShardPopup : public View {
    RECORD(CollectNewShardPopup, View)
    FIELD(float, DELAY_INSTANTIATE_FX) = 0.5f;
    FIELD(float, DELAY_PLAY_FX_NEW_SHARD) = 0.7f;
    FIELD(float, DELAY_ENABLE_CAMERA3d) = 0.3f;
    FIELD(float, DELAY_ENABLE_INFO_CONTAINER) = 1.5f;
    FIELD(float, TWEEN_INFO_CONTAINER_DURATION) = 0.3f;
    FIELD(float, DELAY_CAN_CLOSE) = 0.3f;
    FIELD(float, FX_SHARD_DURATION) = 0;
    FIELD(Ref<GameObject>, wg_shard);
    FIELD(Ref<GameObject>, btn_mask);
    FIELD(Ref<GameObject>, wgContent);
    FIELD(Ref<Label>, lb_name);
    FIELD(Ref<Label>, lb_desc);
    FIELD(Ref<GameObject>, container3d);  // the camera that draws the backdrop
    FIELD(Ref<TweenAlpha>, tweenInfoContainer);
    FIELD(Ref<TweenPosition>, tweenShard);
    FIELD(Ref<GameObject>, flashFxContainer);

    void Show(const Ref<config::MemoryShardInfo>& shardInfo, Callback<> onFinish);
    void Hide();

protected:
    void OnCreate() override;
    void OnFrame() override;
    void OnDisable() override;

private:
    // The routines take their Refs by value. A routine can go on after the call that started it
    // has returned, and a reference to the caller's variable would then point at nothing.
    Routine ShowMirror(Ref<config::MemoryShardInfo> shardInfo);
    Routine ShowNewShard(Ref<MirrorEffectView> effectView, Ref<config::MemoryShardInfo> shardInfo);
    Routine ShowBackdrop();
    Routine ShowWords();
    void Close();

    // The parameter of Show has the same name and hides this field there, so storing the callback
    // needs this->onFinish.
    Callback<> onFinish;
    float time = 0;
};

}
