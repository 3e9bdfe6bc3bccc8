/*
 * Plays the server to the automatic fight and checks whom the hunter strikes, whom he returns to
 * and which place he keeps to. A test sets the scene with messages such as those of AddPlayer and
 * Protect, switches a mode on with SetAutoCombat and lets time pass in Hunt. Hunt queues an answer
 * to the client's skill requests; when one falls due, Cast confirms it, counts the blow and
 * replaces a beast that falls. The tests then read blows and kills, which add up until a test
 * resets them.
 */
#include "logic/protocol/combat/CombatMessages.h"
#include "logic/protocol/combat/SkillMessages.h"
#include "logic/protocol/player/ObjectMessages.h"
#include "logic/protocol/player/SceneEventMessages.h"
#include "logic/protocol/player/SceneObjectMessages.h"
#include "platform/SystemSetting.h"
#include "presentation/combat/CharacterCombatLogic.h"
#include "presentation/combat/CharacterSelectLogic.h"
#include "presentation/combat/CharacterUseSkillLogic.h"
#include "support/game/TestScene.h"
#include "support/game/TestWorld.h"

using namespace Client;
using namespace ClientLogic;
using base::Vec3;

namespace {

/// The automatic fight on a server's map, amid beasts and other players. Three blows fell any beast but
/// Alpha, and another comes in its place.
class AutomaticHuntTest : public testing::Test, protected TestWorld {
protected:
    enum Skill : std::uint32_t { Slash = 1001, Shot };
    static constexpr std::uint32_t Other = 101, Wolf = 201, Alpha = 202;
    static constexpr Vec3 Home{100.5f, 0, 100.5f};

    AutomaticHuntTest() {
        grid = GridTable(250, [](int, int) { return true; });
        Add("SkillTemplate", R"(
            INT INT INT              INT            FLOAT   FLOAT   INT
            ID  Pos TargetSelectType TargetFriendly MaxDist FindDis BusyFPS
            1   1   2                -1             3       10      400
            2   1   2                -1             15      20      400)");
        Add("Skill", "INT INT SET\nID TemplateID SkillAction\n1001 1 1=0(1003)\n1002 2 1=0(1003)");
    }
    void Begin(Vec3 place = Home) {
        Enter(place);
        Learn({Slash});
    }
    void AddPlayer(std::uint32_t id, Vec3 place, int relation) {
        Tell(PlayerAt(id, place));
        SetRelation(id, relation);
    }
    void SetRelation(std::uint32_t id, int relation) {
        PDCampUpdateResult camp;
        std::tie(camp.ObjID, camp.CampRelation) = std::tuple(id, relation);
        Tell(camp);
    }
    void Hate(std::uint32_t id) {
        PDHatred hatred;
        hatred.ObjID = id;
        Tell(hatred);
    }
    void Protect(std::uint32_t id, bool isProtected) {
        PDLogicObjBaseInfo info;
        info.ObjID = id;
        info.CombatStatus.Set(STATUS_UNTARGETABLE, isProtected);
        for (const int bit : {0, 12}) info.UpdateFlag.Set(bit, true);
        Tell(info);
    }
    void Remove(std::uint32_t id) {
        PDDeleteObj gone;
        gone.ObjID = id;
        Tell(gone);
    }
    static void Place(std::uint32_t id, Vec3 place) { FindChar(id)->SetPosition(place, true, false); }
    /// Lets that time pass, with a server that answers after `delay` milliseconds.
    void Hunt(float seconds, int delay = 100) {
        // Frames last 50 ms, so Hunt(0.1f) runs two. In each one the client moves first, then its
        // requests are queued, then whatever has fallen due is answered. Answers still waiting at
        // the end stay in answers_ for the next Hunt, even if the test changes the scene in
        // between.
        constexpr float Frame = 0.05f;
        for (; seconds > 0; seconds -= Frame) {
            Step(1, Frame);
            TakeRequests(delay);
            const std::uint32_t now = TimeAPI::GetTick();
            auto answers = std::exchange(answers_, {});
            // The queue was swapped out beforehand, because answers not yet due are pushed back
            // into it while the old list is walked.
            for (auto& [due, answer] : answers) due > now ? answers_.push_back({due, std::move(answer)}) : answer();
        }
    }
    static Vec3 PlaceOf(std::uint32_t id) { return FindChar(id)->GetPosition(true); }

    std::map<std::uint32_t, int> blows; // at whom
    // Tests may set kills back to 0, but total must go on counting: it keeps the new ids apart,
    // and 1000 + total names the latest beast.
    int kills = 0, total = 0;           // each kill brings another beast, from 1001 on

private:
    void TakeRequests(int delay) {
        Logic().GetNetHandler().Flush();
        // Receives until nothing is left. A runtime_error with another text is dropped and the
        // loop goes on, so this text must match the test server's exactly, or the loop wouldn't
        // end.
        for (;;) try {
                const auto request = server.Receive<PDUseSkill>();
                answers_.push_back({TimeAPI::GetTick() + delay, [this, request] { Cast(request); }});
            } catch (const std::runtime_error& other) {
                if (std::string_view(other.what()) == "the client has sent nothing") return;
            }
    }
    // Confirms the cast, then counts the blow. Blows 1 and 2 at a beast return early, and the
    // third kills it, since 3 % 3 is 0; players and Alpha just collect blows. A test that clears
    // blows also sets a wounded beast's count back to 0.
    void Cast(const PDUseSkill& request) {
        PDUseSkillResult cast;
        std::tie(cast.CasterID, cast.SkillID, cast.TargetID) = std::tuple(PlayerID, request.SkillID, request.TargetID);
        Tell(cast);
        const int harm = ++blows[request.TargetID];
        const Character* beast = FindChar(request.TargetID);
        if (!beast || !beast->IsMonster() || request.TargetID == Alpha || harm % 3 != 0) return;
        ++kills;
        const Vec3 place = beast->GetPosition(true);
        Remove(request.TargetID);
        AddEnemy(1000 + static_cast<std::uint32_t>(++total), place);
    }

    std::vector<std::pair<std::uint32_t, std::function<void()>>> answers_;
};

} // namespace

TEST_F(AutomaticHuntTest, FightsOnWhileWhomHeHasStruckOrThePlayerHasChosenIsFarOff) {
    Begin();
    AddPlayer(Other, Home, CAMP_FRIEND);
    // The friend has to come first: blows isn't cleared between the rounds, and the enemy's blows
    // would spoil his expected 0.
    for (const int relation : {CAMP_FRIEND, CAMP_ENEMY}) {
        SCOPED_TRACE(relation);
        SetRelation(Other, relation);
        Place(PlayerID, Home);
        Place(Other, Home + Vec3{15, 0, 0});
        Command().SetAutoCombat(AUTO_COMBAT_LOCAL);
        Hero().CombatLogic().SetTargetID(Other);
        Hunt(4);
        EXPECT_EQ(blows[Other] > 0, relation == CAMP_ENEMY);
        Place(Other, Home + Vec3{40.5f, 0, 0});
        Hero().CombatLogic().SetTargetID(Other);
        Hunt(20);
        EXPECT_TRUE(IsNear(PlaceOf(PlayerID), Home, 1.5f)) << "with nobody to fight he doesn't run after him";
        AddEnemy(Wolf, Home + Vec3{0, 0, 10});
        Hero().CombatLogic().SetTargetID(Other);
        kills = 0;
        Hunt(20);
        EXPECT_GT(kills, 5);
        Remove(1000 + total);
        Command().SetAutoCombat(AUTO_COMBAT_INVALID);
    }
}

TEST_F(AutomaticHuntTest, OnlyAJourneyGivesAQuestsHunterHisPlace) {
    constexpr Vec3 Pen{120.5f, 0, 100.5f};
    // Closes the cells whose larger distance from (120, 100) is exactly 3: x = 117 gives 3 and is
    // wall, x = 118 gives 2 and is open. So Pen lies in a walled yard that no path enters.
    grid = GridTable(250, [&](int x, int z) { return std::max(std::abs(x - 120), std::abs(z - 100)) != 3; });
    Begin(Home + Vec3{0, 0, 5});
    const auto travel = [](Vec3 place) {
        World()->GetRouteManager().WorldRoute_FindPath(
            10, place.x, place.z, [] { Command().SetAutoCombat(AUTO_COMBAT_QUEST); }, true);
    };
    travel(Home);
    Hunt(3);
    EXPECT_EQ(Command().GetMainPlayerPosition(), Home);
    AddPlayer(Other, Home - Vec3{10, 0, 0}, CAMP_ENEMY);
    // These are 30 seconds in which he flees for 20 of every 50 moments: 20 * 0.6 = 12 units at a
    // time, 72 in all. That draws the hunter away from Home while answers lag by 500 ms.
    for (int moment = 0; moment < 300; ++moment) {
        if (moment % 50 < 20) Place(Other, PlaceOf(Other) - Vec3{0.6f, 0, 0}); // he flees, and stops now and then
        Hunt(0.1f, 500);
    }
    EXPECT_GT(blows[Other], 0);
    EXPECT_EQ(Command().GetMainPlayerPosition(), Home);
    Hunt(10);
    EXPECT_TRUE(IsNear(PlaceOf(PlayerID), Home, 1.5f));

    // Alpha is walled in, so he sets out for Wolf on the other side. Once Wolf is gone he stands
    // somewhere on the way with no route to the beast that is left, and that spot mustn't become
    // his new place.
    AddEnemy(Alpha, Pen);
    AddEnemy(Wolf, Home - Vec3{15, 0, 0});
    Hunt(1.5f);
    Remove(Wolf);
    Hunt(1);
    EXPECT_EQ(Command().GetMainPlayerPosition(), Home) << "he was on his way, and none leads to the next";
    Remove(Alpha);
    Hunt(4);
    travel(Home + Vec3{0, 0, 20});
    Hunt(6);
    EXPECT_EQ(Command().GetMainPlayerPosition(), (Home + Vec3{0, 0, 20})) << "he has hunted already";
}

TEST_F(AutomaticHuntTest, WithPlayersFirstStrikesOnlyEnemiesAndFirstThoseWhoAttack) {
    constexpr std::uint32_t Bystander = 102;
    Begin();
    SystemSetting::Instance().Init();
    SystemSetting::Instance().SetAutoPlayerFirst(true);
    AddPlayer(Bystander, Home + Vec3{3, 0, 0}, CAMP_FRIEND);
    AddPlayer(Other, Home + Vec3{10, 0, 0}, CAMP_FRIEND); // after a duel
    AddEnemy(Wolf, Home - Vec3{5, 0, 0});
    Hate(Other);
    Command().SetAutoCombat(AUTO_COMBAT_LOCAL);
    Hunt(20);
    EXPECT_GT(kills, 5);
    EXPECT_EQ(blows[Other], 0);
    SetRelation(Bystander, CAMP_ENEMY);
    SetRelation(Other, CAMP_ENEMY);
    // Without a target he has to choose afresh. Bystander stands nearer to Home, at 3 against 10,
    // yet the one who has attacked must come first.
    Hero().CombatLogic().SetTargetID(INVALID_ID);
    Hunt(5);
    EXPECT_GT(blows[Other], 0);
    // As blows was never cleared, this also covers the 20 seconds when Bystander was a friend.
    EXPECT_EQ(blows[Bystander], 0);
}

TEST_F(AutomaticHuntTest, StrikesTheGuardsOfABossWhoCantBeTargeted) {
    Begin();
    AddEnemy(Alpha, Home + Vec3{20, 0, 0}, 32);
    Command().SetAutoCombat(AUTO_COMBAT_LOCAL);
    Hunt(6);
    EXPECT_GT(blows[Alpha], 0);
    // The second that passes lets casts already under way be answered before the blows are
    // cleared; otherwise they would count against the new state.
    const auto protect = [this](bool isProtected) {
        Protect(Alpha, isProtected);
        Hunt(1);
        blows.clear();
    };
    Hate(Alpha);
    protect(true);
    Hunt(6);
    EXPECT_LT(Distance(PlaceOf(PlayerID), PlaceOf(Alpha)), 4) << "with nobody else there he stays";
    AddEnemy(Wolf, Home + Vec3{25, 0, 0});
    protect(true);
    Hunt(10);
    EXPECT_EQ(blows[Alpha], 0);
    EXPECT_GT(kills, 3);
    Remove(1000 + total);
    protect(false);
    Hunt(5);
    EXPECT_GT(blows[Alpha], 0);
}

TEST_F(AutomaticHuntTest, ReturnsToWhomHeHasLeftWhileThatOneCouldntBeTargeted) {
    constexpr std::uint32_t Bystander = 102;
    const Vec3 lair = Home + Vec3{8, 0, 0}, afar = Home + Vec3{60, 0, 0};
    const auto tap = [](std::uint32_t id) { Hero().SelectLogic().SetCurrentSelectCharacter(*FindChar(id)); };
    const auto name = [this](std::uint32_t id) {
        PDLockObjResult lock;
        lock.ObjID = id;
        Tell(lock);
    };
    struct Case {
        const char* what;
        std::uint32_t next; // whom he strikes in the end
        std::function<void()> meanwhile, afterwards = [] {};
    };
    const Case cases[]{
        {"nothing else happens", Alpha, [] {}},
        {"it happens again", Alpha, [] {}, [&] { Protect(Alpha, true), Hunt(1), Protect(Alpha, false); }},
        {"the stand-in goes", Alpha, [&] { Remove(Other); }},
        {"he is out of range for a while", Alpha, [&] { Place(Alpha, afar), Hunt(1), Place(Alpha, lair); }},
        {"the stand-in goes, and the player strikes on", Alpha,
         [&] { Remove(Other), Hero().UseSkillLogic().StartUseSkill(Slash, INVALID_ID, true, true); }},
        {"the server confirms the stand-in late", Alpha, [] {}, [&] { Hunt(0.7f), name(Other); }},
        {"a story holds the fight", Alpha, [] { Command().HoldAutoCombat(); }, [] { Command().ReleaseAutoCombat(); }},
        {"the player taps another", Bystander, [&] { tap(Bystander); }},
        {"the player taps the stand-in", Other, [&] { tap(Other); }},
        {"the stand-in goes, and the player switches to another", Bystander,
         [&] { Remove(Other), Hero().SelectLogic().SelectOtherCharacter(); }},
        {"the same at the last moment", Other, [] {}, [&] { tap(Other); }},
        {"a script has the server name another", Bystander, [&] { name(Bystander); }},
        {"a script has the server name the stand-in after his return", Other, [] {}, [&] { Hunt(3), name(Other); }},
        {"the player fights by himself for a while", Other,
         [&] { Command().SetAutoCombat(AUTO_COMBAT_INVALID), Hunt(1), Command().SetAutoCombat(AUTO_COMBAT_LOCAL); }},
        {"another comes with his id", Other, [&] { Remove(Alpha), AddEnemy(Alpha, lair, 32); }},
        {"he dies, and revives", Other,
         [&] { FindChar(Alpha)->CombatLogic().DoDie(), Hunt(1), FindChar(Alpha)->CombatLogic().DoRelive(); }},
    };
    Begin();
    for (const Case& row : cases) {
        SCOPED_TRACE(row.what);
        Place(PlayerID, Home);
        AddEnemy(Alpha, lair, 32);
        Command().SetAutoCombat(AUTO_COMBAT_LOCAL);
        Hunt(3);
        for (const std::uint32_t id : {Other, Bystander}) AddPlayer(id, Home + Vec3{5, 0, 5}, CAMP_ENEMY);
        Protect(Alpha, true);
        Hunt(1);
        blows.clear();
        row.meanwhile();
        Hunt(3);
        EXPECT_EQ(blows[Alpha], 0);
        Protect(Alpha, false);
        row.afterwards();
        Hunt(2);
        blows.clear();
        Hunt(4);
        // Reading blows[row.next] creates the entry if it is missing, so the size of 1 below means
        // that nobody else was struck in these 4 seconds.
        EXPECT_GT(blows[row.next], 3);
        EXPECT_EQ(blows.size(), 1u);
        Command().SetAutoCombat(AUTO_COMBAT_INVALID);
        for (const std::uint32_t id : {Alpha, Other, Bystander}) Remove(id);
        // Lets the answers still queued run out before the next row uses the same ids again.
        Hunt(1);
    }
}

TEST_F(AutomaticHuntTest, TurnsBackToWhomHeHasLeftOnlyWhereThatIsWorthTheWay) {
    struct Case {
        const char* what;
        std::uint32_t former;
        Skill attack;
        bool isWorthIt;
    };
    // Wolf stands 25 away. With Slash he must come within 3 of it, far from Alpha; with Shot he
    // can stop after 25 - 15 = 10, where Alpha is still within reach. For a player he turns back
    // even with Slash.
    for (const Case& c :
         {Case{"a boss", Alpha, Slash, false}, Case{"a boss within the reach of a bow", Alpha, Shot, true},
          Case{"a player", Other, Slash, true}}) {
        SCOPED_TRACE(c.what);
        Begin();
        Learn({c.attack});
        c.former == Other ? AddPlayer(Other, Home, CAMP_ENEMY) : AddEnemy(Alpha, Home, 32);
        Command().SetAutoCombat(AUTO_COMBAT_LOCAL);
        Hunt(1);
        AddEnemy(Wolf, Home + Vec3{25, 0, 0});
        Protect(c.former, true);
        Hunt(2.8f);
        blows.clear();
        Protect(c.former, false);
        Hunt(5);
        EXPECT_EQ(blows[c.former] > 0, c.isWorthIt);
        for (const std::uint32_t id : {c.former, Wolf}) Remove(id);
    }
}

TEST_F(AutomaticHuntTest, ReturnsToTheNextWhomHeLeavesAlsoWhileTheFirstIsTooFarOff) {
    const Vec3 there = Home + Vec3{20, 0, 0};
    Begin();
    AddEnemy(Alpha, Home, 32);
    Command().SetAutoCombat(AUTO_COMBAT_LOCAL);
    Hunt(1);
    AddPlayer(Other, there, CAMP_ENEMY);
    Protect(Alpha, true);
    Hunt(5);
    // Alpha can be fought again but is some 20 units away, so when Other is protected next, it is
    // Other who must be remembered.
    Protect(Alpha, false);
    AddEnemy(Wolf, there + Vec3{2, 0, 2});
    Protect(Other, true);
    Hunt(2);
    EXPECT_GT(blows[Wolf], 0);
    Protect(Other, false);
    Hunt(1);
    blows.clear();
    Hunt(3);
    EXPECT_GT(blows[Other], 0);
}
