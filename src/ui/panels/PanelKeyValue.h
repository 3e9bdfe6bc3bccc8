#pragma once

#include "base/Numbers.h"
#include "script/binding/Value.h"
#include "ui/panels/PanelRequest.h"

namespace script {

/// Scripts name a panel by a text or a number.
template<>
struct Value<PanelKey> {
    static constexpr Parameter parameter{Kind::Any};
    static PanelKey Read(const Stack& stack, int index) {
        if (stack.Fits(index, {Kind::Number})) return base::ToInt32(stack.ToNumber(index));
        stack.Require(index, {Kind::Text}, "panel");
        return std::string(stack.ToText(index));
    }
};

} // namespace script
