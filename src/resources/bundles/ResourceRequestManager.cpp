/*
 * Hands out loaded resources and sprites to requesters, who hold them by a request id until they
 * return it. A manager gives the request its id and passes it to the controller of its resource,
 * created with the first request and shared by later ones. The controller owns the requests, loads
 * the resource through a single loader and answers those still waiting. Returning the last request
 * sends the controller back to its pool.
 */
#include "resources/bundles/ResourceRequestManager.h"

#include "base/Log.h"
#include "engine/canvas/CanvasGraphic.h"
#include "resources/bundles/EngineObjectManager.h"
#include "resources/bundles/ResourceManager.h"
#include "resources/bundles/ResourcePool.h"
#include "resources/storage/ManifestConfig.h"

namespace Com::Res {

namespace {

// The choice is made at compile time, so the controller and manager templates serve both kinds of
// request.
template<class Request>
auto& RequestPool() {
    if constexpr (std::is_same_v<Request, SpritRequestInstance>)
        return ResourcePool::Instance().SpritRequestPool;
    else
        return ResourcePool::Instance().ResourceRequestPool;
}

template<class Request>
auto& ControllerPool() {
    if constexpr (std::is_same_v<Request, SpritRequestInstance>)
        return ResourcePool::Instance().SpritRequestControllerPool;
    else
        return ResourcePool::Instance().ResourceRequestControllerPool;
}

// Sets the type and m_ClearOnLoad as well, because Recycle leaves them as the previous user of the
// pooled request had them.
template<class Request>
std::unique_ptr<Request> NewRequest(const OnGetResource& func, base::Ref<IResourceRequestObject> object, int type,
                                    const base::Variant& par, bool clearOnLoad = true) {
    auto request = RequestPool<Request>().Create();
    request->m_HandleFunc = func;
    request->m_HandleObject = object;
    request->m_RequestType = type;
    request->m_Par = par;
    request->m_ClearOnLoad = clearOnLoad;
    return request;
}

} // namespace

// A requester may give the request back, and another one take it, during the call: nothing of it is used afterwards.
void RequestInstance::HandleRequest(int resID, engine::Object* res) {
    // Handlers and parameter are moved out, so a request answers once, and the calls below work on
    // locals alone.
    const auto func = std::exchange(m_HandleFunc, nullptr);
    const auto object = std::exchange(m_HandleObject, nullptr);
    const base::Variant par = std::exchange(m_Par, {});
    const int type = m_RequestType;
    func(resID, res, par);
    if (object) object->OnGetResource(type, resID, res, par);
}

void RequestInstance::Recycle() {
    m_HandleFunc = nullptr;
    m_HandleObject = nullptr;
    m_Par = {};
}

// Looks up the sheet itself instead of using the object passed in. A known sprite is taken from
// the sheet by name; otherwise the resource must be a sprite itself, and the requester gets null
// if it isn't.
void SpritRequestInstance::HandleRequest(int resID, engine::Object* /*res*/) {
    engine::Sprite* sprite = nullptr;
    const SpriteInfo* info = ManifestConfig::GetSpriteInfo(m_SpriteID);
    if (const ResourceInstance* sheet = ResourceManager::Instance().GetLoadedInstance(resID))
        sprite = info ? sheet->GetSprite(info->spriteName) : dynamic_cast<engine::Sprite*>(sheet->ResObj());
    // A request with this handler is answered here with its image and default sprite; the general
    // handlers are then not called.
    if (const auto func = std::exchange(m_HandleFuncOther, nullptr))
        func(resID, sprite, std::exchange(m_Par, {}), m_Image.Get(), m_DefaultSprit.Get());
    else
        RequestInstance::HandleRequest(resID, sprite);
}

// m_Image and m_DefaultSprit can stay, as an answer reads them just together with
// m_HandleFuncOther.
void SpritRequestInstance::Recycle() {
    m_HandleFuncOther = nullptr;
    RequestInstance::Recycle();
}

template<class Request>
void RequestController<Request>::GetRes(std::unique_ptr<Request> request) {
    // This list holds plain pointers to requests that m_Request owns, so both must be kept in
    // step.
    m_UnHandledRequest.push_back(request.get());
    m_Request.push_back(std::move(request));
    // The answer comes at once when the object is there, thus before the requester has received
    // its id from GetRequest.
    if (m_Res) return HandleRequest();
    if (!m_Loader) m_Loader = AssetsLoadManager::Instance().CreatSingleLoader();
    // While the loader is busy, a new request just waits for the same load.
    if (!m_Loader->IsLoading()) m_Loader->Load(m_ResID, 0, {}, this);
}

template<class Request>
void RequestController<Request>::OnResourcePrepare(BaseAssetsLoader*, int, int, const base::Variant&) {
    EngineObjectManager& objects = EngineObjectManager::Instance();
    // The hold from an earlier load is given back before a new one is taken, so that the
    // controller has one at a time.
    objects.ReturnEngineObject(m_UseID);
    m_UseID = objects.GetEngineObject(m_ResID, m_Res);
    if (!ResourceManager::Instance().IsThrownOut(m_ResID)) return HandleRequest();
    // A clear has thrown the resource out. Only the requests of the last map end with that; for the others it is loaded
    // anew.
    const base::Ref<RequestController> self = this;
    HandleRequest(true);
    // The answers may have returned the last request and ended this controller, or started the
    // loader again.
    if (self && !m_UnHandledRequest.empty() && !m_Loader->IsLoading()) m_Loader->Load(m_ResID, 0, {}, this);
}

// A requester may add and return requests, and with the last one end this controller.
template<class Request>
void RequestController<Request>::HandleRequest(bool onlyOfMap) {
    const base::Ref<RequestController> self = this;
    while (self) {
        // Searched from the start each time, because a requester may have changed the list during
        // its call.
        const auto next = std::ranges::find_if(
            m_UnHandledRequest, [onlyOfMap](const Request* request) { return !onlyOfMap || request->m_ClearOnLoad; });
        if (next == m_UnHandledRequest.end()) return;
        Request* request = *next;
        // Taken off before the call, so a nested HandleRequest can't answer the same request
        // twice.
        m_UnHandledRequest.erase(next);
        base::Guard("requester", [&] { request->HandleRequest(m_ResID, m_Res.Get()); });
    }
}

template<class Request>
void RequestController<Request>::RecycleRequest(int requestID) {
    const auto found = std::ranges::find(m_Request, requestID, &Request::ID);
    if (found == m_Request.end()) return;
    std::unique_ptr<Request> request = std::move(*found);
    m_Request.erase(found);
    // Must happen before the release, or the waiting list would keep a pointer to a request that
    // is back in the pool.
    std::erase(m_UnHandledRequest, request.get());
    RequestPool<Request>().Release(std::move(request));
}

template<class Request>
void RequestController<Request>::Recycle() {
    // A controller that ends before its resource has come holds no object, which a m_UseID of 0
    // stands for.
    if (m_UseID != 0) EngineObjectManager::Instance().ReturnEngineObject(m_UseID, Request::m_DeleteTime);
    m_Res = nullptr;
    if (m_Loader) AssetsLoadManager::Instance().Recycle(m_Loader);
}

template<class Request>
int RequestManager<Request>::Add(int resID, std::unique_ptr<Request> request) {
    const int id = request->ID = IDCreator.GeneratIntID();
    // Entered before GetRes, which may answer at once: a requester that returns its request during
    // that call must find it here.
    m_RequestMap[id] = resID;
    auto& controller = m_RequstController[resID];
    if (!controller) {
        controller = ControllerPool<Request>().Create();
        controller->InitResID(resID);
    }
    // The request may already be gone when this returns, hence the local id.
    controller->GetRes(std::move(request));
    return id;
}

template<class Request>
void RequestManager<Request>::ReturnRequest(const int& id) {
    const auto request = m_RequestMap.find(id);
    // An unknown id is ignored, so returning a request twice does no harm.
    if (request == m_RequestMap.end()) return;
    const auto entry = m_RequstController.find(request->second);
    const int requestID = id; // the reference may be to a member of the request
    m_RequestMap.erase(request);
    entry->second->RecycleRequest(requestID);
    if (!entry->second->Requests().empty()) return;
    // The controller leaves the map before it is released, so that a later request for the
    // resource creates a new entry.
    auto controller = std::move(entry->second);
    m_RequstController.erase(entry);
    ControllerPool<Request>().Release(std::move(controller));
}

// Ids are gathered first, since ReturnRequest removes requests and whole controllers from the
// lists walked here. Requests made with clearOnLoad false stay.
template<class Request>
void RequestManager<Request>::ClearAllRequest() {
    std::vector<int> ids;
    for (const auto& [resID, controller] : m_RequstController)
        for (const auto& request : controller->Requests())
            if (request->m_ClearOnLoad) ids.push_back(request->ID);
    for (const int id : ids) ReturnRequest(id);
}

// The template bodies stand in this source, so code elsewhere can link against these
// instantiations alone.
template class RequestController<RequestInstance>;
template class RequestController<SpritRequestInstance>;
template class RequestManager<RequestInstance>;
template class RequestManager<SpritRequestInstance>;

int ResourceRequestManager::GetRequest(int res, const OnGetResource& requestFunc, const base::Variant& par) {
    return Add(res, NewRequest<RequestInstance>(requestFunc, nullptr, 0, par));
}

int ResourceRequestManager::GetRequest(int res, base::Ref<IResourceRequestObject> requestObj, int type,
                                       const base::Variant& par) {
    return Add(res, NewRequest<RequestInstance>(nullptr, requestObj, type, par));
}

// Requests are grouped by sheet, not by sprite: if sprites 301 and 302 both have packID 40, they
// share the controller of 40 and one load. A resource without sprite info is loaded under its own
// number.
int SpritRequestManager::AddSprite(int res, std::unique_ptr<SpritRequestInstance> request) {
    request->m_SpriteID = res;
    const SpriteInfo* info = ManifestConfig::GetSpriteInfo(res);
    return Add(info ? info->packID : res, std::move(request));
}

int SpritRequestManager::GetRequest(int res, const OnGetResource& requestFunc, const base::Variant& par) {
    return AddSprite(res, NewRequest<SpritRequestInstance>(requestFunc, nullptr, 0, par));
}

int SpritRequestManager::GetRequest(int res, base::Ref<IResourceRequestObject> requestObj, int type,
                                    const base::Variant& par, bool clearOnLoad) {
    return AddSprite(res, NewRequest<SpritRequestInstance>(nullptr, requestObj, type, par, clearOnLoad));
}

// Older waiting requests for the same image aren't returned, they just lose the image: their
// handlers are still called, with null in its place.
int SpritRequestManager::GetRequest(int res, const OnGetSprit& requestFunc, const base::Variant& par,
                                    engine::Image* image, engine::Sprite* defaultSP) {
    // Scripts may keep the key of an older request for the image. Its sprite could come later, and take the place of
    // this one.
    for (const auto& [resID, controller] : m_RequstController)
        for (SpritRequestInstance* older : controller->Waiting())
            if (older->m_Image == image) older->m_Image = nullptr;
    auto request = NewRequest<SpritRequestInstance>(nullptr, nullptr, 0, par);
    request->m_HandleFuncOther = requestFunc;
    request->m_Image = image;
    request->m_DefaultSprit = defaultSP;
    return AddSprite(res, std::move(request));
}

} // namespace Com::Res
