/*
 * Copies scene nodes from resource templates and answers queued requests for such copies, a
 * limited number in each tick. A request starts as Waiting, and Tick first tries to copy its
 * template. If that can't be had, the request is Loading until the loader's callback marks it
 * Loaded, and a later tick answers with the node or with null. Stopping a request only marks it
 * Finished; the next tick takes it off the list.
 */
#include "resources/bundles/SceneNodeManager.h"

#include "engine/core/Instantiate.h"
#include "resources/bundles/EngineObjectManager.h"

namespace Com::Res {

engine::Node* SceneNodeManager::Creat(int id) {
    engine::Node* source = nullptr;
    const int useID = EngineObjectManager::Instance().GetEngineObject(id, source);
    if (!source) return nullptr;
    engine::Node* node = engine::Instantiate(*source);
    node->KeepAcrossSceneLoads();
    m_GOMap[node->InstanceId()] = {node, useID};
    return node;
}

void SceneNodeManager::Destroy(base::Ref<engine::Node>& go, float resTime) {
    if (!go) return;
    if (auto copy = m_GOMap.extract(go->InstanceId()))
        EngineObjectManager::Instance().ReturnEngineObject(copy.mapped().useID, resTime);
    engine::Destroy(std::exchange(go, nullptr));
}

void SceneNodeManager::ClearNoUse() {
    // A copy destroyed elsewhere leaves an empty reference, but its template is still held. It is
    // returned before the erasure, which loses the useID.
    for (auto& [id, copy] : m_GOMap)
        if (!copy.go) EngineObjectManager::Instance().ReturnEngineObject(copy.useID);
    std::erase_if(m_GOMap, [](const auto& entry) { return !entry.second.go; });
}

bool GORequestManager::SceneNodeRequest::Work() {
    if (!m_Handle.IsLive()) StopLoad();
    if (state == State::Loading || state == State::Finished) return false;
    engine::Node* node = SceneNodeManager::Instance().Creat(m_TemplateID);
    if (!node && state == State::Waiting) {
        // Set before Load, so that an answer from inside Load isn't overwritten.
        state = State::Loading;
        m_Loader = AssetsLoadManager::Instance().CreatSingleLoader();
        m_Loader->SetPriority(m_Priority);
        m_Loader->Load(m_TemplateID, 0, {}, this);
        return false;
    }
    // StopLoad clears m_Handle, so a copy makes the call. The request is Finished by then,
    // whatever the requester starts or stops during the call.
    const auto handle = m_Handle;
    StopLoad();
    base::Guard("requester of a node", [&] { handle(node, m_TemplateID); });
    return true;
}

void GORequestManager::SceneNodeRequest::StopLoad() {
    AssetsLoadManager::Instance().Recycle(m_Loader);
    m_Handle = nullptr;
    state = State::Finished;
}

int GORequestManager::StartCreatSceneNode(int resID, int priority, ISceneNodeRequester* handle) {
    if (resID == 0 || !handle) return 0;
    auto request = mRequestPool.Create();
    const int id = request->m_RequestID = m_IDCreator.GeneratIntID();
    request->m_Handle = {handle, &ISceneNodeRequester::OnGetSceneNode};
    request->m_TemplateID = resID;
    request->m_Priority = priority;
    request->state = SceneNodeRequest::State::Waiting;
    auto place = m_RequestList.end();
    // With priorities 5, 3, 0 in the list, a new 3 goes behind the equal 3 and before the 0.
    // Priorities of 0 and below go to the end.
    if (priority > 0)
        place = std::ranges::find_if(m_RequestList, [=](const auto& other) { return other->m_Priority < priority; });
    m_RequestList.insert(place, std::move(request));
    return id;
}

void GORequestManager::StopCreat(int& id) {
    const int stopped = std::exchange(id, 0);
    if (stopped == 0) return;
    for (const auto& request : m_RequestList)
        if (request->m_RequestID == stopped) return request->StopLoad();
}

void GORequestManager::Tick() {
    walked_.clear();
    for (auto& request : m_RequestList) {
        if (request->state == SceneNodeRequest::State::Finished)
            mRequestPool.Release(std::move(request));
        else
            walked_.push_back(request.get());
    }
    std::erase(m_RequestList, nullptr);
    int made = 0;
    // Only answers count towards the limit, also those with null; started loads don't.
    for (SceneNodeRequest* request : walked_)
        if (request->Work() && ++made >= m_OneFramCount) break;
}

} // namespace Com::Res
