/*
 * Chooses whom and where a skill aims. SkillTarget reads the kind of selection from the skill's
 * row and fills the cached SkillInstance: with a bare point ahead, with the target the owner
 * already has, or with the winner of a search. The search runs through DoFindTarget and
 * FindTarget, where Candidate weighs one character against the best so far, and its result is
 * handed to the combat logic as the new target. NextTarget settles the same question for a waiting
 * press, by id alone.
 */
#include "logic/support/Debug.h"
#include "presentation/combat/CharacterCombatLogic.h"
#include "presentation/combat/CharacterUseSkillLogic.h"
#include "presentation/stages/WorldAccess.h"

namespace Client {

using base::Vec3;

namespace {

// The whole width, so a target may stand up to 45 degrees to either side.
constexpr float SectorAhead = 90; // degrees

/// Values of "TargetSelectType". The last three choose as the normal one does.
enum TargetSelect { None, NoTarge, SelectNormal, GuiYingDaJi, JianYu, ScanRadius };

// Holds borrowed pointers for the length of one search. In a candidate that has won both are set,
// as FindTarget refuses one without an object before it compares.
struct Candidate {
    Character* character = nullptr;
    const ClientLogic::ClientLogicObj* object = nullptr;
    float distance = 0; // to its edge

    /// None for players, and without a row.
    std::optional<int> Rank() const {
        if (!object->IsMonster()) return {};
        const auto& row = static_cast<const ClientLogic::ClientMonster*>(object)->GetConfig();
        return row ? std::optional<int>(row->GetByte("Rank", 0)) : std::nullopt;
    }

    // A player beats a monster whatever their state. Within one kind, less health or a smaller
    // distance is enough by itself: a monster with 300 health at 6 replaces one with 500 at 4.
    // Rank is asked only about one that is neither weaker nor nearer, and a missing rank on either
    // side leaves the best as it is.
    bool Replaces(const Candidate& best) const {
        if (!best.character || (character->IsPlayer() && !best.character->IsPlayer())) return true;
        if (character->IsMonster() && best.character->IsPlayer()) return false;
        if (object->GetCurHP() < best.object->GetCurHP() || distance < best.distance) return true;
        if (object->GetTemplateID() == best.object->GetTemplateID()) return false; // of one rank
        const auto rank = Rank(), bestRank = best.Rank();
        return rank && bestRank && *rank > *bestRank;
    }
};

// Holds for the two choosy values only: 0 would be treated like NO_ENEMIES, so callers ask
// IsChoosy first.
bool Admits(int skill_friend, bool isEnemy) {
    return isEnemy == (skill_friend == CharacterUseSkillLogic::ENEMIES_ONLY);
}
/// Sectors and aims lie along the ground, also where the stick slants with the camera. A level way stays as it is.
Vec3 AlongGround(Vec3 way) { return way.y == 0 ? way : Horizontal(way).Normalized(); }
/// Whether the target stands in the sector that is searched first.
bool IsAhead(const Character& owner, Vec3 direction, const Character& target) {
    const Vec3 way = target.GetPosition(true) - owner.GetPosition(true);
    return Angle(AlongGround(direction), Horizontal(way)) <= SectorAhead / 2;
}
bool IsChoosy(int skill_friend) {
    return skill_friend == CharacterUseSkillLogic::ENEMIES_ONLY || skill_friend == CharacterUseSkillLogic::NO_ENEMIES;
}

} // namespace

void SkillInstance::Init(std::uint32_t skill_id) {
    constexpr float LeastDistance = 5;
    SkillID = skill_id;
    SkillTemplateConf = Config().GetSkillTemplateConfBySkillID(skill_id);
    SkillConf = Config().GetSkillConf(skill_id);
    const int hundredths = SkillConf ? SkillConf->GetInt("NoTargetDist", 0) : 0;
    NoTargetDis = std::max(static_cast<float>(hundredths) * 0.01f, LeastDistance);
    if (!SkillTemplateConf) return ClientLogic::Debug::LogWarningFormat("SkillBase 找不到配置,{0}", skill_id);
    ScanTargetDistance = SkillTemplateConf->GetFloat("FindDis", LeastDistance);
    const int busy = SkillTemplateConf->GetInt("BusyFPS", 0) + SkillTemplateConf->GetInt("ClientFixBusyFPS", 0);
    FrozenTime = static_cast<float>(busy) * 0.001f;
}

// The rows are looked up at the first request for an id, and a lookup that found nothing is kept
// as well. References stay valid while other skills are added, since an unordered_map doesn't move
// its elements.
SkillInstance& CharacterUseSkillLogic::GetSkillInstance(std::uint32_t skill_id) {
    const auto [entry, isNew] = m_SkillCollection.try_emplace(skill_id);
    if (isNew) entry->second.Init(skill_id);
    return entry->second;
}

// On 1 the instance keeps the result of its earlier selection. Otherwise target and point are
// cleared first, so None answers 0 with both empty.
int CharacterUseSkillLogic::SkillTarget(std::uint32_t /*skill_id*/, SkillInstance& ins) {
    const int type = ins.SkillTemplateConf ? ins.SkillTemplateConf->GetInt("TargetSelectType", -1) : -1;
    if (type < None || type > ScanRadius) return 1;
    ins.FirstTarget = nullptr;
    ins.TargetPos = {};
    if (type == NoTarge) TargetSelect_NoTarge(ins);
    if (type >= SelectNormal) TargetSelect_SelectNormal(ins);
    return 0;
}

void CharacterUseSkillLogic::TargetSelect_NoTarge(SkillInstance& ins) const {
    const Vec3 stick = Command().GetMotionDirection();
    // Without a stick direction the owner's facing decides. The levelled way keeps the point at
    // the owner's own height.
    const Vec3 ahead = AlongGround(stick == Vec3::Zero ? m_Owner.GetForward() : stick);
    ins.TargetPos = m_Owner.GetPosition(true) + ahead * ins.NoTargetDis;
}

void CharacterUseSkillLogic::TargetSelect_SelectNormal(SkillInstance& ins) {
    const int friendly = ins.SkillTemplateConf->GetInt("TargetFriendly", 0);
    const Vec3 stick = Command().GetMotionDirection();
    const bool isSteered = stick != Vec3::Zero;
    const auto object = m_Owner.GetClientLogicObj();
    Character* present = object && !isSteered ? FindChar(object->GetMainTargetID()) : nullptr;
    // The wish to reselect is taken first, so this selection spends it even when there is no
    // present target to pass over. Distance isn't asked: a target that is kept may stand beyond
    // ScanTargetDistance.
    if (!std::exchange(m_ReselectTarget, false) && present && !present->IsDie() &&
        CheckSkillTargetFriend(m_Owner, present, friendly)) {
        ins.FirstTarget = present;
    } else {
        ins.FirstTarget = DoFindTarget(m_Owner, isSteered ? stick : m_Owner.GetForward(), ins.ScanTargetDistance,
                                       friendly, isSteered);
        // Whoever stands finds himself as he looks all around.
        if (!ins.FirstTarget && isSteered && friendly == NO_ENEMIES) ins.FirstTarget = &m_Owner;
        // A search without result is passed on too, as the invalid id, so that the old target
        // isn't left standing.
        SetCurrentSkillTarget(ins.FirstTarget ? ins.FirstTarget->GetUniqueID() : INVALID_ID);
    }
    if (ins.FirstTarget)
        ins.TargetPos = ins.FirstTarget->GetPosition(true);
    else
        TargetSelect_NoTarge(ins);
}

// The one named by the press goes first. After him comes the one of the last blow, and only if
// that one still fits may the target chosen since take his place. To fit is to be alive and
// admitted by the waiting skill's TargetFriendly.
std::uint32_t CharacterUseSkillLogic::NextTarget() {
    const auto skill = Config().GetSkillTemplateConfBySkillID(m_NextSkillID);
    if (!skill) return INVALID_ID;
    const int friendly = skill->GetInt("TargetFriendly", 0);
    const auto fits = [&](const Character* target) {
        return target && !target->IsDie() && CheckSkillTargetFriend(m_Owner, target, friendly);
    };
    if (fits(FindChar(nextTargetID_))) return nextTargetID_;
    const Character* attacked = FindChar(m_Owner.CombatLogic().GetAttacker()); // by the last blow that was answered
    if (!fits(attacked)) return INVALID_ID;
    // The next blow goes at the same one, unless the player steers at another.
    const Vec3 stick = Command().GetMotionDirection();
    // Steering alone doesn't drop the last one: with the stick 60 degrees off him and nobody
    // suitable in its sector, he is kept.
    if (stick != Vec3::Zero && !IsAhead(m_Owner, stick, *attacked) &&
        DoFindTarget(m_Owner, stick, GetSkillInstance(m_NextSkillID).ScanTargetDistance, friendly, true))
        return INVALID_ID;
    // The player may have chosen another one since that blow.
    const Character* chosen = FindChar(m_Owner.CombatLogic().GetCurrentTargetID());
    // A friendly skill may have made the owner his own target, which mustn't draw the next blow
    // away from the other.
    return (fits(chosen) && chosen != &m_Owner ? chosen : attacked)->GetUniqueID();
}

void CharacterUseSkillLogic::SetCurrentSkillTarget(std::uint32_t targetID) {
    m_Owner.CombatLogic().SetTargetID(targetID);
}

Character* CharacterUseSkillLogic::DoFindTarget(Character& owner, Vec3 direction, float radius, int is_friend,
                                                bool only_forward) {
    Character* ahead = FindTarget(owner, direction, radius, SectorAhead, is_friend);
    return ahead || only_forward ? ahead : FindTarget(owner, direction, radius, 360, is_friend);
}

Character* CharacterUseSkillLogic::FindTarget(Character& owner, Vec3 direction, float radius, float scan_angle,
                                              int is_friend) {
    const Vec3 centre = owner.GetPosition(true), ahead = AlongGround(direction).Normalized();
    const bool isSector = scan_angle < 360;
    // Half the angle lies on each side: 90 degrees give the cosine of 45, about 0.707, and whoever
    // has a smaller one is outside.
    const float leastCosine = std::cos(scan_angle / 2 * base::DegToRad);
    Candidate best;
    // What the character knows itself is asked first: most are out of reach.
    for (Character* character : CharacterManager::Instance().GetCharacters()) {
        const Vec3 place = character->GetPosition(true), way = Horizontal(place - centre);
        // Reach is measured to the edge: with a radius of 5, somebody of shape 1 whose centre is 6
        // away is just included.
        const float length = way.Length(), distance = length - character->GetShape();
        if (distance > radius || character->IsDie() || character->IsSpecialObj()) continue;
        // At length 0 there is no direction to divide out, so the cosine counts as 0. In the 90
        // degree sector that shuts out the owner himself and whoever stands on his spot; the full
        // circle skips this test and can find them.
        if (isSector && (length > 0 ? Dot(ahead, way) / length : 0) < leastCosine) continue;
        const Candidate candidate{character, character->GetClientLogicObj().Get(), distance};
        // The object has to be checked before Replaces, which reads it. The friend test comes
        // last, so it is asked only about one who would win, and a refusal leaves the best
        // unchanged.
        if (candidate.object && !candidate.object->GetBaseInfo()->GetCombatStatus(STATUS_UNTARGETABLE) &&
            candidate.Replaces(best) && CheckSkillTargetFriend(owner, character, is_friend))
            best = candidate;
    }
    return best.character;
}

// Enmity is asked only when there is a target and the skill is choosy.
bool CharacterUseSkillLogic::CheckSkillTargetFriend(const Character& owner_char, const Character* target_char_null,
                                                    int skill_friend) {
    return !target_char_null || !IsChoosy(skill_friend) ||
           Admits(skill_friend, owner_char.CombatLogic().IsEnemy(target_char_null));
}

// The same rule, with enmity taken from IsEnemyByCampConf.
bool CharacterUseSkillLogic::CheckSkillTargetFriendByCampConf(const Character& owner_char,
                                                              const Character* target_char_null, int skill_friend) {
    return !target_char_null || !IsChoosy(skill_friend) ||
           Admits(skill_friend, owner_char.CombatLogic().IsEnemyByCampConf(target_char_null));
}

} // namespace Client
