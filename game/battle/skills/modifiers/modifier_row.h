#pragma once
#include "game/app/battle_random.h"
#include "game/battle/skills/modifiers/modifier_table.h"
#include "game/battle/skills/modifiers/stats_adjustment.h"
#include "game/battle/skills/modifiers/timed_modifier.h"
#include "game/battle/templates/template_args.h"
#include "game/config/stat_block.h"

// How the rows of the table of modifiers are made. Only modifier_table.cpp needs it.
namespace battle {

// ---- Whether a modifier that a hit brings takes hold

inline const config::EntityAbilities& StatsOf(const Entity& fighter) {
    return *fighter.GetComponent<CacheTemplateArgsComponent>()->args->abilities;
}

template <class Info>
bool TakesHold(const Info& info, const Entity&) {
    return app::BattleRandom::RandomHit(info.successRate);
}

inline bool TakesHold(const DevourBuff&, const Entity&) { return true; }

inline bool TakesHold(const DefaultKnockdownInfo& info, const Entity& target) {
    return app::BattleRandom::RandomHit(info.successRate) &&
           Rule::CheckKnockdownApplicable(info.level, float(StatsOf(target).KnockdownWeight));
}

inline bool TakesHold(const DefaultKnockBackInfo& info, const Entity& target) {
    return app::BattleRandom::RandomHit(info.successRate) &&
           Rule::CheckKnockbackApplicable(info.knockbackLevel, float(StatsOf(target).KnockbackWeight));
}

// ---- Making a modifier: its constructor takes the record, then as much of the source as it needs

template <class Modifier, class Info>
Ref<TimedModifier> MakeFrom(const Info& info, const ModifierSource& source) {
    const Ref<Entity>& caster = source.caster;
    const Ref<Entity>& target = source.target;
    if constexpr (requires { Modifier(info, caster, target, source.contact); })
        return Make<Modifier>(info, caster, target, source.contact);
    else if constexpr (requires { Modifier(info, caster, target); }) return Make<Modifier>(info, caster, target);
    else if constexpr (requires { Modifier(info, target); }) return Make<Modifier>(info, target);
    else return Make<Modifier>(info);
}

using Learned = ModifierStatsAdjustment;

// A row as the table writes it: Row<BurnModifier>().OnHit().InFrame(). Where the record isn't the modifier's `Info`, it
// is named too.
template <class Modifier, class Info = typename Modifier::Info>
struct Row : ModifierRow {
    static constexpr bool isBuff = std::derived_from<Info, Buff>;

    Row() {
        if constexpr (isBuff) {
            buff = Info::kind;
            nameInTexts = fmt::format("{}.{}Config", dataNamespace, Info::recordName);
            make = []() -> Payload<Buff> { return Info{}; };
            copy = [](const Buff& buff) -> Payload<Buff> { return buff.As<Info>(); };
            read = [](Buff& buff, json::Reader& values) { values.Value(TypeOf<Info>(), &buff.As<Info>()); };
            write = [](const Buff& buff) { return json::From(buff.As<Info>()); };
        }
    }

    // A hit can bring it.
    Row& OnHit(Adjustment chance = nullptr) {
        if constexpr (isBuff) {
            onHit = FindEnum<authored::ModifierType>(ToText(Info::kind), true);
            addToHit = [](DamageInfo& hit, const Buff& authored) -> Buff& { return hit.Add(authored.As<Info>()); };
        }
        chanceOnHit = chance;
        roll = [](DamageInfo& hit) -> Ref<TimedModifier> {
            const Info* info = hit.First<Info>();
            if (!info || !TakesHold(*info, *hit.target)) return {};
            const ProjectileContact contact{hit.collidedProjectilePosition, hit.collidedProjectileVelocity};
            return MakeFrom<Modifier>(*info, {hit.caster, hit.target, contact});
        };
        return *this;
    }

    // A Buff frame can give it.
    Row& InFrame(Adjustment chance = nullptr) {
        chanceInFrame = chance;
        give = [](const Buff& buff, const ModifierSource& source) {
            return MakeFrom<Modifier>(buff.As<Info>(), source);
        };
        return *this;
    }
    Row& InFrame(Draw way) {
        draw = way;
        return InFrame();
    }

    // A Buff frame gives it with a value that the hero has learned, or changed in another way.
    Row& Adjust(float Info::*value, Adjustment learn) {
        adjust = [value, learn](Buff& buff, const Learned& learned) {
            float& authored = buff.As<Info>().*value;
            authored = (learned.*learn)(authored);
        };
        return *this;
    }
    Row& Adjust(void (*change)(Info& info, const Learned& learned)) {
        adjust = [change](Buff& buff, const Learned& learned) { change(buff.As<Info>(), learned); };
        return *this;
    }
};

}
