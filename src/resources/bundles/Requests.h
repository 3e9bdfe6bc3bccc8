#pragma once

#include "base/Delegate.h"
#include "base/Variant.h"

namespace engine {
class Image;
class Object;
class Sprite;
} // namespace engine

// How those who asked for a resource hear of it: on the main thread, at most once, maybe inside the call that asked.
// What could not be loaded is null.

namespace Com::Res {

class BaseAssetsLoader;

enum class RES_MAX_LOAD_TYPE { NORMAL = 0, UI = 1, NUM = 2 };

class IResourceLoadEvent {
public:
    virtual ~IResourceLoadEvent() = default;
    virtual base::Life Life() const = 0;
    virtual void OnResourceLoaded(int type, engine::Object* res, int resID, const base::Variant& par) = 0;
};

/// The id is 0 when the resource could not be loaded.
class IResourceRequestEvent {
public:
    virtual ~IResourceRequestEvent() = default;
    virtual base::Life Life() const = 0;
    virtual void OnResourcePrepare(BaseAssetsLoader* loader, int type, int resID, const base::Variant& par) = 0;
};

class IResourceRequestObject {
public:
    virtual ~IResourceRequestObject() = default;
    virtual base::Life Life() const = 0;
    virtual void OnGetResource(int type, int resID, engine::Object* res, const base::Variant& par) = 0;
};

// The first two for callers that are no listener themselves.
using ResourceLoadTempData = base::Delegate<void(engine::Object* res, int resID, const base::Variant& par)>;
using ResourceRequestTempData = base::Delegate<void(int resID, const base::Variant& par)>;

using OnGetResource = base::Delegate<void(int resID, engine::Object* res, const base::Variant& par)>;
/// With the image and the fallback that came with the request.
using OnGetSprit = base::Delegate<void(int resID, engine::Object* res, const base::Variant& par, engine::Image* image,
                                       engine::Sprite* defaultSprit)>;

} // namespace Com::Res
