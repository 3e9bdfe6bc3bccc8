#pragma once

#include "common/objects/BaseKemoBehaviour.h"
#include "engine/render/Camera.h"

/// Gives the game camera the camera that draws the sky of a map; makes one where the map has none.
class SkyCamera final : public Com::Base::BaseKemoBehaviour {
public:
    base::Ref<engine::Camera> skyCamera;

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("skyCamera", skyCamera);
    }

private:
    void OnAdded() override;
};
