/*
 * Lets a second player, led by the test, get in the way of one who hunts automatically, and checks
 * that the quest is still completed after the rival has fled or made peace. Join, Ask and Walk
 * talk to the server as the rival. SetRelation and Hear go the other way and put messages into the
 * client as if they had come from the server. Join has to come first, because it learns the scene
 * and the rival's number from the server's answers.
 */
#include "client/SampleTest.h"
#include "logic/config/ConfigRecords.h"
#include "logic/modules/quests/QuestLogic.h"
#include "logic/protocol/combat/SkillMessages.h"
#include "logic/protocol/player/LoginMessages.h"
#include "logic/protocol/player/MoveMessages.h"
#include "logic/protocol/player/ObjectMessages.h"
#include "logic/protocol/player/SceneEventMessages.h"
#include "logic/protocol/player/SceneObjectMessages.h"
#include "logic/records/player/CharModel.h"

namespace {

using namespace ClientLogic;

/// Another player attacks somebody who hunts by himself. The stand-in server takes him for one with a client.
class RivalTest : public SampleTest, public testing::WithParamInterface<CAMP_RELATION_TYPE> {
protected:
    RivalTest() : SampleTest(sample::Station::FightBySkill) {}

    void Join() {
        CharModel character;
        character.CharGUID = Rival;
        Server().Join(character, [this](PacketPtr packet) {
            if (packet->PacketID == MessageId<PDEnterSceneNotify>)
                scene_ = packet->As<PDEnterSceneNotify>().SceneID;
            else if (packet->PacketID == MessageId<PDNewPlayer> && id_ == 0) // he is told of himself first
                id_ = packet->As<PDNewPlayer>().BaseInfo.ObjID;
            else if (packet->PacketID == MessageId<PDUseSkillResult> && packet->As<PDUseSkillResult>().TargetID == id_)
                isStruck_ = true;
        });
        PDEnterSceneConfirm arrival;
        arrival.SceneID = scene_;
        Ask(arrival);
    }
    template<class M>
    void Ask(const M& message) {
        Request<M> copy;
        copy->CopyFrom(message);
        Server().Handle(Rival, *PacketPtr(std::move(copy)));
    }
    void Walk(const std::vector<POS>& places) {
        PDMoveTo way;
        // The list must not be empty. Its first place is both the start and the first node of the
        // way.
        way.SrcPos = places.front();
        for (const POS& place : places) way.NodeList.Add(place);
        Ask(way);
    }
    // Only the client hears of this. The number must be known by now, or the message would name
    // object 0.
    void SetRelation(CAMP_RELATION_TYPE relation) const {
        PDCampUpdateResult camp;
        camp.ObjID = id_;
        camp.CampRelation = relation;
        Hear(camp);
    }

    static constexpr std::uint64_t Rival = 5000;
    std::uint32_t scene_ = 0, id_ = 0;
    bool isStruck_ = false;
};

TEST_P(RivalTest, KeepsNobodyFromHisQuest) {
    const POS arrival(6.5f, 6.5f), road(6.5f, 15.5f), boars(41.5f, 17.5f);
    ASSERT_TRUE(Reaches(sample::Station::FightBySkill));
    world.Game()->SetDelay(500, 500);
    Join();
    // About 9 m to the road and 35 m on to the boars, for which the 12 seconds below have to be
    // enough.
    Walk({arrival, road, boars});
    Play(12);
    SetRelation(CAMP_ENEMY);
    // The hunt begins only at the end of the path, when the callback sets the quest and the way of
    // fighting. By then the rival is an enemy and stands nearby.
    RunScript(R"(
        LuaInterfaces.SystemInterface.SetAutoPlayer(true) -- players first
        LuaInterfaces.WorldMapInterface.FindPath(-1, 46, 20, function()
            LuaInterfaces.BaseInterface.SetAutoQuestID(1)
            LuaInterfaces.BaseInterface.SetAutoCobmatType(1)
        end))");
    // The change comes only after a blow has landed, so the hunter is surely busy with the rival.
    ASSERT_TRUE(StepUntil([this] { return isStruck_; }, 30));
    PDHatred hatred;
    hatred.ObjID = id_;
    Hear(hatred);
    SetRelation(GetParam());
    if (GetParam() == CAMP_ENEMY) Walk({boars, road, arrival}); // farther off than a hunter goes
    const auto& quests = LogicModule<QuestLogic>();
    // He has to turn back to the boars by himself, as nothing here sends him.
    EXPECT_TRUE(StepUntil([&] { return quests.GetQuestStatus(sample::BoarQuest) == QS_COMPLETE; }, 60));
}

// As an enemy the rival runs off, as a friend he stays where he is but is no longer a target.
INSTANTIATE_TEST_SUITE_P(FleesOrMakesPeace, RivalTest, testing::Values(CAMP_ENEMY, CAMP_FRIEND));

} // namespace
