/*
 * Draws a cover with a hole over the target and, apart from that, fades a dark image and a hint in
 * and out. RefreshScreen measures the hole and PopulateMesh builds the mesh from that measure, so
 * a target that moves needs another refresh before the drawn hole follows. TakesHit asks the
 * target itself and needs none. SetFadeColor reacts only to a change of state, and a timer hides
 * the graphics once they have faded.
 */
#include "ui/widgets/UAutoMask.h"

#include "base/Random.h"
#include "common/time/Timer.h"
#include "engine/device/Application.h"
#include "engine/device/Device.h"
#include "resources/storage/ServerConfig.h"

using namespace engine;

namespace {

/// So much more than the screen that no turn or change of its resolution shows an edge.
float Oversize(int pixels) {
    // At 1080 pixels, 8 times and 50 more make 8690.
    const int times = base::Random::Range(8, 10);
    return static_cast<float>(pixels * times + base::Random::Range(0, 100));
}

} // namespace

void UAutoMask::OnAdded() {
    const Node* parent = GetNode()->Parent();
    if (auto* scaler = parent ? parent->GetAbove<CanvasScaler>() : nullptr)
        scaler->screenMatchMode = CanvasScaler::Match::Expand;
    if (!_target) SetTarget(GetNode()->GetBelow<RectTransform>());
    if (Application::Get().isPlaying) InitFade();
}

void UAutoMask::SetTarget(RectTransform* target) {
    _target = target;
    RefreshScreen();
}

void UAutoMask::MatchScreen(bool isMatch) {
    _isMatch = isMatch;
    RefreshScreen();
}

void UAutoMask::RefreshScreen() {
    RectTransform& own = RectTransform::Of(*GetNode());
    // Sized before the target is measured, as the bounds are taken relative to this rectangle.
    own.SetSizeDelta({Oversize(Screen::Get().width), Oversize(Screen::Get().height)});
    std::tie(_targetMin, _targetMax) = _target ? own.BoundsOf(*_target->GetNode()) : std::pair<Vec3, Vec3>();
    SetVerticesDirty();
}

void UAutoMask::PopulateMesh(UiMesh& mesh) {
    if (_targetMin == Vec3::Zero && _targetMax == Vec3::Zero) return MaskableGraphic::PopulateMesh(mesh);
    const base::Rect& rect = GetRectTransform().GetRect();
    const float left = rect.x, right = rect.x + rect.width;
    const auto addCorners = [&](float x0, float x1, float bottom, float top) {
        for (const Vec2 corner : {Vec2{x0, top}, {x1, top}, {x1, bottom}, {x0, bottom}})
            mesh.vertices.push_back({{corner.x, corner.y, 0}, GetColor(), {}});
    };
    addCorners(left, right, rect.y, rect.y + rect.height);
    // Without a match the inner corners share the outer x, so the side pieces have no width and
    // the hole becomes a band.
    addCorners(_isMatch ? _targetMin.x : left, _isMatch ? _targetMax.x : right, _targetMin.y, _targetMax.y);
    // Corners 0 to 3 are the outer ones and 4 to 7 the inner, in the same order. Side 0 gives the
    // triangles 4, 0, 1 and 4, 1, 5; side 3 closes the ring with 7, 3, 0 and 7, 0, 4.
    for (int side = 0; side < 4; ++side) { // the ring between the two
        const int next = (side + 1) % 4;
        mesh.AddTriangle(side + 4, side, next);
        mesh.AddTriangle(side + 4, next, next + 4);
    }
}

// Touches pass only over the target itself, even where the drawn hole is a band. Without a target
// all are taken.
bool UAutoMask::TakesHit(Vec2 screenPoint, const Camera* camera) {
    return !_target || !_target->ContainsScreenPoint(screenPoint, camera);
}

void UAutoMask::InitFade() {
    _fadeColor.a = _tipsColor.a = 1;
    if (FadeImage) FadeImage->SetColor(_fadeColor);
    if (_Tips) _Tips->SetColor(_tipsColor);
    // _curFade begins as true, so this first call counts as a change and clears the opaque start.
    SetFadeColor(false);
}

void UAutoMask::ShowFade(bool show) {
    if (_Tips) _Tips->GetNode()->SetActive(show);
    if (FadeImage) FadeImage->GetNode()->SetActive(show);
}

void UAutoMask::SetFadeColor(bool fade) {
    constexpr float Dimmed = 0.8f, InSeconds = 2, OutSeconds = 1, HideSeconds = 1.5f;
    if (!FadeImage || std::exchange(_curFade, fade) == fade) return;
    // A hide still waiting from the last change would switch off the graphics that are now to
    // show.
    if (hideTimer_) hideTimer_->Cleanup();
    if (fade)
        ShowFade(true);
    else
        hideTimer_ = Utils::DelayTimer::Create(
            HideSeconds, Utils::Timer::OnTimer::Guarded(this, [this](Utils::Timer&) { ShowFade(false); }));

    const Screen& screen = Screen::Get();
    RectTransform::Of(*FadeImage->GetNode())
        .SetSizeDelta(Vec2{static_cast<float>(screen.width), static_cast<float>(screen.height)} * 2);
    const auto crossFade = [fade](Graphic& graphic, base::Color& color) {
        // Dimming starts from clear, then rises to 0.8 within 2 seconds.
        if (fade) graphic.CrossFadeAlpha(0, 0, true);
        color.a = fade ? Dimmed : 0;
        graphic.CrossFadeColor(color, fade ? InSeconds : OutSeconds, true, true);
    };
    crossFade(*FadeImage, _fadeColor);
    if (!_Tips) return;
    crossFade(*_Tips, _tipsColor);
    _Tips->SetText(fade ? ServerConfig::GetGameConfig("AUTO_MASK_TIPS", "省电模式中，轻触屏幕恢复。") : "");
}
