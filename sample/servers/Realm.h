#pragma once

#include "base/Files.h"
#include "logic/net/PacketPool.h"
#include "logic/records/player/Positions.h"
#include "sample/MapDrawing.h"
#include "sample/Rows.h"

#include <functional>
#include <map>
#include <memory>
#include <random>

namespace ClientLogic {
class CharModel;
class PDChat;
class PDClientScript;
class PDMoveTo;
class PDNewPlayer;
class PDPlayerModelInfo;
class PDQuestClientHookEvent;
class PDSwapItem;
class PDUseSkill;
class MemberInfo;
class NpcQuestRequest;
class TeamData;
} // namespace ClientLogic

namespace sample {

/// The world of the stand-in game server: a meadow with an elder, his quest and the boars that it is about; a quarry
/// behind a door; and from there a crypt, which each client simulates by itself, as it does the ridge. Its numbers are
/// those of the sample's tables; the doors, where the maps begin, and which of them are the clients' own, it reads
/// there.
///
/// It checks what any game server would: that a walk begins where the player is and keeps off walls, that NPC, target
/// and door are within reach, and that a skill has cooled down. And it shows nobody a scene before the client has
/// confirmed it.
class Realm {
public:
    using Line = std::function<void(ClientLogic::PacketPtr packet)>; // to one client

    /// Takes the ground and the tables of maps and doors from the sources of the world.
    explicit Realm(const base::Path& world);
    ~Realm();

    /// Sends the character to where it was last.
    void Join(const ClientLogic::CharModel& character, Line line);
    void Leave(std::uint64_t guid);
    void Handle(std::uint64_t guid, const ClientLogic::Packet& packet);
    void Step();
    /// Whoever plays goes to the arrival of that map, also from the way into another.
    void SendAllTo(Map map, int line = 1);

    bool HasMap(int id) const { return maps_.contains(id) && ground_.contains(id); }
    /// Where new characters begin.
    Map firstMap = Meadow;
    /// Nobody wanders about or fights back.
    bool isStill = false;
    /// Players can ride and team up, also with those who have no client. Otherwise such requests stay unanswered.
    bool hasMountsAndTeams = false;
    /// Lets so many more players, who have no client, stroll over the meadow.
    void Invite(int wanderers);
    /// Takes from all who come next what they have done, and sends them back to the beginning.
    void Forget();

    /// Clients hear of what happens up to that many seconds later, and have run on meanwhile.
    void SetDelay(float seconds);

    int PlayersInScene() const;
    // What it holds to be true, for a comparison with what clients show. RealmState.h tells what is in it.
    struct Player;
    struct Creature;
    /// Some player with a client, or null.
    const Player* Anybody() const;
    const std::vector<Creature>& Creatures() const { return creatures_; }
    /// The team that he is in, or null.
    ClientLogic::TeamData* TeamOf(std::uint64_t guid);
    /// What clients have asked for that an honest one wouldn't, a line each.
    const std::vector<std::string>& Refusals() const { return refusals_; }
    enum Result { Died, Won };
    /// How the fights on the clients' own maps have ended, the first one first.
    const std::vector<Result>& CryptResults() const { return cryptResults_; }

private:
    struct Walk;
    struct Proposal;
    static constexpr float UsualLeeway = 2.5f;

    // Realm.cpp: scenes and ways.
    void SendTo(Player& player, Map map, ClientLogic::POS place, int line = 1);
    void EnterScene(Player& player);
    void LeaveScene(Player& player);
    void Move(Player& player, const ClientLogic::PDMoveTo& wish);
    void Stop(Player& player, const ClientLogic::POS& place);
    void Place(Player& player, const ClientLogic::POS& place);
    /// Whether each client simulates the map by itself.
    bool IsLocal(Map map) const { return maps_.at(map).isLocal; }
    bool IsOpen(Map map, const ClientLogic::POS& from, const ClientLogic::POS& to) const;
    void OpenDoor(Player& player, int id);
    void HearFromCrypt(Player& player, const ClientLogic::PDClientScript& event);
    ClientLogic::PDNewPlayer Show(const Player& player);
    void Show(const Creature& creature, Player* only);
    void Wander(Creature& creature);
    Creature* FindCreature(const Player& player, std::uint32_t objId);
    void Refuse(Player& player, const std::string& why);

    // RealmPlay.cpp: what players own and do.
    /// With what a new character has.
    void Equip(Player& player);
    void SendSkills(Player& player);
    void SendBelongings(Player& player);
    void UseSkill(Player& player, const ClientLogic::PDUseSkill& wish);
    void Hit(Player& player, Creature& target, std::uint32_t skill, int damage);
    void HitBack(Creature& creature);
    bool IsAtElder(Player& player, const ClientLogic::NpcQuestRequest& wish);
    void Give(Player& player, Quest quest);
    /// One of the things that the quest asks for has happened.
    void Count(Player& player, Quest quest, int goal);
    void HearOfStory(Player& player, const ClientLogic::PDQuestClientHookEvent& event);
    void AcceptQuest(Player& player, const ClientLogic::NpcQuestRequest& wish);
    void SubmitQuest(Player& player, const ClientLogic::NpcQuestRequest& wish);
    void Swap(Player& player, const ClientLogic::PDSwapItem& wish);
    void HandleMount(Player& player, const ClientLogic::Packet& packet);
    /// Lets him mount his mule, or get off it.
    void Ride(Player& player, bool rides);
    void Say(Player& player, const ClientLogic::PDChat& line);

    // RealmTeam.cpp: teams of players with and without a client, who go by their GUIDs.
    void HandleTeam(Player& player, const ClientLogic::Packet& packet);
    ClientLogic::MemberInfo Describe(std::uint64_t guid) const;
    void Propose(Proposal proposal);
    void AnswerWithoutClient();
    void Accept(const Proposal& proposal);
    void LeaveTeam(std::uint64_t guid);
    template<class M>
    void TellTeam(const ClientLogic::TeamData& team, const M& message);
    /// His team hears of where he is now, or that he has gone.
    void TellWhereabouts(std::uint64_t guid);
    /// Writes into his looks what others see of his team.
    void MarkTeam(std::uint64_t guid, ClientLogic::PDPlayerModelInfo& looks);
    void ShowTeam(std::uint64_t guid);
    /// Tells him all about his team.
    void SendTeam(std::uint64_t guid);
    /// Whoever plays without a client leaves his team at times, or asks somebody into it.
    void Socialize(const Creature& wanderer);

    template<class M>
    static void Tell(Player& player, const M& message);
    /// All who see the map, but for one.
    template<class M>
    void Tell(Map map, const M& message, const Player* except = nullptr);

    struct MapRow {
        ClientLogic::POS arrival;
        bool isLocal;
    };
    /// Of the tables "Transmission" and "Path".
    struct Door {
        int map;
        ClientLogic::POS place;
        Map leadsTo;
        ClientLogic::POS arrival;
    };
    std::map<int, MapRow> maps_;
    std::map<int, Door> doors_;
    std::map<int, MapDrawing> ground_;
    std::map<std::uint64_t, std::unique_ptr<Player>> players_; // those who are away too
    std::vector<Creature> creatures_;
    /// How far a client's idea of a place may be from the server's, in metres.
    float leeway_ = UsualLeeway;
    std::vector<ClientLogic::TeamData> teams_;
    std::vector<Proposal> proposals_;
    std::vector<std::string> refusals_;
    std::vector<Result> cryptResults_;
    std::minstd_rand chance_;
    std::uint32_t lastObjId_ = 100;
    std::uint16_t lastScene_ = 0;
    std::uint64_t lastItem_ = 0, lastTeam_ = 0;
};

} // namespace sample
