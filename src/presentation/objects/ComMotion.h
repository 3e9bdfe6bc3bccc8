#pragma once

#include "presentation/objects/CsLogicComponent.h"
#include "presentation/objects/TransContainer.h"

namespace Engine {

/// Moves and turns the body for actions, and keeps the goal that they hand each other.
class ComMotion final : public CsLogicComponent {
    using Vec3 = base::Vec3;

public:
    using HandleMoveVec = base::Delegate<Vec3(Vec3 delta)>;

    /// The handle may change each step before it is made.
    void SetBeforeMoveHandle(HandleMoveVec handle) { m_HandleMove = std::move(handle); }
    void RemoveMoveHandle() { m_HandleMove.Reset(); }
    void Move(Vec3 delta);

    /// A height of exactly 0 stands for that of the body.
    float GetGroundHeight(Vec3 pos) const;
    void AdjustToGroud();

    /// Zero for none.
    Vec3 GetTargetPos() const { return m_TargetPos; }
    void SetTargetPos(Vec3 pos) {
        m_TargetPos = pos;
        isRedirected_ = false;
    }
    /// The server has put the owner there: also a move that is under way has to end there.
    void RedirectTo(Vec3 pos) {
        m_TargetPos = pos;
        isRedirected_ = true;
    }
    bool IsRedirected() const { return isRedirected_; }
    /// Puts the owner there when no move has taken it.
    void EndRedirection();
    Common::ITransformObject* GetTargetTrans() const { return m_targetTrans.Get(); }
    void SetTargetTrans(Common::ITransformObject* trans) { m_targetTrans = trans; }

    // Of the owner, who may pass them on to its mount.
    Vec3 GetPos() const;
    void SetPos(Vec3 pos);
    void SetAngle(Vec3 angle);

    /// Faces the direction as far as that leaves the body's up axis as it is.
    base::Quat GetNormalRotation(Vec3 direction) const;
    void SetDirectionKeepNormal(Vec3 direction);
    TransContainer& GetMoveTrans() const { return base::Deref(m_TransObj); }

    void Release() override;
    void Clear() override;
    void OnCatachBody(PrefabInstance& body) override;

private:
    HandleMoveVec m_HandleMove;
    Vec3 m_TargetPos;
    bool isRedirected_ = false;
    std::unique_ptr<TransContainer> m_TransObj = TransContainer::Creat();
    base::Ref<Common::ITransformObject> m_targetTrans;
};

} // namespace Engine
