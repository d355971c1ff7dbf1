/*
 * Changes and checks what the hero wears: one command puts a piece on the first model under the
 * display's root, the other looks through the surfaces of the hero in the dungeon for a mesh name.
 * The run fails if there is no such model or no such mesh.
 */
#include "engine/render/model.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/models/dressing.h"
#include "game/battle/models/model_loading.h"
#include "game/battle/movement/character_mediator.h"
#include "tests/runner/command.h"
#include "tests/runner/game.h"

namespace runner {
namespace {

const ScriptCommand dress("dress SURFACE TEMPLATE", "puts a piece on the hero on display, whatever he owns",
                          [](const Words& words) {
                              auto model = battle::GetCharacterModelRoot()->Child(0);
                              if (!model) Fail("no hero is on display");
                              // The template goes first here, the reverse of the order in the
                              // script.
                              battle::ReplaceSkinnedMesh(words[1], words[0], model, true);
                          });

const ScriptCommand wears("wears MESH", "the hero in the dungeon shows a mesh whose name ends so",
                          [](const Words& words) {
                              auto model = battle::DungeonService::MainCharacter()
                                               ->GetComponent<battle::CharacterMediatorComponent>()
                                               ->GetGameObject();
                              // `wears _cap` accepts a mesh named hero_cap; one such surface is
                              // enough.
                              auto named = [&](auto& surface) { return surface->mesh->name.ends_with(words[0]); };
                              if (std::ranges::none_of(model->AllBelow<engine::Surface>(), named)) Fail("he does not");
                          });

}
}
