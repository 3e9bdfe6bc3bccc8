#pragma once

#include "common/objects/Singleton.h"

#include <cstdint>

namespace Engine::Render {

/// Stand-in: drops idle materials and renderers that nobody has used for long.
class RenderObjectPool : public Common::Singleton<RenderObjectPool, base::ResetStage::Presentation> {
public:
    void HeartBeat(std::uint32_t /*tick*/) {}
};

} // namespace Engine::Render
