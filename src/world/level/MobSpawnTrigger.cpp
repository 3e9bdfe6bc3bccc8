/*
 * Turns the entries of a spawn trigger into living monsters and follows them until the last has
 * died. OnSpawn fixes how many are expected and starts one delay timer for each; when a timer
 * fires, DelayCreateRole chooses a place, makes the role and listens for its death and
 * resurrection. Those events move RoleDeadCount, and once it equals TotalRoleCount, Finish reports
 * the wave and calls OnAllDead. An area hooks into that delegate on the triggers it picks and
 * keeps one flag for each. OnSpawn has to come before the spawn timers, because it fills bornPos,
 * which ChoosePose reads.
 */
#include "world/level/MobSpawnTrigger.h"

#include "base/Format.h"
#include "base/Numbers.h"
#include "base/Random.h"
#include "common/framework/TimeController.h"
#include "common/geometry/ClientTools.h"
#include "guide/WizardManager.h"
#include "logic/support/Debug.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "render/effects/CamPostEffects.h"
#include "world/behaviour/ControlledStates.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/level/SpawnMonsters.h"
#include "world/motion/Ground.h"
#include "world/roles/RoleDataElement.h"
#include "world/roles/RoleManager.h"
#include "world/roles/RolePartner.h"
#include "world/scene/EventArguments.h"

using base::Random;
using base::Vec3;
using ClientLogic::Debug;

namespace {

constexpr int FirstRoleID = 10;

float AnyHeading() { return static_cast<float>(Random::Range(0, 360)); }

template<class T>
T OrWarn(std::optional<T> parsed, std::type_identity_t<T> fallback, const char* warning) {
    if (!parsed) Debug::LogWarning(warning);
    return parsed.value_or(fallback);
}

} // namespace

int MobSpawnData::RanCount() {
    // 0 means not drawn yet, so a drawn 0 is drawn anew at the next activation. With 2 and 5 the
    // result is 2, 3 or 4 and then stays.
    if (_ranCount == 0) _ranCount = Random::Range(MinCount, MaxCount);
    return _ranCount;
}

// comingCount_ and isSended are left alone: the first counts timers that still run, the second
// keeps DeadedMessage to a single sending over all activations.
void MobSpawnTrigger::OnReset() {
    index = 0;
    RoleDeadCount = TotalRoleCount = 0;
    isAllDeaded = false;
}

void MobSpawnTrigger::OnSpawn() {
    if (!CanUse) return;
    OnReset();
    TotalRoleCount = comingCount_; // they will count in this activation
    dynamicRoles.clear();
    OnPlayBgSound();
    if (parent || !bornPos) bornPos = GetPointsAncher();
    Debug::Log("====怪物出生了：", ID);
    WizardManager::Report(WizardConditionType::OnMonsterBorn, ID);

    bool mayBeEmpty = false;
    for (int number = 0; MobSpawnData & entry : MobRoles) {
        const int count = entry.RanCount();
        // Chance alone can explain an empty entry if coin tosses thin it out, or if its count came
        // out as 0 from a range with other values. A wave that is empty by its setup, such as one
        // without entries, is not finished here.
        const bool isChance = count > 0 ? entry.IsRandom : entry.MinCount != entry.MaxCount;
        mayBeEmpty |= isChance && entry.RoleStaticID >= FirstRoleID && IsKnownRole(entry.RoleStaticID);
        for (int left = count; left > 0; --left) {
            if (entry.IsRandom && TriggerBase::RanTrueFalse()) continue;
            // Counted now and not when the role appears, so that early deaths can't end the wave:
            // with three expected, one death before the third arrives gives 1 against 3.
            ++TotalRoleCount;
            ++comingCount_;
            const auto timer = timerCollection.GetTimer<Utils::DelayTimer>(Random::Range(entry.MinTime, entry.MaxTime),
                                                                           {this, &MobSpawnTrigger::DelayCreateRole});
            timer->obj = number;
            timer->Active();
        }
        ++number;
    }
    if (!mayBeEmpty || TotalRoleCount > 0) return;
    const auto finish = [this](Utils::Timer&) {
        if (CanUse && TotalRoleCount == 0) Finish();
    };
    timerCollection.GetTimer<Utils::DelayTimer>(0, finish)->Active();
}

void MobSpawnTrigger::DelayCreateRole(Utils::Timer& timer) {
    if (!CanUse) return StopComing();
    --comingCount_;
    const MobSpawnData& entry = base::At(MobRoles, timer.obj.ToInt32());
    const std::optional<Pose> pose = entry.RoleStaticID >= FirstRoleID ? ChoosePose(entry) : std::nullopt;
    const base::Ref<Role> role = pose ? Man::Roles()->CreatRole(entry.RoleStaticID, false) : nullptr;
    if (!role) return;

    role->SetPosition(pose->position);
    role->SetRotationEuler(pose->angles);
    if (entry.group != GroupType::None) role->SetGroup(entry.group);
    DrawRules(*role, entry.BornTypes, entry.AITypes);
    SendTextEvent(entry.TriggerMessage);
    // Both hooks are in place before Awake, so a death or a summoned child during it is already
    // counted.
    Watch(*role);
    role->Partner().OnChildCreated = {this, &MobSpawnTrigger::AddChildRole};
    role->Data().ClusterID = entry.hashStr.empty() ? 0 : RoleManager::StringToClusterID(entry.hashStr);
    role->Awake();
    if (role) role->Behavior().Start<Born>(Born::CreatParam(role->BornRule()));
}

std::optional<MobSpawnTrigger::Pose> MobSpawnTrigger::ChoosePose(const MobSpawnData& entry) {
    constexpr float Lift = 0.3f;
    if (const auto tokens = base::SplitAny(entry.RoundRole, ","); tokens.size() >= 3) return PoseAroundRole(tokens);
    const std::size_t count = bornPos->positions.size();
    if (count == 0) return std::nullopt;
    // The first monsters take the points in order, later ones a random point: with 3 points, five
    // monsters get 0, 1, 2 and then two draws from 0 to 2.
    const std::size_t point =
        index < count ? index++ : static_cast<std::size_t>(Random::Range(0, static_cast<int>(count)));
    const Vec3 place = bornPos->positions[point];
    return Pose{(entry.isSnapMap ? Common::ClientTools::PhysicsCheckGroundY(place) : place) + Vec3::Up * Lift,
                bornPos->angles[point]};
}

std::optional<MobSpawnTrigger::Pose> MobSpawnTrigger::PoseAroundRole(std::span<const std::string_view> tokens) {
    enum Shape { Ring = 0, Box = 1 };
    const int roleID = OrWarn(base::ParseInt32(tokens[0]), 0, "RoundRole Role ID Error!");
    const int shape = OrWarn(base::ParseInt32(tokens[1]), Ring, "RoundRole Shape Error");
    if (shape == Box && tokens.size() < 4) return std::nullopt;
    const Role* centre = roleID == 0 ? Man::Roles()->Current() : Man::Roles()->FindRoleByStaticID(roleID);

    Vec3 position;
    if (centre && shape == Box) {
        const float length = OrWarn(base::ParseFloat(tokens[2]), 3, "RoundRole Length Error!");
        const float width = OrWarn(base::ParseFloat(tokens[3]), 3, "RoundRole Width Error!");
        position = DrawPlaceAround(*centre, [=](int draws) {
            constexpr float Sides[] = {0, 180, 90, 270}; // he may face a wall
            constexpr int DrawsAhead = 15;
            // Each side gets 15 draws before the next has its turn: 0 to 14 look ahead, 15 to 29
            // behind, 30 to 44 and 45 to 59 to the sides, and 60 starts ahead again.
            const float turn = Sides[static_cast<std::size_t>(draws / DrawsAhead) % std::size(Sides)];
            // With a target radius of 0.5, a length of 3 and a width of 4, x lies between -2 and 2
            // and z between 1 and 4, before the turn is applied.
            const Vec3 offset{Random::Range(-width / 2, width / 2), 0,
                              2 * centre->GetTargetRadius() + Random::Range(0.0f, length)};
            return centre->Position() + base::Quat::Euler(centre->RotationEuler() + Vec3::Up * turn) * offset;
        });
    } else if (centre && shape == Ring) {
        const float radius = OrWarn(base::ParseFloat(tokens[2]), 5, "RoundRole Radius Error!");
        position = DrawPlaceAround(*centre, [=](int) {
            const float distance = Random::Range(2 * centre->GetTargetRadius(), radius);
            return centre->Position() + base::Quat::Euler(0, AnyHeading(), 0) * Vec3::Forward * distance;
        });
    }
    return Pose{position, {0, AnyHeading(), 0}};
}

void MobSpawnTrigger::AddChildRole(Role& role) {
    ++TotalRoleCount;
    Watch(role);
}

void MobSpawnTrigger::Watch(Role& role) {
    dynamicRoles.push_back(&role);
    for (const EventNotify type : {EventNotify::Death, EventNotify::Resurrection})
        role.AddEvent(type, {this, &MobSpawnTrigger::OnMessage});
}

void MobSpawnTrigger::OnMessage(EventNotify type, Role& role, const RoleEventParam* /*param*/) {
    if (std::ranges::count(dynamicRoles, &role, &base::Ref<Role>::Get) == 0) return; // of an earlier round
    if (type == EventNotify::Resurrection) return void(--RoleDeadCount);
    ++RoleDeadCount;
    CheckDeaths();
}

void MobSpawnTrigger::CheckDeaths() {
    if (RoleDeadCount == 0) return;
    // The flag is exchanged only when the number fits, so other deaths don't use up the one
    // message. With a DeadedCount of 2 it goes out at the second death.
    if (RoleDeadCount == DeadedCount && !std::exchange(isSended, true)) SendTextEvent(DeadedMessage);
    if (RoleDeadCount == TotalRoleCount) Finish();
}

void MobSpawnTrigger::Finish() {
    // A monster that revives after the end and dies again makes the counts equal once more; the
    // flag, lowered by OnReset, stops a second report in the same activation.
    if (std::exchange(isAllDeaded, true)) return;
    WizardManager::Report(WizardConditionType::OnMonsterDie, ID);
    OnAllDead();
    SendTextEvents(AllDeadMessage);
}

void MobSpawnTrigger::StopTask() {
    GetNode()->SetActive(false);
    StopComing();
}

void MobSpawnTrigger::StopComing() {
    // Timers and count go together: OnSpawn starts its total from comingCount_, and a leftover
    // there would have the next wave wait for monsters that never come.
    timerCollection.CleanAllTimer();
    comingCount_ = 0;
}

void MobSpawnTrigger::SetRelativeParent(engine::Node* p) {
    parent = p;
    // Only the position is tied. With an unturned, unscaled parent at x = 10 and the trigger at
    // 12, 2 is stored, and GetPointsAncher puts the trigger at 22 once the parent is at 20.
    if (p) relativePos = p->InverseTransformPoint(GetNode()->Position());
}

PointsAncher MobSpawnTrigger::GetPointsAncher() {
    if (parent) GetNode()->SetPosition(parent->TransformPoint(relativePos));
    return PointsAncher::Of(*GetNode());
}

std::vector<int> MobSpawnTrigger::GetResID() const {
    std::vector<int> ids;
    for (const MobSpawnData& entry : MobRoles) ids.push_back(entry.RoleStaticID);
    return ids;
}

std::vector<int> MobSpawnTrigger::GetRoleID() const {
    std::vector<int> ids = GetResID();
    std::erase(ids, 0);
    return ids;
}

std::vector<PosRotPoint*> MobSpawnTrigger::GetAllMobPoints() const { return GetNode()->AllBelow<PosRotPoint>(); }

void MobSpawnTrigger::ClearAllMobPoint() {
    // The list is complete before the first node goes, and destroying one node can end points
    // below it, hence the question before each step.
    for (const PosRotPoint* point : GetAllMobPoints())
        if (!point->IsEnded()) engine::DestroyNow(point->GetNode());
}

void MobSpawnTrigger::RanPositon() {
    for (MobSpawnData& entry : MobRoles) entry.ClearPosAndRot();
    ApplyModifiedProperties();
}

void MobSpawnTrigger::ApplyMobSpawnModified() {
    for (std::size_t number = 0; number < MobRoles.size(); ++number) {
        MobSpawnData& entry = MobRoles[number];
        entry.Init(AreaSize);
        for (int i = 0; i < entry.PosCount; ++i) {
            const std::string name = base::Format("{0}_{1}_{2}", entry.RoleName, entry.RoleStaticID, i);
            engine::Node* node = GetNode()->FindChild(name);
            if (!node) node = engine::Node::Create(name, GetNode());
            node->SetLocalPosition(base::At(entry.PosList, i));
            node->SetLocalEulerAngles(base::At(entry.RotList, i));
            PosRotPoint& point = *node->GetOrAdd<PosRotPoint>();
            point.MobName = name;
            point.index = i;
            // The entry is looked up by its number at each use, because a stored address would
            // dangle once MobRoles reallocates. A number past the end gives null.
            point.posRotData = decltype(point.posRotData)::Guarded(
                this, [this, number] { return number < MobRoles.size() ? &MobRoles[number] : nullptr; });
        }
    }
}

void MobSpawnTrigger::AutoSetToMap() {
    for (PosRotPoint* point : GetAllMobPoints()) point->AutoSetToMap();
}

void MobTriggerArea::OnAdded() {
    GetAllMobSpawn();
    minCount = std::min(minCount, maxCount);
    // Range leaves out its upper end, so 1 is added: counts of 1 and 2 give Range(1, 3), which is
    // 1 or 2.
    RanTrigger(Random::Range(minCount, maxCount + 1));
}

void MobTriggerArea::GetAllMobSpawn() {
    if (!mobSpawnTriggers.empty()) return;
    for (MobSpawnTrigger* trigger : GetNode()->AllBelow<MobSpawnTrigger>()) mobSpawnTriggers.push_back(trigger);
}

void MobTriggerArea::CheckRandSet() {
    minCount = std::max(minCount, 0);
    maxCount = std::min(maxCount, static_cast<int>(mobSpawnTriggers.size()));
}

void MobTriggerArea::RanTrigger(int ranCount) {
    auto left = mobSpawnTriggers;
    std::erase(left, nullptr);
    for (; std::ssize(isDead_) < ranCount && !left.empty(); isDead_.push_back(false)) {
        // isDead_ grows only after the loop body, so its size here is the index of the flag that
        // this trigger will get. Erasing the pick from the copy keeps an entry from being drawn
        // twice.
        const auto picked = left.begin() + Random::Range(0, static_cast<int>(left.size()));
        (*picked)->OnAllDead =
            base::Delegate<void()>::Guarded(this, [this, wave = isDead_.size()] { OnAllDeaded(wave); });
        left.erase(picked);
    }
}

void MobTriggerArea::OnAllDeaded(std::size_t wave) {
    constexpr float Moment = 0.4f, Slowness = 0.5f, Blur = 0.06f;
    constexpr int Priority = 10;
    isDead_[wave] = true;
    if (std::ranges::find(isDead_, false) != isDead_.end()) return;
    // Lowered before the messages go out, so that a wave they set off counts toward the next
    // round.
    isDead_.assign(isDead_.size(), false);
    TimeController::Instance().ChangeTimeScale(Moment, Slowness, Priority);
    if (auto* camera = CamerasManager::Current()) camera->RadialBlur().StartEffect(Moment, Blur);
    SendTextEvents(AreaAllDeadMessage);
    WizardManager::Report(WizardConditionType::OnAreaMonsterDied, ID);
    SendTextEvent(base::Format("100({0})", ID));
}
