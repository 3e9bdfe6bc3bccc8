/*
 * Defines the events of the local world in one list of name and number pairs, from which the enum
 * at the end is made. EventManager uses the values as keys for its handlers and finds them by
 * parsing the first piece of a text event. Each number is written out, so an entry can be added or
 * moved without shifting the others; gaps such as 9 to 11, 40 to 49 or 52 to 101 are simply
 * unassigned. Names and numbers both serve as keys for data outside the code, so changing either
 * one breaks the texts that use it.
 */
#pragma once

#include "base/Enums.h"

// The events of the local world. Level scripts and tables name them by name or number.
#define EVENT_DEFINES(X)                                                                                               \
    X(None, 0)                                                                                                         \
    X(Stage, 2)                                                                                                        \
    X(AI, 3)                                                                                                           \
    X(Trigger, 4)                                                                                                      \
    X(UI_Hide, 5)                                                                                                      \
    X(SceneObject, 6)                                                                                                  \
    X(Mission, 7)                                                                                                      \
    X(Mission_Chat, 8)                                                                                                 \
    X(Story, 12)                                                                                                       \
    X(Chat_TXT_Delay, 13)                                                                                              \
    X(Click_Screen_Chat, 14)                                                                                           \
    X(Chatbubble_TXT_Delay, 15)                                                                                        \
    X(Effect, 16)                                                                                                      \
    X(Auto_Attack_TargetPoint, 17)                                                                                     \
    X(Boss_Stage_Active, 18)                                                                                           \
    X(MapCopy, 19)                                                                                                     \
    X(Camera, 23)                                                                                                      \
    X(Subtitle, 24)                                                                                                    \
    X(RoleStateValue, 25)                                                                                              \
    X(eve_role_buff, 26)                                                                                               \
    X(Tips, 27)                                                                                                        \
    X(ShowMapName, 28)                                                                                                 \
    X(PlaySnd, 29)                                                                                                     \
    X(DeleteRole, 30)                                                                                                  \
    X(MarkObj, 31)                                                                                                     \
    X(UIWizard, 32)                                                                                                    \
    X(UI_CommonIndex, 33)                                                                                              \
    X(SetMainPath, 34)                                                                                                 \
    X(TimeScale, 35)                                                                                                   \
    X(BindRoleToRole, 36)                                                                                              \
    X(HideRoleWeapon, 37)                                                                                              \
    X(BindEffectToRole, 38)                                                                                            \
    X(CreatMonsterRoundRole, 39)                                                                                       \
    X(CreatMagicObject, 50)                                                                                            \
    X(RequestTransmition, 51)                                                                                          \
    X(PlayQTE, 102)                                                                                                    \
    X(ChangeGroup, 103)                                                                                                \
    X(AddBuff, 104)                                                                                                    \
    X(RemoveBuff, 105)                                                                                                 \
    X(AddRuneEnergy, 106)                                                                                              \
    X(RoleUseSkill, 107)                                                                                               \
    X(StopCreatRole, 108)                                                                                              \
    X(FogSetting, 109)                                                                                                 \
    X(UI_COINUPDATE, 2000)                                                                                             \
    X(UI_ADDITEM, 2001)
// The values have int as their underlying type, which lets EventManager cast a parsed number
// straight to EventDefine and cast back to int for printing. The text "2(17,Active)" starts with
// the piece "2", which stands for Stage, so "Stage(17,Active)" reaches the same handlers. None,
// with number 0, has a special use: EventManager::Withdraw gives it to waiting events that are to
// be dropped, so it should stay in the list and no real event should be sent under it. A new event
// needs a number that no other entry has, since handlers are looked up by value and two names with
// one number would share them.
BASE_ENUM(EventDefine, int, EVENT_DEFINES)
