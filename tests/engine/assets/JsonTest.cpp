/*
 * Parses and dumps JSON texts to pin down what is kept, what is refused with base::FormatError,
 * and that reading and writing a large map do not slow down with each member.
 */
#include "engine/assets/Json.h"

#include <gtest/gtest.h>

using engine::Json;
using engine::ParseJson;

TEST(Json, KeepsTheOrderOfMembersAndTheLastOfTwoValues) {
    // The second "b" replaces the value but keeps the first one's place before "a", and 2^64 - 1
    // comes back digit for digit, which a double could not hold.
    const Json json = ParseJson(R"({"b": 1, /* a comment */ "a": [null, true, -2, 0.5, "甲", {}, []],
                                    "b": {"c": 18446744073709551615}})");
    EXPECT_EQ(json.dump(), R"({"b":{"c":18446744073709551615},"a":[null,true,-2,0.5,"甲",{},[]]})");
    EXPECT_EQ(ParseJson("7"), 7);
}

TEST(Json, RefusesWhatIsCutFollowedByMoreOrNestedTooDeeply) {
    const auto nested = [](std::size_t depth) { return std::string(depth, '[') + std::string(depth, ']'); };
    // The nesting limit lies between 100 and 1000 levels.
    for (const std::string& text : std::vector<std::string>{"", "{\"a\": 1", "[1,]", "{} {}", "1e999", nested(1000)})
        EXPECT_THROW(ParseJson(text), base::FormatError) << text;
    EXPECT_NO_THROW(ParseJson(nested(100)));
}

/// Would take many minutes if each member were compared with those before it.
TEST(Json, AListOfAllFilesOfAGameIsReadAndWrittenInLinearTime) {
    using Sizes = std::unordered_map<std::string, int>;
    Sizes sizes, read;
    for (int i = 0; i < 100'000; ++i) sizes["AssetBundles/" + std::to_string(1'000'000 + i)] = i;
    const std::string text = engine::JsonWriter().Write(base::TypeOf<Sizes>(), &sizes).dump();
    engine::JsonReader().Read(base::TypeOf<Sizes>(), &read, ParseJson(text));
    EXPECT_TRUE(read == sizes);
}
