/*
 * Turns text into quads, tells layouts how large it wants to be, and finds which link or line was
 * clicked. Nothing is cached: measuring, drawing and hit testing each build a TextLayout from the
 * same drawn text and style, so they agree as long as the rectangle stays the same. Changes of
 * text or style mark both the mesh and the layout.
 */
#include "engine/canvas/CanvasText.h"

#include "base/Text.h"

namespace engine {

void TextGraphic::SetText(std::string text) {
    // Setting the same text again costs no new mesh or layout.
    if (text == text_) return;
    text_ = std::move(text);
    SetVerticesDirty();
    SetLayoutDirty();
}

void TextGraphic::SetStyle(const TextStyle& style) {
    style_ = style;
    SetVerticesDirty();
    SetLayoutDirty();
}

void TextGraphic::OnRectChanged() {
    MaskableGraphic::OnRectChanged();
    if (style_.wrap) SetLayoutDirty(); // the height hangs on the width
}

float TextGraphic::PreferredWidth() const { return TextLayout(DrawnText(), style_, {}, KnowsLinks()).Size().x; }

float TextGraphic::PreferredHeight() const {
    // Takes the width the rectangle has now, so the width must be laid out before this is asked.
    return TextLayout(DrawnText(), style_, {GetRectTransform().Size().x, 0}, KnowsLinks()).Size().y;
}

TextLayout TextGraphic::Layout() const {
    return TextLayout(DrawnText(), style_, GetRectTransform().Size(), KnowsLinks());
}

void TextGraphic::PopulateMesh(UiMesh& mesh) {
    const base::Rect& rect = GetRectTransform().GetRect();
    const TextLayout layout = Layout();
    for (const TextLayout::Character& character : layout.Characters()) {
        const base::Rect& place = character.place;
        base::Color color = GetColor();
        if (character.isColored) {
            color = character.color;
            // A character's own colour replaces the text's, but alpha is multiplied so that the
            // whole text can turn transparent: 0.8 under 0.5 gives 0.4.
            color.a *= GetColor().a;
        }
        // Places count from the upper left corner with y pointing up: in a rectangle from y -50
        // with height 100, a place at -30 lands at 20.
        mesh.AddRect({rect.x + place.x, rect.y + rect.height + place.y, place.width, place.height}, color);
    }
}

void MeshText::SetGradient(base::Color bottom, base::Color top) {
    bottom_ = bottom;
    top_ = top;
    SetVerticesDirty();
}

void MeshText::PopulateMesh(UiMesh& mesh) {
    TextGraphic::PopulateMesh(mesh);
    for (std::size_t i = 0; i < mesh.vertices.size(); ++i) {
        // Relies on four vertices a character, the two upper corners first, starting at vertex 0.
        const base::Color& by = i % 4 < 2 ? top_ : bottom_;
        base::Color& color = mesh.vertices[i].color;
        color = {color.r * by.r, color.g * by.g, color.b * by.b, color.a * by.a};
    }
}

void MeshTextEvents::OnPointer(PointerKind, PointerEventData& data) {
    const auto* text = GetNode()->Get<MeshText>();
    if (!text) return;
    const RectTransform& rect = text->GetRectTransform();
    const std::optional<Vec2> point = rect.ScreenToLocal(data.position, data.pressCamera.Get());
    if (!point) return;
    // Character places are relative to this upper left corner, so hits are tested after
    // subtracting it.
    const Vec2 corner{rect.GetRect().x, rect.GetRect().y + rect.GetRect().height};
    const TextLayout layout = text->Layout();
    const auto& characters = layout.Characters();
    const auto isHit = [&](int first, int count) {
        for (int i = first; i < first + count && i < static_cast<int>(characters.size()); ++i)
            if (characters[static_cast<std::size_t>(i)].place.Contains(*point - corner)) return true;
        return false;
    };
    const auto textOf = [&](int first, int count) {
        std::u16string units;
        for (int i = first; i < first + count; ++i)
            if (const auto& character = base::At(characters, i);
                character.place.width > 0 && character.code != TextLayout::Picture)
                units += character.code;
        return base::FromUtf16(units);
    };
    int index = 0;
    for (const TextLayout::Link& link : layout.Links()) {
        if (isHit(link.first, link.count)) onLinkSelection.Raise(link.id, textOf(link.first, link.count), index);
        // Counts links that were not hit too, so the number is the link's position in the text.
        // One click can raise both a link and its line, the link first.
        ++index;
    }
    index = 0;
    for (const TextLayout::Line& line : layout.Lines()) {
        if (isHit(line.first, line.count))
            onLineSelection.Raise(index, textOf(line.first, line.count), line.first, line.count);
        ++index;
    }
}

} // namespace engine
