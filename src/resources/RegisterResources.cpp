#include "app/foundation/Register.h"
#include "engine/Assets.h"
#include "media/effects/EffectConfig.h"
#include "media/effects/EffectObject.h"
#include "media/sound/SoundConfig.h"
#include "render/camera/CameraManager.h"
#include "resources/Register.h"
#include "resources/bundles/OtherConfig.h"
#include "resources/bundles/ResCacheManager.h"
#include "resources/bundles/ResManager.h"
#include "resources/storage/Loader.h"
#include "world/config/Register.h"

namespace {

/// Some packages carry it in their first scene. Nobody asks for it.
class iOSConfig final : public Com::Base::BaseKemoBehaviour {
public:
    base::Ref<engine::TextAsset> Platform;

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("Platform", Platform);
    }
};

} // namespace

void RegisterResources() {
    using Classes = base::ClassRegistry;
    using Com::Base::BaseKemoBehaviour;
    Common::RegisterFoundation();
    RegisterWorldConfig();

    Classes::Register<Com::Res::Loader>("Com.Res.Loader").Base<BaseKemoBehaviour>();
    Classes::Register<ResManager>("ResManager")
        .Base<BaseKemoBehaviour>()
        .Operation("DeleteObject", &ResManager::DeleteObject);
    Classes::Register<ResCacheManager>("ResCacheManager").Base<BaseKemoBehaviour>();
    Classes::Register<CameraManager>("CameraManager").Base<BaseKemoBehaviour>();
    Classes::Register<EffectObject>("EffectObject").Base<BaseKemoBehaviour>();
    Classes::Register<iOSConfig>("iOSConfig").Base<BaseKemoBehaviour>();

    Classes::Register<OtherConfig>("OtherConfig").Base<ILocalConfig>();
    Classes::Register<SoundPlayConfig>("SoundPlayConfig").Base<ILocalConfig>();
    Classes::Register<SoundPlayData>("SoundPlayData");
    Classes::Register<MusicPlayConfig>("MusicPlayConfig").Base<ILocalConfig>();
    Classes::Register<MusicData>("MusicData");
    Classes::Register<EffectConfig>("EffectConfig").Base<ILocalConfig>();
    Classes::Register<EffectData>("EffectData");
}
