/*
 * Compares the distance of each object to the main camera with its cut distance, and calls the
 * object only when its visibility has to change.
 */
#include "presentation/objects/LodController.h"

#include "engine/core/Node.h"
#include "engine/render/Camera.h"

using Common::ILodObject;

namespace Engine {

void LodController::SetData(engine::Camera* main) { MainCamera = main; }

void LodController::SetEnableLOD(bool value) {
    // Only a change from on to off shows the objects; without it, hidden ones would stay hidden,
    // since OnUpdate then returns early.
    if (std::exchange(enable, value) && !value) ForEach([](ILodObject& object) { object.SetVisiable(true); });
}

void LodController::OnUpdate(float /*delta*/) {
    if (!enable || !MainCamera) return;
    const base::Vec3 camera = MainCamera->GetNode()->Position();
    ForEach([&](ILodObject& object) { CalculateLod(object, camera); });
}

void LodController::CalculateLod(ILodObject& lodObj, base::Vec3 camera) const {
    if (!lodObj.EnableLOD()) return;
    constexpr float ReturnShare = 0.9f;
    // A negative distance means the common one, and 0 means never hidden.
    const float cut = lodObj.CutDis() >= 0 ? lodObj.CutDis() : disMax;
    const bool isShown = lodObj.IsVisiable();
    // With a cut of 20 and a radius of 2, a shown object stays up to 22, but a hidden one returns
    // only at 20. The gap prevents flicker at the border.
    const bool show = cut == 0 || InRange(camera, isShown ? cut : cut * ReturnShare, lodObj);
    if (show != isShown) lodObj.SetVisiable(show);
}

bool LodController::InRange(base::Vec3 center, float r, const ILodObject& lodObj) {
    const float reach = r + lodObj.Radius();
    return (lodObj.Position() - center).SquaredLength() <= reach * reach;
}

} // namespace Engine
