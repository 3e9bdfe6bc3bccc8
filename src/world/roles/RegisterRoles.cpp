/*
 * Enters the role classes, the objects that events refer to and the components for movement and
 * hits into the class registry. It starts with the tables and the behaviours, then registers each
 * class with its base or interface.
 */
#include "engine/physics/CharacterController.h"
#include "world/Register.h"
#include "world/body/RoleMotion.h"
#include "world/body/RoleWeapon.h"
#include "world/motion/MoveLogic.h"
#include "world/motion/Movers.h"
#include "world/roles/HurtRolePart.h"
#include "world/roles/Monster.h"
#include "world/roles/MonsterFuWen.h"
#include "world/roles/Player.h"

void RegisterRoles() {
    using Classes = base::ClassRegistry;
    RegisterRoleTables();
    RegisterBehaviour();

    // What events and harm records name as objects.
    Classes::Register<ITargetable>("ITargetable");
    // Player, Monster and Npc name Role as their base, and MainPlayer names Player, so the link to
    // ITargetable is stated just once, here.
    Classes::Register<Role>("Role").Interface<ITargetable>();
    Classes::Register<Player>("Player").Base<Role>();
    Classes::Register<MainPlayer>("MainPlayer").Base<Player>();
    Classes::Register<Monster>("Monster").Base<Role>();
    Classes::Register<Npc>("Npc").Base<Role>();
    Classes::Register<HarmInfo>("HarmInfo");
    Classes::Register<WeaponBindInfo>("WeaponBindInfo");
    // This element passes itself as the object of FuWenUseUpdate.
    Classes::Register<MonsterFuWen>("MonsterFuWen");
    Classes::Register<TransformObject>("TransformObject");

    // A part that can be hit is a component and a target at once, so it needs both links.
    Classes::Register<HurtRolePart>("HurtRolePart").Base<engine::Component>().Interface<ITargetable>();
    Classes::Register<AnimatorMove>("AnimatorMove").Base<engine::Component>();
    Classes::Register<KemoMove>("KemoMove").Base<engine::Component>();
    Classes::Register<MoveObject>("MoveObject").Base<engine::Component>();
    Classes::Register<Parabola>("Parabola").Base<engine::Component>();
    Classes::Register<LateMove>("LateMove").Base<engine::Component>();
    Classes::Register<IKMove>("IKMove").Base<engine::Component>();
    Classes::Register<MotionMoveToPoint>("MotionMoveToPoint").Base<engine::Component>();
}
