/*
 * Turns the playing time of a clip into footfalls, and a footfall into a sound and a camera shake.
 * Trick compares the time with the mark of each foot and calls the delegate, while FootHandle is
 * the receiver that is registered with the role's animation as long as the role is shown. What is
 * heard and felt comes from a table row chosen by the role's data. Apart from that, four-footed
 * bodies are tilted by the normals of the ground in the late update.
 */
#include "world/body/RoleFootstep.h"

#include "common/framework/Man.h"
#include "engine/core/NodeMoves.h"
#include "engine/core/Time.h"
#include "engine/physics/Physics.h"
#include "media/sound/MediaManager.h"
#include "media/visuals/FootEffectConfig.h"
#include "render/camera/CamShake.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "world/body/RoleAnimation.h"
#include "world/body/RoleBody.h"
#include "world/roles/Role.h"
#include "world/roles/RoleDataElement.h"

using base::Quat;
using base::Vec3;

void RoleFootstepEffect::SetFootPoint(const std::vector<float>& right, const std::vector<float>& left) {
    base::At(sides, SideType::Right).times = right;
    base::At(sides, SideType::Left).times = left;
}

void RoleFootstepEffect::SetFootTrans(const Feet& right, const Feet& left) {
    base::At(sides, SideType::Right).feet = right;
    base::At(sides, SideType::Left).feet = left;
    // Trick indexes the flags by foot, so they must be resized whenever the feet change.
    Reset();
}

void RoleFootstepEffect::Reset() {
    for (Side& side : sides) side.touched.assign(side.feet.size(), false);
}

void RoleFootstepEffect::Trick(float time) {
    for (const SideType which : {SideType::Right, SideType::Left}) {
        Side& side = base::At(sides, which);
        // Lists of unequal length are cut to the shorter one: with 3 feet and 2 times the third
        // foot is never reported.
        for (std::size_t i = 0; i < std::min(side.feet.size(), side.times.size()); ++i) {
            // A time that jumps from 0.1 to 0.9 over marks at 0.3 and 0.8 reports both feet in the
            // same call.
            if (side.touched[i] || time < side.times[i]) continue;
            side.touched[i] = true;
            OnFootTouchGround(side.feet[i].Get(), which);
        }
    }
}

void RoleFootstep::OnSpwan() {
    keepOnGround = false;
    touchSound = 0;
    shakeRange = shakeTime = 0;
}

void RoleFootstep::SetTouchData(int footEffect) {
    const auto row = footEffect > 0 ? FootEffectConfig::Instance().GetData(footEffect) : nullptr;
    if (!row) return;
    touchSound = row->soundID;
    shakeRange = row->shakeRange;
    shakeTime = row->shakeTime;
}

void RoleFootstep::OnRender(bool bIsRender) {
    if (!bIsRender) return _Role->Animation().SetFootTouchHandle({});
    _Role->Animation().SetFootTouchHandle({this, &RoleFootstep::FootHandle});
    SetLateUpdate(true);
    SetTouchData(_Role->Data().LocalDatas()->FootEffect);
}

void RoleFootstep::OnBodyChanged() { keepOnGround = _Role->Body().Is4FootBody(); }

void RoleFootstep::OnUpdateBody(const RoleLocalData& localData) {
    SetTouchData(localData.FootEffect);
    if (!keepOnGround) _Role->SetRotationEuler({0, _Role->RotationEuler().y, 0});
}

void RoleFootstep::FootHandle(engine::Node* foot, SideType) {
    constexpr float RandomStrength = 0.5f;
    if (!RenderEnable() || !foot) return;
    if (auto* camera = CamerasManager::Current(); camera && shakeRange != 0)
        camera->Shake().StartShake(shakeRange, foot->Position(), shakeTime, RandomStrength, false);
    if (touchSound != 0) Man::Media()->PlaySimpleSound(SOUND_TYPE::FX, foot->Position(), touchSound, 1);
}

bool RoleFootstep::OnLateUpdate() {
    engine::Node* model = keepOnGround ? _Role->GetTrans() : nullptr;
    if (!model) return true;
    // The turn towards the ground can change the heading as well, so the yaw is kept here and put
    // back afterwards.
    const float yaw = model->EulerAngles().y;
    AdjustToGroundNormal(model, 0, _Role->GetTargetRadius());
    const Vec3 tilted = model->EulerAngles();
    model->SetEulerAngles({tilted.x, yaw, tilted.z});
    return true;
}

Vec3 RoleFootstep::AdjustToGroundNormal(engine::Node* node, float upCorrect, float radius) {
    constexpr int Probes = 6;
    constexpr float ProbeLength = 2.5f, BlendRate = 20, LeastTurn = 0.05f;
    if (!node) return {};
    Vec3 normals;
    for (int i = 0; i < Probes; ++i) {
        // The rays start 60 degrees apart on a circle, one unit above the node, and so reach 1.5
        // units below it.
        const Vec3 aside = Quat::AngleAxis(static_cast<float>(i) * 360 / Probes, Vec3::Up) * Vec3::Right * radius;
        normals +=
            engine::Physics::RayCast(node->Position() + Vec3::Up + aside, -Vec3::Up, ProbeLength, engine::GroundLayers)
                .normal;
    }
    const Vec3 up = node->Up(), target = (up + normals + Vec3::Up * upCorrect).Normalized();
    // The weight is capped at 1, so even a long frame turns no more than halfway; at 0.02 seconds
    // it is 0.4.
    const Vec3 next = (up + target * base::Clamp01(engine::Time::Delta() * BlendRate)).Normalized();
    // The threshold also keeps out parallel vectors, whose cross product has no direction to turn
    // about.
    if (const float angle = Angle(up, next); angle > LeastTurn)
        engine::Rotate(*node, Quat::AngleAxis(angle, Cross(up, next).Normalized()));
    return normals;
}
