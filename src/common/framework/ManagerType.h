/*
 * Keeps one list of the managers, from which the enum and the parts of Man are generated, so that
 * they can't drift apart. LOCAL_MANAGERS applies a given macro to each row of class, number and
 * accessor. Here the rows become ManagerType; Man makes its forward declarations, its accessors
 * and the members of Upstairs from them. The order of the rows is therefore also the order of the
 * function pointers in Upstairs, which matters to a table that is filled by position.
 */
#pragma once

#include "base/Enums.h"

// The managers of the local world: their classes, their places in the framework, and how Man gives them.
#define LOCAL_MANAGERS(X)                                                                                              \
    X(LoginManager, 1, LoginMgr)                                                                                       \
    X(InputManager, 2, Input)                                                                                          \
    X(CamerasManager, 3, Cameras)                                                                                      \
    X(ScenesManager, 4, Scene)                                                                                         \
    X(PointFinderManager, 5, PointFinderMng)                                                                           \
    X(MapCopyManager, 6, Copy)                                                                                         \
    X(MediaManager, 7, Media)                                                                                          \
    X(RoleManager, 8, Roles)                                                                                           \
    X(EffectManager, 9, Effect)                                                                                        \
    X(SkillManager, 10, SkillMng)                                                                                      \
    X(CheckpointManager, 11, Checkpoint)                                                                               \
    X(ChatManager, 12, Chat)                                                                                           \
    X(StoryManager, 13, Story)                                                                                         \
    X(MagicObjectManager, 14, Magic)                                                                                   \
    X(MissionManager, 15, Mission)                                                                                     \
    X(GameObjManeger, 16, GameObj)                                                                                     \
    X(WizardManager, 17, Wizard)
// Max has to stay one above the last row: a new manager with number 18 moves it to 19. The rows
// hand X three arguments, None and Max only two, so a macro used here must accept both.
#define MANAGER_TYPES(X) X(None, 0) LOCAL_MANAGERS(X) X(Max, 18)
// The enumerators carry the class names, which is why Man can form ManagerType::RoleManager from
// the first column alone.
BASE_ENUM(ManagerType, int, MANAGER_TYPES)
