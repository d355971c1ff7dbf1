#pragma once
#include "engine/core/describe.h"

namespace battle {

// The places of the effect path table. Some readers compute an index, so the order never changes.
ENUM(EffectPathIndex, BeingHitPath, GateIdle, GateDie, KnockbackModifierLoop, KnockdownModifierBegin, StunLoop,
     ShackleLoop, ImmuneLoop, MovementSpeedUpLoop, MovementSpeedDownLoop, DropItemDamaged, DropItemCommon,
     DropItemMagic, DropItemRare, DropItemLegendary, AttackUpLoop, AttackDownLoop, DefUpLoop, DefDownLoop, BurnLoop,
     HpLoop, CooldownSkillEnd, BeHitImmune, Cursed, Freeze, Resurrection, SoulDrop, SoulHit, InvestSkill, DamageBlock,
     MimicAppearanceNotification, BeingHitMonsterPath, ButtonAdventure, NodeHighest, GateIdling, GateOpen, GateClose,
     SkillRuneLevelUp, PassiveSkillLevelUp, EquipmentUpgradeFx, Spark, LevelUpInDungeon, MemoryShardAppear,
     MemoryShardPiece, MemoryShardHit, MemoryShardHitLoop, MemoryShardAnchor, MemoryShardDisappear, MemoryShardBg,
     MemoryShardFlashFx, HpDropAttackUp, BlastWave, Dodge, Block, CombineRune, DisassembleRune, HpPerKill, HpPerHit,
     LifeSteal, HpPerSecond, DifficultyInsaneNodeFx, CHALLENGE_MAP_BLOODY_TOWER, BloodyTowerCurrentFloor,
     ButtonChallenge, ButtonFirstTopUp, ButtonHotDeal, GateCollider, Char_1_SpawnFx, Char_2_SpawnFx, Char_3_SpawnFx,
     Char_4_SpawnFx, Char_5_SpawnFx, BtnX2RewardInDungeon, BtnBonusItemInDungeon, BtnX2DailyReward, ColdBurn,
     PlayerCorpseTomb, PlayerCorpseTombCurse, PrayModifier, DailyLoginFlash, DailyLoginFlashWeekend, TrainMastery,
     ButtonAuto, Shock, ArenaWinStarLightUpFx, ArenaWinStarAppearFx, ArenaWinRankupFx, ArenaLoseRankdownFx,
     ArenaLoseStarDisaapearFx, ArenaWinBgFx, ArenaLoseBgFx, LoadingFx, HolyStartup, HolyActive, HolyRecovery,
     SelectArenaRuneFx, WarcryStartup, WarcryActive, WarcryRecovery, BlessStartup, BlessActive, BlessRecovery,
     WildHowlStartup, WildHowlActive, WildHowlRecovery, BleedStartup, BleedActive, BleedRecovery, PetUpgradeFx,
     AnniversaryLoginFx, ButtonAnniversary, CcImmune, EventItemCard, XmasLoginFx, XmasOnlineFx, XmasWarFx,
     InnateFighterFx, WeaknessFx, MagicArtFx, SkillDamageUp, SkillDamageDown, RageFx, MagicBarrierFx,
     MagicDamageBlockUp, MagicDamageBlockDown, HardMuscleFx, ReflectAttackFx, EnduranceFx, LastHopeFx, NaturalHealingFx,
     AllInUpFx, AllInDownFx, BestFriendFx, BloodBondLinkFx, SoulPiggyBgFx, SoulPiggyTopFx, CrystalPiggyBgFx,
     CrystalPiggyTopFx, BloodBondCoreFx, DodgeShadowFx, InstantDeathFx, SilentFx, Tutorial0Navigator, VideoTicket,
     KillIndicator, Poison, CcImmuneStartup, DamageReductionUp, DamageReductionDown)

// Where on a character an effect is anchored.
ENUM(StatusEffectLayer, Ground = 0, Body, Head, Joints)

}
