/*
 * Defines what a character can be doing, as one shared const object for each type, so everything
 * that differs between characters lies in the character: its CharacterAction data, its ended flag
 * and its move logic. Character::ChangeAction fetches the object from CharacterActionManager and
 * calls BeginAction, each beat calls UpdateAction, and EndAction is called by the action itself or
 * by the next ChangeAction. Ending normally leads into idle or death through a nested
 * ChangeAction, which overwrites the parameters. Events and nested changes may also end the
 * character's life, which is what the Life tokens are for.
 */
#include "presentation/characters/CharacterAction.h"

#include "common/geometry/ClientTools.h"
#include "common/geometry/CommonHelper.h"
#include "presentation/avatar/AvatarBehavior.h"
#include "presentation/characters/CharacterMoveLogic.h"
#include "presentation/combat/CharacterUseSkillLogic.h"
#include "presentation/stages/EventManager.h"
#include "presentation/stages/WorldAccess.h"
#include "world/actions/ActionParam.h"

namespace Client {
namespace Action {

using base::Vec3;
using enum CHARACTGER_EVENT;

// ChangeAction calls EndAction only while this flag is false, so an action that needs its end must
// come through here.
void ActionBase::BeginAction(Character& cur_char, bool /*is_reset*/) const { cur_char.SetActionEnded(false); }

void ActionBase::EndAction(Character& cur_char, bool ign_break_action) const {
    if (cur_char.IsActionEnded()) return;
    // Set before the ChangeAction below, which would otherwise find this action still going and
    // end it again, without end.
    cur_char.SetActionEnded(true);
    // When ignored, the caller is about to begin the next action itself, and an idle in between
    // would only disturb the motion.
    if (ign_break_action || !World()) return;
    const base::Life life = cur_char.Life();
    cur_char.ChangeAction(cur_char.IsDie() ? ACTION_DEATH : ACTION_IDLE);
    if (!life.IsCurrent() || cur_char.IsMagicObj()) return; // what flies is where its stages have taken it
    // A stage may have carried the body elsewhere, or a run was cut short.
    cur_char.SetPosition(cur_char.GetPosition(true), false, cur_char.Is3DMove());
    if (auto* avatar = cur_char.BoundAvatar()) avatar->TakeSeat();
}

namespace {

template<ACTION_DEFINE Type, class Base = ActionBase>
class ActionOf : public Base {
public:
    ACTION_DEFINE GetActionType() const override { return Type; }
};

/// One that lasts until the next, and whose end nobody notices.
template<ACTION_DEFINE Type>
class LastingAction : public ActionOf<Type> {
public:
    // The ended flag is left as the previous action had it, normally true, so that ChangeAction
    // passes over this one without ending it.
    void BeginAction(Character&, bool) const override {}
    // Empty too, because a move ended while the player is steered leaves the flag false. The base
    // version would then slip an idle in before the next action.
    void EndAction(Character&, bool) const override {}
};

/// One that ends with its motion, and lets whoever still has a way to go walk on.
class MotionAction : public ActionBase {
public:
    void UpdateAction(Character& character) const override {
        const auto* avatar = character.BoundAvatar();
        // Without an avatar there is no motion to judge by, so the action waits.
        if (!avatar) return;
        // A new one that has done nothing but idle has ended nothing yet.
        const auto& behavior = avatar->Behavior();
        // The animation's own end mark isn't enough: if the avatar runs nothing, or only idles,
        // the wanted motion isn't playing, and waiting for its end could hold the character here
        // for good.
        const bool isActing = behavior.IsRuning() && behavior.CurrenActionType() != Engine::ACTION_TYPE::IDLE;
        if (!avatar->IsAnimationEnded() && isActing) return;
        const base::Life life = character.Life();
        EndAction(character, false);
        // Idle shows that the end took its usual course; death, or something that a listener
        // began, isn't overridden. The 1 becomes LastParam0, which NextPoint reads as facing.
        if (life.IsCurrent() && character.GetActionType() == ACTION_IDLE &&
            (!character.IsArrived() || !character.MoveLogic().GetPathList().empty()))
            character.ChangeAction(ACTION_MOVE, 1);
    }
};

// Steered means that the main player is given a direction rather than a path. Such a move has no
// point to arrive at, and is begun and ended differently below.
bool IsSteered(const Character& character) {
    return character.IsMainPlayer() && Command().GetMotionDirection() != Vec3::Zero;
}

void SetBodyTarget(const Character& character, Vec3 target) {
    if (auto* avatar = character.BoundAvatar()) avatar->SetTargetPos(target);
}

class ActionIdle final : public LastingAction<ACTION_IDLE> {
    void BeginAction(Character& character, bool) const override { character.SetIdleAnimation(); }
};

class ActionDeath final : public LastingAction<ACTION_DEATH> {
    void BeginAction(Character& character, bool) const override {
        if (!World()) return;
        const CharacterAction& data = character.GetActionData();
        // -1 is ChangeAction's default, and so what the fallback in ActionBase::EndAction leaves
        // here: the standard death. Any other value is a motion, begun at LastParam2.
        if (data.LastParam0 == -1)
            character.SetDieAnimation();
        else
            character.SetMotion_TestAction(data.LastParam0, data.LastParam2);
    }
};

/// Others walk to one point that the server has named; the main player walks the path of its move logic.
class ActionMove final : public ActionOf<ACTION_MOVE> {
    // A move that follows a move ends without an idle, and by IsResetAction below it doesn't
    // restart the run animation. Together they let a new target be given in mid-run without a
    // visible break.
    bool IgnoreBreakAction(Character&, int new_type, int old_type) const override { return new_type == old_type; }
    bool IsResetAction(int new_type, int old_type) const override { return new_type != old_type; }

    void BeginAction(Character& character, bool is_reset) const override {
        ActionBase::BeginAction(character, is_reset);
        // The motion still playing doesn't allow walking, so the run animation is held back;
        // UpdateAction starts it as soon as that is over.
        if (is_reset && character.IsMainPlayer() && character.IsAnimationForbidMove())
            character.GetActionData().PlayRunAction = false;
        else if (is_reset)
            character.SetMoveAnimation();
        const bool isSteered = IsSteered(character);
        if (character.IsMainPlayer() && !isSteered) Announce(character, GLOBAL_EVENT_TYPE::PLAYER_START_PATH);
        // Listeners get the steering as arg1: 1 when steered, 0 on a path.
        character.DoEvent(CHARACTER_START_MOVE, {}, isSteered);
    }

    void UpdateAction(Character& character) const override {
        CharacterAction& data = character.GetActionData();
        if (!data.PlayRunAction && World() && !character.IsAnimationForbidMove()) {
            data.PlayRunAction = true;
            character.SetMoveAnimation();
        }
        if (character.IsArrived()) {
            if (!World()) return;
            if (character.IsMainPlayer())
                NextPoint(static_cast<CharacterMainPlayer&>(character));
            else
                EndAction(character, false);
        } else if (data.CheckDistance && data.SqrDistance > 0 && World() &&
                   character.MoveLogic().GetPathList().empty() &&
                   SqrDistance(character.GetPosition(true), character.GetTargetPosition()) < data.SqrDistance) {
            // The last leg may stop short of its target. The distances are compared as squares: a
            // SqrDistance of 9 ends the move within 3 units. Arrival is set first, or
            // HeartBeat_Move would carry the body on after the action has ended.
            character.SetArrived(true);
            EndAction(character, false);
        }
    }

    void EndAction(Character& character, bool ign_break_action) const override {
        if (!World()) return;
        if (character.IsMainPlayer()) Announce(character, GLOBAL_EVENT_TYPE::PLAYER_STOP_RUN);
        // While steered the action stays unended and no idle follows, so the player runs on
        // without a break.
        if (!IsSteered(character)) ActionBase::EndAction(character, ign_break_action);
        if (character.IsOthersPlayer() || character.IsMonster())
            Com::Manager::UIEventManager::Raise(Com::Define::UI_EVENT_TYPE::UI_EVENT_CHARACTER_MOVE_END);
    }

    void NextPoint(CharacterMainPlayer& player) const {
        // The player stays in the move, standing at the point reached, and tries again with the
        // next beat.
        if (player.IsAnimationForbidMove() || player.UseSkillLogic().IsBusyTick(0)) return;
        CharacterAction& data = player.GetActionData();
        std::vector<Vec3>& path = player.MoveLogic().GetPathList();
        if (path.empty()) return Arrive(player);

        const bool facing = data.LastParam0 == 1;
        // RunPathStep counts down the legs of the stretch that MovePath last began. If that
        // returned 3, the next two arrivals make it 2 and 1 and walk to the next point if the line
        // is still free; the third makes it 0 and begins a new stretch. Each time the point now
        // headed for leaves the list.
        if (--data.RunPathStep <= 0)
            data.RunPathStep = player.MovePath(path, facing);
        else if (Paths().CanLineGo(player.GetPosition(true), path.front()))
            player.MoveTo(path.front(), false, facing);
        else
            return StopBefore(player);
        if (!path.empty()) path.erase(path.begin()); // sending may have found the connection lost, which ends the move
    }

    /// Something has come into the way that the server was told of.
    void StopBefore(CharacterMainPlayer& player) const {
        // SendMoveEnd may end this life, and the move must not be ended on what comes after it.
        const base::Life life = player.Life();
        player.MoveLogic().Halt();
        player.SendMoveEnd();
        if (life.IsCurrent()) EndAction(player, false);
    }

    /// Whoever hears of the arrival may send the player on, or have it do something else.
    void Arrive(CharacterMainPlayer& player) const {
        const base::Life life = player.Life();
        World()->GetRouteManager().WorldRoute_DoCallback();
        // The action object is shared, so a new move begun by the callback also has GetAction() ==
        // this. Only the arrival and the empty path tell that the old move is really over.
        if (life.IsCurrent() && player.GetAction() == this && player.IsArrived() &&
            player.MoveLogic().GetPathList().empty())
            EndAction(player, false);
    }

    static void Announce(Character& player, GLOBAL_EVENT_TYPE event) {
        EventManager::Instance().SendEvent(base::ObjectRef(&player), event);
    }
};

class ActionPlayMotion : public ActionOf<ACTION_PLAY_MOTION, MotionAction> {
public:
    void BeginAction(Character& character, bool is_reset) const override {
        ActionBase::BeginAction(character, is_reset);
        // Without a reset the motion already playing goes on instead of starting over.
        if (is_reset) character.SetMotion_TestAction(character.GetActionData().LastParam0, 0);
    }
};

class ActionSpellCasting final : public ActionOf<ACTION_SPELL_CASTING, ActionPlayMotion> {
    // A leap, or a move that the cast's motion doesn't allow yet, takes over without an idle. An
    // idle would cut off the motion that ActionMove lets the main player finish before running.
    bool IgnoreBreakAction(Character& character, int new_type, int old_type) const override {
        return old_type == ACTION_SPELL_CASTING &&
               (new_type == ACTION_GOTO || (new_type == ACTION_MOVE && character.IsAnimationForbidMove()));
    }

    void BeginAction(Character& character, bool is_reset) const override {
        const CharacterAction& data = character.GetActionData();
        if (auto* avatar = character.BoundAvatar()) {
            // Filled before the motion starts below, so that its stages find the target and the
            // places of this cast and not those of the one before.
            Com::GameAction::ActionParam& params = avatar->ActionParams();
            params.TargetID = static_cast<std::uint32_t>(data.LastParam1);
            params.TargetMovePos = data.LastParam3;
            params.TargetPos = data.LastParam4;
        }
        // Zero means that the cast carries the caster nowhere. Otherwise the logic position is at
        // the goal at once, and the body is given the same goal to reach.
        if (data.LastParam3 != Vec3::Zero) {
            character.UpdateLogicPosition(data.LastParam3);
            SetBodyTarget(character, data.LastParam3);
        }
        ActionPlayMotion::BeginAction(character, is_reset);
    }

    void EndAction(Character& character, bool ign_break_action) const override {
        // Cleared before the base end, so that whatever idle or death sets off no longer finds the
        // character casting.
        character.ClearState(CCHAR_STATE_CASTING_SPELL);
        ActionBase::EndAction(character, ign_break_action);
        // Sent last, so that the fallback to idle can't replace an action that a listener begins.
        character.DoEvent(CHARACTER_END_SPELL, base::ObjectRef(&character));
    }
};

class ActionHurt final : public ActionOf<ACTION_HURT, MotionAction> {
    void BeginAction(Character& character, bool is_reset) const override {
        ActionBase::BeginAction(character, is_reset);
        if (!World()) return;
        const CharacterAction& data = character.GetActionData();
        if (data.LastParam3 != Vec3::Zero) SetBodyTarget(character, data.LastParam3);
        if (IsSteered(character)) character.SetIdleAnimation(); // or it runs on where its model lacks the motion
        character.SetMotion_Template(data.LastParam0, 0);
        character.UpdateLogicPosition(data.LastParam3); // the server has it there already, while the body flies
    }

    void EndAction(Character& character, bool ign_break_action) const override {
        // Must be read before the base end, whose idle resets LastParam3. A blow that is broken
        // off also puts the body down here, and at the new place if PutTo has moved the landing.
        const Vec3 landing = character.GetActionData().LastParam3;
        if (landing != Vec3::Zero) character.SetPosition(landing, true, false);
        ActionBase::EndAction(character, ign_break_action);
    }
};

class ActionUseNormalAttack final : public ActionOf<ACTION_USE_NORMAL_ATTACK> {
    void EndAction(Character& character, bool) const override {
        const CharacterAction& data = character.GetActionData();
        if (character.IsMainPlayer())
            character.UseSkillLogic().DoUseSkill(data.TargetObjID, data.SkillID, data.TargetPos, false);
    }
};

/// A leap or a dash to a point, by a row of "MoveAction".
class ActionGoto final : public ActionOf<ACTION_GOTO, MotionAction> {
    void BeginAction(Character& character, bool is_reset) const override {
        ActionBase::BeginAction(character, is_reset);
        if (!World()) return;
        const CharacterAction& data = character.GetActionData();
        if (character.IsMainPlayer()) character.SetTargetPosition(data.LastParam3);
        character.SetDirection(data.LastParam2, true);
        SetBodyTarget(character, data.LastParam3);
        // A walk still under way is ended first, or it would compete with the leap for the body.
        if (!character.IsDie() && !character.IsArrived()) character.MoveLogic().MoveEnd();
        const auto row = Config().GetRow("MoveAction", data.LastParam0);
        // Without a row there is nothing to play, but EndAction still puts the character at its
        // goal, so the leap becomes a jump without a motion.
        if (!row) return EndAction(character, false);
        if (const int motion = row->GetInt("ActionID", -1); motion != -1) character.SetMotion_TestAction(motion, 0);
    }

    void EndAction(Character& character, bool ign_break_action) const override {
        // Direction and place are used before the base end, whose idle overwrites both. As this
        // also runs when the leap is interrupted, the character is at the goal in either case.
        const CharacterAction& data = character.GetActionData();
        character.SetDirection(data.LastParam2, true);
        character.SetPosition(data.LastParam3, true, false);
        ActionBase::EndAction(character, ign_break_action);
        character.DoEvent(CHARACTER_GOTO_POS, base::ObjectRef(&character));
    }
};

/// Strikes from two places by turns, once a second.
class ActionSpellCasting_SpecialSkill1 final : public ActionOf<ACTION_SPECIAL_SKILL_1> {
    static constexpr int Jumps = 10;
    static constexpr float Reach = 5;

    void BeginAction(Character& character, bool is_reset) const override {
        ActionBase::BeginAction(character, is_reset);
        CharacterAction& data = character.GetActionData();
        data.OriginPos = character.GetPosition(true);
        data.OriginEulerAngles = character.GetEulerAngles();
        // Without a target it takes a point Reach ahead, at the height of the ground there, and
        // stores it in LastParam3, where UpdateAction looks for it.
        if (data.LastParam3 == Vec3::Zero) {
            data.LastParam3 = data.OriginPos + character.GetForward() * Reach;
            data.LastParam3.y = Paths().GetMapY(data.LastParam3);
        }
        data.ActionTimer.Reset();
        data.SpecialSkillCount = 0;
    }

    void UpdateAction(Character& character) const override {
        CharacterAction& data = character.GetActionData();
        if (character.IsActionEnded() || !data.ActionTimer.IsTimeout(ClientLogic::TimeAPI::GetTick(), 1000, true))
            return;
        // The count before the increment picks the place: 0 strikes from the origin, facing the
        // other point, 1 from the other point, facing back, and so on. The tenth, with count 9, is
        // from the other point and makes the count 10, which ends the action.
        const bool isAway = data.SpecialSkillCount % 2 != 0;
        character.SetPosition(isAway ? data.LastParam3 : data.OriginPos, true, false);
        character.FaceTo(isAway ? data.OriginPos : data.LastParam3, true);
        if (++data.SpecialSkillCount >= Jumps) EndAction(character, false);
    }

    void EndAction(Character& character, bool ign_break_action) const override {
        const CharacterAction& data = character.GetActionData();
        // However it ends, early or after the last jump, the character is back where it began,
        // with its old heading.
        character.SetPosition(data.OriginPos, true, false);
        character.SetEulerAngles(data.OriginEulerAngles, true);
        ActionBase::EndAction(character, ign_break_action);
    }
};

/// Another holds it in front of itself, or half to one side.
class ActionBeControl final : public ActionOf<ACTION_BE_CONTROL> {
    // Multiplied by 45 degrees: 0 is straight ahead, 1 and 2 are to either side.
    static constexpr std::array dir_trans{0.0f, -1.0f, 1.0f};
    static constexpr float HoldDistance = 1.5f;

    static std::uint32_t ControllerID(const Character& character) {
        const auto object = character.GetClientLogicObj();
        return object ? object->GetControlObjID() : INVALID_ID;
    }

    void BeginAction(Character& character, bool is_reset) const override {
        ActionBase::BeginAction(character, is_reset);
        CharacterAction& data = character.GetActionData();
        data.ControlObj = ControllerID(character);
        const Character* controller = FindChar(data.ControlObj);
        // Nothing to hold it: the next beat finds no controller either, unless one has appeared by
        // then, and ends the action.
        if (!controller) return;
        const Vec3 away = character.GetPosition(true) - controller->GetPosition(true);
        data.TargetDirection = Horizontal(away).Normalized();
    }

    void UpdateAction(Character& character) const override {
        const StageWorld* world = World();
        // Looked up anew each beat and not taken from ControlObj, so that a release by the server
        // or the loss of the holder ends the hold.
        const Character* controller = FindChar(ControllerID(character));
        if (!world || !controller) {
            character.BringObjectAlong(); // until now it was where the holder is
            return EndAction(character, false);
        }
        // The cast to unsigned keeps the index in range for negative values too: the default -1
        // becomes 4294967295, which leaves 0 when divided by 3, so it is held straight in front.
        const float side = dir_trans[static_cast<unsigned>(character.GetActionData().LastParam0) % dir_trans.size()];
        const float angle =
            Common::ClientTools::ConvertClientAngle(controller->GetEulerAngles().y) + side * base::Pi / 4;
        const Vec3 holder = controller->GetPosition(true);
        const Vec3 hold = Common::CommonHelper::GetRotatePos(holder, angle, HoldDistance);
        // With something in the way it stays where it is for this beat, rather than being pulled
        // through.
        if (!Paths().CanLineGo(character.GetPosition(true), hold)) return;
        character.SetPosition(world->GetClientPosition(hold.x, hold.z), true, false);
        character.FaceTo(holder, true);
    }

    void EndAction(Character& character, bool ign_break_action) const override {
        CharacterAction& data = character.GetActionData();
        if (FindChar(data.ControlObj)) {
            data.ControlObj = INVALID_ID;
            data.TargetDirection = {};
        }
        ActionBase::EndAction(character, ign_break_action);
    }
};

using ActionSwapEquip = LastingAction<ACTION_SWAP_EQUIP>;
using ActionUseSpecialObj = LastingAction<ACTION_USE_SPECIAL_OBJ>;
using ActionUseItem = LastingAction<ACTION_USE_ITEM>;
using ActionRespawn = LastingAction<ACTION_RESPAWN>;
using ActionQte = LastingAction<ACTION_QTE>;
using ActionSpellCasting_SpecialSkill2 = LastingAction<ACTION_SPECIAL_SKILL_2>;
using ActionSpellCasting_SpecialSkill3 = LastingAction<ACTION_SPECIAL_SKILL_3>;
using ActionSpellCasting_SpecialSkill4 = LastingAction<ACTION_SPECIAL_SKILL_4>;

template<class... Actions>
void RegisterActions(CharacterActionManager& manager) {
    (manager.RegisterAction(std::make_unique<Actions>()), ...);
}

} // namespace
} // namespace Action

CharacterActionManager::CharacterActionManager() {
    using namespace Action;
    // No object keeps anything about a character, so one of each serves all. The types must
    // differ, as a second action of the same type would replace the first.
    RegisterActions<ActionIdle, ActionMove, ActionPlayMotion, ActionSwapEquip, ActionHurt, ActionDeath,
                    ActionUseNormalAttack, ActionSpellCasting, ActionUseSpecialObj, ActionUseItem, ActionRespawn,
                    ActionQte, ActionGoto, ActionSpellCasting_SpecialSkill1, ActionSpellCasting_SpecialSkill2,
                    ActionSpellCasting_SpecialSkill3, ActionSpellCasting_SpecialSkill4, ActionBeControl>(*this);
}

void CharacterActionManager::RegisterAction(std::unique_ptr<Action::ActionBase> action) {
    // The place is found before the move, because afterwards the pointer no longer has an object
    // to ask for its type.
    auto& place = base::At(m_ActionList, base::Deref(action).GetActionType());
    place = std::move(action);
}

// Null both for a type out of range and for one that nobody registered; ChangeAction then begins
// nothing.
const Action::ActionBase* CharacterActionManager::GetAction(int action_type) const {
    return action_type >= 0 && action_type < ACTION_DEFINE_NUM ? base::At(m_ActionList, action_type).get() : nullptr;
}

} // namespace Client
