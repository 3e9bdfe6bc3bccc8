/*
 * Carries out what players do in the realm: use skills, take and hand in quests, put on a sword,
 * ride and chat. The handlers compare a wish with the realm's own state, turn down or ignore what
 * doesn't fit, then change that state and tell the player or the whole map. A fight runs from
 * UseSkill through Hit to Count, which moves the boar quest on, while HitBack strikes for the
 * creature; the two sides meet in the creature's foe and next. A quest goes from Give through
 * Count to SubmitQuest, which takes only a completed one.
 */
#include "logic/protocol/combat/CombatMessages.h"
#include "logic/protocol/combat/SkillMessages.h"
#include "logic/protocol/items/EquipmentMessages.h"
#include "logic/protocol/player/MoveMessages.h"
#include "logic/protocol/player/SceneEventMessages.h"
#include "logic/protocol/quests/QuestMessages.h"
#include "logic/protocol/social/ChatMessages.h"
#include "logic/records/player/GameProperties.h"
#include "sample/servers/RealmState.h"

namespace sample {

namespace {

constexpr int BagSlots = 12;
// The skill under which a creature's blow is told. It isn't in Skills, so UseSkill refuses it to
// players.
constexpr std::uint32_t Gore = 901;

/// As in the table "SkillTemplate"; the id of a cool-down is that of its skill.
struct Skill {
    // Index into the slot list that SendSkills fills, so two skills must not share one.
    std::uint8_t slot;
    // Before the bonus for a worn sword.
    int damage;
    std::uint32_t coolDown; // milliseconds
};
const std::map<std::uint32_t, Skill> Skills = {
    {101, {1, 20, 0}}, {103, {3, 45, 4000}}, {104, {4, 30, 5000}}, {105, {5, 30, 6000}}};
// Listed as learned by SendSkills, but without a slot; as it isn't in Skills, UseSkill turns it
// down.
constexpr std::uint32_t SearingRune = 113; // drawn in the crypt
// How far a blow or a talk with the elder carries; leeway_ is added wherever it is checked.
constexpr float Reach = 3;

/// As in the table "Quest": how often each thing has to happen.
const std::map<int, std::vector<int>> Goals = {{BoarQuest, {2}}, {WardenQuest, {1, 1}}};
const std::map<int, Item> Rewards = {{BoarQuest, Sword}, {WardenQuest, Bread}};
// Throws when a quest has no row, so a new quest needs one in both Goals and Rewards. The result
// refers into the list, which has to outlive it.
template<class Value>
const Value& OfQuest(int id, const std::map<int, Value>& list, const char* name) {
    const auto found = list.find(id);
    if (found == list.end()) throw base::InvalidOperation("the quest " + std::to_string(id) + " is missing in " + name);
    return found->second;
}

// The guid has to be a new one; callers take it from ++lastItem_.
DItem NewItem(std::uint64_t guid, std::uint32_t id, std::uint16_t count) {
    DItem item;
    item.ItemGUID = guid;
    item.ItemID = id;
    item.StackCount = count;
    return item;
}

PDUseSkillResult Cast(std::uint32_t caster, std::uint32_t skill, std::uint32_t target, const POS& place) {
    PDUseSkillResult cast;
    cast.CasterID = caster;
    cast.SkillID = skill;
    cast.TargetID = target;
    cast.TargetPos = place;
    return cast;
}

// Tells the full force of the blow, even if the target had less health left: 45 against a boar
// with 20 is told as 45, and Health then tells 0.
PDDamageInfo Damage(std::uint32_t caster, std::uint32_t skill, std::uint32_t target, int damage) {
    PDDamageInfo hit;
    hit.CasterID = caster;
    hit.SkillID = skill;
    hit.TargetID = target;
    hit.Dmg = damage;
    return hit;
}

// Only the id and the health are flagged as updated, so the fields left at their defaults don't
// count as news.
PDLogicObjBaseInfo Health(std::uint32_t objId, int hp) {
    constexpr int IdBit = 0, HealthBit = 2;
    PDLogicObjBaseInfo info;
    for (const int bit : {IdBit, HealthBit}) info.UpdateFlag.Set(bit, true);
    info.ObjID = objId;
    info.CurHP = hp;
    return info;
}

} // namespace

// The sword is left out on purpose of the quest: it comes as the reward for the boars. If
// lastItem_ is 0 before, the bread gets the guid 1 and the mule 4.
void Realm::Equip(Player& player) {
    constexpr std::uint32_t ForEver = 0x7fffffff;
    DItemBox &bag = player.bag.Bag, &worn = player.worn.EquipBox.EquipBoxInfo;
    for (std::uint32_t slot = 0; slot < BagSlots; ++slot) bag.SetValidTime(slot, ForEver);
    for (std::uint32_t slot = 0; slot < PLAYER_ALL_EQUIP_SLOT_NUM; ++slot) worn.SetValidTime(slot, ForEver);
    bag.Add(NewItem(++lastItem_, Bread, 3));
    // Worn things name their slot, whereas the bag finds a place for the bread itself.
    for (const auto& [slot, item] :
         {std::pair{PLAYER_EQUIP_FASHION_BODY, Coat}, {PLAYER_EQUIP_WING, Wings}, {PLAYER_EQUIP_HORSE, Mule}})
        worn.Add(NewItem(++lastItem_, item, 1), slot);
}

void Realm::SendSkills(Player& player) {
    PDGetSkillsResult learned;
    PDGetSkillSlotResult slots;
    for (const auto& [id, skill] : Skills) {
        SkillInfo known;
        known.SkillID = id;
        learned.Skills.SkillList.Add(known);
        // Slots without a skill, such as 2, stay as they were made.
        SkillSlotInfo& slot = slots.SkillSlot.SkillSlotList[skill.slot];
        slot.SkillID = slot.RealSkillID = id;
        slot.IsActive = 1;
    }
    SkillInfo rune;
    rune.SkillID = SearingRune;
    learned.Skills.SkillList.Add(rune);
    Tell(player, learned);
    Tell(player, slots);
}

void Realm::SendBelongings(Player& player) {
    PDPlayerDetail detail;
    detail.ObjID = player.objId;
    // Speeds travel in hundredths: 5 metres a second go out as 500.
    const std::pair<int, int> properties[] = {
        {PropertyType::MAX_HP, PlayerHP}, {PropertyType::HP, player.hp},
        {PropertyType::PHY_ATK, 100},     {PropertyType::PHY_DEF, 50},
        {PropertyType::LEVEL_US, 1},      {PropertyType::ROLE_B, player.character.Role},
        {PropertyType::BRANCH_B, 0},      {PropertyType::MOVE_SPEED, static_cast<int>(RunSpeed * 100)}};
    // Value and flag are set together, as a property without its flag isn't marked as sent.
    for (const auto& [property, value] : properties) {
        detail.Detail.BaseProp[property] = value;
        detail.Detail.UpdateBaseFlag.Set(property, true);
    }
    Tell(player, detail);

    Tell(player, player.bag);
    Tell(player, player.worn);

    PDQuestList quests;
    quests.Data.CopyFrom(player.quests);
    Tell(player, quests);
}

// Fights.

void Realm::UseSkill(Player& player, const PDUseSkill& wish) {
    // An unknown skill has to be refused before readyAt is indexed, or the map would grow by every
    // id that a client sends.
    const auto skill = Skills.find(wish.SkillID);
    if (skill == Skills.end()) return Refuse(player, "uses a skill that it doesn't know");
    // A skill that has never cooled down gets a new entry of 0 here and so counts as ready.
    if (Now() < player.readyAt[wish.SkillID]) return Refuse(player, "uses a skill that is cooling down");
    // Ride does nothing for somebody on foot, so this needs no check of its own.
    if (hasMountsAndTeams) Ride(player, false);
    // The skill doesn't end his way: his client tells when it has stopped him.
    Tell(player.map, Cast(player.objId, wish.SkillID, wish.TargetID, wish.TargetPos));
    // The cool-down starts even if the blow then meets nobody. Skill 103 used at 10000 is refused
    // up to 13999 and works again at 14000; skill 101 has none and sends no message.
    if (const std::uint32_t coolDown = skill->second.coolDown) {
        player.readyAt[wish.SkillID] = Now() + coolDown;
        PDCDInfo cooling;
        cooling.ID = static_cast<std::int32_t>(wish.SkillID);
        cooling.TotalTime = coolDown;
        Tell(player, cooling);
    }
    // Only living boars can be hurt. The distance counts from the boar's home, and a miss is no
    // reason to refuse, since the cast has been told already.
    Creature* target = FindCreature(player, wish.TargetID);
    if (!target || target->kind != Kind::Boar || target->hp == 0 ||
        target->home.DistIsFar(player.walk.Position(), Reach + leeway_))
        return; // into the air
    // A sword in the bag doesn't help. Worn, it lifts skill 103 to 55, so a boar goes from 100 to
    // 45 and then to 0.
    const bool isArmed = player.worn.EquipBox.EquipBoxInfo.GetItemCount(Sword) > 0;
    Hit(player, *target, wish.SkillID, skill->second.damage + (isArmed ? 10 : 0));
}

void Realm::Hit(Player& player, Creature& target, std::uint32_t skill, int damage) {
    target.hp = std::max(target.hp - damage, 0);
    Tell(Meadow, Damage(player.objId, skill, target.objId, damage));
    Tell(Meadow, Health(target.objId, target.hp));
    if (target.hp > 0) {
        // The last attacker becomes the foe, but only the first blow against a peaceful boar sets
        // the time of its answer. Otherwise quick blows could put off its strike for ever.
        if (std::exchange(target.foe, player.character.CharGUID) == 0) target.next = Now() + 700;
        return;
    }
    // Without a foe the dead boar has nobody to strike, and next now means its removal. Only the
    // player with the last blow gets it counted.
    target.foe = 0;
    target.next = Now() + 3000; // until it is taken away
    Count(player, BoarQuest, 0);
}

void Realm::HitBack(Creature& creature) {
    constexpr int Harm = 15;
    // Set before the foe is looked at, so the next turn is two seconds off whether it strikes or
    // gives up.
    creature.next = Now() + 2000;
    const auto foe = players_.find(creature.foe);
    Player* player = foe == players_.end() ? nullptr : foe->second.get();
    if (!player || player->objId == 0 || player->map != Meadow ||
        creature.home.DistIsFar(player->walk.Position(), Reach + leeway_)) {
        // A foe that is gone, outside, on another map or out of reach is forgotten. The creature
        // then stays peaceful until Hit gives it a new one.
        creature.foe = 0;
        return;
    }
    // With 10 left, 10 - 15 is raised to 1, though the message below still tells 15.
    player->hp = std::max(player->hp - Harm, 1); // nobody dies on the meadow
    Tell(Meadow, Cast(creature.objId, Gore, player->objId, player->walk.Position()));
    Tell(Meadow, Damage(creature.objId, Gore, player->objId, Harm));
    Tell(Meadow, Health(player->objId, player->hp));
}

// The quests and their rewards.

void Realm::Give(Player& player, Quest quest) {
    // Doesn't look whether the player has the quest already; that is up to the caller, as in
    // AcceptQuest.
    PDAcceptQuestResult answer;
    answer.Data.QuestID = quest;
    answer.Data.Status = QS_ACCEPTED;
    player.quests.DoingQuest.Add(answer.Data);
    Tell(player, answer);
}

// The goal is an index into both the quest's row in Goals and its Flag. With the boars' {2}, the
// first kill leaves one missing, the second completes the quest and a third changes nothing.
void Realm::Count(Player& player, Quest id, int goal) {
    DBQuest* quest = player.quests.GetDoingQuest(id);
    const std::vector<int>& goals = OfQuest(id, Goals, "Goals");
    // Stopping at the goal keeps every difference below from going negative, so the sum is 0 only
    // when all goals are met.
    if (!quest || quest->Flag[goal] == goals[static_cast<std::size_t>(goal)]) return;
    ++quest->Flag[goal];
    int missing = 0;
    for (int i = 0; i < std::ssize(goals); ++i) missing += goals[static_cast<std::size_t>(i)] - quest->Flag[i];
    if (missing == 0) quest->Status = QS_COMPLETE;
    PDQuestStatus status;
    status.Data.CopyFrom(*quest);
    Tell(player, status);
}

// Goal 1 of the warden quest is the end of the story, goal 0 the visit. They may come in either
// order, and repeated events do no harm because Count stops at the goal.
void Realm::HearOfStory(Player& player, const PDQuestClientHookEvent& event) {
    constexpr int CryptsOpening = 1, HasEnded = 1;
    if (player.map == Crypt && event.OptType == PDQuestClientHookEvent::Story && event.Param0 == CryptsOpening &&
        event.Param1 == HasEnded)
        Count(player, WardenQuest, 1);
    // For a world whose warden only wants to be visited.
    if (player.map == Crypt && event.OptType == PDQuestClientHookEvent::PositionReached) Count(player, WardenQuest, 0);
}

// Holds for the boar quest alone, so a caller that gets true knows which quest is meant. There has
// to be an elder among creatures_, as its id is read without a check.
bool Realm::IsAtElder(Player& player, const NpcQuestRequest& wish) {
    // Whoever names no NPC means the one that the quest has.
    const std::uint32_t elder = std::ranges::find(creatures_, Kind::Elder, &Creature::kind)->objId;
    const Creature* npc = FindCreature(player, wish.NpcID == INVALID_ID ? elder : wish.NpcID);
    return wish.QuestID == BoarQuest && npc && npc->kind == Kind::Elder &&
           npc->home.DistIsNear(player.walk.Position(), Reach + leeway_);
}

void Realm::AcceptQuest(Player& player, const NpcQuestRequest& wish) {
    // IsAtElder has already ruled out other quests, hence the fixed BoarQuest from here on.
    if (!IsAtElder(player, wish) || player.quests.IsDone(BoarQuest) || player.quests.GetDoingQuest(BoarQuest))
        return Refuse(player, "asks for a quest that it can't have here");
    Give(player, BoarQuest);
}

void Realm::SubmitQuest(Player& player, const NpcQuestRequest& wish) {
    const DBQuest* quest = player.quests.GetDoingQuest(wish.QuestID);
    // The boar quest is handed in at the elder, others anywhere.
    const bool isWelcome = wish.QuestID != BoarQuest || IsAtElder(player, wish);
    if (!isWelcome || !quest || quest->Status != QS_COMPLETE)
        return Refuse(player, "hands in a quest that isn't done, or not to the elder");
    // A copy goes in because quest points into the very list that shrinks here. Afterwards it must
    // not be used, so the rest takes the id from the wish.
    player.quests.Remove(DBQuest(*quest));
    player.quests.SubmitQuest(wish.QuestID);
    PDSubmitQuestResult answer;
    answer.QuestID = wish.QuestID;
    Tell(player, answer);

    PDAddItem reward;
    reward.Item = NewItem(++lastItem_, OfQuest(wish.QuestID, Rewards, "Rewards"), 1);
    // Add picks the slot, and its index goes along so that the client puts the reward in the same
    // place.
    reward.BoxPos = {ItemBoxType::Bag, player.bag.Bag.Add(reward.Item)};
    Tell(player, reward);
}

void Realm::Swap(Player& player, const PDSwapItem& wish) {
    // Another source box gives null and is refused below like an empty slot.
    DItem* item = wish.Source.BoxType == ItemBoxType::Bag ? player.bag.Bag.Get(wish.Source.BoxIndex) : nullptr;
    if (!item || !item->IsValid() || item->ItemID != Sword ||
        wish.Target != BOX_POS(ItemBoxType::Equip, PLAYER_EQUIP_WEAPON1))
        return Refuse(player, "puts on what can't be worn");
    // Whatever was in the weapon slot, even nothing, lands in the bag slot that the sword leaves.
    std::swap(*item, player.worn.EquipBox.EquipBoxInfo.GetRef(PLAYER_EQUIP_WEAPON1));
    PDSwapItemResult answer;
    answer.Source = wish.Source;
    answer.Target = wish.Target;
    Tell(player, answer);
    Tell(player.map, Show(player).ModelInfo);
}

void Realm::HandleMount(Player& player, const Packet& packet) {
    switch (packet.PacketID) {
    case MessageId<PDHorseBox>: {
        PDHorseBoxResult mounts;
        HorseIntensify& mule = mounts.HorseBox.IntensifyList[0];
        mule.HorseID = Mule;
        mule.TransferHorse = Mule;
        // Set only while riding, which is how the client learns that the mule is in use.
        if (player.rides) mule.UseHorseID = Mule;
        mounts.HorseBox.IntensifyList.Update(0, mule);
        return Tell(player, mounts);
    }
    case MessageId<PDUseItem>:
        // Mounting arrives as the use of the item in the horse slot, dismounting as PDItemHorse.
        // Other uses pass without an answer.
        if (packet.As<PDUseItem>().ItemPos == BOX_POS(ItemBoxType::Equip, PLAYER_EQUIP_HORSE)) Ride(player, true);
        return;
    case MessageId<PDItemHorse>:
        if (packet.As<PDItemHorse>().Opt == PDItemHorse::Unuse) Ride(player, false);
    }
}

// Nothing changes or is told if the state is the wanted one already, or on a local map.
void Realm::Ride(Player& player, bool rides) {
    if (player.rides == rides || IsLocal(player.map)) return;
    player.rides = rides;
    // Has to follow the change of rides, which Speed() reads. The walk goes on from where the
    // player is now.
    player.walk.SetSpeed(player.Speed());
    Tell(player.map, Show(player).ModelInfo);
    PDUpdateSpeed speed;
    speed.ObjID = player.objId;
    // In hundredths again: 800 on the mule, 500 on foot.
    speed.Speed = static_cast<std::uint16_t>(player.Speed() * 100);
    Tell(player.map, speed);
}

void Realm::Say(Player& player, const PDChat& line) {
    PDChatToClient heard;
    // The copy comes first; done later, it would overwrite the sender's fields with the client's
    // claims.
    heard.CopyFrom(line);
    heard.OwnerCharGUID = player.character.CharGUID; // whatever the client claims
    heard.OwnerObjID = player.objId;
    heard.CharName.SetString(player.character.Name.GetString());
    // The speaker is told apart from the map, because on a local map the second call reaches
    // nobody. Leaving him out there keeps him from hearing himself twice.
    Tell(player, heard);
    Tell(player.map, heard, &player);
}

} // namespace sample
