/*
 * Keeps a list in which UnlockFeature enters a feature only after HasUnlocked has failed to find
 * it, so the list holds features in the order they were first unlocked.
 */
#pragma once
#include "engine/core/describe.h"

namespace app {
using namespace engine;

// What opens as the player progresses.
ENUM(FeatureName, Mission = 0, DailyLogin, FirstTopUp, LevelUpPackage, HotDeal, SubscribePackage, Notification,
     GiftCode, CrossPromotion, CombatTut, HubTut, SwitchCharacter, Mastery, PiggyBank, DuelArena, ReforgeKeep,
     RunePackages, AncientPackages, PetPackages, FlashSaleEvent, EnablePopupPackage, SevenDaysCampaign,
     DoubleExpPackage, Crafting, CardShop, Vendor, Gallery, Pet, Rune, Achivement, Store, Tower, Arena, Raid,
     DailyChallenge, EventWar, EventLogin, EventShop)

// The features of which the player has been told.
class FeatureUnlockedData : public Object {
    RECORD(FeatureUnlockedData)
    FIELD(std::vector<FeatureName>, featuresUnlocked);

    bool HasUnlocked(FeatureName feature) const { return std::ranges::count(featuresUnlocked, feature) > 0; }
    // Repeating a feature is harmless: Pet, Rune, Pet leaves just Pet and Rune.
    void UnlockFeature(FeatureName feature) {
        if (!HasUnlocked(feature)) featuresUnlocked.push_back(feature);
    }
};

}
