/*
 * Serves one tree of JSON values from the database. Read, Set and Remove cut the path into keys,
 * look up the place that fits them, test the caller's right and let the place's kind pick the
 * method that does the work. Seed and ImportGiftCodes write without that lookup. Claims and gift
 * codes also keep their request's id, so that the same request sent again returns quietly before
 * the tests that would now refuse it. No method here opens a transaction: rows written before a
 * later throw stay unless the caller rolls them back.
 */
#include "service/tree.h"
#include "service/json.h"
#include "service/query.h"
#include <algorithm>
#include <set>

namespace service {

using boost::json::object;
using boost::json::value;
using Keys = Tree::Keys;

namespace {

constexpr std::size_t longestPath = 1000;
constexpr std::size_t longestClaimId = 64;
constexpr std::size_t longestGiftUser = 200;
constexpr std::size_t mostHero = 384 << 10;  // a full bag of the best gear makes 210 KB
// Redeem adds this to a code's expiry. With an expiry of 1000 the code still works at second 87400
// and is refused from 87401 on.
constexpr std::int64_t daySeconds = 24 * 3600;
constexpr int mostGiftsOfDevice = 8;  // of one code: four heroes each for two who share it

// The callers who may do something at a place. Most are those whom the path's last key names; GiftUser is named by the
// key after the tree's.
enum class Right { Nobody, All, Hero, Account, Device, GiftUser };

// Picks the branch in Read and in Set. A kind that one of them doesn't name is handled there as a
// plain stored value. KillCount and the gift code kinds have no writer in the table, so they never
// get to the default of Set.
enum class Kind {
    Value,
    ArenaSnapshot,
    RaidSnapshot,
    Claim,
    ClaimList,
    KillCount,
    GiftCodeUsage,
    GiftCodeUser,
    GiftCodeGroup
};

// The defaults make an entry that names just a pattern and a reader read-only for callers: Demand
// refuses Nobody, and values then come in through Seed or ImportGiftCodes.
struct Place {
    // Set also hands this text to Count, which writes it into the shares table and counts by it. A
    // pattern worded differently would start its count anew, while the rows already there keep the
    // old text.
    std::string_view pattern;  // "*" stands for any key
    Right read;
    Right write = Right::Nobody;
    Right remove = Right::Nobody;
    Kind kind = Kind::Value;
    // In bytes of the text as it was sent. The default of 4096 is also what IsNewSave measures by:
    // a place counts as large when it allows more than this.
    std::size_t mostBytes = 4 << 10;
    int mostOfDevice = 10'000;  // that the same one may bring
};

constexpr Place places[] = {
    {"usersData/*", Right::Account, Right::Account, Right::Account, Kind::Value, mostBody, 20},
    {"arena/usersData/mainCharactersData/*", Right::All, Right::Hero, Right::Nobody, Kind::ArenaSnapshot, mostHero,
     100},
    {"raid/usersData/mainCharactersData/*", Right::All, Right::Hero, Right::Nobody, Kind::RaidSnapshot, mostHero, 100},
    {"arena/config/bots/mainCharactersData/*", Right::All},
    {"raid/config/bots/mainCharactersData/*", Right::All},
    {"arena/seasonal/seasons/*/usersWhoClaimRewardStatus/*", Right::Hero, Right::Hero, Right::Nobody, Kind::Claim},
    {"raid/seasons/*/*/usersWhoClaimRewardStatus/*", Right::Hero, Right::Hero, Right::Nobody, Kind::Claim},
    {"raid/seasons/*/*/usersClaimGlobalRewardStatus/*", Right::Hero, Right::Hero, Right::Nobody, Kind::ClaimList},
    {"raid/seasons/*/*/globalProgress/bk", Right::All, Right::Nobody, Right::Nobody, Kind::KillCount},
    {"giftCodeConfig/*", Right::All},
    {"giftCodeUsage/*", Right::All, Right::Nobody, Right::Nobody, Kind::GiftCodeUsage},
    {"giftCodeUsage/*/*", Right::All, Right::Nobody, Right::Nobody, Kind::GiftCodeUsage},
    {"giftCodeUser/*/*", Right::GiftUser, Right::Nobody, Right::Nobody, Kind::GiftCodeUser},
    {"giftCodeUserGroup/*/*", Right::GiftUser, Right::Nobody, Right::Nobody, Kind::GiftCodeGroup},
    {"config/*/meta", Right::All},
    {"config/*/data", Right::All},
    {"reportCrash/*", Right::Nobody, Right::Device, Right::Nobody, Kind::Value, 64 << 10},
};

// The keys are views into the given text, which must outlive them. Slashes in front are dropped
// before the length is measured; other surplus slashes leave empty keys for IsKey to judge.
Keys KeysOf(std::string_view path) {
    while (path.starts_with('/')) path.remove_prefix(1);
    Keys keys = Split(path, '/');
    if (path.size() > longestPath || !std::ranges::all_of(keys, IsKey)) throw badRequest;
    return keys;
}

// Joins keys into the one spelling under which the tables know a path, so "/config/a/meta" and
// "config/a/meta" reach the same row.
std::string PathOf(const Keys& keys) {
    std::string path;
    for (std::string_view key : keys) path.append(path.empty() ? "" : "/").append(key);
    return path;
}

const Place& PlaceOf(const Keys& keys) {
    auto fits = [](std::string_view wanted, std::string_view key) { return wanted == "*" || wanted == key; };
    for (const Place& place : places) {
        if (std::ranges::equal(Split(place.pattern, '/'), keys, fits)) return place;
    }
    throw noRight;
}

// "name_device" uses a gift code for all heroes of that name.
std::string HeroesOfGiftUser(std::string_view user) {
    // The last underscore divides, so the name may contain some itself: "An_na_D7" gives
    // "D7_An_na_", the beginning that the ids of such heroes share. Without an underscore the
    // result is empty.
    const std::size_t middle = user.rfind('_');
    if (middle == user.npos) return {};
    return std::string(user.substr(middle + 1)) + '_' + std::string(user.substr(0, middle)) + '_';
}

// A caller who came later with heroes of that device uses up no codes of those who were here first: he is written down
// with his own device, and has each code once on all that share an account.
struct Redeemer {
    // What Redeem writes into gift_uses. For the user "Anna_D7" it stays "Anna_D7" if the caller's
    // friends were first with heroes of D7; else a caller on device D9 gets "Anna_D7/D9". No user
    // from a path can look like that, as keys are split at slashes.
    std::string name;
    Texts names;  // all that he may have been written down by

    // The plain name joins the set only for those who were first. Others are matched just by the
    // forms with a device, so a use by the first ones doesn't block them.
    Redeemer(const Caller& caller, std::string_view user) : name(user) {
        const Texts friends = caller.keepers->FriendsOf(caller.device);
        for (const std::string& device : friends) names.insert(name + '/' + device);
        if (caller.keepers->IsFirstFrom(std::string(DeviceOf(HeroesOfGiftUser(user))), friends)) names.insert(name);
        else name += '/' + caller.device;
    }
    bool IsAmong(const Texts& users) const {
        return std::ranges::any_of(users, [&](const std::string& user) { return names.contains(user); });
    }
};

// Throws noRight unless the caller has the right. The keys must not be empty, and GiftUser needs
// at least two, because it reads keys[1] where the others read the last key.
void Demand(Right right, const Caller& caller, const Keys& keys) {
    bool isAllowed = false;
    switch (right) {
        case Right::Nobody: break;
        case Right::All: isAllowed = true; break;
        case Right::Hero: isAllowed = IsHeroId(keys.back()) && caller.PlaysHero(keys.back()); break;
        // A caller without an account is refused before the comparison, so an empty account can't
        // match an empty key.
        case Right::Account: isAllowed = !caller.account.empty() && keys.back() == caller.account; break;
        case Right::Device: isAllowed = keys.back() == caller.device; break;
        case Right::GiftUser:
            isAllowed = keys[1].size() <= longestGiftUser && caller.PlaysHero(HeroesOfGiftUser(keys[1]));
            break;
    }
    if (!isAllowed) throw noRight;
}

// Written in one way only, or a place would have several paths.
int Whole(std::string_view key, int least, int most = INT32_MAX) {
    // Both bounds are included. "07" is refused even if it parses, because 7 is written back as
    // "7". The default upper bound keeps the cast to int from overflowing.
    std::optional<std::int64_t> number = WholeNumber(key);
    if (!number || *number < least || *number > most || std::to_string(*number) != key) throw badRequest;
    return int(*number);
}

// Of a hero's copy only what the games of other players read, and the times played. Games of former versions sent
// nearly everything that the hero has and does.
std::string WhatOthersMeet(std::string_view copy, const std::string& above = {}) {
    using Paths = std::set<std::string, std::less<>>;
    // These members are opened and filtered by the same two lists, with their name put in front.
    // To let a nested member through, its parent must stand here and its full path in the list
    // below.
    static const Paths partly{"duelArenaData", "inventoryData"};
    static const Paths whole{"CountryInfo",
                             "_characterEquippedEquipmentData",
                             "characterSkillData",
                             "compressedData",
                             "deviceId",
                             "displayName",
                             "duelArenaData/playTimeOfCurrentSeason",
                             "exp",
                             "firebaseUID",
                             "groupId",
                             "id",
                             "inventoryData/equipmentCollectDatas",
                             "inventoryData/petCollectDatas",
                             "isUseNewExpFormula",
                             "level",
                             "masteryData",
                             "petEquippedData",
                             "power",
                             "pvePresetData",
                             "pvpPresetData",
                             "skillPointPurchased",
                             "subId",
                             "timeCreateCharacter",
                             "totalTimePlayed2",
                             "ts"};
    // For example {"level":7,"gold":5,"duelArenaData":{"playTimeOfCurrentSeason":3,"x":1}} becomes
    // {"level":7,"duelArenaData":{"playTimeOfCurrentSeason":3}}: level is copied, gold skipped,
    // and duelArenaData goes through a second call in which x drops out.
    std::string met;
    bool isObject = false;
    ReadMembers(copy, [&](std::string_view name, std::string_view value) {
        isObject = true;
        const std::string path = above + std::string(name);
        const bool isWhole = whole.contains(path);
        if (!isWhole && !partly.contains(path)) return;
        // The name can be written back without escaping, since it has just matched a listed one
        // and those contain nothing to escape.
        met.append(met.empty() ? "\"" : ",\"").append(name).append("\":");
        met.append(isWhole ? std::string(value) : WhatOthersMeet(value, path + '/'));
    });
    // Text without members goes back as it came, which lets the "null" of a missing copy through.
    // An object of which nothing is listed becomes {}.
    return isObject ? '{' + met + '}' : std::string(copy);
}

// Reads a list written as one JSON string: "3, 1,3" with its quotes gives {1, 3}. Pieces that are
// no whole numbers are left out, so the "null" of a missing value gives an empty set.
std::set<std::int64_t> IdsIn(std::string_view json) {
    std::set<std::int64_t> ids;
    std::string digits;
    for (char c : json) {
        if (c != ' ' && c != '"') digits += c;
    }
    for (std::string_view piece : Split(digits, ',')) {
        if (std::optional<std::int64_t> id = WholeNumber(piece)) ids.insert(*id);
    }
    return ids;
}

}

// A missing row reads as "null". Store never leaves an empty value behind, so comparing with
// "null" is how the other methods ask whether something is there.
std::string Tree::Stored(std::string_view path) {
    return database.Text("SELECT json FROM tree WHERE path = ?", path).value_or("null");
}

std::string Tree::Plain(std::string_view path) { return PathOf(KeysOf(path)); }

// Needs neither a caller nor the database, so the limit can be asked for before the value is
// there. A path that is refused gets the default limit here instead of an exception.
std::size_t Tree::MostBytes(std::string_view path) {
    try {
        return PlaceOf(KeysOf(path)).mostBytes;
    } catch (const Denied&) {  // as it will be told once the rest has come
        return Place().mostBytes;
    }
}

bool Tree::IsNewSave(std::string_view path) {
    // The order matters: a refused path gets just the default size from MostBytes, so the
    // comparison fails and the second KeysOf, which would throw, isn't reached.
    return MostBytes(path) > Place().mostBytes &&
           database.Number("SELECT count(*) FROM tree WHERE path = ?", PathOf(KeysOf(path))) == 0;
}

// Writing an empty value is the same as deleting, which also gives back the place's share in
// Count. The path must already be in the form that PathOf makes, as it is used as the key
// unchanged.
void Tree::Store(std::string_view path, std::string_view json) {
    if (IsEmpty(json)) return Delete(path);
    database.Do("UPDATE tree SET json = '' WHERE path = ?", path);  // or it would need room for both at once
    database.Do("INSERT INTO tree (path, json) VALUES (?, ?) ON CONFLICT (path) DO UPDATE SET json = excluded.json",
                path, json);
}

void Tree::Delete(std::string_view path) {
    database.Do("DELETE FROM tree WHERE path = ?", path);
    // Drops the shares of all devices in this path, so a removed value no longer counts against
    // those who brought it. The id in claims stays.
    database.Do("DELETE FROM shares WHERE path = ?", path);
}

// What one device has brought, of each kind.
void Tree::Count(const Caller& caller, std::string_view path, std::string_view place, int most) {
    // Nothing is inserted if this device has brought this path before, so writing over one's own
    // value is never refused for the number.
    if (!database.Do("INSERT OR IGNORE INTO shares (path, device, place) VALUES (?, ?, ?)", path, caller.device, place))
        return;
    const std::int64_t count =
        database.Number("SELECT count(*) FROM shares WHERE device = ? AND place = ?", caller.device, place);
    // The new row is already in the count: with a limit of 20 the 20th path passes and the 21st
    // throws.
    if (count > most) throw Denied{413, 1, "TooMany"};
}

// The right is tested before anything is looked up, so a refused caller doesn't learn whether a
// value exists. Kinds that have no stored value are computed here.
std::string Tree::Read(const Caller& caller, std::string_view path, std::int64_t now) {
    Keys keys = KeysOf(path);
    const Place& place = PlaceOf(keys);
    Demand(place.read, caller, keys);
    switch (place.kind) {
        case Kind::GiftCodeUsage: return GiftCodeUsage(caller, keys);
        case Kind::GiftCodeUser: return HasUsedGiftCode(caller, keys[1], keys[2]) ? "true" : "null";
        // The lower bound of 0 keeps out -1, which gift_uses holds for codes without a group.
        case Kind::GiftCodeGroup: return HasUsedGiftCodeGroup(caller, keys[1], Whole(keys[2], 0)) ? "true" : "null";
        case Kind::KillCount: {
            // The function countKills must have been set before this place is read, as calling an
            // empty std::function throws. No kills read as "null", like a value that isn't there.
            std::int64_t kills = countKills(Whole(keys[2], 1), Whole(keys[3], 1, 4), now);
            return kills ? std::to_string(kills) : "null";
        }
        case Kind::ArenaSnapshot:
        // Filtered on reading, so copies that were stored with more in them are cut down too. The
        // hero's own player gets the same short form.
        case Kind::RaidSnapshot: return WhatOthersMeet(Stored(PathOf(keys)));
        default: return Stored(PathOf(keys));
    }
}

void Tree::Set(const Caller& caller, std::string_view path, std::string_view json, std::string_view claimId,
               std::int64_t now) {
    // Right, size and number are tested in this order before the kind's own rules. Count comes
    // last because it writes a row. The time is in milliseconds, as Redeem divides it by 1000.
    Keys keys = KeysOf(path);
    const Place& place = PlaceOf(keys);
    Demand(place.write, caller, keys);
    if (json.size() > place.mostBytes) throw Denied{413, 1, "TooLarge"};
    Count(caller, PathOf(keys), place.pattern, place.mostOfDevice);
    switch (place.kind) {
        case Kind::ArenaSnapshot: return KeepSnapshot(Heroes::Realm::Arena, caller, keys, json, now);
        case Kind::RaidSnapshot: return KeepSnapshot(Heroes::Realm::Raid, caller, keys, json, now);
        case Kind::Claim: return Claim(keys, json, claimId, now);
        case Kind::ClaimList: return ClaimMore(keys, json, claimId, now);
        default: Store(PathOf(keys), json);
    }
}

void Tree::Remove(const Caller& caller, std::string_view path) {
    Keys keys = KeysOf(path);
    Demand(PlaceOf(keys).remove, caller, keys);
    Delete(PathOf(keys));
}

void Tree::KeepSnapshot(Heroes::Realm realm, const Caller& caller, const Keys& keys, std::string_view json,
                        std::int64_t now) {
    // Store would turn an empty value into a deletion, which these places grant to nobody.
    if (IsEmpty(json)) throw badRequest;
    const object hero = MembersOf(json, {"CountryInfo", "CountryCode", "groupId", "level", "power", "ts", ".sv"});
    std::string text(json);
    const value* time = hero.if_contains("ts");
    // A "ts" that is an object with a ".sv" member asks for the service's time. At 5000,
    // {"ts":{".sv":"x"},"level":7} is stored as {"ts":5000,"level":7}; what ".sv" holds isn't
    // looked at.
    bool isPlaceholder = time && time->is_object() && time->get_object().contains(".sv");
    if (isPlaceholder) {
        std::string_view place;
        ReadMembers(json, [&](std::string_view name, std::string_view written) {
            if (name == "ts") place = written;
        });
        if (place.empty()) throw badRequest;  // its name is written with escapes
        // The view found points into json, and text is still an exact copy of it, so the offset
        // fits both. The rest of the text stays as it was sent.
        text.replace(std::size_t(place.data() - json.data()), place.size(), std::to_string(now));
    }
    Store(PathOf(keys), text);
    caller.keepers->Note(caller, std::string(keys.back()));
    heroes.Keep(realm, std::string(keys.back()), hero);
}

// Of a past season that the hero has joined, once.
void Tree::Claim(const Keys& keys, std::string_view json, std::string_view claimId, std::int64_t now) {
    std::string path = PathOf(keys);
    // Must come before the other tests: a claim that went through has stored "true", and its
    // repetition would fail for that.
    if (IsRepeat(path, claimId)) return;
    bool isArena = keys[0] == "arena";
    // The season is the fourth key in "arena/seasonal/seasons/5/..." but the third in
    // "raid/seasons/5/2/...", where the difficulty follows.
    int season = Whole(keys[isArena ? 3 : 2], 1);
    // Called for its check alone: a difficulty outside 1 to 4 throws. The raiders table knows no
    // difficulty, so having joined a season counts for each of the four.
    if (!isArena) Whole(keys[3], 1, 4);
    std::string_view hero = keys.back();
    std::int64_t joined =
        isArena ? database.Number("SELECT count(*) FROM duellists WHERE season = ? AND hero = ?", season, hero)
                : database.Number("SELECT count(*) FROM raiders WHERE season = ? AND hero = ?", season, hero);
    bool isPast = season < seasons.Current(now) && !seasons.IsUnderTransition(now);
    // The text must be exactly "true". During a transition between seasons nothing can be claimed,
    // not even for seasons long past.
    if (json != "true" || !joined || !isPast || Stored(path) != "null") throw noRight;
    // Before Store, because it throws when the id is too long.
    KeepClaim(path, claimId);
    Store(path, json);
}

// The ids of a season's milestones, to which each claim adds one.
void Tree::ClaimMore(const Keys& keys, std::string_view json, std::string_view claimId, std::int64_t now) {
    std::string path = PathOf(keys);
    if (IsRepeat(path, claimId)) return;
    // Unlike in Claim, the current season is allowed, and it is the highest one.
    Whole(keys[2], 1, seasons.Current(now));
    Whole(keys[3], 1, 4);
    std::set<std::int64_t> before = IdsIn(Stored(path));
    std::set<std::int64_t> after = IdsIn(json);
    // The new list must keep the old ids and have more of them: after {1, 2}, {1, 2, 5} passes,
    // but {1, 5, 6} fails because 2 is gone. Being sets, both are sorted, as ranges::includes
    // requires, and an id written twice doesn't count as a new one.
    if (after.size() <= before.size() || !std::ranges::includes(after, before)) throw noRight;
    KeepClaim(path, claimId);
    Store(path, json);
}

// Just the latest id of a path is kept, so a request is known again only until another one has
// succeeded there. Requests without an id are never taken for repeats.
bool Tree::IsRepeat(std::string_view path, std::string_view claimId) {
    return !claimId.empty() && database.Text("SELECT id FROM claims WHERE path = ?", path) == claimId;
}

void Tree::KeepClaim(std::string_view path, std::string_view claimId) {
    if (claimId.size() > longestClaimId) throw badRequest;
    database.Do("INSERT OR REPLACE INTO claims (path, id) VALUES (?, ?)", path, claimId);
}

// Counted from the rows each time; there is no separate counter that could disagree with them.
std::int64_t Tree::GiftCodeUses(std::string_view code) {
    return database.Number("SELECT count(*) FROM gift_uses WHERE code = ?", code);
}

bool Tree::HasUsedGiftCode(const Caller& caller, std::string_view user, std::string_view code) {
    // '0' is the character right after '/', so the range from "Anna_D7" to "Anna_D70" holds the
    // plain name and all of the form "Anna_D7/...". The few others that fall between are sorted
    // out by IsAmong, which compares whole names.
    return Redeemer(caller, user)
        .IsAmong(database.AllTexts("SELECT user FROM gift_uses WHERE code = ?1 AND user BETWEEN ?2 AND ?2 || '0'", code,
                                   user));
}

// Finds uses of any code of the group. The group must not be negative, since -1 would join all
// codes that have none.
bool Tree::HasUsedGiftCodeGroup(const Caller& caller, std::string_view user, std::int64_t group) {
    return Redeemer(caller, user)
        .IsAmong(database.AllTexts("SELECT user FROM gift_uses WHERE code_group = ?1 AND user BETWEEN ?2 AND ?2 || '0'",
                                   group, user));
}

// Everybody sees how often a code was used, but only himself among the users.
std::string Tree::GiftCodeUsage(const Caller& caller, const Keys& keys) {
    std::string_view code = keys[1];
    if (Stored("giftCodeConfig/" + std::string(code)) == "null") return "null";
    if (keys.size() == 3 && keys[2] == "count") return std::to_string(GiftCodeUses(code));
    if (keys.size() == 3) {
        // Demand expects the user as the second key, but in "giftCodeUsage/code/user" he is the
        // third, so the code is left out.
        Demand(Right::GiftUser, caller, {keys[0], keys[2]});
        return HasUsedGiftCode(caller, keys[2], code) ? "true" : "null";
    }
    // Gives for example {"count":3,"Anna_D7":true}: the count covers everybody, while names appear
    // only for heroes of a device that the caller owns and was first from.
    object usage{{"count", GiftCodeUses(code)}};
    const Texts friends = caller.keepers->FriendsOf(caller.device);
    for (Rows rows = database.Ask("SELECT user FROM gift_uses WHERE code = ?", code); rows.Next();) {
        const std::string origin(DeviceOf(HeroesOfGiftUser(rows.Text(0))));
        if (caller.Owns(origin) && caller.keepers->IsFirstFrom(origin, friends)) usage[rows.Text(0)] = true;
    }
    return boost::json::serialize(usage);
}

void Tree::Redeem(const Caller& caller, const object& entries, std::string_view claimId, std::int64_t now) {
    std::string code, user;
    // Finds out who uses which code from the "giftCodeUser/user/code" entry. Other paths are
    // passed over here, but the comparison of given with wanted below refuses any that don't
    // belong, a second user or code among them.
    for (const auto& [path, entry] : entries) {
        Keys keys = KeysOf(path);
        if (keys.size() != 3 || keys[0] != "giftCodeUser") continue;
        user = keys[1];
        code = keys[2];
    }
    if (code.empty()) throw noRight;
    Demand(Right::GiftUser, caller, {"giftCodeUser", user});
    const std::string redeemer = Redeemer(caller, user).name;
    // Names this use in claims and shares and is no place in the tree. For one who came later it
    // has a key more, as in "giftCodeUser/Anna_D7/D9/CODE", which keeps his request ids apart from
    // those of the first ones.
    const std::string use = "giftCodeUser/" + redeemer + "/" + code;
    // Before the tests below, since a use that succeeded would now be refused as used.
    if (IsRepeat(use, claimId)) return;
    value parsed = Parsed(Stored("giftCodeConfig/" + code));
    if (!parsed.is_object()) throw noRight;
    const object& config = parsed.get_object();
    std::int64_t group = config.contains("group") ? NumberIn(config, "group") : -1;

    // The request must change exactly these places, no fewer and no more. Just the paths are
    // compared; the values sent with them are not used, as reading works them out from gift_uses.
    std::set<std::string> wanted = {"giftCodeUsage/" + code + "/count", "giftCodeUsage/" + code + "/" + user,
                                    "giftCodeUser/" + user + "/" + code};
    if (group >= 0) wanted.insert("giftCodeUserGroup/" + user + "/" + std::to_string(group));
    std::set<std::string> given;
    for (const auto& [path, entry] : entries) given.insert(PathOf(KeysOf(path)));

    // The game's clock is local, so the last day may last longer here.
    bool isExpired = NumberIn(config, "expireTimeInSeconds") + daySeconds < now / 1000;
    // With a usageCount of 100 and 99 rows the next use passes, and the one after it is refused.
    bool isDepleted = GiftCodeUses(code) >= NumberIn(config, "usageCount");
    // One use blocks the other codes of the same group for this user, too.
    bool isUsed = HasUsedGiftCode(caller, user, code) || (group >= 0 && HasUsedGiftCodeGroup(caller, user, group));
    if (given != wanted || isExpired || isDepleted || isUsed) throw noRight;
    // Counted for each code by itself, not for the whole pattern: the ninth use of one code from
    // the same device is refused.
    Count(caller, use, "giftCodeUser/*/" + code, mostGiftsOfDevice);
    // This row alone makes the code used: the counts and the tests of users read it, and nothing
    // is written to the tree.
    database.Do("INSERT INTO gift_uses (code, user, code_group) VALUES (?, ?, ?)", code, redeemer, group);
    KeepClaim(use, claimId);
}

// Asks for no right, size or number, and the path needn't fit a listed place. It must still pass
// KeysOf, and an empty value deletes.
void Tree::Seed(std::string_view path, std::string_view json) { Store(PathOf(KeysOf(path)), json); }

int Tree::ImportGiftCodes(const object& feed) {
    int added = 0;
    for (const auto& [code, config] : feed) {
        std::string path = PathOf(KeysOf("giftCodeConfig/" + std::string(code)));
        // Codes that would spread over several keys are passed over, and so are those already
        // there: a feed adds codes but never changes a stored one.
        if (PathOf(KeysOf(code)).find('/') != std::string::npos || Stored(path) != "null") continue;
        Store(path, boost::json::serialize(config));
        ++added;
    }
    return added;
}

}
