/*
 * Enters the resource loaders, the resource manager and a configuration table in the class
 * registry under their names, after calling the registrations of the foundation and the world
 * configuration.
 */
#include "common/Register.h"
#include "engine/assets/Assets.h"
#include "resources/Register.h"
#include "resources/bundles/ResManager.h"
#include "resources/storage/Loader.h"
#include "resources/tables/OtherConfig.h"
#include "resources/tables/Register.h"

namespace {

/// Some packages carry it in their first scene. Nobody asks for it.
class iOSConfig final : public Com::Base::BaseKemoBehaviour {
public:
    base::Ref<engine::TextAsset> Platform;

    template<class V>
    void Fields(V& v) {
        // The inherited fields are visited before its own.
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
    // The operation makes DeleteObject available under its name too.
    Classes::Register<ResManager>("ResManager")
        .Base<BaseKemoBehaviour>()
        .Operation("DeleteObject", &ResManager::DeleteObject);
    Classes::Register<iOSConfig>("iOSConfig").Base<BaseKemoBehaviour>();

    // Unlike the classes above, this one has ILocalConfig as its base, not the behaviour class.
    Classes::Register<OtherConfig>("OtherConfig").Base<ILocalConfig>();
}
