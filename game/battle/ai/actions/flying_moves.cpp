/*
 * Moves flying fighters by working out an offset or a place for each step and sending it as a
 * request, with no stick pushed. The simpler flights join a forward speed, a climb or sink to a
 * height and, in some, a sine wave. The fliers instead gather the configured curves that suit
 * their height in AwakeCondition(), lay one out around their position in OnExecute() and follow it
 * with a FlightPath. What MapValue() draws is kept until it runs again; what OnChangeToAwake()
 * draws holds for one waking.
 */
#include "engine/core/log.h"
#include "engine/core/guard.h"
#include "engine/core/time.h"
#include "game/app/chance.h"
#include "game/battle/ai/action.h"
#include "game/battle/ai/actions/flight_path.h"
#include "game/battle/battle_utils.h"
#include "game/battle/movement/character_input.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/movement/movement_component.h"
#include "game/battle/movement/requests.h"

// Actions of those who fly. They work out each step's movement themselves.

namespace battle {

namespace {

// The rise and fall on the wing. An interval of 0 is none.
class Bobbing {
public:
    void Begin(const ActionConfig& config) {
        // An interval of 2 gives an omega of pi, one whole wave in 2 seconds. The draw below is 0
        // or 1, and 1 turns the wave upside down.
        omega = config.interval == 0 ? 0 : app::MathUtils::TWO_PI * (1 / config.interval);
        amplitude = BattleUtils::RandomRangeInteger(0, 2) == 1 ? -config.amplitude : config.amplitude;
    }
    float At(float time) const { return amplitude * Sine(time); }
    // The change in height over the last step, to be added to a displacement, whereas At() gives
    // the height itself. If the sine goes from 0.2 to 0.3 with amplitude 0.5, the step is 0.05.
    float Step(float deltaTime) const { return amplitude * (Sine(Time::Now()) - Sine(Time::Now() - deltaTime)); }

private:
    float Sine(float time) const { return app::SinTable::Sin(omega * time); }
    float omega = 0, amplitude = 0;
};

struct FlyingAction : AbsAction {
    using AbsAction::AbsAction;
    void Displace(float x, float y) const {
        body.Input().Run(Make<DisplaceByRequest>(AccessLevel::AIAccess, Vector3(x, y)), true);
    }
    float Ahead(float speed, float deltaTime) const { return speed * deltaTime * Sign(dir); }
    // The step isn't cut short at the goal: with speed 2 and steps of 0.05, a fighter at 2.95
    // bound for 3 rises 0.1 to 3.05, and the next step gives 0. Sink() does the same downward.
    float Climb(float toHeight, float deltaTime) const {
        return body.Position().y < toHeight ? config->verticalSpeed * deltaTime : 0;
    }
    float Sink(float toHeight, float deltaTime) const {
        return body.Position().y > toHeight ? -config->verticalSpeed * deltaTime : 0;
    }
    Direction TowardHead(const AIBody& target) const {
        if (!target) return body.Facing();
        return target.Head().x < body.Position().x ? Direction::Left : Direction::Right;
    }
    Direction dir = Direction::Right;
    Bobbing bobbing;
};

// Closes in on the target's head.
struct BeeMoveForwardAction : FlyingAction {
    using FlyingAction::FlyingAction;
    void MapValue() override {
        AbsAction::MapValue();
        // One draw serves both picks, which ties the range to the head offset chosen with it.
        int tenth = AITools::DrawTenth();
        randomRange = AITools::Pick(config->rangeX, tenth);
        offsetWithHead = AITools::Pick(config->offsetWithHead, tenth);
    }
    void OnChangeToAwake(bool) override {
        bobbing.Begin(*config);
        randomDuration = AITools::Pick(config->originalDuration);
        dir = TowardHead(Target());
    }
    void OnExecute() override { moveTime = randomDuration; }
    void OnExecute(float deltaTime) override {
        AIBody target = Target();
        if (!config->changeDirectionOneTime) dir = TowardHead(target);
        // There is no climb here: below the wanted height only the wave moves him up or down.
        float y = Sink(target.Head().y + offsetWithHead, deltaTime) + bobbing.Step(deltaTime);
        body.Face(dir);
        Displace(Ahead(body.Movement().OriginalRunSpeed(), deltaTime), y);
        moveTime -= deltaTime;
    }
    bool IsExit() const override {
        AIBody target = Target();
        if (!target) return true;
        // The base must allow the end first; then either nearness or the time will do. A duration
        // of 0 leaves only nearness.
        if (!AbsAction::IsExit()) return false;
        return std::abs(target.Head().x - body.Position().x) <= randomRange || (randomDuration > 0 && moveTime < 0);
    }
    float randomRange = 0, offsetWithHead = 0, randomDuration = 0, moveTime = 0;
};

// Backs off and up, looking where it comes from.
struct BeeMoveBackwardAction : FlyingAction {
    using FlyingAction::FlyingAction;
    void MapValue() override {
        AbsAction::MapValue();
        AITools::DrawTenth();  // replays count on this draw
    }
    void OnChangeToAwake(bool) override {
        bobbing.Begin(*config);
        randomDuration = AITools::Pick(config->originalDuration);
        // Measured from the height at waking: at 2 with a drawn 1.5, the climb goes on to 3.5.
        maxY = AITools::Pick(config->backwardY) + body.Position().y;
    }
    void OnExecute() override {
        Direction toward = TowardHead(Target());
        dir = config->reverse ? toward : Opposite(toward);
    }
    void OnExecute(float deltaTime) override {
        float y = Climb(maxY, deltaTime) + bobbing.Step(deltaTime);
        body.Movement().UpdateDirection(dir);
        body.Mediator().UpdateDirection(Opposite(dir));
        Displace(Ahead(body.Movement().OriginalRunSpeed(), deltaTime), y);
        time += deltaTime;
    }
    // Losing the target ends it at once, whatever the time. A duration of 0 passes the time test
    // from the start.
    bool IsExit() const override { return !Target() || (AbsAction::IsExit() && time >= randomDuration); }
    void OnExit() override {
        AbsAction::OnExit();
        time = 0;
    }
    float time = 0, maxY = 0, randomDuration = 0;
};

// Hovers until something else ends it.
struct FlyIdleAction : FlyingAction {
    using FlyingAction::FlyingAction;
    void MapValue() override {
        AbsAction::MapValue();
        // Begun here and not on waking, so the direction of the wave holds until MapValue() runs
        // again.
        bobbing.Begin(*config);
    }
    void OnExecute(float deltaTime) override { Displace(0, bobbing.Step(deltaTime)); }
    bool IsExit() const override { return false; }
};

// Toward the target, at the height at which it came into the world.
struct FlyAction : FlyingAction {
    using FlyingAction::FlyingAction;
    void MapValue() override {
        AbsAction::MapValue();
        bobbing.Begin(*config);
    }
    void OnChangeToAwake(bool) override {
        dir = body.Toward(Target());
        time = 0;
    }
    void OnExecute(float deltaTime) override {
        time += deltaTime;
        if (!config->changeDirectionOneTime) dir = body.Toward(Target());
        // This is a place, not an offset: the height is worked out afresh from originalPos, so
        // errors of single steps don't add up. As time starts at 0 on waking, the wave starts from
        // originalPos.y.
        Vector3 to(body.Position().x + Ahead(body.Movement().RunSpeed(), deltaTime),
                   body.Mediator().originalPos.y + bobbing.At(time));
        body.Face(dir);
        body.Input().Run(Make<UpdatePositionRequest>(AccessLevel::AIAccess, to), true);
    }
    float time = 0;
};

// Back up to that height.
struct MoveForwardUpAction : FlyingAction {
    using FlyingAction::FlyingAction;
    void MapValue() override {
        AbsAction::MapValue();
        AITools::DrawTenth();  // replays count on this draw
    }
    void OnExecute() override { dir = body.Toward(Target()); }
    void OnExecute(float deltaTime) override {
        body.Face(dir);
        // Once the height is reached Climb() gives 0 and he flies on level.
        Displace(Ahead(body.Movement().RunSpeed(), deltaTime), Climb(body.Mediator().originalPos.y, deltaTime));
    }
};

// Down to the target's head.
struct MoveForwardDownAction : FlyingAction {
    using FlyingAction::FlyingAction;
    void MapValue() override {
        AbsAction::MapValue();
        randomRange = AITools::Pick(config->rangeX);
    }
    void OnExecute() override { dir = body.Toward(Target()); }
    void OnExecute(float deltaTime) override {
        AIBody target = Target();
        if (!target) return;
        if (!config->changeDirectionOneTime) dir = body.Toward(target);
        // With a range of 1 and 0.7 between them he stops going forward and only sinks. A range of
        // 0 turns this off, and he keeps flying forward.
        bool isAbove = randomRange > 0 && std::abs(body.Position().x - target.Position().x) <= randomRange;
        body.Face(dir);
        Displace(isAbove ? 0 : Ahead(body.Movement().RunSpeed(), deltaTime), Sink(target.Head().y, deltaTime));
    }
    float randomRange = 0;
};

// One of its curved flights: none that dives when it is low, and none that climbs when it is high.
class FlierAction : public AbsAction {
public:
    struct Course {
        float side;  // 1: toward the target
        float low;
        // A double, and compared as one: 4.2f is slightly less than 4.2, so a fighter at 4.2f
        // isn't yet high.
        double high;
    };
    FlierAction(const Ref<NewMonsterAIComponent>& mind, const Ref<ActionConfig>& config, Course course)
        : AbsAction(mind, config), course(course) {}

    bool AwakeCondition() override {
        if (!AbsAction::AwakeCondition()) return false;
        // OnExecute() picks from this list, so it needs a waking that passed here. The entries
        // point into config->movement, which must not be changed while they are in use.
        movValidated.clear();
        for (const MovementInfo& flight : config->movement)
            if (IsValid(flight)) movValidated.push_back(&flight);
        return !movValidated.empty();
    }

protected:
    void OnExecute() override {
        // Facing comes first, because LayOut() mirrors the curve by body.Facing().
        body.Face(body.Toward(Target()));
        const MovementInfo& flight = *movValidated.at(BattleUtils::RandomRangeInteger(0, int(movValidated.size())));
        std::vector<Vector3> points = LayOut(flight);
        finish = SpeedOf(flight) <= 0;  // he may have been slowed since he woke
        if (!finish) path.emplace(points, SpeedOf(flight));
    }
    void OnExecute(float deltaTime) override {
        if (finish) return;
        finish = path->Advance(deltaTime);
        // On the last step Advance() is true and Position() gives the end of the path, so that
        // exact point is what is asked for.
        body.Movement().AddMovingRequest(Make<UpdatePositionRequest>(AccessLevel::AIAccess, path->Position()));
    }
    bool IsExit() const override { return finish || !Target(); }
    void OnExit() override { path.reset(); }

private:
    float SpeedOf(const MovementInfo& flight) const {
        return flight.overrideSpeed ? flight.speed : body.Movement().RunSpeed();
    }

    bool IsValid(const MovementInfo& flight) const {
        const auto& points = flight.controlPoint;
        // FlightPath takes points in fours and divides by the speed, so anything else is kept out
        // here.
        if (!flight.enable || points.empty() || points.size() % 4 != 0 || SpeedOf(flight) <= 0) return false;
        // points[3] is the end of the first curve, relative to the fighter, and its sign is taken
        // as climb or dive. At 3.5 with low 3.7 a curve ending at -1 is refused; one ending at 0
        // passes both tests.
        float y = body.Position().y, rise = points[3].y;
        return !(y <= course.low && rise < 0) && !(double(y) >= course.high && rise > 0);
    }

    std::vector<Vector3> LayOut(const MovementInfo& flight) const {
        // One scale for each axis is drawn for the whole flight, so curves that share a point stay
        // joined. From x 10, with scale 2, side -1 and a point at 3, the result is 4.
        float scaleX = BattleUtils::RandomRange(flight.distanceX.x, flight.distanceX.y);
        float scaleY = BattleUtils::RandomRange(flight.distanceY.x, flight.distanceY.y);
        float side = course.side * Sign(body.Facing());
        Vector3 from = body.Position();
        std::vector<Vector3> points;
        for (Vector2 point : flight.controlPoint)
            points.emplace_back(from.x + scaleX * point.x * side, from.y + scaleY * point.y);
        return points;
    }

    Course course;
    std::vector<const MovementInfo*> movValidated;
    std::optional<FlightPath> path;
    bool finish = false;
};

struct FlierForwardAction : FlierAction {
    FlierForwardAction(const Ref<NewMonsterAIComponent>& mind, const Ref<ActionConfig>& config)
        : FlierAction(mind, config, {.side = 1, .low = 3.7f, .high = 4.2}) {}
    void OnExecute(float deltaTime) override {
        Guard(LogLevel::Error, [&] { FlierAction::OnExecute(deltaTime); });
    }
};

struct FlierBackwardAction : FlierAction {
    FlierBackwardAction(const Ref<NewMonsterAIComponent>& mind, const Ref<ActionConfig>& config)
        : FlierAction(mind, config, {.side = -1, .low = 3.5f, .high = 4.5}) {}
};

using enum ActionName;
const ActionClasses classes{
    ActionClasses::Of<BeeMoveForwardAction>(BEE_FORWARD),
    ActionClasses::Of<BeeMoveBackwardAction>(BEE_BACKWARD),
    ActionClasses::Of<FlyIdleAction>(FLY_IDLE),
    ActionClasses::Of<FlyAction>(FLY_ACTION),
    ActionClasses::Of<MoveForwardUpAction>(MOVE_FORWARD_UP),
    ActionClasses::Of<MoveForwardDownAction>(MOVE_FORWARD_DOWN),
    ActionClasses::Of<FlierForwardAction>(FLIER_FORWARD),
    ActionClasses::Of<FlierBackwardAction>(FLIER_BACKWARD),
};

}

}
