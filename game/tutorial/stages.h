#pragma once
#include "game/tutorial/parameters.h"
#include "game/tutorial/tutorial_manager.h"

namespace tutorial {

using TutParameter = std::variant<EmptyTutParameter, DialogTutParameter, PointerTutParameter>;

// One step of a group. It is required, and leaves the overlay open, unless it is told otherwise:
//     AddStage(SHOW_MAIN, pointer).Optional().OnStart(report).ThenNext().Closing();
class TutorialStage : public Object {
public:
    using Hook = std::function<void()>;
    TutorialStage(ITutorialGroup& group, TutorialKey key, TutParameter parameter);

    TutorialStage& Optional();
    TutorialStage& OnStart(Hook hook);
    TutorialStage& Then(Hook hook);  // when it has been answered
    TutorialStage& ThenNext();       // the next stage of its key follows
    TutorialStage& Closing();

    void Active();  // it is shown three frames later
    void SilenceActive();
    void OnComplete();
    void SilenceComplete();  // without what follows
    void HideTutorial();     // it waits for its key again
    void SetComplete() { IsComplete = true; }

    // Whether any stage is starting or shown.
    static bool IsRunning();
    static void SetRunning(bool running);

    const ITutParameter& Parameter() const;
    const DialogTutParameter* Dialog() const { return std::get_if<DialogTutParameter>(&parameter); }
    const PointerTutParameter* Pointer() const { return std::get_if<PointerTutParameter>(&parameter); }

    const TutorialKey key;
    bool isNecessary = true;
    bool IsComplete = false;

private:
    Routine ShowSoon(int ofRun);

    ITutorialGroup& group;
    TutParameter parameter;
    Hook onStartDelegate, onProcessDelegate;
    bool leadsToNext = false;
    bool disableWhenComplete = false;
    int run = 0;  // one that ends before it is shown stays unseen
};

// A lesson: stages, each under the key that starts it. None starts while the one before it is required and open.
class ITutorialGroup : public Object {
public:
    using Hero = Ref<player_data::MainCharacterData>;
    ITutorialGroup(int id, std::string name, Hero hero);
    int Id() const { return id; }
    const std::string name;

    TutorialStage& AddStage(TutorialKey key, TutParameter parameter = {});
    void AddDialog(TutorialKey key, std::vector<DialogTutParameter> lines, bool require = true);

    // ---- Asked by the manager
    virtual bool Condition(TutorialKey) const { return true; }
    virtual bool IsErrorData() const { return false; }  // the hero is past it, or can't do it; asked at the start
    virtual bool IsAlwaysCheckError() const { return false; }  // also asked at every key
    virtual bool IsCanInterrupt() const { return false; }      // a hint, which gives way to others and to the back key
    virtual bool IsComplete() const;
    bool ListensTo(TutorialKey key) const { return !StagesOf(key).empty(); }
    bool CanActiveKey(TutorialKey key) const { return bool(StageToStart(key)); }
    bool HasCompleteStageWithKey(TutorialKey key) const;  // never for a key with an optional stage
    bool PointsSomewhereAt(TutorialKey key) const;

    // ---- Playing
    void Active(TutorialKey key);
    void NextStage(const TutorialStage& current);
    void SkipDialog(TutorialKey key);
    void Complete();  // for the save, with its reward
    void ForgetCurrentStage() { curStage = nullptr; }
    void Reset();

protected:
    const Hero hero;
    std::vector<Ref<TutorialStage>> totalStage;

private:
    std::vector<Ref<TutorialStage>> StagesOf(TutorialKey key) const;
    Ref<TutorialStage> Neighbour(const Ref<TutorialStage>& stage, int step) const;
    bool CheckPreStageComplete(const Ref<TutorialStage>& stage) const;
    Ref<TutorialStage> StageToStart(TutorialKey key) const;

    const int id;
    Ref<TutorialStage> curStage;
};

}
