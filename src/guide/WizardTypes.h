/*
 * Fixes the numbers by which guides tell kinds, states, displays, conditions and operations apart.
 * Nothing here runs or holds state. Two enumerations are written out plainly; the other three keep
 * their entries in a macro list that is handed to BASE_ENUM. Conditions and operations start as
 * text: WizardUtils has WizardConfig turn a name into a number, looks that number up among those
 * the config knows, and only then makes the enumeration value. So a new condition or operation
 * must be known both here and to the config.
 */
#pragma once

#include "base/Enums.h"

// The numbers of these enumerations stand in the guide's table, go to the server and are known to scripts.

/// Main guides follow each other; trigger guides start by themselves. The server keeps the progress of the key ones.
enum class WizardType { KeyWizard = 1, CommonWizard = 2, KeyTriggerWizard = 3, TriggerWizard = 4, AssistWizard = 5 };

// Each entry pairs a name with its number, and the list means nothing until X is supplied. With an
// X that writes "name = number," it unfolds to Default = 0, Interrupt = 1 and so on up to Finish =
// 4. In the two longer lists below, a backslash joins the lines into one, so a // comment after an
// entry would swallow the entries that follow it, and the last entry must go without a backslash.
#define WIZARD_STATES(X) X(Default, 0) X(Interrupt, 1) X(MeetTrigger, 2) X(OnWizard, 3) X(Finish, 4)
// The list is passed by its bare name. A macro that takes arguments isn't expanded unless
// parentheses follow it, so BASE_ENUM receives the name itself and can apply it to an X of its
// own. With WIZARD_STATES(X) written here, the list would unfold too early.
BASE_ENUM(WizardState, int, WIZARD_STATES)

/// What the scripts show for a step.
enum class WizardUIType {
    // Zero is also what C++ gives for WizardUIType{}, so a value that was only zero-initialised
    // can't be told from one that was set to this.
    DEFAULT = 0,
    // The numbers are written out although they equal what counting would give. Without them, a
    // line put in above this one would turn 1 into 2 and shift those below it, and scripts that
    // know the old numbers would take one kind for another.
    GESTURAL = 1,
    CONTROLLER = 2,
    EXECUTE = 3,
    ALARM = 4,
    TAPS = 5,
    COLLECTION = 6,
    // A number counts within its own enumeration alone: 7 is EFFECT here,
    // LevelMoreEqualAndLessThan among the conditions and UnlockUI among the operations. An enum
    // class doesn't turn into an int or another enumeration by itself, so the compiler stops a
    // mix-up unless there is a cast.
    EFFECT = 7,
    SKILL = 8,
    // The highest number so far, so the next kind takes 10. It goes below this line, which then
    // needs a comma. If a kind is dropped, leave its number empty, as tables and scripts may still
    // hold it.
    ARROW = 9
};

/// What guides wait for.
#define WIZARD_CONDITION_TYPES(X)                                                                                      \
    X(None, 0)                                                                                                         \
    X(OnOpenUI, 1)                                                                                                     \
    X(DuringUI, 2)                                                                                                     \
    X(OnCloseUI, 3)                                                                                                    \
    X(OnRolePosScope, 4)                                                                                               \
    X(LevelMoreEqualThan, 5)                                                                                           \
    X(LevelLessEqualThan, 6)                                                                                           \
    X(LevelMoreEqualAndLessThan, 7)                                                                                    \
    X(OnStoryStart, 8)                                                                                                 \
    X(OnStoryEnd, 9)                                                                                                   \
    X(UsingJoystick, 10)                                                                                               \
    X(OnMonsterBorn, 11)                                                                                               \
    X(OnMonsterDie, 12)                                                                                                \
    X(OnClickUI, 13)                                                                                                   \
    X(OnStartPress, 14)                                                                                                \
    X(OnReleasePress, 15)                                                                                              \
    X(NoCondition, 16)                                                                                                 \
    X(EnterScene, 17)                                                                                                  \
    X(DuringScene, 18)                                                                                                 \
    X(LeaveScene, 19)                                                                                                  \
    X(NotDuringUI, 20)                                                                                                 \
    X(OnChapterEnd, 21)                                                                                                \
    X(OnPVPEnd, 22)                                                                                                    \
    X(OnAreaMonsterDied, 23)                                                                                           \
    X(OnFinishMission, 24)                                                                                             \
    X(OnQteStart, 25)                                                                                                  \
    X(OnQteEnd, 26)                                                                                                    \
    X(OnRuneEnergyFull, 27)                                                                                            \
    X(OnQueryServer, 28)                                                                                               \
    X(OnQueryAnswered, 29)                                                                                             \
    X(OnFinishUnlockUI2, 30)                                                                                           \
    X(OnManualAct, 31)                                                                                                 \
    X(OnDialogueEnd, 32)                                                                                               \
    X(OnUnlockAdvance, 33)                                                                                             \
    X(OnUnlock2, 34)                                                                                                   \
    X(OnUnlock3, 35)                                                                                                   \
    X(OnMissionState, 36)                                                                                              \
    X(NotInScene, 37)                                                                                                  \
    X(OnMissionEnd, 38)                                                                                                \
    X(OnCollection, 39)                                                                                                \
    X(OnMissionTrack, 40)                                                                                              \
    X(OnStartMission, 41)                                                                                              \
    X(OnClickScreen, 42)                                                                                               \
    X(OnSpiritLevelUp, 43)                                                                                             \
    X(GetItemNum, 44)                                                                                                  \
    X(OnRuneActive, 45)                                                                                                \
    X(OnWizardEnd, 46)                                                                                                 \
    X(OnLevelUp, 47)                                                                                                   \
    X(OnIdeoLevelUp, 48)                                                                                               \
    X(OnRegister, 49)
// The numbers run from 0 to 49 without a gap, so a new condition takes 50.
// WizardUtils::CreateCondition writes WizardConditionType{conType} with an int; with a smaller
// type beneath, those braces would refuse to narrow it and the line wouldn't compile. They don't
// check the value, though: 50 would give a condition without a name, so mCondition is asked first.
// None and NoCondition differ: a bare item whose name comes out as 0 makes no condition, while 16
// is treated like other numbers.
BASE_ENUM(WizardConditionType, int, WIZARD_CONDITION_TYPES)

/// What guides do.
#define WIZARD_OPERATION_TYPES(X)                                                                                      \
    X(None, 0)                                                                                                         \
    X(ShowWizard, 1)                                                                                                   \
    X(HideWizard, 2)                                                                                                   \
    X(ShowTransparentLayer, 3)                                                                                         \
    X(DelayTimeWithingContent, 4)                                                                                      \
    X(WizardInterruptRollBack, 5)                                                                                      \
    X(SendEvent, 6)                                                                                                    \
    X(UnlockUI, 7)                                                                                                     \
    X(ControlTimeContinue, 8)                                                                                          \
    X(SynWizardIDToServer, 9)                                                                                          \
    X(ClearCD, 10)                                                                                                     \
    X(SetRune, 11)                                                                                                     \
    X(PauseAI, 12)                                                                                                     \
    X(LimitScroll, 13)                                                                                                 \
    X(UnLimitScroll, 14)                                                                                               \
    X(ManualAct, 15)                                                                                                   \
    X(AutoDoMission, 16)                                                                                               \
    X(ManualFinishMission, 17)                                                                                         \
    X(AddEnergy10204, 18)                                                                                              \
    X(SetContol10202, 19)                                                                                              \
    X(ChangeMainUI, 20)                                                                                                \
    X(OpearteMainList, 21)                                                                                             \
    X(StopPlayerMissionAI, 22)                                                                                         \
    X(MainUIOperate, 23)                                                                                               \
    X(ShowEffect, 24)                                                                                                  \
    X(PlaySound, 25)                                                                                                   \
    X(ActiveUIObject, 26)                                                                                              \
    X(OpenTransfer, 27)                                                                                                \
    X(ActiveWizard, 28)
BASE_ENUM(WizardOperationType, int, WIZARD_OPERATION_TYPES)
