/*
 * Turns logic objects into characters on the map and restores what they were doing. The Create
 * methods share CreateStanding, which makes the character and has Place set its position,
 * direction and speed; then each adds its own kind of action, mostly through ResumeAction. Settle
 * reuses Place for a character that exists already. Positions come from WhereIs, which works out
 * how far a walker has come, so that a character made halfway doesn't begin at the start of the
 * way.
 */
#include "presentation/characters/CharacterMoveLogic.h"
#include "presentation/combat/CharacterCombatLogic.h"
#include "presentation/combat/CharacterUseSkillLogic.h"
#include "presentation/stages/StageWorld.h"
#include "presentation/stages/WorldAccess.h"

namespace Client {

using ClientLogic::ClientObj;

namespace {

void SetMasters(Character& character, const ClientObj& object) {
    character.SetMasterID(object.GetMasterID());
    character.SetTopMasterID(object.GetTopMasterID());
}

/// Whom the server roots stays where he is, though the record of his way remains.
bool IsWalking(const ClientObj& object) {
    // Without base info nothing can say that the object is rooted, so it counts as free to walk.
    const auto* info = object.GetBaseInfo();
    return object.IsMoving() && !object.IsDie() && !(info && info->GetCombatStatus(STATUS_ROOTED));
}

void LayDead(Character& character) {
    character.ChangeAction(ACTION_DEATH);
    character.SetState(CCHAR_STATE_DEAD);
}

} // namespace

Character* StageWorld::CreateStanding(std::uint32_t unique_id, int model_id, CCHAR_TYPE char_type,
                                      const ClientObj& object) const {
    Character* character =
        GetScene() ? CharacterManager::Instance().CreateChar(unique_id, model_id, char_type) : nullptr;
    // Placed before it is returned, so the callers can start a movement from the right spot.
    if (character) Place(*character, object);
    return character;
}

ClientLogic::POS StageWorld::WhereIs(const ClientObj& object) {
    const auto& [start, from, to] = object.GetMovingInfo();
    // The stored position serves whoever isn't walking, has no valid start, is the main player, or
    // is neither player nor monster.
    if (!IsWalking(object) || !from.IsValid() || object.IsMainPlayer() || !(object.IsPlayer() || object.IsMonster()))
        return object.GetPos();
    const float way = from.GetDist_Sqrt(to), done = object.GetMovedDistance();
    // Keeps the result from running past the end, and a way of length 0 from reaching the division
    // below. With a way of 20 and 5 done the share is 0.25, so an X from 10 to 30 gives 15.
    if (done >= way) return to;
    return {base::Lerp(from.X, to.X, done / way), base::Lerp(from.Z, to.Z, done / way)};
}

void StageWorld::Place(Character& character, const ClientObj& object) const {
    character.SetPosition(GetClientPosition(WhereIs(object)), true, false);
    // Comes after the position is set, as WhereIs reads how far the object had moved by itself.
    if (IsWalking(object) && !object.IsMainPlayer()) character.BringObjectAlong();
    character.SetDirection(object.GetDir(), true);
    character.UpdateMoveSpeed();
    character.UpdateCobmatState();
}

void StageWorld::Settle(Character& character, const ClientObj& object) const {
    // Taken before the resets, since one of them may end the character. Each later step asks it
    // again before it touches the character.
    const base::Life life = character.Life();
    character.Init();
    character.MoveLogic().Halt();
    character.UseSkillLogic().ClearDelaySkillInfo(); // or the end of its cast would begin the next one here
    character.CombatLogic().DoRelive();
    if (life.IsCurrent()) Place(character, object);
    // DoRelive has just undone the death, so a dead object must be laid down again. Walking isn't
    // resumed here, unlike in ResumeAction.
    if (life.IsCurrent() && object.IsDie()) LayDead(character);
}

void StageWorld::ResumeAction(Character& character, const ClientObj& object) const {
    if (object.IsDie()) return LayDead(character);
    // A rooted object lands here too: it idles although its record still names a destination.
    if (!IsWalking(object)) return character.ChangeAction(ACTION_IDLE);
    character.ChangeAction(ACTION_MOVE);
    character.MoveTo(GetClientPosition(object.GetMovingInfo().DestPos), true, true);
}

Character* StageWorld::CreatePlayer(std::uint32_t unique_id, int model_id, CCHAR_TYPE char_type,
                                    const ClientLogic::ClientPlayer& player) {
    Character* character = CreateStanding(unique_id, model_id, char_type, player);
    if (!character) return nullptr;
    // The cast to CharacterPlayer relies on this test.
    if (character->IsOthersPlayer()) static_cast<CharacterPlayer*>(character)->UpdateShadow();
    ResumeAction(*character, player);
    if (model_id != 0) character->UpdateModelList();
    return character;
}

Character* StageWorld::CreateMonster(std::uint32_t unique_id, int model_id, CCHAR_TYPE char_type,
                                     const ClientLogic::ClientMonster& monster) {
    Character* character = CreateStanding(unique_id, model_id, char_type, monster);
    if (!character) return nullptr;
    SetMasters(*character, monster);
    ResumeAction(*character, monster);
    if (const auto& interlude = monster.GetModelInfo().ActionInfo;
        !interlude.IsTimeout() && character->GetActionType() == ACTION_IDLE)
        character->PlayInterlude(interlude);
    character->UpdateModelList();
    return character;
}

Character* StageWorld::CreateSpecialObj(std::uint32_t unique_id, int model_id, CCHAR_TYPE char_type,
                                        const ClientLogic::ClientSpecialObj& special_obj) {
    Character* character = CreateStanding(unique_id, model_id, char_type, special_obj);
    if (!character) return nullptr;
    SetMasters(*character, special_obj);
    // Asks IsMoving directly and not IsWalking, so the rooted status doesn't hold a special object
    // back.
    if (special_obj.IsMoving() && !special_obj.IsDie()) { // its own actions move it
        base::Vec3 target = GetClientPosition(special_obj.GetMovingInfo().DestPos);
        // GetClientPosition gives the height of the ground. One that moves in 3D keeps its own: at
        // height 9 over ground at 2, the target is at 9.
        if (character->Is3DMove()) target.y = character->GetPosition(true).y;
        character->BoundAvatar()->SetTargetPos(target);
    } else {
        ResumeAction(*character, special_obj);
    }
    if (model_id != 0) character->UpdateModelList();
    return character;
}

Character* StageWorld::CreateDisplayBox(std::uint32_t unique_id, int model_id, CCHAR_TYPE char_type,
                                        const ClientLogic::ClientDisplayBox& display_box) {
    Character* character = CreateStanding(unique_id, model_id, char_type, display_box);
    if (character) character->ChangeAction(ACTION_IDLE);
    return character;
}

} // namespace Client
