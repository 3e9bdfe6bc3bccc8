#pragma once

#include "base/Enums.h"

#include <cstdint>

namespace Client {

#define CCHAR_TYPES(X)                                                                                                 \
    X(CCHAR_TYPE_NONE, -1)                                                                                             \
    X(CCHAR_MAIN_PLAYER, 0)                                                                                            \
    X(CCHAR_PLAYER, 1)                                                                                                 \
    X(CCHAR_MONSTER, 2)                                                                                                \
    X(CCHAR_NPC, 3)                                                                                                    \
    X(CCHAR_SPECIAL_OBJ, 4)                                                                                            \
    X(CCHAR_COLLECT_OBJ, 5)                                                                                            \
    X(CCHAR_FORCE_FIELD, 6)                                                                                            \
    X(CCHAR_DISPLAY_BOX, 7)                                                                                            \
    X(CCHAR_TYPE_NUM, 8)
BASE_PLAIN_ENUM(CCHAR_TYPE, int, CCHAR_TYPES)

/// The classes of characters.
enum CHARACTER_DEFINE { CHARACTER_NONE, CHARACTER_PLAYER, CHARACTER_MAIN_PLAYER, CHARACTER_CREATURE, CHARACTER_NUM };

enum CCHAR_STATE : std::uint32_t {
    CCHAR_STATE_NORMAL = 0,
    CCHAR_STATE_DEAD = 1,
    CCHAR_STATE_COMBAT = 2,
    CCHAR_STATE_CASTING_SPELL = 4
};

// The places of a character's logics: those that all have, then those of each class.
enum CHARACTER_LOGIC {
    LOGIC_CHARACTER_BEGIN = 0,
    LOGIC_CHARACTER_BASE = 0,
    LOGIC_CHARACTER_USE_SKILL = 1,
    LOGIC_CHARACTER_AI = 2,
    LOGIC_CHARACTER_COMBAT = 3,
    LOGIC_CHARACTER_MOVE = 4,
    LOGIC_CHARACTER_END = 5
};
enum CHARACTER_PLAYER_LOGIC { LOGIC_CHARACTER_PLAYER_BEGIN = 5, LOGIC_CHARACTER_PLAYER_END = 6 };
enum CHARACTER_MAIN_PLAYER_LOGIC {
    LOGIC_CHARACTER_MAIN_PLAYER_BEGIN = 6,
    LOGIC_CHARACTER_MAIN_PLAYER_SKILL = 6,
    LOGIC_CHARACTER_MAIN_PLAYER_AUTO_COMBAT = 7,
    LOGIC_CHARACTER_MAIN_PLAYER_SELECT = 8,
    LOGIC_CHARACTER_MAIN_PLAYER_HORSE = 9,
    LOGIC_CHARACTER_MAIN_PLAYER_TRANSMISSION = 10,
    LOGIC_CHARACTER_MAIN_PLAYER_END = 11
};
enum CHARACTER_CREATURE_LOGIC {
    LOGIC_CHARACTER_CREATURE_BEGIN = 5,
    LOGIC_CHARACTER_CREATURE_COLLIDER_CHECK = 6,
    LOGIC_CHARACTER_CREATURE_END = 7
};

/// The type of a transmission through a door. Any other leads to the place of a path.
inline constexpr std::uint64_t ByDoor = 0;

/// What a character tells its logics.
enum class CHARACTGER_EVENT : std::uint32_t {
    CHARACTER_EVENT_BEGIN = 0,
    CHARACTER_GOTO_POS = 0,
    CHARACTER_END_SPELL = 1,
    CHARACTER_START_MOVE = 2,         // arg1 is 1 for a move by the joystick
    CHARACTER_GET_HARM = 3,           // arg2 is the attacker
    CHARACTER_TRANSMISSION_START = 4, // arg1 is its id, arg2 its type
    CHARACTER_TRANSMISSION_BREAK = 5,
    CHARACTER_TRANSMISSION_END = 6, // as at its start
    UI_EVENT_NPC_ENTER = 7,
    UI_EVENT_NPC_LEAVE = 8,
    MAIN_PLAYER_AUTO_COBMAT = 9, // arg1 is an AUTO_COMBAT_TYPE
    MAIN_PLAYER_ROUTE_END = 10,
    MAIN_PLAYER_QUEST_UPDATE = 11, // arg1 is the quest
    TARGET_CHANGE = 12,            // with TargetChangeArgs
    TRANSMISSION_PERFORM_END = 13,
    CHARACTER_ENTER_AREA = 14, // with EnterAreaArgs
    CHARACTER_CLEAR_RECORD_SKILL = 15,
    CHARACTER_DIE = 16,
    CHARACTER_EVENT_END = 17
};

/// What a character can be doing.
enum ACTION_DEFINE : int {
    ACTION_NONE = 0,
    ACTION_IDLE = 1,
    ACTION_MOVE = 2,
    ACTION_PLAY_MOTION = 3,
    ACTION_SWAP_EQUIP = 4,
    ACTION_HURT = 5,
    ACTION_DEATH = 6,
    ACTION_USE_NORMAL_ATTACK = 7,
    ACTION_USE_CAST_SPELL = 8,
    ACTION_USE_SPECIAL_OBJ = 9,
    ACTION_USE_ITEM = 10,
    ACTION_SPELL_CASTING = 11,
    ACTION_RESPAWN = 12,
    ACTION_QTE = 13,
    ACTION_GOTO = 14,
    ACTION_EFFECT = 15,
    ACTION_SPECIAL_SKILL_1 = 16,
    ACTION_SPECIAL_SKILL_2 = 17,
    ACTION_SPECIAL_SKILL_3 = 18,
    ACTION_SPECIAL_SKILL_4 = 19,
    ACTION_BE_CONTROL = 20,
    ACTION_DEFINE_NUM = 21
};

/// What is left off other players.
enum MODEL_MASK : int { HIDE_WING = 2, HIDE_HOLY = 4, HIDE_HORSE = 8 };

/// What an area says about the main player in it: the numbers of bits in its mask.
enum AreaOption {
    AREA_NO_AUTO_COMBAT = 6,
    AREA_NO_RIDING = 7,
    AREA_NO_LOW_HP_WARNING = 9,
    AREA_NO_SPECIAL_TRANSMISSION = 10,
    AREA_KEEPS_AUTO_COMBAT = 11
};

// Bits of what the server tells about an object: its behaviour flags and its combat status.
enum BehaviorBit { BEHAVIOR_IN_COMBAT = 0, BEHAVIOR_IN_TRANSMISSION = 8 };
enum CombatStatusBit { STATUS_ROOTED = 0, STATUS_UNTARGETABLE = 1, STATUS_MOVED_BY_SERVER = 8 };

} // namespace Client
