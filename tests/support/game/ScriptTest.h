#pragma once

#include "script/binding/State.h"

#include <gtest/gtest.h>

/// A script state of its own for each test.
class ScriptTest : public testing::Test {
protected:
    /// The printed results of a text, or what it failed with.
    std::string Run(const std::string& text) {
        std::string printed;
        try {
            for (const base::Variant& value : lua.RunText(text)) printed += "|" + value.Print();
            printed.erase(0, 1);
        } catch (const script::ScriptError& error) {
            printed = error.what();
            printed.resize(std::min(printed.size(), printed.find("\nstack traceback:")));
            if (printed.starts_with("text:1: ")) printed.erase(0, 8); // missing after a tail call
        }
        EXPECT_EQ(lua_gettop(lua.Raw()), 0) << text;
        return printed;
    }
    /// Texts and what each gives.
    void Expect(std::initializer_list<std::pair<const char*, const char*>> cases) {
        for (const auto& [text, result] : cases) EXPECT_EQ(Run(text), result) << text;
    }

    script::State lua;
};
