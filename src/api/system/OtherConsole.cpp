// The console: lines that begin with "!!" try something out on the client, or go to the server for a game master.
#include "api/system/SystemGroups.h"
#include "app/boot/AppFacade.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "common/time/PerfMonitorManager.h"
#include "guide/WizardManager.h"
#include "logic/modules/player/BaseLogic.h"
#include "logic/modules/social/ChatLogic.h"
#include "logic/notices/GraphicInterface.h"
#include "logic/support/Debug.h"
#include "logic/support/TimeAPI.h"
#include "platform/SystemSetting.h"
#include "presentation/stages/WorldAccess.h"
#include "resources/bundles/ResourceManager.h"
#include "script/binding/State.h"
#include "script/host/LuaManager.h"
#include "ui/panels/PanelManager.h"
#include "world/mission/Mission.h"
#include "world/mission/MissionManager.h"
#include "world/roles/Player.h"
#include "world/roles/RoleManager.h"

using ClientLogic::BaseLogic;
using ClientLogic::Debug;
using ClientLogic::LogicModule;
using ClientLogic::TimeAPI;
using Com::Define::UI_EVENT_TYPE;
using Com::Manager::UIEventManager;

namespace LuaInterfaces {

namespace {

/// What follows the word of a command.
struct Arguments : std::span<const std::string> {
    // The index isn't checked, so it must be below size(). Commands that index without asking
    // size() rely on their leastArguments in the table. Text that is no 32-bit number gives an
    // empty optional, which Int turns into 0.
    std::optional<int> TryInt(std::size_t index) const { return base::ParseInt32((*this)[index]); }
    int Int(std::size_t index) const { return TryInt(index).value_or(0); }
    float Float(std::size_t index) const { return base::ParseFloat((*this)[index]).value_or(0); }
    /// The only one, or the default without any.
    std::optional<int> SingleOr(int otherwise) const {
        // An empty result tells the caller to do nothing: it comes from a single argument that is
        // no number, or from two and more. With a default of 10, no argument gives 10, "5" gives
        // 5, and "5 6" gives nothing.
        return empty() ? otherwise : size() == 1 ? TryInt(0) : std::nullopt;
    }
};

/// Codes of server errors, which the scripts put into words.
enum Notice { Done = 20, TooFewArguments = 100, NearPlayers = 106, TwoNumbers = 10001 };

auto& Graphics() { return ClientLogic::LogicClient::GetSingleton().GetGraphicInterface(); }
void Notify(Notice notice) { Graphics().OnServerError(notice, ""); }
// The notice takes unsigned values, so a negative number arrives as its 64-bit pattern: -1 becomes
// the largest uint64_t.
void Notify(Notice notice, std::int64_t first, std::int64_t second) {
    Graphics().OnServerError(notice, static_cast<std::uint64_t>(first), static_cast<std::uint64_t>(second));
}
void SendGM(const std::string& command) { LogicModule<ClientLogic::ChatLogic>().OnGMCmd_Request(command); }
WizardManager& Guide() { return base::Deref(Man::Wizard(), "guide"); }
auto& Resources() { return Com::Res::ResourceManager::Instance(); }

// Without a world the command does nothing. Its three arguments are sure to exist through the
// table, and one that is no number counts as 0.
void TestRoute(Arguments args) {
    if (Client::StageWorld* world = Client::World())
        world->GetRouteManager().WorldRoute_FindPath(
            args.Int(0), args.Float(1), args.Float(2), [] { Debug::Log("测试的 testroute "); }, true);
}

void TestRoutePath(Arguments args) {
    if (Client::StageWorld* world = Client::World())
        world->GetRouteManager().WorldRoute_FindPath(args.Int(0), [] { Debug::Log("测试的 testroutepath "); });
}

void ResetWizard(Arguments args) {
    // Without an argument the state is only printed, so the default of SingleOr below is never
    // used; that call just sorts out bad text and surplus arguments.
    if (args.empty()) return Guide().PrintWizardInfo();
    if (const auto id = args.SingleOr(0))
        *id > 0 && *id < WizardManager::MAX_TRIGGER_WIZARD_NUM ? Guide().ResetTriggerWizard(*id)
                                                               : Guide().ResetMainWizard(*id);
}

void SetQuestDoneFlag(int quest, int done) { SendGM(base::Format("setquestdoneflag {0} {1}", quest, done)); }

/// Finishes the current quest, or takes the named one anew.
void Quest(Arguments args) {
    if (args.empty()) {
        const MissionManager* missions = Man::Mission();
        // With no mission manager or no current mission, nothing is sent.
        if (missions && missions->CurrentMission) SetQuestDoneFlag(missions->CurrentMission->ID, 1);
    } else if (const auto id = args.SingleOr(0)) {
        // The done flag is cleared before the quest is accepted again: "!!quest 12" sends
        // "setquestdoneflag 12 0" and then "acceptquest 12".
        SetQuestDoneFlag(*id, 0);
        SendGM("acceptquest " + std::to_string(*id));
    }
}

void CreateRole(Arguments args) {
    // Takes an id and an optional count. Int gives 0 for text that is no number, so such an id is
    // turned away together with a plain 0.
    if (args.empty() || args.size() > 2 || args.Int(0) == 0) return;
    // "!!createrole 3 5" creates role 3 five times, all at the place and with the rotation of the
    // main player. A count that is zero, negative or no number creates none.
    for (int count = args.size() == 2 ? args.Int(1) : 1; count > 0; --count) {
        RoleManager& roles = base::Deref(Man::Roles(), "role manager");
        const MainPlayer& player = base::Deref(roles.Current(), "main player");
        roles.CreatRole(args.Int(0), player.Position(), player.RotationEuler(), true);
    }
}

void OpenPlayerCreate(Arguments) {
    // This has to be a reference, since the toggle must reach the shared setting and not a copy.
    // The notice is the same for on and off.
    bool& isOpen = SystemSetting::Instance().IsOpenCreateAllPlayer;
    isOpen = !isOpen;
    Notify(Done);
}

void GetPlayerNearNum(Arguments) {
    const int count = Client::CharacterManager::Instance().GetNearPlayerCount();
    // The form of Notify with numbers takes two, so the count fills both places.
    Notify(NearPlayers, count, count);
}

void GetNewTime(Arguments) {
    // Puts the device's local clock, cut from milliseconds to seconds, beside the time of TimeAPI,
    // so that a gap between them shows. The second notice gives the start and the offset that
    // TimeAPI holds.
    Notify(TwoNumbers, base::DateTime::LocalNow().ToUnixMilliseconds() / 1000, TimeAPI::GetTime());
    Notify(TwoNumbers, TimeAPI::GetBaseDef().StartTime, TimeAPI::GetBaseDef().TimeOffset);
}

void ShowFPS(Arguments args) {
    if (args.empty()) PerfMonitorManager::Instance().ShowFPS();
}

void ResCount(Arguments args) {
    if (const auto amount = args.SingleOr(10)) Resources().SetOnceLoadAmount(*amount);
}

void CloneCount(Arguments args) {
    if (const auto count = args.SingleOr(1))
        base::Deref(PanelManager::Current(), "panel manager").SetUICloneNum(*count);
}

struct Command {
    std::string_view word;
    // GMCommond compares this with the number of arguments before it calls run, which is what lets
    // run index that many without a check. Upper limits are up to each command.
    std::size_t leastArguments;
    void (*run)(Arguments);
};
// Words are matched exactly, including case and odd spellings. The lambdas must capture nothing,
// because run is a plain function pointer. A command that reads args[n] needs a leastArguments of
// at least n + 1, or its own check of the size.
constexpr Command Commands[] = {
    {"testroute", 3, TestRoute},
    {"testroutepath", 1, TestRoutePath},
    {"changebranch", 0, [](Arguments) { LogicModule<BaseLogic>().ChangeBranch_OnRequest(); }},
    {"openui", 1, [](Arguments args) { UIEventManager::Raise(UI_EVENT_TYPE::UI_EVENT_SHOW_UI, args.Int(0)); }},
    {"testevent", 1, [](Arguments args) { UIEventManager::Raise(UI_EVENT_TYPE::UI_EVENT_TEST, args.Int(0)); }},
    {"scriptevent", 2,
     [](Arguments args) { LogicModule<BaseLogic>().ClientScript_Request(args.Int(0), args.Int(1), -1, -1, -1); }},
    {"wizard", 0, ResetWizard},
    {"resetwizard", 0, [](Arguments) { Guide().ResetAllWizard(); }},
    {"finshwizard", 0, [](Arguments) { Guide().FinshAllWizard(); }},
    {"interruptwizard", 0, [](Arguments) { Guide().TryInterruptWizard(); }},
    {"fps", 0, ShowFPS},
    {"quest", 0, Quest},
    {"mem", 0, [](Arguments) { Debug::LogWarning(Resources().GetMemoryOutput()); }},
    {"memdetail", 0, [](Arguments) { Debug::LogWarning(Resources().GetMemoryOutputDetail()); }},
    {"memall", 0, [](Arguments) { Debug::LogWarning(Resources().GetAllLoadedSize()); }},
    {"createrole", 0, CreateRole},
    {"openplayercreate", 0, OpenPlayerCreate},
    {"getplayernearnum", 0, GetPlayerNearNum},
    {"getnewtime", 0, GetNewTime},
    {"fram_low", 0, [](Arguments) { UIEventManager::Raise(UI_EVENT_TYPE::UI_EVENT_FRAM_LOW); }},
    {"res_count", 0, ResCount},
    {"clone_count", 0, CloneCount},
};

// Drops text without the "!!" or with nothing behind it. The first word is looked up in Commands
// and the rest become its arguments; a word that isn't there goes to the server, if the account's
// auth is not 0.
void GMCommond(std::string_view gm_str) {
    if (!gm_str.starts_with("!!")) return;
    const std::string cmd(base::Trim(gm_str.substr(2)));
    if (cmd.empty()) return;
    const std::vector<std::string> parts = base::Split(cmd, " ");
    // The arguments only point into parts, so parts must outlive them, and a command must not keep
    // them after it returns.
    const Arguments args{std::span(parts).subspan(1)};
    const auto command = std::ranges::find(Commands, parts.front(), &Command::word);
    if (command != std::end(Commands))
        args.size() < command->leastArguments ? Notify(TooFewArguments) : command->run(args);
    else if (ClientLogic::LogicPlayer().GetAccountAuth() != 0)
        SendGM(cmd);
}

void ExecuteLua(std::string_view gm_str) {
    base::Deref(base::Deref(AppFacade::Instance().LuaMgr(), "script host").GetLuaState(), "script state")
        .RunText(gm_str);
}

} // namespace

void RegisterOtherConsole(script::Module& facade) {
    facade.Function("GMCommond", &GMCommond).Function("ExecuteLua", &ExecuteLua);
}

} // namespace LuaInterfaces
