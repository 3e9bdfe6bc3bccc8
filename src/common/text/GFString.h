#pragma once

#include "base/Variant.h"

#include <memory>
#include <string>

/// A text that grows in place. Copies are the same text: appending to one shows in all.
class GFString {
public:
    GFString() = default;
    GFString(std::string text) : Builder(std::make_shared<std::string>(std::move(text))) {}

    /// Changes `self`, and gives it back.
    friend GFString operator+(const GFString& self, const base::Variant& value) {
        *self.Builder += value.Print();
        return self;
    }
    operator const std::string&() const { return *Builder; }
    const std::string& ToString() const { return *Builder; }

private:
    std::shared_ptr<std::string> Builder = std::make_shared<std::string>();
};
