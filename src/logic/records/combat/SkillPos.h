/*
 * Builds an int enum of skill bar positions from one list of names and values. Some entries are
 * places on the bar, others are bounds or counts for walking over them, so several names share a
 * number: 7 is both SP_COMMON_BEGIN2 and SP_USUAL_SKILL_END.
 */
#pragma once

#include "base/Enums.h"

namespace ClientLogic {

/// The positions of the skill bar.
#define SKILL_POSITIONS(X)                                                                                             \
    X(SP_COMMON_SKILL, 0)                                                                                              \
    X(SP_SKILL1, 1) /* the normal attack */                                                                            \
    X(SP_SKILL2, 2) /* the roll */                                                                                     \
    X(SP_SKILL3, 3)                                                                                                    \
    X(SP_SKILL4, 4)                                                                                                    \
    X(SP_SKILL5, 5)                                                                                                    \
    X(SP_SKILL6, 6)                                                                                                    \
    X(SP_COMMON_BEGIN2, 7)                                                                                             \
    X(SP_COMMON_END2, 8)                                                                                               \
    X(SP_END, 11)                                                                                                      \
    X(SP_SINGLE_END2, 11)                                                                                              \
    X(SP_NORMAL_BEGIN, 1) /* each branch has its own skills from here on */                                            \
    X(SP_NORMAL_SKILL_NUM, 6)                                                                                          \
    X(SP_USUAL_SKILL_BEGIN, 3) /* those that runes change */                                                           \
    X(SP_USUAL_SKILL_END, 7)                                                                                           \
    X(SP_USUAL_SKILL_NUM, 4)
// SP_USUAL_SKILL_END lies one past its range: 7 - 3 = 4 is SP_USUAL_SKILL_NUM, for positions 3 to
// 6. As values repeat, a switch can't have cases for two names of one number, such as SP_END and
// SP_SINGLE_END2, both 11.
BASE_PLAIN_ENUM(SKILL_POS, int, SKILL_POSITIONS)

} // namespace ClientLogic
