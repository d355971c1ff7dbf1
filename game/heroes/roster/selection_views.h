#pragma once
#include "engine/ui/lists.h"
#include "game/doors/hero_commands.h"
#include "game/player_data/heroes/hero_classes.h"

namespace battle {
struct DisplayCharacterInfo;
}
namespace config {
class CharacterActiveSkillStat;
class CharacterSelectionElementInfo;
}

// The parts of the screen on which heroes are chosen.
namespace lobby {

// One class: its name, or that of the player's hero of it.
class CharacterSelectionTabView : public Component {
    RECORD(CharacterSelectionTabView, Component)
    FIELD(Ref<Toggle>, toggle);
    FIELD(Ref<GameObject>, wg_active);
    FIELD(Ref<GameObject>, wg_default);
    FIELD(Ref<Sprite>, sp_weapon);
    FIELD(Ref<Sprite>, sp_weapon_active);
    FIELD(Ref<Sprite>, sp_avatar);
    FIELD(Ref<Sprite>, sp_status);
    FIELD(Ref<Label>, lb_status);

    void Init(const config::CharacterSelectionElementInfo& entry, Callback<CharacterCode> listener);
    void SetDefaultText();
    void SetText(const std::string& top, const std::string& bottom);
    void DisableStatus() { sp_status->gameObject->SetActive(false); }
    void OnChangeTab(CharacterCode code) { toggle->SetValue(code == tabType); }

    CharacterCode tabType = CharacterCode::Max;

protected:
    void OnCreate() override;

private:
    void ShowStatus(const config::CharacterSelectionElementInfo& entry);
    void OnToggle();
    Callback<CharacterCode> onSelect;
};

// The ways to a hero whom the player lacks, and the try.
class CreateCharacterWidget : public Component {
    RECORD(CreateCharacterWidget, Component)
    FIELD(Ref<GameObject>, btn_crateCharacter);
    FIELD(Ref<GameObject>, btnTry);
    FIELD(Ref<GameObject>, wg_sell);
    FIELD(Ref<Label>, lb_sellPrice);
    FIELD(Ref<GameObject>, btn_buy);  // has no action
    FIELD(Ref<GameObject>, wg_createByLevel);
    FIELD(Ref<GameObject>, btn_createByLevel);
    FIELD(Ref<Label>, lb_buyByLevelRequire);
    FIELD(Color, colorValid);
    FIELD(Color, colorInvalid);

    void Show(CharacterCode code, std::optional<int> triedSet);  // in which the class is on display
    void Hide() { gameObject->SetActive(false); }

protected:
    void OnCreate() override;

private:
    bool HasLevel() const;
    void CreateByLevel();
    void Create(CharacterCreationSource source);
    void Try();
    CharacterCode character = CharacterCode::Max;
    std::optional<int> selectedSetItemId;
    Ref<config::CharacterSelectionElementInfo> elementInfo;
};

// A hero whom the player has.
class SelectCharacterWidget : public Component {
    RECORD(SelectCharacterWidget, Component)
    FIELD(Ref<Label>, lb_name);
    FIELD(Ref<GameObject>, btn_start);
    FIELD(Ref<GameObject>, btn_delete);  // stays hidden

    void Show(const Ref<player_data::MainCharacterData>& hero);
    void Hide() { gameObject->SetActive(false); }

protected:
    void OnCreate() override;

private:
    void Start();
    void AskToDelete();
    Ref<player_data::MainCharacterData> mainCharacterData;
};

struct ShownSkill {
    Ref<config::CharacterActiveSkillStat> skill;
    bool isUsable = true;  // else it is grey
};

class CharacterInfoSkillView : public Component {
    RECORD(CharacterInfoSkillView, Component)
    FIELD(Ref<Sprite>, sp_icon);
    FIELD(Ref<Sprite>, sp_selected);

    void Show(const ShownSkill& shown);
    void Click() { onSelect(activeSkillStat); }
    void MarkIf(const Ref<config::CharacterActiveSkillStat>& chosen);
    Callback<Ref<config::CharacterActiveSkillStat>> onSelect;

protected:
    void OnCreate() override;

private:
    Ref<config::CharacterActiveSkillStat> activeSkillStat;
};

// A class: its name and description, its skills, and what it gives through the soul link.
class CharacterInfo : public Component {
    RECORD(CharacterInfo, Component)
    FIELD(Ref<Label>, lb_name);
    FIELD(Ref<Label>, lb_desc);
    FIELD(std::vector<Ref<CharacterInfoSkillView>>, SkillViews);
    FIELD(Ref<Label>, lb_skill);
    FIELD(Ref<Label>, lb_skillDesc);
    FIELD(Ref<GameObject>, soulLinkContainer);
    FIELD(Ref<Label>, lb_soulLinkDesc);

    void Show(int groupId, const std::vector<ShownSkill>& skills, const Ref<player_data::MainCharacterData>& hero);

protected:
    void OnCreate() override;

private:
    void SelectSkill(Ref<config::CharacterActiveSkillStat> skill);
    Ref<player_data::MainCharacterData> shownHero;  // none for a class that nobody plays yet
};

// The hero on display. A new one cheers.
class CharacterModelView : public Component {
    RECORD(CharacterModelView, Component)
    FIELD(Ref<GameObject>, modelRoot);
    FIELD(float, modelScale) = 1;  // of him and his pet
    FIELD(Vector3, petShift);

    void UpdateModel(const Ref<player_data::MainCharacterData>& hero, bool isNew);  // with his pet
    void UpdateModel(int groupId, int subId, const battle::DisplayCharacterInfo& look, bool isNew,
                     Callback<Ref<GameObject>> followUp = {});

protected:
    void OnCreate() override;
    void OnFrame() override;
};

}
