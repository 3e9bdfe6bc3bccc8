/*
 * Animates one pooled number from its appearance to its return. Two motions are kept apart: Place
 * puts the whole widget over its anchor in the world in each frame, while the throw and the growth
 * act on moveTrans inside it. OnFrame drives both, counts the life, fades the text near the end
 * and finally calls DestroyUI. Spwan puts back what the last use changed, so text, colour, anchor
 * and offset have to be set after it.
 */
#include "ui/hud/HitNum.h"

#include "app/boot/AppFacade.h"
#include "base/Random.h"
#include "common/framework/Man.h"
#include "engine/canvas/CanvasText.h"
#include "engine/core/Time.h"
#include "engine/render/Camera.h"
#include "presentation/avatar/CsAvatar.h"
#include "presentation/stages/WorldAccess.h"
#include "render/camera/CameraManager.h"
#include "ui/panels/UICamera.h"
#include "world/body/RoleBody.h"
#include "world/roles/RoleManager.h"

using namespace engine;

namespace {

/// None when the character or role has gone.
std::optional<Vec3> HeadOf(std::uint32_t id) {
    // Characters and roles are separate populations: on a server map the id names a character,
    // elsewhere a role.
    if (Client::IsServerMap()) {
        const Client::Character* character = Client::FindChar(id);
        const auto* avatar = character ? character->GetAvatar() : nullptr;
        return avatar ? std::optional(avatar->HeadPosition()) : std::nullopt;
    }
    const Role* role = Client::FindRole(id);
    return role ? std::optional(role->Body().HeadPosition()) : std::nullopt;
}

/// For what is behind the camera: it has an image, too, as if it were in front.
constexpr Vec3 OutOfSight{-30000, -30000, -30000};

// A phase of no length counts as finished, which also avoids a division by zero. Otherwise 0.05 of
// 0.1 seconds gives 0.5, and the result stays at 1 after the end.
float Share(float time, float whole) { return whole > 0 ? std::min(time / whole, 1.0f) : 1; }

} // namespace

void HitNum::SetNum(const std::string& text) {
    if (numText) numText->SetText(text);
}

void HitNum::SetGradientColor(base::Color bottom, base::Color top) {
    if (numText) numText->SetGradient(bottom, top);
}

void HitNum::SetAlpha(float alpha) {
    if (!numText) return;
    base::Color color = numText->GetColor();
    color.a = alpha;
    numText->SetColor(color);
}

void HitNum::SetWorldPos(float x, float y, float z) {
    startWorldPos = {x, y, z};
    Place();
}

void HitNum::SetConnectObjectID(std::uint32_t targetID, bool follow) {
    followTargetID = targetID;
    followTarget = follow;
    // One that doesn't follow stays where the head is now, and not where the number was in its last use.
    if (!follow && targetID != 0) startWorldPos = HeadOf(targetID).value_or(startWorldPos);
    Place();
}

void HitNum::SetLayer(int layer) {
    if (!moveTrans) return;
    const Vec3 place = moveTrans->GetNode()->LocalPosition();
    // The sign is turned because nearer means a smaller z: layer 7 is clamped to 5 and becomes z
    // -5.
    moveTrans->GetNode()->SetLocalPosition({place.x, place.y, static_cast<float>(-std::clamp(layer, -5, 5))});
}

void HitNum::InitSpeed() {
    randomHSpeed = base::Random::Range(-hSpeed, hSpeed);
    currentVSpeed = vSpeed;
}

void HitNum::OnAdded() {
    BaseUI::OnAdded();
    InitSpeed();
    // Spwan and UpdateCrit multiply this size, so a reused number does not start from the scale at
    // which its last use stopped.
    if (moveTrans) startScale = moveTrans->GetNode()->LocalScale().x;
}

void HitNum::Spwan() {
    BaseUI::Spwan();
    SetAlpha(1);
    SetNum({});
    if (moveTrans) {
        moveTrans->GetNode()->SetLocalPosition({});
        moveTrans->GetNode()->SetLocalScale(Vec3::One * startScale);
    }
    InitSpeed();
    lifeTimeCount = fadeTimeCount = 0;
    followTarget = crit = false;
    critState = CRIT_STATE::START;
    posOffset = {};
}

void HitNum::Recycle() {
    BaseUI::Recycle();
    followTargetID = 0;
}

// Without an anchor the widget keeps its last place on the canvas. That happens when a followed
// target has gone, or when following is on with id 0.
void HitNum::Place() {
    const std::optional<Vec3> anchor = !followTarget    ? startWorldPos
                                       : followTargetID ? HeadOf(followTargetID)
                                                        : std::nullopt;
    const CameraManager* cameras = AppFacade::Instance().CameraMgr();
    if (!anchor || !cameras || !Trans) return;
    const Camera* eye = cameras->gameCamera->camera.Get();
    if (eye && eye->WorldToScreen(*anchor).z < 0) return Trans->SetAnchoredPosition3D(OutOfSight);
    const Vec2 point = cameras->WorldToUIPoint(*anchor) + posOffset;
    Trans->SetAnchoredPosition3D({point.x, point.y, 0});
}

// The states fall through, so one long frame can pass several. With the default times and a delta
// of 0.1, growing ends at once and the same delta already brings shrinking to 0.1 / 0.2, half way.
void HitNum::UpdateCrit(float delta) {
    const auto resize = [this](float size) { moveTrans->GetNode()->SetLocalScale(Vec3::One * (size * startScale)); };
    if (critState == CRIT_STATE::START) {
        critTimeCount = 0;
        // The peak is chosen in the first frame after Spwan; a later SetCrit no longer changes it.
        maxScale = crit ? critScale : scale;
        critState = CRIT_STATE::SCALE_IN;
    }
    if (critState == CRIT_STATE::SCALE_IN) {
        const float t = Share(critTimeCount += delta, scaleTime);
        resize(base::Lerp(1, maxScale, t));
        if (t < 1) return;
        critTimeCount = 0;
        critState = CRIT_STATE::SCALE_DE;
    }
    if (critState == CRIT_STATE::SCALE_DE) {
        const float t = Share(critTimeCount += delta, scaleOutTime);
        resize(Ease(scaleEaseType, maxScale, 1, t));
        if (t == 1) critState = CRIT_STATE::END;
    }
}

void HitNum::OnFrame() {
    constexpr float Opaque = 0.6f; // of its life
    const float delta = Time::Delta();
    Place();
    if (moveTrans) {
        UpdateCrit(delta);
        Node& moving = *moveTrans->GetNode();
        // The throw adds up in the local position of moveTrans, so Place, which sets Trans, does
        // not wipe it out.
        moving.SetLocalPosition(moving.LocalPosition() + Vec3{randomHSpeed, currentVSpeed, 0} * delta);
        // With the default speed and gravity of 50 the rise comes to a stop after one second, the
        // default life.
        currentVSpeed -= gravity * delta;
    }
    lifeTimeCount += delta;
    // With a life of 1 the text is opaque until 0.6 and then fades over the remaining 0.4.
    if (lifeTimeCount >= Opaque * numLife)
        SetAlpha(Ease(alphaEaseType, 1, 0, Share(fadeTimeCount += delta, (1 - Opaque) * numLife)));
    if (lifeTimeCount >= numLife) DestroyUI();
}
