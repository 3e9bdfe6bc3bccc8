/*
 * Sets a text in three passes that the constructor runs in a fixed order. ReadTags turns each
 * UTF-16 unit into a character with a size and a colour, BreakLines groups these by index into
 * lines, and Place drops lines that don't fit the height and gives the rest their positions. Tags
 * stay in the list with zero size, so lines and links can use plain indexes into the text. The
 * later passes need the sizes of the earlier ones.
 */
#include "engine/canvas/TextLayout.h"

#include "base/Numbers.h"
#include "base/Text.h"

#include <optional>

namespace engine {

using base::Color;

namespace {

constexpr float LineHeight = 1.2f;
constexpr char16_t FirstWide = 0x1100;

// As a share of the font size: a Latin letter at size 20 is 10 wide. Control characters, the
// newline among them, have no width, and BreakLines leaves them out by that.
float WidthOf(char16_t code) { return code < ' ' ? 0 : code < FirstWide ? 0.5f : 1; }
bool IsWide(char16_t code) { return code >= FirstWide; }

struct TagKind {
    const char* name;
    bool hasEnd;
    bool isLink; // known where links are
};
constexpr TagKind kinds[] = {{"b", true, false},     {"i", true, false},     {"size", true, false},
                             {"color", true, false}, {"quad", false, false}, {"material", true, false},
                             {"link", true, true},   {"u", true, true},      {"s", true, true},
                             {"x", false, true},     {"sprite", false, true}};

// A kind that needs links counts as unknown without them, so its tag stays visible as text.
const TagKind* FindKind(std::string_view name, bool links) {
    for (const TagKind& kind : kinds)
        if (name == kind.name && (links || !kind.isLink)) return &kind;
    return nullptr;
}

std::optional<Color> ParseColor(std::string_view text) {
    static constexpr std::pair<const char*, unsigned> names[] = {
        {"aqua", 0x00ffff}, {"black", 0x000000},  {"blue", 0x0000ff},   {"brown", 0xa52a2a},  {"cyan", 0x00ffff},
        {"gray", 0x808080}, {"green", 0x008000},  {"grey", 0x808080},   {"lime", 0x00ff00},   {"magenta", 0xff00ff},
        {"navy", 0x000080}, {"orange", 0xffa500}, {"red", 0xff0000},    {"purple", 0x800080}, {"silver", 0xc0c0c0},
        {"teal", 0x008080}, {"white", 0xffffff},  {"yellow", 0xffff00}, {"maroon", 0x800000}, {"olive", 0x808000}};
    const auto part = [](unsigned value, int shift) { return static_cast<float>(value >> shift & 255) / 255; };
    for (const auto& [name, value] : names)
        if (text == name) return Color{part(value, 16), part(value, 8), part(value, 0), 1};
    if (!text.starts_with('#') || (text.size() != 7 && text.size() != 9)) return std::nullopt;
    unsigned value = 0;
    for (const char digit : text.substr(1)) {
        // The bit 0x20 makes capitals small ("A" 0x41 becomes "a" 0x61), and the digits 0 to 9
        // have it already.
        const std::size_t place = std::string_view("0123456789abcdef").find(static_cast<char>(digit | 0x20));
        if (place == std::string_view::npos) return std::nullopt;
        value = value * 16 + static_cast<unsigned>(place);
    }
    // Six digits get a full alpha behind them, ff0000 becoming ff0000ff, so one set of shifts
    // serves both lengths.
    if (text.size() == 7) value = value << 8 | 255;
    return Color{part(value, 24), part(value, 16), part(value, 8), part(value, 0)};
}

struct Tag {
    // The units from "<" to just behind ">", counted in UTF-16.
    std::size_t first, end;
    const TagKind* kind;
    bool closes;
    std::string value;   // behind "="
    std::string content; // all between the brackets
    bool isText = false;
};

std::string_view Unquoted(std::string_view value) { return base::TrimChars(value, "\""); }

/// The number behind `name=` in a tag with several attributes.
float Attribute(const std::string& content, std::string_view name, float missing) {
    // The space in front keeps a name from being found at the end of a longer one. In "quad
    // size=20" it stands at 4, and 4 + 4 + 2 leads to the "20".
    const std::size_t place = content.find(" " + std::string(name) + "=");
    if (place == std::string::npos) return missing;
    const std::string_view value = std::string_view(content).substr(place + name.size() + 2);
    return base::ParseFloat(Unquoted(value.substr(0, value.find(' ')))).value_or(missing);
}

// ReadTags reads colours and sizes again without checking them, so a tag whose value can't be read
// has to be turned away here. A size must also be above 0.
bool HasGoodValue(const Tag& tag) {
    const std::string_view name = tag.kind->name;
    if (name == "color") return ParseColor(Unquoted(tag.value)).has_value();
    if (name == "size") return base::ParseFloat(Unquoted(tag.value)).value_or(0) > 0;
    if (name == "x") return base::ParseInt32(Unquoted(tag.value)).has_value();
    return true;
}

/// In order; those without a counterpart are left out.
std::vector<Tag> FindTags(const std::u16string& text, bool links) {
    std::vector<Tag> tags;
    std::vector<std::size_t> open;
    for (std::size_t first = text.find(u'<'); first != std::u16string::npos; first = text.find(u'<', first + 1)) {
        // A second "<" or a newline before the ">" makes the first "<" plain text. The search goes
        // on right behind it, so in "a<b<i>" the i is still found.
        const std::size_t end = text.find_first_of(u"<>\n", first + 1);
        if (end == std::u16string::npos || text[end] != u'>') continue;
        std::string content = base::FromUtf16(std::u16string_view(text).substr(first + 1, end - first - 1));
        const bool closes = content.starts_with('/');
        if (closes) content.erase(0, 1);
        const std::size_t nameEnd = std::min(content.find_first_of("= /"), content.size());
        const TagKind* kind = FindKind(std::string_view(content).substr(0, nameEnd), links);
        // A closing tag must be bare: "</b >" is text.
        if (!kind || (closes && (!kind->hasEnd || nameEnd != content.size()))) continue;
        Tag tag{first, end + 1, kind, closes, {}, content};
        if (nameEnd < content.size() && content[nameEnd] == '=') tag.value = content.substr(nameEnd + 1);
        if (closes) {
            // what was opened inside and not closed is text
            while (!open.empty() && tags[open.back()].kind != kind) {
                const bool known =
                    std::any_of(open.begin(), open.end(), [&](std::size_t i) { return tags[i].kind == kind; });
                // Nothing of this kind is open, so the tags that are open stay so, and this
                // closing one becomes text below.
                if (!known) break;
                // In "<b><i>x</b>" the i is given up here, and then the b beneath it finds its
                // end.
                tags[open.back()].isText = true;
                open.pop_back();
            }
            if (open.empty() || tags[open.back()].kind != kind) continue;
            open.pop_back();
        } else if (!HasGoodValue(tag)) {
            continue;
        } else if (kind->hasEnd) {
            // The index that the tag gets by the push below.
            open.push_back(tags.size());
        }
        tags.push_back(std::move(tag));
    }
    // Removed only now, because "open" holds indexes into the list that an earlier removal would
    // shift.
    for (const std::size_t i : open) tags[i].isText = true;
    std::erase_if(tags, [](const Tag& tag) { return tag.isText; });
    return tags;
}

} // namespace

TextLayout::TextLayout(std::string_view text, const TextStyle& style, Vec2 field, bool links) {
    ReadTags(base::ToUtf16(text), style, links);
    BreakLines(style, field.x);
    Place(style, field);
}

// Walks the text and its tags side by side. The formats are a stack with the style's own at the
// bottom. FindTags leaves only nested pairs of tags, so a closing one takes off what its opening
// one put there, and the bottom stays.
void TextLayout::ReadTags(const std::u16string& text, const TextStyle& style, bool links) {
    const std::vector<Tag> tags = style.richText ? FindTags(text, links) : std::vector<Tag>();
    std::vector<Format> formats{{static_cast<float>(style.fontSize), {}, false}};
    std::vector<std::size_t> openLinks;
    characters_.reserve(text.size());
    auto next = tags.begin();
    for (std::size_t i = 0; i < text.size();) {
        Format format = formats.back();
        const auto add = [&](float width, float height, char16_t code) {
            characters_.push_back({code, {0, 0, width, height}, format.color, format.isColored});
            ++i;
        };
        if (next == tags.end() || i != next->first) {
            add(WidthOf(text[i]) * format.size, format.size, text[i]);
            continue;
        }
        const Tag& tag = *next++;
        const std::string_view name = tag.kind->name;
        const int place = static_cast<int>(i);
        if (name == "quad") {
            const float size = Attribute(tag.content, "size", format.size);
            // With size=20 and width=2 the first unit becomes a field 40 wide and 20 high. The
            // tag's other units follow without a size.
            add(size * Attribute(tag.content, "width", 1), size, Picture);
        } else if (!tag.kind->hasEnd) {
            add(format.size, format.size, Picture);
        } else if (tag.closes) {
            formats.pop_back();
            if (name == "link") {
                Link& link = links_[openLinks.back()];
                // Only what stands between the two tags: "<link=a>go</link>" gives first 8 and
                // count 2.
                link.count = place - link.first;
                openLinks.pop_back();
            }
        } else {
            if (name == "size") format.size = *base::ParseFloat(Unquoted(tag.value));
            if (name == "color") format.color = *ParseColor(Unquoted(tag.value)), format.isColored = true;
            if (name == "link") {
                openLinks.push_back(links_.size());
                links_.push_back({std::string(Unquoted(tag.value)), static_cast<int>(tag.end), 0});
            }
            // Tags that change nothing here, such as b, push a copy too, since their closing tag
            // takes one off.
            formats.push_back(format);
        }
        while (i < tag.end) add(0, 0, text[i]);
    }
}

// The lines follow each other without gaps: endLine begins the next one where the last ended.
// mayBreak is the latest index at which a new line could start.
void TextLayout::BreakLines(const TextStyle& style, float width) {
    const bool wraps = style.wrap && width > 0;
    std::size_t first = 0, mayBreak = 0;
    float lineWidth = 0;
    const auto endLine = [&](std::size_t end) {
        float height = 0, used = 0;
        for (std::size_t i = first; i < end; ++i) {
            used += characters_[i].place.width;
            height = std::max(height, characters_[i].place.height);
        }
        // Lines of tags alone, and the empty one behind a last newline, have no letter to measure.
        // At font size 20 and spacing 1 they become 24 high.
        if (height == 0) height = static_cast<float>(style.fontSize);
        height *= LineHeight * style.lineSpacing;
        lines_.push_back({static_cast<int>(first), static_cast<int>(end - first), used, height});
        size_ = {std::max(size_.x, used), size_.y + height};
        first = end;
    };
    for (std::size_t i = 0; i < characters_.size(); ++i) {
        const Character& character = characters_[i];
        const float own = character.place.width;
        if (own > 0 && IsWide(character.code)) mayBreak = i;
        // A space never wraps, so spaces may hang over the side. The small margin takes up
        // rounding in the sum, and i > first keeps a line from ending empty.
        if (wraps && own > 0 && character.code != u' ' && lineWidth + own > width + 0.001f && i > first) {
            // In a width of 50 at size 20, "ab cdef" is full at the "e" and breaks behind the
            // space. A word with no such place is cut before the present letter.
            endLine(mayBreak > first ? mayBreak : i);
            lineWidth = 0;
            // What moved down from the old line counts in the new one: "cd" in that example, 20
            // wide.
            for (std::size_t k = first; k < i; ++k) lineWidth += characters_[k].place.width;
        }
        lineWidth += own;
        if (character.code == u' ' || (own > 0 && IsWide(character.code))) mayBreak = i + 1;
        if (character.code != u'\n') continue;
        endLine(i + 1);
        lineWidth = 0;
    }
    // A newline belongs to the line it ends, so a text that ends with one gets an empty line more.
    // An empty text has no lines.
    if (first < characters_.size() || (!characters_.empty() && characters_.back().code == u'\n'))
        endLine(characters_.size());
}

void TextLayout::Place(const TextStyle& style, Vec2 field) {
    float height = 0;
    std::size_t shown = 0;
    while (shown < lines_.size()) {
        const float next = height + lines_[shown].height;
        if (!style.overflow && field.y > 0 && next > field.y + 0.001f) break;
        height = next;
        ++shown;
    }
    // The lines themselves are kept, so the ranges of those left out lie beyond the remaining
    // characters.
    if (shown < lines_.size()) characters_.resize(static_cast<std::size_t>(lines_[shown].first));

    // As y goes up, 0 is the upper edge and lower places are negative: 48 of text in a field of
    // 100 starts at -26 for a share of 0.5.
    float top = field.y > 0 ? (height - field.y) * AnchorShare(style.alignment, 1) : 0;
    for (std::size_t i = 0; i < shown; ++i) {
        const Line& line = lines_[i];
        float x = field.x > 0 ? (field.x - line.width) * AnchorShare(style.alignment, 0) : 0;
        for (int k = line.first; k < line.first + line.count; ++k) {
            base::Rect& place = characters_[static_cast<std::size_t>(k)].place;
            place.x = x;
            // Half of the room that LineHeight adds goes below the letters: a line of 24 with
            // letters of 20 leaves 2 beneath them. Smaller letters in it share that lower edge.
            place.y = top - line.height + line.height * (1 - 1 / LineHeight) / 2;
            x += place.width;
        }
        top -= line.height;
    }
}

} // namespace engine
