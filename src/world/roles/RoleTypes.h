/*
 * Defines the kinds, sides, states and materials of roles and the kinds of hits, harm and deaths.
 * Each enum comes from a list macro of names and numbers that BASE_ENUM turns into the type, so a
 * new value goes into the list alone. The numbers are written out and don't follow from the order.
 * Where a list ends in Max, as RoleStateValue with 24 and ElementType with 5, Max is one above the
 * highest value and has to move up with it.
 */
#pragma once

#include "base/Enums.h"

// X is a macro that the user of the list hands in, and it is applied to each pair. MAIN_PLAYER is
// a kind of its own beside PLAYER and OTHER_PLAYER, so a test for players has to name it
// separately; RoleManager::IsPlayerType leaves it out.
#define ROLE_TYPES(X) X(None, 0) X(PLAYER, 1) X(NPC, 2) X(MONSTER, 3) X(OTHER_PLAYER, 4) X(MAIN_PLAYER, 5)
// The list is passed by its bare name, without an argument, so that BASE_ENUM can expand it with
// an X of its own.
BASE_ENUM(RoleType, int, ROLE_TYPES)

// The sides in a fight.
#define GROUP_TYPES(X) X(None, 0) X(Player, 1) X(BadGuy, 2) X(Neutral, 3) X(NeutralTargetable, 4)
BASE_ENUM(GroupType, int, GROUP_TYPES)

#define CHECK_TARGET_TYPES(X) X(None, 0) X(All, 1) X(Enemy, 2) X(Friend, 3)
BASE_ENUM(CheckTargetType, int, CHECK_TARGET_TYPES)

// The counters of a role. Whoever raises one lowers it again; it is set while above 0.
#define ROLE_STATE_VALUES(X)                                                                                           \
    X(ForbiddenSkill, 0)                                                                                               \
    X(ForbiddenAttack, 1)                                                                                              \
    X(ForbiddenRoll, 2) X(ForbiddenChangeWeapon, 3) X(ForbiddenChuJue, 4) X(ForbiddenMove, 5) X(Not_Targetable, 6)     \
        X(BaTi, 7) X(Stuck, 8) X(IgnoreHitBev, 9) X(Static, 10) X(IgnorFight, 11) X(Invincible, 12) X(Busy, 13)        \
            X(Lay_Down, 14) X(Dazing, 15) X(Frozen, 16) X(Hit_Flying, 17) X(Hit_FlyTouchGround, 18) X(Cant_Dead, 19)   \
                X(Under_Control, 20) X(Under_Hit_Control, 21) X(ComboAttack, 22) X(InFinding, 23) X(Max, 24)
BASE_ENUM(RoleStateValue, int, ROLE_STATE_VALUES)

#define ELEMENT_TYPES(X) X(None, 0) X(Ice, 1) X(Fire, 2) X(Lighting, 3) X(Poison, 4) X(Max, 5)
BASE_ENUM(ElementType, int, ELEMENT_TYPES)

// What bodies and weapons are made of: together they choose the effect and the sound of a hit.
#define BODY_MATREIAL_TYPES(X) X(FRESH_MEAT, 1) X(METAL, 2) X(ICE, 3) X(WOOD, 4) X(ROCK, 5)
BASE_ENUM(BODY_MATREIAL_TYPE, int, BODY_MATREIAL_TYPES)

#define WEAPON_MATERIAL_TYPES(X)                                                                                       \
    X(NONE, 0)                                                                                                         \
    X(ChuiZi, 1)                                                                                                       \
    X(QuanTao, 2) X(Blade, 3) X(METAL_ZHUAZI, 4) X(MEAT_FOOT, 5) X(TYPE6, 6) X(TYPE7, 7) X(TYPE8, 8) X(TYPE9, 9)
BASE_ENUM(WEAPON_MATERIAL_TYPE, int, WEAPON_MATERIAL_TYPES)

#define HARM_TYPES(X) X(Normal, 1) X(Skill, 2) X(Pure, 3)
BASE_ENUM(HarmType, int, HARM_TYPES)

#define HARM_PHYSICAL_TYPES(X) X(Normal, 0) X(Dot, 1) X(Return, 2)
BASE_ENUM(HarmPhysicalType, int, HARM_PHYSICAL_TYPES)

#define HIT_TYPES(X) X(None, 0) X(Normal, 1) X(Hit_Down, 2) X(Hit_Fly, 3)
BASE_ENUM(HitType, int, HIT_TYPES)

#define DIE_TYPES(X) X(None, 0) X(Animation, 1) X(Ragdoll, 2) X(Effect, 3) X(LieDown, 4) X(WaitAnimation, 5) X(HitUp, 6)
BASE_ENUM(DieType, int, DIE_TYPES)
