/*
 * Plays the server's fights on the stage: casts, pushes, holds, effects, deaths and cooldowns.
 * Each notice looks up the characters by object id and decides whether the action is worth
 * showing; if not, TakeUnseen only brings the object to where the server has it. What concerns the
 * main player also goes to the scripts as events. A death runs through NameKiller, whose answer
 * may come later, so the callbacks hold copies and OnPlayerDie numbers its deaths. Skill changes
 * also reach the role on a map of the client's own.
 */
#include "logic/modules/combat/CDLogic.h"
#include "logic/modules/combat/CombatLogic.h"
#include "logic/modules/player/BaseLogic.h"
#include "logic/protocol/combat/CombatMessages.h"
#include "logic/protocol/combat/SkillMessages.h"
#include "logic/protocol/player/PlayerMessages.h"
#include "platform/PelwinSdk.h"
#include "platform/SystemSetting.h"
#include "presentation/bridge/LogicGraphicInterface.h"
#include "presentation/bridge/Raise.h"
#include "presentation/characters/CharacterMoveLogic.h"
#include "presentation/combat/CharacterCombatLogic.h"
#include "presentation/combat/CharacterSelectLogic.h"
#include "presentation/stages/EventManager.h"
#include "presentation/stages/WorldAccess.h"
#include "world/battle/Battle.h"
#include "world/battle/ClientDamageManager.h"
#include "world/roles/Player.h"
#include "world/skills/PlayerSkill.h"

namespace Client {

using namespace ClientLogic;

namespace {

// Goes by the topmost master, so what a summoned object has summoned counts too. A character
// without a logic object belongs to nobody.
bool IsPlayersOwn(const Character& character) {
    const auto object = character.GetLogicObj();
    return object && object->GetTopMasterID() == LogicPlayer().GetObjID();
}

/// Whether it is worth showing what the character does.
bool IsOnShow(const Character& character) { return character.GetModelID() != 0 || IsPlayersOwn(character); }

/// Nothing of it shows, but whoever the server has moved is there, also one who has no figure yet.
void TakeUnseen(std::uint32_t obj_id, const POS& place, std::uint32_t skill_id = INVALID_ID) {
    // With a character the move is its own affair; what follows is for an object that the logic
    // client knows but the stage does not.
    if (Character* character = FindInWorld(obj_id)) return character->CombatLogic().TakeTo(place, skill_id);
    const auto object = LogicObjects().GetClientLogicObj(obj_id);
    // The main player is not displaced in this way, and the dead stay where they are.
    if (!object || !World() || object->IsMainPlayer() || object->IsDie()) return;
    // Whoever is within 0.1 of his destination counts as arrived: with 0.05 left to go he is no
    // longer under way, with 3 he is.
    const bool isUnderWay = StageWorld::WhereIs(*object).DistIsFar(object->GetMovingInfo().DestPos, 0.1f);
    // The last argument is true only if both hold: the object was still walking, and the skill is
    // one that is cast on the move.
    CharacterCombatLogic::Displace(object.Get(), place, isUnderWay && CharacterCombatLogic::IsMoveCast(skill_id));
}

// Drops the effects of everyone else. A character that is not found on a server map also counts as
// somebody else's.
void RaiseOwnEffect(UI_EVENT_TYPE event, std::uint32_t obj_id, std::uint64_t ins_id, std::uint16_t effect_id) {
    const Character* character = FindChar(obj_id);
    // On a map of the client's own the player has no character.
    const bool isOwn = IsServerMap() ? character && character->IsMainPlayer() : obj_id == LogicPlayer().GetObjID();
    if (isOwn) Raise(event, obj_id, ins_id, effect_id);
}

// Calls back for what the first list has and the second has not, so swapping the lists turns ended
// effects into begun ones. With the old list {3, 5} and the new one {5, 9}, old against new gives
// 3 and new against old gives 9.
template<class F>
void ForEachMissing(const EFFECT_ID_LIST& effects, const EFFECT_ID_LIST& others, F&& call) {
    // Entries with INVALID_ID are empty places and no effects. Find is taken to give a negative
    // index for an id that is not in the list.
    for (int i = 0; i < effects.GetSize(); ++i)
        if (const std::uint16_t id = effects.Get(i); id != INVALID_ID && others.Find(id) < 0) call(id);
}

void OnOneSkillSlotCDChange(std::uint8_t branch, int slot) {
    // Must come before the cast to a byte, or a number that is too large could wrap round to a
    // slot that exists.
    if (slot >= CombatLogic::SlotNum) return;
    const auto slot_pos = static_cast<std::uint8_t>(slot);
    // A slot without a cooldown item raises nothing.
    if (const CD* cd = LogicModule<CombatLogic>().FindCDItem(slot_pos))
        Raise(UI_EVENT_SKILL_CD_UPDATE, CombatLogic::GetMainPlayer_SKILL_POS_2_SLOT(branch, slot_pos),
              cd->GetLeftTime(), GetCDTotalTime(cd->ID));
}

// First raises one event for the whole bar, then one for each slot of the branch that has a
// cooldown, so the single slots have the last word.
void OnSkillBranchCDChange(std::uint8_t branch) {
    constexpr std::uint8_t WholeBar = 255;
    Raise(UI_EVENT_SKILL_CD_UPDATE, WholeBar, 1, 1);
    // The slots of the branches follow one another: position 2 of branch 0 is slot 2, and position
    // 2 of branch 1 is slot SP_NORMAL_SKILL_NUM + 2.
    for (int pos = SP_NORMAL_BEGIN; pos <= SP_NORMAL_SKILL_NUM; ++pos)
        OnOneSkillSlotCDChange(branch, branch * SP_NORMAL_SKILL_NUM + pos);
}

/// The kinds of killers; those up to the last role are players.
enum KillerType { LastRole = 2, KilledByMonster = 6, KilledByObject = 7 };

/// Finds out who has killed a player, and calls back with a name and a model: at once, when the server has answered, or
/// never. `param` is a player's sex, or the owner of a monster.
void NameKiller(std::uint8_t type, std::uint64_t attacker, std::uint8_t param,
                const std::function<void(const std::string& name, int model)>& tell) {
    // The inner callback captures by value and so holds its own copy of `tell` and the model. It
    // may run long after NameKiller has returned, when the references that this lambda uses are
    // gone.
    const auto ask = [&](std::uint64_t guid, int model) {
        LogicModule<BaseLogic>().RequestCharName(guid,
                                                 [=](std::uint64_t, const std::string& name) { tell(name, model); });
    };
    // For a player `attacker` is his guid, and the model comes from his role and sex. The model is
    // -1 if the row names none, and 0 if there is no row.
    if (type <= LastRole) {
        const RowPtr role = Config().GetClientRoleTemplateConf(type, param);
        return ask(attacker, role ? role->GetInt("ModelID", -1) : 0);
    }
    // For the other kinds `attacker` is the number of a row in the configuration. A type that is
    // neither monster nor object, such as 4, leaves the row empty, and nobody is called back.
    RowPtr row;
    if (type == KilledByMonster) row = Config().GetMonsterConf(static_cast<int>(attacker));
    if (type == KilledByObject) row = Config().GetSpecialObjConf(static_cast<int>(attacker));
    if (!row) return;
    if (type == KilledByMonster && param != INVALID_ID) return ask(param, row->GetInt("ModelID", 0));
    // Here the name is in the configuration, so the callback runs before NameKiller returns. A row
    // without a name gives an empty one.
    tell(std::string(row->GetString("Name").value_or("")), row->GetInt("ModelID", 0));
}

} // namespace

// Either plays the cast in full through OnCastSpell or, wherever it is not worth showing, hands
// only the new place to TakeUnseen. The branches that leave early must still do the latter, or the
// caster would stand where he was before the skill.
void LogicGraphicInterface::OnUseSkillResult(const PDUseSkillResult& input) {
    Character* caster = FindInWorld(input.CasterID);
    // What a special object casts is passed over altogether, its move included.
    if (caster && caster->IsSpecialObj()) return;
    if (!caster || !CharacterBudget::IsCharacterIsActiveDetail(caster))
        return TakeUnseen(input.CasterID, input.GotoPos, input.SkillID);
    if (Character* target = FindChar(input.TargetID)) {
        // Casts of the main player pass whatever the target looks like. Those of others are
        // dropped if neither side shows, or if the target is not among the characters kept in
        // detail.
        if (!caster->IsMainPlayer() &&
            ((!IsOnShow(*caster) && target->GetModelID() == 0) || !CharacterBudget::IsCharacterIsActiveDetail(target)))
            return TakeUnseen(input.CasterID, input.GotoPos, input.SkillID);
        // Both sides learn of each other before the cast is played.
        caster->CombatLogic().SetAttacker(input.TargetID);
        target->CombatLogic().SetBeAttacker(input.CasterID);
    }
    if (!IsOnShow(*caster)) return TakeUnseen(input.CasterID, input.GotoPos, input.SkillID);
    // Settled before the cast, so that the caster need not be touched again after it.
    const bool isOwn = caster->IsMainPlayer() || IsPlayersOwn(*caster);
    caster->CombatLogic().OnCastSpell(input.CasterID, input.TargetID, input.SkillID, input.TargetPos, input.GotoPos);
    if (isOwn)
        Raise(UI_EVENT_MAIN_PLAYER_USE_SKILL_RESULT, static_cast<int>(input.SkillID), static_cast<int>(input.TargetID));
}

void LogicGraphicInterface::OnBreakSkill(const PDBreakSkill& input) {
    if (!World()) return;
    // The caster may have no character; the scripts hear of the break all the same.
    if (Character* caster = FindChar(input.CasterID)) caster->CombatLogic().OnSpellBreak();
    Raise(UI_EVENT_SKILL_BREAK, static_cast<int>(input.SkillID), input.CasterID);
}

void LogicGraphicInterface::OnDieRewardSpread(const PDDieRewardSpread& input) {
    // The scripts tell old from new by position alone, so a list of another length would shift all
    // that follows.
    if (input.OldList.GetSize() != SP_USUAL_SKILL_NUM || input.NewList.GetSize() != SP_USUAL_SKILL_NUM) return;
    base::VariantList runes;
    // The old runes come first, then the new: the rune at place i is argument i before the death
    // and argument SP_USUAL_SKILL_NUM + i after it.
    for (const auto* list : {&input.OldList, &input.NewList})
        for (int i = 0; i < SP_USUAL_SKILL_NUM; ++i) runes.emplace_back(static_cast<int>((*list)[i]));
    DoLuaEventEx(UI_EVENT_MAIN_PLAYER_DIE_RUNE, runes);
}

/// What the player has learned counts at once, also in the middle of a dungeon.
static void UpdateLocalSkills() {
    // Only the role on a map of the client's own keeps local skills. On a server map the pointer
    // stays null and nothing happens.
    const MainPlayer* role = IsServerMap() ? nullptr : CurrentRole();
    if (auto* skills = role ? dynamic_cast<PlayerSkill*>(role->Skill()) : nullptr) skills->UpdateLocalSkill();
}

// The local skills come first, so that handlers of the event already find them renewed.
void LogicGraphicInterface::OnSkillChange(uint8_t /*pos*/, uint32_t skill_id) {
    UpdateLocalSkills();
    Raise(UI_EVENT_SKILL_UPDATE, skill_id);
}

void LogicGraphicInterface::OnSkillSlotChange(const PDSkillSlotChange& input, const SkillSlotInfo& old_slot_info) {
    UpdateLocalSkills();
    Raise(UI_EVENT_SKILL_SOLT_UPDATE, input.Slot);
    EventManager::Instance().SendEvent(base::ObjectRef(this), GLOBAL_EVENT_TYPE::PLAYER_SKILL_UPDATE);
    const auto now = static_cast<int>(input.Skill.RealSkillID), before = static_cast<int>(old_slot_info.RealSkillID);
    // Another rune in the slot shows as another real skill: from 1001 to 1002 the event carries
    // 1002, then 1001. A change that leaves the id alone raises only the events above.
    if (now != before) Raise(UI_EVENT_RUNE_USE, input.Slot, now, before);
}

// Here the event comes first, so its handlers still find the local skills as they were.
void LogicGraphicInterface::OnGetSkillSlots() {
    Raise(UI_EVENT_GET_SKILL_SLOTS);
    UpdateLocalSkills();
}

// From 30 to 45 the first event carries 30 and 45, and the second also the difference of 15. The
// bytes are subtracted as int, so a fall from 45 to 30 gives -15 and does not wrap round.
void LogicGraphicInterface::OnRuneEnergyUpdate(uint8_t old_rune_energy, const PDUpdateRuneEnergy& rune_energy) {
    constexpr int ByBalls = 1; // the bar grows as they arrive
    const std::uint8_t type = rune_energy.RuneEnergyType, now = rune_energy.RuneEnergyPercent;
    Raise(UI_EVENT_RUNE_ENERGY_UPDATE, type, old_rune_energy, now);
    if (rune_energy.AddType != ByBalls)
        Raise(UI_EVENT_RUNE_BAR_UPDATE, type, now - old_rune_energy, old_rune_energy, now);
}

void LogicGraphicInterface::OnNotifyRuneBall(const PDNotifyRuneBall& input) {
    Character *killer = FindChar(input.KillerID), *dead = FindChar(input.DierID);
    // Balls fly only for what the main player himself has killed, with both figures on the stage,
    // and not at the lowest quality.
    if (!killer || !dead || !killer->IsMainPlayer() || SystemSetting::Instance().RenderQuality() == RENDER_QUALITY::LOW)
        return;
    const base::Vec3 place = dead->GetPosition(true);
    Battle::Instance().CreatRuneEnergyBall(place, place, base::ObjectRef(killer), input.RuneEnergyPercent,
                                           input.RuneEnergyPercent, nullptr, input.RuneEnergyType);
}

void LogicGraphicInterface::OnEffectListUpdate(uint32_t obj_id, const EFFECT_ID_LIST& old_effect_list,
                                               const EFFECT_ID_LIST& new_effect_list, bool /*is_skip_start_motion*/) {
    const Character* character = FindInWorld(obj_id);
    if (!character) return;
    CharacterCombatLogic& combat = character->CombatLogic();
    // Ended effects are taken off whether or not the character is still kept in detail, or one
    // that began while it was would stay on. Only the begun ones depend on that.
    ForEachMissing(old_effect_list, new_effect_list, [&](std::uint16_t id) { combat.OnEffectEnd(id); });
    if (CharacterBudget::IsCharacterIsActiveDetailSelf(character))
        ForEachMissing(new_effect_list, old_effect_list, [&](std::uint16_t id) { combat.OnEffectBegin(id, false); });
}

void LogicGraphicInterface::OnEffectBegin(uint32_t obj_id, uint64_t ins_id, uint16_t effect_id) {
    RaiseOwnEffect(UI_EVENT_EFFECT_BEGIN, obj_id, ins_id, effect_id);
}
void LogicGraphicInterface::OnEffectRefresh(uint32_t obj_id, uint64_t ins_id, uint16_t effect_id) {
    RaiseOwnEffect(UI_EVENT_EFFECT_REFRESH, obj_id, ins_id, effect_id);
}
void LogicGraphicInterface::OnEffectEnd(uint32_t obj_id, uint64_t ins_id, uint16_t effect_id) {
    RaiseOwnEffect(UI_EVENT_EFFECT_END, obj_id, ins_id, effect_id);
}

void LogicGraphicInterface::OnHealInfo(const PDDamageInfo& input) { ClientDamageManager::Instance().OnHealInfo(input); }
void LogicGraphicInterface::OnDamageInfo(const PDDamageInfo& input) {
    ClientDamageManager::Instance().OnDamageInfo(input);
}

void LogicGraphicInterface::OnSkillSlotCDChange(uint8_t skill_slot) {
    // The range covers the slots of two branches; SP_NORMAL_SKILL_NUM * 2 is the last, and one
    // more already renews the whole branch.
    if (skill_slot >= SP_NORMAL_BEGIN && skill_slot <= 2 * SP_NORMAL_SKILL_NUM)
        OnOneSkillSlotCDChange(LogicPlayer().GetBranch(), skill_slot);
    else
        OnSkillBranchCDChange(LogicPlayer().GetBranch());
}

// Takes the branch from the notice instead of asking the main player for his.
void LogicGraphicInterface::OnChangeBranch(uint8_t branch) { OnSkillBranchCDChange(branch); }

void LogicGraphicInterface::OnHurtBack(const PDHurtBack& input) {
    const Character *source = FindInWorld(input.SrcID), *target = FindChar(input.TargetID);
    // The main player feels a push even if its source is nowhere to be seen. Anybody else is
    // pushed only by a source that is on show.
    if (target && (target->IsMainPlayer() || (source && IsOnShow(*source))))
        target->CombatLogic().OnHurtBack(input.GotoType, input.Pos);
    else
        TakeUnseen(input.TargetID, input.Pos);
}

// The object is brought along before the test for death, since one who dies while held must also
// end up where he was let go.
void LogicGraphicInterface::OnBeControl(const PDBeControl& input) {
    enum { Held = 0, Released = 1 };
    Character* target = FindInWorld(input.TargetID);
    if (!target) return;
    if (input.Status == Released) target->BringObjectAlong(); // until now it was where the holder is
    if (target->IsDie()) return;                              // the dead lie where they are
    // Asked before either change. A second hold therefore does not start the action again, and a
    // late release does not break off what the target has begun since.
    const bool isHeld = target->GetActionType() == ACTION_BE_CONTROL;
    if (input.Status == Released && isHeld) { // who has come free before, by a blow or as his holder has gone, goes on
        target->ChangeAction(ACTION_IDLE);
    } else if (input.Status == Held && !isHeld) {
        target->MoveLogic().Halt(); // or he would slide on while something is between the two
        target->ChangeAction(ACTION_BE_CONTROL, input.ControlIndex);
    }
}

void LogicGraphicInterface::OnDieAction(const PDDieAction& input) {
    Character* character = FindInWorld(input.ObjID);
    if (!character || PelwinSdk::Instance().GetDebugServer() || SystemSetting::Instance().IsDieActionDisabled()) return;
    character->SetDirection(input.Dir, true);
    // Players keep their plate in death; others lose it as the motion begins.
    if (character->HeadPanel() && !character->IsPlayer()) character->BoundAvatar()->RecycleHeadPanel(true);
    character->SetMotion_DieAction(input.ActionID, 0);
}

void LogicGraphicInterface::OnHatred(uint32_t obj_id) {
    if (auto* avatar = World() ? FindAvatar(obj_id) : nullptr) avatar->UpdateHeadRender();
}

void LogicGraphicInterface::OnPlayerDie(const PDPlayerDie& input) {
    const auto player = MainCharacter();
    if (!player) {
        // The capture copies the message, for `input` is only a reference to what the caller owns.
        tellDeath_ = [this, input] { OnPlayerDie(input); };
        return;
    }
    isDeathTold_ = true;
    player->CombatLogic().DoDie();
    // Tested again, because the handle may have become empty while DoDie ran.
    if (player) player->SelectLogic().PlayerDieCleanSelect();
    const DPlayerDieInfo& death = input.DieInfo;
    const auto attacker = static_cast<std::uint64_t>(death.Attacker);
    const std::uint8_t param = death.RoleType == KilledByObject ? INVALID_ID : death.Param;
    // Copies all that the event needs, as the name may arrive after this call. If death 3 still
    // waits for its name when death 4 comes, the answer for 3 finds deaths_ at 4 and is dropped.
    // An answer is also dropped if the player has been revived by then.
    const auto tell = [this, number = ++deaths_, death, attacker, param](const std::string& name, int model) {
        if (number != deaths_ || !MainCharacter() || !MainCharacter()->IsDie()) return; // the name came late
        Raise(UI_EVENT_PVE_DIE_OPEN, death.RoleType, name, model, static_cast<int>(death.ReliveTime),
              static_cast<int>(death.ReliveCDTime), death.LocalReliveCount, death.VipLocalReliveCount, attacker, param);
    };
    // Comes last, since it may call `tell` at once, which expects the character to be dead
    // already.
    NameKiller(death.RoleType, attacker, param, tell);
}

void LogicGraphicInterface::OnPlayerDieResult() {
    if (!MainCharacter()) return;
    // Cleared here so that the next arrival does not close the window a second time.
    isDeathTold_ = false;
    MainCharacter()->CombatLogic().DoRelive();
    Raise(UI_EVENT_PVE_DIE_CLOSE);
    if (Command().GetAutoCombatType() == AUTO_COMBAT_MOVE) Command().SetMainPlayerPosition({});
}

void LogicGraphicInterface::OnPlayerKill(uint32_t obj_id) {
    // The event needs guid and name, but the notice brings only an object id. A victim whom the
    // logic client no longer knows raises nothing.
    if (const auto victim = LogicObjects().GetClientPlayer(obj_id))
        LogicModule<BaseLogic>().RequestCharName(
            victim->GetCharGUID(),
            [](std::uint64_t guid, const std::string& name) { Raise(UI_EVENT_KILL_PLAYER, guid, name); });
}

void LogicGraphicInterface::OnDieGuildHelp(uint64_t char_guid, int info_index, uint16_t map_id, uint64_t attacker,
                                           uint8_t role_type, uint8_t param, int tran_id) {
    if (!MainCharacter()) return;
    // Captures everything by value, since the name may come after the arguments have gone. The
    // model that NameKiller finds is of no use here.
    NameKiller(role_type, attacker, param, [=](const std::string& name, int /*model*/) {
        Raise(UI_EVENT_GUILD_DIE_HELP, char_guid, info_index, map_id, attacker, role_type, param, name, tran_id);
    });
}

} // namespace Client
