#pragma once

// What a plain player makes of his spoils, between two runs.
namespace soak {

void Grow(bool isStuck = false);  // all of it, and his skill points

void OpenStarChests();  // all his runes come from them
void WearTheBest();
void SellSpareGear();
void SocketRunes();      // the rarest first, in what he wears
void TrainMasteries();   // as far as runes and soul go
void EnhanceWornGear();  // the cheapest step first, as long as his soul lasts
void VisitVendor();      // with what is left: runes, and gear of a better make than he wears

// Only who is stuck thinks of these.
void ClaimAchievements();
void CallCompanions();  // his best pet, and ancients into empty places
void AwakenWeapon();    // with what he would sell
void BuySkillPoints();  // with the crystals that he has saved for better gear

}
