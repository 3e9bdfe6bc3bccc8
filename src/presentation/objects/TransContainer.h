#pragma once

#include "common/nodes/TransformObject.h"
#include "common/pools/IPoolObject.h"

namespace Engine {

/// Stands for a node that its owner exchanges now and then, so that followers need not know of it.
class TransContainer final : public base::Tracked, public Common::ITransformObject, public Common::IPoolObject {
public:
    static std::unique_ptr<TransContainer> Creat();
    static void Recycle(std::unique_ptr<TransContainer>& trans);

    base::Life Life() const override { return Tracked::Life(); }
    engine::Node* GetTrans() const override { return m_Trans.Get(); }
    engine::Node* GetLookTargetTrans() const { return GetTrans(); }
    void SetTrans(engine::Node* trans) { m_Trans = trans; }
    /// Empties it and shakes off its followers, who must not go on to the next life of its owner.
    void Abandon() {
        m_Trans = nullptr;
        EndLife();
    }

    void Recycle() override { m_Trans = nullptr; }
    void Release() override { m_Trans = nullptr; }

private:
    base::Ref<engine::Node> m_Trans;
};

} // namespace Engine
