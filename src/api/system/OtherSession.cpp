// Lines of a scene, whispers, errors, the region and other small things that the session knows.
#include "api/system/SystemGroups.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "common/time/PerfMonitorManager.h"
#include "logic/config/LogicClientConfig.h"
#include "logic/modules/activities/OtherLogic.h"
#include "logic/modules/player/BaseLogic.h"
#include "logic/modules/quests/QuestLogic.h"
#include "logic/notices/GraphicInterface.h"
#include "logic/objects/ClientPlayer.h"
#include "logic/session/LogicClient.h"
#include "logic/support/Debug.h"
#include "logic/support/GameError.h"
#include "resources/storage/GameConfig.h"
#include "resources/storage/Loader.h"
#include "script/binding/Module.h"

using namespace ClientLogic;
using script::LuaTable;

namespace LuaInterfaces {

namespace {

// The two belong to different fields: Active is compared with IsActive, Finished with State.
constexpr uint8_t Active = 1, Finished = 2;

// Needs the OtherLogic module to be there. GetDragonLanguageInfo asks FindLogicModule first for
// this reason.
const PlayerDBWisper& Wispers() { return LogicModule<OtherLogic>().GetWisperBox(); }

// The lookups return a reference even on a miss, which shows only in IsValid. This turns a miss
// into an error before any field is read, and otherwise passes the same record on without a copy.
template<class Record>
const Record& Known(const Record& record) {
    if (!record.IsValid()) throw base::ArgumentError("the player has no whisper or piece of that id");
    return record;
}

// Keys start at 1, as Lua's sequences do: the values 7 and 9 become [1] = 7 and [2] = 9. The table
// isn't emptied first, so callers should hand in a fresh one.
template<class List>
void Fill(LuaTable& table, const List& values) {
    int key = 0;
    for (const auto value : values) table.Push(++key, value);
}

void BindPhone(std::string_view phone) {
    // Text that is no 64-bit number is dropped without a word to the script. The phone travels as
    // a number, so leading zeros are lost: "0123" is sent as 123.
    if (const auto number = base::ParseInt64(phone)) LogicModule<BaseLogic>().BindPhone_Request(*number);
}

void GetDragonLanguageInfo(LuaTable& wispers, LuaTable& activePieces, LuaTable& pieceStates) {
    // Without the module the three tables stay as they were, so a script sees no entries instead
    // of an error.
    if (!FindLogicModule<OtherLogic>()) return;
    for (const WisperInfo& wisper : Wispers().WisperList) wispers.Push(wisper.WisperID, wisper.IsActive);
    for (const WisperPiece& piece : Wispers().PieceList) {
        // Both piece tables use PieceID as the key, so a script can look up the activity and the
        // state of a piece with the same id.
        activePieces.Push(piece.PieceID, piece.IsActive);
        pieceStates.Push(piece.PieceID, piece.State);
    }
}

bool IsPicesFinish(uint16_t picesId) {
    const WisperPiece& piece = Known(Wispers().FindPiece(picesId));
    // Either sign is enough: a piece that is active counts as finished whatever its State. An
    // unknown id has already thrown in Known.
    return piece.IsActive == Active || piece.State == Finished;
}

int GetPicesId() {
    // The order of the list decides: the first piece that is not active wins, even if a later one
    // has a smaller id. A result of 0 means that none is left.
    for (const WisperPiece& piece : Wispers().PieceList)
        if (piece.IsActive == 0) return piece.PieceID;
    return 0;
}

std::string GetErrorMsg(int error_type) {
    // The tables have better texts.
    Config().TryInitGetFunc(LogicClientConfig::GET_FUNC::GetGameErrorConf);
    // The lookup must come after the initialisation above, or it could miss the texts that the
    // tables bring. A code without an entry gives an empty text.
    const auto found = GameErrorInfo::ErrorList().find(error_type);
    return found == GameErrorInfo::ErrorList().end() ? "" : found->second;
}

void GetUrlInfo(const std::string& url, const script::LuaFunction& luafunc) {
    const auto loader = Com::Res::Loader::Instance();
    if (!loader) return;
    // The answer may come after this function has returned, so the lambda holds its own copies of
    // the address and the script function. After a missing request or an error the script function
    // is not called, and only the log tells of it.
    loader->StartLoad(url, [=](const base::Variant&, engine::WebRequest* www) {
        if (!www) return Debug::LogWarning("www is null!", url);
        if (!www->Error().empty()) return Debug::LogWarning("www is error!", www->Error(), url);
        // Unlike the two cases above, an empty body doesn't end here: the script still gets its
        // call, with an empty text.
        if (www->Bytes().empty()) Debug::LogWarning("www data is null!", url);
        luafunc.Call(base::Trim(www->Bytes()));
    });
}

// A script may leave the text out; nil then counts as an empty one.
void OnServerError(int err, const std::optional<std::string>& notify) {
    LogicClient::GetSingleton().GetGraphicInterface().OnServerError(err, notify.value_or(""));
}

std::vector<int> GetMissionLst() {
    std::vector<int> ids;
    for (const DBQuest& quest : LogicModule<QuestLogic>().GetQuestBox().DoingQuest)
        if (quest.IsValid()) ids.push_back(quest.QuestID);
    return ids;
}

} // namespace

// The lambdas fetch their logic module at each call and not here, so registering needs no running
// session. The region id is kept as text: SetRegionID(3) stores "3".
void RegisterOtherSession(script::Module& facade) {
    facade
        .Function("GetServerLineList",
                  [](LuaTable& table) { Fill(table, LogicModule<BaseLogic>().GetSceneLineList().LineNumList); })
        .Function("RequestForServerLine", [] { LogicModule<BaseLogic>().QueryLineInfo_Request(); })
        .Function("GetMyLineId", [] { return LogicPlayer().GetSceneKey().LineID; })
        .Function("RequestLineTransmission",
                  [](int lineId) { LogicModule<BaseLogic>().LineTransmission_Request(lineId); })
        .Function("BindPhone", &BindPhone)
        .Function("GetDragonLanguageInfo", &GetDragonLanguageInfo)
        .Function("IsWisperActive", [](uint16_t id) { return Known(Wispers().FindWisper(id)).IsActive == Active; })
        .Function("GetCurPicesInfo",
                  [](uint16_t id, LuaTable& table) { Fill(table, Known(Wispers().FindPiece(id)).FlagList); })
        .Function("IsPicesFinish", &IsPicesFinish)
        .Function("GetPicesId", &GetPicesId)
        .Function("GetDragonPicesProgress", [] {})
        .Function("GetLastPing", [] { return LogicModule<BaseLogic>().GetLastPingResult(); })
        .Function("GetErrorMsg", &GetErrorMsg)
        .Function("GetRegionID", [] { return GameConfig::REGION_ID.Get(); })
        .Function("SetRegionID", [](int RegionID) { GameConfig::REGION_ID = std::to_string(RegionID); })
        .Function("GetUrlInfo", &GetUrlInfo)
        .Function("OnServerError", &OnServerError)
        .Function("GCCollect", [] { PerfMonitorManager::Instance().StartGC({}); })
        .Function("GetMissionLst", &GetMissionLst);
}

} // namespace LuaInterfaces
