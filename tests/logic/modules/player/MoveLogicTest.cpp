/*
 * Checks walking from both sides: requests by the messages they send, and messages of the server
 * by the state of the objects and the calls to the presentation. Two objects are in the scene, the
 * main player as 100 and another player as 101, because an end of movement treats them
 * differently. State carries over from step to step within a test.
 */
#include "logic/modules/player/MoveLogic.h"

#include "logic/protocol/player/MoveMessages.h"
#include "support/logic/FakeGameplay.h"

#include <gtest/gtest.h>

using namespace ClientLogic;

struct MoveLogicTest : testing::Test {
    LogicSession session{FakeGameplay::Use};
    Logic::MoveLogic& move = session.Get<Logic::MoveLogic>();
    MoveLogicTest() {
        session.EnterScene();
        session.Tell(NewPlayer(2, 101));
        // Entering the scene and showing the player cause messages of their own; dropping them
        // lets a test start with an empty record.
        session.Sent();
    }
};

TEST_F(MoveLogicTest, AsksForWalks) {
    // The first two numbers are the start and the last two the target, which becomes a path of one
    // node.
    move.MoveTo_Request(1, 2, 3, 4);
    const auto walk = session.Receive<PDMoveTo>();
    EXPECT_EQ(walk.ObjID, LogicSession::PlayerObjID);
    ASSERT_EQ(walk.NodeList.GetSize(), 1);
    EXPECT_EQ(walk.NodeList[0].Z, 4);
    EXPECT_EQ(walk.SrcPos.Z, 2);
    EXPECT_EQ(walk.MoveType, 1);

    // An empty path sends nothing, and of 40 nodes the first message takes 16.
    CustomArray<POS> path(40);
    move.MoveTo_Request(1, 2, path);
    EXPECT_EQ(session.Sent(), "");
    for (int i = 0; i < 40; ++i) path.Add(POS(static_cast<float>(i), 1));
    move.MoveTo_Request(1, 2, path);
    EXPECT_EQ(session.Receive<PDMoveTo>().NodeList.GetSize(), 16) << "what the message takes";
    move.MoveEnd_Request(1, 2);
    // The last eight bytes are the position as two floats: 0000803F is 1 and 00000040 is 2.
    EXPECT_EQ(session.Sent(), "571:000000000000803F00000040");
}

TEST_F(MoveLogicTest, FollowsTheServer) {
    const auto main = session.Objects().GetClientObj(LogicSession::PlayerObjID);
    const auto other = session.Objects().GetClientObj(101);
    PDMoveToResult start;
    start.ObjID = 101;
    start.TargetPos = POS(8, 9);
    EXPECT_EQ(session.Tell(start), "OnObjMoveTo(101)");
    EXPECT_TRUE(other->IsMoving());

    PDMoveUpdatePos end;
    // With EndFlag set, object 101 takes over the position and stops. The main player gets the
    // call but stays at 0.
    end.CurPos = POS(5, 6);
    end.EndFlag = 1;
    end.EndType = 3;
    end.ObjID = 101;
    EXPECT_EQ(session.Tell(end), "OnObjMoveEnd(101,3)");
    EXPECT_EQ(other->GetPos().X, 5);
    EXPECT_FALSE(other->IsMoving());
    end.ObjID = LogicSession::PlayerObjID;
    EXPECT_EQ(session.Tell(end), "OnObjMoveEnd(100,3)");
    EXPECT_EQ(main->GetPos().X, 0) << "the presentation moves the main player";
    // Without EndFlag the same message counts as movement that goes on.
    end.EndFlag = 0;
    EXPECT_EQ(session.Tell(end), "OnObjMoveTo(100)");

    // Unlike the end of a walk, a jump does set the main player's position and direction.
    PDGotoPos jump;
    jump.ObjID = LogicSession::PlayerObjID;
    jump.Pos = POS(7, 7);
    jump.Dir = 1;
    EXPECT_EQ(session.Tell(jump), "OnObjGotoPos()");
    EXPECT_EQ(main->GetPos().X, 7);
    EXPECT_EQ(main->GetDir(), 1);
    // This type of jump is not told.
    jump.GotoType = 65534;
    EXPECT_EQ(session.Tell(jump), "");

    PDUpdateSpeed speed;
    speed.ObjID = 101;
    speed.Speed = 400;
    EXPECT_EQ(session.Tell(speed), "OnUpdateObjSpeed(101)");
    EXPECT_EQ(other->GetMoveSpeed(), 400);
    PDSetDirResult dir;
    dir.ObjID = 101;
    dir.Dir = 2;
    EXPECT_EQ(session.Tell(dir), "OnUpdateObjDir(101)");
    EXPECT_EQ(other->GetDir(), 2);

    PDMoveToError error;
    error.ObjID = 101;
    // ErrorCode is still 0 here, which is no failure; likewise a path without nodes is not told.
    EXPECT_EQ(session.Tell(error), "");
    error.ErrorCode = 5;
    EXPECT_EQ(session.Tell(error), "OnMoveFail()");
    PDFindPathResult path;
    EXPECT_EQ(session.Tell(path), "");
    path.NodeList.Add(POS(1, 1));
    EXPECT_EQ(session.Tell(path), "OnFindPath()");

    // The joined text is empty only if all six messages ignore the unknown object.
    start.ObjID = end.ObjID = jump.ObjID = speed.ObjID = dir.ObjID = error.ObjID = 999;
    EXPECT_EQ(session.Tell(start) + session.Tell(end) + session.Tell(jump) + session.Tell(speed) + session.Tell(dir) +
                  session.Tell(error),
              "")
        << "there is no such object";
}
