/*
 * Feeds a session on fake gameplay with messages about scenes, objects and names, and compares the
 * exact order of graphics calls, events and sent messages. The later tests end the connection from
 * inside a callback or through a send that fails, while the logic is still walking through objects
 * or running a stored callback. Stopping clears that same state, so these tests depend on the
 * logic noticing the end before it goes on.
 */
#include "logic/modules/player/SceneLogic.h"
#include "logic/protocol/player/CommandMessages.h"
#include "logic/protocol/player/TunnelMessages.h"
#include "support/logic/ConfigTables.h"
#include "support/logic/FakeGameplay.h"

using namespace ClientLogic;

// What lasts for one stay in a scene, the order in which it comes and goes, and ends in the middle of a handler.

struct BaseLogicSceneTest : testing::Test {
    // Must stay the first member, because base and graphics are taken from it and members are
    // initialised in the order they are declared.
    LogicSession session{FakeGameplay::Use};
    ConfigTables tables;
    BaseLogic& base = session.Get<BaseLogic>();
    RecordingGraphicInterface& graphics = session.graphics;

    BaseLogicSceneTest() {
        tables.Add("Monster", "INT STRING\nID Name\n700 Wolf\n701 Bear");
        tables.Add("SpecialObj", "INT BYTE\nID Type\n1 0");
        tables.Add("Item", "INT BYTE\nID DefaultBox\n4000001 2");
    }

    std::string Remove(uint32_t obj_id) {
        PDDeleteObj gone;
        gone.ObjID = obj_id;
        return session.Tell(gone);
    }
    /// Leaves so much unsent that the next message is written at once, which fails.
    void BreakWithTheNextMessage() {
        // The count below starts from nothing unsent.
        session.Sent();
        session.server.StopReading();
        constexpr int frameSize = 12, writtenBeyond = 32768;
        // 32768 / 12 gives 2730 requests or 32760 bytes, just below the limit, so one more message
        // goes beyond it.
        for (int i = 0; i < writtenBeyond / frameSize; ++i) base.LockObj_Request(INVALID_ID);
        // The filling itself must not have broken the connection yet.
        ASSERT_EQ(graphics.Take(), "");
    }
};

TEST_F(BaseLogicSceneTest, TellsRaisesAndSendsInOrder) {
    session.Login();
    base.CharLogin_Request(LogicSession::PlayerGUID);
    session.Sent();
    std::string story;
    const auto noteSent = [&] {
        for (const int id : session.server.ReceiveIds()) story += std::to_string(id) + ' ';
    };
    const auto note = [&](const std::string& what) {
        // Flushes and notes the sent ids before the call itself, so that the story keeps the true
        // order of sending and telling.
        session.Client().GetNetHandler().Flush();
        noteSent();
        story += what + ' ';
    };
    graphics.onCall = note;
    for (uint32_t event = 0; event < MainPlayerEvent::Count; ++event)
        session.Player().GetEventBox().AddEventHandler(
            event, [&, event](const base::ObjectRef&, int32_t, uint64_t, Args*) { note("e" + std::to_string(event)); });
    const auto tell = [&](const auto& message) {
        session.Tell(message);
        // Picks up what was sent after the last call or event.
        noteSent();
        return std::exchange(story, "");
    };

    PDEnterSceneNotify scene;
    scene.SceneID = 3;
    EXPECT_EQ(tell(scene), "OnEnterScene(false,1) ");
    EXPECT_EQ(tell(NewPlayer(1, 100)),
              "OnMainPlayerFirstEnterScene() OnPlayerUpdateHorse(100,false) OnNewMainPlayerModel(100) e0 720 ");
    EXPECT_EQ(tell(PDEnterSceneComplete()), "668 838 OnFirstEnterScene() 815 e1 e2 OnEnterSceneComplete() ");
    EXPECT_EQ(tell(NewMonster(700, 7)), "720 OnNewMonsterModel(7) ");
    session.Player().SetMainTargetID(7);
    PDDeleteObj gone;
    gone.ObjID = 7;
    // The removed object was the main target, so the release is sent before the deletion is told.
    EXPECT_EQ(tell(gone), "565 OnDeleteObj(7) ");

    // A new scene while one is open first ends the old one. This and the next two steps lack the
    // calls and requests of a first entry.
    EXPECT_EQ(tell(scene), "OnLeaveScene() e3 OnEnterScene(true,0) ");
    EXPECT_EQ(tell(NewPlayer(1, 200)), "OnPlayerUpdateHorse(200,false) OnNewMainPlayerModel(200) e0 720 ");
    EXPECT_EQ(tell(PDEnterSceneComplete()), "e2 OnEnterSceneComplete() ");
    EXPECT_EQ(tell(PDCharLogoutResult()), "OnLeaveScene() e3 OnCharLogout() ");
    EXPECT_FALSE(session.Player().IsValid()) << "who leaves the world is cleaned";
    // The recorder belongs to the fixture and outlives the local variables that note refers to.
    graphics.onCall = nullptr;
}

TEST_F(BaseLogicSceneTest, TheFirstEntryIsTheFirstThatCompletes) {
    session.Login();
    base.CharLogin_Request(LogicSession::PlayerGUID);
    int first = 0, all = 0;
    session.Player().GetEventBox().AddEventHandler(MainPlayerEvent::EnterSceneFirst, [&](auto&&...) { ++first; });
    session.Player().GetEventBox().AddEventHandler(MainPlayerEvent::EnterScene, [&](auto&&...) { ++all; });
    PDEnterSceneNotify scene;
    // None of the three scenes completes, so no entry is counted until the message after the loop;
    // the last scene left is 4.
    for (const uint32_t id : {3, 4, 5}) { // he is moved on while it loads
        scene.SceneID = id;
        session.Tell(scene);
    }
    EXPECT_EQ(session.Player().GetLastSceneID(), 4u);
    session.Tell(NewPlayer(1, 100));
    session.Tell(PDEnterSceneComplete());
    EXPECT_EQ(std::pair(first, all), std::pair(1, 1));
    session.Tell(PDEnterSceneComplete());
    for (const uint32_t id : {6, 7}) {
        scene.SceneID = id;
        session.Tell(scene);
    }
    session.Tell(PDEnterSceneComplete());
    // Three completions count as three entries, even the repeated one without a new scene, while
    // scene 6, which never completed, counts for none.
    EXPECT_EQ(std::pair(first, all), std::pair(1, 3)) << "once";
}

TEST_F(BaseLogicSceneTest, KnowsNamesBothWays) {
    base.OnNewCharNameGUID(1, "Ann");
    base.OnNewCharNameGUID(2, "Ann");
    EXPECT_EQ(base.GetCharGUIDByName("Ann"), 1u) << "a name stays with its first holder";
    EXPECT_EQ(base.GetCharNameByGUID(2), "Ann");
    // An empty name is ignored and doesn't erase the known one.
    base.OnNewCharNameGUID(1, "");
    EXPECT_EQ(base.GetCharNameByGUID(1), "Ann");
    base.OnNewCharNameGUID(1, "Bob");
    // Renaming 1 frees the name, but it doesn't pass to 2, who bears it too.
    EXPECT_EQ(base.GetCharGUIDByName("Ann"), INVALID_ID);
    EXPECT_EQ(base.GetCharGUIDByName("Bob"), 1u);
    // Each argument is removed in its own direction: the name of 2 goes, and so does the entry for
    // Bob, which led to 1.
    base.RemoveCharNameToCharGUID(2, "Bob");
    EXPECT_EQ(base.GetCharNameByGUID(2), "");
    EXPECT_EQ(base.GetCharGUIDByName("Bob"), INVALID_ID);
}

TEST_F(BaseLogicSceneTest, KnowsRobotsUntilTheSceneIsLeft) {
    session.EnterScene();
    // Both robots have the same index and name, and the template of the first, 700, is the one
    // kept.
    for (const int32_t template_id : {700, 701}) {
        PDNewMonster robot = NewMonster(template_id, static_cast<uint32_t>(template_id));
        robot.RobotIndex = 12;
        robot.Name.SetString("Robin");
        session.Tell(robot);
    }
    EXPECT_EQ(base.GetRobotTemplateID(12), 700);
    // For a robot the name leads to its index in place of a GUID.
    EXPECT_EQ(base.GetCharGUIDByName("Robin"), 12u);
    session.Tell(PDEnterSceneNotify());
    EXPECT_EQ(base.GetRobotTemplateID(12), -1);
    EXPECT_EQ(base.GetCharGUIDByName("Robin"), INVALID_ID);
}

TEST_F(BaseLogicSceneTest, AnnouncesAnObjectWhoseIdIsTakenButKeepsTheFirst) {
    session.EnterScene();
    session.Tell(NewMonster(700, 7));
    EXPECT_EQ(session.Tell(NewMonster(701, 7)), "OnNewMonsterModel(7)");
    // The second monster would be a Bear.
    EXPECT_EQ(session.Objects().GetClientObj(7)->GetName(), "Wolf");
}

TEST_F(BaseLogicSceneTest, ACharacterOutlastsItsOlderObject) {
    session.EnterScene();
    session.Tell(NewPlayer(2, 101));
    session.Tell(NewPlayer(2, 102));
    Remove(101);
    // The GUID leads to the newer object, and deleting the older one must not take that link away.
    EXPECT_EQ(session.Objects().GetClientPlayerByGUID(2)->GetObjID(), 102u);
    Remove(102);
    EXPECT_FALSE(session.Objects().GetClientPlayerByGUID(2));
}

TEST_F(BaseLogicSceneTest, ReleasingATargetMayEndTheConnection) {
    session.EnterScene();
    session.Tell(NewMonster(700, 7));
    session.Player().SetMainTargetID(7);
    BreakWithTheNextMessage();
    // Removing the target sends its release, as seen above, and here that send breaks the
    // connection. The disconnect clears the objects in the middle of the deletion, which is still
    // told.
    EXPECT_EQ(Remove(7), "OnDisconnect(22) OnDeleteObj(7)");
    EXPECT_TRUE(session.Objects().GetObjMap().empty());
}

TEST_F(BaseLogicSceneTest, PickingUpMayEndTheConnection) {
    session.EnterScene();
    // Opens a bag slot, so there is room for what is picked up.
    session.Get<IItemLogic>().GetItemBox(2)->SetValidTime(0, INVALID_ID);
    PDNewDisplayBox box;
    box.ItemID = 4000001;
    for (box.ObjID = 20; box.ObjID < 23; ++box.ObjID) session.Tell(box);
    BreakWithTheNextMessage();
    session.Get<SceneLogic>().CheckPickDisplayBox(POS());
    // Three boxes lie there, but the first failed request ends the connection and the walk over
    // the rest must stop.
    EXPECT_EQ(graphics.Take(), "OnDisconnect(22)");
}

TEST_F(BaseLogicSceneTest, WhoHearsOfAFacilityMayLeave) {
    session.EnterScene();
    PDNewSpecialObj facility;
    facility.TemplatelID = 1;
    for (facility.ObjID = 11; facility.ObjID < 14; ++facility.ObjID) session.Tell(facility);
    graphics.onCall = [&](const std::string& call) {
        // Stops on the second of three facilities, so the third is gone before its turn and isn't
        // told of.
        if (call == "OnUpdateFacilityModel(12)") session.Client().Stop();
    };
    base.OnUpdateAllSpecialObj();
    EXPECT_EQ(graphics.Take(), "OnUpdateFacilityModel(11) OnUpdateFacilityModel(12) OnDisconnect(28)");
}

TEST_F(BaseLogicSceneTest, QueriesEndWithTheConnection) {
    session.EnterScene();
    base.FindTargetBaseInfo_Request(
        9, [](const PDWorldClientToClientSC&) { FAIL() << "asked on another connection"; }, 0);
    std::string told;
    // The suffix is stored in the callback itself and is too long for the usual small string
    // buffer. Reading it after the stop shows that the callback stays alive until it has returned.
    base.RequestCharName(5, [&, suffix = std::string(40, '!')](uint64_t, const std::string& name) {
        session.Client().Stop(); // drops this very callback
        told = name + suffix;
    });
    PDGetCharInfoResult name;
    name.CharGUID = 5;
    name.CharName.SetString("Eve");
    EXPECT_EQ(session.Tell(name), "OnDisconnect(28)");
    EXPECT_EQ(told, "Eve" + std::string(40, '!'));

    session.EnterScene();
    PDWorldClientToClientSC answer;
    answer.Cmd = PDWorldClientToClientSC::PlayerBaseInfo;
    answer.SetArg_INT64(0, 9);
    // The question about player 9 was dropped with the old connection, so its answer is handled as
    // one nobody is waiting for.
    EXPECT_EQ(session.Tell(answer), "FindPlayerBaseInfo()");
}
