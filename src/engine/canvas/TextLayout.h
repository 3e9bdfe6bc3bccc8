#pragma once

#include "engine/canvas/CanvasLayout.h"

#include <string>
#include <string_view>
#include <vector>

namespace engine {

/// How a text is set.
struct TextStyle {
    int fontSize = 14;
    TextAnchor alignment = TextAnchor::UpperLeft;
    float lineSpacing = 1;
    bool richText = true;
    /// Aligns what is drawn instead of the lines. With letters of one height both are the same.
    bool alignByGeometry = false;
    bool wrap = true;      // at the side of the rectangle
    bool overflow = false; // else lines that don't fit the height are left out

    template<class V>
    void Fields(V& v) {
        v("fontSize", fontSize);
        v("alignment", alignment);
        v("lineSpacing", lineSpacing);
        v("richText", richText);
        v("alignByGeometry", alignByGeometry);
        v("wrap", wrap);
        v("overflow", overflow);
    }
};

/// A text in lines. Letters are half as wide as high, those from Hangul and Chinese on as wide as high; a line is 1.2
/// times as high as its largest letter.
///
/// A character is a UTF-16 unit of the text as it stands, tags included; those of a tag have no size. Known tags are b,
/// i, size, color, material, and quad (an empty field); with `links` also link, u, s, x (an inline picture by number)
/// and sprite. Any other tag, and one without its counterpart, is text.
class TextLayout {
public:
    static constexpr char16_t Picture = 0xFFFC;
    struct Character {
        char16_t code;    // Picture for the first one of a tag that stands for one
        base::Rect place; // from the upper left of the text, y upwards
        base::Color color;
        bool isColored = false; // by a tag
    };
    struct Line {
        int first, count;
        float width, height;
    };
    struct Link {
        std::string id;
        int first, count;
    };

    /// In a field of this size; an endless one when a side is 0 or less.
    TextLayout(std::string_view text, const TextStyle& style, Vec2 field, bool links = false);

    /// Without those that were left out at the end.
    const std::vector<Character>& Characters() const { return characters_; }
    const std::vector<Line>& Lines() const { return lines_; }
    const std::vector<Link>& Links() const { return links_; }
    /// Of all lines, with those that were left out.
    Vec2 Size() const { return size_; }

private:
    struct Format {
        float size;
        base::Color color;
        bool isColored;
    };
    void ReadTags(const std::u16string& text, const TextStyle& style, bool links);
    void BreakLines(const TextStyle& style, float width);
    void Place(const TextStyle& style, Vec2 field);

    std::vector<Character> characters_;
    std::vector<Line> lines_;
    std::vector<Link> links_;
    Vec2 size_;
};

} // namespace engine
