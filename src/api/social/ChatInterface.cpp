/*
 * Connects scripts with the chat module: sending text and voice, adding lines of their own, and
 * copying kept lines into script tables. Lists are handed over as line objects, which GetChatInfo
 * unpacks into named fields; GetOne2OneChatMsg unpacks them itself. The last group of functions
 * reads the comma-separated values of links and turns them into interface events or game master
 * commands. Those commands are sent as ordinary chat lines on a channel of their own.
 */
#include "api/social/SocialFacades.h"
#include "base/Format.h"
#include "common/text/StringToolkit.h"
#include "logic/modules/social/ChatLogic.h"
#include "logic/protocol/social/ChatMessages.h"
#include "logic/support/Debug.h"
#include "script/host/UIEventManager.h"

// Sending lines, reading those that are kept, and what their links lead to.

namespace LuaInterfaces::Facade {

namespace {

using Target = std::optional<uint64_t>; // of a private line

constexpr uint8_t GameMasterChannel = 2, OneToOneChannel = 9;

ChatLogic& Chat() { return LogicModule<ChatLogic>(); }

void SendMsg(uint8_t channel, const std::string& msg, Target guid = {}) {
    // A line without a target carries INVALID_ID. The null pointer at the end marks it as text
    // without voice.
    Chat().OnChat_Request(channel, msg, guid.value_or(INVALID_ID), "", "", nullptr);
}

void GetChatInfo(const PDChat* chat, LuaTable& table) {
    // Without a line the table stays as it was, which is what a script sees after asking for an
    // index that has none.
    if (!chat) return;
    table.Push("CharRole", chat->CharRole);
    table.Push("CharSex", chat->CharSex);
    table.Push("CharLevel", chat->CharLevel);
    table.Push("CharName", chat->CharName.GetString());
    table.Push("CharVipLevel", chat->CharVipLevel);
    table.Push("ChatType", chat->ChatType);
    table.Push("Msg", chat->GetMsg());
    table.Push("MsgTemplateID", chat->MsgTemplateID);
    table.Push("OwnerCharGUID", chat->OwnerCharGUID);
    table.Push("OwnerObjID", chat->OwnerObjID);
    table.Push("TargetCharGUID", chat->TargetCharGUID);
    table.Push("TargetCharName", chat->TargetCharName.GetString());
    table.Push("ShowType", chat->ShowType);
    table.Push("ShowPos", chat->ShowPos);
    table.Push("CampID", chat->CampID);
    // The arguments get the keys Args0, Args1 and so on, counted from 0.
    for (int32_t i = 0; i < PDChat::MAX_ARG_NUM; ++i) table.Push("Args" + std::to_string(i), chat->Args[i]);
    table.Push("VoiceFileID", chat->Voice.GetFileID());
    table.Push("VoiceTime", chat->Voice.Time);
    table.Push("Index", chat->Index);
    table.Push("WorldID", OrMinusOne(chat->WorldID));
}

/// A line of the script's own, kept like one of the server.
void ReceiveMsg(LuaTable& table) {
    // Reads the guid both as an unsigned and as a long number and joins the bits. This works
    // because the reading that doesn't fit gives 0: 0 | 77 is 77.
    const auto guid = [&](const char* key) {
        return table.Get<uint64_t>(key) | static_cast<uint64_t>(table.GetLong(key)); // it is of one kind or the other
    };
    // The fields use the same keys as GetChatInfo, but arguments, voice, camp and index aren't
    // read and keep what PDChat starts with.
    PDChat chat;
    chat.SetMsg(table.GetString("Msg"));
    chat.ChatType = table.Get<uint8_t>("ChatType");
    chat.CharRole = table.Get<uint8_t>("CharRole");
    chat.CharSex = table.Get<uint8_t>("CharSex");
    chat.CharName.SetString(table.GetString("CharName"));
    chat.CharLevel = table.Get<uint16_t>("CharLevel");
    chat.CharVipLevel = table.Get<int32_t>("CharVipLevel");
    chat.MsgTemplateID = table.Get<uint16_t>("MsgTemplateID");
    chat.OwnerCharGUID = guid("OwnerCharGUID");
    chat.OwnerObjID = table.Get<uint32_t>("OwnerObjID");
    chat.TargetCharGUID = guid("TargetCharGUID");
    chat.TargetCharName.SetString(table.GetString("TargetCharName"));
    chat.ShowPos = table.Get<int32_t>("ShowPos");
    chat.ShowType = table.Get<uint8_t>("ShowType");
    // 0 counts as not given, so the line then keeps its initial world id.
    if (const auto world = table.Get<uint16_t>("WorldID"); world != 0) chat.WorldID = world;
    Chat().AddMsg(chat);
}

/// The oldest first. The list is a copy: whatever the table does meanwhile, it stays.
void AppendLast(const ChatLogic::ChatList& lines, int32_t len, LuaTable& table) {
    // Keeps the start of the range inside the list: of 20 lines, a `len` of 50 yields 20 and -3
    // yields none.
    const auto count = std::clamp<std::ptrdiff_t>(len, 0, std::ssize(lines));
    for (const auto& line : ChatLogic::ChatList(lines.end() - count, lines.end())) Append(table, line);
}

void GetChatListAll(int32_t len, LuaTable& table, std::optional<int32_t> show_pos) {
    // Works on a copy, so the filter leaves the module's own list alone. Filtering comes before
    // the cut, so `len` counts lines of the wanted position: asking for 10 gives the last 10 shown
    // there, not those among the last 10 of all.
    ChatLogic::ChatList lines = Chat().GetChatList();
    if (show_pos) std::erase_if(lines, [&](const auto& line) { return line->ShowPos != *show_pos; });
    AppendLast(lines, len, table);
}

void GetOne2OneChatMsg(uint64_t GUID, LuaTable& table) {
    for (const auto& line : *Chat().GetChatList(OneToOneChannel)) {
        // Lines are chosen by who sent them, not by whom they were sent to. Each match gets a
        // table of its own.
        if (line->OwnerCharGUID != GUID) continue;
        LuaTable entry = AppendTable(table);
        GetChatInfo(line.get(), entry);
    }
}

void GetChatItem_Request(uint64_t item_guid, LuaFunction lua_func) {
    if (!lua_func || item_guid == INVALID_ID) return;
    // The function is captured by value, because the answer may arrive after this call has
    // returned.
    Chat().GetChatItem_Request(item_guid, [lua_func](uint32_t box_idx, const base::Shared<const DItem>& item) {
        lua_func.Call(static_cast<int32_t>(box_idx), item);
    });
}

std::vector<std::string> Pieces(std::string_view text) {
    // A text that can't be split counts as having no pieces, so the loops over the result simply
    // don't run.
    return StringToolkit::SplitArray(text, ",").value_or(std::vector<std::string>());
}

/// What a link asks for: the number of an event, and perhaps one argument.
void SendUIEvent(std::string_view value) {
    using Com::Define::UI_EVENT_TYPE, Com::Manager::UIEventManager;
    // Reading stops at the first piece that isn't a number. So "12,5" raises event 12 with
    // argument 5, "12,abc" raises event 12 without one, and "12,5,7" raises nothing because three
    // numbers fit neither case.
    std::vector<int32_t> numbers;
    for (const std::string& piece : Pieces(value)) {
        const auto number = base::ParseInt32(piece);
        if (!number) break;
        numbers.push_back(*number);
    }
    if (numbers.size() == 1) UIEventManager::Raise(static_cast<UI_EVENT_TYPE>(numbers[0]));
    if (numbers.size() != 2) return;
    Debug::Log(base::EnumOf<UI_EVENT_TYPE>().Print(numbers[0]));
    UIEventManager::Raise(static_cast<UI_EVENT_TYPE>(numbers[0]), numbers[1]);
}

/// Item ids and counts, in turn. The module drops the commands of all but game masters.
void OnCreateItem(std::string_view value) {
    const std::vector<std::string> pieces = Pieces(value);
    // A last id without a count is ignored: "101,2,205,1,300" sends two commands. Both pieces must
    // parse as unsigned numbers, or the pair is skipped and the next one is tried.
    for (std::size_t i = 0; i + 1 < pieces.size(); i += 2)
        if (const auto count = base::ParseUInt32(pieces[i + 1]); count && base::ParseUInt32(pieces[i]))
            SendMsg(GameMasterChannel, base::Format("!! createitem {0} {1}", pieces[i], *count));
}

void OnCreateMoney(std::string_view value) {
    // The amount is signed, so a negative one is sent too; anything that isn't a number sends
    // nothing.
    if (const auto amount = base::ParseInt32(value))
        SendMsg(GameMasterChannel, "!! modifymoney " + std::to_string(*amount));
}

} // namespace

void SendVoice(uint8_t channel, const std::string& msg, const std::string& file_id, uint32_t milliseconds,
               uint64_t guid) {
    // The voice lives on this function's stack and its address is passed on, so the receiver must
    // not keep the pointer after the call.
    VoiceInfo voice;
    voice.SetFileID(file_id);
    voice.Time = milliseconds;
    Chat().OnChat_Request(channel, msg, guid, "", "", &voice);
}

void BindChatInterface(script::State& state) {
    state.GetModule("LuaInterfaces.ChatInterface")
        .Function("SendMsg", &SendMsg)
        .Function("SendVoice",
                  [](uint8_t channel, const std::string& msg, const std::string& file_id, float seconds, Target guid) {
                      // Scripts give the length in seconds, so 2.5 is sent as 2500.
                      SendVoice(channel, msg, file_id, base::ToUInt32(seconds * 1000), guid.value_or(INVALID_ID));
                  })
        .Function("SetVoiceString", [](std::string msg) { Config().SetVoiceString(std::move(msg)); })
        .Function("ReceiveMsg", &ReceiveMsg)
        .Function("RemoveMsg", [](const std::string& msg) { Chat().RemoveMsg(msg); })
        .Function("GetChatList",
                  [](uint8_t chat_type, int32_t len, LuaTable& table) {
                      // A channel without a list leaves the script's table as it was.
                      if (const auto* lines = Chat().GetChatList(chat_type)) AppendLast(*lines, len, table);
                  })
        .Function("GetChatListAll", &GetChatListAll)
        .Function("GetOne2OneChatMsg", &GetOne2OneChatMsg)
        .Function("GetChatInfo", &GetChatInfo)
        .Function("GetChatInfoByIndex",
                  [](int32_t index, LuaTable& table) { GetChatInfo(Chat().GetChat(index).get(), table); })
        .Function("GetChatItem_Request", &GetChatItem_Request)
        .Function("SendUIEvent", &SendUIEvent)
        .Function("OnCreateItem", &OnCreateItem)
        .Function("OnCreateMoney", &OnCreateMoney);
}

} // namespace LuaInterfaces::Facade
