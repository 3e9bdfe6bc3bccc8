/*
 * These tests check what stands on the screen, and what the scripts are told, when characters
 * appear, change form, ride, die, are hidden or change maps. The fixture fills a few small tables,
 * and its helpers build server messages and hand them to Tell, which returns the events they raise
 * as text. Enter or Login comes first, Step then lets loading, walking and actions go on, and the
 * checks read logic objects, characters and avatars. One step is 0.05 s: 80 of them make the 4 s
 * of walking checked further down. A journey has two halves: Travel waits until the client has
 * confirmed the scene, and Arrive then brings the player into it.
 */
#include "base/Text.h"
#include "logic/modules/items/HorseLogic.h"
#include "logic/modules/player/BaseLogic.h"
#include "logic/protocol/combat/CombatMessages.h"
#include "logic/protocol/combat/SkillMessages.h"
#include "logic/protocol/player/CommandMessages.h"
#include "logic/protocol/player/MoveMessages.h"
#include "logic/protocol/player/ObjectMessages.h"
#include "logic/protocol/player/PlayerMessages.h"
#include "logic/protocol/player/SceneObjectMessages.h"
#include "presentation/avatar/AvatarAttach.h"
#include "presentation/avatar/AvatarBehavior.h"
#include "presentation/avatar/AvatarRider.h"
#include "presentation/bridge/LogicGraphicInterface.h"
#include "presentation/combat/CharacterCombatLogic.h"
#include "presentation/objects/PrefabInstance.h"
#include "presentation/stages/Scene.h"
#include "support/game/AvatarEvents.h"
#include "support/game/TestScene.h"
#include "support/game/TestWorld.h"

using namespace ClientLogic;
using Engine::ACTION_TYPE;

namespace {

/// What the player sees of those who come, change and die around him.
class SightTest : public testing::Test, protected TestWorld {
protected:
    // The tables in the constructor spell 600, 20, 30, 31 and 32 out as digits, because a raw
    // string can't refer to these names. Whoever renumbers one here has to change it there as
    // well.
    enum { Sword = 600, Ride = 20, Burst = 30, Freeze = 31, Birth = 32, Carried = 33 };

    SightTest() {
        actions = {{Ride, 2, "", 0, 1},
                   {Burst, 1, "attack;0", 0.5f, 1},
                   {Freeze, 1, "attack;0", 0.5f, 1},
                   {Birth, 1, "attack;0", 1, 1},
                   {Carried, 118, "1", 2, 2}};
        // Row 7 and row 8 differ in that row 8 also maps key 4 of Weapon1 to action 32, which is
        // Birth, and has no Weapon2.
        Add("CharacterModel", R"(
            INT INT      SET                  SET       SET
            ID  PrefabID Weapon1              DieAction Weapon2
            7   501      1=1001;2=1002;3=1004 1=1004    1=1011;2=1012
            8   502      1=1001;2=1002;3=1004;4=32 1=1004 -)");
        Add("Item", "INT SET\nID ModeLSet\n1 0=3(600)\n2 0=0(1)");
        Add("Horse", "INT INT SET SET\nID Model BindInfo RiderAction\n1 8 - 1=20");
        // Skill 1002 uses template 2 and differs from 1001 just in C_MOVE_CAST: its caster goes on
        // walking, while a cast of 1001 to another place ends his way.
        Add("SkillTemplate", "INT INT SET\nID Pos Option\n1 1 -\n2 1 C_MOVE_CAST=1");
        Add("Skill", "INT INT SET\nID TemplateID SkillAction\n1001 1 1=0(30)\n1002 2 1=0(30)");
        Add("Effect", "INT INT INT BYTE\nID TableID ActionID EndStop\n5 1 31 1");
        TestModels::AddProp(*assets, Sword);
    }
    static Client::Character& See(std::uint32_t id) { return base::Deref(Client::FindChar(id), "character"); }
    static ACTION_TYPE Doing(std::uint32_t id) { return See(id).BoundAvatar()->Behavior().CurrenActionType(); }
    static std::vector<int> Stages(std::uint32_t id) { return RunningStages(*See(id).BoundAvatar()); }
    // Health is left at what a new message holds, and the flag of bit 2 makes that count as news.
    // Without the flag the client could not tell a dead character from an update that doesn't
    // mention health.
    void Kill(std::uint32_t id) {
        PDLogicObjBaseInfo info; // without health
        info.ObjID = id;
        for (const int bit : {0, 2}) info.UpdateFlag.Set(bit, true);
        Tell(info);
    }
    // A model of -1 gives the character his own looks back. Like the other partial updates here,
    // it sets bit 0 along with the bit for what has changed.
    void ChangeForm(std::uint32_t id, int model) {
        PDLogicObjBaseInfo info;
        std::tie(info.ObjID, info.ModelID) = std::tie(id, model);
        for (const int bit : {0, 10}) info.UpdateFlag.Set(bit, true);
        Tell(info);
    }
    /// Onto another map of the server, until the client has loaded it.
    void Travel(std::uint16_t map) {
        PDEnterSceneNotify scene;
        // The low 16 bits repeat the map number, so map 11 gives 0x4000B.
        scene.SceneID = 0x40000u + map;
        scene.SceneKey.MapID = map;
        Tell(scene);
        while (std::ranges::count(Sent(), MessageId<PDEnterSceneConfirm>) == 0) Step();
        // The events of the journey are taken out and dropped, so that a later check sees just
        // what the arrival raises. A test that needs them has to send the scene message itself.
        Events();
    }
    /// That he fights, is rooted and has another form.
    static void Set(PDLogicObjBaseInfo& info, bool isSo) {
        info.BehaviorFlag.Set(0, isSo);
        info.CombatStatus.Set(0, isSo);
        info.FormID = isSo ? 7 : INVALID_ID;
    }
    // Bits 11, 12 and 15 announce the three values that Set fills in. This changes the player
    // where he stands, whereas Arrive puts the same values into the message that brings him in.
    std::string Change(bool isSo) {
        PDLogicObjBaseInfo info;
        info.ObjID = PlayerID;
        Set(info, isSo);
        for (const int bit : {0, 11, 12, 15}) info.UpdateFlag.Set(bit, true);
        return Tell(info);
    }
    // The cast itself must raise no event, whoever the caster is. A default POS as the place
    // stands for a cast that moves nobody.
    void Dash(std::uint32_t id, POS place, std::uint32_t target = INVALID_ID, std::uint32_t skill = 1001) {
        PDUseSkillResult cast;
        std::tie(cast.CasterID, cast.SkillID, cast.TargetID) = std::tuple(id, skill, target);
        cast.GotoPos = place;
        EXPECT_EQ(Tell(cast), "");
    }
    void Throw(std::uint32_t by, std::uint32_t whom, POS place) {
        PDHurtBack blow;
        std::tie(blow.SrcID, blow.TargetID) = std::tie(by, whom);
        blow.Pos = place;
        Tell(blow);
    }
    void Walk(std::uint32_t id, POS from, POS to) { Tell(WalkOf(id, from, to)); }
    void Remove(std::uint32_t id) {
        PDDeleteObj gone;
        gone.ObjID = id;
        Tell(gone);
    }
    /// For the server and on the screen.
    static bool IsAt(std::uint32_t id, POS place, float delta = 0.3f) {
        // The logic object has to exist, since it is used without a check. The character may be
        // missing, as with one who waits for room, and then the logic position decides alone.
        // Height is left out of the wanted place on the screen.
        const auto object = LogicObjects().GetClientLogicObj(id);
        const Client::Character* character = Client::FindChar(id);
        return object->GetPos().DistIsNear(place, delta) &&
               (!character || IsNear(character->GetPosition(true), {place.X, 0, place.Z}, delta));
    }
    std::string Arrive(int model = -1, std::uint32_t id = PlayerID, bool isChanged = false) {
        PDNewPlayer player = PlayerAt(id, {2.5f, 0, 2.5f});
        Set(player.BaseInfo, isChanged);
        // This GUID, and not the object id, makes the client take the newcomer for the player
        // himself. That is how a test can let him arrive as 105 while somebody else has his former
        // id.
        player.CharGUID = 1;
        player.BaseInfo.ModelID = model;
        // The parts are joined with spaces because the events are later split at spaces, and the
        // last event of one part must not run into the first of the next.
        const std::string told = Tell(player) + " " + Tell(PDEnterSceneComplete());
        return told + " " + Step(6);
    }
};

} // namespace

TEST_F(SightTest, AnotherPlayerMayHaveTheIdThatThePlayerHadOnTheMapBefore) {
    Enter();
    Travel(11);
    PDNewPlayer other = PlayerAt(PlayerID, {5, 0, 5});
    // Any GUID other than the player's own 1 will do. The stranger comes first, while the player
    // has not arrived, so the old id alone could mislead the client.
    other.CharGUID = 77;
    EXPECT_EQ(Tell(other), "22(100)");
    Arrive(-1, 105);
    EXPECT_TRUE(See(PlayerID).IsOthersPlayer());
    EXPECT_EQ(See(PlayerID).GetModelID(), TestModels::Hero);
    EXPECT_EQ(Hero().GetUniqueID(), 105u);
}

TEST_F(SightTest, WhoComesIntoSightGoesOnWithWhatHeIsDoing) {
    Enter();
    PDNewMonster walker = MonsterAt(201, {5, 0, 5}), corpse = MonsterAt(202, {5, 0, 5});
    walker.BaseInfo.DestPos = {60, 5};
    corpse.BaseInfo.CurHP = 0;
    Tell(walker);
    Tell(corpse);
    // Birth is reported at its start for 203 and 900 ticks in for 204. After the four steps, 0.2
    // s, 203 is still being born but 204 is done. After 30 more, 1.7 s in all, 203 stands idle
    // too.
    for (const auto& [id, elapsed] : {std::pair{203, 0}, {204, 900}}) {
        Tell(MonsterAt(static_cast<std::uint32_t>(id), {5, 0, 5}));
        PDMonsterModelInfo birth;
        std::tie(birth.ObjID, birth.ModelID) = std::tuple(id, int(TestModels::Wolf));
        birth.ActionInfo.ActionID = static_cast<std::uint16_t>(ACTION_TYPE::BORN);
        birth.ActionInfo.ElaspedTick = static_cast<std::uint32_t>(elapsed);
        Tell(birth);
    }
    PDNewPlayer runner = PlayerAt(101, {5, 0, 9});
    runner.BaseInfo.DestPos = {60, 9};
    Tell(runner);
    Step(4);
    EXPECT_EQ(Doing(201), ACTION_TYPE::RUN);
    EXPECT_EQ(Doing(101), ACTION_TYPE::RUN);
    EXPECT_EQ(Doing(202), ACTION_TYPE::DIE);
    EXPECT_EQ(Doing(203), ACTION_TYPE::BORN);
    EXPECT_EQ(Doing(204), ACTION_TYPE::IDLE) << "it was as good as born";
    Step(30);
    EXPECT_EQ(Doing(203), ACTION_TYPE::IDLE);
    EXPECT_EQ(Doing(202), ACTION_TYPE::DIE);
}

TEST_F(SightTest, WhoChangesWhileTheCrowdHidesHimShowsAsHeIs) {
    Enter();
    PDNewPlayer other = PlayerAt(101, {5, 0, 5});
    other.ModelInfo.ModelList.Model[PLAYER_EQUIP_WEAPON2].Info = 1;
    other.ModelInfo.ModelList.Model[PLAYER_EQUIP_HORSE].Info = 2;
    other.ModelInfo.HorseList.HorseList[0].HorseID = 1;
    Tell(other);
    Step(10);
    // The same avatar is looked at to the end, so hiding and showing must change it in place and
    // not put another in its stead.
    const auto& avatar = *See(101).BoundAvatar();
    // With a view count of 0 no other player has room. He keeps his character and avatar then, but
    // his model id is 0, which is how these tests tell that somebody is hidden.
    const auto crowd = [&](bool hides) {
        Client::CharacterManager::Instance().SetPlayerViewCount(hides ? 0 : 5);
        Step(10);
        ASSERT_EQ(See(101).GetModelID() == 0, hides);
    };
    ASSERT_TRUE(avatar.Horse().Horse());
    crowd(true);
    ChangeForm(101, TestModels::Wolf);
    crowd(false);
    EXPECT_FALSE(avatar.Horse().Horse()) << "he has left it";
    crowd(true);
    ChangeForm(101, -1);
    crowd(false);
    EXPECT_TRUE(avatar.Horse().Horse());
    // The sword is looked at on foot, after the whole round of changes. Being attached is not
    // enough: a prop below an inactive parent could not be seen, hence the check of the whole
    // hierarchy.
    avatar.Horse().DestroyHorse();
    const auto* sword = avatar.Attach().GetAttached(CHILD_ARM_POINT::RIGHT_HAND);
    ASSERT_TRUE(sword);
    EXPECT_TRUE(sword->GO()->ActiveInHierarchy());
}

TEST_F(SightTest, MonstersChangeTheirFormAlsoOutOfSight) {
    Enter();
    Tell(MonsterAt(201, {5, 0, 5}));
    Step(4);
    ChangeForm(201, TestModels::Hero);
    EXPECT_EQ(See(201).GetModelID(), TestModels::Hero);
    Tell(MonsterAt(202, {60, 0, 5}));
    // The small radius takes 202 out of sight, so its change of form comes while it has no model.
    // Widening the radius must then load the new form and not the one it came with.
    Client::StageManager::Instance().GetScene()->SetCustomClientViewRadius(2);
    Step(2);
    ASSERT_EQ(See(202).GetModelID(), 0);
    ChangeForm(202, TestModels::Hero);
    Client::StageManager::Instance().GetScene()->SetCustomClientViewRadius(20);
    Step(2);
    EXPECT_EQ(See(202).GetModelID(), TestModels::Hero);
}

TEST_F(SightTest, ThePlayerStaysTransformedOnTheNextMapUntilTheServerEndsIt) {
    Enter();
    ChangeForm(PlayerID, TestModels::Wolf);
    Travel(11);
    EXPECT_NE(Arrive(TestModels::Wolf).find("172(true)"), std::string::npos);
    EXPECT_EQ(Hero().GetModelID(), TestModels::Wolf);
    // Travel is not used here because it drops the events of leaving. The end of the
    // transformation may be told on leaving or on arrival, so both texts are searched together.
    PDEnterSceneNotify scene;
    scene.SceneID = 0x50000u + 10;
    scene.SceneKey.MapID = 10;
    const std::string left = Tell(scene) + Step(60);
    EXPECT_NE((left + Arrive()).find("172(false)"), std::string::npos) << left;
    EXPECT_EQ(Hero().GetModelID(), TestModels::Hero);
}

TEST_F(SightTest, NobodyHoldsThePlayerInTheNextScene) {
    Enter();
    Tell(MonsterAt(201, {5, 0, 5}));
    PDBeControl grip;
    std::tie(grip.SrcID, grip.TargetID, grip.Status, grip.ControlIndex) =
        std::tuple(201, PlayerID, PDBeControl::Begins, 0);
    Tell(grip);
    // The player leaves while he is held, and the next scene has a monster with the same id 201
    // far away. If the grip outlived the scene, he would be drawn to it instead of staying at 2.5,
    // 2.5.
    Enter({2.5f, 0, 2.5f}, 11);
    Tell(MonsterAt(201, {30, 0, 30}));
    Step(5);
    EXPECT_TRUE(IsNear(Client::ToVec3(LogicPlayer().GetPos()), {2.5f, 0, 2.5f}));

    // The same again within one scene: the holder is deleted, and another monster takes its id.
    // Logic and screen must agree on where the player is, which they would not if the grip passed
    // to the newcomer.
    Tell(grip);
    PDDeleteObj gone;
    gone.ObjID = 201;
    Tell(gone);
    Step(5);
    Tell(MonsterAt(201, {40, 0, 40}));
    Step(5);
    EXPECT_TRUE(IsNear(Client::ToVec3(LogicPlayer().GetPos()), Hero().GetPosition(true))) << "it has let him go";
}

TEST_F(SightTest, TheDeadLieWhateverTheServerSaysLate) {
    Enter();
    // Each entry is a message that arrives after a death. The loop below gives each a fresh
    // monster, 201 to 205, kills it, lets the entry happen, and after 1.5 s expects it to lie dead
    // both as a character and in its avatar's action.
    const std::pair<const char*, std::function<void(std::uint32_t)>> late[]{
        {"a grip opens",
         [this](std::uint32_t id) {
             PDBeControl grip;
             std::tie(grip.TargetID, grip.Status) = std::tuple(id, PDBeControl::Ends);
             Tell(grip);
         }},
        {"it was on its way",
         [this](std::uint32_t id) {
             Walk(id, {5, 5}, {9, 5});
             EXPECT_EQ(See(id).GetActionType(), Client::ACTION_DEATH);
         }},
        {"it was being born",
         [this](std::uint32_t id) {
             PDMonsterModelInfo birth;
             std::tie(birth.ObjID, birth.ModelID) = std::tuple(id, int(TestModels::Wolf));
             birth.ActionInfo.ActionID = static_cast<std::uint16_t>(ACTION_TYPE::BORN);
             Tell(birth);
         }},
        {"it bursts",
         [this](std::uint32_t id) {
             PDUseSkillResult cast;
             std::tie(cast.CasterID, cast.SkillID, cast.TargetID) = std::tuple(id, 1001, INVALID_ID);
             Tell(cast);
             // A corpse may still play the action of a cast, here Burst. It just has to lie again
             // once that is over.
             EXPECT_EQ(Stages(id), std::vector<int>{Burst});
         }},
        {"an effect takes its body", [this](std::uint32_t id) {
             EFFECT_ID_LIST none, frozen;
             frozen.Add(5);
             // The lists are the effects before and after the change. Effect 5 brings action 31,
             // Freeze, which takes over the body for two steps and has to give it back to death,
             // not to standing idle.
             bridge->OnEffectListUpdate(id, none, frozen, false);
             Step(2);
             bridge->OnEffectListUpdate(id, frozen, none, false);
         }}};
    std::uint32_t id = 200;
    for (const auto& [what, happens] : late) {
        SCOPED_TRACE(what);
        Tell(MonsterAt(++id, {5, 0, 5}));
        Step(4);
        Kill(id);
        Step();
        happens(id);
        Step(30);
        EXPECT_EQ(See(id).GetActionType(), Client::ACTION_DEATH);
        EXPECT_EQ(Doing(id), ACTION_TYPE::DIE);
    }
}

TEST_F(SightTest, WhoDiesInTheSaddleLiesBesideIt) {
    Enter();
    PDNewPlayer rider = PlayerAt(101, {5, 0, 5});
    rider.ModelInfo.ModelList.Model[PLAYER_EQUIP_HORSE].Info = 2;
    rider.ModelInfo.HorseList.HorseList[0].HorseID = 1;
    Tell(rider);
    Step(10);
    ASSERT_TRUE(See(101).BoundAvatar()->Horse().Horse());
    Kill(101);
    Step(10);
    ASSERT_TRUE(See(101).IsDie());
    PDPlayerModelInfo fallen;
    fallen.ObjID = 101;
    // The horse leaves by a model update, after the death. Dismounting usually puts a rider on his
    // feet, and that must not lift a dead one.
    fallen.HorseList.HorseList[0].HorseID = -1;
    for (const int bit : {0, 8}) fallen.UpdateFlag.Set(bit, true);
    Tell(fallen);
    Step(10);
    EXPECT_FALSE(See(101).BoundAvatar()->Horse().Horse());
    EXPECT_EQ(Doing(101), ACTION_TYPE::DIE);
}

TEST_F(SightTest, WhoDiesOnALentMountLiesThereOnceItIsGone) {
    Enter();
    Tell(PlayerAt(101, {5, 0, 5}));
    Step(10);
    auto& rider = *See(101).BoundAvatar();
    // This mount comes from the action and not from his list of horses. No message takes it away
    // either: it goes by itself within the 40 steps after the kill, and he has to lie there then.
    rider.PlayCommonAction(Carried, 0);
    Step(4);
    ASSERT_TRUE(rider.Horse().HaveHorse());
    Kill(101);
    Step(40);
    EXPECT_FALSE(rider.Horse().HaveHorse());
    EXPECT_EQ(Doing(101), ACTION_TYPE::DIE);
}

TEST_F(SightTest, WhoDiesOnAVehicleLiesBesideIt) {
    Enter();
    Tell(PlayerAt(101, {5, 0, 5}));
    Tell(MonsterAt(201, {7, 0, 5}));
    Step(10);
    PDPlayerToClientSC notice;
    // Notice 32 seats the character in Val on the one in Val2, and 33 further down lets him off
    // again.
    std::tie(notice.Type, notice.Val, notice.Val2) = std::tuple(32, 101, 201);
    Tell(notice);
    Kill(101);
    Step(10);
    ASSERT_TRUE(See(101).IsDie());
    notice.Type = 33;
    Tell(notice);
    Step(10);
    EXPECT_EQ(Doing(101), ACTION_TYPE::DIE);
}

TEST_F(SightTest, ARiderKeepsHisBodyThoughHisVehicleGetsItsOwnAfterALostConnection) {
    Enter();
    Tell(MonsterAt(201, {7, 0, 5}));
    Step(); // its model is on the way
    PDPlayerToClientSC ride;
    std::tie(ride.Type, ride.Val, ride.Val2) = std::tuple(32, static_cast<int>(PlayerID), 201);
    Tell(ride);
    // The player already sits on 201 when the connection is renewed, and only then does the
    // vehicle get its model. Swapping in that model must not destroy the rider's body with
    // whatever stood there before.
    Logic().Reconect(RELOGIN_MODE_TYPE1);
    Step(4);
    EXPECT_TRUE(Hero().BoundAvatar()->GetTrans());
}

TEST_F(SightTest, WhoComesIntoSightOnAVehicleKeepsHisBodyWhenItVanishes) {
    Enter();
    Tell(MonsterAt(201, {5, 0, 5}));
    Step(10);
    PDNewPlayer rider = PlayerAt(101, {5, 0, 5});
    rider.VehicleObjID = 201;
    Tell(rider);
    Step(10);
    const auto& avatar = *See(101).BoundAvatar();
    // The rider hangs below the vehicle in the hierarchy, so deleting the vehicle would take his
    // objects along unless he is detached first.
    ASSERT_TRUE(avatar.GetTrans()->IsBelow(See(201).BoundAvatar()->GetTrans()));
    PDDeleteObj gone;
    gone.ObjID = 201;
    Tell(gone);
    Step();
    EXPECT_TRUE(avatar.GetTrans());
}

TEST_F(SightTest, TheNameOfTheKillerComesTooLateForTheLiving) {
    Enter();
    PDPlayerDie death;
    death.DieInfo.RoleType = death.DieInfo.Param = 0;
    death.DieInfo.Attacker = 77;
    Tell(death);
    // He revives between the death and the answer that names his killer. The answer must then
    // raise nothing, or a living player would be told of his death.
    bridge->OnPlayerDieResult();
    Events();
    PDGetCharInfoResult killer;
    killer.CharGUID = 77;
    killer.CharName.SetString("Bob");
    EXPECT_EQ(Tell(killer), "");

    death.DieInfo.Attacker = 78;
    Tell(death);
    bridge->OnPlayerDieResult();
    // This second death replaces the one by 78, whose name is still awaited. Its killer needs no
    // question to the server, so event 114 comes at once with the name Wolf, and the late answer
    // about 78 must not overwrite it.
    std::tie(death.DieInfo.RoleType, death.DieInfo.Attacker, death.DieInfo.Param) = std::tuple(6, 31, 255);
    EXPECT_NE(Tell(death).find("114(6,Wolf,"), std::string::npos);
    killer.CharGUID = 78;
    EXPECT_EQ(Tell(killer), "") << "he died of something else";
}

TEST_F(SightTest, WhoRevivesOnAnotherMapIsFreeThere) {
    Enter();
    PDPlayerDie death;
    std::tie(death.DieInfo.RoleType, death.DieInfo.Attacker, death.DieInfo.Param) = std::tuple(6, 31, 255);
    EXPECT_NE(Tell(death).find("114("), std::string::npos);
    Travel(11);
    bridge->OnPlayerDieResult(); // nobody is there to hear it
    // The revival came between two scenes, so event 115 is kept and told on arrival. It is told
    // once: the next arrival must be without it.
    EXPECT_NE(Arrive().find("115"), std::string::npos);
    Travel(10);
    EXPECT_EQ(Arrive().find("115"), std::string::npos);
}

TEST_F(SightTest, WhoDiesOnTheWayLearnsOfItWhereHeArrives) {
    Enter();
    PDPlayerDie death;
    std::tie(death.DieInfo.RoleType, death.DieInfo.Attacker, death.DieInfo.Param) = std::tuple(6, 31, 255);
    PDNewPlayer player = PlayerAt(PlayerID, {2.5f, 0, 2.5f});
    player.CharGUID = 1;
    // The death message comes before the player exists in the new scene, so his health on arrival
    // decides. With 0 he is told who killed him, and with 100 the death is out of date and stays
    // untold.
    for (const int hp : {0, 100}) {
        Travel(hp == 0 ? 11 : 10);
        Tell(death);
        player.BaseInfo.CurHP = hp;
        EXPECT_EQ(Tell(player).find("114(6,Wolf,") != std::string::npos, hp == 0);
    }
}

TEST_F(SightTest, FightsShowThoughASummonerHasGoneOrTheCrowdIsLarge) {
    Enter();
    Tell(PlayerAt(101, {5, 0, 5}));
    PDNewMonster summoned = MonsterAt(201, {5, 0, 5});
    summoned.TopMasterID = 101;
    Tell(summoned);
    Step(4);
    const auto cast = [this](std::uint32_t caster, std::uint32_t target) {
        PDUseSkillResult result;
        std::tie(result.CasterID, result.SkillID, result.TargetID) = std::tuple(caster, 1001, target);
        Tell(result);
        return See(caster).GetActionType() == Client::ACTION_SPELL_CASTING;
    };
    // 201 has 101 as its master, so its casts are hidden along with the master's details. Once the
    // master is deleted there is no setting left to ask, and the casts must show again.
    See(101).BoundAvatar()->ActiveDetail(false);
    EXPECT_FALSE(cast(201, PlayerID));
    EXPECT_TRUE(cast(PlayerID, 201)) << "the player's own casts always show";
    PDDeleteObj gone;
    gone.ObjID = 101;
    Tell(gone);
    EXPECT_TRUE(cast(201, PlayerID));

    PDHurtBack blow;
    // No character has the id 999. The player must show the blow all the same, so the source may
    // not be required to exist.
    std::tie(blow.SrcID, blow.TargetID, blow.GotoType) = std::tuple(999, PlayerID, 9);
    blow.Pos = {8, 5};
    Tell(blow);
    EXPECT_EQ(Hero().GetActionType(), Client::ACTION_HURT) << "whoever has dealt it";
}

TEST_F(SightTest, TheCrowdHidesNeitherThePlayersPetNorHisTarget) {
    Enter();
    Client::CharacterManager::Instance().SetMonsterViewCount(2);
    PDNewMonster pet = MonsterAt(201, {30, 0, 5});
    std::tie(pet.MonsterType, pet.TopMasterID) = std::tuple(6, PlayerID);
    Tell(pet);
    Tell(MonsterAt(202, {25, 0, 5}));
    // 101 stands at 30, far behind 102 and 103 at 4, so nearness alone would leave him out when
    // just two players have room. Being the target is what keeps him visible.
    for (const std::uint32_t id : {101u, 102u, 103u}) Tell(PlayerAt(id, {id == 101 ? 30.0f : 4.0f, 0, 5}));
    Step(4);
    Hero().CombatLogic().SetTargetID(202);
    Tell(MonsterAt(203, {4, 0, 5}));
    Step(30);
    EXPECT_TRUE(Client::FindChar(201));
    EXPECT_TRUE(Client::FindChar(202));
    Hero().CombatLogic().SetTargetID(101);
    Client::CharacterManager::Instance().SetPlayerViewCount(2);
    Step(4);
    EXPECT_NE(See(101).GetModelID(), 0);
    // Either of the two near players may be the one left out, and the test doesn't depend on
    // which. Making him the target must bring him in at once, though the number of places stays at
    // two.
    const std::uint32_t hidden = See(102).GetModelID() == 0 ? 102 : 103;
    ASSERT_EQ(See(hidden).GetModelID(), 0);
    Hero().CombatLogic().SetTargetID(hidden);
    Step(4);
    EXPECT_NE(See(hidden).GetModelID(), 0) << "he takes another's place";
}

TEST_F(SightTest, ThePlayersPetShowsInACrowdAlsoWhenItComesFirst) {
    Enter();
    Travel(11);
    Client::CharacterManager::Instance().SetMonsterViewCount(2);
    for (const std::uint32_t id : {202u, 203u}) Tell(MonsterAt(id, {4, 0, 5}));
    PDNewMonster pet = MonsterAt(201, {10, 0, 5});
    // The pet names 105 as its master before the player has arrived under that id, and 202 and 203
    // already fill both places. Whose pet it is must therefore be looked at again after his
    // arrival.
    std::tie(pet.MonsterType, pet.TopMasterID) = std::tuple(6, 105);
    Tell(pet);
    Arrive(-1, 105);
    Step(20);
    ASSERT_TRUE(Client::FindChar(201));
    EXPECT_EQ(See(201).GetModelID(), TestModels::Wolf);
}

TEST_F(SightTest, ScriptsHearWhatHasChangedOfThePlayerOnHisWayToAnotherMap) {
    constexpr std::uint16_t Dungeon = 12;
    // Reduces the events to those that tell of a changed state, in their order. Events 129 and 130
    // are cut to their first four characters, since their arguments don't matter, while 302 and
    // 303 stay whole with a space after them. So a full change reads "129(130(302(true)
    // 303(7,65535) ", with the new form before the old one.
    const auto heard = [](const std::string& events) {
        std::string state;
        for (const std::string& event : base::Split(events, " ", false))
            for (const char* type : {"129(", "130(", "302(", "303("})
                if (event.starts_with(type)) state += event.starts_with("30") ? event + " " : event.substr(0, 4);
        return state;
    };
    Login();
    LogicModule<BaseLogic>().CharLogin_Request(1);
    Travel(10);
    EXPECT_EQ(heard(Arrive(-1, PlayerID, true)), "") << "the screens begin with what is so";
    for (const std::uint16_t map : {std::uint16_t{11}, Dungeon}) {
        SCOPED_TRACE(map);
        Travel(map);
        EXPECT_EQ(heard(Arrive(-1, PlayerID, true)), "") << "it lasts";
        // The way back leads to 10 from the dungeon and to 11 from 11 itself. Either way the
        // arrival without the state raises one full set of events, and the next one with nothing
        // new raises none.
        Travel(map == Dungeon ? 10 : 11);
        EXPECT_EQ(heard(Arrive()), "129(130(302(false) 303(65535,7) ");
        Travel(map);
        EXPECT_EQ(heard(Arrive()), "");
        EXPECT_EQ(heard(Change(true)), "129(130(302(true) 303(7,65535) ");
    }
    Travel(10);
    // He passes through 10 without arriving there. What changed since his last arrival must still
    // be told once, in the dungeon.
    Travel(Dungeon);
    EXPECT_EQ(heard(Arrive()), "129(130(302(false) 303(65535,7) ");
}

TEST_F(SightTest, ScriptsHearOfEachJourneyThatHasChangedTheMount) {
    Enter();
    PDNewPlayer self = PlayerAt(PlayerID, {2.5f, 0, 2.5f});
    self.CharGUID = 1;
    self.ModelInfo.ModelList.Model[PLAYER_EQUIP_HORSE].Info = 2; // the saddle
    std::int32_t before = INVALID_ID;
    // Event 249 is due when the horse differs from that of the journey before, whatever map lies
    // between. Here that is at the first, third, fifth and last journey: none to 1, 1 to -1, -1 to
    // 1 and 1 to -1.
    for (const auto& [map, horse] :
         {std::pair{11, 1}, {10, 1}, {12, -1}, {10, -1}, {12, 1}, {12, 1}, {11, 1}, {10, -1}}) {
        SCOPED_TRACE(testing::Message() << "horse " << horse << " on map " << map);
        self.ModelInfo.HorseList.HorseList[0].HorseID = horse;
        Travel(static_cast<std::uint16_t>(map));
        const std::string told = Tell(self) + Tell(PDEnterSceneComplete()) + Step(6);
        EXPECT_EQ(told.find("249()") != std::string::npos, horse != std::exchange(before, horse)) << told;
        // The first and last find agree if the event comes once or not at all, so this forbids
        // telling it twice on one journey.
        EXPECT_EQ(told.find("249()"), told.rfind("249()"));
        if (map != 12) EXPECT_EQ(See(PlayerID).BoundAvatar()->Horse().HaveHorse(), horse == 1);
    }
}

TEST_F(SightTest, WhoeverIsMovedByACastThatNobodySeesIsThere) {
    Enter();
    Client::CharacterManager::Instance().SetPlayerViewCount(0);
    Tell(PlayerAt(101, {10, 0, 10}));
    Tell(MonsterAt(201, {12, 0, 10}));
    Step(4);
    Dash(101, {19, 10});
    Step(4);
    EXPECT_TRUE(IsAt(101, {19, 10}));
    Dash(101, {15, 10}, 201);
    Throw(101, 201, {18, 10});
    Step(4);
    EXPECT_TRUE(IsAt(101, {15, 10}));
    EXPECT_TRUE(IsAt(201, {18, 10}));

    Walk(101, {15, 10}, {25, 10});
    Step(10);
    // The walk of 10 units takes 2 s at 5 units a second. It is 0.5 s old here, and the 50 steps
    // that follow add 2.5 s, so he arrives unless the cast has stopped him.
    Dash(101, POS());
    Step(50);
    EXPECT_TRUE(IsAt(101, {25, 10}, 6)) << "a cast that takes him nowhere stops nobody";
    EXPECT_GE(See(101).GetPosition(true).x, 24.9f);
    Walk(101, {25, 10}, {45, 10});
    Step(10);
    // He is put at 33, 14 at once and goes on to his old goal from there. The rest is about 12.6
    // units, or 2.5 s, well within the 100 steps.
    Dash(101, {33, 14}, INVALID_ID, 1002);
    EXPECT_TRUE(IsAt(101, {33, 14}));
    Step(100);
    EXPECT_TRUE(IsAt(101, {45, 10}, 6)) << "who casts on the move walks on from there";
    Kill(101);
    // From here on he is dead, and neither a cast of his own nor a blow may move him. The place
    // has to stay exactly the same, not just near.
    const auto place = See(101).GetPosition(true);
    Dash(101, {40, 40});
    Throw(201, 101, {40, 40});
    Step(4);
    EXPECT_EQ(See(101).GetPosition(true), place);
}

TEST_F(SightTest, WhoHadToWaitForRoomComesWhereHeIsOnHisWay) {
    constexpr std::uint32_t First = 101, Last = 121;
    Enter();
    // There is room for 20 other players, so the last of these 21 gets no character and has to
    // wait. His way is still followed in the logic, and he must appear where it has brought him by
    // then.
    for (std::uint32_t id = First; id <= Last; ++id) Tell(PlayerAt(id, {5, 0, 10}));
    // Each call removes the next of the early players, 101, then 102 and so on, because the lambda
    // keeps its own count. One removal frees one place, which Last takes within a single step.
    auto makeRoom = [this, id = First]() mutable {
        Remove(id++);
        Step();
        ASSERT_TRUE(Client::FindChar(Last));
    };
    // Takes Last out and gives his place to a new player, so that the 20 places are full again
    // when he returns. The id passed in must not be in use yet.
    const auto waitAgain = [this](std::uint32_t id) {
        Remove(Last);
        Tell(PlayerAt(id, {5, 0, 10}));
        Tell(PlayerAt(Last, {5, 0, 10}));
        ASSERT_FALSE(Client::FindChar(Last));
    };
    Walk(Last, {5, 10}, {45, 10});
    Step(80);
    makeRoom();
    EXPECT_TRUE(IsAt(Last, {25, 10}, 0.6f)) << "4 s at 5 units a second";
    Step(20);
    EXPECT_TRUE(IsAt(Last, {30, 10}, 0.6f));

    waitAgain(131);
    Walk(Last, {5, 10}, {15, 10});
    Step(80);
    makeRoom();
    Step(4);
    EXPECT_TRUE(IsAt(Last, {15, 10}));
    EXPECT_EQ(See(Last).GetActionType(), Client::ACTION_IDLE) << "he has arrived";

    waitAgain(132);
    Walk(Last, {5, 10}, {45, 10});
    Step(20);
    // After 1 s of walking he is at 10. The cast takes him to 20, 20 and ends the walk, so he must
    // not have moved on from there when he appears.
    Dash(Last, {20, 20});
    Step(20);
    makeRoom();
    Step(20);
    EXPECT_TRUE(IsAt(Last, {20, 20})) << "that ended his way";

    waitAgain(134);
    Walk(Last, {5, 10}, {45, 10});
    Step(20);
    // With the skill for casting on the move the way goes on: he is put at 20 and walks for
    // another second, which makes 25.
    Dash(Last, {20, 10}, INVALID_ID, 1002);
    Step(20);
    makeRoom();
    EXPECT_TRUE(IsAt(Last, {25, 10}, 0.6f)) << "he has cast on the move";

    waitAgain(135);
    Walk(Last, {5, 10}, {45, 10});
    Step(20);
    PDUpdateSpeed ride;
    // A speed of 1000 means 10 units a second. He is at 10 after the first second, and two more at
    // the new speed bring him to 30. At the old speed he would be at 20.
    std::tie(ride.ObjID, ride.Speed) = std::tuple(Last, 1000);
    Tell(ride);
    Step(40);
    makeRoom();
    EXPECT_TRUE(IsAt(Last, {30, 10}, 1.1f)) << "he has mounted on the way";

    waitAgain(133);
    Tell(MonsterAt(201, {10, 0, 10}));
    Walk(Last, {5, 10}, {10, 10});
    Step(30);
    // From here his place follows the vehicle and not his own walk, which ended at 10, 10. The
    // vehicle then drives 20 units to 10, 30, and he must appear there with it.
    LogicModule<HorseLogic>().VehicleRideResult(Last, 201);
    Walk(201, {10, 10}, {10, 30});
    Step(100);
    makeRoom();
    Step(10);
    EXPECT_TRUE(IsAt(Last, {10, 30})) << "a cart has taken him there";
}

TEST_F(SightTest, TheBagIsToldOfAlsoInADungeonOfTheClientsOwn) {
    Enter({}, 12);
    // Map 12 is the dungeon here. The updates are given straight to the bridge, and each must
    // still reach the scripts as event 78 with its box and flag, in the order they came.
    bridge->OnItemBoxUpdate(1, true);
    bridge->OnItemBoxUpdate(2, false);
    const std::string told = Events();
    EXPECT_TRUE(told.starts_with("78(1,true,") && told.find(" 78(2,false,") != std::string::npos) << told;
}
