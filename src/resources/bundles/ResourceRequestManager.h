#pragma once

#include "common/objects/IDGenerator.h"
#include "common/objects/Singleton.h"
#include "resources/bundles/Requests.h"

#include <algorithm>
#include <unordered_map>

namespace Com::Res {

/// Numbered requests for resources, which can be taken back at any time. The resource stays loaded for a while after
/// the last one was.
class ResourceRequests : public base::Tracked, public IResourceLoadEvent {
public:
    base::Life Life() const override { return Tracked::Life(); }
    /// Nothing happens for 0 and for an id that was returned.
    void ReturnRequest(int& id);
    void ClearAllRequest();

protected:
    using Answer = base::Delegate<void(engine::Object* res)>;
    int Add(int resID, Answer answer);

private:
    struct Request {
        int resID;
        int useID = 0; // of the lent object
        Answer answer; // empty once called
    };
    void OnResourceLoaded(int type, engine::Object* res, int resID, const base::Variant& par) override;

    Common::IDGenerator ids_;
    std::unordered_map<int, Request> requests_;
};

class ResourceRequestManager : public Common::Singleton<ResourceRequestManager, base::ResetStage::Resources>,
                               public ResourceRequests {
public:
    int GetRequest(int res, const OnGetResource& requestFunc, const base::Variant& par = {});
    int GetRequest(int res, base::Ref<IResourceRequestObject> requestObj, int type, const base::Variant& par = {});
};

/// The same for sprites, most of which lie in bundles together.
class SpritRequestManager : public Common::Singleton<SpritRequestManager, base::ResetStage::Resources>,
                            public ResourceRequests {
public:
    int GetRequest(int res, const OnGetResource& requestFunc, const base::Variant& par = {});
    int GetRequest(int res, base::Ref<IResourceRequestObject> requestObj, int type, const base::Variant& par = {},
                   bool clearOnLoad = true);
    int GetRequest(int res, const OnGetSprit& requestFunc, const base::Variant& par, engine::Image* image,
                   engine::Sprite* defaultSP);

private:
    int AddSprite(int res, const base::Delegate<void(int packID, engine::Sprite*)>& answer);
};

/// How many of the requested scene nodes are made in one frame.
class GORequestManager : public Common::Singleton<GORequestManager, base::ResetStage::Resources> {
public:
    void SetOneFramCreatCount(int count) { oneFramCreatCount = std::max(count, 1); }
    int OneFramCreatCount() const { return oneFramCreatCount; }

private:
    int oneFramCreatCount = 1;
};

} // namespace Com::Res
