/*
 * Enters the source, listener and both reverb components into the class registry under fixed
 * names, each with Component as its base, as in the header.
 */
#include "base/ClassRegistry.h"
#include "engine/Register.h"
#include "engine/playback/Audio.h"

namespace engine {

void RegisterAudio() {
    using Classes = base::ClassRegistry;
    Classes::Register<AudioSource>("engine.AudioSource").Base<Component>();
    Classes::Register<AudioListener>("engine.AudioListener").Base<Component>();
    Classes::Register<ReverbFilter>("engine.ReverbFilter").Base<Component>();
    Classes::Register<ReverbZone>("engine.ReverbZone").Base<Component>();
}

} // namespace engine
