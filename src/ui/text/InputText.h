#pragma once

#include <string>
#include <string_view>

/// What players type. An emoticon is "#05" in a field and "<x=5>" where it is shown.
struct InputText {
    static std::string TextToKeyboard(std::string_view msg);
    static std::string KeyboardToText(std::string_view msg);

    /// Characters, as their first bytes tell them.
    static int GetUtf8Len(std::string_view input);
    /// As much of the start as the limit allows. A character weighs as many as it has bytes, and two at least.
    static std::string GetUtf8ByAscii(std::string_view input, int limit_num);
    /// As much as the limit allows of what stands in a field; an emoticon weighs as much as its tag.
    static std::string Limit(std::string_view typed, int limit_num);
    /// With spaces at which no line breaks.
    static std::string ConvertSpace(std::string_view str);
};
