/*
 * Makes the choices of auto combat: which skill comes next, whom to strike, and whether to strike
 * now or walk closer. ChooseOpponent settles on a target through GetCurrentTarget, ChooseTarget
 * and the two searches, which leave out whomever IsPassedOver names. UseSkillAttackTarget feeds
 * this back: when Approach finds no way, the enemy enters noWayTo_ and the next choice avoids him.
 * former_ and standIn_ carry a target that was left for a moment from one choice to the next.
 */
#include "logic/modules/combat/CombatLogic.h"
#include "logic/modules/social/TeamLogic.h"
#include "presentation/combat/CharacterAutoCombatLogic.h"
#include "presentation/combat/CharacterSelectLogic.h"
#include "presentation/combat/CharacterUseSkillLogic.h"
#include "presentation/stages/WorldAccess.h"

#include <limits>

namespace Client {

using namespace ClientLogic;
using base::Vec3;
using Self = CharacterMainPlayerAutoCombatLogic;

namespace {

const CombatLogic& Combat() { return LogicModule<CombatLogic>(); }

/// A centre of zero limits nothing.
bool IsWithin(const Character& character, Vec3 centre, float radius) {
    return centre == Vec3::Zero || SqrDistance(character.GetPosition(true), centre) <= Square(radius);
}

bool IsLivingEnemy(const Character& player, const Character& other) {
    return !other.IsDie() &&
           CharacterUseSkillLogic::CheckSkillTargetFriend(player, &other, CharacterUseSkillLogic::ENEMIES_ONLY);
}

bool IsPlayersFollower(const ClientMonster& monster) {
    return FollowsMaster(monster.GetMonsterType()) && LogicObjects().GetClientPlayer(monster.GetTopMasterID());
}

/// Whether he turns back to an enemy whom he has left. Players are always worth the way.
bool IsWorthReturning(const Character& player, const Character& former) {
    constexpr float Detour = 7;
    const SkillSlotInfo* attack = Combat().GetSkillSlotBySkillPos(SP_SKILL1);
    const RowPtr skill = attack ? Config().GetSkillTemplateConfBySkillID(attack->SkillID) : RowPtr();
    // With a shape of 1 and a normal attack that reaches 3, he turns back to a monster up to 1 + 3
    // + 7 = 11 units away; without a skill row only the shape and the detour count.
    const float reach = former.GetShape() + (skill ? skill->GetFloat("MaxDist", 0) : 0);
    return former.IsPlayer() || IsWithin(former, player.GetPosition(true), reach + Detour);
}

} // namespace

bool Self::SkillCanUse(const SkillSlotInfo* slot, SKILL_POS pos) {
    if (!slot || !slot->CanUse() || CharacterUseSkillLogic::IsCD(slot->SkillID)) return false;
    if (pos == SP_COMMON_SKILL) return Combat().IsRuneEnergyPercentFull(1);
    return pos != SP_COMMON_BEGIN2 || Combat().IsRuneEnergyPercentFull(2);
}

bool Self::IsPassedOver(const Character& target) const {
    const auto object = target.GetClientLogicObj();
    return noWayTo_.contains(target.GetUniqueID()) ||
           (wantsTargetable_ && object && object->GetBaseInfo()->GetCombatStatus(STATUS_UNTARGETABLE));
}

std::optional<Self::SkillChoice> Self::JuageUseNextSkillFirst() const {
    const std::uint32_t next = player_.UseSkillLogic().GetNextSkillID();
    const RowPtr skill = next == INVALID_ID ? RowPtr() : Config().GetSkillTemplateConfBySkillID(next);
    if (!skill) return {};
    auto pos = static_cast<SKILL_POS>(skill->GetInt("Pos", -1));
    const SkillSlotInfo* second = Combat().GetSkillSlotBySkillPos(SP_COMMON_BEGIN2);
    // The row gives a skill in either of these two slots the same position. Without the correction
    // a skill from the second slot would be checked against the first slot and its demand for
    // energy.
    if (pos == SP_COMMON_SKILL && second && second->SkillID == next) pos = SP_COMMON_BEGIN2;
    if (!SkillCanUse(Combat().GetSkillSlotBySkillPos(pos), pos)) return {};
    return SkillChoice{pos, next};
}

std::optional<Self::SkillChoice> Self::GetSkillPos() const {
    constexpr int LastLevelBackwards = 60;
    const SkillSlotInfo* attack = Combat().GetSkillSlotBySkillPos(SP_SKILL1);
    if (!attack) return {};
    if (const auto waiting = JuageUseNextSkillFirst()) return waiting;
    const auto& order = CharacterManager::Instance().GetSkillPosList();
    const bool isForwards = LogicPlayer().GetLevel() > LastLevelBackwards;
    for (std::size_t i = 0; i < order.size(); ++i) {
        // Up to level 60 the list is read from its end: with three entries the indices are 2, 1,
        // 0, and from level 61 on 0, 1, 2. The first usable skill wins.
        const SKILL_POS pos = order[isForwards ? i : order.size() - 1 - i];
        const SkillSlotInfo* slot = Combat().GetSkillSlotBySkillPos(pos);
        if (SkillCanUse(slot, pos) && !Combat().IsCD(slot->RealSkillID)) return SkillChoice{pos, slot->SkillID};
    }
    // The normal attack is the fallback and isn't checked for a cooldown here, so a caller gets a
    // choice as soon as that slot exists.
    return SkillChoice{SP_SKILL1, attack->SkillID};
}

Character* Self::GetCurrentTarget() const {
    Character* target = FindChar(LogicPlayer().GetMainTargetID());
    return MayKeep(target) ? target : nullptr;
}

bool Self::MayKeep(const Character* target) const {
    const Vec3 anchor = Command().GetMainPlayerPosition();
    // Unlike in IsWithin, an anchor of zero refuses here, so without an anchor no target is kept
    // and ChooseTarget searches afresh each time.
    if (!target || anchor == Vec3::Zero || IsPassedOver(*target) || !IsLivingEnemy(player_, *target) ||
        target->IsForbidSelect())
        return false;
    const float edge = target->IsPlayer() ? 0 : target->GetShape(); // players may not lure him beyond the range
    return SqrDistance(target->GetPosition(true), anchor) < Square(m_MaxCombatRange + edge);
}

Character* Self::GetTargetPlayer(bool is_scan_player) const {
    const Vec3 anchor = Command().GetMainPlayerPosition();
    const auto inReach = [&](const Character* other) {
        return other && other->IsOthersPlayer() && IsLivingEnemy(player_, *other) && !IsPassedOver(*other) &&
               IsWithin(*other, anchor, m_MaxCombatRange);
    };
    const std::uint64_t team = LogicModule<TeamLogic>().GetPriorTeamID();
    for (const std::uint32_t id : Combat().GetHatredList()) {
        Character* other = FindChar(id);
        const auto object = LogicObjects().GetClientPlayer(id);
        const bool isMate = team != INVALID_ID && object && object->GetModelInfo().TeamID == team;
        if (inReach(other) && !isMate) return other;
    }
    if (!is_scan_player) return nullptr;
    for (const std::uint32_t id : CharacterManager::Instance().GetNearPlayerList())
        if (Character* other = FindChar(id); inReach(other) && !other->IsInTransimission()) return other;
    return nullptr;
}

Character* Self::GetTargetMonster() const {
    const MainPlayerCommand& command = Command();
    const Vec3 place = player_.GetPosition(true);
    const Vec3 centre = command.GetAutoCombatType() == AUTO_COMBAT_MOVE ? place : command.GetMainPlayerPosition();
    const auto* wanted = command.GetAutoCombatType() == AUTO_COMBAT_QUEST
                             ? Config().GetKillMonsterByQuestList(command.GetAutoQuest())
                             : nullptr;
    const auto fits = [&](const Character& other) {
        if (!other.IsMonster() || IsPassedOver(other) || !IsWithin(other, centre, m_MaxCombatRange + other.GetShape()))
            return false;
        const auto monster = other.GetClientMonster();
        return monster && IsLivingEnemy(player_, other) && !other.IsForbidSelect() && !IsPlayersFollower(*monster) &&
               (!wanted || wanted->empty() || std::ranges::count(*wanted, monster->GetTemplateID()) != 0);
    };

    for (const std::uint32_t id : Combat().GetHatredList())
        if (Character* other = FindChar(id); other && fits(*other)) return other;
    Character* nearest = nullptr;
    float least = std::numeric_limits<float>::max();
    for (Character* other : CharacterManager::Instance().GetCharacters()) {
        const float distance = SqrDistance(other->GetPosition(true), place);
        // Here the distance is taken from the player, while fits takes it from the centre, so both
        // must hold: with a range of 40, a small monster 35 from him but 60 from the anchor is
        // left out. The cheap tests stand before fits.
        if (distance >= least || distance > Square(m_MaxCombatRange + other->GetShape()) ||
            ObjMgr::IsClientObjID(other->GetUniqueID()) || !fits(*other))
            continue;
        least = distance;
        nearest = other;
    }
    return nearest;
}

Character* Self::ChooseOpponent(std::uint32_t now) {
    // Asked before wantsTargetable_ is set, so a target that has just become untargetable still
    // counts as present and can be kept in former_.
    Character* present = GetCurrentTarget();
    // Whoever is neither the former target nor the stand-in is the player's choice, unless a blow by hand has sought
    // him for a dead stand-in.
    const bool isOther = present != former_ && present != standIn_ && standIn_ && !standIn_->IsDie();
    const bool isChosen = player_.SelectLogic().TakeChoice();
    const bool isLost = former_ && (former_->IsDie() || noWayTo_.contains(former_->GetUniqueID()));
    if ((present && (isChosen || isOther)) || isLost) former_ = nullptr;
    wantsTargetable_ = true;
    const bool isWorthIt = former_ && IsWorthReturning(player_, *former_);
    // Say boss A becomes untargetable and guard B is chosen: A goes to former_, B to standIn_.
    // While A stays so, MayKeep refuses him and ChooseTarget holds on to B; as soon as A can be
    // targeted, he is taken again.
    Character* target = isWorthIt && MayKeep(former_.Get()) ? former_.Get() : ChooseTarget();
    wantsTargetable_ = false;
    // One who is too far off makes way for the next whom he leaves.
    if (!isWorthIt && present && target && target != present) former_ = present;
    if (!target) target = ChooseTarget(); // nobody else is left
    if (!target && !noWayTo_.empty()) {
        // The list is emptied just for this search and then restored with its ticks, so an enemy
        // without a way is taken as a last resort but stays marked.
        const auto passedOver = std::exchange(noWayTo_, {});
        target = ChooseTarget();
        noWayTo_ = passedOver;
    }
    constexpr std::uint32_t LatestAnswer = 2'000; // until then the server may still name the stand-in
    if (target != former_) {
        standIn_ = target;
        standInTick_ = now;
    } else if (now - standInTick_ >= LatestAnswer) {
        former_ = nullptr;
    }
    return target;
}

bool Self::UseSkillAttackTarget(SKILL_POS skill_pos, std::uint32_t skill_id, Character* target) {
    constexpr int Patience = 5; // failures in a row, after which it looks for a better place
    if (!World() || !target || target == &player_ || !target->GetClientLogicObj()) return false;
    const RowPtr skill = Config().GetSkillTemplateConfBySkillID(skill_id);
    const float reach = skill ? skill->GetFloat("MaxDist", 0) : 0;
    const Vec3 place = target->GetPosition(true);

    if (SqrDistance(player_.GetPosition(true), place) > Square(reach + target->GetShape())) {
        // A new route is worth planning when the target has gone further than the skill reaches:
        // with a reach of 3, a step of 2 (4 against 9) lets him walk on, one of 4 (16) doesn't.
        const bool hasMoved =
            m_TargetLastPostion != Vec3::Zero && SqrDistance(place, m_TargetLastPostion) > Square(reach);
        if (!hasMoved && !player_.IsArrived()) return true;
        m_TargetLastPostion = place;
        Approach(*target);
        return true;
    }
    m_TargetLastPostion = {};
    // A skill that isn't meant for enemies goes out without a target ID.
    const bool isAimed = !skill || skill->GetInt("TargetFriendly", 0) == CharacterUseSkillLogic::ENEMIES_ONLY;
    if (Command().UseAttack(skill_pos, isAimed ? target->GetUniqueID() : INVALID_ID, false)) {
        m_UseSkillFail = 0;
    } else if (++m_UseSkillFail >= Patience && player_.IsArrived() && World()) {
        // The count also rises while he walks, since the increment stands first; from the fifth
        // failure on he goes nearer as soon as he stands.
        m_UseSkillFail = 0;
        Approach(*target);
    }
    return true;
}

} // namespace Client
