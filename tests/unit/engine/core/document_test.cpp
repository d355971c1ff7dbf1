/*
 * Checks the loosely typed JSON tree: reading through missing parts, changing it in a chain and
 * turning it into a typed row. The index operator answers a missing member with an empty value,
 * while At throws.
 */
#include "engine/core/document.h"
#include <gtest/gtest.h>

using namespace engine;

namespace {
struct Row {
    RECORD(Row)
    FIELD(std::string, name);
    FIELD(int, price) = 5;
    FIELD(double, rate) = 0;
};
}

TEST(Document, MissingValuesReadAsEmpty) {
    auto d = Document::Parse(R"({"Hero":{"level":7,"rate":2.5,"tags":["a",1.0,null]},"id":9007199254740993})");
    EXPECT_EQ(d["Hero"]["level"].Whole(), 7);
    EXPECT_EQ(d["Hero"]["tags"][1].Text(), "1");
    EXPECT_EQ(d["hero"]["level"].Whole(3), 3);
    EXPECT_EQ(d.FindIgnoringCase("hero")["rate"].Whole(), 2);
    EXPECT_EQ(d["nothing"][4]["x"].Text(), "");
    // The number is 2^53 + 1, which a double cannot hold, so whole numbers must not pass through
    // one.
    EXPECT_EQ(d[1].Long(), 9007199254740993);
    EXPECT_THROW(d.At("nothing"), Error);
    EXPECT_THROW(d["Hero"]["tags"].At(3), Error);
}

TEST(Document, ChangesKeepOrderAndGoBackToText) {
    auto d = Document::Parse(R"({"a":1,"b":[true,1.5],"c":null})");
    d.Set("b", "é").Remove("a").Set("d", Document().Add(1).Add(nullptr)).Member("e").Set("f", false);
    // d comes first because it takes the place that a left free.
    EXPECT_EQ(d.ToJson(), R"({"d":[1,null],"b":"\u00e9","c":null,"e":{"f":false}})");
    EXPECT_THROW(d["b"].At(0), Error);
}

TEST(Document, RowsTakeTheirCellsLoosely) {
    auto row = Document::Parse(R"({"name":12.5,"price":3.9,"unknown":{},"rate":2})").Row<Row>();
    EXPECT_EQ(row.name, "12.5");
    // Fractions are cut off, not rounded.
    EXPECT_EQ(row.price, 3);
    EXPECT_EQ(row.rate, 2);
    EXPECT_THROW(Document::Parse(R"({"price":"x"})").Row<Row>(), Error);
}
