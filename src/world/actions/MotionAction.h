#pragma once

#include "presentation/objects/ComMotion.h"
#include "world/actions/ActorAction.h"

namespace Com::GameAction {

/// Base of the kinds that act through the motion part of a scene object.
class MotionAction : public ActorActionT<Engine::ComMotion> {
protected:
    Engine::Scene::CsObject::CsLogicObj& Owner() const { return m_Actor->BaseController(); }
    engine::Node& Body() const { return base::Deref(m_Actor->GetMoveTrans().GetTrans(), "body"); }
    const ActionParam& Param() const;
    void KeepOnGround() const;
    /// Null when the owner has no master, or that one no bones.
    Common::IHumanBoneObject* MasterBones() const;
};

} // namespace Com::GameAction
