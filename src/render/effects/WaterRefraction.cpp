/*
 * Hooks one screen copy into the main camera's work after the opaque things and publishes it as a
 * global texture. The state is shared: whichever instance renders first builds the copy, and the
 * last one destroyed takes it down.
 */
#include "render/effects/WaterRefraction.h"

#include "base/Statics.h"
#include "engine/render/Camera.h"
#include "engine/render/Graphics.h"

namespace {

struct ScreenCopy {
    base::Ref<engine::CommandBuffer> m_Buf;
    base::Ref<engine::Camera> camera; // that has it
    int m_UseCount = 0;
    bool m_EnableRefraction = true;

    void Clear() {
        // The buffer must leave the camera's list before the next line nulls m_Buf, which is the
        // key for finding it there.
        if (camera) std::erase(camera->afterOpaque, m_Buf);
        engine::Destroy(std::exchange(m_Buf, nullptr));
        camera = nullptr;
    }
};

base::StaticSlot<ScreenCopy, base::ResetStage::Base> shared;

} // namespace

void WaterRefraction::EnableWaterRefraction(bool enable) {
    if (!enable) shared.Get().Clear();
    shared.Get().m_EnableRefraction = enable;
}

bool WaterRefraction::IsEnabled() { return shared.Get().m_EnableRefraction; }

void WaterRefraction::OnAdded() { ++shared.Get().m_UseCount; }

void WaterRefraction::OnDestroyed() {
    if (--shared.Get().m_UseCount < 1) shared.Get().Clear();
}

void WaterRefraction::OnWillRender() {
    ScreenCopy& copy = shared.Get();
    if (!copy.m_EnableRefraction || copy.camera) return;
    copy.Clear(); // its camera may have gone
    copy.camera = engine::Camera::Main();
    // Without a main camera no buffer is made, so the next render tries again.
    if (!copy.camera) return;

    using Step = engine::CommandBuffer::Step;
    const engine::NameId screen = "_FullScreenTex";
    copy.m_Buf = engine::NewAsset<engine::CommandBuffer>();
    // The temporary must be taken before the copy can fill it, and filled before it is published
    // to shaders.
    copy.m_Buf->commands = {{Step::TakeTemporary, screen},
                            {Step::CopyScreen, screen},
                            {Step::SetGlobalTexture, screen, "_GrabWaterTexture"}};
    copy.camera->afterOpaque.push_back(copy.m_Buf);
}
