/*
 * Keeps a list of running shakes and moves the camera's local position by their sum. Starting a
 * shake only stores it; each tick fades the stored shakes, drops those at 0 and moves the node
 * along a leg that they all share. A new leg is picked when the first shake starts and whenever
 * the last leg is completed. Once no shake is left, the node returns to its local origin.
 */
#include "render/camera/CamShake.h"

#include "base/Random.h"
#include "engine/core/Node.h"
#include "render/camera/GameCamera.h"
#include "render/camera/ShakeConfig.h"

using base::Vec3;
using engine::Ease;
using engine::EaseType;

namespace Engine::Camera {

namespace {

constexpr int NoShake = -1;

} // namespace

void ShakeInstance::Stop(float time) {
    if (time <= 0) currentRange = 0;
    length = time;
    // The fade starts from the range reached so far, so nothing jumps, and a shake without a
    // length gets one here.
    startRange = currentRange;
    timeCount = 0;
}

void ShakeInstance::Update(float delta) {
    if (currentRange <= 0 || length <= 0) return;
    timeCount += delta;
    currentRange = timeCount < length ? Ease(EaseType::easeOutSine, startRange, 0, timeCount / length) : 0;
}

int CamShake::StartShake(float range, Vec3 pos, float time, float randomStrength, EaseType /*fadeType*/) {
    if (!ComEnable() || !m_Controller->CameraTrans()) return NoShake;
    if (pos != Vec3::Zero) range *= FadeByDistance(pos);
    if (!(range > 0) || (time > 0 && range <= Range())) return NoShake;
    if (shakes.empty()) PickLeg();
    return shakes.emplace_back(CreatID(), range, time, randomStrength).ID;
}

int CamShake::StartShake(int id, Vec3 pos) {
    const ShakeData* data = id != 0 && ComEnable() ? ShakeConfig::Instance().GetData(id) : nullptr;
    if (!data) return NoShake;
    return StartShake(data->range, data->ignoreDis ? Vec3() : pos, data->time, data->randomStrength, data->fadeIn);
}

float CamShake::FadeByDistance(Vec3 pos) const {
    constexpr float minFadeRange = 3, maxFadeRange = 20;
    constexpr float Near = minFadeRange * minFadeRange, Far = maxFadeRange * maxFadeRange;
    const float squared = (pos - m_Controller->CameraFatherTrans()->Position()).SquaredLength();
    // Falls linearly with the squared distance: 1 up to 3 units, 0 from 20 on, and at 10 units 1 -
    // (100 - 9) / (400 - 9), about 0.77.
    return 1 - base::Clamp01((squared - Near) / (Far - Near));
}

int CamShake::CreatID() { return currentID = currentID < std::numeric_limits<int>::max() - 1 ? currentID + 1 : 0; }

void CamShake::StopShake(int id, float time) {
    const auto shake = std::ranges::find(shakes, id, &ShakeInstance::ID);
    if (id > 0 && shake != shakes.end()) shake->Stop(time);
}

void CamShake::StopAllShake() {
    shakes.clear();
    if (engine::Node* node = m_Controller->CameraTrans()) node->SetLocalPosition({});
}

void CamShake::OnComEnable(bool enable) {
    if (!enable) StopAllShake();
}

float CamShake::Range() const {
    float sum = 0;
    for (const ShakeInstance& shake : shakes) sum += shake.Range();
    return base::Clamp(sum, 0, maxRange);
}

void CamShake::PickLeg() {
    float strength = 0;
    for (const ShakeInstance& shake : shakes) strength += shake.Strength() / static_cast<float>(shakes.size());
    const float range = Range();
    startPos = m_Controller->CameraTrans()->LocalPosition();
    // The height changes sides with each leg. With a range of 2 and strengths of 0.5 and 0.1, the
    // mean is 0.3, so x lies within 0.6 of the centre and y is 2 or -2.
    targetPos = {base::Random::Range(-range * strength, range * strength), targetPos.y >= 0 ? -range : range, 0};
    timeCount = 0;
}

void CamShake::OnTick(float delta) {
    if (shakes.empty()) return;
    for (ShakeInstance& shake : shakes) shake.Update(delta);
    std::erase_if(shakes, [](const ShakeInstance& shake) { return shake.Range() <= 0; });
    if (shakes.empty() || !m_Controller->CameraTrans()) return StopAllShake();

    timeCount += delta;
    const float progress = timeCount < lengthTime ? Ease(moveEaseType, 0, 1, timeCount / lengthTime) : 1;
    const Vec3 position = startPos * (1 - progress) + targetPos * progress;
    m_Controller->CameraTrans()->SetLocalPosition(position);
    // At a progress of 1 the position is exactly the target, so this comparison holds.
    if (position == targetPos) PickLeg();
}

} // namespace Engine::Camera
