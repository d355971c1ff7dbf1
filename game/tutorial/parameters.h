#pragma once
#include "game/tutorial/anchors.h"

// What a stage shows: nothing, a line of dialog, or a pointer.
namespace tutorial {

struct ITutParameter {
    virtual ~ITutParameter() = default;
    virtual bool RequireTouchToTarget() const { return true; }
    virtual bool DisableMask() const { return false; }

    std::string tittle;  // the key of a heading
    float delayEnable = 0;
};

// Its stage ends as soon as it would be shown.
struct EmptyTutParameter : ITutParameter {};

// ---- Dialog

ENUM(TutorialNpc, None = 0, Max, Mina_Unk, Mina, Qirathna, Revad, Dodid)  // Mina_Unk: before she has told her name
enum class NpcFace { None, Left, Right };

// Percents of the screen's width.
enum class Position {
    None = 0,
    LeftOutOfScreen = -40,
    OneFifth = 20,
    OneFifth5 = 25,
    OneFifth10 = 30,
    TwoFifth = 40,
    ThreeFifth = 60,
    FourFifth = 80,
    FourFifth10 = 95,
    FiveFifth = 100,
    RightOutOfScreen = 140
};

// Where a figure comes from, stands during a line, and goes when it has been said.
struct NpcRequest {
    TutorialNpc npc = TutorialNpc::None;
    Position initPosition = Position::None;
    Position startPosition = Position::None;
    Position endPosition = Position::None;
    NpcFace startFace = NpcFace::None;
    NpcFace faceAfterFinishMoveWhenStart = NpcFace::None;
    bool enableInit = true;  // else it isn't brought on

    static NpcRequest LeftScreen(TutorialNpc npc) { return {npc, Position::LeftOutOfScreen, Position::OneFifth}; }
    static NpcRequest RightScreen(TutorialNpc npc) { return {npc, Position::RightOutOfScreen, Position::FourFifth}; }
};

struct DialogTutParameter : ITutParameter {
    DialogTutParameter(int step, NpcRequest speaker) : step(step), npcRequests{speaker} {}
    DialogTutParameter(int step, TutorialNpc speaker) : DialogTutParameter(step, NpcRequest{speaker}) {}
    DialogTutParameter& AddSubNpc(NpcRequest beside);
    DialogTutParameter& SetDelay(float seconds);
    std::string TextKey() const;

    int characterId = 1;
    int groupID = 0;  // given by the group that takes the line
    int step;
    std::vector<NpcRequest> npcRequests;  // the speaker first
    bool disableWhenComplete = true;      // the dialog closes after this line
    Callback<> onStart;
};

// ---- Pointers

enum class TutPointerCompleteCondition { CLICK_ANY_WHERE, TARGET_HAS_COLLIDE, DISABLE_TARGET_COLLIDE, PARENT };
enum class PointerShapeType { CIRCLE, SQUARE, HAND, HAND_REVERSE, CIRCLE_PARTICLE };

struct PointerTutParameter : ITutParameter {
    explicit PointerTutParameter(TutAnchorObject target, std::string tapTextKey = "TAP_HERE")
        : anchorObject(target), text_tapHere(std::move(tapTextKey)) {}
    PointerTutParameter& SetClone() { return Set(clone, true); }
    PointerTutParameter& SetCanDrag() { return Set(canDrag, true); }
    PointerTutParameter& SetDisableMask() { return Set(enableMask, false); }
    PointerTutParameter& DisableRequireTouchToTarget() { return Set(requireTouchToTarget, false); }
    PointerTutParameter& SetBeside() { return Set(beside, true); }
    PointerTutParameter& SetWordsBeside() { return Set(wordsBeside, true); }
    PointerTutParameter& SetCompleteCondition(TutPointerCompleteCondition to) { return Set(condition, to); }
    PointerTutParameter& SetShape(PointerShapeType to) { return Set(shape, to); }
    PointerTutParameter& SetDeed(std::function<bool()> to) { return Set(isDone, std::move(to)); }

    bool RequireTouchToTarget() const override { return requireTouchToTarget; }
    bool DisableMask() const override { return !enableMask; }

    TutAnchorObject anchorObject;
    std::string text_tapHere;
    TutPointerCompleteCondition condition = TutPointerCompleteCondition::TARGET_HAS_COLLIDE;
    PointerShapeType shape = PointerShapeType::HAND;
    bool canDrag = false;  // it counts as a tap too
    bool clone = false;    // a copy of the target lies on the dark, in place of a hole
    bool enableMask = true;
    bool beside = false;               // hand and words: what lies above the target is to be seen
    bool wordsBeside = false;          // left of a hand from above
    bool requireTouchToTarget = true;  // else it is a hint: it blocks nothing, and comes again with its key
    std::function<bool()> isDone;      // if given, a tap isn't enough: it stays until this has begun

private:
    template <class T>
    PointerTutParameter& Set(T& member, T value) {
        member = std::move(value);
        return *this;
    }
};

}
