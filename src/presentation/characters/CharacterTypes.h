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

/// The places of a character's logics.
enum CHARACTER_LOGIC {
    LOGIC_CHARACTER_BASE = 0,
    LOGIC_CHARACTER_USE_SKILL = 1,
    LOGIC_CHARACTER_AI = 2,
    LOGIC_CHARACTER_COMBAT = 3,
    LOGIC_CHARACTER_MOVE = 4,
    LOGIC_CHARACTER_END = 5
};

/// What a character tells its logics.
enum class CHARACTGER_EVENT : std::uint32_t {
    CHARACTER_GOTO_POS = 0,
    CHARACTER_END_SPELL = 1,
    CHARACTER_START_MOVE = 2,
    CHARACTER_GET_HARM = 3,
    CHARACTER_TRANSMISSION_START = 4,
    CHARACTER_TRANSMISSION_BREAK = 5,
    CHARACTER_TRANSMISSION_END = 6,
    UI_EVENT_NPC_ENTER = 7,
    UI_EVENT_NPC_LEAVE = 8,
    MAIN_PLAYER_AUTO_COBMAT = 9,
    MAIN_PLAYER_ROUTE_END = 10,
    MAIN_PLAYER_QUEST_UPDATE = 11,
    TARGET_CHANGE = 12,
    TRANSMISSION_PERFORM_END = 13,
    CHARACTER_ENTER_AREA = 14,
    CHARACTER_CLEAR_RECORD_SKILL = 15,
    CHARACTER_DIE = 16,
    CHARACTER_EVENT_END = 17
};

} // namespace Client
