#pragma once

#include "resources/bundles/AssetsLoadManager.h"

#include <memory_resource>
#include <vector>

namespace Com::Res {

/// One request for the object of a resource.
class RequestInstance : public Common::IPoolObject {
public:
    static constexpr float m_DeleteTime = 20; // seconds that the resource stays after the last request

    /// Forgets whom it has told.
    virtual void HandleRequest(int resID, engine::Object* res);
    void Recycle() override;

    int ID = 0;
    OnGetResource m_HandleFunc;
    base::Ref<IResourceRequestObject> m_HandleObject;
    int m_RequestType = 0;
    base::Variant m_Par;
    bool m_ClearOnLoad = true; // it ends with the map
};

/// One request for a sprite of a sheet, or for one that has a bundle of its own.
class SpritRequestInstance final : public RequestInstance {
public:
    static constexpr float m_DeleteTime = 5;

    void HandleRequest(int resID, engine::Object* res) override;
    void Recycle() override;

    int m_SpriteID = 0; // the answer names the sheet's
    OnGetSprit m_HandleFuncOther;
    base::Ref<engine::Image> m_Image;
    base::Ref<engine::Sprite> m_DefaultSprit;
};

/// All requests for one resource: loads and borrows it once, and answers them in the order in which they came.
template<class Request>
class RequestController final : public base::Tracked, public Common::IPoolObject, public IResourceRequestEvent {
public:
    base::Life Life() const override { return Tracked::Life(); }
    void InitResID(int resID) { m_ResID = resID; }
    void GetRes(std::unique_ptr<Request> request);
    void RecycleRequest(int requestID);
    const std::vector<std::unique_ptr<Request>>& Requests() const { return m_Request; }
    const std::vector<Request*>& Waiting() const { return m_UnHandledRequest; }

    void Recycle() override;
    void Release() override { Recycle(); }

private:
    void OnResourcePrepare(BaseAssetsLoader* loader, int type, int resID, const base::Variant& par) override;
    void HandleRequest(bool onlyOfMap = false);

    int m_ResID = 0, m_UseID = 0;
    base::Ref<engine::Object> m_Res;
    AssetsLoadManager::Loader m_Loader;
    std::vector<std::unique_ptr<Request>> m_Request;
    std::vector<Request*> m_UnHandledRequest;
};
using ResourceRequestController = RequestController<RequestInstance>;
using SpritRequestController = RequestController<SpritRequestInstance>;

/// Numbered requests, which can be taken back at any time. The resource stays loaded until a while after the last one
/// was. The answer may come before the caller has the number.
template<class Request>
class RequestManager {
public:
    /// Nothing happens for 0, and for an id that was returned or cleared.
    void ReturnRequest(const int& id);
    /// Clears the id.
    void ReturnRequest(int& id) { ReturnRequest(std::exchange(id, 0)); }
    /// Ends the requests that end with the map, without an answer.
    void ClearAllRequest();

protected:
    int Add(int resID, std::unique_ptr<Request> request);

    std::pmr::unsynchronized_pool_resource memory_;
    std::pmr::unordered_map<int, std::unique_ptr<RequestController<Request>>> m_RequstController{&memory_};

private:
    Common::IDGenerator IDCreator;
    std::pmr::unordered_map<int, int> m_RequestMap{&memory_}; // resources by request
};

class ResourceRequestManager : public Common::Singleton<ResourceRequestManager, base::ResetStage::Resources>,
                               public RequestManager<RequestInstance> {
public:
    int GetRequest(int res, const OnGetResource& requestFunc, const base::Variant& par = {});
    int GetRequest(int res, base::Ref<IResourceRequestObject> requestObj, int type, const base::Variant& par = {});
};

/// Numbered requests for sprites, most of which lie in sheets together. The answer names the sheet's id.
class SpritRequestManager : public Common::Singleton<SpritRequestManager, base::ResetStage::Resources>,
                            public RequestManager<SpritRequestInstance> {
public:
    int GetRequest(int res, const OnGetResource& requestFunc, const base::Variant& par = {});
    int GetRequest(int res, base::Ref<IResourceRequestObject> requestObj, int type, const base::Variant& par = {},
                   bool clearOnLoad = true);
    /// An image gets only what was asked for last.
    int GetRequest(int res, const OnGetSprit& requestFunc, const base::Variant& par, engine::Image* image,
                   engine::Sprite* defaultSP);

private:
    int AddSprite(int res, std::unique_ptr<SpritRequestInstance> request);
};

} // namespace Com::Res
