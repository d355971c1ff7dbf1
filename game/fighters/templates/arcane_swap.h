/*
 * Holds what is needed to swap a hero between two models and to undo it. Prepare must come first,
 * since both swaps use the models and the entity it stores. IsSwapped tells which of the two swaps
 * ran last, and is false before the first.
 */
#pragma once
#include "engine/core/dictionary.h"
#include "engine/render/render.h"

namespace battle {
using namespace engine;

class CharacterAnimation;
class CharacterInput;
class CharacterMediatorComponent;
class CharacterMove;
class Entity;
class ModelEffectEditor;

// Changes a hero of group 3 into his arcane form and back: model, movement, clips and sounds.
class Character3Skill8Swap : public RegionObject {
public:
    Character3Skill8Swap(Ref<CharacterMove> move, Ref<CharacterMediatorComponent> mediator,
                         Ref<CharacterAnimation> animation, Ref<CharacterInput> input);

    void Prepare(const Ref<GameObject>& originalModel, const Ref<GameObject>& arcaneModel, const Ref<Entity>& owner);
    void SwapToArcane();
    void SwapToOriginal();
    const Ref<GameObject>& OriginalModel() const { return original; }
    bool IsSwapped() const { return isSwapped; }

    static OrderedMap<float> CalculateScaleTimeByAnimationName(const Ref<GameObject>& model);

private:
    void SwitchTo(const Ref<GameObject>& model, const Vector3& rotation) const;
    void HideModelEffects() const;
    void MarkForm();  // as another player's
    void UnmarkForm();

    Ref<CharacterMove> move;
    Ref<CharacterMediatorComponent> mediator;
    Ref<CharacterAnimation> animation;
    Ref<CharacterInput> input;
    Ref<GameObject> original, arcane;
    Ref<Entity> entity;
    Ref<ModelEffectEditor> modelEffects;
    // Belongs to the arcane model; the original's clips do not use it.
    OrderedMap<float> scaleTimeByAnimationName;
    // Surfaces of the form with the materials they wore before MarkForm; empty while it is
    // unmarked.
    std::vector<std::pair<Ref<Renderer>, std::vector<Ref<Material>>>> unmarked;
    bool isSwapped = false;
};

}
