#include "logic/protocol/combat/SkillMessages.h"
#include "logic/protocol/items/EquipmentMessages.h"
#include "logic/protocol/player/LoginMessages.h"
#include "logic/protocol/player/MoveMessages.h"
#include "logic/protocol/social/TeamMessages.h"
#include "sample/servers/RealmState.h"
#include "support/logic/ManualClock.h"

namespace {

using namespace ClientLogic;

/// The stand-in server's world, and what it tells its players.
class RealmTest : public testing::Test {
protected:
    RealmTest() {
        PacketRegister::Register();
        // One test takes the second flag back before anybody enters; the others need it for mounts
        // and teams.
        realm.isStill = realm.hasMountsAndTeams = true;
    }

    void Enter(std::uint64_t guid) {
        CharModel character;
        character.CharGUID = guid;
        // The guid is captured by value, because the callback is used long after Enter has
        // returned.
        realm.Join(character, [this, guid](PacketPtr packet) {
            ++answers;
            if (packet->PacketID == MessageId<PDEnterSceneNotify>) scene = packet->As<PDEnterSceneNotify>().SceneID;
            if (packet->PacketID == MessageId<PDTeamInfoSC>) teams[guid].CopyFrom(packet->As<PDTeamInfoSC>().Team);
            if (packet->PacketID == MessageId<PDTeamNoticeSC>) {
                const auto& notice = packet->As<PDTeamNoticeSC>();
                heard[guid].emplace_back(notice.Result, notice.CharGUID);
            }
            if (packet->PacketID == MessageId<PDPlayerModelInfo>)
                seenRiding[guid] = packet->As<PDPlayerModelInfo>().HorseList.HorseList[0].HorseID == sample::Mule;
            if (packet->PacketID == MessageId<PDUpdateSpeed>) seenSpeed[guid] = packet->As<PDUpdateSpeed>().Speed;
        });
        // The confirmation repeats the scene number that the callback has stored, so the notice
        // must have come before Join returns. Otherwise it would carry 0 or the scene of the
        // player before.
        Ask<PDEnterSceneConfirm>(guid, [this](auto& confirm) { confirm.SceneID = scene; });
        // What the arrival itself brought is left out, so a test counts only what follows the last
        // Enter.
        answers = 0;
    }
    template<class M>
    void Ask(std::uint64_t guid, const std::function<void(M&)>& fill) {
        Request<M> message;
        fill(*message);
        realm.Handle(guid, *PacketPtr(std::move(message)));
    }

    ManualClock clock;
    sample::Realm realm{"sample/world"};
    std::uint32_t scene = 0;
    int answers = 0; // since the last arrival
    std::map<std::uint64_t, TeamData> teams;
    std::map<std::uint64_t, std::vector<std::pair<int, std::uint64_t>>> heard;
    std::map<std::uint64_t, bool> seenRiding;
    std::map<std::uint64_t, int> seenSpeed;
};

TEST_F(RealmTest, ClientsMayBeAsFarOffAsTheyRunWithinTheDelay) {
    constexpr struct {
        float delay, way;
        // Without delay the limit lies between 2.4 and 2.6 m, with half a second between 4.9 and
        // 5.1 m, so that half second is worth about 2.5 m. The last case repeats the second one:
        // once the delay is gone, the wider limit has to be gone too.
        bool isPossible;
    } cases[] = {{0, 2.4f, true}, {0, 2.6f, false}, {0.5f, 4.9f, true}, {0.5f, 5.1f, false}, {0, 2.6f, false}};
    Enter(1001);
    for (const auto& [delay, way, isPossible] : cases) {
        const std::size_t refusals = realm.Refusals().size();
        // Read anew for each case, since a stop that was accepted changes the place from which the
        // next way is measured.
        const POS place = realm.Anybody()->walk.Position();
        realm.SetDelay(delay);
        Ask<PDMoveEnd>(1001, [&](auto& stop) { stop.LocalPos = POS(place.X + way, place.Z); });
        EXPECT_EQ(realm.Refusals().size() == refusals, isPossible) << way << " m within " << delay << " s";
    }
}

TEST_F(RealmTest, OthersSeeWhoRidesUntilHeStrikes) {
    for (const std::uint64_t guid : {1001, 1002}) Enter(guid);
    // Player 1001 acts, but what counts is what 1002 has been told about him.
    const auto mount = [this] {
        Ask<PDUseItem>(1001, [](auto& wish) { wish.ItemPos = BOX_POS(ItemBoxType::Equip, PLAYER_EQUIP_HORSE); });
        EXPECT_TRUE(seenRiding[1002]);
        EXPECT_EQ(seenSpeed[1002], 800);
    };
    mount();
    Ask<PDItemHorse>(1001, [](auto& wish) { wish.Opt = PDItemHorse::Unuse; });
    EXPECT_FALSE(seenRiding[1002]);
    mount();
    // The strike alone has to end the ride, as no request to dismount comes before it. The speed
    // falls from 800 back to 500.
    Ask<PDUseSkill>(1001, [](auto& wish) { wish.SkillID = 101; });
    EXPECT_FALSE(seenRiding[1002]);
    EXPECT_EQ(seenSpeed[1002], 500);
}

TEST_F(RealmTest, PlayersGoOnFootAndAloneUnlessATestWantsMore) {
    realm.hasMountsAndTeams = false;
    for (const std::uint64_t guid : {1001, 1002}) Enter(guid);
    Ask<PDHorseBox>(1001, [](auto&) {});
    Ask<PDUseItem>(1001, [](auto& wish) { wish.ItemPos = BOX_POS(ItemBoxType::Equip, PLAYER_EQUIP_HORSE); });
    Ask<PDTeamInvite>(1001, [](auto& wish) {
        wish.TarGUID = 1002;
        wish.TeamType = 0;
    });
    // Not even a refusal may come back as a packet. The count has stood at 0 since 1002 entered,
    // and the callbacks of both players add to it.
    EXPECT_EQ(answers, 0);
}

TEST_F(RealmTest, ATeamPassesOnToWhoStays) {
    for (const std::uint64_t guid : {1001, 1002, 1003}) Enter(guid);
    const auto invite = [&](std::uint64_t guest) {
        Ask<PDTeamInvite>(1001, [&](auto& wish) {
            wish.TarGUID = guest;
            // Looked up at each request, because the leader may hear of his team between two of
            // them. Before that, the map makes an empty entry with the default number.
            wish.TeamID = teams[1001].TeamID;
            wish.TeamType = 0;
        });
        Ask<PDTeamInviteReturn>(guest, [&](auto& answer) {
            answer.TeamID = teams[1001].TeamID;
            answer.CharGUID = 1001;
            answer.TeamType = 0;
            answer.Result = 1;
        });
    };
    invite(1002);
    invite(1003);
    EXPECT_EQ(teams[1003].GetValidNum(), 3);
    EXPECT_EQ(teams[1003].GetLeaderGUID(), 1001u);
    realm.Leave(1003);
    // Without this the old entry would still show three members, and the check below would pass
    // though nothing had been sent after the login.
    teams.erase(1003);
    Enter(1003);
    EXPECT_EQ(teams[1003].GetValidNum(), 3) << "his client has to hear of it after a login";
    heard.clear();
    using Notice = PDTeamNoticeSC;
    const auto leave = [&](std::uint64_t guid) { Ask<PDTeamLeave>(guid, [](auto& wish) { wish.TeamType = 0; }); };
    leave(1001);
    leave(1002);
    // When 1001 goes, 1003 hears of the departure and then of the new leader 1002. When 1002 goes
    // too, only 1003 is left, so the team is dismissed and belongs to nobody.
    const std::vector<std::pair<int, std::uint64_t>> told = {
        {Notice::Left, 1001}, {Notice::NewLeader, 1002}, {Notice::Left, 1002}, {Notice::Dismissed, 1003}};
    EXPECT_EQ(heard[1003], told);
    EXPECT_EQ(realm.TeamOf(1003), nullptr);
    EXPECT_EQ(realm.Refusals(), std::vector<std::string>());
}

} // namespace
