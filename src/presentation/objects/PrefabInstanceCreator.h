#pragma once

#include "common/objects/IDGenerator.h"
#include "common/objects/LogicScriptBase.h"
#include "common/pools/KeyedPools.h"
#include "presentation/objects/PrefabInstance.h"

namespace Engine {

class PrefabInstanceResquest;

/// What the two creators share: idle bodies by id, which expire, and a node to park them under.
class BodyCreator : public base::Tracked, public Common::LogicScriptBase {
public:
    /// Takes a body back, for so many seconds; below 0 for the creator's own time. One without a node is forgotten.
    void Destroy(std::unique_ptr<PrefabInstance>& instance, float lifeTime = -1);
    void SetPoolCapacity(int amount) { m_Pool.SetMaxCount(amount); }
    void SetMaxLife(float life) { m_Pool.SetMaxLife(life); }
    int PoolCount() const { return m_Pool.PoolCount(); }

    void Init() override {}
    void Tick(float /*delta*/) override { m_Pool.Tick(); }
    /// Destroys the idle bodies.
    void Release() override { m_Pool.Clear(); }
    void TmpCleanUp() override { engine::Destroy(m_GOParent); }

protected:
    BodyCreator(std::string name, float idleLife);
    /// An idle body whose node is still there, or what the factory makes.
    std::unique_ptr<PrefabInstance> Take(int id);

    Common::CustomTimerIDObjectPool<PrefabInstance> m_Pool{10};
    base::Ref<engine::Node> m_GOParent;
};

/// Lends bodies made from templates.
class PrefabInstanceCreator final : public BodyCreator {
public:
    explicit PrefabInstanceCreator(std::string name);
    ~PrefabInstanceCreator() override;

    /// An idle body, or a new one far out of sight; null while the template isn't loaded.
    std::unique_ptr<PrefabInstance> Create(int id);
    /// The id of the request, which is answered in a later tick or frame; 0 when there is nothing to ask or to tell.
    int StartCreat(int id, IPrefabInstanceReqEvent* req, int priority);
    /// There will be no answer. Clears the id.
    void StopCreat(int& reqID);

    void Tick(float delta) override;
    /// Drops the open requests, too.
    void Release() override;

private:
    void Serve(PrefabInstanceResquest& request);
    void OnPrefabSpawn(PrefabInstance& instance);
    void OnPrefabRecycle(PrefabInstance& instance);

    std::vector<std::unique_ptr<PrefabInstanceResquest>> m_RequestList; // oldest first
    Common::IDGenerator m_IDCreator;
};

/// Lends empty bodies, for objects without a model and for those that wait for theirs.
class DefaultGoCreator final : public BodyCreator {
public:
    explicit DefaultGoCreator(std::string name);
    std::unique_ptr<PrefabInstance> Create();
};

} // namespace Engine
