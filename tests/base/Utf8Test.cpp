#include "base/Text.h"

#include <gtest/gtest.h>

TEST(Utf8, ACutOrBrokenCharacterGivesOneReplacement) {
    const struct {
        std::string_view bytes;
        std::string_view text;
    } cases[] = {
        {"a\xE4\xBD\xA0", "a\xE4\xBD\xA0"},     // whole
        {"a\xE4\xBD", "a\uFFFD"},               // three bytes cut to two
        {"\xF0\x9F\x98", "\uFFFD"},             // four cut to three
        {"\xE4\xBDz\xBD", "\uFFFDz\uFFFD"},     // cut by another character; a lone later byte
        {"\xC0\x80", "\uFFFD\uFFFD"},           // longer than needed
        {"\xED\xA0\x80", "\uFFFD\uFFFD\uFFFD"}, // half of a pair
        {"\uFFFD", "\uFFFD"},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(base::ValidUtf8(c.bytes), c.text);
        EXPECT_EQ(base::IsValidUtf8(c.bytes), c.bytes == c.text);
    }
}
