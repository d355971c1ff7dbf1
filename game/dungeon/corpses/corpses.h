#pragma once
#include "engine/scene/context.h"
#include "game/battle/world/entity_system.h"

namespace player_data {
class MainCharacterData;
}

// The tomb of a fallen hero on the road. A player who taps it may pray there for that hero's strength, or raise him to
// fight along.
namespace dungeon {
using namespace engine;
using namespace battle;

class PlayerCorpseData : public Object {
public:
    PlayerCorpseData(Ref<player_data::MainCharacterData> mainCharacterData, const Vector3& position);
    // What a prayer gives.
    struct Blessing {
        float duration, attack, defence, hp;
    };
    Blessing GetBlessing() const;

    Ref<player_data::MainCharacterData> MainCharacterData;
    Vector3 Position;
};

class ShowPlayerCorpsePopupSignal : public Signal<Ref<PlayerCorpseData>> {};
class PrayPlayerCorpseSignal : public Signal<Ref<PlayerCorpseData>> {};
class CursePlayerCorpseSignal : public Signal<Ref<PlayerCorpseData>> {};
class SpawnPlayerCorpseSignal : public Signal<Ref<PlayerCorpseData>> {};

class PlayerCorpseTombView : public View {
    RECORD(PlayerCorpseTombView, View)
    CallbackList<> onClick;

protected:
    void OnCreate() override;
};

class PlayerCorpseSystem : public EntitySystem {
public:
    static Ref<PlayerCorpseSystem> OfRun();  // none in a mode without corpses
    void Spawn(const Ref<PlayerCorpseData>& data);
    void DestroyTomb();

private:
    Ref<PlayerCorpseTombView> tomb;  // the one placed last
};

// ---- Steps of a set-up

class InitPlayerCorpseSystemCmd : public Command {
    void Execute() override;
};

// Places no tomb while the exchange of corpses is switched off.
class CheckAndInitPlayerCorpseTombCmd : public Command {
public:
    static Ref<PlayerCorpseData> GetPlayerCorpseData();  // the node's corpse, if it shows itself; it is then used up

private:
    void Execute() override {}
};

}
