// What level scripts, stories and triggers ask of roles by text events.

#include "base/Numbers.h"
#include "base/Random.h"
#include "common/framework/EventManager.h"
#include "common/framework/Man.h"
#include "logic/support/Debug.h"
#include "media/effects/EffectManager.h"
#include "world/ai/RoleBahaviourController.h"
#include "world/battle/Battle.h"
#include "world/behaviour/ControlledStates.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/body/RoleBody.h"
#include "world/body/RoleMotion.h"
#include "world/body/RoleWeapon.h"
#include "world/buffs/BuffConfig.h"
#include "world/buffs/RoleBuff.h"
#include "world/level/MobSpawnTrigger.h"
#include "world/motion/Ground.h"
#include "world/qte/RoleQTE.h"
#include "world/roles/RoleManager.h"
#include "world/scene/PathPoints.h"
#include "world/scene/SceneObject.h"
#include "world/skills/RoleSkill.h"

#include <cmath>

using base::Ref;
using base::Vec3;
using ClientLogic::Debug;

namespace {

/// One event. Its arguments count from 0; one that is missing or doesn't convert is an error.
class RoleEvent {
public:
    // Both references are borrowed, so a RoleEvent must not outlive the call that brought the
    // arguments; OnEventHandle makes a temporary for each event.
    RoleEvent(RoleManager& manager, const base::VariantList& param) : roles(manager), args(param) {}

    void SetAI() const;
    void SetInvincible() const;
    void SwitchOwnBuff() const;
    void DeleteRole() const;
    void SetMainPath() const { PathPoints::SetMainPath(Int(0)); }
    void BindRoleToRole() const;
    void HideRoleWeapon() const;
    void BindEffectToRole() const;
    void CreatMonsterRoundRole() const;
    void PlayQTE() const;
    void ChangeGroup() const;
    void AddBuff() const { SwitchBuff(true); }
    void RemoveBuff() const { SwitchBuff(false); }
    void AddRuneEnergy() const;
    void RoleUseSkill() const;
    void StopCreatRole() const { RoleManager::DisableCreat(); }

private:
    void SwitchBuff(bool add) const;

    // An empty optional becomes a FormatError that carries the text, so a handler stops there
    // instead of going on with a made-up 0.
    template<class T>
    static T Parsed(std::optional<T> number, const std::string& text) {
        return number ? *number : throw base::FormatError("no fitting number: " + text);
    }
    std::string Text(std::size_t index) const { return base::At(args, index).Print(); }
    int TextInt(std::size_t index) const { return Parsed(base::ParseInt32(Text(index)), Text(index)); }
    // A text has to parse as an integer, while a number is rounded: 2.6 gives 3, and in the
    // default rounding mode 2.5 gives 2, the even neighbour.
    int Int(std::size_t index) const {
        const base::Variant& value = base::At(args, index);
        return value.IsText() ? TextInt(index) : base::ToInt32(std::nearbyint(value.ToDouble()));
    }
    // The range is checked here because callers cast the result to an enum or a flag: 256 or -1
    // throws.
    int Byte(std::size_t index) const {
        const int value = Int(index);
        return value >= 0 && value <= 255 ? value : throw base::Overflow("no byte: " + Text(index));
    }
    float Float(std::size_t index) const {
        const base::Variant& value = base::At(args, index);
        return value.IsText() ? Parsed(base::ParseFloat(Text(index)), Text(index)) : value.ToFloat();
    }

    /// What both kinds of binding give from their fourth argument on.
    struct Binding {
        CHILD_EFFECT_POINT point;
        Vec3 position, angles;
    };
    // With four arguments the position and angles keep their defaults. From the fifth on all ten
    // are needed, since Float(9) throws when the last angle is missing.
    Binding ReadBinding() const {
        const auto point = static_cast<CHILD_EFFECT_POINT>(Byte(3));
        if (args.size() < 5) return {point};
        return {point, {Float(4), Float(5), Float(6)}, {Float(7), Float(8), Float(9)}};
    }
    // Row 0 stands for the main player, who may be null; any other row can also yield a corpse, so
    // callers that need a living role test for it.
    Role* RoleOrPlayer(int staticID) const {
        return staticID == 0 ? roles.Current() : roles.FindRoleByStaticID(staticID);
    }
    static bool IsAlive(const Ref<Role>& role) { return role && !role->IsDead(); }
    static bool IsKnownBuff(int id) {
        const bool isKnown = BuffDataConfig::Instance().GetData(id) != nullptr;
        if (!isKnown) Debug::LogWarningFormat(" no find buff : {0}", id);
        return isKnown;
    }

    RoleManager& roles;
    const base::VariantList& args;
};

// Argument 0 is the row, 1 the command and 2 an optional effect. A command other than -2 and -1 is
// taken as the number of an AI rule.
void RoleEvent::SetAI() const {
    enum { SwitchOn = -2, SwitchOff = -1 };
    const int staticID = Int(0), command = Int(1), effect = args.size() > 2 ? Int(2) : 0;
    for (const Ref<Role>& role :
         staticID == 0 ? RoleManager::RoleList{roles.Current()} : roles.FindRolesByStaticID(staticID)) {
        // Whoever dies while it is off would be without it after his revival.
        if (role && role->IsDead() && command == SwitchOn) role->AI().ActiveAI(true);
        // Of the commands only SwitchOn reaches a corpse, through the line above; it gets no rule
        // and no effect.
        if (!IsAlive(role)) continue;
        if (command == SwitchOn || command == SwitchOff)
            role->AI().ActiveAI(command == SwitchOn);
        else
            role->SetRoleAIRule(command);
        // The reference is tested again because the command has just run code of the role, and a
        // Ref turns null once its role is gone.
        if (effect != 0 && role) Man::Effect()->CreatEffect(effect, role->Position(), role->RotationEuler());
    }
}

// Invincible is a counter: 1 in the third argument raises it and any other number lowers it, so a
// script has to send both equally often.
void RoleEvent::SetInvincible() const {
    if (Role* role = roles.FindRoleByStaticID(Int(0))) role->SetStateValue(RoleStateValue::Invincible, Int(2) == 1);
}

// Each living role of the row is the source of its own buff, in contrast to SwitchBuff, where one
// source serves all targets.
void RoleEvent::SwitchOwnBuff() const {
    const RoleManager::RoleList chosen = roles.FindRolesByStaticID(Int(0));
    if (chosen.empty()) return;
    const int buffID = Int(1);
    const bool add = Int(2) == 1;
    if (!IsKnownBuff(buffID)) return;
    for (const Ref<Role>& role : chosen)
        if (RoleBuff* buffs = IsAlive(role) ? role->Ele<RoleBuff>() : nullptr)
            add ? buffs->TryAddBuff(BuffInfo(buffID, role->Owner())) : buffs->RemoveBuff(buffID);
}

void RoleEvent::DeleteRole() const {
    // The second argument is read through its text, so a number has to print as an integer. Left
    // out, it means DeleteDirect.
    roles.DeleteRoleByHashID(RoleManager::StringToClusterID(Text(0)),
                             static_cast<DeleteClusterType>(args.size() > 1 ? TextInt(1) : 0));
}

void RoleEvent::BindRoleToRole() const {
    Role *child = RoleOrPlayer(Int(0)), *parent = RoleOrPlayer(Int(1));
    // Read before the roles are tested, so a bad flag throws even where one of them is missing.
    const bool bind = Byte(2) != 0;
    if (!child || !parent) return;
    if (bind) {
        const Binding at = ReadBinding();
        parent->Body().AttachRole(*child, at.point, at.position, at.angles);
    } else {
        parent->Body().DetachRole(*child);
    }
    // A bound child always counts as riding and loses its gravity. After unbinding it gets gravity
    // back only if SitDown reports no seat.
    const bool rides = bind || child->Body().SitDown(); // perhaps on somebody else by now
    child->Motion().SetUseGravity(!rides);
}

// The flag means shown, not hidden: 1 enables the weapon and any other byte disables it. It is
// read only when there is a weapon.
void RoleEvent::HideRoleWeapon() const {
    const Role* role = RoleOrPlayer(Int(0));
    if (RoleWeapon* weapon = role ? role->Ele<RoleWeapon>() : nullptr) weapon->EnableWeapon(Byte(1) == 1);
}

// The arguments are laid out as in BindRoleToRole, with the ID of an existing effect in place of
// the child.
void RoleEvent::BindEffectToRole() const {
    EffectObject* effect = Man::Effect()->GetEffectByID(Int(0));
    const Role* role = RoleOrPlayer(Int(1));
    const bool bind = Byte(2) != 0;
    if (!effect || !role) return;
    // Unbinding returns before ReadBinding, so it does with three arguments.
    if (!bind) return role->Body().DetachEffect(effect);
    const Binding at = ReadBinding();
    role->Body().BindEffect(effect, at.point, at.position, at.angles);
}

// The arguments are the row of the centre, the row to spawn, the outer radius and the count. All
// are read first, so a malformed event throws before a monster is made.
void RoleEvent::CreatMonsterRoundRole() const {
    const int centreID = Int(0), staticID = Int(1), count = Int(3);
    const float outer = Float(2);
    const Role* centre = roles.FindRoleByStaticID(centreID);
    if (!centre) return Debug::LogWarning("No Role StaticID: ", centreID);
    const Vec3 middle = centre->Position();
    const float inner = centre->GetTargetRadius();
    // Draws a place in the ring between the target radius of the centre and the outer radius:
    // forward is turned about the vertical by whole degrees, then stretched. Distance 3 at 90
    // degrees lies 3 units to the side, at the height of the centre.
    const auto draw = [&](int) {
        const float distance = base::Random::Range(inner, outer);
        const auto angle = static_cast<float>(base::Random::Range(0, 360));
        return middle + base::Quat::AngleAxis(angle, Vec3::Up) * Vec3::Forward * distance;
    };
    for (int i = 0; i < count; ++i) {
        Role* role = roles.CreatRole(staticID, DrawPlaceAround(*centre, draw), {}, true);
        // Every round uses the same row, so the first failure ends the loop.
        if (!role) return;
        role->Behavior().Start<Born>(Born::CreatParam(role->BornRule()));
    }
}

// Arguments 2, 3 and 4 are the events for jobs 0, 1 and 2; the last may be left out and is then 0.
void RoleEvent::PlayQTE() const {
    const int who = Int(0), monsterID = Int(1), byJob[] = {Int(2), Int(3), args.size() > 4 ? Int(4) : 0};
    if (who != 0) return;
    Role* monster = roles.FindRoleByStaticID(monsterID);
    Debug::Log("=========================targetRole", monster != nullptr);
    const MainPlayer* player = roles.Current();
    // The size test keeps the job inside the three entries: a player of job 3 or above gets no
    // event.
    if (monster && player && player->JopType() < std::size(byJob))
        player->QTE()->PlayWhenFree(byJob[player->JopType()], *monster);
}

// All living roles of the row change sides; a corpse keeps its group.
void RoleEvent::ChangeGroup() const {
    const auto group = static_cast<GroupType>(Int(1));
    for (const Ref<Role>& role : roles.FindRolesByStaticID(Int(0)))
        if (IsAlive(role)) role->SetGroup(group);
}

// Argument 0 is the source, 1 the buff, and all from 2 on are target rows. A negative source is
// raised to 0 and so means the main player.
void RoleEvent::SwitchBuff(bool add) const {
    constexpr const char* NoRole = "no find role . {0}";
    const int sourceID = TextInt(0);
    Role* source = RoleOrPlayer(std::max(sourceID, 0));
    if (!source) return Debug::LogWarningFormat(NoRole, sourceID);
    const int buffID = TextInt(1);
    if (!IsKnownBuff(buffID)) return;

    TargetList targets;
    for (std::size_t i = 2; i < args.size(); ++i) {
        // Unlike the source and the buff, a target that doesn't parse is no error. It counts as 0
        // and is skipped, so "12", "x", "0" leaves row 12 alone.
        const int staticID = base::ParseInt32(Text(i)).value_or(0);
        if (staticID < 1) continue;
        Role* role = roles.FindRoleByStaticID(staticID);
        if (!role)
            Debug::LogWarningFormat(NoRole, staticID);
        else if (!role->IsDead())
            targets.emplace_back(role);
    }
    // The source itself is the target when none was named, and also when those named are all
    // absent or dead.
    if (targets.empty()) targets.emplace_back(source);
    Debug::LogFormat("takeRole:{0},bufferID:{1},Count:{2}", source->Owner(), buffID, static_cast<int>(targets.size()));
    add ? Battle::AddBuff(BuffInfo(buffID, source->Owner()), targets) : Battle::RemoveBuff(targets, buffID);
}

// Without a main player nothing happens, and argument 0 is not even read. The first place handed
// over lies 2 units above the player, the second at his position.
void RoleEvent::AddRuneEnergy() const {
    constexpr int MostBalls = 5;
    if (const MainPlayer* player = roles.Current())
        Battle::Instance().CreatRuneEnergyBall(player->Position() + Vec3::Up * 2, player->Position(), player->Owner(),
                                               Int(0), MostBalls, {}, 0);
}

void RoleEvent::RoleUseSkill() const {
    const Role* role = roles.FindRoleByStaticID(Int(0));
    const int skillID = Int(1);
    RoleSkill* skills = role ? role->Skill() : nullptr;
    if (!skills) return;
    // The skill is added before it is used, so the script may name one that the role did not have.
    skills->AddNormalSkill(skillID);
    skills->UseSkillByID(skillID, {});
}

// One table serves both registration and dispatch, so a new event needs a RoleEvent method and a
// line here. An entry with a null handler is registered, but its event is ignored.
constexpr struct {
    EventDefine id;
    void (RoleEvent::*handle)() const;
} Handlers[] = {
    {EventDefine::AI, &RoleEvent::SetAI},
    {EventDefine::Auto_Attack_TargetPoint, nullptr},
    {EventDefine::PlayQTE, &RoleEvent::PlayQTE},
    {EventDefine::ChangeGroup, &RoleEvent::ChangeGroup},
    {EventDefine::AddBuff, &RoleEvent::AddBuff},
    {EventDefine::RemoveBuff, &RoleEvent::RemoveBuff},
    {EventDefine::RoleStateValue, &RoleEvent::SetInvincible},
    {EventDefine::eve_role_buff, &RoleEvent::SwitchOwnBuff},
    {EventDefine::DeleteRole, &RoleEvent::DeleteRole},
    {EventDefine::AddRuneEnergy, &RoleEvent::AddRuneEnergy},
    {EventDefine::RoleUseSkill, &RoleEvent::RoleUseSkill},
    {EventDefine::StopCreatRole, &RoleEvent::StopCreatRole},
    {EventDefine::SetMainPath, &RoleEvent::SetMainPath},
    {EventDefine::BindRoleToRole, &RoleEvent::BindRoleToRole},
    {EventDefine::HideRoleWeapon, &RoleEvent::HideRoleWeapon},
    {EventDefine::BindEffectToRole, &RoleEvent::BindEffectToRole},
    {EventDefine::CreatMonsterRoundRole, &RoleEvent::CreatMonsterRoundRole},
};

} // namespace

// All events share one callback; the id that it receives picks the handler.
void RoleManager::RegisterPurview() {
    for (const auto& handler : Handlers) Man::Event().Register(handler.id, {this, &RoleManager::OnEventHandle});
}

// Errors from bad arguments are not caught here: they pass on to the caller.
void RoleManager::OnEventHandle(EventDefine id, const base::VariantList& param) {
    for (const auto& handler : Handlers)
        if (handler.id == id && handler.handle) (RoleEvent(*this, param).*handler.handle)();
}

// Reaches only the triggers that exist at this moment; null entries are skipped.
void RoleManager::DisableCreat() {
    for (const auto& trigger : SceneObjectManager::Instance().GetAllMobSpawnTrigger())
        if (trigger) trigger->StopTask();
}
