/*
 * Tests what the player facades answer to scripts and what they send, against a world whose
 * tables, messages and frames each test supplies. The usual path is to add the configuration rows,
 * enter a map, feed server messages with Tell, and compare the text of Lua expressions with the
 * expected text. Requests go the other way: a script calls a facade and the test inspects the
 * message or event that results. Order matters, since answers depend on the messages told and the
 * frames stepped so far. The last two tests make random calls in place of chosen ones.
 */
#include "api/player/PlayerTest.h"
#include "logic/modules/combat/CombatLogic.h"
#include "logic/modules/quests/NPCLogic.h"
#include "logic/protocol/combat/CombatMessages.h"
#include "logic/protocol/combat/SkillMessages.h"
#include "logic/protocol/player/OtherPlayerMessages.h"
#include "logic/protocol/player/PlayerMessages.h"
#include "logic/protocol/player/TunnelMessages.h"
#include "logic/protocol/quests/QuestMessages.h"
#include "presentation/bridge/LogicGraphicInterface.h"
#include "presentation/characters/CharacterMoveLogic.h"
#include "support/game/RandomCalls.h"

using namespace ClientLogic;
using Client::Command;

// After a login without a character, numbers come back as marks for "none": 255, 65535 and
// 4294967295 are the largest values of 8, 16 and 32 unsigned bits, and the camp is -1. Scripts
// must compare with these marks and not with zero. A name has no such mark, so asking for it is an
// error. Item 6 has no row in the table and cannot be used.
TEST_F(PlayerFacades, AnswerWithoutAMainPlayer) {
    Add("Item", "INT INT INT\nID NeedLevel NeedSituation\n5 10 3");
    Login();
    Expect({{"Property.GetMainPlayerFight(), Property.GetCamp(), Property.GetMainPlayerLevel()", "255 -1 65535"},
            {"Property.GetMainPlayerName()", "error"},
            {"Property.GetMainPlayerUniqueID(), Property.GetMainPlayerBranch()", "4294967295 255"},
            {"Stage.GetName(), Relive.IsMainPlayerDie(), WorldMap.GetMainPlayerPos()", " false (0,0,0)"},
            {"WorldMap.FindPath(1, print), got(Property.GetMainPlayerPOsition)", "false {}"},
            {"Item.ItemIsCanUse(5), Item.ItemIsCanUse(6)", "true false"},
            {"tostring(Stage.New()), Horse.__tostring(Horse.New())",
             "LuaInterfaces.StageInterface LuaInterfaces.HorseInterface"},
            {"Character.GetPosition(7, 1, 2, 3)", "1 2 3"},
            {"select(2, pcall(Base.GetDaily, 1, 2, 3)):match('invalid.*')",
             "invalid arguments to method: LuaInterfaces.BaseInterface.GetDaily"}});
}

TEST_F(PlayerFacades, KeepNothingForACharacterWhenNobodyPlays) {
    Login();
    // All three calls store under a character, the first because its last argument is false. With
    // true, as in the check after the loop, the value is shared between characters and can be kept
    // without one.
    for (const char* call : {"SetPlayerPrefsInt('k', 5, false)", "SetGuidInt('k', 5)", "SetCharInt('k', 5)"})
        EXPECT_EQ(Ask(std::string("Base.") + call), "error") << call;
    EXPECT_EQ(Ask("Base.SetPlayerPrefsInt('k', 5, true), Base.GetPlayerPrefsInt('k', 0, true)"), "nil 5");
}

TEST_F(PlayerFacades, KeepWhatACharacterStoresWhileItsFirstMapLoads) {
    Login();
    // The name has to be there before the map loads, because SetCharInt makes it part of its key:
    // ReckonWithTimesAndNumbers finds such a value under 'Player100_k'.
    LogicPlayer().GetCharList().Chars[0].Name.SetString("Player100");
    scripts.RunText(R"(
        for _, event in ipairs {5, 37, 10} do
            RegisterEvent(event, function()
                kept = (kept or 0) + 1
                Base.SetGuidInt('k', kept) Base.SetCharInt('k', kept)
            end)
        end)");
    Enter();
    // The handlers ran three times in all, and the last value was kept both by the character's
    // identifier and by its name, so both were known by the time of the last event.
    EXPECT_EQ(Ask("kept, Base.GetGuidInt('k', 0), Base.GetCharInt('k')"), "3 3 3");
}

// The last rows show three places for the same key. A preference stored with false is the one that
// GetGuidInt reads, and a shared read with true does not see it. SetCharInt writes to the shared
// preferences under the name, an underscore and the key. Deleting 'k' with false therefore removes
// the value of GetGuidInt, which falls back to 9, while GetCharInt still finds 6.
TEST_F(PlayerFacades, ReckonWithTimesAndNumbers) {
    Enter();
    // A day has 86400 seconds, so 86399 is still day 0, and -1 also counts as day 0. A lone
    // argument to GetDaily shifts the current time: 86400 gives one day less. GetAppointTime's
    // 518400 is three days after 259200, the moment that GetWeek places in week 1. Widening keeps
    // the sign of a short, so -1 becomes 18446744073709551615, whereas narrowing keeps the low 32
    // bits, so 4294967296 becomes 0. DistIsNear ignores height and includes the limit: 3 and 4
    // give exactly 5, despite the 100 between them.
    Expect(
        {{"Base.GetDaily(86399, 0), Base.GetDaily(86400, 0), Base.GetDaily(-1, 0)", "0 1 0"},
         {"Base.GetDaily(), Base.GetDaily(86400), Base.GetDailyTime(5) - Base.GetDailyTime()", "19675 19674 5"},
         {"Base.GetDailyTime(2 * 86400 - 1, 3600), Base.GetWeek(3 * 86400, 0), Base.GetAppointTime(1, 3, 0)",
          "90000 1 518400"},
         {"Base.IS_VALID_UINT(4294967295), Base.IS_VALID_UINT(-1), Base.IS_VALID_BYTE(255)", "false true false"},
         {"Base.IS_VALID_FLOAT(0), Base.IS_VALID_BOOL(true), Base.IS_VALID_LONG(int64.New(-1))", "false true false"},
         {"Base.ForceConverShortToULong(-1), Base.ForceConverUShortToULong(65535)", "18446744073709551615 65535"},
         {"Base.ForceConverLongToInt(int64.New('4294967296')), Base.ForceConverIntToUInt(-1)", "0 4294967295"},
         {"Base.DistIsNear(Vector3.New(0, 0, 0), Vector3.New(3, 100, 4), 5)", "true"},
         {"Base.SetPlayerPrefsInt('k', 5, false), Base.GetPlayerPrefsInt('k', 0, true), Base.GetGuidInt('k', 0)",
          "nil 0 5"},
         {"Base.GetCharInt('k'), Base.SetCharInt('k', 6), Base.GetPlayerPrefsInt('Player100_k', 0, true)", "-1 nil 6"},
         {"Base.DeletePlayerPrefsKey('k', false), Base.GetGuidInt('k', 9), Base.GetCharInt('k', 0)", "nil 9 6"}});
}

TEST_F(PlayerFacades, DescribeThePlayerAndWhatIsAroundIt) {
    Add("PvpLevel", "INT INT INT INT\nID Level BronzeExp0 BronzeReward0\n1 0 100 7");
    Enter({10, 0, 30});
    PlayerDetail& detail = LogicPlayer().GetPlayerDetail().Detail;
    // 65537 is 1 * 65536 + 1. GetCamp answers with 1, while GetMainPlayerBaseProperty(76) returns
    // the whole number from the same property.
    detail.BaseProp[PropertyType::CAMP_TID] = 65537;
    detail.ExtProp[PlayerPropertyType::PVP_EXP] = 306;
    detail.CurrencyBox.Amount[2] = 40;
    Tell(MonsterAt(201, {10, 0, 35}, 32, 60));
    PDNewMonster owned = MonsterAt(202, {10, 0, 35.5f});
    // The owner is what tells the two monsters apart for JudgeOtherPlayerMonster, which is false
    // for 201 and true for 202.
    owned.OwnerGUID = 77;
    Tell(owned);
    Tell(PlayerAt(101, {11, 0, 30}));
    Expect(
        {{"Property.GetCamp(), Property.GetMainPlayerPVPExp(), Property.GetMainPlayerPVPLevelUpAward(0)", "1 0.5 7"},
         {"Currency.GetAmount(2), Property.GetMainPlayerModelId(), Property.GetMainPlayerModelFight(-1)", "40 7 0"},
         {"Property.GetMainPlayerBaseProperty(76), Stage.GetName()", "65537 Player100"},
         {"Property.GetMainPlayerExtProperty(999)", "error"},
         {"got(Property.GetMainPlayerPOsition)[2], WorldMap.GetCharPos(101)", "30 (11,0,30)"},
         {"Base.GetObjCurHP(201), Base.GetObjRealMaxHP(201), Base.GetObjCurHP(9), Base.GetMonsterTemplateID(201)",
          "60 100 -1 32"},
         {"got(Property.GetPlayerPropertyByGUID, 201).isBoss, got(Property.GetPlayerPropertyByGUID, 101).GUID",
          "true 101"},
         {"got(WorldMap.GetMapObjPos, 10), got(Scene.GetNearPlayerList)", "{Boss,(10,0,35)} {101}"},
         {"Character.GetLevel(201), Character.GetRace(201), Character.GetRace(101)", "10 -1 0"},
         {"Base.JudgeOtherPlayerMonster(uint64.New(201)), Base.JudgeOtherPlayerMonster(uint64.New(202))", "false true"},
         {"Property.GetMonsterRelationInfo(202)", ""},
         {"Scene.GetCurrentMapID(), Base.IsServerMap(), Base.IsStuck()", "10 true false"}});
    // The text about the monster contains its owner's name, which the client learns from this
    // message. Until then GetMonsterRelationInfo answers with an empty string, so a screen may
    // have to ask again.
    PDGetCharInfoResult owner;
    owner.CharGUID = 77;
    owner.CharName.SetString("Bob");
    Tell(owner);
    EXPECT_EQ(Ask("Property.GetMonsterRelationInfo(202)"), "Bob的怪物");
    // The direction is 90 minus the yaw, brought into the range of a full turn: 90 - 300 is -210,
    // and adding 360 gives 150. The script rounds before comparing, so small errors of the float
    // do not matter.
    for (const auto& [yaw, turn] : {std::pair{0.0f, "90"}, {300.0f, "150"}}) {
        Hero().SetEulerAngles({0, yaw, 0}, true);
        EXPECT_EQ(Ask("math.floor(WorldMap.GetMainPlayerDirection().z + 0.5)"), turn);
    }
    scripts.RunText("Property.SetCampResID(2, 55) Property.SetVIPResID(56)");
    EXPECT_EQ(Client::StageManager::Instance().GetCampResID(2), 55);
    EXPECT_EQ(Client::StageManager::Instance().GetVIPResID(), 56);
}

TEST_F(PlayerFacades, CallBackWithRepliesThatScriptsMayKeep) {
    Enter();
    scripts.RunText(R"(
        heard = {}
        local guid = uint64.New(77)
        Base.RequestCharName(guid, function(...) table.insert(heard, show(...)) end)
        Base.GetOtherPlayerInfo(guid, function(_, info) detail = info end)
        Base.RequestTargetBaseInfo(guid, function(info) summary = info end))");
    // Each of the three calls sends its own request, although they ask about the same character.
    EXPECT_EQ(Sent().size(), 3u);
    PDGetCharInfoResult name;
    name.CharGUID = 77;
    name.CharName.SetString("Bob");
    Tell(name);
    // The same reply a second time must not reach the callback again: heard holds a single "77
    // Bob" at the end.
    Tell(name);
    PDOtherPlayerInfoResult detail;
    detail.ObjType = 1;
    detail.Value = 77;
    detail.CharName.SetString("Bob");
    detail.SkillSlotList.SkillSlotList[3].RealSkillID = 1003;
    Tell(detail);
    PDWorldClientToClientSC summary;
    summary.Cmd = PDWorldClientToClientSC::PlayerBaseInfo;
    std::uint8_t index = 0;
    // The second and fourth arguments pack several values. In the second, fields of 16 bits hold
    // 1, 2, 39 and 2 from the lowest up, of which 39 comes out as the level. In the fourth, the
    // low half is 1 for being online and the high half is 5000 for fighting. The other three are
    // the identifier, the guild 8 and the team 9.
    for (const std::int64_t arg : {77ll, 1 | 2 << 16 | 39ll << 32 | 2ll << 48, 8ll, 1 | 5000ll << 32, 9ll})
        summary.SetArg_INT64(index++, arg);
    summary.StrArg2.SetString("Bob");
    Tell(summary);
    Tell(PDOtherPlayerInfoResult()); // takes the same message from the pool
    Expect({{"heard, Base.GetOtherPlayerName(), got(Base.PDOtherPlayerInfoResult2Lua, detail).GUID", "{77 Bob} Bob 77"},
            {"got(Base.ClientSkillSlotList2Lua, got(Base.PDOtherPlayerInfoResult2Lua, detail).SkillSlotList, 3)",
             "{RealSkillID=1003,RuneLevel=1}"},
            {"summary.StrArg2:GetString(), got(Base.PlayerBaseInfo2Lua, summary)",
             "Bob "
             "{camp_id=2,fighting=5000,guild_id=8,guild_name=,is_online=true,level=39,player_name=Bob,role=2,sex=1,"
             "team_id=9}"}});
}

TEST_F(PlayerFacades, SendEachRequestFromACleanRecord) {
    Enter();
    // The order of the rows matters. The first fills all arguments and the text, so the second
    // shows that nothing of it is left: unset arguments go out as -1. The two calls that raise
    // many levels pack their numbers in pairs, but in opposite order. SkillLevelUpAll puts the
    // first of a pair in the high half, so 2 and -1 give 2 * 4294967296 - 1 = 8589934591.
    // RuneLevelUpAll puts it in the low half, so 1 and 2 give 1 + 2 * 4294967296 = 8589934593.
    for (const auto& [call, request] : std::initializer_list<std::pair<const char*, const char*>>{
             {"Npc.SendNpcServiceCmd(23, 1, 1, 2, 3, 4, 5, 'text')", "23/1: 1 2 3 4 5text"},
             {"Npc.SendNpcServiceCmd(23, 1)", "23/1: -1 -1 -1 -1 -1"},
             {"Npc.SendNpcServiceCmd(23, 1, 5, -2)", "23/1: 5 -2 -1 -1 -1"},
             {"local n = int64.New('1099511627776') Npc.SendNpcServiceCmdEx(1, 2, n, 0, 0, 0, 0, '')",
              "1/2: 1099511627776 0 0 0 0"},
             {"Skill.AskSkillLevelUp(9)", "7/0: 9 0"},
             {"Skill.SkillBranckLevelUp(1)", "7/0: 0 1 1"},
             {"Skill.AskAvticeRune(9)", "5/0: 9"},
             {"Skill.RuneQualityUp(9)", "10/0: 9"},
             {"Skill.AskRuneCoreLevelUp()", "11/0:"},
             {"Skill.SkillLevelUpAll(1, 1, 2, -1, 0, 0, 0, 3)", "7/1: 4294967297 8589934591 0 3"},
             {"Skill.RuneLevelUpAll(1, 2, 3, 0, 5, 0, 7)", "8/1: 8589934593 3 5 7"},
             {"PVP.Carnival1V1Challenge_Request(int64.New(8), true, false)", "42/1: 8 0 0"}})
        EXPECT_EQ(Service(call), request) << call;
    // Arguments that the script leaves out are sent as -1, so a receiver can tell them from a
    // zero.
    EXPECT_EQ(ScriptEvent("Base.ClientScriptRequest(100005)"), (std::array{100005, -1, -1}));
    EXPECT_EQ(ScriptEvent("Base.ClientScriptRequest(1, 2, 3, 4, 5)"), (std::array{1, 2, 5}));
    EXPECT_EQ(ScriptEvent("Scene.LeaveScene_Request()"), (std::array{100000, 0, -1}));
    EXPECT_EQ(ScriptEvent("Relive.ReliveLeave()"), (std::array{100005, 0, -1})) << "alive";

    // Health decides which way a call takes. ReliveLeave raised a script event while the character
    // lived, and with no health left the same call sends a PDPlayerRelive of type 4.
    LogicPlayer().SetCurHP(0);
    for (const auto& [call, type] :
         {std::pair{"CostRelive", 0}, {"ReliveReturn", 1}, {"LocalRelive", 3}, {"ReliveLeave", 4}}) {
        scripts.RunText("Relive." + std::string(call) + "()");
        EXPECT_EQ(Receive<PDPlayerRelive>().Type, type) << call;
    }
    scripts.RunText("Scene.Transmission_Request(1) assert(not WorldMap.FindPath(1, print))");
    // Each of the two refused journeys reports itself with an event, and neither reaches the
    // server, as the next check shows.
    EXPECT_EQ(Events(), "424(1) 424(1)") << "the dead don't travel";
    EXPECT_TRUE(Sent().empty());

    Enter({}, 12);
    // Reads and drops the events of the entry, so that the last check looks at what CostRelive
    // caused.
    Events();
    EXPECT_EQ(ScriptEvent("Relive.CostRelive()"), (std::array{100004, 0, -1})) << "on a map of the client's own";
    EXPECT_TRUE(Events().ends_with("115()"));
}

TEST_F(PlayerFacades, KnowSkillsAndRunes) {
    Add("SkillTemplate", R"(
        INT STRING INT INT    INT     INT  INT   SET
        ID  Name   Pos Branch SubType Icon CDID1 Option
        1   Blast  3   0      0       11   5     [初始技能]=1
        2   Frost  3   0      2       12   -1    -)");
    Add("Skill",
        "INT INT INT INT INT\nID TemplateID RuneID RuneQuality CD1Tick\n1003 1 0 0 8000\n702 2 70 2 0\n705 2 70 5 0");
    Enter();
    PDGetSkillsResult learned;
    // Skills 705 and 702 belong to the same rune 70, with qualities 5 and 2, so the questions
    // below can show which one stands for the rune. Skill 1003 is the ordinary skill of the same
    // position.
    for (const auto& [id, level, quality] : {std::tuple{1003, 4, 0}, {705, 1, 5}, {702, 1, 2}}) {
        SkillInfo skill;
        std::tie(skill.SkillID, skill.Level, skill.RuneQuality) = std::tie(id, level, quality);
        learned.Skills.SkillList.Add(skill);
    }
    Tell(learned);
    PDGetSkillSlotResult slots;
    SkillSlotInfo& slot = slots.SkillSlot.SkillSlotList[3];
    // Skill 705 goes into the second place and the first stays empty, hence {-1,705} from
    // GetEquipRuneIDByPos. IsEquipRune counts places from one and answers 2.
    std::tie(slot.SkillID, slot.IsActive, slot.RuneIDList[1], slot.RuneLevel) = std::tuple(1003, 1, 705, 6);
    Tell(slots);
    PDCDInfo cooling;
    cooling.ID = 5;
    cooling.TotalTime = 8000;
    Tell(cooling);
    // Ten frames of a tenth of a second use up 1000 of the 8000 milliseconds, which leaves the
    // 7000 expected below.
    Step(10, 0.1f);
    // Rune 70 is represented by its learned skill of the highest quality, 705. Its level 4 is that
    // of skill 1003 and its rune level 6 that of the slot, although 705 was learned at level 1.
    // The result is remembered: lowering MaxRuneQuality to 4 changes nothing until
    // CleanUpRuneDataList is called, after which 705 with quality 5 is out of range and 702 takes
    // its place. Scripts that change the limit must therefore clean up before they ask.
    Expect({{"got(Skill.GetRuneInfo, 70)", "{isactive=true,level=4,runelevel=6,runestage=5,runestar=0,skillid=705}"},
            {"got(Skill.GetRuneInfo, 71)", "{isactive=false,level=1,runelevel=1,runestage=0,runestar=0,skillid=-1}"},
            {"(function() Skill.MaxRuneQuality = 4 end)(), got(Skill.GetRuneInfo, 70).skillid", "nil 705"},
            {"Skill.CleanUpRuneDataList(), got(Skill.GetRuneInfo, 70).skillid", "nil 702"},
            {"got(Skill.GetSkillInfo, 0, 0).name, DBC.GetConfigInt(got(Skill.GetSkillInfo, 1003).config, 'CD1Tick', 0)",
             "Blast 8000"},
            {"got(Skill.GetSkillInfo, 9)", "{level=1,name=,runelevel=1,runestage=0,runestar=0,skillid=-1}"},
            {"got(Skill.GetCurrentJobBranchSkill, 0), got(Skill.GetRuneSkillIDByJobBranchPos, 0, 0, 3)",
             "{1003} {702,705}"},
            {"got(Skill.GetCurrentJobBranchSkill, 1)", "error"},
            {"Skill.IsInitSkill(1003, 0), Skill.IsInitSkill(705, 0), Skill.GetSlotSkillID(3), Skill.GetSlotSkillID(4)",
             "true false 1003 -1"},
            {"got(Skill.GetSkillCD, 3), got(Skill.GetSkillCD, 11), Skill.IsSkillCD(3)",
             "{LeftTime=7000,TotalTime=8000} {} true"},
            {"Skill.GetCD(5), Skill.GetCD(-1), Skill.GetCDID(3), Skill.GetCDTotalTime(6)", "7000 0 5 -1"},
            {"got(RuneSlot.GetRuneSlotInfo, 3), got(RuneSlot.GetRuneSettingInfo, 3)", "{} {5=12,6=0,7=Frost,8=705}"},
            {"RuneSlot.IsEquipRune(705, 3), RuneSlot.IsEquipRune(705, 17)", "2 -1"},
            {"RuneSlot.GetEquipSlot(3, 702), RuneSlot.GetEquipSlot(3, 705)", "1 -1"},
            {"got(RuneSlot.GetEquipRuneIDByPos, 3), got(RuneSlot.GetSlotSkillsCurrentBranch)[1]", "{-1,705} 1003"},
            {"RuneSlot.IsOpenRuneSlot(17)", "error"}});
}

// The fight value adds one skill for each rune learned. Rune 70 gives 100, and skill 711 of rune
// 71 makes it 300. Skill 712 then takes the place of 711 and belongs to the same rune, so the sum
// is 100 + 300 = 400 and not 600. Deleting it returns the value to 100.
TEST_F(PlayerFacades, KnowARuneThatIsLearnedDuringPlay) {
    Add("SkillTemplate", "INT STRING INT INT INT\nID Name Pos Branch SubType\n2 Frost 3 0 2");
    Add("Skill", R"(
        INT INT        INT    INT         SET
        ID  TemplateID RuneID RuneQuality RuneOption
        702 2          70     2           FIGHTING_RUNE_QUALITY=100(1)
        711 2          71     1           FIGHTING_RUNE_QUALITY=200(1)
        712 2          71     2           FIGHTING_RUNE_QUALITY=300(1))");
    Enter();
    PDGetSkillsResult learned;
    SkillInfo skill;
    skill.SkillID = 702;
    learned.Skills.SkillList.Add(skill);
    Tell(learned);
    const auto change = [&](int rune) {
        PDSkillChange change; // at the first free place, which leaves the count as it is
        change.Pos = 1;
        change.Skill.SkillID = static_cast<std::uint32_t>(rune);
        Tell(change);
    };
    // Cleaning up comes first because rune data is remembered between questions, and its own empty
    // result is the nil at the start of each answer.
    constexpr const char* ask =
        "Skill.CleanUpRuneDataList(), got(Skill.GetRuneInfo, 71).isactive, Skill.GetAllRuneSkillFightValue()";
    Expect({{ask, "nil false 100"}});
    change(711);
    Expect({{ask, "nil true 300"}});
    change(712);
    Expect({{ask, "nil true 400"}}); // it has grown
    PDDeleteSkill gone;
    gone.Pos = 1;
    Tell(gone);
    Expect({{ask, "nil false 100"}});
}

TEST_F(PlayerFacades, SendThePlayerOnItsWay) {
    Add("Path", "INT SET SET\nPathID MapID PosSet0\n1 1=10 0=12;1=0;2=3");
    Add("Transmission", "INT SET SET\nID CampIDSet Limit\n7 - TL_LEVEL=0(11,-1)\n8 - TL_LEVEL=0(-1,10)");
    // The town lists three transmissions in order. Number 6 has no row, 7 starts at level 11 and 8
    // ends at level 10, so the expected answer 8 means that the first two were passed over.
    Add("WorldMap", "INT SET\nID TransmissionList\n1 1=6;2=7;3=8");
    Enter();
    scripts.Globals().Push("town", Config().GetRow("WorldMap", 1));
    scripts.RunText("arrivals = 0 function arrive() arrivals = arrivals + 1 end");
    Expect({{"Scene.GetWorldMapTransmission(town), Scene.GetWorldMapTransmission(nil)", "8 -1"},
            {"WorldMap.FindPath(-1, 6, 2.5, arrive), Base.IsMainPlayerMoveEnd()", "true false"}});
    // FindPath returns at once and the walk happens in the frames, so arrive can only be counted
    // after stepping.
    Step(20);
    Expect({{"arrivals, WorldMap.GetMainPlayerPos()", "1 (6,0,2.5)"},
            {"WorldMap.SetPrePath_Trans(1, 7, arrive, true)", ""}});
    // Path 1 ends at (12,0,3), the three numbers of its PosSet0, and arriving there calls arrive a
    // second time.
    Step(60);
    Expect({{"arrivals, WorldMap.GetMainPlayerPos()", "2 (12,0,3)"},
            {"Base.SetAutoCobmatType(2), WorldMap.FindPath(10, 40, 40, arrive), Base.IsAutoCombatType()",
             "nil true true"}});
    Client::Command().HoldAutoCombat();
    EXPECT_EQ(Ask("Base.IsAutoCombatType()"), "false") << "as its event tells the screens";
    Client::Command().ReleaseAutoCombat();
    Expect({{"Base.IsAutoCombatType(), Base.StopAutoCombat(), Base.IsAutoCombatType()", "true nil false"},
            {"Base.IsMainPlayerMoveEnd()", "true"}});
    // The walk to (40,40) was broken off, and these frames show that its callback is not called
    // late: the count stays 2.
    Step(5);
    EXPECT_EQ(Ask("arrivals"), "2");
}

TEST_F(PlayerFacades, APathBehindADoorBeginsThereHoweverLateTheServerAnswers) {
    Add("Path", "INT SET SET\nPathID MapID PosSet0\n1 1=10 0=30;1=0;2=30\n3 1=11 0=12;1=0;2=3");
    Add("Transmission", "INT INT INT INT\nID Type PathID MapID\n7 0 1 11");
    scripts.RunText("places = '' function arrive() places = places .. Scene.GetCurrentMapID() .. ' ' end");
    for (const char* journey : {"WorldMap.SetAllPath(3, arrive)", "WorldMap.SetPrePath_Trans(3, 7, arrive)",
                                "WorldMap.SetPrePath_Trans(3, 7, arrive, true, 0, 2)"})
        for (const int delay : {1, 4, 10, 18}) { // frames
            Enter();
            scripts.RunText(std::string("places = '' ") + journey);
            Step(delay);
            // Path 3 lies on map 11, so nothing may be reported while the character is still on
            // map 10, not even when it nears the door.
            EXPECT_EQ(Ask("places"), "") << journey;
            Enter({4, 0, 3}, 11);
            Step(120);
            // One entry means that the callback ran once, and its number shows that it ran on the
            // map behind the door.
            EXPECT_EQ(Ask("places"), "11 ") << journey << " after " << delay;
        }

    Enter();
    scripts.RunText("WorldMap.SetPrePath_Trans(1, 7, arrive)");
    // While this transmission is under way the character must stand still for all of the 100
    // frames. Once it is broken off below, he sets out, which is why he has not arrived 20 frames
    // later.
    bridge->OnSkillTransmission(7, 5, 0);
    Step(100);
    Expect({{"WorldMap.GetMainPlayerPos()", "(2.5,0,2.5)"}}); // or he would break it off himself
    bridge->OnSkillTransmissionBreak(7, 0);
    Step(20);
    EXPECT_FALSE(Hero().IsArrived());
    Command().ControlFadeIn();
    Hero().MoveLogic().MoveEnd();
    Command().ControlFadeOut();

    // This time control is taken and given back straight after the path is set. He is at rest 100
    // frames later, so the journey is dropped and not resumed when control ends.
    scripts.RunText("WorldMap.SetPrePath_Trans(1, 7, arrive)");
    Command().ControlFadeIn();
    Command().ControlFadeOut();
    Step(100);
    EXPECT_TRUE(Hero().IsArrived()) << "he has gone his own way";
}

TEST_F(PlayerFacades, TellHowQuestsStand) {
    // SubmitCheck pairs a flag with its target: 0(0,10) compares flag 0 with 10, and with that
    // flag at 3 the description reads "3 / 10". Condition has a text for the first check alone, so
    // the line of the second takes its 40 from the HookEvent entry 3(40).
    Add("Quest", R"(
        INT SET                 SET                  SET
        ID  HookEvent           SubmitCheck          Condition
        1   a=12(31);b=3(40)    a=0(0,10);b=0(1,1)   0=Wolves
        2   a=3(5);b=-1;c=3(6)  a=0(0,1);b=0(2,1)    -)");
    Enter();
    PDQuestList list;
    for (const std::uint16_t id : {1, 2}) {
        DBQuest quest;
        std::tie(quest.QuestID, quest.Status, quest.Flag[0], quest.Flag[6]) = std::tuple(id, QS_ACCEPTED, 3, 9);
        list.Data.DoingQuest.Add(quest);
    }
    Tell(list);
    // Positions in the list start at zero, so position 1 holds quest 2 and positions 2 and -1 are
    // outside and give -1. A quest that is not being done has flags of 0, an empty description and
    // 4294967295 as its time.
    Expect(
        {{"Quest.GetQuestSize(), Quest.GetDoingQest(1), Quest.GetDoingQest(2), Quest.GetDoingQest(-1)", "2 2 -1 -1"},
         {"Quest.QuestGetFlag(1, 6), Quest.QuestGetFlag(1, 7), Quest.QuestGetFlag(3, 0)", "9 0 0"},
         {"Quest.GetQuestDesc(1)", "Wolves 3 / 10\n到达40 0 / 1"},
         {"Quest.GetQuestCurrent(1), Quest.GetQuestTarget(1), Quest.IsPaymentQuest(1)", "3 10 false"},
         {"Quest.GetQuestDesc(3), Quest.GetQuestTransPath(3), Quest.GetQuestDoingAccpetTime(3)", " -1 4294967295"},
         {"got(Quest.GetQuestInfo, 2)[3], got(Quest.GetQuestInfo, 2)[6], got(Quest.GetQuestInfo, 2)[9]", "1 nil 1"}});
    // Empties the record of requests, so that the next reading holds just the two made below.
    Sent();
    scripts.RunText("Quest.AcceptQuest(7) Quest.AbandonQuest_OnRequest(1)");
    EXPECT_EQ(Sent(), (std::vector<int>{MessageId<PDAcceptQuest>, MessageId<PDAbandonQuest>}));

    PDRemoveQuestResult handedIn;
    handedIn.QuestID = 1;
    Tell(handedIn);
    // Quest 2 has moved up to position 0, so scripts must not keep a position across a removal.
    Expect(
        {{"Quest.GetQuestSize(), Quest.GetDoingQest(0), Quest.GetDoingQest(1), Other.GetMissionLst()", "1 2 -1 {2}"}});
}

// Under the sanitizers these find what outlives its memory or reaches beyond it.
TEST_F(PlayerFacades, NoRowOfCallsCrashesTheClient) {
    Login();
    StopListening();
    // Stage is left out of the list, because its operations leave the world and the later rounds
    // would then have nothing to act on. The next test includes it.
    RandomCalls calls(scripts,
                      "{Property, Base, Relive, Character, Achieve, Currency, Skill, RuneSlot, WorldMap, Scene, Quest, "
                      "PVE, PVP, Npc, Item, Horse, Fashion, Mall}",
                      "{Vector3.New(5, 0, 5)}");
    // Map 0 stands for the time before the first entry, when no character is in the world. Each of
    // the three turns makes 16 * 1500 = 24000 calls.
    for (const std::uint16_t map : {0, 10, 12}) {
        if (map != 0) Enter({9, 0, 9}, map);
        if (map == 10) AddEnemy(7, {11, 0, 9});
        for (int round = 0; round < 16; ++round) {
            calls.Make(1500);
            // A frame after each batch lets the client act on what the calls have left behind,
            // under a guard like the one around the longer run below.
            base::Guard("frame", [&] { Frame(0.2f); });
            Sent();
        }
        base::Guard("frames", [&] { Step(20); });
    }
    // Calls refused for their arguments do not reach the operations, so a low share would mean
    // that the test passes without having tried much.
    EXPECT_GT(calls.ShareReached(), 0.8) << "the share that took a call at all";
}

TEST_F(PlayerFacades, TheWorldCanBeLeftAtAnyMoment) {
    Login();
    StopListening();
    RandomCalls calls(scripts, "{Stage, Base, Relive, Scene, WorldMap, Skill, Item}", "{Vector3.New(5, 0, 5)}");
    // Stage is among the facades here, so a batch may end the session. Each round therefore
    // reconnects and enters again, on map 10 and map 12 in turn, and frames go on between the
    // batches whether or not the world is still there.
    for (int round = 0; round < 12; ++round) {
        base::Guard("entry", [&] {
            Reconnect();
            Enter({9, 0, 9}, round % 2 == 0 ? 10 : 12);
        });
        for (int part = 0; part < 6; ++part) {
            calls.Make(60);
            base::Guard("frame", [&] { Frame(0.2f); });
        }
    }
    EXPECT_GT(calls.ShareReached(), 0.5) << "the share that took a call at all";
}
