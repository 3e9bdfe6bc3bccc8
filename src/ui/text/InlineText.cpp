/*
 * Turns bracketed tags into links and into gaps for pictures, and reports clicks on the links.
 * GetOutputText builds the shown text and notes at which vertex each link and gap begins.
 * PopulateMesh later uses those numbers to find where they were laid out, passes the pictures to
 * the manager and underlines the links. The numbers fit only the output they were made with, so
 * both lists are rebuilt together with it. Until ActiveText has run, no manager is looked for and
 * tags stay as text.
 */
#include "ui/text/InlineText.h"

#include "base/Numbers.h"
#include "base/Text.h"

using namespace engine;

namespace {

constexpr int LinkID = -1;

struct Tag {
    std::size_t start, end;
    int id;
    std::string_view content;
};

/// The next "[number,content]". The number may be missing, the content not.
std::optional<Tag> FindTag(std::string_view text, std::size_t from) {
    // "[3,smile]" gives start 0, end 9, id 3 and "smile". A missing number counts as 0. A bracket
    // not followed by digits and a comma is passed over, and the search goes on at the next one.
    for (std::size_t start = text.find('[', from); start != text.npos; start = text.find('[', start + 1)) {
        const std::size_t digits = start + (text.substr(start).starts_with("[-") ? 2 : 1);
        const std::size_t comma = text.find_first_not_of("0123456789", digits);
        if (comma == text.npos || text[comma] != ',') continue;
        // Starting two behind the comma demands at least one character of content.
        const std::size_t close = text.find(']', comma + 2);
        if (close == text.npos) break;
        return Tag{start, close + 1, base::ParseInt32(text.substr(start + 1, comma - start - 1)).value_or(0),
                   text.substr(comma + 1, close - comma - 1)};
    }
    return std::nullopt;
}

} // namespace

void InlineText::ActiveText() {
    isActivated = true;
    TextStyle style = Style();
    // Rich text makes the quad tags that AddSprite writes count as markup.
    style.richText = style.alignByGeometry = true;
    SetStyle(style);
}

InlineManager* InlineText::NewManager() const {
    // With no manager above, the answer is null as well, so the old one stays known until another
    // is found.
    auto* above = isActivated ? GetNode()->GetAbove<InlineManager>() : nullptr;
    return _InlineManager == above ? nullptr : above;
}

void InlineText::TakeNewManager() {
    InlineManager* found = NewManager();
    if (!found) return;
    // Must come before the change, or the pictures would remain in the old manager's meshes.
    if (_InlineManager) _InlineManager->RemoveText(*this);
    _InlineManager = found;
}

void InlineText::SetText(std::string text) {
    LinkText::SetText(std::move(text));
    if (NewManager()) SetAllDirty(); // the same words as in its last window
}

void InlineText::OnParentChanged() {
    if (NewManager()) SetAllDirty(); // it may have got its words before it came here
}

void InlineText::OnDisabled() {
    LinkText::OnDisabled();
    // The manager stays known, so the next mesh hands the pictures in again.
    if (_InlineManager) _InlineManager->RemoveText(*this);
}

std::string InlineText::GetOutputText(std::string_view text) {
    _SpriteInfo.clear();
    TakeNewManager();
    if (!_InlineManager) return std::string(text);
    Output output;
    std::size_t copied = 0;
    for (auto tag = FindTag(text, 0); tag; tag = FindTag(text, tag->end)) {
        const std::string_view before = text.substr(copied, tag->start - copied);
        if (tag->id == LinkID) {
            output.Append(before);
            AddLink(output, tag->content);
        } else if (!AddSprite(output, before, tag->id, tag->content)) {
            // `copied` stays where it is, so the unknown tag goes out with the text before the
            // next one. In "a[9,x]b[3,smile]" without an atlas 9, the smile gets "a[9,x]b" as its
            // text before.
            continue;
        }
        copied = tag->end;
    }
    return output.text.append(text.substr(copied));
}

// Type and id keep their defaults when they are missing or can't be read.
void InlineText::AddLink(Output& output, std::string_view content) {
    const std::vector<std::string> parts = base::Split(content, ",");
    HrefInfo& link = links_.emplace_back();
    link.name = parts.front();
    if (parts.size() > 1) link.TagType = base::ParseInt32(parts[1]).value_or(link.TagType);
    if (parts.size() > 2) link.TagID = base::ParseUInt64(parts[2]).value_or(link.TagID);
    link.startIndex = output.nextVertex;
    output.Append("[" + link.name + "]");
    // Leaves out the last two corners of the closing bracket. "[Shop]" at the very start has six
    // letters and 24 vertices, so it runs from 0 to 22.
    link.endIndex = output.nextVertex - 2;
}

// On false nothing has been appended, which the caller relies on to keep the tag as text.
bool InlineText::AddSprite(Output& output, std::string_view before, int atlasID, std::string_view tag) {
    const SpriteAtlas::Group* group = _InlineManager->FindGroup(atlasID, tag);
    if (!group) return false;
    const SpriteAtlas::Frame& frame = group->frames.front();
    const float width = frame.rect.width * group->width, height = frame.rect.height * group->height;
    // Also turns away a height that is not a number, and keeps the division below valid.
    if (!(height > 0)) return false;
    output.Append(before);
    const float half = width / 2;
    // A picture 40 wide and 32 high spans -20 to 20 and 0 to 32, and its quad gets size 32 and
    // width 1.25.
    InlineManager::SpriteTagInfo sprite{
        std::string(tag), {{{-half, height, 0}, {half, height, 0}, {half, 0, 0}, {-half, 0, 0}}}, {}};
    sprite.Show(frame);
    // The vertex number is taken before the quad is appended, so it is that of the tag's first
    // character.
    _SpriteInfo.push_back({output.nextVertex, atlasID, std::move(sprite), group->relativePosition});
    output.Append("<quad size=" + base::NumberText(height) + " width=" + base::NumberText(width / height) + " />");
    return true;
}

void InlineText::PopulateMesh(UiMesh& mesh) {
    // Has to come first: it fills the mesh and the link boxes that the steps below read.
    LinkText::PopulateMesh(mesh);
    TakeNewManager(); // what it lies in may have come to another window since it got its words
    if (_InlineManager) CalcQuadInfo(mesh);
    Underline(mesh);
}

void InlineText::CalcQuadInfo(UiMesh& mesh) {
    InlineManager::SpritesByAtlas drawn;
    for (const Placeholder& placeholder : _SpriteInfo) {
        // Placeholders are in the order of the text, so once one lies beyond the mesh, the later
        // ones do too.
        if (placeholder.firstVertex + 4 > std::ssize(mesh.vertices)) break; // the rest doesn't fit the rectangle
        const auto corners = std::span(mesh.vertices).subspan(static_cast<std::size_t>(placeholder.firstVertex), 4);
        // With all corners at one point of the texture, the letter in the gap shows no shape.
        for (UiVertex& corner : corners) corner.uv = {};
        Vec3 foot{(corners[0].position.x + corners[1].position.x) / 2, corners[3].position.y, 0};
        // The offset counts in font sizes: 0.1 at size 20 moves the picture by 2.
        foot += placeholder.relativePos * static_cast<float>(Style().fontSize);
        for (Vec3& corner : drawn[placeholder.atlasID].emplace_back(placeholder.sprite)._Pos)
            corner += {foot.x, foot.y, 0};
    }
    _InlineManager->UpdateTextInfo(*this, std::move(drawn));
}

void InlineText::Underline(UiMesh& mesh) const {
    constexpr base::Color Green{0, 1, 0, 1};
    const auto fontSize = static_cast<float>(Style().fontSize);
    for (const HrefInfo& link : links_) {
        for (const base::Rect& box : link.boxes) {
            // A box 100 wide at font size 20 gets 5 strips of 20, each 4 high. One 500 wide stops
            // at 10 strips of 50, and a very narrow one still gets one.
            const int count = std::clamp(base::ToInt32(box.width / fontSize), 1, 10);
            const float width = box.width / static_cast<float>(count);
            for (int i = 0; i < count; ++i)
                mesh.AddRect({box.x + width * static_cast<float>(i), box.y, width, 0.2f * fontSize}, Green);
        }
    }
}

void InlineText::OnPointer(PointerKind, PointerEventData& data) {
    // The boxes are those of the last mesh, so a link not yet laid out takes no click.
    const HrefInfo* hit = LinkAt(data.pressPosition, data.pressCamera.Get());
    if (!hit) return OnOtherClick.Raise(this);
    const HrefInfo link = *hit; // a listener may set another text
    OnHrefClick.Raise(link.name, link.TagType, link.TagID);
}
