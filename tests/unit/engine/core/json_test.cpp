/*
 * Checks that described types go to JSON and back, along with the description itself and the
 * ordered dictionary beneath it. The sample types declare members by macro, and Everything gathers
 * one of each kind so that a single text covers reading and writing. Other tests feed in broken or
 * partial texts and compare the exact error, or look at enums, marks and copying by name.
 */
#include "engine/core/json.h"
#include "engine/core/math.h"
#include <gtest/gtest.h>
#include <limits>

using namespace engine;

namespace sample {
ENUM(Rarity, DAMAGED = -1, COMMON, MAGIC, RARE = 5)
}
using sample::Rarity;

namespace {

struct StatName {
    std::string key;
};
using Levels = Dictionary<Rarity, int>;

struct Reward {
    RECORD(Reward)
    FIELD(int, resType) = -1;
    FIELD(float, rate, StatName{"dropRate"}) = 1;
    bool operator==(const Reward&) const = default;
};
class Buff : public Object {
    RECORD(Buff)
    FIELD(std::string, name);
    FIELD(Ref<Buff>, inner);
};
class HealBuff : public Buff {
    RECORD(HealBuff, Buff)
    FIELD(double, amount) = 2.5;
};
class Other : public Object {
    RECORD(Other)
};
// The prefix becomes part of the type hint, so a HealBuff is written as "Data.Buffs.HealBuff".
Registered<Buff, HealBuff> buffs("Data.Buffs");
// Registered, but no Buff: the error cases use it as a hint that names a known class of the wrong
// family.
Registered<Other> other;

class Everything : public Object {
    RECORD(Everything)
    FIELD(bool, flag) = false;
    FIELD(short, small) = 0;
    FIELD(std::uint32_t, unsignedWhole) = 0;
    FIELD(std::int64_t, big) = 0;
    FIELD(float, real) = 0;
    FIELD(double, exact) = 0;
    FIELD(sample::Rarity, Rarity) = sample::Rarity::COMMON;
    FIELD(std::optional<std::string>, title);
    FIELD(std::vector<Reward>, rewards);
    FIELD(OrderedMap<std::vector<int>>, groups);
    FIELD(Levels, levels);
    FIELD(Vector3, place);
    FIELD(Ref<Buff>, buff);
    // Ignored keeps it out of the JSON, so the expected text has no scratch.
    FIELD(int, scratch, Ignored) = 7;
    // Without a setter it is written but not read back; the 1 in the test's text is the count of
    // rewards.
    PROPERTY(int, Sum) { return int(rewards.size()); }
    PROPERTY(int, Half) { return half; }
    // Doubles on purpose, so the test can see that reading goes through the setter: 4 in the text
    // becomes 8.
    void SetHalf(int value) { half = value * 2; }

private:
    FIELD(int, secret) = 3;
    int half = 1;
};

std::string Failure(auto action) {
    // An action that does not throw yields "no error", which then fails the comparison instead of
    // passing unseen.
    try {
        action();
    } catch (const Error& e) {
        return e.Message();
    }
    return "no error";
}

}

TEST(Json, WritesAndReadsEveryKindOfMember) {
    // An enum is written as its number when it is a value ("Rarity":5) but by its name when it is
    // a key ("MAGIC":4).
    auto text =
        R"({"flag":true,"small":-7,"unsignedWhole":4000000000,"big":-9007199254740993,"real":3.4028235e+38,"exact":0.1,"Rarity":5,)"
        R"("title":null,"rewards":[{"resType":3,"rate":0.5}],"groups":{"b":[1,2],"a":[]},"levels":{"MAGIC":4,"DAMAGED":2},"place":{"x":1.0,"y":2.0,"z":-0.5},)"
        R"("buff":{"__type__":"Data.Buffs.HealBuff","__value__":{"name":"\u00e9\ud83d\ude00\n\"","inner":null,"amount":2.5}},"Sum":1,"Half":4,"secret":9})";
    std::string expected = text;
    expected.replace(expected.find("\\n"), 2, "\\u000a");
    auto read = json::To<Ref<Everything>>(text);
    EXPECT_EQ(read->buff->name, "é😀\n\"");
    EXPECT_EQ(read->levels.At(Rarity::MAGIC), 4);
    expected.replace(expected.find("\"Half\":4"), 8, "\"Half\":8");
    EXPECT_EQ(json::From(read), expected);
    // Only the length is compared, which leaves open the digit that the copy writes for Half.
    EXPECT_EQ(json::From(DeepCopy(read)).size(), expected.size());
}

TEST(Json, AbsentMembersKeepTheirDefaultsAndUnknownOnesAreSkipped) {
    Reward reward{9, 9};
    json::Into(
        reward,
        R"( { "unknown" : [ { "a": [1.5e3, null, false] }, "x" ], "__value__": 1, "__type__": "Other", "resType" : 4 } )");
    // rate keeps the 9 the object already held, not the declared default of 1. In a plain record
    // the two type hint names are skipped like other unknown members.
    EXPECT_EQ(reward, (Reward{4, 9}));
    EXPECT_EQ(json::To<std::vector<Ref<Buff>>>("[null, {}]").size(), 2u);
}

TEST(Json, ErrorsNameLineAndMember) {
    struct {
        const char* text;
        const char* error;
    } cases[] = {
        {"{\"rewards\":[{},\n{\"resType\":\"x\"}]}",
         "table, line 2, rewards[1].resType: a text stands where none fits"},
        {"{\"small\":70000}", "table, line 1, small: the number 70000 does not fit"},
        {"{\"small\":1.5}", "table, line 1, small: the number 1.5 does not fit"},
        {"{\"flag\":null}", "table, line 1, flag: null stands where a value is needed"},
        {"{\"rewards\":{}}", "table, line 1, rewards: a record stands where none fits"},
        {"{\"Rarity\":\"EPIC\"}", "table, line 1, Rarity: no such member of Rarity"},
        {"{\"flag\":true,}", "table, line 1: a text is missing"},
        {"{\"flag\":true} x", "table, line 1: the text goes on after its end"},
        {"{\"title\":\"a", "table, line 1, title: a text does not end"},
        {"{\"\\u0066lag\":\"\\u006eo\"}", "table, line 1, flag: a text stands where none fits"},
        {"{\"buff\":{\"__type__\":\"Other\",\"__value__\":{}}}",
         "table, line 1, buff: the type hint \"Other\" names no class that fits"},
        {"{\"buff\":{\"__type__\":\"Data.Buffs.HealBuff, Game\",\"__value__\":{},\"x\":1}}",
         "table, line 1, buff: something follows the value of a type hint"},
        {"", "table, line 1: the text ends too early"},
    };
    for (auto& c : cases) EXPECT_EQ(Failure([&] { json::To<Ref<Everything>>(c.text, "table"); }), c.error) << c.text;
    // Two hundred open brackets must meet the depth limit before the reader notices that the text
    // ends.
    EXPECT_TRUE(
        Failure([] { json::Read(nullptr, nullptr, std::string(200, '[')); }).ends_with("a value lies too deep"));
}

TEST(Json, NumbersKeepTheirBits) {
    // The bits are compared because == would accept 0.0 for -0.0. 5e-324 is the smallest positive
    // double.
    for (double d : {0.1, 1e300, -0.0, 5e-324, 123456789.123456789, 0.1 + 0.2, std::numeric_limits<double>::max(),
                     double(INFINITY)})
        EXPECT_EQ(std::bit_cast<std::uint64_t>(json::To<double>(json::From(d))), std::bit_cast<std::uint64_t>(d)) << d;
    for (float f : {0.1f, 16777216.0f, 1e-45f, std::numeric_limits<float>::max()})
        EXPECT_EQ(json::To<float>(json::From(f)), f);
    EXPECT_EQ(json::From(1.0), "1.0");
}

TEST(Json, BrokenTextIsWrittenAsTheReplacementSign) {
    // A byte that starts no letter gives one sign. The two bytes at the end begin a letter of
    // three, and each of them gives a sign of its own.
    EXPECT_EQ(json::From(std::string("a\xffz\xe4\xb8")), "\"a\\ufffdz\\ufffd\\ufffd\"");
}

TEST(Describe, EnumsByNameDigitsAndCase) {
    // A value without a member is written as its digits.
    EXPECT_EQ(ToText(Rarity::RARE) + ToText(Rarity(77)), "RARE77");
    EXPECT_EQ(ToEnum<Rarity>("-1"), Rarity::DAMAGED);
    EXPECT_EQ(FindEnum<Rarity>("magic", true), Rarity::MAGIC);
    EXPECT_EQ(FindEnum<Rarity>("magic"), std::nullopt);
    EXPECT_EQ(ToEnum("?", Rarity::RARE), Rarity::RARE);
    EXPECT_THROW(ToEnum<Rarity>("?"), Error);
    EXPECT_EQ(EnumMembers<Rarity>().size(), 4u);
}

TEST(Describe, MarksAndCopyingByName) {
    EXPECT_EQ(TypeOf<Reward>()->Find("rate")->Mark<StatName>()->key, "dropRate");
    EXPECT_FALSE(TypeOf<Reward>()->Find("resType")->Mark<StatName>());
    auto heal = Make<HealBuff>();
    auto plain = Make<Buff>();
    plain->name = "x";
    plain->inner = heal;
    // The target comes first. References are shared rather than copied, so heal ends up as its own
    // inner.
    CopyFields(*heal, *plain);
    EXPECT_EQ(heal->name, "x");
    EXPECT_EQ(heal->inner, heal);
    // Cuts the reference to itself, which would otherwise keep the object alive.
    heal->inner = nullptr;
}

TEST(Dictionary, KeepsOrderAndRefillsTheLastFreedPlace) {
    OrderedMap<int> map{{"a", 1}, {"b", 2}, {"c", 3}, {"d", 4}};
    // The reference must survive a hundred insertions: the 9 written through it later shows up in
    // the copy.
    int& d = map["d"];
    map.Remove("a");
    map.Remove("c");
    for (int i = 0; i < 100; ++i) map[std::to_string(i)] = i;
    d = 9;
    auto copy = map;
    std::string order;
    for (auto& [key, value] : copy) {
        if (order.size() < 9) order += key + std::to_string(value);
    }
    // c was freed last, so key 0 takes its place and key 1 takes that of a; later keys go to the
    // end. That gives 1, b, 0, d, 2, each followed by its value.
    EXPECT_EQ(order, "11b200d922");
    EXPECT_EQ(copy.size(), 102u);
}
