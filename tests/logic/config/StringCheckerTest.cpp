/*
 * Shows that StringChecker keeps a separate word list for each kind of text, turns down names
 * holding a listed word and masks such words inside longer texts. The helper builds a new checker,
 * adds its rules in the order given and returns the text after replacement, so no case sees the
 * rules of another.
 */
#include "logic/config/StringChecker.h"

#include "base/Error.h"

#include <gtest/gtest.h>

using namespace ClientLogic;

namespace {
std::string Masked(std::initializer_list<const char*> rules, std::string text) {
    StringChecker checker;
    for (const char* rule : rules) checker.AddRule(CHK_CHAT_CONT, rule);
    checker.CheckAndReplace(CHK_CHAT_CONT, text);
    return text;
}
} // namespace

TEST(StringChecker, RejectsForbiddenNames) {
    StringChecker checker;
    EXPECT_TRUE(checker.Check(CHK_CHAR_NAME, "anything"));
    EXPECT_FALSE(checker.Check(CHK_CHAR_NAME, ""));
    EXPECT_FALSE(checker.AddRule(CHK_CHAR_NAME, ""));
    checker.AddRule(CHK_CHAR_NAME, "Bad");
    std::string word;
    // Upper and lower case count as the same, and the word handed back is in lower case: rule Bad
    // and text xbADx give bad.
    EXPECT_FALSE(checker.Check(CHK_CHAR_NAME, "xbADx", &word));
    EXPECT_EQ(word, "bad");
    EXPECT_TRUE(checker.Check(CHK_CHAT_CONT, "bad"));
    checker.CleanUp(CHK_CHAT_CONT);
    EXPECT_FALSE(checker.Check(CHK_CHAR_NAME, "bad"));
    // 255 reaches the name list too, which cleaning the chat kind alone has left as it was.
    checker.CleanUp(255);
    EXPECT_TRUE(checker.Check(CHK_CHAR_NAME, "bad"));
    EXPECT_THROW(checker.Check(CHECK_NUM, "bad"), base::IndexOutOfRange);
}

TEST(StringChecker, TakesWordsAsTheyAreOnRequest) {
    StringChecker checker;
    checker.DoAddRule(CHK_CHAR_NAME, "[空格]");
    EXPECT_TRUE(checker.Check(CHK_CHAR_NAME, "a b"));
    checker.LoadRules(CHK_CHAR_NAME, nullptr, true);
    EXPECT_FALSE(checker.Check(CHK_CHAR_NAME, "a[空格]b"));
    checker.LoadRules(CHK_CHAR_NAME, nullptr, false);
    EXPECT_TRUE(checker.Check(CHK_CHAR_NAME, "a[空格]b")) << "a missing table replaces the list too";
}

TEST(StringChecker, MasksWordsInTexts) {
    EXPECT_EQ(Masked({"bad"}, "a BAD day, a bad night"), "a *** day, a *** night");
    // Where two rules fit at the same place, the one added first wins, even if it is the shorter.
    EXPECT_EQ(Masked({"ab", "abc"}, "abcd"), "**cd");
    EXPECT_EQ(Masked({"abc", "ab"}, "abcd"), "***d");
    EXPECT_EQ(Masked({"坏人", "é😀"}, "一个坏人。É😀!"), "一个**。***!") << "one asterisk for each UTF-16 unit";
    EXPECT_EQ(Masked({"."}, "a.b*c"), "a*b*c") << "words are no patterns";
    EXPECT_EQ(Masked({"[竖杠]"}, "a|b"), "a*b");
    EXPECT_EQ(Masked({"[回车]"}, "end\r\n"), "end\r*");
    EXPECT_EQ(Masked({"[tab]"}, "a\tb [TAB]"), "a\tb *****") << "only the marker as written stands for a tab";
}
