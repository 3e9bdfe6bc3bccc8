/*
 * Plays random server messages at a test world, seed after seed, and compares what is shown with
 * what the logic holds once the messages stop. The test draws entries of doings, which send a
 * message or act on the client directly. Leave and Arrive share isUnderWay, so one change of scene
 * has to be finished before another begins. After each story the test ends a pending journey, lets
 * steps pass and calls ExpectTruth. The world is not rebuilt between seeds, so the outcome of a
 * seed also rests on those before it.
 */
#include "logic/protocol/combat/CombatMessages.h"
#include "logic/protocol/combat/SkillMessages.h"
#include "logic/protocol/player/CommandMessages.h"
#include "logic/protocol/player/MoveMessages.h"
#include "logic/protocol/player/ObjectMessages.h"
#include "logic/protocol/player/PlayerMessages.h"
#include "logic/protocol/player/SceneObjectMessages.h"
#include "presentation/avatar/AvatarBehavior.h"
#include "presentation/avatar/AvatarRider.h"
#include "presentation/bridge/LogicGraphicInterface.h"
#include "presentation/characters/CharacterMoveLogic.h"
#include "presentation/combat/CharacterCombatLogic.h"
#include "support/game/TestScene.h"
#include "support/game/TestWorld.h"

#include <random>

using namespace ClientLogic;
using Engine::ACTION_TYPE;

namespace {

/// The server says things late, twice, not at all, or of somebody who has gone. Once it is silent, everybody has to be
/// seen as the mirrored world has him, and the player has to be able to go on.
class DisorderTest : public testing::Test, protected TestWorld {
protected:
    enum { Ride = 20, Burst = 30, Freeze = 31, Birth = 32, Dungeon = 12 };

    DisorderTest() {
        // These ids return in the tables below: Horse names 20 for its rider, Skill 1001 names 30,
        // Effect 5 names 31, and Weapon1 maps 4 to 32, where 4 is the ActionID that "is born"
        // sends. An id changed here has to change there as well.
        actions = {{Ride, 2, "", 0, 1}};
        for (const int action : {Burst, Freeze, Birth}) actions.push_back({action, 1, "attack;0", 0.5f, 1});
        Add("CharacterModel", R"(
            INT INT      SET                       SET
            ID  PrefabID Weapon1                   DieAction
            7   501      1=1001;2=1002;3=1004;4=32 1=1004
            8   502      1=1001;2=1002;3=1004;4=32 1=1004)");
        Add("Item", "INT SET\nID ModeLSet\n2 0=0(1)");
        Add("Horse", "INT INT SET SET\nID Model BindInfo RiderAction\n1 8 - 1=20;2=20");
        Add("SkillTemplate", "INT INT\nID Pos\n1 1");
        Add("Skill", "INT INT SET\nID TemplateID SkillAction\n1001 1 1=0(30)");
        Add("Effect", "INT INT INT BYTE\nID TableID ActionID EndStop\n5 1 31 1");
    }

    // The end has to be above zero, because it divides. One draw more or less shifts the rest of a
    // seed's story.
    std::uint32_t Any(std::uint32_t end) { return static_cast<std::uint32_t>(chance() % end); }
    std::uint32_t Anybody() { return std::array{hero, 101u, 102u, 201u, 202u}[Any(5)]; }
    POS Anywhere() { return {2.5f + static_cast<float>(Any(20)), 2.5f + static_cast<float>(Any(20))}; }

    /// A message of which these fields are set, in order.
    template<class M, class... V, class... F>
    void Say(std::tuple<V...> values, F M::*... fields) {
        M message;
        // Value and field are paired by position, so both lists need the same length. The cast
        // lets a plain int fill a field of another integer type.
        std::apply([&](const V&... value) { ((message.*fields = static_cast<F>(value)), ...); }, values);
        Tell(message);
    }
    template<class M, class... F>
    void Update(M& message, std::initializer_list<int> bits) {
        for (const int bit : bits) message.UpdateFlag.Set(bit, true);
        Tell(message);
    }
    void Announce(std::uint32_t id) {
        const POS place = Anywhere();
        if (id > 200) return void(Tell(MonsterAt(id, {place.X, 0, place.Z})));
        PDNewPlayer player = PlayerAt(id, {place.X, 0, place.Z});
        if (id == hero) player.CharGUID = 1;
        player.ModelInfo.ModelList.Model[PLAYER_EQUIP_HORSE].Info = 2;
        Tell(player);
    }
    void Leave(std::uint16_t map) {
        // A second leaving during a journey is dropped, so present keeps the map that Arrive will
        // finish.
        if (std::exchange(isUnderWay, true)) return;
        PDEnterSceneNotify scene;
        scene.SceneKey.MapID = present = map;
        scene.SceneKey.LineID = static_cast<std::uint8_t>(++line);
        scene.SceneID = 0x10000u * line + map;
        Tell(scene);
    }
    void Arrive() {
        if (!std::exchange(isUnderWay, false)) return;
        while (std::ranges::count(Sent(), MessageId<PDEnterSceneConfirm>) == 0) Step();
        // The player takes the other id, and 205 - hero gives the one he had: with hero now 105,
        // id 100 comes as a stranger. 102 and 202 are not announced, so later messages may speak
        // of somebody absent.
        hero = hero == 100 ? 105 : 100;
        for (const std::uint32_t id : {205 - hero, hero, 101u, 201u}) Announce(id);
        Tell(PDEnterSceneComplete());
    }

    // Draws pick entries by index, so a new or moved entry changes what the seeds play.
    const std::vector<std::pair<const char*, std::function<void(std::uint32_t)>>> doings{
        {"time passes", [this](std::uint32_t) { Step(static_cast<int>(Any(20))); }},
        {"comes", [this](std::uint32_t id) { id == hero ? void() : Announce(id); }},
        {"goes",
         [this](std::uint32_t id) { id == hero ? void() : Say<PDDeleteObj>(std::tuple(id), &PDDeleteObj::ObjID); }},
        {"lives or dies",
         [this](std::uint32_t id) {
             PDLogicObjBaseInfo info;
             std::tie(info.ObjID, info.CurHP) = std::tuple(id, Any(2) * 100);
             if (id != hero) return Update(info, {0, 2});
             // The player's death is a message of its own instead of an update of HP; for him
             // CurHP is just the coin between dying and reviving.
             PDPlayerDie death;
             std::tie(death.DieInfo.RoleType, death.DieInfo.Attacker) = std::tuple(6, 31);
             info.CurHP == 0 ? void(Tell(death)) : bridge->OnPlayerDieResult();
         }},
        {"changes its form",
         [this](std::uint32_t id) {
             PDLogicObjBaseInfo info;
             // Half the time the form is 8; otherwise a monster goes back to 7 and a player gets
             // -1, for which ExpectTruth looks for the model Hero.
             std::tie(info.ObjID, info.ModelID) = std::tuple(id, Any(2) == 0 ? 8 : id > 200 ? 7 : -1);
             Update(info, {0, 10});
         }},
        {"rides or dismounts",
         [this](std::uint32_t id) {
             PDPlayerModelInfo info;
             std::tie(info.ObjID, info.HorseList.HorseList[0].HorseID) = std::tuple(id, Any(2) == 0 ? 1 : -1);
             Update(info, {0, 8});
         }},
        {"walks",
         [this](std::uint32_t id) {
             Say<PDMoveToResult>(std::tuple(id, Anywhere(), Anywhere()), &PDMoveToResult::ObjID,
                                 &PDMoveToResult::OwnerPos, &PDMoveToResult::TargetPos);
         }},
        {"is set down",
         [this](std::uint32_t id) {
             Say<PDGotoPos>(std::tuple(id, Anywhere(), 0), &PDGotoPos::ObjID, &PDGotoPos::Pos, &PDGotoPos::GotoType);
         }},
        {"casts",
         [this](std::uint32_t id) {
             Say<PDUseSkillResult>(std::tuple(id, 1001, Anybody()), &PDUseSkillResult::CasterID,
                                   &PDUseSkillResult::SkillID, &PDUseSkillResult::TargetID);
         }},
        {"is held or let go",
         [this](std::uint32_t id) {
             // The holder is drawn anew, so somebody may be let go by one who did not hold him, or
             // be held by himself.
             Say<PDBeControl>(std::tuple(Anybody(), id, Any(2), 0), &PDBeControl::SrcID, &PDBeControl::TargetID,
                              &PDBeControl::Status, &PDBeControl::ControlIndex);
         }},
        {"freezes or thaws",
         [this](std::uint32_t id) {
             PDObjEffect effect;
             std::tie(effect.ObjID, effect.OptType, effect.EffParam.EffectID) = std::tuple(id, Any(2), 5);
             Tell(effect);
         }},
        {"is born",
         [this](std::uint32_t id) {
             PDMonsterModelInfo birth;
             std::tie(birth.ObjID, birth.ActionInfo.ActionID, birth.ActionInfo.ElaspedTick) = std::tuple(id, 4, 0);
             Tell(birth);
         }},
        {"the crowd grows or shrinks",
         [](std::uint32_t) {
             auto& characters = Client::CharacterManager::Instance();
             characters.SetPlayerViewCount(characters.GetPlayerViewCount() == 0 ? 5 : 0);
         }},
        {"the player leaves",
         [this](std::uint32_t) {
             Leave(std::array<std::uint16_t, 4>{10, 10, 11, Dungeon}[Any(4)]);
         }},
        {"the player arrives", [this](std::uint32_t) { Arrive(); }},
    };

    void ExpectTruth() {
        for (const auto& [id, entry] : LogicObjects().GetObjMap()) {
            SCOPED_TRACE(id);
            const auto object = LogicObjects().GetClientLogicObj(id);
            const Client::Character* seen = Client::FindChar(id);
            ASSERT_TRUE(seen);
            // The player dies by PDPlayerDie and not by HP, so his own character is asked.
            const bool isDead = id == hero ? seen->IsDie() : object->IsDie();
            const int form = object->GetModelID() > 0 ? object->GetModelID() : int(TestModels::Hero);
            EXPECT_EQ(seen->GetModelID(), form);
            EXPECT_EQ(seen->IsDie(), isDead);
            // Whoever is held or rides may be playing another action than die or idle, so his
            // action is not compared.
            if (seen->GetActionType() == Client::ACTION_BE_CONTROL || seen->BoundAvatar()->Horse().Horse()) continue;
            EXPECT_EQ(seen->BoundAvatar()->Behavior().CurrenActionType(),
                      isDead ? ACTION_TYPE::DIE : ACTION_TYPE::IDLE);
        }
        if (Hero().IsDie() || Hero().GetActionType() == Client::ACTION_BE_CONTROL) return;
        // The goal lies across x = 10 and at least 3.5 away, so standing still cannot pass the
        // tolerance of 1: from x = 12 he goes to 6.5, from x = 8 to 14.5.
        const base::Vec3 goal{Hero().GetPosition(true).x > 10 ? 6.5f : 14.5f, 0, 9.5f};
        Hero().MoveLogic().MoveTo(goal);
        Step(100);
        EXPECT_TRUE(IsNear(Hero().GetPosition(true), goal, 1));
    }

    std::mt19937 chance;
    std::uint32_t hero = PlayerID, line = 3;
    std::uint16_t present = 10;
    bool isUnderWay = false;
};

} // namespace

TEST_F(DisorderTest, EverybodyIsSeenAsHeIsOnceTheServerIsSilent) {
    Enter();
    // Stops at the first seed that fails, so that the story printed belongs to it.
    for (unsigned seed = 1; seed <= 300 && !HasFailure(); ++seed) {
        chance.seed(seed);
        for (const std::uint32_t id : {101u, 102u, 201u, 202u}) Announce(id);
        std::string story;
        for (auto left = 3 + Any(12); left > 0; --left) {
            const auto& [what, happens] = doings[Any(static_cast<std::uint32_t>(doings.size()))];
            const std::uint32_t who = Anybody();
            story += std::to_string(who) + " " + what + ", ";
            happens(who);
        }
        SCOPED_TRACE(story);
        // The check is not made on map 12. Leave does nothing during a journey, so Arrive has to
        // come before it; the last Arrive then ends the way to 10, or whatever journey was still
        // open.
        if (present == Dungeon) Arrive(), Leave(10);
        Arrive();
        // The toggle among the doings may have left the count at 0.
        Client::CharacterManager::Instance().SetPlayerViewCount(5);
        Step(100);
        ExpectTruth();
    }
}
