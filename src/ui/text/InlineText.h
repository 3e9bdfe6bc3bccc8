#pragma once

#include "ui/text/InlineManager.h"
#include "ui/text/LinkText.h"

/// A text with small pictures and links in it. `[3,smile]` leaves room for a picture of atlas 3, which the manager
/// above it draws; `[-1,name,type,id]` is an underlined link that reads "[name]". What names no picture stays as it is.
class InlineText final : public LinkText {
public:
    /// Name, type and id of the link.
    engine::WidgetEvent<const std::string&, int, std::uint64_t> OnHrefClick;
    /// Beside all links.
    engine::WidgetEvent<InlineText*> OnOtherClick;

    /// From now on it looks for its manager, without which it shows the text as it is.
    void ActiveText();
    void SetText(std::string text) override;
    void OnPointer(engine::PointerKind kind, engine::PointerEventData& data) override;

protected:
    void OnFirstFrame() override { ActiveText(); }
    void OnDisabled() override;
    void OnParentChanged() override;
    std::string GetOutputText(std::string_view text) override;
    void PopulateMesh(engine::UiMesh& mesh) override;

private:
    struct Placeholder {
        int firstVertex, atlasID;
        InlineManager::SpriteTagInfo sprite; // its corners around the middle of its foot
        base::Vec3 relativePos;
    };
    /// Of the window that it hangs in now; null while it knows that one, or hangs in none.
    InlineManager* NewManager() const;
    /// Goes over to the manager of its window, and takes its pictures out of the one before.
    void TakeNewManager();
    void AddLink(Output& output, std::string_view content);
    bool AddSprite(Output& output, std::string_view before, int atlasID, std::string_view tag);
    void CalcQuadInfo(engine::UiMesh& mesh);
    void Underline(engine::UiMesh& mesh) const;

    base::Ref<InlineManager> _InlineManager;
    bool isActivated = false;
    std::vector<Placeholder> _SpriteInfo;
};
