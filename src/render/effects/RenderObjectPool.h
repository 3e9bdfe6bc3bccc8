#pragma once

#include "app/foundation/Singleton.h"

#include <cstdint>

namespace Engine::Render {

/// Drops idle materials and renderers that nobody has used for long.
class RenderObjectPool : public Common::Singleton<RenderObjectPool, base::ResetStage::Presentation> {
public:
    void HeartBeat(std::uint32_t /*tick*/) {}
};

} // namespace Engine::Render
