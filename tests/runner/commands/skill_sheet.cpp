// Every skill of a fighter in a real battle, with its hit boxes: a row for each, in the order in which they are
// written.
#include "engine/render/screen.h"
#include "game/battle/camera/camera_component.h"
#include "game/battle/effects/gizmos.h"
#include "game/battle/models/model_parts.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/skills/data/skill_config.h"
#include "game/battle/skills/fighter/skill_component.h"
#include "game/config/monster_config.h"
#include "game/fighters/templates/model_setup.h"
#include "game/records/character_data.h"
#include "game/records/items/skill_config_id.h"
#include "tests/runner/battle.h"
#include "tests/runner/command.h"
#include "tests/runner/game.h"
#include "tests/runner/roster.h"

namespace runner {
namespace {

using battle::ActionType;
using battle::Entity;
using battle::SkillConfig;

// Six pictures of 480 by 360 make a row, so a sheet is 2880 wide. MomentsOf and FilmSkill also
// rely on six for each skill.
constexpr int columns = 6, cellWidth = 480, cellHeight = 360;
constexpr float casterX = 16, targetX = 11.5f;

// Pictures of the screen, side by side.
class Sheet {
public:
    // The screen is made as small as one cell, so that its pixels can be taken as they are,
    // without scaling.
    Sheet() : screenWidth(Screen::Width()), screenHeight(Screen::Height()) { Screen::Resize(cellWidth, cellHeight); }
    ~Sheet() { Screen::Resize(screenWidth, screenHeight); }

    void Take() { cells.push_back(Screen::Pixels()); }

    // Cells fill the sheet from the upper left, row by row, while the lines of a picture run from
    // the lowest up. So the rows are turned round: 14 cells need (14 + 5) / 6 = 3 rows, and cell 7
    // goes to column 1 with its lines from (3 - 1 - 1) * 360 = 360 on. Cells missing from the last
    // row stay black.
    void Save(const std::string& file) const {
        constexpr std::size_t line = cellWidth * 4;
        const std::size_t rows = (cells.size() + columns - 1) / columns;
        std::vector<std::uint8_t> sheet(rows * cellHeight * columns * line);
        for (std::size_t i = 0; i < cells.size(); ++i)
            for (std::size_t y = 0; y < cellHeight; ++y) {  // from the lowest up
                const std::size_t place = (rows - 1 - i / columns) * cellHeight + y;
                std::copy_n(&cells[i][y * line], line, &sheet[(place * columns + i % columns) * line]);
            }
        // Makes every pixel opaque, whatever alpha the screen left behind, so that the saved
        // picture has no holes.
        for (std::size_t alpha = 3; alpha < sheet.size(); alpha += 4) sheet[alpha] = 255;
        Screen::Save(file, sheet, columns * cellWidth);
    }

private:
    const int screenWidth, screenHeight;
    std::vector<std::vector<std::uint8_t>> cells;
};

// The wind-up, each blow and what follows; for a skill without blows, its whole length.
std::vector<float> MomentsOf(const SkillConfig& skill) {
    constexpr float justAfter = 0.06f;
    std::vector<float> moments;
    for (auto& blow : skill.FindAllEventFrameConfigsOf(battle::EventType::Damage))
        moments.push_back(float(blow->Frame(skill.scaleTime)) / battle::authoredFramesPerSecond + justAfter);
    std::ranges::sort(moments);
    // Blows of the same moment share one picture; unique only drops neighbours, so the sorting
    // must come first.
    moments.erase(std::unique(moments.begin(), moments.end()), moments.end());
    if (moments.empty()) {
        // Spread evenly, without the start and the end: a skill of 1.4 seconds gives 0.2, 0.4 and
        // on to 1.2.
        for (int i = 1; i <= columns; ++i) moments.push_back(skill.Duration() * float(i) / (columns + 1));
        return moments;
    }
    // With one blow at 0.4 the row becomes 0.16, 0.3, 0.4, then 0.45, 0.575 and 0.8875, as the gap
    // grows from 0.05 by 2.5 each time.
    moments.insert(moments.begin(), {moments.front() * 0.4f, moments.front() * 0.75f});
    for (float gap = 0.05f; moments.size() < columns; gap *= 2.5f) moments.push_back(moments.back() + gap);
    // After more than four blows the last ones are cut off. Each skill must give exactly six, or
    // the rows after it would shift in the sheet.
    moments.resize(columns);
    return moments;
}

// Holds the button until the fighter leaves "Idle", so that the press is noticed, but no longer
// than 0.1 seconds. A press without effect is not reported.
void Push(Battle& battle, ActionType button, const Ref<Entity>& fighter) {
    battle.Press(button, fighter);
    WaitUntil([&] { return Battle::StateOf(fighter) != "Idle"; }, 0.1);
    battle.Release(button, fighter);
}

void WaitUntilStanding(const Ref<Entity>& fighter) {
    if (!WaitUntil([&] { return Battle::StateOf(fighter) == "Idle"; }, 5)) Fail("he doesn't come to stand");
}

// The camera follows a spot that doesn't move, so that the fighter's own movement can be seen from
// picture to picture.
void LookAt(float x) {
    auto spot = GameObject::New("Spot");
    spot->SetPosition({x, 0});
    battle::CameraComponent::OfBattle()->SetTarget(spot, battle::CameraAccessLevel::AI);
}

// What belongs to the air is reached by the buttons, since a jump would play its own clips over it.
void CastAsHero(const config::MonsterId& id, const SkillConfig& skill) {
    auto battle = Battle::Begin({.hero = Battle::NewHero(id.GroupId, id.Level), .heroX = casterX});
    auto character = battle->hero->GetComponent<battle::SkillComponent>()->character;
    LookAt(casterX + 2);
    WaitUntilStanding(battle->hero);
    // Only the clip's name tells what belongs to the air; everything else is cast directly by its
    // id.
    if (skill.animationName.find("Jump") == std::string::npos) {
        character->CastSkill(skill.skillStatsId);
        return;
    }
    Push(*battle, ActionType::JUMP, battle->hero);
    // The jump itself may already be the skill; an attack would then break into it.
    if (character->IsSkillOngoing(skill.skillStatsId)) return;
    Pass(0.1);
    battle->Press(ActionType::ATTACK);
    // The attack is held until the skill has begun, for a second at most. DrawSkills takes the
    // time right after the return, so waiting here keeps its moments true to the skill's start.
    WaitUntil([&] { return character->IsSkillOngoing(skill.skillStatsId); }, 1);
    battle->Release(ActionType::ATTACK);
}

void CastAsMonster(const config::MonsterId& id, int slot) {
    auto battle = Battle::Begin({.hero = Battle::NewHero(1, id.Level), .heroX = targetX, .monsters = {id.RawValue}});
    auto monster = battle->Spawn(id.RawValue, {casterX, 0.5f});
    // Its own mind is switched off, so that it does nothing but what the button asks.
    Battle::SetMind(monster, false);
    LookAt((casterX + targetX) / 2);
    WaitUntilStanding(monster);
    // The actions of the skills lie two apart: slot 0 is CAST_SKILL1 itself, slot 2 is four
    // further. The slots follow the order of ActiveSkillsOn, so the enum and that order must
    // agree.
    Push(*battle, ActionType(int(ActionType::CAST_SKILL1) + 2 * slot), monster);
}

void DrawSkills(const Words& words) {
    config::MonsterId id(words[0]);
    auto model = Assets::Load<GameObject>(battle::GetCharacterPrefabPath(id.GroupId, id.SubId));
    if (!model) Fail("there is no such fighter");
    // A fighter counts as a hero if the hero config lists combos for him; this decides whether he
    // casts by id or by button.
    bool isHero = !config::GetConfig<config::HeroConfig>()->ListCombos(id.GroupId, id.SubId).empty();
    std::string file = fmt::format("{}/skills-{}_{}.png", options.out, id.GroupId, id.SubId);
    // The switch is shared by all battles, so its old value is kept and put back once the sheet is
    // saved.
    bool wereVisible = std::exchange(battle::SceneGizmoRendererComponent::visible, true);

    Sheet sheet;
    int slot = 0;
    for (auto& skill : battle::ActiveSkillsOn(model)) {
        if (isHero) CastAsHero(id, *skill);
        else CastAsMonster(id, slot++);
        double cast = SecondsPlayed();
        for (float moment : MomentsOf(*skill)) {
            // Waits for what is left until the moment, counted from the cast, so that small
            // overruns don't add up: at 0.17 after the cast, the moment 0.3 needs 0.13 more.
            Pass(cast + moment - SecondsPlayed());
            sheet.Take();
        }
    }
    sheet.Save(file);
    battle::SceneGizmoRendererComponent::visible = wereVisible;
}

// Against three foes who stand in a row and only take it.
void FilmSkill(Sheet& sheet, const Ref<player_data::MainCharacterData>& hero, const SkillConfig& skill) {
    constexpr float longest = 3.2f;
    const std::string foe = ShippedMonsters().front().MonsterIdNear(1);
    auto battle = Battle::Begin({.hero = hero, .heroX = targetX, .monsters = {foe}});
    for (float ahead : {2.5f, 4.5f, 7.0f}) {
        auto monster = battle->Spawn(foe, {targetX + ahead, 0});
        Battle::SetMind(monster, false);
        // They must outlast the strongest skill, or the later pictures would show fewer than
        // three.
        Battle::MakeUndying(monster);
    }
    LookAt(targetX + 3);
    WaitUntilStanding(battle->hero);
    battle->hero->GetComponent<battle::SkillComponent>()->character->CastSkill(skill.skillStatsId);
    const float length = std::min(skill.Duration(), longest);
    for (int picture = 0; picture < columns; ++picture) {
        // The first wait is a little shorter. A skill of 2.4 seconds is taken at 0.3 and then
        // every 0.32, the last time at 1.9; a longer one than 3.2 is filmed as if it ended there.
        Pass(length / (picture == 0 ? 8 : 7.5f));
        sheet.Take();
    }
}

void FilmHeroes(const Words&) {
    for (auto& hero : ShippedHeroes()) {
        // The file is named by the group alone, so one member of each group is filmed; others
        // would write over his sheet.
        if (hero.subId != 1) continue;
        const std::string file = fmt::format("{}/hero-{}.png", options.out, hero.groupId);
        Sheet sheet;
        for (auto& skill : hero.activeSkills) {
            const int number = items::SkillConfigId(skill->skillStatsId).skillId;
            // Active skills that can't be equipped are passed over. The hero is made anew for each
            // film, with only this skill equipped.
            if (std::ranges::count(hero.EquippableSkills(), number))
                FilmSkill(sheet, Battle::NewHero(hero.groupId, hero.levels.back(), {number}), *skill);
        }
        sheet.Save(file);
    }
}

void FilmAncients(const Words&) {
    const std::string file = options.out + "/ancients.png";
    auto heroes = ShippedHeroes();
    // Forms are left out, so that only heroes in their own shape carry the skills.
    std::erase_if(heroes, [](auto& hero) { return hero.IsForm(); });
    Sheet sheet;
    for (std::size_t turn = 0; auto& skill : ShippedAncientSkills()) {
        // The heroes take turns and begin again when there are more skills than heroes: with three
        // of them, the fourth skill goes to the first hero.
        auto& bearer = heroes[turn++ % heroes.size()];
        auto hero = Battle::NewHero(bearer.groupId, bearer.levels.back());
        // Given before FilmSkill begins the battle, since the fighter there is made from this
        // hero's data.
        GiveAncient(*hero, items::SkillConfigId(skill->skillStatsId).skillId);
        FilmSkill(sheet, hero, *skill);
    }
    sheet.Save(file);
}

const ScriptCommand heroFilms("film_heroes", "a sheet for each, with a row for each of his eight skills", FilmHeroes);
const ScriptCommand ancientFilms("film_ancients", "a row for the skill of each", FilmAncients);
const ScriptCommand skillSheet("skill_sheet FIGHTER", "his skills with their hit boxes; FIGHTER as in 1001_1_3",
                               DrawSkills);

}
}
