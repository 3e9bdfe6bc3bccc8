/*
 * Replaces link markup with the text to show and finds out which parts of it take clicks. When the
 * vertices become dirty, the subclass's GetOutputText builds the output and notes each link's
 * range of vertices. PopulateMesh turns these ranges into boxes from the letters as laid out, and
 * LinkAt tests a click against the boxes. UText is the subclass for "<a href=" links.
 */
#include "ui/text/LinkText.h"

#include "base/Text.h"

using namespace engine;

void LinkText::Output::Append(std::string_view more) {
    text += more;
    // Four vertices for each UTF-16 unit, with markup counted like letters: "ab" adds 8, and so
    // does one character made of a surrogate pair.
    nextVertex += 4 * static_cast<int>(base::Utf16Length(more));
}

void LinkText::SetVerticesDirty() {
    Text::SetVerticesDirty();
    // GetOutputText appends to the list, so the links of the former text must go first.
    links_.clear();
    output_ = GetOutputText(GetText());
}

void LinkText::PopulateMesh(UiMesh& mesh) {
    Text::PopulateMesh(mesh);
    for (HrefInfo& link : links_) {
        link.boxes.clear();
        // The mesh may hold fewer vertices than the text has letters for.
        const int end = std::min(link.endIndex, static_cast<int>(mesh.vertices.size()));
        // Where each letter begins tells a new line: it is further left, or lies below the whole box.
        for (int i = link.startIndex; i < end; ++i) {
            // The second test looks at a letter's first corner only, and needs a box with some
            // height: in one just opened, the point would lie at its lower edge at once.
            const Vec3 point = base::At(mesh.vertices, i).position;
            if (link.boxes.empty() || point.x < link.boxes.back().x ||
                (i % 4 == 0 && link.boxes.back().height > 0 && point.y <= link.boxes.back().y &&
                 point.x < link.boxes.back().x + link.boxes.back().width))
                link.boxes.push_back({point.x, point.y, 0, 0});
            base::Rect& box = link.boxes.back();
            // The top is taken before the lower edge moves. For a box from 10 to 15 and a point at
            // 8, it stays 15 and the height becomes 7.
            const float top = std::max(box.y + box.height, point.y);
            box.width = std::max(box.width, point.x - box.x);
            box.y = std::min(box.y, point.y);
            box.height = top - box.y;
        }
    }
}

// Also null when the point can't be brought into the text's space. Where boxes overlap, the
// earlier link wins.
const HrefInfo* LinkText::LinkAt(Vec2 screenPoint, const Camera* camera) const {
    const std::optional<Vec2> point = GetRectTransform().ScreenToLocal(screenPoint, camera);
    if (!point) return nullptr;
    for (const HrefInfo& link : links_)
        for (const base::Rect& box : link.boxes)
            if (box.Contains(*point)) return &link;
    return nullptr;
}

namespace Com::Core::UI {

// "<a href=shop>Go</a>" becomes "<color=blue>Go</color>" with a link named "shop". The color tag
// takes 48 vertices and "Go" 8, so the link runs from 48 to 55.
std::string UText::GetOutputText(std::string_view text) {
    constexpr std::string_view Opening = "<a href=", Closing = "</a>";
    Output output;
    for (std::size_t from = 0;;) {
        const std::size_t start = text.find(Opening, from);
        if (start == text.npos) break;
        const std::size_t name = start + Opening.size(), nameEnd = text.find_first_of("> \t\n\v\f\r", name);
        if (nameEnd == text.npos) break;
        // A name that is empty or broken by white space makes no link; the tag stays as text and
        // the search goes on behind it.
        if (nameEnd == name || text[nameEnd] != '>') {
            from = name;
            continue;
        }
        const std::size_t end = text.find(Closing, nameEnd);
        if (end == text.npos) break;
        output.Append(text.substr(0, start));
        output.Append("<color=blue>");
        const int first = output.nextVertex;
        output.Append(text.substr(nameEnd + 1, end - nameEnd - 1));
        links_.push_back({.startIndex = first,
                          .endIndex = output.nextVertex - 1,
                          .name = std::string(text.substr(name, nameEnd - name))});
        output.Append("</color>");
        // Cuts off what is done, so later positions count from the new start and `from` returns to
        // 0.
        text.remove_prefix(end + Closing.size());
        from = 0;
    }
    return output.text.append(text);
}

void UText::OnPointer(PointerKind, PointerEventData& data) {
    // A copy: a listener may set another text.
    if (const HrefInfo* link = LinkAt(data.position, data.pressCamera.Get()))
        onHrefClick.Raise(std::string(link->name));
}

} // namespace Com::Core::UI
