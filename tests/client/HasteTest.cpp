/*
 * Plays a player who acts at random against a server that answers late, lets things come to rest
 * and compares both sides. Taps, scripts and steering go through Wait, which draws a new length
 * for each frame, so input and answers meet in changing orders. Acts are noted in acts_, whose end
 * is shown with a failure. ExpectOneMind turns bags, quests and teams of client and server into
 * texts by the same functions and compares those, besides places, mounts and creatures. The random
 * numbers come from one generator, so an added draw changes what follows for a given seed.
 */
#include "base/Format.h"
#include "base/Text.h"
#include "client/SampleTest.h"
#include "engine/core/Time.h"
#include "logic/modules/items/ItemLogic.h"
#include "logic/modules/quests/QuestLogic.h"
#include "logic/modules/social/TeamLogic.h"
#include "logic/objects/LogicObjBox.h"
#include "presentation/avatar/AvatarRider.h"
#include "presentation/avatar/CsAvatar.h"
#include "presentation/characters/CharacterHorseLogic.h"
#include "presentation/characters/CharacterMainPlayer.h"
#include "presentation/characters/CharacterManager.h"
#include "presentation/characters/MainPlayerCommand.h"
#include "presentation/stages/WorldAccess.h"
#include "sample/servers/RealmState.h"

namespace {

using base::Vec3;
using sample::Hands;
using sample::Station;

/// Somebody in a hurry, in a crowd, with a server that answers late: he taps twice, presses the next button before the
/// answer, is on his way again before he has arrived, and in the saddle or in a team before he knows. In the end client
/// and server are of one mind.
///
/// For an hour: --gtest_filter=HasteTest* --gtest_shuffle --gtest_repeat=12
class HasteTest : public SampleTest {
protected:
    HasteTest() : SampleTest(Station::TakeQuest) {
        world.Game()->SetDelay(50, 500);
        Server().hasMountsAndTeams = true;
        Server().Invite(29);
    }

    // Gives 0 to range - 1. A range of zero would divide by zero.
    int Draw(int range) { return static_cast<int>(chance_() % static_cast<unsigned>(range)); }
    // Frames last from 1/60 to 1/20 of a second. The time is reduced after the frame, so any
    // positive wait takes at least one: Wait(0.01f) is exactly one frame, since the shortest lasts
    // about 0.017 s.
    void Wait(float seconds) {
        for (; seconds > 0; seconds -= frameLength) {
            frameLength = 1 / static_cast<float>(20 + Draw(41));
            hands_.Step();
            Step();
        }
    }
    void Tap(const std::string& widget) {
        acts_ += widget + ", ";
        for (int times = Draw(3) == 0 ? 2 : 1; times > 0; --times) {
            hands_.Tap(widget);
            Wait(0.15f);
        }
    }
    /// Uses a screen of his own, for what the sample has no button.
    void Use(const std::string& wish, const std::string& script) {
        acts_ += wish + ", ";
        for (int times = Draw(3) == 0 ? 2 : 1; times > 0; --times) {
            // The names are local, so they end with the script. The script has to begin with a
            // statement such as a call by name; with a bracket first, Lua would read it as a call
            // of HorseInterface.
            RunScript("local Team, Horse = LuaInterfaces.TeamInterface, LuaInterfaces.HorseInterface " + script);
            Wait(0.15f);
        }
    }
    void MeetOthers() {
        // A wish that stands here twice is drawn twice as often. Both texts go through Format,
        // where {0} becomes the id of the other and doubled braces become the single ones of a Lua
        // table.
        static const std::pair<const char*, const char*> Wishes[] = {
            {"mounts", "Horse.InstallHorse(0)"},
            {"mounts", "Horse.InstallHorse(0)"},
            {"dismounts", "Horse.UninstallHorse(0)"},
            {"invites {0}", "Team.ComInvite_Request({0}, 0)"},
            {"invites {0}", "Team.ComInvite_Request({0}, 0)"},
            {"joins {0}", "Team.TeamJoin_Request(LuaInterfaces.PropertyInterface.GetPlayerTeamID({0}, 0))"},
            {"says yes", "local function Each(list, answer) for _, one in ipairs(list) do "
                         "local info = {{}} Team.GetInviteInfo(one, info) answer(info) end end "
                         "local asked, invited = {{}}, {{}} Team.GetCombineList(asked) Team.GetInviteList(invited) "
                         "Each(asked, function(i) "
                         "Team.TeamCombineReturn_Request(i.SrcGUID, i.TeamType, true, i.TeamKey) end) "
                         "Each(invited, function(i) Team.TeamInviteReturn_Request(i.TeamID, true) end)"},
            {"sends {0} away", "Team.TeamKick_Request(0, {0})"},
            {"follows {0}", "Team.Follow({0})"},
            {"leaves", "Team.TeamLeave_Request(0)"}};
        const auto& [wish, script] = Wishes[Draw(std::size(Wishes))];
        const auto& others = Server().Creatures();
        // The last five creatures: of 30 these are indices 25 to 29. With fewer than five the
        // index could wrap below zero.
        const auto id = others[others.size() - 1 - static_cast<std::size_t>(Draw(5))].objId; // one of those he knows
        Use(base::Format(wish, id), base::Format(script, id));
    }
    void Hurry(float seconds) {
        static const std::string Buttons[] = {
            "HudPanel/Quest",  "HudPanel/Talk",   "HudPanel/Door",   "HudPanel/Auto",   "HudPanel/Attack",
            "HudPanel/Attack", "HudPanel/Skill3", "HudPanel/Skill4", "HudPanel/Skill5", "HudPanel/Bag",
            "BagPanel/Slot0",  "BagPanel/Slot1",  "BagPanel/Close",  "BagPanel/Slot2"};
        for (const float end = engine::Time::Real() + seconds; engine::Time::Real() < end;) {
            if (Server().Anybody() && Server().Anybody()->map == sample::Crypt) Server().SendAllTo(sample::Meadow);
            // One act in five steers. Of the rest a third turns to others, which makes 4 in 15,
            // and 8 in 15 are left for taps.
            if (Draw(5) == 0) {
                acts_ += "steers, ";
                const float yaw = static_cast<float>(Draw(360));
                // 5 to 64 frames in one direction, since such a short wait is a single frame.
                for (int frame = 5 + Draw(60); frame > 0; --frame) {
                    hands_.Steer(base::Quat::Euler({0, yaw, 0}) * Vec3::Forward);
                    Wait(0.01f);
                }
                hands_.ReleaseStick();
            } else if (Draw(3) == 0) {
                MeetOthers();
            } else {
                Tap(Buttons[Draw(std::size(Buttons))]);
            }
            if (Draw(3) == 0) Wait(static_cast<float>(Draw(60)) / 10);
        }
    }
    /// Within a minute of the game.
    bool Waits(const std::function<bool()>& isSo) {
        // Looks once a second, and once more after the last wait. The condition is asked again for
        // the result, so asking must change nothing.
        for (int second = 0; second < 60 && !isSo(); ++second) Wait(1);
        return isSo();
    }
    /// He strikes a boar, and is on his way before the server has answered.
    void SetsOutFromTheBoars(bool fightsByHimself) {
        Server().SendAllTo(sample::Meadow);
        Arrive(sample::Meadow);
        RunScript("LuaInterfaces.BaseInterface.StopAutoCombat() LuaInterfaces.BaseInterface.WorldFindPath(2)");
        // A failure here ends this journey alone; the test goes on with the next.
        ASSERT_TRUE(Waits([] {
            const Vec3 place = base::Deref(Client::MainCharacter()).GetPosition(true);
            return ClientLogic::POS(33, 18).DistIsNear({place.x, place.z}, 1);
        })) << "he doesn't come to the boars";
        if (fightsByHimself) Tap("HudPanel/Auto");
        for (int blows = 1 + Draw(3); blows > 0; --blows) Tap("HudPanel/Attack");
        Tap("HudPanel/Door");
        EXPECT_TRUE(Waits([&] { return Server().Anybody() && Server().Anybody()->map == sample::Quarry; }))
            << "he doesn't come to the door, but to "
            << base::Deref(Client::MainCharacter()).GetPosition(true).ToString();
    }
    /// What client or server hold to be true, as texts that can be compared.
    static std::string Items(const ClientLogic::DItemBox& box) {
        // Empty and invalid slots are left out, but the slot number stays in the text, so the same
        // item in another slot counts as a difference. Item 7 twice in slot 3 gives "3: 7 x 2, ".
        std::string items;
        for (int slot = 0; slot < box.GetMaxNum(); ++slot)
            if (const auto* item = box.Get(slot); item && item->IsValid())
                items += base::Format("{0}: {1} x {2}, ", slot, item->ItemID, item->StackCount);
        return items;
    }
    static std::string Quests(const ClientLogic::DPlayerQuestBox& box) {
        std::string quests;
        // Done is asked first, so a quest that is done and still has an entry reads as done.
        for (const int id : {sample::BoarQuest, sample::WardenQuest}) {
            const auto* quest = box.GetDoingQuest(id);
            quests += box.IsDone(id) ? "done, "
                      : quest        ? base::Format("{0} of {1}, ", quest->Flag[0], quest->Status)
                                     : "none, ";
        }
        return quests;
    }
    static std::string Team(const ClientLogic::TeamData* team) {
        // A missing team and an invalid one read the same, so client and server agree that he has
        // none however each of them keeps it.
        if (!team || !team->IsValid()) return "none";
        std::string members = base::Format("{0} led by {1}: ", team->TeamID, team->GetLeaderGUID());
        for (const auto& member : team->MemberList)
            if (member.IsValid())
                members += base::Format("{0} {1} as {2} on {3}, ", member.CharName.GetString(), member.MemberID,
                                        member.ObjID, member.GetMapID());
        return members;
    }
    void ExpectOneMind() {
        using namespace ClientLogic;
        const sample::Realm::Player& known = base::Deref(Server().Anybody());
        ClientMainPlayer& self = LogicPlayer();
        const auto body = Client::MainCharacter();
        // What follows uses the body, so without one the comparison stops here.
        ASSERT_TRUE(self.GetIsConnected() && self.GetIsEnterSceneComplete() && body);
        EXPECT_EQ(self.GetMapID(), known.map);
        EXPECT_FALSE(Hands::See("LoadingPanel"));
        const Vec3 place = body->GetPosition(true);
        const POS where = known.walk.Position();
        // Height isn't compared, and half a unit of difference is allowed.
        EXPECT_TRUE(where.DistIsNear({place.x, place.z}, 0.5f))
            << place.ToString() << " instead of " << where.X << ", " << where.Z;
        auto& items = LogicModule<ItemLogic>();
        EXPECT_EQ(Items(*items.GetItemBox(ItemBoxType::Bag)), Items(known.bag.Bag));
        EXPECT_EQ(Items(*items.GetItemBox(ItemBoxType::Equip)), Items(known.worn.EquipBox.EquipBoxInfo));
        EXPECT_EQ(Quests(LogicModule<QuestLogic>().GetQuestBox()), Quests(known.quests));
        EXPECT_EQ(Team(LogicModule<TeamLogic>().GetTeamData(0)), Team(Server().TeamOf(self.GetCharGUID())));
        EXPECT_EQ(body->HorseLogic().IsInRide(), known.rides);
        EXPECT_EQ(base::Deref(body->BoundAvatar()).Horse().HaveHorse(), known.rides);
        EXPECT_EQ(body->GetSpeed(), known.Speed());
        ExpectToMeetTheOthers(known.map);
    }
    /// The client has to know whoever is there, and nobody else.
    void ExpectToMeetTheOthers(sample::Map map) {
        using namespace ClientLogic;
        const auto& met = LogicObjects();
        std::size_t others = 0;
        for (const auto& creature : Server().Creatures()) {
            // Creatures are expected in the meadow alone. On another map others stays 0, and the
            // count below allows nobody but himself.
            if (!creature.isHere || map != sample::Meadow) continue;
            ++others;
            const auto object = met.GetClientLogicObj(creature.objId);
            if (!object) {
                ADD_FAILURE() << creature.objId << " is missing";
                continue;
            }
            EXPECT_EQ(object->GetCurHP(), creature.hp) << creature.objId;
            const auto shown = Client::CharacterManager::Instance().FindChar(creature.objId); // may be null in a crowd
            const Vec3 at = shown ? shown->GetPosition(true) : Client::ToVec3(object->GetPos());
            const POS is = creature.walk.Position();
            EXPECT_TRUE(is.DistIsNear({at.x, at.z}, 0.5f))
                << creature.objId << " at " << at.ToString() << " instead of " << is.X << ", " << is.Z;
        }
        // Finds those the client should have forgotten: with 7 creatures there the client has to
        // hold 8 objects, and a leftover makes 9.
        EXPECT_EQ(met.GetObjMap().size(), others + 1) << "with himself";
    }

    std::string acts_;

private:
    Hands hands_;
    // The generator treats a seed of 0 like 1, so without the addition the seeds 0 and 1 would
    // play the same run.
    std::minstd_rand chance_{static_cast<unsigned>(Seed() + 1)};
};

TEST_F(HasteTest, LeavesClientAndServerOfOneMind) {
    ASSERT_TRUE(Reaches(Station::TakeQuest));
    for (int journey = 0; journey < 4; ++journey) SetsOutFromTheBoars(journey % 2 == 0);
    Hurry(300);
    // What goes on by itself is ended first, and then half a minute is left for answers under way.
    RunScript("LuaInterfaces.BaseInterface.StopAutoCombat() Screen.CloseAll() Hud:Open()");
    Server().isStill = true;
    Wait(30);
    // The last 400 characters, or all when there are fewer; the minimum keeps the start from
    // falling below zero.
    SCOPED_TRACE(acts_.substr(acts_.size() - std::min<std::size_t>(acts_.size(), 400)));
    EXPECT_TRUE(Waits([] { // for the end of a way through a door
        const auto& self = ClientLogic::LogicPlayer();
        return self.GetIsEnterSceneComplete() && !Hands::See("LoadingPanel") && Client::MainCharacter() &&
               Client::MainCharacter()->IsArrived();
    })) << "he waits for ever";
    ExpectOneMind();
    for (const auto type : {base::LogType::Error, base::LogType::Exception})
        EXPECT_EQ(log.Texts(type), std::vector<std::string>());
    for (const std::string& refusal : Server().Refusals()) // in his haste he may well be too early or too far off
        EXPECT_EQ(refusal.find("where it isn't"), std::string::npos) << refusal;
}

} // namespace
