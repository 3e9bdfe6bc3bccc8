/*
 * Keeps the single Application in a slot of the Base reset stage.
 */
#include "engine/device/Application.h"

#include "base/Statics.h"

namespace engine {

Application& Application::Get() {
    static base::StaticSlot<Application, base::ResetStage::Base> slot;
    return slot.Get();
}

} // namespace engine
