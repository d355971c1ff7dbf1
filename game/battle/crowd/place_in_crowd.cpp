#include "game/battle/crowd/place_in_crowd.h"
#include "engine/core/time.h"
#include "engine/render/model.h"
#include "engine/scene/physics.h"
#include "engine/scene/stillness.h"
#include "game/battle/battle_utils.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/crowd/wind_up_outline.h"
#include "game/battle/hud/hud_pool.h"
#include "game/battle/models/fighter_model.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/states/state_machine_component.h"
#include "game/battle/terms/state_name.h"
#include "game/battle/world/entity_world.h"

namespace battle {

static Registered<PlaceInCrowd, MasterInCrowd> registered;
static std::vector<PlaceInCrowd*> crowd;

// What all members look at. The first one finds it for all of them in each frame.
static struct {
    std::optional<Vector3> hero;
    bool isHeroPassingBy = false;
    float nearest = 0;  // the depth of the foremost of the crowd
} seen;

static const Vector3 rows[] = {{0, 0.02f, 0.01f}, {0, 0.25f, 0.02f}, {0, 0.48f, 0.03f}},
                     strikers[] = {{0, 0, 0.004f}, {0, 0.08f, 0.005f}, {0, 0.16f, 0.006f}};
static constexpr float behindAll = 0.04f, broadest = 2;

void PlaceInCrowd::OnEnable() {
    const auto body = Get<engine::Collider>();
    const auto size = body ? body->WorldBounds().Size() : Vector3{1, 1, 1};
    breadth = std::clamp(size.x, 1.0f, broadest);
    row = FreestRow(size.y);
    aside = rows[row];
    side = 0;
    isNew = true;
    depth = float(row);
    motion = Get<SmoothMotion>();
    reference = Get<EntityReference>();
    outline = Get<WindUpOutline>();
    surfaces = gameObject->AllBelow<Surface>(true);
    crowd.push_back(this);
}

// The model may serve another monster next.
void PlaceInCrowd::OnDisable() {
    std::erase(crowd, this);
    haze = 0;
    ShowHaze();
}

std::size_t PlaceInCrowd::FreestRow(float height) {
    constexpr float small = 1, tall = 2;
    std::array<float, std::size(rows)> taken{};
    for (auto* other : crowd) ++taken[other->row];
    for (std::size_t i = 0; i < taken.size(); ++i) {
        if (height < small) taken[i] += 0.7f * float(i);
        if (height > tall) taken[i] -= 0.7f * float(i);
    }
    return std::size_t(std::ranges::min_element(taken) - taken.begin());
}

static const std::string& StateOf(const Ref<Entity>& fighter) {
    if (!BattleUtils::IsValidEntity<CharacterStateMachineComponent>(fighter)) return StateName::UNDEFINED;
    return fighter->GetComponent<CharacterStateMachineComponent>()->GetCurrentStateName();
}

// How far his neighbours push him. Of two fighters, the one who really stands to the left is also seen there; on the
// same spot, the one who came first.
float PlaceInCrowd::Crush() const {
    constexpr float roomInRow = 1.3f, roomBetweenRows = 0.7f;  // for each unit of their breadth
    constexpr float oneSpot = 0.2f;
    const float own = Seen();
    float push = 0;
    bool isBehind = false;
    for (auto* other : crowd) {
        if (other == this) {
            isBehind = true;
            continue;
        }
        const float apart = own - other->Seen();
        if (std::abs(apart) > roomInRow * broadest || std::abs(place.y - other->place.y) > 1) continue;
        const float room = (other->row == row ? roomInRow : roomBetweenRows) * (breadth + other->breadth) / 2;
        const float lacking = room - std::abs(apart);
        if (lacking <= 0) continue;
        const float really = place.x - other->place.x;
        const float order = std::abs(really) > oneSpot ? really : apart;
        push += std::copysign(lacking / 2, order != 0 ? order : isBehind ? -1.0f : 1.0f);
    }
    return push;
}

float PlaceInCrowd::DepthIn(const std::string& state, bool windsUp) const {
    if (windsUp) return -2;
    if (state == StateName::SKILL) return float(row) / 2 - 1.5f;
    return state == StateName::SPAWN ? float(std::size(rows)) : float(row);
}

// A fighter behind another is seen through haze, which is thicker behind one who strikes.
float PlaceInCrowd::Haze() const {
    constexpr float forEachRow = 0.14f, thickest = 0.38f;
    const float own = Seen();
    float rowsBehind = 0;
    for (auto* other : crowd) {
        if (other->depth >= depth) continue;
        const bool touches = std::abs(own - other->Seen()) < (breadth + other->breadth) * 0.6f;
        if (touches && std::abs(place.y - other->place.y) < 1) rowsBehind = std::max(rowsBehind, depth - other->depth);
    }
    return std::min(forEachRow * rowsBehind, thickest);
}

void PlaceInCrowd::ShowHaze() {
    constexpr float visible = 0.004f;
    if (haze == shownHaze || (haze > 0 && std::abs(haze - shownHaze) < visible)) return;
    shownHaze = haze;
    for (auto& surface : surfaces)
        if (surface) surface->haze = haze;
}

static bool IsPassingBy(const std::string& state) {
    return state == StateName::RUN || state == StateName::DASH || state == StateName::JUMP_FALL;
}

void PlaceInCrowd::LookRound() {
    const auto& world = DungeonService::World();
    const auto hero = world ? world->tagManager->GetEntity(BattleUtils::MAIN_CHARACTER_TAG) : nullptr;
    const auto model = hero ? ModelOf(hero) : nullptr;
    seen.hero = model ? std::optional(model->Position()) : std::nullopt;
    seen.isHeroPassingBy = IsPassingBy(StateOf(hero));
    seen.nearest = FLT_MAX;
    for (auto* member : crowd) {
        member->place = member->gameObject->Position();
        seen.nearest = std::min(seen.nearest, member->place.z);
    }
}

// Only newcomers make way for a hero who passes by. A monster changes sides only once it has clearly passed the hero;
// else one that stands right on his spot would jump from side to side.
float PlaceInCrowd::OutFromBehindHero(float x) {
    constexpr float inSight = 0.8f, passed = 0.15f;
    if (!seen.hero || place.y - seen.hero->y > 1) return x;
    const float apart = place.x - seen.hero->x;
    if (!isNew && seen.isHeroPassingBy) return std::abs(apart + x) < inSight ? aside.x : x;
    if (side == 0 || apart * side < -passed) side = apart < 0 ? -1.0f : 1.0f;
    const float nearest = side * inSight - apart;
    return side > 0 ? std::max(x, nearest) : std::min(x, nearest);
}

// Each kind has a depth of its own, which its row replaces.
static float ToFront(const GameObject& fighter) {
    const float depth = fighter.Position().z;
    return crowd.empty() ? 0 : std::min(seen.nearest - depth, 0.0f);
}

static constexpr float longestWindUp = 3;

// The last to begin stands before the others.
static float ToFrontOfStrikers(const GameObject& fighter, float sinceWindUp) {
    return ToFront(fighter) + 0.001f * std::min(sinceWindUp, longestWindUp);
}

// The last blow of a duel throws him aside meanwhile.
void PlaceInCrowd::StepBehindAll() {
    depth = float(std::size(rows));
    motion->aside.z = behindAll + ToFront(*gameObject);
}

void PlaceInCrowd::OnFrame() {
    constexpr float lag = 0.25f;
    if (!isMotionSeen) return;
    if (crowd.front() == this) LookRound();
    if (!motion || BattleUtils::IsPaused()) return;
    const Ref<Entity> fighter = reference ? reference->entity : nullptr;
    if (HasFallen(fighter)) return StepBehindAll();
    const auto& state = StateOf(fighter);
    const bool strikes = state == StateName::SKILL;
    const auto sinceWindUp = outline ? outline->SinceWindUp() : std::nullopt;
    depth = DepthIn(state, bool(sinceWindUp));
    const float late = isNew ? 1 : std::min(Time::Delta() / lag, 1.0f);
    haze += (Haze() - haze) * late;
    ShowHaze();
    const float farthest = strikes ? 0.25f : 0.9f;  // a blow must still seem to hit
    const float besideOthers = std::clamp(aside.x + Crush(), -farthest, farthest);
    if (state == StateName::MODIFIER) {  // a fighter who can't move is only pushed
        motion->aside.x = aside.x += (besideOthers - aside.x) * late;
        return;
    }
    Vector3 wanted = (strikes ? strikers : rows)[row];
    wanted.x = OutFromBehindHero(besideOthers * 0.9f);
    if (state == StateName::SPAWN) wanted.z = behindAll;
    wanted.z += ToFront(*gameObject);
    aside += (wanted - aside) * late;
    if (sinceWindUp) aside.z = ToFrontOfStrikers(*gameObject, *sinceWindUp);
    motion->aside = aside;
    isNew = false;
}

void MasterInCrowd::OnDisable() {
    strikes = false;
    if (auto motion = Get<SmoothMotion>()) motion->aside = {};
}

void MasterInCrowd::OnFrame() {
    const auto motion = Get<SmoothMotion>();
    const auto outline = Get<WindUpOutline>();
    if (!motion || !outline || BattleUtils::IsPaused()) return;
    const auto since = outline->SinceWindUp();
    const auto reference = Get<EntityReference>();
    strikes = since || (strikes && StateOf(reference ? reference->entity : nullptr) == StateName::SKILL);
    motion->aside.z = strikes ? ToFrontOfStrikers(*gameObject, since.value_or(longestWindUp)) : 0;
}

}
