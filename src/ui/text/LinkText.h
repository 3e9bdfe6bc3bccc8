#pragma once

#include "engine/canvas/CanvasText.h"

#include <string>
#include <vector>

/// One link of a text.
struct HrefInfo {
    int startIndex = 0, endIndex = 0; // its first vertex, and where its vertices end
    std::string name;
    int TagType = -1;
    std::uint64_t TagID = ~std::uint64_t();
    std::vector<base::Rect> boxes; // where it takes clicks: one for each of its lines
};

/// A text that shows something else than it was given, with parts that can be clicked.
class LinkText : public engine::Text, public engine::PointerHandler {
public:
    const std::string& OutputText() const { return output_; }
    const std::vector<HrefInfo>& Links() const { return links_; }

    void SetVerticesDirty() override;
    bool Handles(engine::PointerKind kind) const override { return kind == engine::PointerKind::Click; }

protected:
    /// What is shown while it is put together, with the number of the vertex that comes next.
    struct Output {
        std::string text;
        int nextVertex = 0;
        void Append(std::string_view more);
    };
    /// Fills `links_` too.
    virtual std::string GetOutputText(std::string_view text) = 0;
    std::string_view DrawnText() const override { return output_; }
    void PopulateMesh(engine::UiMesh& mesh) override;
    /// Null beside all of them.
    const HrefInfo* LinkAt(base::Vec2 screenPoint, const engine::Camera* camera) const;

    std::vector<HrefInfo> links_;

private:
    std::string output_;
};

namespace Com::Core::UI {

/// Shows `<a href=name>text</a>` in blue, and tells the name when it is clicked.
class UText final : public LinkText {
public:
    engine::WidgetEvent<const std::string&> onHrefClick;

    void OnPointer(engine::PointerKind kind, engine::PointerEventData& data) override;

protected:
    std::string GetOutputText(std::string_view text) override;
};

} // namespace Com::Core::UI
