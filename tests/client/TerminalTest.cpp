/*
 * Gives ForTerminal texts with control signs, broken bytes and marks that turn the direction of
 * writing, and expects signs that merely show, so that no text steers the terminal.
 */
#include "client/Terminal.h"

#include <gtest/gtest.h>

namespace {

TEST(TerminalTest, TextsOfOthersDoNotSteerIt) {
    const struct {
        const char *name, *text, *shown;
    } cases[] = {
        {"plain text stays", "Élise: 你好 🐗", "Élise: 你好 🐗"},
        {"the clipboard", "\x1b]52;c;aGk=\x07", "␛]52;c;aGk=␇"},
        {"eight-bit control", "\u009b2J\x7f", "�2J�"},
        {"broken bytes", "\x9b" "2J", "�2J"},
        {"a line written over", "hi\r   1.0 s  Victory", "hi␍   1.0 s  Victory"},
        {"a line of its own", "hi\n   1.0 s  Victory", "hi\n          |    1.0 s  Victory"},
        {"turned round", "\u202egnp.exe\u2066", "�gnp.exe�"},
        {"an end that shows nothing", "done\n", "done"},
    };
    // The name tells which case failed, as the texts look much alike.
    for (const auto& [name, text, shown] : cases) EXPECT_EQ(ForTerminal(text), shown) << name;
}

} // namespace
