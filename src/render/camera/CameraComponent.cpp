/*
 * Holds the switches shared by all camera components and the sum of offsets that several parties
 * set. A party gets a share from VectorSum, and setting that share calls back into the sum, which
 * adds up all shares and passes on the total.
 */
#include "render/camera/CameraComponent.h"

#include "base/Statics.h"
#include "common/pools/GeneralPool.h"

namespace Engine::Camera {

namespace {

Common::GeneralPool<VectorInstance>& Pool() {
    static base::StaticSlot<Common::GeneralPool<VectorInstance>, base::ResetStage::Presentation> pool;
    return pool.Get(10);
}

} // namespace

void CameraComponent::Active() {
    if (!std::exchange(m_Active, true)) OnActive();
}

void CameraComponent::DeActive() {
    if (std::exchange(m_Active, false)) OnDeactive();
}

void CameraComponent::EnableComponent(bool enable) {
    // The hook runs before the flag changes, so ComEnable still gives the old value inside it.
    if (enable != m_ComponentEnable) OnComEnable(enable);
    m_ComponentEnable = enable;
}

void VectorInstance::SetVec(base::Vec3 v) {
    // The new value must be stored before the report, because the sum reads it back from the
    // share.
    const base::Vec3 old = std::exchange(m_Dis, v);
    if (ForceSet || v != old) OnDisChange(v, old);
}

VectorInstance* VectorSum::Creat() {
    VectorInstance* share = shares_.emplace_back(Pool().Create()).get();
    share->OnDisChange = {this, &VectorSum::OnChange};
    return share;
}

void VectorSum::Destroy(VectorInstance*& ins) {
    const auto found = std::ranges::find(shares_, ins, &std::unique_ptr<VectorInstance>::get);
    if (found == shares_.end()) return;
    Pool().Release(std::move(*found));
    shares_.erase(found);
    ins = nullptr;
}

void VectorSum::OnChange(base::Vec3 /*current*/, base::Vec3 /*old*/) {
    base::Vec3 sum; // added up anew: a running sum would drift in hours of play
    for (const auto& share : shares_) sum += share->CurrentDis();
    apply_(sum);
}

} // namespace Engine::Camera
