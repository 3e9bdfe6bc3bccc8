#pragma once

#include "engine/core/Component.h"

/// A barrier of a scene, which shows one effect while it is enabled and another after that.
class BlockComponent final : public engine::Component {
public:
    int OpenEffectId = 0, CloseEffectId = 0;
    base::Vec3 BlockPos, BlockRot;

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("OpenEffectId", OpenEffectId);
        v("CloseEffectId", CloseEffectId);
        v("BlockPos", BlockPos);
        v("BlockRot", BlockRot);
    }

private:
    void OnEnabled() override;
    /// While its map loads there are no effects yet.
    void OnFirstFrame() override;
    void OnDisabled() override;
    void Show(int effectId);

    int shown_ = -1; // the unique id of the effect
};
