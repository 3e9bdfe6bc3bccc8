/*
 * Turns a list of sent messages into text that a test can compare. ShowRequests splits the list at
 * spaces, and Show picks the message type by the number before the colon, reads the remaining text
 * into it and lets Command write its fields.
 */
#include "support/game/Requests.h"

#include "logic/protocol/activities/RankMessages.h"
#include "logic/protocol/player/TunnelMessages.h"
#include "logic/protocol/quests/NpcMessages.h"
#include "logic/protocol/social/FriendMessages.h"
#include "logic/protocol/social/GuildMessages.h"
#include "support/logic/WireBytes.h"

using namespace ClientLogic;

namespace {

template<class M>
M Message(std::string_view bytes) {
    M message;
    ReadFrom(message, bytes);
    return message;
}

// Items of the list have to convert to int64_t. An empty text adds nothing, so the name "rank 1"
// without arguments gives "rank 1:".
template<class List>
std::string Command(const std::string& name, const List& args, const std::string& text = "") {
    std::string shown = name + ":";
    for (const int64_t arg : args) shown += " " + std::to_string(arg);
    return text.empty() ? shown : shown + " " + text;
}

// The number has to come first, as stoi throws without one; it stops at the colon by itself.
// Without a colon the bytes are empty: for "777" both positions are held at the size, 3.
std::string Show(const std::string& sent) {
    const std::size_t colon = std::min(sent.find(':'), sent.size());
    const std::string bytes = sent.substr(std::min(colon + 1, sent.size()));
    switch (std::stoi(sent)) {
    case 610: {
        const auto m = Message<PDNpcService>(bytes);
        return Command(std::to_string(m.ServiceType) + "/" + std::to_string(m.CmdID), m.CmdArg,
                       m.CmdStrArg.GetString());
    }
    case 661: {
        const auto m = Message<PDFriendCmd>(bytes);
        // The character is named only if there is one: command 6 for character 42 starts with
        // "friend 6 of 42:".
        const std::string who = m.CharGUID == INVALID_ID ? "" : " of " + std::to_string(m.CharGUID);
        return Command("friend " + std::to_string(m.Cmd) + who, m.Args, m.StrArg.GetString());
    }
    case 798: {
        const auto m = Message<PDGuildCmd_WorldClient>(bytes);
        return Command("guild " + std::to_string(m.Cmd), m.Args, m.StrArg.GetString());
    }
    case 813: {
        const auto m = Message<PDRankCmd_WorldClient>(bytes);
        return Command("rank " + std::to_string(m.Cmd), m.Args);
    }
    case 815: {
        const auto m = Message<PDClientToWorldClientCS>(bytes);
        return Command("world " + std::to_string(m.Cmd), m.Args, m.StrArg.GetString());
    }
    case 818: {
        const auto m = Message<PDClientToPlayerCS>(bytes);
        return Command("player " + std::to_string(m.CmdID), m.Args);
    }
    default:
        return sent;
    }
}

} // namespace

std::string ShowRequests(std::string_view sent) {
    std::string shown;
    for (const std::string& message : base::Split(sent, " ", false))
        shown += (shown.empty() ? "" : ", ") + Show(message);
    return shown;
}
