/*
 * Drives the client from Lua as its scripts do: console lines go through GMCommond, and the events
 * they raise and the ids of the messages they send are compared. Further tests use the same script
 * state to load and pin resources, change settings and tune the presentation, then read the result
 * back from Lua or from the C++ singletons. Globals set by one RunText stay for the next, which
 * many tests rely on.
 */
#include "api/Register.h"
#include "app/boot/AppFacade.h"
#include "base/Format.h"
#include "common/framework/Man.h"
#include "media/effects/EffectManager.h"
#include "platform/DeviceSettings.h"
#include "platform/SystemSetting.h"
#include "resources/bundles/ResourceManager.h"
#include "resources/storage/GameConst.h"
#include "script/host/LuaManager.h"
#include "support/game/Arena.h"
#include "support/game/ClientFolders.h"
#include "support/game/TestMedia.h"
#include "support/game/TestWorld.h"
#include "world/battle/ClientDamageManager.h"

using namespace ClientLogic;

namespace {

class ConsoleTest : public testing::Test, protected TestWorld {
protected:
    ConsoleTest() {
        Enter();
        scripts.RunText("S, O = LuaInterfaces.SystemInterface, LuaInterfaces.OtherInterface");
        // Drops the events of entering the world, so that the first Type returns only those of its
        // own line.
        Events();
    }
    std::string Value(const std::string& expression) {
        return scripts.RunText("return tostring(" + expression + ")").at(0).Print();
    }
    /// The events that a line causes.
    std::string Type(const std::string& line) {
        // The line is put between single quotes in Lua, so it can't contain one itself.
        scripts.RunText("O.GMCommond('" + line + "')");
        return Events();
    }
};

// The handler of 155 notes 7, raises 151 from inside, whose handler notes 12, and notes 7 again:
// the inner event must put the outer one's arguments back. The second handler of 155 fails on
// purpose. That counts one error and still leaves arg_list_index at 0, hence the joined text 10.
TEST_F(ConsoleTest, EventsRunInsideEachOther) {
    scripts.RunText(R"(
        seen, errors = {}, 0
        function __G__TRACKBACK__() errors = errors + 1 end
        local function note() table.insert(seen, __UI_EVENTS_ARG_TABLE[__UI_EVENTS_ARG_TABLE.arg_list_index][1]) end
        RegisterEvent(155, function() note(); O.GMCommond('!!openui 12'); note() end)
        RegisterEvent(155, function() error('fails') end)
        RegisterEvent(151, note))");
    Type("!!testevent 7");
    EXPECT_EQ(Value("table.concat(seen, ' ')"), "7 12 7");
    EXPECT_EQ(Value("errors") + Value("__UI_EVENTS_ARG_TABLE.arg_list_index"), "10");
}

// Spaces around a word don't matter, but its case does: fps is a known word, FPS isn't. Such an
// unknown word has no effect for an ordinary player and is sent to the server as 534 once
// AccountAuth is 1. Known words that lack their number either raise 133 or do nothing.
TEST_F(ConsoleTest, KnownWordsActAndOthersAreForGameMasters) {
    EXPECT_EQ(Type("!! fram_low "), "408()");
    EXPECT_TRUE(Type("!!openui").starts_with("133(100,"));
    EXPECT_EQ(Type("!!getplayernearnum"), "133(106,0,0)");
    EXPECT_TRUE(Type("!!openplayercreate").starts_with("133(20,"));
    EXPECT_TRUE(SystemSetting::Instance().IsOpenCreateAllPlayer);
    for (const char* quiet :
         {"openui 1", "!!", "!!FPS", "!!quest", "!!quest x", "!!wizard  1", "!!createrole x", "!!res_count 3", "!!mem"})
        EXPECT_EQ(Type(quiet), "") << quiet;
    EXPECT_EQ(Sent(), std::vector<int>());

    for (const char* line : {"!!changebranch", "!!scriptevent 1 2", "!!quest 17"}) Type(line);
    EXPECT_EQ(Sent(), (std::vector<int>{666, 691, 534, 534}));
    // This is a copy, so the change counts only after SetModelInfo.
    PDPlayerModelInfo master = LogicPlayer().GetModelInfo();
    master.AccountAuth = 1;
    LogicPlayer().SetModelInfo(master);
    Type("!!FPS");
    EXPECT_EQ(Sent(), std::vector<int>{534});
}

// testroute takes a map, x and z, so 10 8 3 leads to {8, 0, 3}. testroutepath takes a row of the
// table Path, whose PosSet0 lists the coordinates by index: 0=4;1=0;2=9 is {4, 0, 9}.
TEST_F(ConsoleTest, LeadsThePlayerToAPlaceOrToThatOfAPath) {
    Add("Path", "INT SET SET\nPathID MapID PosSet0\n1 1=10 0=4;1=0;2=9");
    base::LogRecorder log;
    const auto isAt = [](base::Vec3 place) { return base::Distance(Hero().GetPosition(true), place) < 0.5f; };
    Type("!!testroute 10 8 3");
    Step(40);
    EXPECT_TRUE(isAt({8, 0, 3}) && log.Contains("测试的 testroute "));
    Type("!!testroutepath 1");
    Step(40);
    EXPECT_TRUE(isAt({4, 0, 9}) && log.Contains("测试的 testroutepath "));
    EXPECT_TRUE(Type("!!testroute 10 8").starts_with("133(100,"));
}

TEST_F(ConsoleTest, TellsTheTimeAndShowsTheFrameRate) {
    const std::string told = Type("!!getnewtime");
    EXPECT_EQ(std::ranges::count(told, ' '), 1);
    // The last of the ten digits is left open, so the clock may have moved on by up to nine
    // seconds.
    EXPECT_NE(told.find(",170000000"), std::string::npos) << told << ": the server's time";
    const auto isShown = [] { return engine::Node::Find("PerfMonitor/FPS/Window") != nullptr; };
    Type("!!fps 1");
    EXPECT_FALSE(isShown());
    Type("!!fps");
    EXPECT_TRUE(isShown());
    Type("!!fps");
    // The window is gone only after a further frame.
    Step();
    EXPECT_FALSE(isShown());
}

TEST(LocalConsole, MakesRolesWhereThePlayerStands) {
    Arena arena;
    const MainPlayer& player = arena.SpawnPlayer({3, 0, 4});
    const std::string id = std::to_string(arena.AddRoleRow());
    script::State lua;
    RegisterScripts(lua);
    // The three roles found below match the last line, an id with the count 3. A word that is no
    // number, the id 0, the count 0 and a surplus third word add none.
    for (const std::string& words : {std::string("x"), std::string("0 3"), id + " 0", id + " 1 1", id + " 3"})
        lua.RunText("LuaInterfaces.OtherInterface.GMCommond('!!createrole " + words + "')");
    const auto made = Man::Roles()->FindRolesByStaticID(std::stoi(id));
    ASSERT_EQ(made.size(), 3u);
    for (const auto& role : made) EXPECT_LT(base::Distance(role->Position(), player.Position()), 0.1f);
}

TEST_F(ConsoleTest, FetchesTextsAndRunsThem) {
    TempFolder folder;
    base::WriteFile(folder / "text", " 6 * 7\n");
    base::LogRecorder log;
    scripts.RunText("answers = ''; for _, name in ipairs{'none', 'text'} do O.GetUrlInfo('" + folder / "" +
                    "' .. name, function(text) answers = answers .. '[' .. text .. ']' end) end");
    // Waits for both requests, which may end in either order. The missing file only logs an error;
    // its callback isn't called, so answers holds one text, without the blanks around it.
    ASSERT_TRUE(ClientFolders::StepUntil([&] { return Value("answers") != "" && log.Contains("www is error!"); }));
    EXPECT_EQ(Value("answers"), "[6 * 7]");

    // ExecuteLua runs in the state of this manager and not in that of the test, so the answer is
    // read from there.
    AppFacade::Instance().AddManager<LuaManager>(ManagerConst::Lua);
    scripts.RunText("O.ExecuteLua('answer = 6 * 7')");
    EXPECT_EQ(AppFacade::Instance().LuaMgr()->GetLuaState()->Globals().GetDouble("answer"), 42);
    EXPECT_EQ(Value("(pcall(O.ExecuteLua, 'no script'))"), "false");
}

TEST_F(ConsoleTest, ScriptsLoadPinAndClearResources) {
    assets->Template(77, "Thing", TestAssets::Soon);
    scripts.RunText(R"(
        R = LuaHelper.GetResManager()
        R:StartLoad(77, 3, function(event, res, id, par) heard = event .. res.name .. id .. par end, 'p', nil, 0)
        R:SetResStatic(R, 77, true))");
    Step(2);
    EXPECT_EQ(Value("heard"), "3Thing77p");
    const auto isKept = [&](const std::string& list) {
        scripts.RunText("done = false; R:ClearAllUnUsedAssets(" + list + ", function() done = true end)");
        Step(2);
        EXPECT_EQ(Value("done"), "true");
        return Com::Res::ResourceManager::Instance().GetLoadedObject(77) != nullptr;
    };
    EXPECT_TRUE(isKept("nil"));
    // Owners of several Lua types, among them two empty tables and two 64-bit numbers that differ
    // in the last digit. Taking two neighbours for the same owner would lose the pin in the loop
    // below.
    scripts.RunText("owners = {R, 5, 'shop', {}, {}, print, uint64.New('12345678901'), uint64.New('12345678902')}");
    for (int owner = 1; owner < 8; ++owner) {
        // The next owner pins before the present one lets go, so at each check exactly one pin is
        // left to keep the resource.
        scripts.RunText(base::Format("R:SetResStatic(owners[{1}], 77, true); R:SetResStatic(owners[{0}], 77, false)",
                                     owner, owner + 1));
        EXPECT_TRUE(isKept("nil")) << owner;
    }
    scripts.RunText("R:SetResStatic(owners[8], 77, false)");
    // With no owner left, only the list of the call decides: {77} keeps the resource, {} lets it
    // go.
    EXPECT_TRUE(isKept("{77}"));
    EXPECT_FALSE(isKept("{}"));
}

TEST_F(ConsoleTest, EachSettingHasItsOwnReaderAndWriter) {
    SystemSetting::Instance().Init();
    const std::string switches =
        "{'ShowOthersTitle', 'ShowOthersFashion', 'ShowOthersWing', 'ShowOthersHalidom', 'ShowOthersGuard', "
        "'ShowOthersExpPet', 'ShowOthersHalo', 'ShowOthersBaby', 'ShowOthersAttend', 'ShowOthersFootprint', "
        "'ShowOthersSkill', "
        "'MuteMusic', 'MuteSound', 'ShowName', 'ShowTitle', 'EnableSystemMSG', 'GetEnable3DCamera', "
        "'GetShowPlayerDetail', "
        "'GetEnableBloom', 'IsSetDieActionDisabled', 'GetAutoPlayer', 'GetPowerSavingMode'}";
    // The writer's name comes from the reader's: GetAutoPlayer gives SetAutoPlayer,
    // IsSetDieActionDisabled gives SetDieActionDisabled. With all switches off, one at a time is
    // turned on and the others must stay off, which finds two that share a field. The volumes 0.5
    // and 0.25 are exact in binary, so they can be compared with ==.
    scripts.RunText("local switches = " + switches + R"(
        local function set(name, on) S['Set' .. name:gsub('^Get', ''):gsub('^IsSet', '')](on) end
        for _, name in ipairs(switches) do set(name, false) end
        for _, name in ipairs(switches) do
            set(name, true)
            for _, other in ipairs(switches) do assert(S[other]() == (other == name), name .. ' and ' .. other) end
            set(name, false)
        end
        for reader, value in pairs{RenderQuality = 1, ViewType = 1, AvatarAmount = 7, MaxFrameRate = 25, SoundVolume = 0.5,
                                   GetMusicVolume = 0.25, GetDeviceLevel = 1} do
            set(reader, value)
            assert(S[reader]() == value, reader)
        end
        S.LowerRenderQuality(); S.LowerRenderQuality()
        S.SetCloseLowerRenderQuality(true); S.SetAvatarAmountLimit(1, 2); S.SetShadowResId(3, 4); S.SetNotTransDistance(5)
        S.SetCameraVerticalAngle(6, 7); S.ApplyCameraValue(); S.StartPowerSavingMode(false))");
    const SystemSetting& settings = SystemSetting::Instance();
    // Set to 1 and lowered twice, the quality stops at 0.
    EXPECT_EQ(settings.RenderQuality(), 0);
    // Only the second arguments, 2 of SetAvatarAmountLimit and 4 of SetShadowResId, add up to 6.
    EXPECT_EQ(settings.AvatarAmountReduce + settings.REAL_SHADOW_ID, 6);
    EXPECT_EQ(settings.CameraVerticalMaxAngle, 7);
}

TEST_F(ConsoleTest, ScriptsTuneThePresentation) {
    scripts.RunText(R"(
        S.SetCritHitColor_Top(255, 0, 128); S.SetHealColor_Bottom(0, 0, 255); S.SetHealNumTitle('+'); S.SetDamageCritNumTitle('!')
        S.SetEffetManagerNum(0); S.SetSoundManagerNum(3); S.SetLod(0.5); S.SetGlobalLod(2); S.SetPacketMsgDealFps(30)
        S.SetitemQualityColor(257, Color.New(1, 0, 0, 1)); S.SetCharacterCreateShowTime(1); S.SetCharacterLimitModelNum(2)
        S.SetXRayMaterialResID(1); S.SetHeadFatiguePanelID(1, 2, 3, 4); S.SetSkillPosList2(1, 0, 2)
        S.OpenCameraDOF(1, 2, 3); S.CloseCameraDOF(); O.GCCollect(); O.GetMyLineId()
        assert(not S.IsOpenRecharge() and not S.SystemIsPause() and not S.IsiPhoneX() and S.Show_Name() == '')
        assert(S.GetScreenOrientation() and S.GetDeviceUniqueID() and S.GetAutoCurPercent() == 60)
        S.SetAutoCurPercent(40))");
    EXPECT_EQ(Sent().size(), 1u);
    EXPECT_EQ(ClientDamageManager::Instance().CritHitColor_Top, (base::Color{1, 0, 128 / 255.0f, 1}));
    EXPECT_EQ(ClientDamageManager::Instance().HealTitle, "+");
    EXPECT_EQ(Logic().GetPacketDealFps(), 30);
    // The effect exists, so it is the limit of 0 from SetEffetManagerNum that refuses it.
    AddTestEffect(*assets, 77, 1);
    EXPECT_EQ(Man::Effect()->CreatEffect(77), EffectManager::INVALID);
}

} // namespace
