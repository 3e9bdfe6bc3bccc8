/*
 * Puts together the building blocks of the fighters' scripts: messages to the level, quick-time
 * events for the main player, and a round of states that lead into each other. A transition makes
 * sure of a target and then tries a skill; the answer of TryUseSkill is handed up as a bool, so
 * that callers can chain attempts with ||. OnStart has to add the states before StartBehaviour
 * changes to one of them by name.
 */
#include "world/content/ai/FightRules.h"

#include "base/Random.h"
#include "common/framework/EventManager.h"
#include "common/framework/Man.h"
#include "world/ai/RoleBahaviourController.h"
#include "world/qte/RoleQTE.h"
#include "world/roles/RoleBaseConfig.h"
#include "world/roles/RoleDataElement.h"
#include "world/roles/RoleManager.h"
#include "world/skills/RoleSkill.h"

void SendLevelMessage(std::string_view message) {
    if (!message.empty() && message != "0") Man::Event().Send(message);
}

void TellSceneObject(int id, const char* command, std::optional<bool> value) {
    base::VariantList arguments{id, std::string(command)};
    if (value) arguments.emplace_back(*value);
    Man::Event().Send(EventDefine::SceneObject, std::move(arguments));
}

void PlayQteAgainst(Role& boss, int id) {
    if (MainPlayer* player = Man::Roles()->Current(); player && id != 0) player->QTE()->PlayQte(id, &boss);
}

void PlayQteByJob(Role& boss, const std::vector<int>& ids) {
    if (const MainPlayer* player = Man::Roles()->Current())
        PlayQteAgainst(boss, EntryOf(ids, player->IsSecondJob() ? 0 : 1));
}

// Without a main player the answer is true and PlayQteAgainst then does nothing, so a boss doesn't
// wait for somebody who isn't there.
bool PlayerCanPlayQte() {
    const MainPlayer* player = Man::Roles()->Current();
    return !player || (!player->IsDead() && !player->QTE()->IsQting());
}

bool FightRules::StartBehaviour() {
    FindEnemyTarget();
    return AfterAttack();
}

void FightRules::InitTableSkills() {
    const RoleLocalData& row = *_role->Data().LocalDatas();
    InitSkill(row.SkillID);
    InitAttack(row.AttackID);
}

void FightRules::AddIdleAndFocus() {
    State<AiStateIdle>("idle", Bind(&FightRules::NoTargetState));
    State<AiStateFocusTarget>("focus", Bind(&FightRules::FocusState));
}

AiStateGoUseSkill& FightRules::AddSpell(std::string_view name) {
    return State<AiStateGoUseSkill>(name, {}, Bind(&FightRules::AfterAttack));
}

bool FightRules::TryRandomSkill(std::string_view state, const std::function<bool(int)>& isAllowed) {
    if (!_role->Skill()) return false;
    const std::vector<int>& ready = Skills().GetAvaiableSkill();
    const auto counts = [&](int id) { return !isAllowed || isAllowed(id); };
    const int count = static_cast<int>(std::ranges::count_if(ready, counts));
    if (count == 0) return false;
    // Draws which allowed skill to take, and counts down to it. With 11, 12 and 13 ready and 12
    // not allowed, count is 2: a draw of 1 passes over 11 and takes 13. This needs a Range that
    // leaves out its upper bound, and an isAllowed that answers alike in both passes.
    int skipped = base::Random::Range(0, count);
    return TryUseSkill(*std::ranges::find_if(ready, [&](int id) { return counts(id) && skipped-- == 0; }), state);
}

bool FightRules::TryInOrder(const std::vector<int>& ids, std::string_view state) {
    // A skill that is cast at once may change the role's list.
    for (std::size_t i = 0; i < ids.size(); ++i)
        if (TryUseSkill(ids[i], state)) return true;
    return false;
}

bool FightRules::TryDefaultAttack() {
    return _role->Skill() && DefaultAttack() > 0 && TryUseSkill(DefaultAttack(), "spell");
}

void FollowRules::OnStart() {
    FightRules::OnStart();
    InitTableSkills();
    AddIdleAndFocus();
    AddSpell();
    const float followDis = _baseFightAIData->followDis;
    State<AiStateIdle>("idleAWhile", Bind(&FollowRules::IdleAWhile));
    State<AiStateRunToTarget>("follow", {}, Bind(&FightRules::AfterAttack), 0.9f * followDis, 1.1f * followDis);
}

bool FollowRules::StartBehaviour() {
    FindEnemyTarget();
    return HaveTarget() ? WaitAWhile() : ChangeState("idle");
}

bool FollowRules::WaitAWhile() {
    StartAWhileIdle();
    return ChangeState("idleAWhile");
}

bool FollowRules::TryFollow() {
    const BaseFightAIData& row = *_baseFightAIData;
    const float distance = CalculateTargetDisIgnoreTargetR(CurrentTarget());
    // With remoteFollowDis 8, followDis 3 and lostTargetDis 20 it tries a skill below 8, follows
    // from 8 up to 20, and does nothing from 20 on. A remoteFollowDis that reaches lostTargetDis
    // turns following off at every distance.
    if (row.remoteFollowDis >= row.lostTargetDis || distance < std::max(row.remoteFollowDis, row.followDis))
        return TrySpell();
    if (distance >= row.lostTargetDis) return false;
    if (!CanRun()) return TrySpell();
    // Has to be set before the wait, as IdleAWhile enters "follow" without naming a target.
    _controller->CurrentMoveTarget = CurrentTarget();
    return WaitAWhile();
}
