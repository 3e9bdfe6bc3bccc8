#include "media/Register.h"
#include "media/effects/EffectConfig.h"
#include "media/effects/EffectObject.h"
#include "media/sound/SoundConfig.h"
#include "resources/Register.h"

void RegisterMedia() {
    using Classes = base::ClassRegistry;
    RegisterResources();

    Classes::Register<SoundPlayConfig>("SoundPlayConfig").Base<ILocalConfig>();
    Classes::Register<SoundPlayData>("SoundPlayData");
    Classes::Register<MusicPlayConfig>("MusicPlayConfig").Base<ILocalConfig>();
    Classes::Register<MusicData>("MusicData");

    Classes::Register<EffectObject>("EffectObject").Base<Com::Base::BaseKemoBehaviour>();
    Classes::Register<EffectConfig>("EffectConfig").Base<ILocalConfig>();
    Classes::Register<EffectData>("EffectData");
}
