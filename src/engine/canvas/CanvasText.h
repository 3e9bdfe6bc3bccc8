#pragma once

#include "engine/canvas/CanvasGraphic.h"
#include "engine/canvas/Pointer.h"
#include "engine/canvas/TextLayout.h"

namespace engine {

/// What the kinds of text have in common. The mesh has four vertices for each character (see TextLayout) that fits.
class TextGraphic : public MaskableGraphic, public LayoutSource {
public:
    const std::string& GetText() const { return text_; }
    virtual void SetText(std::string text);
    const TextStyle& Style() const { return style_; }
    void SetStyle(const TextStyle& style);

    /// On one line for each of its own.
    float PreferredWidth() const;
    /// In its present width.
    float PreferredHeight() const;
    float PreferredSize(int axis) const override { return axis ? PreferredHeight() : PreferredWidth(); }

    /// As it stands in the rectangle, seen from the upper left corner.
    TextLayout Layout() const;

    template<class V>
    void Fields(V& v) {
        MaskableGraphic::Fields(v);
        v("text", text_);
        v("style", style_);
    }

protected:
    /// What is drawn and measured in place of the text.
    virtual std::string_view DrawnText() const { return text_; }
    virtual bool KnowsLinks() const { return false; }
    void OnRectChanged() override;
    void PopulateMesh(UiMesh& mesh) override;

private:
    std::string text_;
    TextStyle style_;
};

class Text : public TextGraphic {};

/// The richer kind: it knows links and inline pictures, and colours the corners of its letters.
class MeshText : public TextGraphic {
public:
    /// Each letter runs from one colour at its foot to another at its head, on top of the colour of the text.
    void SetGradient(base::Color bottom, base::Color top);

protected:
    bool KnowsLinks() const override { return true; }
    void PopulateMesh(UiMesh& mesh) override;

private:
    base::Color bottom_{1, 1, 1, 1}, top_{1, 1, 1, 1};
};

/// Tells which link and which line of the mesh text beside it was clicked.
class MeshTextEvents : public Component, public PointerHandler {
public:
    /// Id, text and number of the link.
    WidgetEvent<const std::string&, const std::string&, int> onLinkSelection;
    /// Number, text, first character and length of the line.
    WidgetEvent<int, const std::string&, int, int> onLineSelection;

    bool Handles(PointerKind kind) const override { return kind == PointerKind::Click; }
    void OnPointer(PointerKind kind, PointerEventData& data) override;
};

} // namespace engine
