/*
 * Both accessors hand out one shared instance from a static slot, so all callers read and change
 * the same settings.
 */
#include "engine/render/Lighting.h"

#include "base/Statics.h"

namespace engine {

RenderSettings& RenderSettings::Get() {
    static base::StaticSlot<RenderSettings, base::ResetStage::Engine> slot;
    return slot.Get();
}

Quality& Quality::Get() {
    static base::StaticSlot<Quality, base::ResetStage::Engine> slot;
    return slot.Get();
}

} // namespace engine
