/*
 * Keeps used requests, controllers, loaders and instances for the next use: services take one with
 * Create and hand it back with Release.
 */
#pragma once

#include "common/pools/GeneralPool.h"
#include "resources/bundles/AssetsLoadManager.h"
#include "resources/bundles/ResourceInstance.h"
#include "resources/bundles/ResourceRequestManager.h"

namespace Com::Res {

/// The idle requests, loaders and instances of the resource services.
class ResourcePool : public Common::Singleton<ResourcePool, base::ResetStage::Resources> {
public:
    Common::GeneralPool<SpritRequestInstance> SpritRequestPool{30};
    Common::GeneralPool<SpritRequestController> SpritRequestControllerPool{30};
    Common::GeneralPool<RequestInstance> ResourceRequestPool{30};
    Common::GeneralPool<ResourceRequestController> ResourceRequestControllerPool{30};
    Common::GeneralPool<SingleAssetsLoader> SingleLoaderPool{30};
    // ResourceManager takes instances from here when a resource is first asked for, and returns
    // them after their listeners have been answered and ClearRes has run.
    Common::GeneralPool<ResourceInstance> ResourceInstancePool{50};

    /// The instances stay.
    void ClearPool() {
        SpritRequestPool.Clear();
        SpritRequestControllerPool.Clear();
        ResourceRequestPool.Clear();
        ResourceRequestControllerPool.Clear();
        SingleLoaderPool.Clear();
    }
};

} // namespace Com::Res
