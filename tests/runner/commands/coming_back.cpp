/*
 * Checks or fills the progress of the campaign's quests, so that a script needn't play for it.
 * Both commands walk the quest list of the configuration; one compares a quest's progress, the
 * other writes each quest's requirement into the campaign data.
 */
#include "game/live/campaign/campaign_utils.h"
#include "game/records/quest_data.h"
#include "tests/runner/command.h"
#include "tests/runner/game.h"

namespace runner {
namespace {

using live::CampaignUtils;

const ScriptCommand counts("campaign_counts QUEST VALUE", "the quest of that name has come so far",
                           [](const Words& words) {
                               for (auto& quest : CampaignUtils::GetConfig()->GetAllQuests()) {
                                   // The first quest of that name decides, by an exact comparison.
                                   // The failure after the loop is reached only if no name
                                   // matched.
                                   if (quest->name != words[0]) continue;
                                   const int progress = CampaignUtils::GetQuestProgress(*quest);
                                   return progress == words.Whole(1) ? void() : Fail(fmt::format("it is {}", progress));
                               }
                               Fail("there is no such quest");
                           });

const ScriptCommand finish("campaign_ready", "every quest of the seven days has met its goal", [](const Words&) {
    for (auto& quest : CampaignUtils::GetConfig()->GetAllQuests())
        CampaignUtils::GetCampaignData()->FindProgress(quest->id)->SetProgressValue(
            CampaignUtils::GetQuestRequirement(*quest));
});

}
}
