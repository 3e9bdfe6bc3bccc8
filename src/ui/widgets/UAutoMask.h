#pragma once

#include "engine/canvas/CanvasText.h"

#include <memory>

namespace Utils {
class DelayTimer;
}

/// Covers the screen, and takes its touches, except for a hole over its target. It also dims the screen while power is
/// being saved.
class UAutoMask final : public engine::MaskableGraphic, public engine::RaycastFilter {
public:
    base::Ref<engine::Image> FadeImage;
    base::Ref<engine::TextGraphic> _Tips;

    void SetTarget(engine::RectTransform* target);
    void RefreshScreen();
    /// Else the hole is a band over the whole width.
    void MatchScreen(bool isMatch);
    void SetFadeColor(bool fade);
    void InitFade();

    bool TakesHit(base::Vec2 screenPoint, const engine::Camera* camera) override;

    template<class V>
    void Fields(V& v) {
        MaskableGraphic::Fields(v);
        v("_target", _target);
        v("FadeImage", FadeImage);
        v("_Tips", _Tips);
        v("_fadeColor", _fadeColor);
        v("_tipsColor", _tipsColor);
    }

protected:
    void OnAdded() override;
    void OnFirstFrame() override { RefreshScreen(); }
    void PopulateMesh(engine::UiMesh& mesh) override;

private:
    void ShowFade(bool show);

    base::Ref<engine::RectTransform> _target;
    base::Vec3 _targetMin, _targetMax; // the hole; both zero for none
    bool _isMatch = false;
    bool _curFade = true;
    base::Color _fadeColor{0, 0, 0, 1}, _tipsColor{168 / 255.0f, 186 / 255.0f, 201 / 255.0f, 1};
    std::shared_ptr<Utils::DelayTimer> hideTimer_;
};
