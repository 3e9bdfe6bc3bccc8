/*
 * Gives the motion kinds what they share: the running action's parameters, a body set to the
 * ground's height with x and z kept, and the bones of the owner's master, looked up in the scene
 * at each call.
 */
#include "world/actions/MotionAction.h"

#include "presentation/objects/CsLogicObj.h"
#include "presentation/scene/CsScene.h"
#include "world/actions/ActionController.h"

namespace Com::GameAction {

const ActionParam& MotionAction::Param() const { return MyActionController().Param(); }

void MotionAction::KeepOnGround() const {
    const base::Vec3 pos = Body().Position();
    Body().SetPosition({pos.x, m_Actor->GetGroundHeight(pos), pos.z});
}

Common::IHumanBoneObject* MotionAction::MasterBones() const {
    auto* master = dynamic_cast<Engine::Scene::CsObject::CsLogicObj*>(
        base::Deref(Owner().GetScene()).FindSceneObj(Owner().GetMasterID()));
    return master ? master->GetInterfaceObject<Common::IHumanBoneObject>() : nullptr;
}

} // namespace Com::GameAction
