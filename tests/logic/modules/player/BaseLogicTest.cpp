/*
 * Drives the player's base logic from both ends: a test plays the server or calls a request, then
 * compares what the presentation was told and what the client sent. Calls to the presentation come
 * back as one line of text from Tell and Step, or from graphics.Take after a direct request. Sent
 * gives the messages since it was last asked, as number and payload in hexadecimal with the low
 * byte first, and empties that record. Many tests therefore call it just to drop what came before,
 * and the order of these calls matters. The fixture's session owns the client, and the tables a
 * test needs are set up before the scene is entered.
 */
#include "logic/modules/player/BaseLogic.h"

#include "base/Log.h"
#include "logic/protocol/activities/WelfareMessages.h"
#include "logic/protocol/combat/CombatMessages.h"
#include "logic/protocol/player/CommandMessages.h"
#include "logic/protocol/player/PlayerMessages.h"
#include "logic/protocol/player/SceneObjectMessages.h"
#include "logic/protocol/player/TunnelMessages.h"
#include "support/logic/ConfigTables.h"
#include "support/logic/FakeGameplay.h"
#include "support/logic/LogicSession.h"

using namespace ClientLogic;

// The session must stay the first member: the three references below are taken from it while the
// fixture is constructed.
struct BaseLogicTest : testing::Test {
    LogicSession session{FakeGameplay::Use};
    BaseLogic& base = session.Get<BaseLogic>();
    ClientMainPlayer& player = session.Player();
    RecordingGraphicInterface& graphics = session.graphics;

    // Returns what the presentation was told of the error, so an empty string means that it was
    // swallowed or only changed state.
    std::string TellError(int error, uint64_t arg = 0) {
        PDError input;
        input.Error = error;
        input.Arg1 = arg;
        return session.Tell(input);
    }
    // Type is cut to 8 bits and id to 16, as the message carries them; val and val2 go through
    // whole. A table row must keep to these ranges to test what it says.
    std::string TellNotice(int type, int id, int val, int val2 = 0) {
        PDPlayerToClientSC notice;
        notice.Type = static_cast<uint8_t>(type);
        notice.PropID = static_cast<uint16_t>(id);
        notice.Val = val;
        notice.Val2 = val2;
        return session.Tell(notice);
    }
};

// Login and characters.

TEST_F(BaseLogicTest, Mode1LogsTheLastCharacterInAgain) {
    // The stay in the scene makes the character with GUID 1 the last one used. The automatic login
    // further down needs that.
    session.EnterScene();
    session.server.Close();
    EXPECT_EQ(session.Step(), "OnDisconnect(32)");
    session.Client().Reconect(RELOGIN_MODE_TYPE1);
    EXPECT_EQ(session.Step(), "OnConnect(0)");
    session.Tell(PDClientRegisterResult());
    PDAccountLoginResult login;
    login.Result = 0;
    EXPECT_EQ(session.Tell(login), "OnAccountLogin(0)");
    PDGetCharListResult list;
    CharModel character;
    character.CharGUID = LogicSession::PlayerGUID;
    list.Data.Add(character);
    // Drops the messages of the new connection, so that the next check sees only what the list
    // brings about.
    session.Sent();
    EXPECT_EQ(session.Tell(list), "");
    // The payload is the GUID in eight bytes, low byte first, so 1 becomes 0100000000000000.
    EXPECT_EQ(session.Sent(), "513:0100000000000000");
    EXPECT_EQ(session.Tell(list), "OnCharGetList()") << "the mode ends with the first list";
}

TEST_F(BaseLogicTest, Mode1ShowsTheListWhenItCannotGoOn) {
    // Two ways to lose the automatic login. In the first round error 306 arrives before a list
    // that does hold the character; in the second there is no error, but the list holds just GUID
    // 2. Both must show the list and send nothing.
    for (const bool isKicked : {true, false}) {
        session.EnterScene();
        session.Client().Reconect(RELOGIN_MODE_TYPE1);
        session.Step();
        session.Tell(PDClientRegisterResult());
        session.Sent();
        if (isKicked) TellError(306);
        PDGetCharListResult list;
        CharModel character;
        character.CharGUID = isKicked ? LogicSession::PlayerGUID : 2;
        list.Data.Add(character);
        EXPECT_EQ(session.Tell(list), "OnCharGetList()") << isKicked;
        EXPECT_EQ(session.Sent(), "");
        // The next round enters the scene anew, so it must not inherit this connection or its
        // relogin mode.
        session.Client().Stop();
    }
}

TEST_F(BaseLogicTest, Mode2ResumesWithTheToken) {
    // Created before the first connection, so that the check at the end covers the log of the
    // whole test.
    base::LogRecorder log;
    session.Start(RELOGIN_MODE_TYPE2);
    session.Step();
    session.Tell(PDClientRegisterResult());
    // Mode 2 needs the token of an earlier login. Without one the client sends a single message
    // and no relogin after it.
    EXPECT_EQ(session.Sent(), "502") << "no login has succeeded yet";
    session.Client().Stop();
    graphics.Take();

    session.Start();
    session.Step();
    session.Tell(PDClientRegisterResult());
    PDAccountLoginResult login;
    login.Result = 0;
    login.Account.SetString("account");
    // The token arrives encrypted. The relogin below must carry it in plain form, which shows that
    // it was decrypted and kept across the reconnect.
    login.EncToken.CopyFrom(
        Bytes("E4 B7 57 02 BF 6B B5 FA 41 D2 A1 DD 15 01 E2 59")); // 0x12345678 under the test's key
    session.Tell(login);
    EXPECT_NE(session.Sent().find("504:"), std::string::npos);

    session.Client().Reconect(RELOGIN_MODE_TYPE2);
    session.Step();
    PDClientRegisterResult challenge;
    // The answer to 5 is 446865, so the client computes a reply from the challenge and does not
    // just echo it.
    challenge.RandValid = 5;
    session.Tell(challenge);
    // Receive takes the messages in the order they were sent, so the registration has to be taken
    // out before the relogin behind it can be read.
    session.Receive<PDClientRegister>();
    const auto relogin = session.Receive<PDAccountReLogin>();
    EXPECT_EQ(relogin.Account.GetString(), "account");
    EXPECT_EQ(relogin.Token, 0x12345678u);
    EXPECT_EQ(relogin.RandValid, 446865);
    EXPECT_EQ(relogin.PlatfromID, 1);

    // The frame announces three bytes of payload, 03 00, and its number follows as 80 1F: 0x1F80
    // without the lowest four bits is 0x1F8, or 504. A frame that cannot be read is a likely
    // moment for a log to print raw content, hence the check after it.
    session.server.Send("24 24 24 00 03 00 80 1F 00 00 00"); // a broken frame of the login
    session.Step();
    // The token is looked for in hexadecimal, in decimal and by the start of its encrypted form,
    // since a log line could hold it in each of these ways.
    for (const char* secret : {"secret", "account", "12345678", "305419896", "E4B757", "ReloginKey", "PasswordKey"})
        EXPECT_FALSE(log.Contains(secret)) << secret;
}

TEST_F(BaseLogicTest, FailuresOfTheLogin) {
    session.Start();
    session.Step();
    PDClientRegisterResult refused;
    refused.Result = 22;
    // A refused registration reports the error first and then ends the connection with reason 28.
    EXPECT_EQ(session.Tell(refused), "OnServerError(22,) OnDisconnect(28)");

    session.Login();
    PDAccountLoginResult login;
    // The result is a failure, yet the message still carries the time of the server. The clock
    // must take it over, while nothing more is sent.
    login.Result = 301;
    login.NowServerTime = 500;
    login.UTCOffset = 3600;
    EXPECT_EQ(session.Tell(login), "OnAccountLogin(301)");
    EXPECT_EQ(TimeAPI::GetTime(), 500u) << "the clock is right all the same";
    EXPECT_EQ(session.Sent(), "");

    base.SetDeviceUniqueID("device");
    session.server.Refuse();
    session.Start();
    // A connection that cannot be made is told as two disconnects and then OnConnect with 1, where
    // a successful one gives OnConnect(0).
    EXPECT_EQ(session.Step(), "OnDisconnect(30) OnDisconnect(16) OnConnect(1)");
    session.server.Refuse(false);
    // The server accepts again, but this reconnect has no account to log in with: the login goes
    // out with an empty one. The device ID was given to the base logic itself and so survives the
    // failure.
    session.Client().Reconect(RELOGIN_MODE_NONE);
    session.Step();
    session.Tell(PDClientRegisterResult());
    session.Receive<PDClientRegister>();
    const auto empty = session.Receive<PDAccountLogin>();
    EXPECT_EQ(empty.Account.GetString(), "") << "a failed connect drops the prepared login";
    EXPECT_EQ(empty.DeviceUniqueID.GetString(), "device") << "which the boot sets only once";
}

TEST_F(BaseLogicTest, KeepsTheListOfCharacters) {
    session.Login();
    // The limit counts bytes, not characters. These six characters take three bytes each in UTF-8,
    // 18 in all; the next name has 19 and still passes, while 20 bytes or none give error 812 on
    // the client's side without a message to the server.
    base.CreateChar_Request(1, "一二三四五六", 0, 2);
    EXPECT_EQ(session.Receive<PDCreateChar>().CharName.GetString(), "一二三四五六");
    base.CreateChar_Request(1, "nineteen_bytes_long", 0, 2);
    EXPECT_EQ(session.Receive<PDCreateChar>().Branch, 2);
    for (const char* name : {"", "twenty_bytes_is_more"}) {
        base.CreateChar_Request(1, name, 0, 2);
        EXPECT_EQ(graphics.Take(), "OnServerError(812,)") << name;
    }
    EXPECT_EQ(session.Sent(), "");

    PDCreateCharResult created;
    created.Result = 0;
    // Thirteen characters, GUIDs 2 to 14, join the one with GUID 1 that is there since the login.
    // That would make 14, but the list stops at 12, and the presentation hears of each creation
    // all the same.
    for (uint64_t guid = 2; guid < 15; ++guid) {
        created.NewChar.CharGUID = guid;
        EXPECT_EQ(session.Tell(created), "OnCharCreate()");
    }
    EXPECT_EQ(player.GetCharList().ValidNum, 12);
    PDDeleteCharResult deleted;
    // Result is left at its default, which counts as a refusal. The presentation is told anyway,
    // so only the list shows the difference.
    deleted.CharGUID = 1;
    EXPECT_EQ(session.Tell(deleted), "OnCharDelete()");
    EXPECT_TRUE(player.GetCharList().HasGuid(1)) << "that was a refusal";
    deleted.Result = 0;
    session.Tell(deleted);
    // A login for a GUID that is not in the list is dropped on the client's side.
    base.CharLogin_Request(1);
    EXPECT_EQ(session.Sent(), "") << "the character is gone";
    base.CharDelete_Request(2);
    EXPECT_EQ(session.Sent(), "511:0200000000000000");

    // Again the default result means failure, and here the presentation is told nothing.
    PDCharLoginResult refused;
    EXPECT_EQ(session.Tell(refused), "");
}

TEST_F(BaseLogicTest, AsksForTheNamesOfStrangers) {
    session.EnterScene();
    std::string told;
    // The callback calls RequestCharName again while the answer is still being handed out, so the
    // logic must bear new requests in the middle of telling those who wait.
    const auto note = [&](uint64_t guid, const std::string& name) {
        told += std::to_string(guid) + name + ' ';
        base.RequestCharName(guid, {}); // an empty answer must not be asked for again
    };
    base.RequestCharName(5, note);
    int others = 0;
    // Three callers now wait for GUID 5, but one message is enough for them. GUID 6 is asked for
    // although its callback is null.
    for (int i = 0; i < 2; ++i) base.RequestCharName(5, [&](uint64_t, const std::string&) { ++others; });
    base.RequestCharName(6, nullptr);
    EXPECT_EQ(session.Sent(), "689:0500000000000000 689:0600000000000000");
    PDGetCharInfoResult answer;
    // The answer has no name. It still ends the wait of all three callers, and the request made
    // from inside note must not start another question.
    answer.CharGUID = 5;
    session.Tell(answer);
    EXPECT_EQ(session.Sent(), "");
    EXPECT_EQ(others, 2) << "all hear of the one answer";
    // An empty answer is not kept as a name, so this asks the server again. The answer with Eve
    // calls note once, its repetition calls nobody, and the last request is served at once from
    // the kept name. With the empty answer before, that gives "5 5Eve 5Eve ".
    base.RequestCharName(5, note);
    answer.CharName.SetString("Eve");
    session.Tell(answer);
    session.Tell(answer);
    base.RequestCharName(5, note);
    EXPECT_EQ(told, "5 5Eve 5Eve ");
    EXPECT_EQ(session.Sent(), "689:0500000000000000");

    // Logging out leaves the scene first, and with it the kept names go.
    EXPECT_EQ(session.Tell(PDCharLogoutResult()), "OnLeaveScene() OnCharLogout()");
    EXPECT_EQ(base.GetCharNameByGUID(5), "") << "names are kept for one stay in a scene";
}

// The scene.

TEST_F(BaseLogicTest, ShowsPlayers) {
    ConfigTables tables;
    // The text gives the column types, then the column names, then the rows. This row turns Player
    // into Hero within names.
    tables.Add("ReplaceName", "INT STRING STRING\nID Key Value\n1 Player Hero");
    session.EnterScene();
    // Object 100 exists since the scene was entered, so this message is an update and not a new
    // model. The flag tells whether the horse differs: true for 31 the first time, false when the
    // same comes again. Both times message 720 asks about object 100, which is 0x64.
    auto main = NewPlayer(1, LogicSession::PlayerObjID);
    main.ModelInfo.HorseList.HorseList[0].HorseID = 31;
    EXPECT_EQ(session.Tell(main), "OnPlayerUpdateHorse(100,true)") << "known already, with another horse";
    EXPECT_EQ(session.Tell(main), "OnPlayerUpdateHorse(100,false)");
    EXPECT_EQ(session.Sent(), "720:64000000 720:64000000");

    EXPECT_EQ(session.Tell(NewPlayer(2, 101)), "OnNewPlayerModel(101)");
    // This handle does not keep the object alive: it turns false when the object is deleted, as
    // the last check shows.
    const auto other = session.Objects().GetClientPlayer(101);
    EXPECT_EQ(other->GetName(), "Hero2");
    EXPECT_EQ(other->GetOrgName(), "Player2");
    EXPECT_EQ(base.GetCharNameByGUID(2), "Hero2");
    // Object ID 101 comes back with GUID 3. The object is reused, but the lookup by GUID must move
    // along, or GUID 2 would still lead to it.
    EXPECT_EQ(session.Tell(NewPlayer(3, 101)), "OnNewPlayerModel(101)");
    EXPECT_EQ(session.Objects().GetClientPlayerByGUID(3), other) << "the same object with another character";
    EXPECT_FALSE(session.Objects().GetClientPlayerByGUID(2));
    // A player without a valid object ID is ignored.
    EXPECT_EQ(session.Tell(NewPlayer(4, INVALID_ID)), "");

    PDDeleteObj gone;
    gone.ObjID = LogicSession::PlayerObjID;
    EXPECT_EQ(session.Tell(gone), "") << "the main player stays";
    gone.ObjID = 101;
    EXPECT_EQ(session.Tell(gone), "OnDeleteObj(101)");
    EXPECT_EQ(session.Tell(gone), "");
    EXPECT_FALSE(other);
}

TEST_F(BaseLogicTest, ShowsOtherObjects) {
    ConfigTables tables;
    tables.Add("Monster", "INT STRING\nID Name\n700 Wolf");
    // Type decides the kind of object: 0 gives a facility, 2 a force field and 5 a plain special
    // object. Template 4 is missing on purpose.
    tables.Add("SpecialObj", "INT BYTE\nID Type\n1 0\n2 2\n3 5");
    session.EnterScene();
    PDNewMonster monster;
    monster.BaseInfo.UpdateFlag.Set(0, true);
    monster.BaseInfo.UpdateFlag.Set(9, true);
    monster.BaseInfo.ObjID = 7;
    monster.BaseInfo.TemplateID = 701;
    EXPECT_EQ(session.Tell(monster), "") << "no such template";
    monster.BaseInfo.TemplateID = 700;
    monster.MonsterType = 2;
    // For this monster the name is kept under RobotIndex, so the lookup by GUID finds Robin under
    // 12.
    monster.RobotIndex = 12;
    monster.Name.SetString("Robin");
    EXPECT_EQ(session.Tell(monster), "OnNewMonsterModel(7) UpdateNpcQuestStatus(700) OnUpdateNpcQuestStatus(700)");
    EXPECT_EQ(base.GetCharNameByGUID(12), "Robin");

    const char* told[] = {"OnNewFacilityModel(11)", "OnNewForceField(12)", "OnNewSpecialObjModel(13)", ""};
    // Objects 11 to 14 use templates 1 to 4. The last one has no row in the table and so creates
    // nothing.
    for (int i = 0; i < 4; ++i) {
        PDNewSpecialObj special;
        special.ObjID = static_cast<uint32_t>(11 + i);
        special.TemplatelID = 1 + i;
        special.ModelID = 5;
        EXPECT_EQ(session.Tell(special), told[i]);
    }
    PDNewDisplayBox box;
    box.ObjID = 20;
    EXPECT_EQ(session.Tell(box), "OnNewDisplayBoxModel(20)");
    // Message 720 goes out for the monster and the three special objects, 7, 11, 12 and 13. The
    // unknown templates and the display box cause none.
    EXPECT_EQ(session.Sent(), "720:07000000 720:0B000000 720:0C000000 720:0D000000");

    PDReqObjBaseInfoResult info;
    info.ObjID = 7;
    info.CampID = 3;
    info.CampRelation = -1;
    EXPECT_EQ(session.Tell(info), "OnCampUpdate(7)");
    EXPECT_EQ(session.Objects().GetClientObj(7)->GetCampID(), 3);
    // Effects are told before the camp, and only when the list has any: the same message without
    // one gave just OnCampUpdate.
    info.EffectIDList.Add(40);
    EXPECT_EQ(session.Tell(info), "OnEffectListUpdate(7,true) OnCampUpdate(7)");
    info.ObjID = 20;
    EXPECT_EQ(session.Tell(info), "") << "a display box has no camp";

    PDSpecialObjBaseInfo state;
    state.ObjID = 11;
    state.ModelID = 6;
    EXPECT_EQ(session.Tell(state), "") << "a new model alone is no news";
    state.Status = 1;
    EXPECT_EQ(session.Tell(state), "OnUpdateFacilityModel(11)");
    state.ObjID = 12;
    EXPECT_EQ(session.Tell(state), "OnUpdateForceField(12)");
    // Of the special objects in the scene, only the facility is told again; the force field 12 and
    // object 13 are passed over.
    base.OnUpdateAllSpecialObj();
    EXPECT_EQ(graphics.Take(), "OnUpdateFacilityModel(11)");

    // The target decides whether a request goes out. Locking works for the monster, and INVALID_ID
    // is sent as FFFFFFFF, but the display box 20 and the unknown 99 are dropped. Touching works
    // for facility 11 and not for monster 7. For the pair, 7 with 12 is sent and the reverse is
    // not.
    base.LockObj_Request(7);
    base.LockObj_Request(20);
    base.LockObj_Request(99);
    base.LockObj_Request(INVALID_ID);
    base.TouchObj_Request(11);
    base.TouchObj_Request(7);
    base.TouchSpecialObj_Request(7, 12);
    base.TouchSpecialObj_Request(12, 7);
    EXPECT_EQ(session.Sent(), "565:07000000 565:FFFFFFFF 675:0B000000 677:070000000C000000");
}

TEST_F(BaseLogicTest, MergesUpdatesOfObjects) {
    session.EnterScene();
    session.Tell(NewPlayer(2, 101));
    const auto other = session.Objects().GetClientPlayer(101);

    PDLogicObjBaseInfo info;
    info.ObjID = 101;
    info.CurHP = 40;
    // Bits 0 and 2 mark the update as one that carries CurHP. MaxHP has no bit, so its value in
    // the message must be ignored and the object keeps 1.
    for (const int bit : {0, 2}) info.UpdateFlag.Set(bit, true);
    // Starts at a value that the object never had, so that reading 0 later proves the watcher ran
    // and got the state from before the update.
    int32_t oldHP = -1;
    graphics.Watch<PDLogicObjBaseInfo>([&](const PDLogicObjBaseInfo& old) { oldHP = old.CurHP; });
    EXPECT_EQ(session.Tell(info), "OnUpdateObjBaseInfo(101)");
    EXPECT_EQ(other->GetCurHP(), 40);
    EXPECT_EQ(oldHP, 0);
    EXPECT_EQ(other->GetMaxHP(), 1) << "not in the update";

    PDPlayerModelInfo model;
    model.ObjID = 101;
    model.CharName.SetString("Bob");
    // In this message bits 0 and 19 let the name through.
    for (const int bit : {0, 19}) model.UpdateFlag.Set(bit, true);
    EXPECT_EQ(session.Tell(model), "OnUpdatePlayerModel(101)");
    EXPECT_EQ(other->GetName(), "Bob");
    // Empties the looks. The same update then has to announce a new model first, before it is told
    // as an update.
    other->SetModelInfo({});
    EXPECT_EQ(session.Tell(model), "OnNewPlayerModel(101) OnUpdatePlayerModel(101)") << "it had no looks before";

    PDObjLevelUp level;
    level.ObjID = LogicSession::PlayerObjID;
    level.NewLevel = 30;
    EXPECT_EQ(session.Tell(level), "OnPlayerLevelUp(0)");
    // The level is also written to the character list, where the main player is the entry with
    // GUID 1.
    EXPECT_EQ(player.GetCharModel(1)->Level, 30);
    // None of the three messages may create an object or call the presentation for an ID that is
    // not in the scene. The joined text is empty only if each part is.
    info.ObjID = model.ObjID = level.ObjID = 999;
    EXPECT_EQ(session.Tell(info) + session.Tell(model) + session.Tell(level), "");
}

TEST_F(BaseLogicTest, KnowsFacilitiesOfInterest) {
    ConfigTables tables;
    // Template 2 is a facility whose option shows it, 3 has the same option but is a force field,
    // and 1 and 4 are facilities without it. The event of quest 60 names template 4, which matters
    // only once the player is doing that quest.
    tables.Add("SpecialObj", "INT BYTE SET\nID Type ClientOption\n1 0 -\n2 0 ShowUI=1\n3 2 ShowUI=1\n4 0 -");
    tables.Add("Quest", "INT SET\nID HookEvent\n60 a=2(4)");
    session.EnterScene();
    // Uses the template ID as object ID too, so asking twice for a template sends the same object
    // again.
    const auto isActive = [&](int template_id) {
        PDNewSpecialObj special;
        special.ObjID = static_cast<uint32_t>(template_id);
        special.TemplatelID = template_id;
        session.Tell(special);
        return base.IsActiveSpecialObj(session.Objects().GetClientSpecialObj(special.ObjID).Get());
    };
    EXPECT_FALSE(isActive(1));
    EXPECT_TRUE(isActive(2));
    EXPECT_FALSE(isActive(3)) << "a force field never is";
    EXPECT_FALSE(isActive(4));
    DBQuest quest;
    quest.QuestID = 60;
    // Puts the quest straight into the fake's list, without messages of the quest system.
    session.Client().GetLogicBox().GetLogic<FakeGameplay>(IQuestLogic::GetLogicType())->quests.DoingQuest.Add(quest);
    EXPECT_TRUE(isActive(4)) << "the quest wants it";
    EXPECT_FALSE(isActive(1));
    EXPECT_FALSE(base.IsActiveSpecialObj(nullptr));
}

// Notices about the main player.

TEST_F(BaseLogicTest, NoticesByNumber) {
    session.EnterScene();
    struct Case {
        int type, id, val, val2;
        const char* told;
    };
    // Many rows come in pairs around a limit: type 20 takes 3 but not 4, type 21 takes 29 but not
    // 30, type 80 takes 127 but not 128. Types 47 to 69, 90 to 119 and 128 to 157 share one call
    // per range, tested at the ends. Some numbers are packed, and only the low part is told: 0x102
    // gives 2, 0x10002 gives 2 and 0x103 gives 3. An empty text means that the presentation is not
    // called, though the value may still be stored.
    const Case cases[] = {
        {0, 76, 5, 0, ""},
        {0, 77, 5, 0, ""},
        {1, 23, 5, 0, ""},
        {1, 24, 5, 0, ""},
        {2, 7, -8, 9, "OnUpdatePropertyNotice(2,7,-8,9)"},
        {4, 1, 500, 0, "SetSpiritExp(1,500)"},
        {5, 1, 6, 0, "SetSpiritLevel(1,6)"},
        {6, 0x102, 1, 0, "SetSpiritHeartActive(2,true)"},
        {7, 3, 44, 0, "SetSpiritHeartItem(3,44)"},
        {8, 0, 12, 0, ""},
        {9, 254, 6, 1, "OnPlayerCustomDataUpdate(254)"},
        {9, 255, 6, 1, ""},
        {10, 17, 0, 0, "Shop_CleanUpShopItem(17)"},
        {11, 1, 2, 3, "OnSkillTransmission(2,3,1)"},
        {12, 0, 1234, 0, ""},
        {13, 0, 20, 0, "OnDisplayBoxPick(20)"},
        {14, 0, 99, 1, "OnVipMemberUpdate(99)"},
        {15, 4, 5, 0, "OnSkillTransmissionBreak(5,4)"},
        {16, 0, 2, 2, "OnBuyBagSlot(0,2,2)"},
        {16, 0, 0x7FFFFFFF, 2, "OnBuyBagSlot(3,2147483647,2)"},
        {16, 0, 2, 251, ""},
        {17, 5, 60, 70, "SetBagSlotTime(5,70)"},
        {18, 0, 8, 0, "OnPlayerKill(8)"},
        {20, 0, 4, 0, ""},
        {21, 0, 29, 0, "OnGetFundRewardResult(29)"},
        {20, 0, 3, 0, "OnBuyFundResult(3)"},
        {21, 0, 30, 0, ""},
        {22, 0, 9, 4, "OnGuildSkillPropLevelUp(9,4)"},
        {22, 0, 10, 4, ""},
        {23, 0, 7, 0, "OnDispelEffect(7)"},
        {24, 0, 7, 0x10002, "OnImmuneEffect(7,2)"},
        {25, 0, 100, 0, "OnAddMaxHangUpTime(100,0)"},
        {26, 0, 6, 0, "OnDailyRewarded()"},
        {26, 0, 7, 0, ""},
        {28, 0, 3, 0, "OnDailyQuestUpdateDay()"},
        {29, 6, 11, 0, "OnDailyFightUpdate(6,11)"},
        {29, 7, 11, 0, ""},
        {30, 0, -1, 0, ""},
        {30, 0, 6, 0, "OnDailyFightRewarded(6)"},
        {31, 0, 1, 2, "OnDailyBuyCount()"},
        {32, 0, 100, 7, "VehicleRideResult(100,7)"},
        {33, 0, 100, 0, "VehicleLeaveResult(100)"},
        {34, 0, 5, 0, "OnEffectTip(5)"},
        {35, 0, 5, 0, "OnSkillTip(5)"},
        {37, 0, 31, 1, "OnAccMoneyFlagUpdate(31)"},
        {37, 0, 32, 1, ""},
        {38, 0, 5, 0, "OnAccMoneyCountUpdate()"},
        {40, 0, 5, 6, "OnContDailyAccMoneyCountUpdate()"},
        {41, 0, 3, 1, ""},
        {42, 0, 3, 1, "OnContDailyAccMoneyFlagUpdate(3)"},
        {44, 0, 4, 0, "FullSignResult(4)"},
        {45, 2, 3, 4, "OnSuitLevelUp(2,3,4)"},
        {46, 0, 77, 0, "OnGetCreateTime(77)"},
        {47, 0, 0, 0, "OnPropertyUpdate_Carnival(47)"},
        {69, 0, 0, 0, "OnPropertyUpdate_Carnival(69)"},
        {70, 0, 0, 0, ""},
        {76, 0, 5, 6, "OnFortuneDayAccMoney()"},
        {77, 1, 5, 6, "OnFortuneWeekAccMoney(1)"},
        {77, 2, 5, 6, ""},
        {79, 0, 0, 0, "OnFortuneLotteryReset()"},
        {80, 0, 127, 9, "OnFortuneLotteryHit(127)"},
        {80, 0, 128, 9, ""},
        {84, 0, 60, 5, "OnBuyTimeGift(60)"},
        {85, 0, 0x103, 0, "OnRankRewarded(3)"},
        {90, 0, 0, 0, "OnPropertyUpdate_Item(90)"},
        {119, 0, 0, 0, "OnPropertyUpdate_Item(119)"},
        {120, 0, 0, 0, ""},
        {121, 0, 3, 8, "OnGambGambCountUpdate(3)"},
        {121, 0, 4, 8, ""},
        {123, 0, 3, 23, "OnGambRewardFlagUpdate(3,23)"},
        {123, 0, 3, 24, ""},
        {123, 0, -1, 3, ""},
        {124, 0, 0, 5, "OnDailyBuyCount2()"},
        {126, 0, 0, 0, "OnRefundSuceess()"},
        {127, 0, 0, 0, ""},
        {128, 0, 0, 0, "OnPropertyUpdate_Other(128)"},
        {157, 0, 0, 0, "OnPropertyUpdate_Other(157)"},
        {158, 0, 0, 0, ""},
        {255, 0, 0, 0, ""},
    };
    base::LogRecorder log;
    // The rows run in one session and their effects add up, so the checks after the loop read the
    // state that the whole table leaves.
    for (const auto& [type, id, val, val2, told] : cases)
        EXPECT_EQ(TellNotice(type, id, val, val2), told) << type << " with " << id << ", " << val << ", " << val2;
    // Only the rows with index 77 of type 0 and 24 of type 1 may write to the log. Each text ends
    // with the index and the value 5.
    EXPECT_EQ(log.Texts(), (std::vector<std::string>{"UT_TYPE0索引超过最大值77,5", "UT_TYPE1索引超过最大值24,5"}));
    // The silent rows are checked here by what they stored: 76 and 23 are the last indexes that
    // fit, type 8 set the camp and type 12 the login time. WeekAccMoney takes val2, the 6, and not
    // the 5 that came as val.
    EXPECT_EQ(player.GetPlayerDetail().Detail.BaseProp[76], 5);
    EXPECT_EQ(player.GetPlayerDetail().Detail.ExtProp[23], 5);
    EXPECT_EQ(player.GetAlterCampID(), 12);
    EXPECT_EQ(player.GetSetting().CustomData[254], 6);
    EXPECT_EQ(base.GetLoginTime(), 1234u);
    EXPECT_EQ(base.GetOtherBox().Fortune.WeekAccMoney[1], 6u);
    EXPECT_EQ(base.GetOtherBox().Fortune.LotteryCount, 9u);
    EXPECT_EQ(base.GetOtherBox().RefundFlag, 1);
}

TEST_F(BaseLogicTest, KeepsTimeLimitedGifts) {
    session.EnterScene();
    EXPECT_EQ(TellNotice(83, 60, 1000, 2000), "OnOpenTimeGift(60)");
    // Type 83 carries the gift in id and its two times in val and val2. The other types carry the
    // gift in val, and val2 is the count, the timeout or, for type 87, the index of the flag.
    TellNotice(84, 0, 60, 3);
    // Opening the same gift again replaces its times but must neither add a second entry nor lose
    // the count of 3.
    TellNotice(83, 60, 1500, 2500);
    TellNotice(86, 0, 60, 2600);
    TellNotice(87, 0, 60);
    ASSERT_EQ(base.GetOtherBox().TimeGiftInfo.GiftList.GetSize(), 1);
    const TimeGift& gift = base.GetOtherBox().TimeGiftInfo.FindGift(60);
    EXPECT_EQ(gift.OpenTime, 1500u);
    EXPECT_EQ(gift.Timeout, 2500u);
    EXPECT_EQ(gift.BuyCount, 3u);
    EXPECT_EQ(gift.OfferRewardTimeout, 2600u);
    EXPECT_TRUE(gift.FlagList[0]);
}

TEST_F(BaseLogicTest, MergesTheDetailOfTheMainPlayer) {
    session.EnterScene();
    PDPlayerDetail detail;
    detail.ObjID = LogicSession::PlayerObjID;
    detail.Detail.BaseProp[PropertyType::CAMP_TID] = 4;
    detail.Detail.BaseProp[PropertyType::BRANCH_B] = 2;
    // Only properties with their flag set are merged, so both flags are needed for the camp and
    // the branch to arrive.
    detail.Detail.UpdateBaseFlag.Set(PropertyType::CAMP_TID, true);
    detail.Detail.UpdateBaseFlag.Set(PropertyType::BRANCH_B, true);
    EXPECT_EQ(session.Tell(detail), "OnUpdatePlayerDetail(false)");
    EXPECT_EQ(player.GetCampID(), 4);
    EXPECT_EQ(player.GetBranch(), 2);
    EXPECT_TRUE(player.GetPlayerDetail().IsValid()) << "the next one is a change";

    PDPlayerShortDetail brief;
    brief.ObjID = LogicSession::PlayerObjID;
    // The first detail made the state valid, and the one that follows is told with true instead of
    // false.
    EXPECT_EQ(session.Tell(brief), "OnUpdatePlayerDetail(true)");
    session.Tell(NewPlayer(2, 101));
    // Object 101 exists, so these messages are dropped because it is not the main player and not
    // because it is unknown.
    brief.ObjID = detail.ObjID = 101;
    EXPECT_EQ(session.Tell(brief) + session.Tell(detail), "") << "nobody else's";
}

TEST_F(BaseLogicTest, MeasuresTheRoundTrip) {
    session.Login();
    session.Step(60'000);
    EXPECT_EQ(session.Sent(), "") << "not before the player is in a scene";
    session.Client().Stop();
    session.EnterScene();
    // Lets the first ping go out; the answer below then starts the wait for the next one.
    session.Step();
    session.Sent();
    session.Tell(PDPingResult());
    // The pause is 5000 ms: 4999 are not enough, and one more sends the ping.
    session.Step(4999);
    EXPECT_EQ(session.Sent(), "");
    session.Step(1);
    EXPECT_EQ(session.Sent(), "743");
    // The answer is overdue, but no second ping may go out, or a result could not be matched to
    // its start.
    session.Step(40'000);
    EXPECT_EQ(session.Sent(), "") << "one at a time";
    session.Tell(PDPingResult());
    EXPECT_EQ(base.GetLastPingResult(), 40'000u);
    // The pause counts from the answer and not from the last ping, which was sent 40 seconds
    // before it.
    session.Step(4999);
    EXPECT_EQ(session.Sent(), "");
    session.Step(1);
    EXPECT_EQ(session.Sent(), "743");
}

TEST_F(BaseLogicTest, ResetsWhatStartsAfresh) {
    session.EnterScene();
    std::string events;
    // Records the number of every event that is raised. The number is captured by value, since the
    // loop variable is gone by the time a handler runs.
    for (uint32_t event = 0; event < MainPlayerEvent::Count; ++event)
        player.GetEventBox().AddEventHandler(event, [&events, event](const base::ObjectRef&, int32_t, uint64_t, Args*) {
            events += std::to_string(event);
        });
    // For type 9, val2 tells whether the value is reset daily: entry 3 is marked with 1 and falls
    // to 0, entry 4 is not and keeps 40.
    TellNotice(9, 3, 30, 1);
    TellNotice(9, 4, 40, 0);
    // Type 38 sets the total, which outlives the day, and type 39 the daily count, which does not.
    TellNotice(38, 0, 500);
    TellNotice(39, 0, 600);
    EXPECT_EQ(session.Tell(PDResetDaily()), "OnResetDaily()");
    EXPECT_EQ(player.GetSetting().CustomData[3], 0);
    EXPECT_EQ(player.GetSetting().CustomData[4], 40);
    EXPECT_EQ(base.GetOtherBox().AccMoney.AccCount, 500);
    EXPECT_EQ(base.GetOtherBox().AccMoney.DailyAccCount, 0);
    // Both frames have no payload. The last two bytes hold the number above the lowest four bits:
    // 60 30 is 0x3060, and 0x306 is 774. One step has to handle both, in order.
    session.server.Send("24 24 24 00 00 00 60 30 | 24 24 24 00 00 00 70 30"); // 774, 775
    EXPECT_EQ(session.Step(), "OnResetWeek() OnResetMonth()");
    // The three resets raise events 5, 6 and 7 once each, and the notices before them raised none.
    EXPECT_EQ(events, "567");

    PDServerTime time;
    time.NewServerTime = 1'700'100'000;
    session.Tell(time);
    // The clock runs on from the time of the server by itself; of the 2.5 seconds two whole ones
    // count.
    session.Step(2500);
    EXPECT_EQ(TimeAPI::GetTime(), 1'700'100'002u);
}

TEST_F(BaseLogicTest, SomeErrorsAreNotShown) {
    session.EnterScene();
    for (const int silent : {1, 1204, 1213, 1239}) EXPECT_EQ(TellError(silent), "");
    // These two errors have calls of their own instead of the general one.
    EXPECT_EQ(TellError(1112), "OnContDailyAccMoneyReset()");
    EXPECT_EQ(TellError(1113, 9), "OnGetChatItemResult_Error(9)");
    EXPECT_EQ(TellError(306), "OnServerError()");
    EXPECT_EQ(TellError(105), "OnServerError()");
}

// Commands and settings.

TEST_F(BaseLogicTest, SendsCommands) {
    session.EnterScene();
    base.ReCharName_Request("Bob", true);
    base.QueryLineInfo_Request();
    // The first byte is the command, the second the number of 64-bit arguments, and the text
    // follows with its length. So 0A 01 is command 10 with one argument, true, and then 03 and
    // Bob; 34 00 00 has no arguments and an empty text.
    EXPECT_EQ(session.Sent(), "815:0A01010000000000000003426F62 815:340000") << "nothing is left of the one before";
    base.WizardData_Request(1, -2, 3);
    base.GetRankReward_Request(200);
    // Message 818 is built alike but ends with its arguments: 08 03 is followed by 1, -2 and 3 in
    // eight bytes each, and 200 appears as C8.
    EXPECT_EQ(session.Sent(), "818:08030100000000000000FEFFFFFFFFFFFFFF0300000000000000 818:1001C800000000000000");
    // These numbers take four bytes each: 100000 is 0x186A0 and is sent as A0860100.
    base.ClientScript_Request(100'000, 1, 2, 3, 4);
    base.PathTransmission_Request(5);
    EXPECT_EQ(session.Sent(), "691:A086010001000000020000000300000004000000 692:0105000000");

    int answers = 0;
    const auto count = [&](const PDWorldClientToClientSC&) { ++answers; };
    // Both requests go out although they ask for the same GUID, and each leaves a callback that
    // waits for one answer.
    base.FindTargetBaseInfo_Request(9, count, 0);
    base.FindTargetBaseInfo_Request(9, count, 0);
    EXPECT_EQ(session.Sent(), "815:33020900000000000000000000000000000000 815:33020900000000000000000000000000000000");
    PDWorldClientToClientSC answer;
    answer.Cmd = PDWorldClientToClientSC::PlayerBaseInfo;
    // The first argument of the answer is the GUID that was asked for.
    answer.SetArg_INT64(0, 9);
    EXPECT_EQ(session.Tell(answer), "");
    EXPECT_EQ(answers, 1);
    EXPECT_EQ(session.Tell(answer), "FindPlayerBaseInfo()") << "only the first asker has his answer to himself";
    EXPECT_EQ(answers, 2);
    EXPECT_EQ(session.Tell(answer), "FindPlayerBaseInfo()") << "nobody waits any more";
}

TEST_F(BaseLogicTest, HandsTheCommandsOfTheWorldOn) {
    session.EnterScene();
    const std::pair<uint8_t, const char*> cases[] = {
        {2, "RecruitReqTeleport_OnResult()"},
        {3, "OnTeamFollow_OnResult(1)"},
        {4, "OnGetWorldLevel(1)"},
        {5, "OnWorldLevelUpdate(1,1,Bob)"},
        {6, "OnAgreeTeamFollow_OnResult(1,2,true)"},
        {7, "OnUpdateMainPlayerCharName()"},
        {8, "OnShowMainPlayerCharName()"},
        {9, "EnterSceneNotifyPos()"},
        {10, "OwnerRecruitOpenSuccess(1)"},
        {11, "OwnerRecruitEditSuccess(1)"},
        {12, "DelInvite(1) TeamInviteDelete()"},
        {13, "OnUpdatePlayerCharName(1)"},
        {14, ""},
    };
    PDWorldClientToClientSC command;
    // The length is given because a string made from the literal alone would end at the first zero
    // byte.
    command.StrArg.SetString(std::string("Bob\0\0", 5));
    command.SetArg_INT64(0, 1);
    command.SetArg_INT64(1, 2);
    command.SetArg(2, 1);
    for (const auto& [cmd, told] : cases) {
        command.Cmd = cmd;
        // The command object is shared by the rows, so this text also stays for those after 5.
        if (cmd == 5) command.StrArg.SetString("Bob");
        // The plus turns the uint8_t into an int; otherwise the message would print a character.
        EXPECT_EQ(session.Tell(command), told) << +cmd;
    }
    // The new name must reach both the entry in the character list and the player himself.
    EXPECT_EQ(player.GetCharModel(1)->Name.GetString(), "Bob");
    EXPECT_EQ(player.GetName(), "Bob");
    EXPECT_EQ(base.GetCharNameByGUID(1), "") << "command 13 forgets the name";
}

TEST_F(BaseLogicTest, HandsScriptMessagesOver) {
    session.EnterScene();
    std::string read;
    graphics.Watch<PacketStream>([&](const PacketStream& stream) {
        // Reading moves the position of a stream, and the one handed over is const, so the watcher
        // reads from a copy.
        PacketStream copy = stream;
        read += std::to_string(copy.ReadByte()) + ' ';
        copy.ReadUShort();
        read += copy.IsFail() ? "end " : "more ";
    });
    PDCommonServerToClientSC message;
    message.PacketID = 5000;
    EXPECT_EQ(session.Tell(message), "OnCommonServerToClient(5000)");
    message.CommonBuff.Add(7);
    // The same message under number 870 has to be handled in the same way.
    EXPECT_EQ(session.Tell(870, message), "OnCommonServerToClient(5000)");
    // The empty payload fails at the first byte, which then reads as 255. With one byte the 7 is
    // read and the two bytes after it fail. Reading past the payload would give "more".
    EXPECT_EQ(read, "255 end 7 end ") << "there is nothing beyond the payload";
}

TEST_F(BaseLogicTest, KeepsTheSettings) {
    session.EnterScene();
    DPlayerSetting& setting = player.GetSetting();
    base.ClientDataFlag_Request(1000, true);
    EXPECT_TRUE(setting.CommonFlag[1000]);
    // The flag is set at once, before the server answers. 1000 is 0x3E8 and goes out as E803,
    // followed by 01 for true.
    EXPECT_EQ(session.Sent(), "670:E80301");
    // The result carries false, and the server's word replaces what the client had set itself.
    PDClientDataFlagResult flag;
    flag.FlagIndex = 1000;
    EXPECT_EQ(session.Tell(flag), "OnClientDataFlag(1000,false)");
    EXPECT_FALSE(setting.CommonFlag[1000]);

    PDClientDataUserGuideResult guide;
    // The values rise by 10 with each message. Keys 1 to 5 fill the list, key 6 finds no room but
    // is still told, and the second 2 updates its entry, the one at index 1, to 70.
    for (const int key : {1, 2, 3, 4, 5, 6, 2}) {
        guide.KeyVal.Key = key;
        guide.KeyVal.Value += 10;
        EXPECT_EQ(session.Tell(guide), "OnWizardID()");
    }
    EXPECT_EQ(setting.UserGuideList.GetSize(), 5);
    EXPECT_EQ(setting.UserGuideList[1].Value, 70);

    // Map 9 gets an entry and INVALID_ID none. The result from the server then changes that entry
    // to 3 instead of adding another.
    base.SetStarLevel(9, 1);
    base.SetStarLevel(INVALID_ID, 1);
    PDMapStarLevelResult stars;
    stars.MapID = 9;
    stars.Level = 3;
    session.Tell(stars);
    ASSERT_EQ(setting.StarLevelList.GetSize(), 1);
    EXPECT_EQ(setting.StarLevelList[0].Level, 3);

    PDStarRewardResult reward;
    const auto take = [&](uint8_t rank, uint8_t section, uint8_t index) {
        reward.RankType = rank;
        reward.SectionType = section;
        reward.RewardIndex = index;
        return session.Tell(reward);
    };
    // The last valid place is rank 1, section 5, index 5. The three calls after it go one too far
    // in one number each, and must be dropped before they are used as an index.
    EXPECT_EQ(take(1, 5, 5), "OnStarReward()");
    EXPECT_TRUE(setting.MapRewardList[1].SectionList[5].SectionRewardFlag[5]);
    EXPECT_EQ(take(2, 0, 0) + take(0, 6, 0) + take(0, 0, 6), "");

    // The full settings replace all that was there, so the star level from above is gone.
    PDClientSettingResult all;
    EXPECT_EQ(session.Tell(all), "OnGetSettingData() OnInitWizardData()");
    EXPECT_EQ(setting.StarLevelList.GetSize(), 0);
    session.Client().Stop();
    base.ClientDataFlag_Request(1000, true);
    EXPECT_FALSE(setting.CommonFlag[1000]) << "without a connection nothing changes";
}
