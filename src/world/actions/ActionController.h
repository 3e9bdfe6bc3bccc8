#pragma once

#include "base/Delegate.h"
#include "common/objects/Lists.h"
#include "common/objects/ObjectInterfaces.h"
#include "world/actions/ActionParam.h"

namespace Com::GameAction {

class ActionStage;
class IActionEvent;

/// Plays the stages of the table "Actions" on one actor. A stage of a layer above 0 stops those of the same layer,
/// whose listeners hear of it inside the call; stopped stages leave the list at the next tick. Actions may play, stop
/// and clear stages, and recycle the owner, in the middle of it all.
class ActionController final : public base::Tracked, public Common::LogicScriptBase, public Common::IPoolObject {
public:
    ActionController();
    ~ActionController() override;

    /// With the id of each stage that a tick finds ended.
    base::Delegate<void(int id)> OnActionEnd;

    void Init() override;
    void Tick(float delta) override;
    void Spwan() override;
    void Recycle() override { Clear(); }
    void Release() override;
    void Clear();

    Common::IInterfaceObject* Actor() const { return m_Actor; }
    /// The actor owns the controller.
    void SetActor(Common::IInterfaceObject* actor) { m_Actor = actor; }

    /// Starts the stage as if `time` had passed. Null for id 0, and when the start has cleared the controller. An id
    /// without rows gives a stage that has failed. Keep a Ref to it: it goes back to its pool when it has ended.
    ActionStage* PlayStage(int id, float time, float speed, IActionEvent* actionEvent, bool isImportant);
    ActionStage* PlayActionReturnStage(int id, float currentTime, IActionEvent* actionEvent) {
        return PlayStage(id, currentTime, 1, actionEvent, false);
    }
    bool PlayAction(int id, float currentTime = 0, IActionEvent* actionEvent = nullptr) {
        return PlayActionReturnStage(id, currentTime, actionEvent);
    }
    bool PlayAction(int id, float currentTime, float speed, bool isImportant) {
        return PlayStage(id, currentTime, speed, nullptr, isImportant);
    }
    void StopAction(int id);
    void StopStage(ActionStage* stage);
    /// Stops all stages without telling anybody.
    void ClearAction();
    const Common::OutList<ActionStage*>& StageLst() const { return m_OutLst; }
    void SetMainStageLayer(int layer) { m_MainStageLayer = layer; }
    bool IsMainStageExist() const { return m_MainStageCount > 0; }

    // Bits of ACTION_MASK: its own, and those of all controllers.
    int LocalMask() const { return m_Mask; }
    void SetLocalMask(int value) { m_Mask = value; }
    void AddLocalMask(ACTION_MASK mask) { AddLocalMaskValue(mask); }
    void AddLocalMaskValue(int maskValue) { m_Mask |= maskValue; }
    void RemoveLocalMask(ACTION_MASK mask) { m_Mask &= ~mask; }
    void ClearLocalMask() { m_Mask = 0; }
    static void SetGlobleMask(int mask);
    static void AddGlobleMask(ACTION_MASK mask) { SetGlobleMask(GlobleMask | mask); }
    static void RemoveGlobleMask(ACTION_MASK mask) { SetGlobleMask(GlobleMask & ~mask); }
    bool ContainsMask(int mask) const { return (mask & ~(m_Mask | GlobleMask)) == 0; }

    /// Visual actions don't start while it is false; running ones are told.
    bool Visuable() const { return m_Visuable; }
    void SetVisuable(bool visuable);
    /// Detail actions don't start unless both switches are on; endless effects do so as soon as they are.
    bool EnableDetail() const { return m_EnableDetail && m_EnableDetailGloble; }
    void SetEnableDetail(bool enable) { SwitchDetail(m_EnableDetail, enable); }
    void SetEnableDetailGloble(bool enable) { SwitchDetail(m_EnableDetailGloble, enable); }
    /// Seconds for which the resources of its effects stay loaded; below 0 their manager chooses.
    float ResKeepTime() const { return m_ResKeepTime; }
    void SetResKeepTime(float time) { m_ResKeepTime = time; }

    /// From Init to Release.
    ActionParam& Param() const { return base::Deref(m_StaticParam, "parameters of the actions"); }
    void SetParam(std::uint32_t targetID, base::Vec3 targetPos, base::Vec3 targetMovePos);

private:
    template<class P>
    void StopWhere(P&& fits);
    void SwitchDetail(bool& which, bool enable);

    static inline int GlobleMask = 0;

    Common::IInterfaceObject* m_Actor = nullptr;
    int m_Mask = 0;
    std::vector<std::unique_ptr<ActionStage>> m_Stages; // in the order in which they were played
    std::vector<std::size_t> m_RemoveStage;
    Common::OutList<ActionStage*> m_OutLst;
    int m_MainStageLayer = 1, m_MainStageCount = 0;
    std::unique_ptr<ActionParam> m_StaticParam;
    bool m_Visuable = true, m_IsReleased = false;
    bool m_EnableDetail = true, m_EnableDetailGloble = true;
    float m_ResKeepTime = -1;
    unsigned clearings_ = 0; // tells a caller further up the stack that its stages are gone
};

} // namespace Com::GameAction
