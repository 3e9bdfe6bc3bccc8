/*
 * Turns a press on a skill into a request to the server and later matches casts with those
 * requests. Press checks the state, resolves the real skill and its target, and hands over to
 * DoUseSkill, which sends the request and notes in asked_ the journey it belongs to. A press that
 * comes too early can be recorded, one at a time, and OnCharacterSpellEnd sends it when the
 * running cast is over. TakeAnswer uses up the notes in asked_ in the order they were made.
 */
#include "presentation/combat/CharacterUseSkillLogic.h"

#include "common/geometry/ClientTools.h"
#include "logic/modules/combat/CDLogic.h"
#include "logic/modules/combat/CombatLogic.h"
#include "logic/support/Debug.h"
#include "presentation/combat/CharacterCombatLogic.h"
#include "presentation/stages/WorldAccess.h"

namespace Client {

using base::Vec3;
using ClientLogic::CDLogic;
using ClientLogic::CombatLogic;
using ClientLogic::RowPtr;

namespace {
/// Skills that name each other as the one to approach with would never end.
constexpr int LongestChain = 8;
} // namespace

CharacterUseSkillLogic::CharacterUseSkillLogic(Character& owner) : CharacterObjLogic(owner) {
    Subscribe(CHARACTGER_EVENT::CHARACTER_END_SPELL, &CharacterUseSkillLogic::OnCharacterSpellEnd);
    Subscribe(CHARACTGER_EVENT::CHARACTER_CLEAR_RECORD_SKILL, &CharacterUseSkillLogic::ClearDelaySkillInfo);
}

bool CharacterUseSkillLogic::Init() {
    m_Busy = m_Total = Windows();
    return true;
}

void CharacterUseSkillLogic::CleanUp() {
    m_ReselectTarget = false;
    for (Windows* windows : {&m_Busy, &m_Total})
        for (Window& window : *windows) window.timer.CleanUp();
    ClearDelaySkillInfo();
    asked_.clear();
    m_SkillCollection.clear();
}

// Replaces the whole window, so nothing of an earlier timer remains. An index out of range is
// ignored here, but counts as open in IsOpen.
void CharacterUseSkillLogic::Open(Windows& windows, std::uint32_t duration, int index) {
    if (index >= 0 && index < TimerNum) base::At(windows, index) = {{}, duration};
}

bool CharacterUseSkillLogic::IsOpen(const Windows& windows, int index) {
    if (index < 0 || index >= TimerNum) return true;
    // Asked on a copy, so that looking never changes the stored timer.
    Window window = base::At(windows, index);
    return !window.timer.IsTimeout(ClientLogic::TimeAPI::GetTick(), window.duration, false);
}

// With force the busy and cooldown checks are skipped, nothing is recorded and no approach skill
// is used. The depth counts the approach skills already followed.
bool CharacterUseSkillLogic::Press(std::uint32_t input, std::uint32_t target_id, bool force, bool needRecord,
                                   int depth) {
    if (m_Owner.IsAnimationForbidInput()) return false;
    if (!force && (IsBusyTick(0) || IsCD(input))) {
        // Records the skill as pressed, not the resolved one, so GetRealSkillID decides anew when
        // it is sent.
        if (needRecord && JudgeNeedRecordSkill(input)) SetDelaySkillInfo(input, target_id, false);
        return false;
    }
    if (!CanUseSkill(input)) return false;
    const std::uint32_t skill_id = GetRealSkillID(input);
    if (skill_id == INVALID_ID) return false;
    SkillInstance skill = GetSkillInstance(skill_id); // a copy: scripts hear of a new target, and may press again
    if (!skill.SkillTemplateConf || !skill.SkillConf) return false;

    Character* target = FindChar(target_id);
    Vec3 point;
    // Only a press without a target lets SkillTarget choose one; its results are used only when it
    // returns 0.
    if (target_id == INVALID_ID && SkillTarget(skill_id, skill) == 0) {
        target = skill.FirstTarget.Get();
        point = skill.TargetPos;
        if (target) target_id = target->GetUniqueID();
    }
    if (!CheckSkillTargetFriend(m_Owner, target, skill.SkillTemplateConf->GetInt("TargetFriendly", 0))) return false;
    float reach = skill.SkillTemplateConf->GetFloat("MaxDist", 0);
    if (target && target->IsMonster()) {
        point = target->GetPosition(true);
        reach += target->GetShape();
    }
    // A point still at zero counts as no distance. For a monster the reach includes its shape:
    // with a MaxDist of 5 and a shape of 2 the limit is 49, so a squared distance of 50 calls for
    // the approach skill.
    const float distance = point == Vec3::Zero ? 0 : SqrDistance(point, m_Owner.GetPosition(true));
    const std::uint32_t approach = skill.SkillConf->GetSubUINT("Option", "[链式前置技能]", INVALID_ID);
    if (!force && approach != INVALID_ID && target && distance >= Square(reach)) {
        // From depth 0 at most eight approach skills follow. They are neither forced nor recorded,
        // and their result isn't passed on.
        if (depth < LongestChain) Press(approach, target_id, false, false, depth + 1);
        return true;
    }
    // A skill with a form id goes out even if it isn't among the active ones.
    const bool isOfForm = skill.SkillConf->GetSubUINT("Option", "[形态ID]", INVALID_ID) != INVALID_ID;
    return DoUseSkill(target_id, skill_id, point, isOfForm);
}

// Off a server map nothing is sent and the use counts as done. The request carries only x and z of
// the place, without the height.
bool CharacterUseSkillLogic::DoUseSkill(std::uint32_t target_id, std::uint32_t skill_id, Vec3 pos,
                                        bool ingoreActiveCheck) {
    if (!Config().GetSkillTemplateConfBySkillID(skill_id)) return false;
    if (!IsServerMap()) return true;
    auto& combat = LogicModule<CombatLogic>();
    if (!ingoreActiveCheck && !combat.IsActiveSkill(skill_id)) return false;
    combat.UseSkill_Request(skill_id, target_id, {pos.x, pos.z},
                            Common::ClientTools::ConvertClientAngle(m_Owner.GetEulerAngles().y));
    constexpr std::size_t MostOnTheWay = 4; // the rest was refused
    if (asked_.size() == MostOnTheWay) asked_.erase(asked_.begin());
    // A recorded press keeps the journey on which it was made; any other gets the present one.
    asked_.push_back({pressedOn_.value_or(PresentJourney())});
    if (!combat.IsCD(skill_id)) StartClientCD(skill_id); // the server mostly refuses a skill that still cools
    return true;
}

unsigned CharacterUseSkillLogic::PresentJourney() { return World() ? World()->GetRouteManager().JourneyNumber() : 0; }

// Requests made before the matching one are dropped with it. With journeys 4, 4, 5 noted and 5
// present, all three go and the answer is true. With 6 present only the first goes, and during a
// journey the answer is false. Outside a journey it is true in either case.
bool CharacterUseSkillLogic::TakeAnswer() {
    constexpr std::uint32_t Patience = 3'000; // the server doesn't tell what it refuses
    const std::uint32_t now = ClientLogic::TimeAPI::GetTick();
    // Runs before the test for empty, so a cast that comes after all requests have expired is
    // treated as one nobody asked for.
    std::erase_if(asked_, [&](Request& request) { return request.since.IsTimeout(now, Patience, false); });
    const bool isJourney = World() && World()->GetRouteManager().IsJourney();
    // One that nobody asked for follows by itself on the last, or is a wish of the server's.
    if (asked_.empty()) return !isJourney || CheckIsLatSkill(m_Owner.CombatLogic().GetLastSpellSkillID());
    const auto ofNow = std::ranges::find(asked_, PresentJourney(), &Request::journey);
    const bool isOfNow = ofNow != asked_.end();
    asked_.erase(asked_.begin(), isOfNow ? ofNow + 1 : asked_.begin() + 1);
    return !isJourney || isOfNow;
}

// Gives the skill itself when its total window has closed, or at index 0 while the owner is busy.
// Otherwise the follow-up is looked up: at index 0 from the skill cast last, at another index from
// the pressed skill itself.
std::uint32_t CharacterUseSkillLogic::GetRealSkillID(std::uint32_t skill_id) const {
    const RowPtr skill = Config().GetSkillTemplateConfBySkillID(skill_id);
    if (!skill) return INVALID_ID;
    const int index = skill->GetSubDBC_Int("ClientOptionSet", "C_CLIENT_TIME_ID", 0);
    if ((index == 0 && IsBusyTick(0)) || !IsTotalTick(index)) return skill_id;
    return Config().LoadUseSkillID(skill_id, index != 0 ? skill_id : m_Owner.CombatLogic().GetLastSpellSkillID());
}

// The option in the skill's row outranks the state of the owner, and an owner without a logic
// object isn't held back.
bool CharacterUseSkillLogic::CanUseSkill(std::uint32_t skill_id) const {
    const RowPtr skill = Config().GetSkillConf(skill_id);
    if (skill && skill->GetSubDBC_BOOL("Option", "[忽略战斗状态]", false)) return true;
    const auto object = m_Owner.GetClientLogicObj();
    return !object || object->GetBaseInfo()->CanUseSkill();
}

bool CharacterUseSkillLogic::IsCD(std::uint32_t skill_id) {
    if (IsServerMap()) return LogicModule<CDLogic>().IsGlobalCD() || LogicModule<CombatLogic>().IsCD(skill_id);
    ClientLogic::Debug::LogError("单机下没实现");
    return false;
}

// IsCD sees this global cooldown too, so while it runs it holds back unforced presses of other
// skills as well.
void CharacterUseSkillLogic::StartClientCD(std::uint32_t /*skill_id*/) {
    constexpr int PublicCD = 300;
    if (!IsServerMap()) return;
    LogicModule<CDLogic>().SetGlobalCD(PublicCD);
    Com::Manager::UIEventManager::Raise(Com::Define::UI_EVENT_TYPE::UI_EVENT_SKILL_PUBLIC_CD, PublicCD);
}

// Only the common position and the usual ones, without the end value, are worth recording; an
// invalid skill gets -1.
bool CharacterUseSkillLogic::JudgeNeedRecordSkill(std::uint32_t use_skill_id) {
    using namespace ClientLogic;
    const SkillInfo& skill = LogicModule<CombatLogic>().GetSkill(use_skill_id);
    const int pos = skill.IsValid() ? skill.GetPos() : -1;
    return pos == SP_COMMON_SKILL || (pos >= SP_USUAL_SKILL_BEGIN && pos < SP_USUAL_SKILL_END);
}

// A newer press overwrites the one that waits. The journey is kept with it, as another may have
// begun by the time it is sent.
void CharacterUseSkillLogic::SetDelaySkillInfo(std::uint32_t use_skill_id, std::uint32_t target_obj_id, bool is_break) {
    m_NextSkillID = use_skill_id;
    nextTargetID_ = target_obj_id;
    nextPressedOn_ = PresentJourney();
    m_AllowBreakNextSkill = is_break;
    m_Owner.CombatLogic().SetAttacker(target_obj_id);
}

void CharacterUseSkillLogic::ClearDelaySkillInfo() {
    m_NextSkillID = nextTargetID_ = INVALID_ID;
    m_AllowBreakNextSkill = true;
}

// False as soon as one effect of the skill triggers another skill. A missing row or an empty
// effect list gives true.
bool CharacterUseSkillLogic::CheckIsLatSkill(std::uint32_t skillID) {
    const RowPtr skill = Config().GetSkillConf(skillID);
    return !skill || std::ranges::none_of(skill->GetDBCList("DoEffect"), [](const auto& entry) {
        const RowPtr effect = Config().GetEffectConf(Config().GetEffectID(entry.IntValue));
        return effect && effect->GetSubDBCByValueStr("BaseEffect", "BFF_TRIGGER_SKILL");
    });
}

void CharacterUseSkillLogic::OnCharacterSpellEnd() {
    // After a skill that triggers another the press goes on waiting, until a cast ends that
    // triggers none.
    if (m_NextSkillID == INVALID_ID || !CheckIsLatSkill(m_Owner.CombatLogic().GetLastSpellSkillID())) return;
    // Skill and target must be read before the record is cleared.
    const std::uint32_t skill = m_NextSkillID, target = NextTarget();
    ClearDelaySkillInfo(); // when it is refused it doesn't wait for yet another cast
    // Set only for this one press, so that DoUseSkill notes the old journey. Pressed on journey 4
    // and sent on 5, it is noted with 4, and TakeAnswer doesn't take it for a request of journey
    // 5. Without the reset later presses would be noted with 4 too.
    pressedOn_ = nextPressedOn_;
    Press(skill, target, true, true, 0);
    pressedOn_.reset();
}

} // namespace Client
