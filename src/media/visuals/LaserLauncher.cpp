/*
 * Draws a line whose end colour and end point move to their targets, each in its own time. The
 * setters store values and restart the clock, OnFirstFrame adds the renderer and asks for the
 * material, and OnFrame moves the line until both times are over. Then the callback runs, and the
 * node is destroyed if that was asked for.
 */
#include "media/visuals/LaserLauncher.h"

#include "engine/core/Node.h"
#include "engine/core/Time.h"
#include "engine/render/Renderer.h"
#include "resources/bundles/ResourceManager.h"

LaserLauncher* LaserLauncher::CreateLaser(base::Delegate<void()> callBack, int matId, bool autoDestory) {
    auto* laser = engine::Node::Create("LaserLauncher")->Add<LaserLauncher>();
    laser->callBack = std::move(callBack);
    laser->laserMaterailId = matId;
    laser->isAutoDestory = autoDestory;
    return laser;
}

void LaserLauncher::SetWidth(float _startWidth, float _endWidth) {
    startWidth = _startWidth;
    endWidth = _endWidth;
    // Before the first frame there is no renderer; OnFirstFrame calls this again with the stored
    // widths.
    if (!lineRenderer) return;
    lineRenderer->startWidth = startWidth;
    lineRenderer->endWidth = endWidth;
}

void LaserLauncher::SetColor(base::Color start, base::Color end, bool fade, float delay) {
    startColor = start;
    endColor = end;
    colorFadeTime = delay;
    Restart(fade);
}

void LaserLauncher::SetPositon(base::Vec3 start, base::Vec3 end, bool fade, float delay) {
    startPos = start;
    endPos = end;
    posFadeTime = delay;
    Restart(fade);
}

// Colour and position share this clock and mark, so the later of SetColor and SetPositon restarts
// both and decides whether there is a fade.
void LaserLauncher::Restart(bool fade) {
    isFade = fade;
    lastTime = engine::Time::Now();
}

void LaserLauncher::AutoDestory(float delay) { engine::Destroy(GetNode(), delay); }

void LaserLauncher::OnFirstFrame() {
    lineRenderer = GetNode()->Add<engine::LineRenderer>();
    SetWidth(startWidth, endWidth);
    // Starts the clock anew, so that the time before the renderer existed doesn't shorten the
    // fade.
    if (isFade) Restart(true);
    Com::Res::ResourceManager::Instance().StartLoad(laserMaterailId, 0, this);
}

void LaserLauncher::OnResourceLoaded(int, engine::Object* res, int, const base::Variant&) {
    if (lineRenderer) lineRenderer->SetSharedMaterial(dynamic_cast<engine::Material*>(res));
}

void LaserLauncher::OnFrame() {
    if (!lineRenderer || !isFade || !lastTime) return;
    const float elapsed = engine::Time::Now() - *lastTime;
    // With 1 second for the colour and 2 for the position, the colour stops changing after 1, and
    // the end comes after 2.
    if (elapsed > colorFadeTime && elapsed > posFadeTime) {
        constexpr float Afterglow = 0.5f; // seconds
        // An empty lastTime makes later frames return early, so the end comes once for each
        // restart.
        lastTime.reset();
        if (isAutoDestory) AutoDestory(Afterglow);
        // The callback is taken out before it runs, so a restart doesn't bring it again. It comes
        // last because it may destroy the laser.
        return std::exchange(callBack, nullptr)();
    }
    // An elapsed time below the limit means that the limit is above 0, so the division holds for a
    // time of 0 as well.
    if (elapsed < colorFadeTime) {
        lineRenderer->startColor = startColor;
        lineRenderer->endColor = Lerp(startColor, endColor, elapsed / colorFadeTime);
    }
    if (elapsed < posFadeTime) {
        lineRenderer->SetPoint(0, startPos);
        lineRenderer->SetPoint(1, Slerp(startPos, endPos, elapsed / posFadeTime));
    }
}
