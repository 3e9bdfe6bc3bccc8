/*
 * Keeps the list of enabled cameras, runs their image effects in the render stage of each frame,
 * and converts between world, viewport and screen points. Cameras enter and leave the list as they
 * are switched on and off. The conversions all rest on HalfSizeAt and PixelSize, so points, rays
 * and the projection matrix agree on the same view.
 */
#include "engine/render/Camera.h"

#include "base/Log.h"
#include "base/Numbers.h"
#include "base/Statics.h"
#include "engine/core/FrameLoop.h"
#include "engine/core/Node.h"
#include "engine/device/Device.h"
#include "engine/render/Graphics.h"

namespace engine {

namespace {

/// The enabled cameras. In each frame they draw in order of their depth.
class Cameras {
public:
    Cameras() { Frame::Join(FrameStage::Render, {this, &Cameras::Render}); }
    std::vector<Camera*> enabled;

private:
    void Render() {
        if (enabled.empty()) return;
        FrameLoop::Get().lists[4].Run(&Component::OnWillRender, "OnWillRender");
        // Built after OnWillRender, whose handlers may switch cameras. The references let the loop
        // below notice a camera that an effect has destroyed or disabled.
        ordered_.clear();
        for (Camera* camera : enabled) { // by hand, since a stable sort allocates
            const auto isLater = [=](const Ref<Camera>& other) { return other->depth > camera->depth; };
            // Goes before the first camera of greater depth, so equal depths keep the order of
            // enabling: depths 1, 0, 1 come out as second, first, third.
            ordered_.insert(std::find_if(ordered_.begin(), ordered_.end(), isLater), camera);
        }
        for (const Ref<Camera>& camera : ordered_)
            if (camera && camera->IsActiveAndEnabled()) RunImageEffects(*camera);
    }

    void RunImageEffects(Camera& camera) {
        // Collected before any effect runs, so that an effect may change the node's components
        // without disturbing the loop.
        effects_.clear();
        for (Component* component : camera.GetNode()->Components())
            if (dynamic_cast<ImageEffect*>(component) && component->IsActiveAndEnabled()) effects_.push_back(component);
        if (effects_.empty()) return;

        const Vec2 size = camera.PixelSize();
        const auto take = [&] { return RenderTexture::Temporary(base::ToInt32(size.x), base::ToInt32(size.y), 24); };
        RenderTexture* source = take();
        for (std::size_t i = 0; i < effects_.size(); ++i) {
            auto* effect = dynamic_cast<ImageEffect*>(effects_[i].Get());
            if (!effect) continue;
            const bool last = i + 1 == effects_.size();
            // Each effect reads what the one before it wrote, and the last writes to the camera's
            // target, null for the screen. At most two temporary textures are held at once.
            RenderTexture* target = last ? camera.target.Get() : take();
            base::Guard("OnRenderImage", [&] { effect->OnRenderImage(*source, target); });
            RenderTexture::GiveBack(source);
            source = last ? nullptr : target;
        }
        // Still holds a texture only when the last effect vanished during the loop.
        RenderTexture::GiveBack(source);
    }

    std::vector<Ref<Camera>> ordered_;
    std::vector<Ref<Component>> effects_;
};

base::StaticSlot<Cameras, base::ResetStage::Engine> cameras;

} // namespace

void Camera::OnEnabled() { cameras.Get().enabled.push_back(this); }
// The list holds plain pointers, so a camera has to leave it here before it goes away.
void Camera::OnDisabled() { std::erase(cameras.Get().enabled, this); }

Camera* Camera::Main() {
    for (Camera* camera : cameras.Get().enabled)
        if (camera->GetNode()->Tag() == "MainCamera") return camera;
    return nullptr;
}

Vec2 Camera::PixelSize() const {
    if (target) return {static_cast<float>(target->width), static_cast<float>(target->height)};
    const Screen& screen = Screen::Get();
    return {static_cast<float>(screen.width), static_cast<float>(screen.height)};
}

float Camera::Aspect() const {
    const Vec2 size = PixelSize();
    return aspect > 0 ? aspect : size.y > 0 ? size.x / size.y : 1;
}

Vec2 Camera::HalfSizeAt(float distance) const {
    // At 60 degrees and distance 10 the half height is about 5.77; an orthographic view has the
    // same size at every distance. Negative distances give negative sizes, which mirrors points
    // behind a perspective camera.
    const float height = orthographic ? orthographicSize : distance * std::tan(fieldOfView * base::DegToRad / 2);
    return {height * Aspect(), height};
}

Vec3 Camera::WorldToViewport(Vec3 point) const {
    const Vec3 seen = GetNode()->InverseTransformDirection(point - GetNode()->Position());
    const Vec2 half = HalfSizeAt(seen.z);
    if (half.x == 0 || half.y == 0) return {0.5f, 0.5f, seen.z}; // in the camera itself
    // With a half width of 5, a point 2.5 to the right lands at 0.75.
    return {seen.x / half.x / 2 + 0.5f, seen.y / half.y / 2 + 0.5f, seen.z};
}

Vec3 Camera::ViewportToWorld(Vec3 point) const {
    const Vec2 half = HalfSizeAt(point.z);
    return GetNode()->Position() +
           GetNode()->TransformDirection({(point.x * 2 - 1) * half.x, (point.y * 2 - 1) * half.y, point.z});
}

base::Ray Camera::ViewportRay(Vec2 point) const {
    // A zero half size leaves only the forward part, so orthographic rays are parallel; the others
    // fan out through the view at distance 1.
    const Vec2 half = orthographic ? Vec2() : HalfSizeAt(1);
    const Vec3 direction{(point.x * 2 - 1) * half.x, (point.y * 2 - 1) * half.y, 1};
    return {ViewportToWorld({point.x, point.y, nearPlane}), GetNode()->TransformDirection(direction.Normalized())};
}

base::Ray Camera::ScreenRay(Vec2 point) const {
    const Vec3 viewport = ToViewport({point.x, point.y, 0});
    return ViewportRay({viewport.x, viewport.y});
}

Vec3 Camera::ToViewport(Vec3 screen) const {
    const Vec2 size = PixelSize();
    // The lower bound of 1 avoids dividing by zero on an empty target.
    return {screen.x / std::max(size.x, 1.0f), screen.y / std::max(size.y, 1.0f), screen.z};
}

Vec3 Camera::FromViewport(Vec3 viewport) const {
    const Vec2 size = PixelSize();
    return {viewport.x * size.x, viewport.y * size.y, viewport.z};
}

Matrix Camera::ViewMatrix() const {
    Matrix backward;
    backward(2, 2) = -1;
    // The inverse pose brings the world into the node's space, without its scale; the flip then
    // turns forward from +z to -z.
    return backward * Matrix::Pose(GetNode()->Position(), GetNode()->Rotation()).Inverse();
}

Matrix Camera::ProjectionMatrix() const {
    const Vec2 half = HalfSizeAt(1);
    const float depthRange = farPlane - nearPlane;
    Matrix result;
    result(0, 0) = 1 / half.x;
    result(1, 1) = 1 / half.y;
    if (orthographic) {
        result(2, 2) = -2 / depthRange;
        result(2, 3) = -(farPlane + nearPlane) / depthRange;
    } else {
        // Together with w = -z from the row below, this maps the near plane to -1 and the far
        // plane to 1.
        result(2, 2) = -(farPlane + nearPlane) / depthRange;
        result(2, 3) = -2 * farPlane * nearPlane / depthRange;
        result(3, 2) = -1;
        result(3, 3) = 0;
    }
    return result;
}

} // namespace engine
