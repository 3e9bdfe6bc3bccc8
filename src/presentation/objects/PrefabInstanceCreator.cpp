/*
 * Hands out bodies from a pool, at once through Create or later through a queued request. Both
 * ways use Take: a reused body already has its node, a new one must still get it. Tick first
 * removes finished requests, then serves the waiting ones, so a request passes from queued to
 * loading to answered and leaves the list in a later tick. Stopping only marks a request, which
 * keeps the list steady while callbacks run.
 */
#include "presentation/objects/PrefabInstanceCreator.h"

#include "common/pools/GeneralPool.h"
#include "logic/support/Debug.h"
#include "resources/bundles/SceneNodeManager.h"
#include "resources/storage/GameConfig.h"

using Com::Res::GORequestManager;
using Com::Res::SceneNodeManager;

namespace Engine {

/// One wish for a body, from its queueing to the tick after its answer.
class PrefabInstanceResquest final : public base::Tracked,
                                     public Common::IPoolObject,
                                     public Com::Res::ISceneNodeRequester {
public:
    base::Life Life() const override { return Tracked::Life(); }

    int m_ID = 0, m_PrefabID = 0, m_Priority = 0;
    base::Ref<IPrefabInstanceReqEvent> m_Request; // null once it was answered or stopped

    bool IsInValid() const { return !m_Request; }
    // Turns false again once the body was handed over, so Serve has to ask IsInValid as well.
    bool IsIsStartCreated() const { return m_EmptyInstance != nullptr; }
    void SetInValid() { m_Request = nullptr; }

    void StartCreat(std::unique_ptr<PrefabInstance> emptyInstance) {
        // Stored before the load starts, because OnGetSceneNode fills this body and later ticks
        // see by it that the load is under way.
        m_EmptyInstance = std::move(emptyInstance);
        m_GORequestID = GORequestManager::Instance().StartCreatSceneNode(m_PrefabID, m_Priority, this);
    }
    void HanldeRequest(std::unique_ptr<PrefabInstance> ins) {
        // The requester is cleared before it is called, so it hears only once, even if it stops
        // this same request in its callback.
        std::exchange(m_Request, nullptr)->OnCreatPrefabInstance(std::move(ins));
    }

    void Recycle() override {
        // The ID is not 0 only while a load is open. That load holds a pointer to this object and
        // must end before the object is used again.
        if (m_GORequestID != 0) GORequestManager::Instance().StopCreat(m_GORequestID);
        m_EmptyInstance.reset();
        m_Request = nullptr;
    }
    void Release() override { Recycle(); }

private:
    void OnGetSceneNode(engine::Node* go, int /*id*/) override {
        m_GORequestID = 0;
        // Stopped, or the requester ended, while the node was loading: nobody will take the node,
        // so it is given back here.
        if (IsInValid()) {
            if (base::Ref<engine::Node> unwanted = go) SceneNodeManager::Instance().Destroy(unwanted, -1);
            return;
        }
        if (go) m_EmptyInstance->SetGO(*go);
        HanldeRequest(go ? std::move(m_EmptyInstance) : nullptr);
    }

    std::unique_ptr<PrefabInstance> m_EmptyInstance; // waits for the node
    int m_GORequestID = 0;
};

namespace {

Common::GeneralPool<PrefabInstanceResquest>& PrefabInstanceReqPool() {
    static base::StaticSlot<Common::GeneralPool<PrefabInstanceResquest>, base::ResetStage::Presentation> pool;
    return pool.Get(30);
}

bool HasNodeOrWarn(const PrefabInstance& instance) {
    if (!instance.Trans())
        ClientLogic::Debug::LogWarningFormat("prefabInstance的模型被意外删除，可能是被父级连带删除,模型资源id:{0}",
                                             instance.ID());
    return instance.Trans();
}

// Survives a change of scene; otherwise the bodies parked below it would be destroyed with the
// scene.
engine::Node* NewKeptNode(std::string name) {
    engine::Node* node = engine::Node::Create(std::move(name));
    node->KeepAcrossSceneLoads();
    return node;
}

} // namespace

BodyCreator::BodyCreator(std::string name, float idleLife) : m_GOParent(NewKeptNode(std::move(name))) {
    m_Pool.SetMaxLife(idleLife);
}

void BodyCreator::Destroy(std::unique_ptr<PrefabInstance>& instance, float lifeTime) {
    // A body that lost its node or was already recycled is of no use to the pool and is retired
    // instead.
    if (instance && instance->Valid() && instance->GO())
        m_Pool.Release(std::move(instance), lifeTime);
    else
        base::Retire(instance.release());
}

std::unique_ptr<PrefabInstance> BodyCreator::Take(int id) {
    // A pooled body may have lost its node while idle. It is dropped and the next one tried, until
    // one has its node or is new.
    for (;;)
        if (auto body = m_Pool.Create(id); body->IsOrign() || body->GO()) return body;
}

PrefabInstanceCreator::PrefabInstanceCreator(std::string name) : BodyCreator(std::move(name), 20) {
    // Being inactive, it hides whatever is parked below it.
    m_GOParent->SetActive(false);
    // Made without a node, so IsOrign stays true and tells Create and Serve that one has to be
    // fetched.
    m_Pool.SetCreatMethod([](int id) { return std::make_unique<PrefabInstance>(id); });
    m_Pool.OnSpawn = {this, &PrefabInstanceCreator::OnPrefabSpawn};
    m_Pool.OnRecycle = {this, &PrefabInstanceCreator::OnPrefabRecycle};
}

PrefabInstanceCreator::~PrefabInstanceCreator() = default;

void PrefabInstanceCreator::OnPrefabSpawn(PrefabInstance& instance) {
    // Leaves the inactive parking node, below which it could not become active.
    if (HasNodeOrWarn(instance)) instance.Trans()->SetParent(nullptr);
}

void PrefabInstanceCreator::OnPrefabRecycle(PrefabInstance& instance) {
    if (!HasNodeOrWarn(instance)) return;
    instance.Trans()->SetParent(GameConfig::IsPack() ? nullptr : m_GOParent.Get());
    instance.Trans()->SetPosition({});
}

std::unique_ptr<PrefabInstance> PrefabInstanceCreator::Create(int id) {
    auto body = Take(id);
    if (!body->IsOrign()) return body;
    engine::Node* go = SceneNodeManager::Instance().Creat(id);
    // The new body is dropped here; the caller must be ready for null.
    if (!go) return nullptr;
    // Keeps a new node far from the origin until the caller places it.
    go->SetPosition(base::Vec3::One * -10000);
    body->SetGO(*go);
    return body;
}

// Only queues the request, so the callback never runs inside this call. Returns 0, which stands
// for no request, when there is nothing to ask for. If called from a callback during Tick, the
// request lands at the end of the list and is still reached in that pass.
int PrefabInstanceCreator::StartCreat(int id, IPrefabInstanceReqEvent* req, int priority) {
    if (id == 0 || !req) return 0;
    PrefabInstanceResquest& request = *m_RequestList.emplace_back(PrefabInstanceReqPool().Create());
    request.m_PrefabID = id;
    request.m_Priority = priority;
    request.m_Request = req;
    return request.m_ID = m_IDCreator.GeneratIntID();
}

// Sets the caller's ID to 0, so a second stop does nothing. The entry stays until the next Tick,
// since erasing it here would shift the list under a running pass.
void PrefabInstanceCreator::StopCreat(int& reqID) {
    const int id = std::exchange(reqID, 0);
    if (id == 0) return;
    for (const auto& request : m_RequestList)
        if (request->m_ID == id) return request->SetInValid();
}

void PrefabInstanceCreator::Tick(float delta) {
    BodyCreator::Tick(delta);
    // Done before serving, not after each answer, so that a request outlives its own callback.
    for (auto& request : m_RequestList)
        if (request->IsInValid()) PrefabInstanceReqPool().Release(std::move(request));
    std::erase(m_RequestList, nullptr);
    // Whoever gets a body may ask for more, or stop the requests of others.
    for (std::size_t i = 0; i < m_RequestList.size(); ++i) Serve(*m_RequestList[i]);
}

// Runs in each tick for each listed request, so one that waits for its node is passed over. A
// reused body is handed over at once; a new one starts a load.
void PrefabInstanceCreator::Serve(PrefabInstanceResquest& request) {
    if (request.IsInValid() || request.IsIsStartCreated()) return;
    auto body = Take(request.m_PrefabID);
    if (body->IsOrign())
        request.StartCreat(std::move(body));
    else
        request.HanldeRequest(std::move(body));
}

void PrefabInstanceCreator::Release() {
    BodyCreator::Release();
    // Requests still open go back without an answer.
    PrefabInstanceReqPool().Release(m_RequestList);
}

DefaultGoCreator::DefaultGoCreator(std::string name) : BodyCreator(std::move(name), 40) {
    // These bodies get their node when they are made, so Take never returns one that still needs
    // loading.
    m_Pool.SetCreatMethod([](int) { return std::make_unique<PrefabInstance>(0, *NewKeptNode("empty")); });
    m_Pool.OnRecycle = [this](PrefabInstance& instance) { instance.SetParent(m_GOParent.Get()); };
}

std::unique_ptr<PrefabInstance> DefaultGoCreator::Create() { return Take(0); }

} // namespace Engine
