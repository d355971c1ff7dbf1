/*
 * Covers the text, date, random and sorting helpers, mostly through tables of input and expected
 * result. The cases sit at the edges: rounding, overflow, malformed patterns and bytes, and
 * letters outside ASCII. Random numbers are judged by seed and by average, and sorting also with a
 * comparer that contradicts itself.
 */
#include "engine/core/date.h"
#include "engine/core/random.h"
#include "engine/core/sort.h"
#include "engine/core/text.h"
#include <gtest/gtest.h>

using namespace engine;

TEST(Text, NumbersShowTheirDigitsOnly) {
    struct {
        double number;
        const char* text;
    } cases[] = {{0.1 + 0.2, "0.3"},           {100 * 0.07, "7"}, {1e21, "1000000000000000000000"},
                 {-0.00001234, "-0.00001234"}, {0, "0"},          {123456.789, "123456.789"}};
    for (auto& c : cases) EXPECT_EQ(ToText(c.number), c.text);
    EXPECT_EQ(ToText(0.1f + 0.2f), "0.3");
    // A float shows seven significant digits, so 16777216 ends in 20.
    EXPECT_EQ(ToText(16777216.0f), "16777220");
}

TEST(Text, Patterns) {
    // Halves round away from zero: 12.5 percent gives 13 and 1.25 gives 1.3. A result that rounds
    // to zero loses its minus sign. Places without an argument and unclosed braces stay in the
    // text as they are.
    struct {
        const char* pattern;
        double number;
        const char* text;
    } cases[] = {{"{0:#,#}", 2500000, "2,500,000"},
                 {"{0:#,#}", 12, "12"},
                 {"{0:00}:{0}", 7, "07:7"},
                 {"+{0:P0}", 0.125, "+13%"},
                 {"{0:f1}K", 1.25, "1.3K"},
                 {"{0:f1}", 2, "2.0"},
                 {"{0:0.##}", 9.999, "10"},
                 {"{0:0.##}", -0.001, "0"},
                 {"{{{0}}}", 1, "{1}"},
                 {"{1}", 1, "{1}"},
                 {"{0", 1, "{0"},
                 {"{x}", 1, "{x}"},
                 {"a } b", 1, "a } b"}};
    for (auto& c : cases) EXPECT_EQ(Format(c.pattern, c.number), c.text) << c.pattern;
    EXPECT_EQ(Format("{1} {0}", "a", true), "True a");
}

TEST(Text, ReadsNumbersStrictly) {
    EXPECT_EQ(FindNumber<int>(" +12 "), 12);
    for (auto* text : {"", "12x", "1.5", "3000000000", "+-1"}) EXPECT_FALSE(FindNumber<int>(text)) << text;
    EXPECT_EQ(ToNumber("1.5", 0.0), 1.5);
    EXPECT_EQ(FindNumber<bool>("True"), true);
    EXPECT_THROW(ToNumber<float>("?"), Error);
    EXPECT_EQ(ToWhole(-2.9), -2);
    // Out of range values stop at the limit of int, and NaN becomes 0.
    EXPECT_EQ(ToWhole(1e300), INT32_MAX);
    EXPECT_EQ(ToWhole(NAN), 0);
    EXPECT_EQ(RoundToEven(2.5), 2);
    EXPECT_EQ(RoundAway(-0.125, 2), -0.13);
}

TEST(Text, LettersOfEveryLanguage) {
    EXPECT_EQ(ToUpper("đường phố, привет"), "ĐƯỜNG PHỐ, ПРИВЕТ");
    // Lengths count UTF-16 units, so the emoji takes two: 4 + 2 = 6. The three units from position
    // 2 end in the middle of it, and that half is dropped.
    EXPECT_EQ(Length("ngọc😀"), 6);
    EXPECT_EQ(Substring("ngọc😀", 2, 3), "ọc");
    EXPECT_EQ(Join(Split(";a;;b", ";"), "|"), "|a||b");
    EXPECT_EQ(Replace("a--b", "--", "-"), "a-b");
    EXPECT_EQ(Trim(" \t\u00a0\u3000\u00a0ngọc đỏ\u200b\n"), "ngọc đỏ");
    EXPECT_EQ(Trim("\u00a0\u00a0\u3164\uffa0"), "");
    // In turn: a letter cut short, two written longer than needed, half of a surrogate pair, and a
    // value above U+10FFFF. Nothing but replacement signs may come out.
    for (auto* broken : {"\xc3", "\xc0\xaf", "\xe0\x80\xaf", "\xed\xa0\x80", "\xf4\x90\x80\x80"})
        EXPECT_EQ(Replace(FromLetters(ToLetters(broken)), "\ufffd", ""), "") << "no letter is written so";
}

TEST(Date, ReadsAndWritesOneSetOfForms) {
    // With the year last, the day stands before the month.
    for (auto* text : {"2020-02-05", "2020/2/5", "5/2/2020", "05/02/2020 00:00", "2020-02-05T00:00:00Z"})
        EXPECT_EQ(Date::Parse(text), Date(2020, 2, 5)) << text;
    for (auto* text : {"", "30/2/2020", "5/2", "5-2-2020", "2020-02-05 24:00", "2020-02-05x", "2020-02/05"})
        EXPECT_FALSE(Date::Find(text)) << text;
    Date date(2019, 12, 31, 15, 4, 9);
    EXPECT_EQ(date.Text("dddd d MMM yyyy, hh:mm:ss tt"), "Tuesday 31 Dec 2019, 03:04:09 PM");
    EXPECT_EQ(date.AddSeconds(TimeSpan::Seconds(86400).TotalSeconds()).Text("dd/MM/yyyy"), "01/01/2020");
    // Seconds count from the start of 1970 in UTC.
    EXPECT_EQ(Date::FromSeconds(1577804649), date);
    EXPECT_EQ(date.ToSeconds(), 1577804649);
    EXPECT_EQ(FindDayOfWeek("Tuesday"), date.DayOfWeek());
}

TEST(Random, SeedsAreReproducibleAndUnrelated) {
    Random a(7), b(7);
    EXPECT_EQ(a.Range(0, 1000000), b.Range(0, 1000000));
    EXPECT_EQ(a.Range(5, 5), 5);
    double sum = 0, products = 0, last = 0;
    for (int seed = 0; seed < 20000; ++seed) {
        double v = Random(seed).Value() - 0.5;
        // Neighbouring seeds must not give related first values: both the mean and the mean
        // product of neighbours should be near 0. The limits lie about five standard deviations
        // out.
        sum += v;
        products += v * last;
        last = v;
    }
    EXPECT_NEAR(sum / 20000, 0, 0.01);
    EXPECT_NEAR(products / 20000, 0, 0.003);
    for (int i = 0; i < 1000; ++i) {
        // The width of this range does not fit into an int, and the upper end stays excluded.
        int n = a.Range(INT32_MIN, INT32_MAX);
        EXPECT_LT(n, INT32_MAX);
        EXPECT_LE(a.InsideUnitCircle().Length(), 1);
        EXPECT_NEAR(a.OnUnitSphere().Length(), 1, 1e-5);
    }
}

TEST(Sort, StaysStableAndWholeWhateverTheComparerSays) {
    std::vector<std::pair<int, int>> list;
    Random random(1);
    for (int i = 0; i < 100; ++i) list.push_back({random.Range(0, 5), i});
    Sort(list, [](auto& a, auto& b) { return a.first < b.first; });
    // The second number is the original place, so the pairs are in full order only if equal first
    // numbers kept theirs.
    EXPECT_TRUE(std::is_sorted(list.begin(), list.end()));
    // std::sort has undefined behaviour with such a comparer. Here the order may be anything, but
    // all 100 entries must still be there once.
    Sort(list, [&](auto&, auto&) { return random.Hit(0.5f); });
    std::sort(list.begin(), list.end());
    EXPECT_EQ(std::unique(list.begin(), list.end()) - list.begin(), 100);
}
