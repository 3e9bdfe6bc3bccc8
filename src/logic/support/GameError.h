#pragma once

#include "base/Enums.h"
#include "logic/support/GameErrorList.h"

#include <map>
#include <string>

namespace ClientLogic {

/// Codes that the game server reports; their names are the keys of the table "GameError".
BASE_PLAIN_ENUM(GameError, int, GAME_ERRORS)

#define CLIENT_GAME_ERROR_CODES(X) CLIENT_GAME_ERRORS(X) X(CLIENT_GAME_ERROR_END, 20006)
/// Codes that only the client raises.
BASE_PLAIN_ENUM(CLIENT_GAME_ERROR, int, CLIENT_GAME_ERROR_CODES)
#undef CLIENT_GAME_ERROR_CODES

/// The text of each error code. Texts stand as they are, "%d" and "{0}" included; whoever shows one fills them.
struct GameErrorInfo {
    /// The server's codes with built-in texts; the configuration adds the client's codes and replaces texts.
    static std::map<int, std::string>& ErrorList();
};
struct GameErrorHelper {
    static const std::map<int, std::string>& ClientErrorList();
};

} // namespace ClientLogic
