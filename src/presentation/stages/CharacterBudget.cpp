/*
 * Moves the objects of the map between queues as room for them comes and goes. An announced object
 * first drives out whatever had its id, then gets a character without a model and queues for the
 * model, or queues for the character itself. Each beat gathers position, limits and settings into
 * one View, makes characters for waiting players, hands out models and takes back those beyond the
 * limits; at intervals it also grades players and fills up or swaps creatures. What is taken away
 * goes back into a queue and can return by the same path. The static checks stand apart and ask
 * only about the top master.
 */
#include "presentation/stages/CharacterBudget.h"

#include "logic/notices/GraphicInterface.h"
#include "logic/support/Debug.h"
#include "platform/SystemSetting.h"
#include "presentation/avatar/CsCharacterManager.h"
#include "presentation/stages/Scene.h"
#include "presentation/stages/WorldAccess.h"
#include "world/scene/MapInfo.h"

#include <cmath>
#include <limits>

namespace Client {

using base::Vec3;
using ClientLogic::ClientMonster;
using ClientLogic::ClientObj;
using ClientLogic::ClientPlayer;
using Engine::Characters::CsCharacterManager;

namespace {

/// Whether an object is seen from any distance: special ones, and what a monster's row says so of, with all it owns.
bool IgnoreCheckDistance(const ClientObj& object) {
    if (object.IsSpecialObj()) return true;
    return std::ranges::any_of(
        std::array{object.GetObjID(), object.GetMasterID(), object.GetTopMasterID()}, [](auto id) {
            // One flagged monster among the object, its master and its top master is enough. Ids
            // that are INVALID_ID are not looked up, and those that belong to no monster count as
            // not flagged.
            const auto monster = id != INVALID_ID ? LogicObjects().GetClientMonster(id) : nullptr;
            return monster && monster->GetConfig() &&
                   monster->GetConfig()->GetSubDBC_BOOL("ClientConfig", "C_FORBID_CLIENT_ZONE_RADIUS", false);
        });
}

/// The first players of a crowd show at once, the others a little later.
int ShowDelay(int place) {
    // The result is in seconds, and SetEndTime later cuts it to at most SHOW_TIME.
    const CsCharacterManager& bodies = CsCharacterManager::Instance();
    return place < bodies.GetLimitModelNum() ? 0 : bodies.GetModelShowTime();
}

/// The character of the top master: none when there is no master any more, null when that has no character.
std::optional<const Character*> MasterOf(const Character& character) {
    // Callers have to tell the two empty answers apart: an empty optional means that nobody is
    // there to ask, a null inside it means that the master exists but is not on display.
    const auto object = character.GetLogicObj();
    if (!object || !Character::GetLogicObj(object->GetTopMasterID())) return {};
    return FindChar(object->GetTopMasterID());
}

/// The server named them before there was this figure.
void ShowEffects(std::uint32_t unique_id) {
    // Has to follow the creation of the character, as the effects are announced again from the
    // list that the logic object has kept.
    const auto object = LogicObjects().GetClientLogicObj(unique_id);
    if (!object) return;
    ClientLogic::LogicClient::GetSingleton().GetGraphicInterface().OnEffectListUpdate(unique_id, {},
                                                                                      object->GetEffectIDList(), true);
}

} // namespace

// Taken once per beat, so that all steps of it decide by the same position, limits and settings.
struct CharacterBudget::View {
    std::uint32_t playerID, targetID;
    Vec3 centre;
    float distance;
    std::size_t players; // how many may have a model
    bool mayExchange;    // one of them for another
    bool showsAllPlayers, showsBabies, showsAttendants;

    float SqrDistanceTo(const Character& character) const { return SqrDistance(centre, character.GetPosition(true)); }

    // Decides both whether a creature gets a model and whether a monster loses it again. As both
    // use the same test, a creature does not gain and lose its model in turn while nothing
    // changes.
    bool Admits(const Character& creature, const ClientObj& object) const {
        if (SqrDistanceTo(creature) > Square(distance) && !IgnoreCheckDistance(object)) return false;
        if (!object.IsMonster() || object.GetTopMasterID() == INVALID_ID || object.GetTopMasterID() == playerID)
            return true;
        // Only monsters of other masters get here. The cast relies on IsMonster having been
        // checked above.
        const std::uint8_t type = static_cast<const ClientMonster&>(object).GetMonsterType();
        return (type != ClientLogic::MONSTER_BABY || showsBabies) &&
               (type != ClientLogic::MONSTER_ATTEND || showsAttendants);
    }
};

bool CharacterBudget::IsCharacterIsActiveDetail(const Character* cur_char) {
    if (!cur_char) return false;
    const auto master = MasterOf(*cur_char);
    // Without a master the answer is true, with a master that has no character it is false. A
    // master whose character has no avatar yet counts as detailed below.
    if (!master || !*master) return !master;
    const auto* avatar = (*master)->BoundAvatar();
    return !avatar || avatar->IsCurActiveDetail();
}

bool CharacterBudget::IsCharacterIsActiveDetailSelf(const Character* cur_char) {
    if (!cur_char) return false;
    const auto master = MasterOf(*cur_char);
    if (!master || !*master) return !master;
    // The setting hides what belongs to other players before any grade is asked, and so it holds
    // in every type of scene.
    if ((*master)->IsOthersPlayer() && !SystemSetting::Instance().ShowOthersSkill()) return false;
    const auto* avatar = (*master)->BoundAvatar();
    // The grade by distance counts only in a normal scene; elsewhere it is passed over.
    return !avatar || avatar->IsActiveDetailSelf() || StageManager::Instance().GetSceneType() != SCENE_NORMAL;
}

bool CharacterBudget::AddPlayer(const ClientPlayer& player) {
    Remove(player.GetObjID());
    // Counted after Remove, so an earlier figure with the same id does not use up a place. The
    // count is also the place of the new player: with 20 near ones he has place 20 and waits,
    // unless all players are to be created.
    const int near = CharacterManager::Instance().GetNearPlayerCount();
    CharacterDataBuffered record{player.GetObjID(), player.GetInitModelID(), CCHAR_PLAYER};
    record.SetEndTime(ShowDelay(near));
    if (near >= MostNearPlayers && !SystemSetting::Instance().IsOpenCreateAllPlayer) {
        m_CharacterBufferedNotPlayerQueue.Add(record);
        return false;
    }
    CreateWaitingPlayer(record, player);
    return true;
}

// The caller must have taken the record out of the queue for characters. From here on the player
// waits in the queue for models, with the end time already set in the record.
void CharacterBudget::CreateWaitingPlayer(const CharacterDataBuffered& record, const ClientPlayer& player) {
    world_.CreatePlayer(record.UniqueID, 0, CCHAR_PLAYER, player);
    ShowEffects(record.UniqueID);
    m_CharacterBufferedPlayerQueue.Add(record);
}

void CharacterBudget::AddMonster(const ClientMonster& monster) {
    Remove(monster.GetObjID());
    const bool isNpc = monster.GetMonsterType() == ClientLogic::MONSTER_NPC;
    const CharacterDataBuffered record{monster.GetObjID(), monster.GetModelID(), isNpc ? CCHAR_NPC : CCHAR_MONSTER,
                                       monster.GetTopMasterID()};
    const CharacterManager& characters = CharacterManager::Instance();
    // NPCs and what belongs to the player himself are let in whatever the count is. All others
    // need a free place below the monster limit.
    const bool isOneTooMany = !isNpc && record.TopMasterUniqueID != LogicPlayer().GetObjID() &&
                              characters.GetNearMonsterCount() >= characters.GetMonsterViewCount();
    // A follower is not shown ahead of its master, so it waits while he has no character or still
    // has model 0.
    const Character* master = FindChar(record.TopMasterUniqueID);
    if (isOneTooMany ||
        (ClientLogic::FollowsMaster(monster.GetMonsterType()) && (!master || master->GetModelID() == 0)))
        m_CharacterBufferedNotCreatureQueue.Add(record);
    else
        CreateCreateeureDefaultModelBody(record);
}

// Shared by new monsters and by those that have waited. When the logic object is gone meanwhile,
// the record is simply dropped, because the callers no longer hold it in a queue.
void CharacterBudget::CreateCreateeureDefaultModelBody(const CharacterDataBuffered& buff) {
    const auto monster = LogicObjects().GetClientMonster(buff.UniqueID);
    if (!monster) return;
    world_.CreateMonster(buff.UniqueID, 0, buff.CharType, *monster);
    ShowEffects(buff.UniqueID);
    m_CharacterBufferedQueue.Add(buff);
}

// No limit applies to the character here; whether it gets a model is decided in
// OnCreatureShowAvator.
void CharacterBudget::AddSpecialObj(const ClientLogic::ClientSpecialObj& object, CCHAR_TYPE type) {
    Remove(object.GetObjID());
    world_.CreateSpecialObj(object.GetObjID(), 0, type, object);
    m_CharacterBufferedQueue.Add({object.GetObjID(), object.GetModelID(), type});
}

// Clears the id out of all queues as well as the list of shown players, since a leftover there
// would take up a place or bring the object back. It is harmless to the queues when the id is
// unknown, which is why each announcement can start with it.
void CharacterBudget::Remove(std::uint32_t unique_id) {
    for (CharacterQueue* queue : {&m_CharacterBufferedQueue, &m_CharacterBufferedPlayerQueue,
                                  &m_CharacterBufferedNotCreatureQueue, &m_CharacterBufferedNotPlayerQueue})
        queue->Remove(unique_id);
    std::erase(m_CharacterShowQueue, unique_id);
    world_.DestroyCharactor(unique_id);
}

void CharacterBudget::Clear() {
    m_CharacterBufferedQueue = m_CharacterBufferedPlayerQueue = {};
    m_CharacterBufferedNotCreatureQueue = m_CharacterBufferedNotPlayerQueue = {};
    m_CharacterShowQueue.clear();
}

void CharacterBudget::HeartBeat_CharacterDataBuffered(std::uint32_t tick) {
    constexpr int ZoneSize = 8, WholeMap = 112;
    constexpr std::uint32_t GradeInterval = 200, SupplementInterval = 500, ExchangeInterval = 500;
    const Scene* scene = world_.GetScene();
    const auto& player = MainCharacter();
    if (!scene || !player || !player->GetClientLogicObj()) return;
    const SystemSetting& settings = SystemSetting::Instance();
    const int radius = scene->GetClientViewRadius();
    // A view radius of 3 gives a distance of 3 * 8 = 24, while -1 stands for the whole map and
    // gives 112.
    const View view{.playerID = player->GetUniqueID(),
                    .targetID = LogicPlayer().GetMainTargetID(),
                    .centre = player->GetPosition(true),
                    .distance = radius == -1 ? WholeMap : static_cast<float>(radius) * ZoneSize,
                    .players = CharacterManager::Instance().GetPlayerViewCount(),
                    .mayExchange = exchangeTicker_.IsTimeout(tick, ExchangeInterval, true),
                    .showsAllPlayers = settings.IsOpenCreateAllPlayer,
                    .showsBabies = settings.ShowOthersBaby(),
                    .showsAttendants = settings.ShowOthersAttend()};
    // Comes first, so that a player who gets a character now can get his model in the same beat,
    // if he has no delay.
    SupplementPlayerData(view);
    // Grades go to those who have a model already. Whoever gets one further down starts without
    // the details of his own and is graded at a later interval.
    if (m_QualityDistTicker.IsTimeout(tick, GradeInterval, true)) {
        UpdatePlayerDistEffect(view);
        UpdatePlayerPlayerEffect(view);
    }
    OnCreatureShowAvator(view);
    OnPlayerShowAvator(view);
    // Must follow OnPlayerShowAvator, which may go over the limit for the target or a closer
    // player. The surplus is taken away here within the same beat.
    CheckDefineModel(view);
    if (m_SupplementTicker.IsTimeout(tick, SupplementInterval, true)) SupplementCreatureData(view);
}

void CharacterBudget::SupplementPlayerData(const View& view) {
    // May be zero or negative; then only the target is served. With 18 near players there are 2
    // places, which go to the two that have waited the shortest time.
    const int room = MostNearPlayers - CharacterManager::Instance().GetNearPlayerCount();
    int taken = 0;
    m_CharacterBufferedNotPlayerQueue.Walk([&](CharacterDataBuffered record) {
        if (taken >= room && record.UniqueID != view.targetID) return true;
        // Removing during the walk is allowed, because Walk hands out copies and checks its index
        // against the size each time. A record whose player has left the logic is dropped by this
        // as well.
        m_CharacterBufferedNotPlayerQueue.Remove(record.UniqueID);
        // The place counts within this batch, not among all near players, so the first few of a
        // batch show without delay.
        record.SetEndTime(ShowDelay(taken++));
        if (const auto player = LogicObjects().GetClientPlayer(record.UniqueID)) CreateWaitingPlayer(record, *player);
        return true;
    });
}

std::uint32_t CharacterBudget::FindCloserPlayer(const View& view) {
    // Somebody has to be much closer, and to stay there, or in a crowd figures would come and go all the time.
    constexpr float Times = 4, Margin = 15;
    constexpr std::uint32_t Stay = 1'000;
    // Empties the map and writes back only those who still qualify. Whoever is out of reach at one
    // check loses his time and starts from zero.
    const auto known = std::exchange(closerSince_, {});
    // While there are free places nobody has to give way, so an exchange is needed only when the
    // shown players reach the limit.
    if (view.showsAllPlayers || view.players == 0 || m_CharacterShowQueue.size() < view.players) return INVALID_ID;
    RankShownPlayers(view);
    if (m_SortedCharacterDistanceList.empty()) return INVALID_ID;
    // The target is ranked with -1, which must not get into the root when he is the only one
    // shown.
    const float farthest = std::sqrt(std::max(m_SortedCharacterDistanceList.back().distance, 0.0f));
    // Both conditions must hold. A farthest player at 40 gives min(10, 25) = 10, one at 18 gives
    // min(4.5, 3) = 3, and one at 12 gives -3, with which nobody is close enough.
    const float reach = std::min(farthest / Times, farthest - Margin);
    const std::uint32_t now = ClientLogic::TimeAPI::GetTick();
    std::uint32_t closest = INVALID_ID;
    float least = std::numeric_limits<float>::max();
    m_CharacterBufferedPlayerQueue.Walk([&](const CharacterDataBuffered& record) {
        const Character* character = FindChar(record.UniqueID);
        const auto player = LogicObjects().GetClientPlayer(record.UniqueID);
        if (!character || !player || !record.IsAllowCreate()) return true;
        float distance = view.SqrDistanceTo(*character);
        // For somebody on his way the worse of the present place and the destination counts, so
        // one who merely runs past gets no figure.
        if (player->IsMoving() && !character->IsArrived())
            distance = std::max(distance, SqrDistance(view.centre, ToVec3(player->GetMovingInfo().DestPos)));
        // The sign has to be checked first, since squaring would turn a negative reach into a
        // positive one.
        if (reach < 0 || distance > Square(reach)) return true;
        const auto seen = known.find(record.UniqueID);
        // On the first sighting this is the present tick, so the waiting time is 0 and he can be
        // chosen at a later check at the earliest.
        const std::uint32_t since = closerSince_[record.UniqueID] = seen == known.end() ? now : seen->second;
        if (now - since >= Stay && distance < least) std::tie(least, closest) = std::tuple(distance, record.UniqueID);
        return true;
    });
    return closest;
}

// Between two exchange checks FindCloserPlayer is not called, so the times it has noted stay as
// they are.
void CharacterBudget::OnPlayerShowAvator(const View& view) {
    const std::uint32_t closer = view.mayExchange ? FindCloserPlayer(view) : INVALID_ID;
    m_CharacterBufferedPlayerQueue.Walk([&](const CharacterDataBuffered& record) {
        // Worked out anew for each record, because the list grows during the walk.
        const bool isFull = !view.showsAllPlayers && m_CharacterShowQueue.size() >= view.players;
        // These two get a model even when all places are taken. With a limit of 10 the list then
        // has 11 entries, and CheckDefineModel takes the farthest away. A limit of 0 lets nobody
        // in this way.
        const bool takesPlace = view.players > 0 && (record.UniqueID == view.targetID || record.UniqueID == closer);
        if (isFull && !takesPlace) return true;
        if (!view.showsAllPlayers && !record.IsAllowCreate()) return true;
        // Leaves the queue before the checks below, so a record without a character or player, or
        // with a model already there, is not tried again on every beat.
        m_CharacterBufferedPlayerQueue.Remove(record.UniqueID);
        Character* character = FindChar(record.UniqueID);
        if (!character) ClientLogic::Debug::LogErrorFormat("OnPlayerShowAvator show_fail:{0}", record.UniqueID);
        const auto player = LogicObjects().GetClientPlayer(record.UniqueID);
        if (!character || character->GetModelID() != 0 || !player) return true;
        m_CharacterShowQueue.push_back(record.UniqueID);
        // The present form comes first; the initial model serves while there is none.
        character->CharacterUpdateAvator(player->GetModelID() > 0 ? player->GetModelID() : player->GetInitModelID(),
                                         false);
        if (auto* avatar = character->BoundAvatar()) avatar->ActiveDetailSelf(false);
        return true;
    });
}

void CharacterBudget::OnCreatureShowAvator(const View& view) {
    m_CharacterBufferedQueue.Walk([&](const CharacterDataBuffered& record) {
        Character* creature = FindChar(record.UniqueID);
        const auto object = Character::GetClientLogicObj(record.UniqueID);
        // Whoever is not admitted stays queued and is tested again on the next beat, for instance
        // when the player has come closer.
        if (!creature || !object || !view.Admits(*creature, *object)) return true;
        if (creature->IsSpecialObj()) {
            const Character* master = FindChar(object->GetTopMasterID());
            // A special object stays hidden as long as its top master is not rendered.
            if (master && master->BoundAvatar() && !master->BoundAvatar()->IsRenderEnable()) return true;
            // Objects to collect are exempt from the master's grade, as they have to be seen
            // whatever he shows.
            if (!creature->IsCollectObj() && !IsCharacterIsActiveDetailSelf(creature)) return true;
        }
        m_CharacterBufferedQueue.Remove(record.UniqueID);
        // It may have changed its form meanwhile.
        creature->CharacterUpdateAvator(object->GetModelID() > 0 ? object->GetModelID() : record.ModelID, false);
        return true;
    });
}

// Gathers the ids first and takes the models afterwards, so the queues and the list of shown
// players do not change while it is still deciding.
void CharacterBudget::CheckDefineModel(const View& view) {
    HelperCheckDefineModel.clear();
    for (const Character* character : CharacterManager::Instance().GetCharacters()) {
        if (!character->IsMonster() || character->GetModelID() == 0) continue;
        if (const auto object = character->GetLogicObj(); object && !view.Admits(*character, *object))
            HelperCheckDefineModel.push_back(character->GetUniqueID());
    }
    if (!view.showsAllPlayers && m_CharacterShowQueue.size() > view.players) {
        RankShownPlayers(view);
        const auto& ranked = m_SortedCharacterDistanceList;
        // The ranking goes from near to far, so with a limit of 10 and 12 ranked players those at
        // 10 and 11 lose their models. The target stands first and is kept as long as the limit is
        // at least 1.
        for (std::size_t i = view.players; i < ranked.size(); ++i)
            HelperCheckDefineModel.push_back(ranked[i].character->GetUniqueID());
    }
    // The nearest of them is queued last, and so is the first to get its model back.
    for (std::size_t i = HelperCheckDefineModel.size(); i-- > 0;)
        if (Character* character = FindChar(HelperCheckDefineModel[i])) TakeModel(*character);
}

// The character itself stays on the map; it only goes back to waiting for a model.
void CharacterBudget::TakeModel(Character& character) {
    // Has to be made before the model is set to 0, because it keeps the old model as a fallback.
    // Its end time stays 0, so there is no delay once there is room again.
    const CharacterDataBuffered record{character.GetUniqueID(), character.GetModelID(), character.GetCharType()};
    (character.IsPlayer() ? m_CharacterBufferedPlayerQueue : m_CharacterBufferedQueue).Add(record);
    std::erase(m_CharacterShowQueue, record.UniqueID);
    character.CharacterUpdateAvator(0, character.IsPlayer());
}

void CharacterBudget::SupplementCreatureData(const View& view) {
    const CharacterManager& characters = CharacterManager::Instance();
    int room = characters.GetMonsterViewCount() - characters.GetNearMonsterCount();
    // Noted before the walk, since room shrinks there. Only a map that was full to begin with
    // calls for a swap; one filled up just now can wait for the next round.
    const bool isFull = room <= 0;
    m_CharacterBufferedNotCreatureQueue.Walk([&](const CharacterDataBuffered& record) {
        // No crowd hides the player's own, who may have come before him, or his target.
        const bool isHis = record.TopMasterUniqueID == view.playerID || record.UniqueID == view.targetID;
        if (room <= 0 && !isHis) return true;
        // Those that wait for their master use up no room, or they would keep all before them waiting.
        if (const Character* master = FindChar(record.TopMasterUniqueID); master && master->GetModelID() == 0)
            return true;
        m_CharacterBufferedNotCreatureQueue.Remove(record.UniqueID);
        CreateCreateeureDefaultModelBody(record);
        // The player's own creatures and his target count too, so room can fall below zero.
        --room;
        return true;
    });
    // With a limit of 30 and 30 near monsters, room is 0 and a far one is exchanged. With 31, or
    // after one of the player's own has been added, it is negative, so a far one goes without a
    // replacement and the number sinks by one.
    if (isFull) SwapFarCreature(view, room == 0);
}

// Sends one shown monster back to the queue for characters if a waiting one is nearer. When
// nothing is to replace it, the waiting one serves only as the measure for who is too far.
void CharacterBudget::SwapFarCreature(const View& view, bool isReplaced) {
    std::optional<CharacterDataBuffered> nearest;
    float least = std::numeric_limits<float>::max();
    m_CharacterBufferedNotCreatureQueue.Walk([&](const CharacterDataBuffered& record) {
        const auto monster = LogicObjects().GetClientMonster(record.UniqueID);
        if (!monster) return true;
        // A waiting monster has no character, so its place comes from the logic object. One that
        // is seen from any distance counts as 0, and as nothing can be nearer, the walk ends with
        // it.
        const float distance =
            IgnoreCheckDistance(*monster) ? 0 : SqrDistance(view.centre, ToVec3(StageWorld::WhereIs(*monster)));
        if (distance < least) {
            least = distance;
            nearest = record;
        }
        return least > 0;
    });
    if (!nearest) return;

    const auto& shown = CharacterManager::Instance().GetNearMonsterList();
    // Takes the first match in the order of the list, which need not be the farthest. The target,
    // the player's own monsters and those seen from any distance are not given up.
    const auto far = std::ranges::find_if(shown, [&](std::uint32_t id) {
        const Character* character = FindChar(id);
        const auto monster = LogicObjects().GetClientMonster(id);
        return character && monster && id != view.targetID && monster->GetTopMasterID() != view.playerID &&
               view.SqrDistanceTo(*character) > least && !IgnoreCheckDistance(*monster);
    });
    if (far == shown.end()) return;
    const auto monster = LogicObjects().GetClientMonster(*far);
    // Copies the id, because Remove destroys the character and the list that far points into may
    // change with it.
    const CharacterDataBuffered record{*far, monster->GetModelID(), CCHAR_MONSTER, monster->GetTopMasterID()};
    // Only its character knows whether something has stopped it on its way.
    monster->OnMoveTo(FindChar(*far)->IsArrived() ? ClientLogic::POS() : monster->GetMovingInfo().DestPos,
                      monster->GetPos());
    // The stop or destination above had to be passed on first, as the character that knows it is
    // gone after this. Adding comes after removing, for Remove would clear the new record out of
    // the queue again.
    Remove(record.UniqueID);
    m_CharacterBufferedNotCreatureQueue.Add(record);
    // The successful removal confirms that the record was still waiting, so no second character is
    // made for it.
    if (isReplaced && m_CharacterBufferedNotCreatureQueue.Remove(nearest->UniqueID))
        CreateCreateeureDefaultModelBody(*nearest);
}

// Other players with both a model and an avatar get in, so callers may use the avatar without
// checking it. The result holds until the next call, which fills the same list.
void CharacterBudget::RankShownPlayers(const View& view) {
    auto& ranked = m_SortedCharacterDistanceList;
    ranked.clear();
    for (Character* character : CharacterManager::Instance().GetCharacters())
        if (character->IsOthersPlayer() && character->GetModelID() != 0 && character->BoundAvatar())
            ranked.push_back({character->GetUniqueID() == view.targetID ? -1 : view.SqrDistanceTo(*character),
                              ranked.size(), character});
    // The order of entry settles equal distances; otherwise players at the same distance could
    // change places from one ranking to the next.
    std::ranges::sort(ranked, {}, [](const Ranked& player) { return std::pair(player.distance, player.order); });
}

// Gives the details of their own to players whom OnPlayerShowAvator has started without them.
void CharacterBudget::UpdatePlayerDistEffect(const View& view) {
    const CharacterManager& characters = CharacterManager::Instance();
    const auto near = static_cast<float>(characters.GetHighQualityDist());
    for (const Character* character : characters.GetCharacters())
        if (character->IsOthersPlayer() && character->GetModelID() != 0 && character->BoundAvatar())
            character->BoundAvatar()->ActiveDetailSelf(view.SqrDistanceTo(*character) < near);
}

void CharacterBudget::UpdatePlayerPlayerEffect(const View& view) {
    const CharacterManager& characters = CharacterManager::Instance();
    const int detailed = characters.GetHighQualityAmount(), mounted = characters.GetDynamicHighQualityAmount();
    // With enough room for all there is nothing to do, unless somebody was switched off before:
    // then one more pass is needed to switch him on again.
    if (!m_HaveDisable && std::min(detailed, mounted) >= characters.GetNearPlayerCount()) return;
    RankShownPlayers(view);
    int rank = 0;
    for (const Ranked& player : m_SortedCharacterDistanceList) {
        // With limits of 5 and 3, ranks 0 to 2 get both kinds of detail, ranks 3 and 4 only the
        // first, and the rest neither.
        player.character->BoundAvatar()->ActiveDetail(rank < detailed);
        player.character->BoundAvatar()->ActiveOtherDetail(rank < mounted);
        ++rank;
    }
    // After the loop rank is the number of players. With limits of 5 and 3, four players leave one
    // without the second kind, so the flag is set; three leave it cleared.
    m_HaveDisable = rank > std::min(detailed, mounted);
}

} // namespace Client
