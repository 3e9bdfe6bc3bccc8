#pragma once

#include "engine/physics/Collider.h"

/// Lists the colliders that make up the area of an effect or of an object of the scene.
class ColliderArea final : public engine::Component {
public:
    std::vector<base::Ref<engine::Collider>> colliders;
    int ID = 0;
    bool useAsAssets = false;

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("colliders", colliders);
        v("ID", ID);
        v("useAsAssets", useAsAssets);
    }
};
