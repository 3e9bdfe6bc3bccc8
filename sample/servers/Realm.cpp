/*
 * Moves players between scenes, checks their walks and brings the creatures of the meadow to life.
 * Join or a door leads to SendTo, which announces a scene; the client's confirmation arrives
 * through Handle, and only then does EnterScene give the player an objId and show him what is
 * there. From then on Handle passes his requests to methods that change the state and tell others,
 * or refuse. Step does what waits for the clock: doors, ended strolls and the turns of creatures.
 * A player's objId is 0 while he is in no scene, and his walk tells where he is.
 */
#include "base/Log.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "logic/protocol/combat/CombatMessages.h"
#include "logic/protocol/combat/SkillMessages.h"
#include "logic/protocol/player/LoginMessages.h"
#include "logic/protocol/player/MoveMessages.h"
#include "logic/protocol/player/PlayerMessages.h"
#include "logic/protocol/player/SceneObjectMessages.h"
#include "logic/protocol/quests/NpcMessages.h"
#include "logic/protocol/quests/QuestMessages.h"
#include "logic/protocol/social/ChatMessages.h"
#include "logic/support/SafeID.h"
#include "sample/servers/RealmState.h"

namespace sample {

namespace {

// In metres per second. Clients get it in Show and the server moves creatures by it in Wander, so
// both must use the same value to agree on places.
constexpr float StrollSpeed = 2;

/// A row of a text table.
class Row {
public:
    // Keeps references to the table's name and the column names, so a row is good only during the
    // visit in EachRow and must not be stored.
    Row(const std::string& table, const std::vector<std::string>& names, std::vector<std::string> cells)
        : table_(table), names_(names), cells_(std::move(cells)) {}

    const std::string& Text(std::string_view name) const {
        // Finds the cell by the position of its heading, so columns may change their order in the
        // table but not their names.
        const auto column = std::ranges::find(names_, name);
        if (column == names_.end()) throw base::FormatError(table_ + ": there is no column " + std::string(name));
        return base::At(cells_, column - names_.begin());
    }
    // A cell that isn't a number counts as 0, here and in Id; a column that doesn't exist still
    // throws.
    float Number(std::string_view name) const { return base::ParseFloat(Text(name)).value_or(0); }
    int Id(std::string_view name) const { return base::ParseInt32(Text(name)).value_or(0); }

private:
    const std::string& table_;
    const std::vector<std::string>& names_;
    std::vector<std::string> cells_;
};

/// Calls with the id of each row, and the row.
template<class F>
void EachRow(const base::Path& tables, const std::string& table, F&& visit) {
    // A table that can't be read counts as empty, and is passed over like one without a line of
    // names.
    const auto lines = base::SplitLines(base::ReadFile(tables / table).value_or(""));
    if (lines.size() < 2) return;
    const std::vector<std::string> names = base::Split(lines[1], "\t"); // below the types
    for (const std::string& line : lines) {
        const auto cells = base::Split(line, "\t");
        // The lines of types and names come through this loop too; they drop out, as does a blank
        // line, because their first cell isn't a number.
        if (const auto id = base::ParseInt32(cells.front())) visit(*id, Row(table, names, cells));
    }
}

template<class Flags>
void SetAll(Flags& flags) {
    for (int bit = 0; bit < flags.GetMaxNum(); ++bit) flags.Set(bit, true);
}

// Serves players and wanderers alike. The caller still has to fill in BaseInfo and the position.
PDNewPlayer NewPlayer(std::uint64_t guid, const std::string& name, std::uint32_t objId) {
    PDNewPlayer player;
    player.CharGUID = guid;
    player.CharName.SetString(name);
    SetAll(player.ModelInfo.UpdateFlag);
    player.ModelInfo.ObjID = objId;
    player.ModelInfo.CharName.SetString(name);
    return player;
}

// Names only the two ends of a way: those who watch don't get the points between.
PDMoveToResult Walking(std::uint32_t objId, const POS& from, const POS& to) {
    PDMoveToResult walk;
    walk.ObjID = objId;
    walk.OwnerPos = from;
    walk.TargetPos = to;
    return walk;
}

PDMoveUpdatePos Stopped(std::uint32_t objId, const POS& place) {
    PDMoveUpdatePos stop;
    stop.ObjID = objId;
    stop.CurPos = stop.DestPos = place;
    stop.EndFlag = 1;
    return stop;
}

PDDeleteObj Gone(std::uint32_t objId) {
    PDDeleteObj gone;
    gone.ObjID = objId;
    return gone;
}

// A share of 0 gives the start and 1 the end; with 0.25, the way from (0, 0) to (8, 4) gives (2,
// 1).
POS Between(const POS& from, const POS& to, float share) {
    return {from.X + (to.X - from.X) * share, from.Z + (to.Z - from.Z) * share};
}

} // namespace

void FillBase(PDLogicObjBaseInfo& info, std::uint32_t objId, int hp, int maxHP, float speed, const POS& goal) {
    SetAll(info.UpdateFlag);
    info.ObjID = objId;
    info.MaxHP = maxHP;
    info.CurHP = hp;
    info.Level = 1;
    info.Branch = 0;
    // Travels in hundredths: 2 metres per second become 200. Sixteen bits hold speeds up to
    // 655.35.
    info.Speed = static_cast<std::uint16_t>(speed * 100);
    info.DestPos = goal;
}

void Realm::Walk::SetSpeed(float now) {
    // Moves the start so that the distance covered so far stays the same and nobody jumps. After
    // 2000 ms at 4 m/s, which are 8 m, a change to 8 m/s puts the start 1000 ms back. The new
    // speed must not be 0.
    start = Now() - static_cast<std::int64_t>(static_cast<float>(Now() - start) * speed / now);
    speed = now;
}

// Uses up the distance leg by leg. On the way (0, 0), (3, 0), (3, 4), 5 metres leave 2 after the
// first leg, half of the second: (3, 2). Whatever exceeds the way ends at its goal. A leg of
// length 0 is skipped before anything is divided by it.
POS Realm::Walk::PositionAfter(float metres) const {
    for (std::size_t i = 1; i < points.size(); ++i) {
        const float leg = points[i - 1].GetDist_Sqrt(points[i]);
        if (metres < leg) return Between(points[i - 1], points[i], metres / leg);
        metres -= leg;
    }
    return Goal();
}

// Accepts places that the walker has already passed, not just where he is now, since the client's
// message describes an earlier moment. It tries the way in steps of one metre, up to where he is
// by now; what lies ahead of him counts only within the leeway.
bool Realm::Walk::CanBeAt(const POS& place, float leeway) const {
    constexpr float LongestWay = 1000;
    const POS farthest = Position();
    if (place.DistIsNear(farthest, leeway)) return true;
    for (float metres = 0; metres < LongestWay; ++metres) {
        const POS passed = PositionAfter(metres);
        if (place.DistIsNear(passed, leeway)) return true;
        if (passed.DistIsNear(farthest, 1)) break;
    }
    return false;
}

// The order matters for doors: a row of Transmission names only a path, so the paths must be known
// before.
Realm::Realm(const base::Path& world) {
    const base::Path tables = world / "Tables";
    EachRow(tables, "Client/Scene.txt", [&](int id, const Row& map) {
        maps_[id] = {{map.Number("Pos_x"), map.Number("Pos_z")}, map.Text("IsServerMap") != "1"};
    });
    std::map<int, std::pair<int, POS>> paths; // each a map and a place there
    EachRow(tables, "Public/Path.txt", [&](int id, const Row& path) {
        const auto place = base::Split(path.Text("PosSet0"), ";");
        // The place is a text of numbers between semicolons, of which the first is X and the third
        // Z: "12;0;30" becomes (12, 30).
        const auto number = [&](int index) { return base::ParseFloat(base::At(place, index)).value_or(0); };
        paths[id] = {path.Id("MapID"), {number(0), number(2)}};
    });
    EachRow(tables, "Public/Transmission.txt", [&](int id, const Row& door) {
        // Doors whose path is unknown are left out, so a request for one is refused like any
        // unknown id.
        if (const auto path = paths.find(door.Id("PathID")); path != paths.end())
            doors_[id] = {path->second.first,
                          path->second.second,
                          static_cast<Map>(door.Id("MapID")),
                          {door.Number("DestX"), door.Number("DestZ")}};
    });
    // The folder's name must begin with the number of the map, or stoi throws; folders without a
    // drawing are passed over before that.
    for (const auto& folder : std::filesystem::directory_iterator(world / "Maps"))
        if (const auto drawing = base::ReadFile(folder.path() / "Ground.map"))
            ground_.emplace(std::stoi(folder.path().filename().string()), *drawing);
    // Creatures are numbered from 1 without gaps, and Invite goes on from there by counting them,
    // so none may be erased. The ids of players begin at 101, which leaves room for 95 invited
    // wanderers.
    creatures_ = {{1, Kind::Elder, {24.5f, 7.5f}},
                  {2, Kind::Boar, {34.5f, 19.5f}},
                  {3, Kind::Boar, {38.5f, 22.5f}},
                  {.objId = 4, .kind = Kind::Hare, .home = {8, 24}, .next = Now() + 3000},
                  {.objId = 5, .kind = Kind::Wanderer, .home = {20, 26}, .isHere = false, .next = Now() + 9000}};
}

// Stands here because the header only declares Player and others, and their owners need the
// complete types to destroy them.
Realm::~Realm() = default;

int Realm::PlayersInScene() const {
    return static_cast<int>(std::ranges::count_if(players_, [](const auto& entry) { return entry.second->objId; }));
}

void Realm::SetDelay(float seconds) { leeway_ = UsualLeeway + RunSpeed * seconds; }

void Realm::Invite(int wanderers) {
    for (; wanderers > 0; --wanderers) {
        const auto objId = static_cast<std::uint32_t>(creatures_.size() + 1);
        const POS home(10 + static_cast<float>(chance_() % 25), 10 + static_cast<float>(chance_() % 15));
        // Due at once, so the wanderer appears with the next Step unless the realm is still.
        // Growing the vector may move the creatures, which invalidates pointers from FindCreature.
        creatures_.push_back({.objId = objId, .kind = Kind::Wanderer, .home = home, .isHere = false, .next = Now()});
    }
}

const Realm::Player* Realm::Anybody() const {
    const auto found = std::ranges::find_if(players_, [](const auto& entry) { return entry.second->line != nullptr; });
    return found == players_.end() ? nullptr : found->second.get();
}

// Those who are connected keep their entries. The others leave their teams first, so that no team
// keeps a member whose entry is gone.
void Realm::Forget() {
    for (const auto& [guid, player] : players_)
        if (!player->line) LeaveTeam(guid);
    std::erase_if(players_, [](const auto& entry) { return !entry.second->line; });
}

// Somebody who returns keeps his map, his place and what he has done; only a GUID that has no
// entry yet begins at the arrival of firstMap.
void Realm::Join(const CharModel& character, Line line) {
    std::unique_ptr<Player>& player = players_[character.CharGUID];
    if (!player) {
        player = std::make_unique<Player>();
        Equip(*player);
        player->map = firstMap;
        player->walk = {{maps_.at(firstMap).arrival}};
    }
    LeaveScene(*player);
    player->character = character;
    player->line = std::move(line);
    // The new client knows nothing yet, so EnterScene must send skills and belongings again.
    player->hasBelongings = false;
    SendTo(*player, player->map, player->walk.Position());
}

// Keeps the entry without a line, so that a later Join finds it. The line goes before the team is
// told, since by then he has to count as away.
void Realm::Leave(std::uint64_t guid) {
    const auto found = players_.find(guid);
    if (found == players_.end()) return;
    LeaveScene(*found->second);
    found->second->line = nullptr;
    TellWhereabouts(guid);
}

void Realm::Step() {
    for (const auto& [guid, player] : players_) {
        // SendTo clears the door by way of LeaveScene, so each passage happens once.
        if (player->door == 0 || Now() < player->doorTime) continue;
        const Door& door = doors_.at(player->door);
        SendTo(*player, door.leadsTo, door.arrival);
    }
    for (Creature& creature : creatures_) // clients let players run on until they hear of their stop
        if (creature.kind == Kind::Wanderer && creature.isHere && creature.walk.HasEnded()) {
            creature.walk = {{creature.walk.Goal()}};
            Tell(Meadow, Stopped(creature.objId, creature.walk.Goal()));
        }
    // Comes before the test of isStill: proposals get their answers even while creatures rest.
    AnswerWithoutClient();
    if (isStill) return;
    for (Creature& creature : creatures_) {
        if (Now() < creature.next) continue;
        if (creature.foe != 0)
            HitBack(creature);
        else
            Wander(creature);
    }
}

void Realm::Handle(std::uint64_t guid, const Packet& packet) {
    const auto found = players_.find(guid);
    if (found == players_.end()) return;
    Player& player = *found->second;
    // Until the scene is confirmed nothing else is heard. The number must be that of the latest
    // announcement: if he was sent on to a second scene meanwhile, the late confirmation of the
    // first does nothing.
    if (packet.PacketID == MessageId<PDEnterSceneConfirm> && player.objId == 0 && player.scene != 0 &&
        packet.As<PDEnterSceneConfirm>().SceneID == player.scene)
        return EnterScene(player);
    if (player.objId == 0) return;

    switch (packet.PacketID) {
    case MessageId<PDReqObjBaseInfo>: {
        constexpr int Enemy = -1;
        PDReqObjBaseInfoResult info;
        info.ObjID = packet.As<PDReqObjBaseInfo>().ObjID;
        // Null for players and for creatures that he can't see; these keep the default relation,
        // as do all but boars.
        const Creature* creature = FindCreature(player, info.ObjID);
        if (creature && creature->kind == Kind::Boar) info.CampRelation = Enemy;
        return Tell(player, info);
    }
    case MessageId<PDLockObj>: {
        PDLockObjResult lock;
        lock.ObjID = packet.As<PDLockObj>().ObjID;
        return Tell(player, lock);
    }
    case MessageId<PDClientSetting>: {
        PDClientSettingResult setting;
        setting.Data.CopyFrom(player.setting);
        return Tell(player, setting);
    }
    case MessageId<PDClientDataFlag>: {
        const auto& flag = packet.As<PDClientDataFlag>();
        return void(player.setting.CommonFlag.Set(flag.FlagIndex, flag.Value));
    }
    case MessageId<PDClientDataUserGuide>: {
        PDClientDataUserGuideResult stored;
        stored.KeyVal = packet.As<PDClientDataUserGuide>().KeyVal;
        auto& guides = player.setting.UserGuideList;
        // An entry that Find takes for the same is overwritten below instead of being added twice.
        if (guides.Find(stored.KeyVal) < 0) guides.Add(stored.KeyVal);
        guides[guides.Find(stored.KeyVal)] = stored.KeyVal;
        return Tell(player, stored);
    }
    case MessageId<PDMoveTo>:
        return Move(player, packet.As<PDMoveTo>());
    case MessageId<PDMoveEnd>:
        return Stop(player, packet.As<PDMoveEnd>().LocalPos);
    case MessageId<PDTransmission>:
        return OpenDoor(player, packet.As<PDTransmission>().TransmisionID);
    case MessageId<PDClientScript>:
        return HearFromCrypt(player, packet.As<PDClientScript>());
    case MessageId<PDUseSkill>:
        return UseSkill(player, packet.As<PDUseSkill>());
    case MessageId<PDAcceptQuest>:
        return AcceptQuest(player, packet.As<PDAcceptQuest>());
    case MessageId<PDQuestClientHookEvent>:
        return HearOfStory(player, packet.As<PDQuestClientHookEvent>());
    case MessageId<PDSubmitQuest>:
        return SubmitQuest(player, packet.As<PDSubmitQuest>());
    case MessageId<PDSwapItem>:
        return Swap(player, packet.As<PDSwapItem>());
    case MessageId<PDChat>:
        return Say(player, packet.As<PDChat>());
    default:
        if (!hasMountsAndTeams) return;
        HandleMount(player, packet);
        HandleTeam(player, packet);
    }
}

// Only records, logs and answers. Undoing what the client already shows is up to the caller, as
// Move and Stop do with Place.
void Realm::Refuse(Player& player, const std::string& why) {
    refusals_.push_back(player.character.Name.GetString() + " " + why);
    base::Log::Warning("The game server refuses: " + refusals_.back());
    Tell(player, PDError());
}

// Scenes.

void Realm::SendTo(Player& player, Map map, POS place, int line) {
    // Must come before the map changes, because those on the old map are the ones to hear that he
    // has gone.
    LeaveScene(player);
    player.map = map;
    player.rides = map == Quarry; // its stones are sharp: everybody rides, no faster than he runs
    player.walk = {{place}};
    PDEnterSceneNotify scene;
    // The counter makes each visit's number differ from the last one, even on the same map, which
    // is how Handle recognizes an outdated confirmation.
    scene.SceneID = player.scene = SafeID<std::uint16_t, std::uint32_t>(map, ++lastScene_).GetFinalValue();
    scene.SceneKey.MapID = map;
    scene.SceneKey.LineID = static_cast<std::uint16_t>(line);
    scene.ScenePos.SetPos(place);
    Tell(player, scene);
}

// Includes players who haven't confirmed their scene yet, as scene is set from the announcement
// on. The map must be in the table, or at throws.
void Realm::SendAllTo(Map map, int line) {
    for (const auto& [guid, player] : players_)
        if (player->line && player->scene != 0) SendTo(*player, map, maps_.at(map).arrival, line);
}

void Realm::EnterScene(Player& player) {
    // A new number for each visit. It has to be set first, since the messages below carry it.
    player.objId = ++lastObjId_;
    player.hp = PlayerHP;
    if (!player.hasBelongings) SendSkills(player); // the role that the client makes next draws its runes from them
    Tell(player, Show(player));
    Tell(player.map, Show(player), &player);
    // Read and set in one step, so that belongings and team go out once per connection, not with
    // each scene.
    const bool isNew = !std::exchange(player.hasBelongings, true);
    if (isNew) SendBelongings(player);
    for (const auto& [guid, other] : players_)
        if (other->objId != 0 && other->map == player.map && !IsLocal(player.map) && other.get() != &player)
            Tell(player, Show(*other));
    // Sent on all maps, though empty on those other than the meadow.
    PDNpcList npcs;
    for (const Creature& creature : creatures_) {
        if (player.map != Meadow || !creature.isHere) continue;
        Show(creature, &player);
        if (creature.kind != Kind::Elder) continue;
        NpcInfo npc;
        npc.ObjID = creature.objId;
        npc.TemplateID = static_cast<std::int32_t>(creature.kind);
        npc.Pos = creature.home;
        for (const int service : {NPC_SERVICE_CAN_ACCEPT_QUEST, NPC_SERVICE_CAN_SUBMIT_QUEST})
            npc.ServiceFlag.Set(service, true);
        npcs.NpcList.Add(npc);
    }
    Tell(player, npcs);
    Tell(player, PDEnterSceneComplete());
    if (isNew) SendTeam(player.character.CharGUID);
    TellWhereabouts(player.character.CharGUID);
    if (player.map == Crypt && !player.quests.IsDone(WardenQuest) && !player.quests.GetDoingQuest(WardenQuest))
        Give(player, WardenQuest);
}

void Realm::LeaveScene(Player& player) {
    // Ends the walk where he is now, so that he doesn't move on while he is away and Join can put
    // him back there.
    player.walk = {{player.walk.Position()}};
    // Also cancels a door that he was passing and makes a late confirmation worthless.
    player.scene = player.door = 0;
    // Nobody is told if he wasn't in the scene, so calling this twice, as Join does through
    // SendTo, is harmless.
    if (const std::uint32_t objId = std::exchange(player.objId, 0)) Tell(player.map, Gone(objId));
}

PDNewPlayer Realm::Show(const Player& player) {
    PDNewPlayer shown = NewPlayer(player.character.CharGUID, player.character.Name.GetString(), player.objId);
    // The goal goes along with the current position, so that whoever arrives in the middle of a
    // walk sees it continue.
    FillBase(shown.BaseInfo, player.objId, player.hp, PlayerHP, player.Speed(), player.walk.Goal());
    shown.Pos = player.walk.Position();
    shown.ModelInfo.Role = player.character.Role;
    shown.ModelInfo.Sex = player.character.Sex;
    shown.ModelInfo.ModelList.Init(player.worn.EquipBox);
    shown.ModelInfo.HorseList.HorseHalo.HorseID = Halo;
    shown.ModelInfo.HorseList.HorseFoot.HorseID = Footprints;
    if (player.rides) shown.ModelInfo.HorseList.HorseList[0].HorseID = Mule;
    shown.ModelInfo.AccountAuth = 1; // may use the console
    MarkTeam(player.character.CharGUID, shown.ModelInfo);
    return shown;
}

// Starts the passage only; Step completes it after half a second. Further requests meanwhile are
// ignored without a refusal. With the usual leeway, he may be 4.5 metres from the door.
void Realm::OpenDoor(Player& player, int id) {
    constexpr int Passing = 11, Milliseconds = 500; // the notice that it begins, and how long it takes
    const auto door = doors_.find(id);
    if (player.door != 0) return;
    if (door == doors_.end() || door->second.map != player.map ||
        door->second.place.DistIsFar(player.walk.Position(), 2 + leeway_))
        return Refuse(player, "asks for a door that isn't near");
    if (!HasMap(door->second.leadsTo)) return Refuse(player, "asks for a door to a map without a Ground.map");
    player.door = id;
    player.doorTime = Now() + Milliseconds;
    PDPlayerToClientSC notice;
    notice.Type = Passing;
    notice.PropID = PDTransmission::ThroughDoor;
    notice.Val = id;
    notice.Val2 = Milliseconds;
    Tell(player, notice);
}

// Fights on these maps run in the client, so its report is the result. Both endings are recorded,
// but victory counts for the quest only in the crypt itself.
void Realm::HearFromCrypt(Player& player, const PDClientScript& event) {
    if (!IsLocal(player.map)) return;
    switch (event.EventID) {
    case PDClientScript::DiedInLocalFight:
        return cryptResults_.push_back(Died);
    case PDClientScript::CopyMapFinished: {
        cryptResults_.push_back(Won);
        if (player.map == Crypt) Count(player, WardenQuest, 0);
        PDItemRewardNoticeResult reward;
        reward.NoticeType = PDItemRewardNoticeResult::OfCopyMap;
        reward.OtherInfo.Exp = 100;
        // The same reward goes out twice, first to open the notice and then to close it.
        for (const auto step : {PDItemRewardNoticeResult::Opens, PDItemRewardNoticeResult::Closes}) {
            reward.NoticeState = step;
            Tell(player, reward);
        }
        return;
    }
    case PDClientScript::LeaveScene:
    case PDClientScript::LeaveCopyMap:
        return SendTo(player, Meadow, maps_.at(Meadow).arrival);
    }
}

// Ways.

bool Realm::IsOpen(Map map, const POS& from, const POS& to) const {
    // Clients look for ways from the middle of one cell to that of another, and may graze a corner.
    const MapDrawing& ground = ground_.at(map);
    const auto middle = [](const POS& place) { return POS(std::floor(place.X) + 0.5f, std::floor(place.Z) + 0.5f); };
    // About four samples per metre: 41 for a way of 10 metres. The cap limits the loop to 4001,
    // however far away the goal is.
    const int steps = static_cast<int>(std::min(from.GetDist_Sqrt(to), 1000.f) * 4) + 1;
    for (int step = 1, inWall = 0; step <= steps; ++step) {
        const POS point = Between(middle(from), middle(to), static_cast<float>(step) / static_cast<float>(steps));
        inWall = ground.IsOpen(point.X, point.Z) ? 0 : inWall + 1;
        // Up to three samples in a row may lie in a wall, which is the grazed corner; the fourth
        // means that the way leads through it. Open ground starts the count again.
        if (inWall > 3) return false;
    }
    return true;
}

void Realm::Place(Player& player, const POS& place) {
    player.walk = {{place}};
    PDGotoPos back;
    back.ObjID = player.objId;
    back.Pos = place;
    // Leaves nobody out, unlike Move and Stop: the player's own client has to go back as well.
    Tell(player.map, back);
}

void Realm::Move(Player& player, const PDMoveTo& wish) {
    if (IsLocal(player.map) || wish.NodeList.IsEmpty()) return;
    // Begins where the client says it is, but at the speed that the server knows.
    Walk walk{{wish.SrcPos}, player.Speed()};
    bool isPossible = player.walk.CanBeAt(wish.SrcPos, leeway_);
    for (const POS& point : std::span<const POS>(wish.NodeList)) {
        // The goal is the last point added so far, so each leg is checked from the end of the one
        // before.
        isPossible = isPossible && IsOpen(player.map, walk.Goal(), point);
        walk.points.push_back(point);
    }
    if (!isPossible) {
        Refuse(player, "walks from where it isn't, or through a wall");
        // The old walk is still in place here, so he returns to where it has brought him by now.
        return Place(player, player.walk.Position());
    }
    player.walk = walk;
    Tell(player.map, Walking(player.objId, wish.SrcPos, walk.Goal()), &player);
}

void Realm::Stop(Player& player, const POS& place) {
    if (IsLocal(player.map)) return;
    if (!player.walk.CanBeAt(place, leeway_)) {
        Refuse(player, "stops where it isn't");
        return Place(player, player.walk.Position());
    }
    // Takes over the client's place rather than the server's own, so that both agree again after
    // each stop.
    player.walk = {{place}};
    Tell(player.map, Stopped(player.objId, place), &player);
}

// Creatures; all of them live on the meadow.

Realm::Creature* Realm::FindCreature(const Player& player, std::uint32_t objId) {
    const auto found = std::ranges::find(creatures_, objId, &Creature::objId);
    return player.map == Meadow && found != creatures_.end() && found->isHere ? &*found : nullptr;
}

void Realm::Show(const Creature& creature, Player* only) {
    // Fills what both kinds of message have in common; without a single receiver it goes to the
    // whole meadow.
    const auto show = [&](auto message) {
        FillBase(message.BaseInfo, creature.objId, creature.hp, BoarHP, StrollSpeed, creature.walk.Goal());
        if (creature.kind != Kind::Wanderer) message.BaseInfo.TemplateID = static_cast<std::int32_t>(creature.kind);
        message.BaseInfo.ModelID = ModelOf(creature.kind);
        message.Pos = creature.walk.Position();
        only ? Tell(*only, message) : Tell(Meadow, message);
    };
    if (creature.kind == Kind::Wanderer) {
        // Wanderers look like players to clients. Having no character, they use their objId as
        // GUID too, also for their team.
        PDNewPlayer player = NewPlayer(creature.objId, WandererName, creature.objId);
        MarkTeam(creature.objId, player.ModelInfo);
        return show(std::move(player));
    }
    PDNewMonster monster;
    if (creature.kind == Kind::Elder) monster.MonsterType = MONSTER_NPC;
    show(monster);
}

void Realm::Wander(Creature& creature) {
    // The upper bound is left out: draw(0, 3) gives 0, 1 or 2, so a wanderer goes away in one of
    // three turns.
    const auto draw = [this](int low, int high) { return low + static_cast<int>(chance_() % (high - low)); };
    creature.next = Now() + draw(6000, 12000);
    if (!creature.isHere) {
        creature.isHere = true;
        creature.hp = BoarHP;
        Show(creature, nullptr);
        return TellWhereabouts(creature.objId);
    }
    // What has died vanishes at its next turn and comes back with full health at the one after, by
    // the branch above.
    if (creature.hp == 0 || (creature.kind == Kind::Wanderer && draw(0, 3) == 0)) {
        creature.isHere = false;
        Tell(Meadow, Gone(creature.objId));
        return TellWhereabouts(creature.objId);
    }
    if (creature.kind != Kind::Hare && creature.kind != Kind::Wanderer) return;
    if (creature.kind == Kind::Wanderer && hasMountsAndTeams) Socialize(creature);
    // Measured from home, so that nobody drifts away over time. Two such places are at most 8 by 6
    // metres apart, thus 10 metres or 5 seconds, and the stroll ends before the next turn, 6
    // seconds away at the earliest.
    const POS from = creature.walk.Position(), to(creature.home.X + draw(-4, 5), creature.home.Z + draw(-3, 4));
    creature.walk = {{from, to}, StrollSpeed};
    Tell(Meadow, Walking(creature.objId, from, to));
}

} // namespace sample
