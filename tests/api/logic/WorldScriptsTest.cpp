/*
 * Puts objects into a client session through server messages and checks what Lua sees of them,
 * changes in them and may keep of them. The fixture enters a scene, registers the classes and
 * stores the object box and the main player as script globals; Announce and Delete then feed
 * messages to the session. Scripts and C++ work on the same objects, so several tests write on one
 * side and read on the other. Further tests cover event handlers, the clock, the word filter, the
 * log and long runs of random calls.
 */
#include "api/Register.h"
#include "base/Log.h"
#include "logic/objects/LogicObjBox.h"
#include "support/game/RandomCalls.h"
#include "support/game/ScriptTest.h"
#include "support/logic/LogicSession.h"

using namespace ClientLogic;

namespace {

// Rows within a test share the script globals box, me and guid, and some tests assign new values
// to them, so a later row may depend on that.
class WorldScripts : public ScriptTest {
protected:
    // The scene is entered first because the script fetches the main player at once. guid equals
    // the CharGUID that Announce sends, 2^64 - 2, a value that would be rounded as a Lua number.
    WorldScripts() {
        session.EnterScene();
        RegisterLogicScripts(lua);
        lua.RunText(R"(
            setmetatable(_G, {__index = ClientLogic})
            box, me = LogicClient.GetSingleton(-1):GetObjBox(), LogicClient.GetSingleton():GetMainPlayer()
            guid = uint64.New('18446744073709551614'))");
    }
    // Each announced player gets the same GUID and differs only in id and name, so a test that
    // announces two can't tell them apart by GUID.
    void Announce(uint32_t obj_id, std::string_view name) {
        PDNewPlayer player;
        player.CharGUID = 0xFFFFFFFFFFFFFFFE;
        player.CharName.SetString(name);
        player.Pos = POS(3, 4);
        player.BaseInfo.ObjID = obj_id;
        // The three values are equal and large so that GetRealHP must work in 64 bits: 2000000001
        // * 2000000001 + 2000000001 = 4000000006000000002, which neither 32 bits nor a double can
        // hold exactly.
        player.BaseInfo.CurHP = player.BaseInfo.MaxHP = player.BaseInfo.StoreNum = 2'000'000'001;
        player.BaseInfo.Level = 12;
        for (int i = 0; i < player.BaseInfo.UpdateFlag.GetMaxNum(); ++i) player.BaseInfo.UpdateFlag.Set(i, true);
        session.Tell(player);
    }
    // Removes the object by the server's message and not by a call on the box, so the client's own
    // handling of a deletion is what gets tested.
    void Delete(uint32_t obj_id) {
        PDDeleteObj message;
        message.ObjID = obj_id;
        session.Tell(message);
    }

    // As a member of the derived class it is destroyed before the base part of the fixture.
    LogicSession session;
};

} // namespace

// Lookups with a negative id, NaN or an unknown GUID return nil rather than raise an error. Object
// 100 is the main player.
TEST_F(WorldScripts, ScriptsSeeWhatTheServerAnnounced) {
    Announce(7, "Mira");
    // Calls through ClientObj still run the object's own version, so ClientObj.IsMainPlayer(me) is
    // True. Property 0 counts in ten-thousandths: 5000 adds half, turning 100 into 150. An
    // equipment slot out of range gives an invalid model instead of nil, so a chained IsValid()
    // works.
    Expect({
        {"p = box:GetClientObj(7) return p:GetName(), p:GetLevel(), p:GetPos().Z, p:GetRealHP()",
         "Mira|12|4|4000000006000000002"},
        {"return p:GetCharGUID() == guid, box:GetClientPlayerByGUID(guid) == p, box:GetClientPlayerByGUID(guid - 1)",
         "True|True|"},
        {"return box:GetClientMonster(7), box:GetClientObj(-1), box:GetClientObj(0/0), box:GetClientObj(100) == me",
         "|||True"},
        // operations of a base class reach the object's own
        {"return ClientObj.IsMainPlayer(me), ClientObj.GetShape(p), p:GetObjType() == OBJ_TYPE.OBJ_PLAYER",
         "True|1|True"},
        {"ClientObj.SetLevel(p, 13) return p:GetBaseInfo().Level, ClientDisplayBox.New():GetBaseInfo()", "13|"},
        {"return tostring(p) == p:ToString(), tostring(p):match('CharGUID:%d+')", "True|CharGUID:18446744073709551614"},
        {"return p:GetMapID()", "a ClientPlayer has no member 'GetMapID'"},
        {"return ClientMainPlayer.GetMapID(p)",
         "bad argument #1 to 'ClientLogic.ClientMainPlayer.GetMapID' (ClientMainPlayer expected, got ClientPlayer)"},
        {"p:SetPos(nil, true)", "null reference: argument 2 is nil"},
        {"p:LoadData(PDNewMonster.New())",
         "bad argument #2 to 'ClientLogic.ClientPlayer.LoadData' (PDNewPlayer expected, got PDNewMonster)"},
        {"local values = PropertyLogicBox.New() values:SetPropValue(0, 5000) return p:MaxHPPct_MaxHP(values, 100)",
         "150"},
        {"p:InitPropertyUpdateBox()", "null reference: property box"},
        {"return p:GetEquipModel(1e9):IsValid(), ClientPlayer.GetEquipModel(p:GetModelInfo().ModelList, -1):IsValid()",
         "False|False"},
    });
}

// Shows which getters hand out the live record and which a copy. GetScenePos and GetSceneKey are
// live, but the player's GetPos is a copy, so X stays 5 after 6 is written to it.
TEST_F(WorldScripts, RecordsOfAnObjectAreItsOwn) {
    // This is the same object as me in the scripts, which lets the checks at the end read from C++
    // what Lua wrote.
    ClientMainPlayer& player = session.Player();
    // A slot outside the equipment gives a model that is not kept: SetItemID on slot -1 leaves the
    // next lookup invalid. Effects are stored as copies, and adding one with a known EffectInsID
    // updates the stored copy, so kept shows the new StackNum without being e. The loop adds 99 to
    // that one, making 100. Removed effects and monster data stay readable for a script that still
    // holds them.
    Expect({
        {"me:GetScenePos().Pos.X = 5 me:GetPos().X = 6 me:GetSceneKey().MapID = 9 return me:GetPos().X, me:GetMapID()",
         "5|9"},
        {"place = me:GetScenePos() place:SetDir(2) place:SetPos(POS.New(7, 8)) place:GetPos().X = 9 "
         "return place:GetDir(), place.Pos.X, place.Pos.Z, place.Pos:IsValid()",
         "2|9|8|True"},
        {"box = me:GetPlayerDetail().Detail.CurrencyBox box:CleanUp(3) box.Amount[2] = 4 other = "
         "DPlayerCurrencyBox.New() same = box:Compare(other) other:CopyFrom(box) "
         "return box:GetAmount(2), box:GetAmount(32), same, box:Compare(other)",
         "4|7|False|True"},
        {"me:GetBehaviorFlag()[8] = true local flags = me:GetBaseInfo().BehaviorFlag return flags[8], flags == "
         "me:GetBehaviorFlag()",
         "True|True"},
        {"me:GetModelInfo().GuildName:SetString('Owls') me:GetPlayerDetail().Detail.BaseProp[1] = 77", ""},
        {"me:GetSetting().UserGuideList[4].Value = 3 me:GetSetting().UserGuideList[5].Value = 4", ""},
        {"me:GetCharModel(1).Level = 40 return me:GetCharList().Chars[0].Level, me:GetCharModel(guid)", "40|"},
        {"me:OnMoveTo(POS.New(1, 2), me:GetPos()) return me:IsMoving(), me:GetMovingInfo().DestPos.Z", "True|2"},
        {"local sword = me:GetEquipModel(3) sword:SetItemID(5) return me:GetEquipModel(3):GetItemID(), "
         "me:GetModelInfo().ModelList.Model[3] == sword, me:GetEquipModel(4):IsValid(), "
         "EquipModelList.New().Model[3]:IsValid(), ClientPlayer.GetEquipModel(me:GetModelInfo().ModelList, "
         "3):GetItemID()",
         "5|True|False|False|5"},
        {"me:GetEquipModel(-1):SetItemID(5) return me:GetEquipModel(-1):IsValid(), me:GetEquipModel(55):IsValid()",
         "False|False"},
        // those that may go are shared
        {"e = ClientEffectParam.New() e.EffectID, e.EffectInsID = 5, guid me:AddEffectInfo(e) kept = me:GetEffect(5) "
         "e.StackNum = 3 me:AddEffectInfo(e) return kept.StackNum, kept == e, me:GetEffect(6)",
         "3|False|"},
        {"for i = 1, 99 do e.EffectInsID = i me:AddEffectInfo(e) end return #me:GetEffectList(), "
         "me:RemoveEffectInfo(guid), kept.EffectInsID == guid",
         "100|True|True"},
        {"m, data = ClientMonster.New(), MonsterInitData.New() data.DependType[2] = true m:SetSingleLogicData(data)",
         ""},
        {"kept = m:GetSingleLogicData() data.LifeTime = 7 m:SetSingleLogicData(data) return kept.LifeTime, kept == "
         "data",
         "7|False"},
        {"data = m:GetSingleLogicData() m:CleanUp() return data.DependType[2], m:GetSingleLogicData(), m:GetConfig()",
         "True||"},
        {"return (pcall(m.SetSingleLogicData, m, SpecialObjInitData.New()))", "False"},
    });
    // The scripts changed these through nested getters, so a copy at any step on the way would
    // leave the old values here.
    EXPECT_EQ(player.GetModelInfo().GuildName.GetString(), "Owls");
    EXPECT_EQ(player.GetPlayerDetail().Detail.BaseProp[1], 77);
    EXPECT_EQ(player.GetSetting().UserGuideList[4].Value, 3);
}

// Guards against accessors that are wired to the wrong field, and against objects that answer to
// the wrong kind.
TEST_F(WorldScripts, EachValueOfAnObjectIsItsOwn) {
    // lost() sets every named value to its place in the list before it reads any back; that order
    // is what exposes two names sharing one field. If CampID and AlterCampID did, CampID would
    // read 12 instead of 11 and be returned. kinds() lists matches in the order of its own table,
    // so MainPlayer comes last.
    Run(R"(
        function lost(object, names)
            local values, found = {}, {}
            for name in names:gmatch('%w+') do
                table.insert(values, name)
                object['Set' .. name](object, #values)
            end
            for value, name in ipairs(values) do
                if object['Get' .. name](object) ~= value then table.insert(found, name) end
            end
            return table.concat(found, ' ')
        end
        function kinds(object)
            local found = {}
            for _, kind in ipairs{'Player', 'Monster', 'SpecialObj', 'DisplayBox', 'ClientLogicObj', 'MainPlayer'} do
                if object['Is' .. kind](object) then table.insert(found, kind) end
            end
            return table.concat(found, ' ')
        end)");
    // An empty result means that no value was lost. A display box is not a ClientLogicObj, and the
    // main player counts as a Player as well.
    Expect({
        {"return lost(ClientMonster.New(), 'ObjID SceneID MoveSpeed CurHP MaxHP StoreHP MaxStoreHP Level MainTargetID "
         "CampRelation CampID AlterCampID ControlObjID VehicleObjID Branch ModelID MonsterType')",
         ""},
        {"return lost(ClientPlayer.New(), 'WorldID LocalWorldID Level Branch'), "
         "lost(ClientSpecialObj.New(), 'Status Type LifeTime')",
         "|"},
        {"local player = ClientMainPlayer.New() player:SetAccountIsLogin(true) player:SetIsEnterSceneComplete(true) "
         "return player:GetAccountIsLogin(), player:GetIsEnterSceneComplete(), player:GetIsConnected()",
         "True|True|False"},
        {"return kinds(ClientMonster.New()), kinds(ClientPlayer.New()), kinds(ClientSpecialObj.New()), "
         "kinds(ClientDisplayBox.New()), kinds(me)",
         "Monster ClientLogicObj|Player ClientLogicObj|SpecialObj ClientLogicObj|DisplayBox|Player ClientLogicObj "
         "MainPlayer"},
        {"return me:GetRole(), me:GetAccountAuth(), me:GetMasterID(), me:GetTopMasterID(), me:GetAIInstanceID()",
         "0|0|4294967295|4294967295|-1"},
    });
}

// A script may hold an object, or a record inside it, longer than the world does. Using either
// must then give harmless values and not touch freed memory.
TEST_F(WorldScripts, AKeptObjectOutlivesItsPlaceInTheWorld) {
    Announce(7, "Mira");
    Run("first = box:GetClientObj(7) place = first:GetScenePos()");
    Delete(7);
    // The second player arrives after the deletion, so an object used again for it would show up
    // as first == second or as the name Tolan in first.
    Announce(8, "Tolan");
    EXPECT_EQ(Run("second = box:GetClientObj(8) return first:IsValid(), first:GetName(), place.Pos.X, first == second"),
              "False||0|False");

    // Leaving the scene empties the box too, but unlike the deletion message it leaves the kept
    // object's contents alone: second still has its name, while first had lost its own.
    session.Client().OnLeaveScene(0);
    session.Step(1);
    EXPECT_EQ(Run("return box:GetClientObj(8), second:GetName()"), "|Tolan");

    // The map is fetched while the box exists, to show below that it does not keep the box alive.
    Run("map = box:GetObjMap()");
    // Destroys the box under the scripts. The box and its map now raise an error, while me still
    // works because the script shares in owning the object.
    base::Statics::Reset();
    Expect({
        {"return box:GetClientObj(8)", "null reference: the LogicObjBox is gone"},
        {"return map.Count", "null reference: the object box"},
        {"return me:IsMainPlayer()", "True"},
    });
}

// Both maps are fetched before the player is announced, so finding it in them proves that they
// show the box itself and not a snapshot.
TEST_F(WorldScripts, TheMapsOfTheBoxAreLive) {
    Run("map, drops = box:GetObjMap(), box:GetDisplayBoxMap()");
    Announce(7, "Mira");
    // The count of 2 includes the main player. Keys are not cut to 32 bits, so 2^32 + 7 does not
    // find object 7. Storing an object files it in the map of its kind as well, and assigning nil
    // takes it out of the main map, the kind's map and the GUID lookup together. The key must
    // match the object's id: drop has 9, so key 10 is refused. Deleting the same object twice
    // raises no error.
    Expect({
        {"return map.Count, table.concat(map.Keys, ' '), map[7]:GetName(), map[2^32 + 7], map:ContainsKey(8)",
         "2|100 7|Mira||False"},
        {"drop = box:NewClientObj(OBJ_TYPE.OBJ_DISPLAY_BOX) drop:SetObjID(9) map[9] = drop return drops[uint64.New(9)] "
         "== drop",
         "True"},
        {"map[10] = drop", "an object is filed under its own id"},
        {"drops[7] = map[7]",
         "bad argument #3 to 'ClientLogic.DisplayBoxMap.Item' (ClientDisplayBox expected, got ClientPlayer)"},
        {"for _, obj in ipairs(map.Values) do if obj ~= me then map[obj:GetObjID()] = nil end end", ""},
        {"return map.Count, drops.Count, box:GetClientPlayerByGUID(guid)", "1|0|"},
        {"return box:NewClientObj(4), box:NewClientObj(-7), box:NewClientObj(1e9)", "||"},
        {"return (pcall(box.RegisterClientObj, box, nil)), (pcall(box.DeleteClientObj, box, nil)), "
         "(pcall(box.GetObjMap, me))",
         "False|False|False"},
        {"box:DeleteClientObj(drop) box:DeleteClientObj(drop) return box:NewClientObj(5) == box:NewClientObj(5)",
         "False"},
    });
    // The removal was done by assigning nil in Lua; C++ must see it as well.
    EXPECT_FALSE(session.Objects().GetClientObj(7));
}

// The event box belongs to the player and outlives the Lua state here, so a handler must not call
// into a state that has been closed.
TEST_F(WorldScripts, HandlersOfScriptsEndWithTheirState) {
    // Static because the captureless lambda below could not reach an ordinary local; it is set
    // back to 0 so that a repeated run starts afresh.
    static int heard;
    heard = 0;
    lua.GetModule("Test").Function("Hear", [](int32_t arg1) { heard += arg1; });
    Run("me:GetEventBox():AddEventHandler(4, function(obj, arg1, arg2) Test.Hear(arg1) seen = arg2 end)");
    EventBox& events = session.Player().GetEventBox();
    // Handler 4 answers to ItemNum. The second argument is left out and arrives in the script as
    // the largest 64-bit value, which the next check reads.
    events.DoEvent(MainPlayerEvent::ItemNum, {}, 5);
    EXPECT_EQ(Run("return seen"), "18446744073709551615");
    Run("me:GetEventBox():DoEvent(4, me, 10)");
    lua.Close();
    // Nothing may be heard any more. The total stays 5 from C++ plus 10 from the script, so 15 and
    // not 115.
    events.DoEvent(MainPlayerEvent::ItemNum, {}, 100);
    EXPECT_EQ(heard, 15);
}

// The clock is set to a fixed start and moved on by the session's step, so results don't depend on
// the time at which the test runs.
TEST_F(WorldScripts, TheClockAndTheWordFilter) {
    Run("TimeAPI.Reset(1425773109, 3600) before = TimeAPI.GetTick()");
    // The tick advances by the full 2500 ms, but GetTime counts whole seconds and moves from
    // 1425773109 to 1425773111.
    session.Step(2500);
    // The offset of 3600 goes into UTCToLocal but not into GetDateTimeBySeconds, which shows
    // 00:05:11. The filter ignores case and finds words inside others: 'MUDDY' fails and reports
    // 'mud'. A replacement has one star per letter. nil fails the check instead of passing as
    // empty text. LoadRules with nil drops the rules, so 'mud' passes afterwards.
    Expect({
        {"return TimeAPI.GetTick() - before, TimeAPI.GetTime(), TimeAPI.UTCToLocal(0)", "2500|1425773111|3600"},
        {"return TimeAPI.GetDaily(0), TimeAPI.GetDaily(86400, 1), TimeAPI.GetWeek(3 * 86400, 0)", "16502|0|1"},
        {"local d = TimeAPI.GetDateTimeBySeconds(TimeAPI.GetTime()) return d.Year, d.DayOfWeek, d:ToString('MM-dd "
         "HH:mm:ss')",
         "2015|0|03-08 00:05:11"},
        {"return TimeAPI.m_BaseDef.StartTime, TimeAPI.m_BaseDateTime.Year, TimeAPI.GetTickReset()",
         "1425773109|1970|2500"},
        {"return (pcall(TimeAPI.GetSecondsByTime, 2015, 2, 30, 0, 0, 0))", "False"},
        {"words = StringChecker.Instance return words:AddRule(CHECK_TYPE.CHK_CHAT_CONT, 'Mud'), words:AddRule(2, nil)",
         "True|False"},
        {"return words:Check(2, 'clean'), words:Check(2, nil), words:Check(2, 'MUDDY', nil)", "True|False|False|mud"},
        {"return words:CheckAndReplace(2, 'a MUD'), words:CheckAndReplace(2, nil) == nil, words:CheckAndReplace(2, '') "
         "== ''",
         "a ***|True|True"},
        {"pcall(words.AddRule, words, 1e9, 'x') pcall(words.Check, words, -1, 'x') return words:Check(2, 'x')", "True"},
        {"words:LoadRules(2, nil, false) return words:Check(2, 'mud')", "True"},
    });
}

// Checks the text that reaches the log from scripts: parts are joined without separators, nil adds
// nothing and true is written as True.
TEST_F(WorldScripts, TheLog) {
    // Has to exist before the script runs, since it collects what is logged from then on.
    base::LogRecorder log;
    EXPECT_EQ(Run(R"(
        Debug.Log('id ', guid, nil, ' ', 10902203, true)
        Debug.LogWarningFormat('{0:0.0} {1} {2}', 0.25, POS.New(1, 2))
        Debug.LogError('again', nil)
        Debug.LogError('again', nil)
        Debug.LogException('broken')
        Debug.Assert(false, 'nothing')
        Debug.SetLogTypeEx(0)
        Debug.LogError('switched off'))"),
              "");
    using Texts = std::vector<std::string>;
    EXPECT_EQ(log.Texts(base::LogType::Log), Texts{"id 18446744073709551614 10902203True"});
    // 0.25 rounds up to 0.3 and not to the even digit 0.2. A placeholder without an argument stays
    // in the text as it is.
    EXPECT_EQ(log.Texts(base::LogType::Warning), Texts{"0.3 " + POS(1, 2).ToString() + " {2}"});
    // The same error logged twice in a row is recorded once, and nothing appears after
    // SetLogTypeEx(0).
    EXPECT_EQ(log.Texts(base::LogType::Error), Texts{"again"});
    EXPECT_EQ(log.Texts(base::LogType::Exception), Texts{"broken"});
}

// Under the sanitizers this finds what outlives its memory or reaches beyond it.
TEST_F(WorldScripts, NoRowOfCallsCrashesTheClient) {
    Announce(7, "Mira");
    // The list in objects gives the random calls something to start from, including an empty array
    // and both containers for each integer type. The comparer is looked up by the mixed-case name
    // and the containers by its lower-case form, as in 'UInt' and CArray_uint.
    lua.RunText(R"(
        objects = {box, me, StringChecker.Instance, ByteArray.New(8), ShortArray.New(0)}
        for _, type in ipairs({'Byte', 'Short', 'Ushort', 'Int', 'UInt', 'Long', 'ULong'}) do
            local comparer = ClientLogic['ComparerCustomArrayValue' .. type].New()
            table.insert(objects, ClientLogic['CArray_' .. type:lower()].New(3, comparer, 0))
            table.insert(objects, ClientLogic['CustomArrayValue_' .. type:lower()].New(3, comparer))
        end)");
    RandomCalls calls(lua, "ClientLogic", "objects");
    // A frame follows each batch of 4000 calls, so the session must also cope with the state that
    // those calls left behind, not just survive the calls themselves.
    for (int round = 0; round < 20; ++round) {
        calls.Make(4000);
        base::Guard("frame", [&] { session.Step(1000); });
    }
    // Without this the test could pass while nearly all calls were turned away at their arguments
    // and little of the client was exercised.
    EXPECT_GT(calls.ShareReached(), 0.9) << "the share that took a call at all";
}
