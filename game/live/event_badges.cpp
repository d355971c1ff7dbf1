// The red dots of the live events' buttons.
#include "game/app/localization.h"
#include "game/app/time_utils.h"
#include "game/battle/effects/effect_table.h"
#include "game/live/seasons/anniversary.h"
#include "game/live/seasons/winter.h"
#include "game/live/war/event_login.h"
#include "game/ui_services/badge.h"

namespace live {
namespace {

using app::TimeUtils;
using battle::EffectPathIndex;
using ui_services::AbsButtonNotify;
using Rules = XmasEventUtilities;

// Like most badges here, it supplies just the condition and leaves the dot to AbsButtonNotify.
class MainSceneEventWarNotify : public AbsButtonNotify {
    RECORD(MainSceneEventWarNotify, AbsButtonNotify)
    bool IsNotify() override { return EventWarUtils::HasClaimableReward(); }
};

class MainSceneEventLoginNotify : public AbsButtonNotify {
    RECORD(MainSceneEventLoginNotify, AbsButtonNotify)
    bool IsNotify() override { return EventLoginUtils::HasClaimableReward(); }
};

// The button that leads to all of them.
class MainSceneBtnEventNotify : public AbsButtonNotify {
    RECORD(MainSceneBtnEventNotify, AbsButtonNotify)
    bool IsNotify() override {
        // An event added behind this button needs its condition here too, or its reward shows no
        // dot on the main screen. The Xmas rules are not asked.
        return FirstAnniversaryEventUtilities::IsLoginClaimable() || anniversaryQuestNotify.IsNotify() ||
               EventWarUtils::HasClaimableReward() || EventLoginUtils::HasClaimableReward();
    }
    // Used for its answer alone. MainSceneFirstAnniversaryQuestNotify asks a temporary one, so
    // both dots follow the same rule.
    AnniversaryQuestNotify anniversaryQuestNotify;
};

// ---- The seasons, whose buttons shine

class SeasonNotify : public AbsButtonNotify {
    // The shine is added at the start whether or not something can be claimed; the derived badges
    // add the condition for the dot.
    RECORD(SeasonNotify, AbsButtonNotify)
    void OnStart() override { battle::InstantiateUIFx(EffectPathIndex::ButtonAnniversary, gameObject, -3, false); }
};

class MainSceneFirstAnniversaryLoginNotify : public SeasonNotify {
    RECORD(MainSceneFirstAnniversaryLoginNotify, SeasonNotify)
    bool IsNotify() override { return FirstAnniversaryEventUtilities::IsLoginClaimable(); }
};

class MainSceneFirstAnniversaryQuestNotify : public SeasonNotify {
    RECORD(MainSceneFirstAnniversaryQuestNotify, SeasonNotify)
    bool IsNotify() override { return AnniversaryQuestNotify().IsNotify(); }
};

class MainSceneXmasLoginNotify : public SeasonNotify {
    RECORD(MainSceneXmasLoginNotify, SeasonNotify)
    bool IsNotify() override { return Rules::IsLoginClaimable(); }
};

class MainSceneXmasWarNotify : public SeasonNotify {
    RECORD(MainSceneXmasWarNotify, SeasonNotify)
    bool IsNotify() override { return Rules::IsWarClaimable(); }
};

// That of the gifts for the time online tells when the next one comes.
class MainSceneXmasOnlineNotify : public AbsButtonNotify {
    RECORD(MainSceneXmasOnlineNotify, AbsButtonNotify)
    FIELD(Ref<Label>, lb_content);
    // Holds the shine, so that it can be switched off while the button itself stays visible.
    FIELD(Ref<GameObject>, fx_container);

    bool IsNotify() override { return Rules::IsOnlineClaimable(); }
    // The base call comes first, then this adds shine, size and text. With all of today's gifts
    // claimed, the text gives the wait until the next day; otherwise it comes from TimeToGift.
    void CheckIconNotify() override {
        AbsButtonNotify::CheckIconNotify();
        fx_container->SetActive(IsNotify());
        const bool isDone = Rules::IsClaimedAllRewardsToday();
        // The condition reads as (isDone or due): both cases use size 18, and a running countdown
        // uses 26.
        lb_content->fontSize = isDone || Rules::IsGiftDue() ? 18 : 26;
        lb_content->text = isDone
                               ? app::LocalizationText::Format("XMAS_ONLINE_ALL_CLAIMED", TimeUtils::WaitForNextDay())
                               : Rules::TimeToGift();
    }

protected:
    // Created once below fx_container; from then on CheckIconNotify turns it on and off with the
    // claim.
    void OnStart() override { battle::InstantiateUIFx(EffectPathIndex::ButtonHotDeal, fx_container, 1, true); }
};

// SeasonNotify is left out, as it serves only as a base. A new badge has to be added to this list.
const Registered<MainSceneEventWarNotify, MainSceneEventLoginNotify, MainSceneBtnEventNotify,
                 MainSceneFirstAnniversaryLoginNotify, MainSceneFirstAnniversaryQuestNotify, MainSceneXmasLoginNotify,
                 MainSceneXmasWarNotify, MainSceneXmasOnlineNotify>
    badges;

}
}
