/*
 * Builds a bare game object with a player of the caller's type and nine clips to play by name.
 */
#pragma once
#include "engine/render/clips.h"

namespace battle {
using namespace engine;

// A model whose clips last a second and move nothing.
template <class Player>
Ref<Player> NewPuppet() {
    auto player = GameObject::New("Puppet")->Add<Player>();
    player->clips = Make<ClipSet>();
    for (std::string name : {"Idle", "Run", "Fall_Loop", "Spawn", "Dash", "BeHit", "Attack1", "Attack4", "Skill1"}) {
        auto clip = Make<Clip>();
        clip->name = name;
        clip->length = 1;
        // The size is read before the push, so Idle, Run and Fall_Loop loop and the other six play
        // once.
        clip->wrap = player->clips->clips.size() < 3 ? WrapMode::Loop : WrapMode::Once;
        player->clips->clips.push_back(clip);
    }
    return player;
}

}
