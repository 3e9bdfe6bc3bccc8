// Checkpoints for the machines of a map that carry somebody or something.

#include "common/framework/Man.h"
#include "engine/core/Time.h"
#include "logic/support/Debug.h"
#include "presentation/stages/WorldAccess.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "render/paths/GoPath.h"
#include "resources/tables/ConfigResourceFinder.h"
#include "world/body/RoleMotion.h"
#include "world/content/checkpoints/LevelTools.h"
#include "world/content/checkpoints/Register.h"
#include "world/level/ActiveLine.h"
#include "world/level/CheckpointBase.h"
#include "world/level/MarkSceneObject.h"
#include "world/roles/RoleManager.h"
#include "world/scene/EventArguments.h"
#include "world/scene/ScenePointConfig.h"

using base::Vec3;

namespace {

using Marked = base::Ref<MarkSceneObject>;

void Show(const Marked& object, bool isShown) {
    if (object) object->SetActive(isShown);
}

/// The places of a group of points; none when it has fewer than that.
std::vector<Vec3> PlacesOf(int group, std::size_t least) {
    std::vector<Vec3> places;
    // All or nothing: a group of one point, asked for at least two, gives an empty list. Callers
    // therefore test for empty once and may then use the indices they asked for.
    if (const auto points = ScenePointConfig::Instance().Item(group); points && points->Points.size() >= least)
        for (const ScenePoint& point : points->Points) places.emplace_back(point.Position);
    return places;
}

struct CheckpointCementCarryConfigItem : CheckpointConfigItem {
    int plate = 0, enterTrigger = 0, enterWall = 0, exitWall = 0; // marked objects
    int move = 0, camera = 0;                                     // paths

    template<class V>
    void Fields(V& v) {
        CheckpointConfigItem::Fields(v);
        v("plate", plate);
        v("enterTrigger", enterTrigger);
        v("enterWall", enterWall);
        v("exitWall", exitWall);
        v("move", move);
        v("camera", camera);
    }
};

/// A plate that carries the player along a path, once, while the camera flies along another.
class CheckpointCementCarry final : public CheckpointOf<CheckpointCementCarryConfigItem> {
public:
    void Init() override {
        plate = FindSceneObj(Data->plate);
        enterTrigger = FindSceneObj(Data->enterTrigger);
        enterWall = FindSceneObj(Data->enterWall);
        exitWall = FindSceneObj(Data->exitWall);
        if (enterTrigger) enterTrigger->EnableCollider({this, &CheckpointCementCarry::OnEnter}, {});
        Show(enterWall, false);
        Show(exitWall, true);
    }
    // The two pointers are the state of the ride. Both end handlers must clear theirs before they
    // ask this, or the player would stay held.
    bool IsPlaying() const override { return tweenMove || tweenCamera; }
    void Cleanup() override {
        // Only for a flight that is still under way: OnCameraEnd clears the pointer and gives the
        // camera back itself. The test has to come before the tween is cleaned up.
        if (tweenCamera) CamerasManager::Camera().GiveBack();
        CleanupFunc::Cleanup(tweenMove);
        CleanupFunc::Cleanup(tweenCamera);
        player_.Leave();
        HoldPlayer(false);
        for (Marked* object : {&plate, &enterTrigger, &enterWall, &exitWall}) CleanupFunc::Cleanup(*object);
    }

private:
    void OnEnter(engine::Collider&, engine::Collider&) {
        // The trigger is switched off at the first touch, which is what makes the ride happen
        // once; a second touch would start it over under the player.
        enterTrigger->DisableCollider({this, &CheckpointCementCarry::OnEnter}, {});
        Show(enterWall, true);
        HoldPlayer(true);
        if (plate) {
            player_.Board(Client::CurrentRole(), *plate->GetNode());
            // The path is only prepared here. The plate sets off at the Restart below, when the
            // camera has been started too.
            tweenMove = GoPath::CreatePath(plate->GetNode(), Data->move, {},
                                           GoPath::Handler::ThisLife(this, &CheckpointCementCarry::OnMoveEnd));
        }
        // Must be set before Arrive can run. Arrive asks IsPlaying whether the camera still flies,
        // and with the pointer not yet filled it would free the player at the start of the flight.
        tweenCamera = CamerasManager::Camera().StartMoveAnimatorSmooth(
            Data->camera, {}, CallBack::ThisLife(this, &CheckpointCementCarry::OnCameraEnd), true);
        // What can't start has ended, or the player would be held for ever.
        tweenMove ? tweenMove->Restart() : Arrive();
    }
    /// The player can still be hurt.
    void HoldPlayer(bool holds) {
        // The state of the player follows the answer of the lock: where that is false, he is left
        // as he is. Arrive, OnCameraEnd and Cleanup can all ask for a release.
        if (!(holds ? input_.Hold() : input_.Release())) return;
        if (Role* player = Client::CurrentRole()) player->SetStateValue(RoleStateValue::Not_Targetable, holds);
    }
    void OnMoveEnd(engine::AbstractTween&) { Arrive(); }
    // Lets the player off and opens the exit at once, but gives the input back only after the
    // later of the two ends. With 8 seconds for the plate and 10 for the camera, he is off at 8
    // and can act at 10.
    void Arrive() {
        tweenMove = nullptr;
        player_.Leave();
        Show(exitWall, false);
        if (!IsPlaying()) HoldPlayer(false);
    }
    // The mirror of Arrive. If the camera ends at 6 seconds and the plate at 8, the view returns
    // at 6 and the input at 8.
    void OnCameraEnd() {
        tweenCamera = nullptr;
        if (!IsPlaying()) HoldPlayer(false);
        CamerasManager::Camera().GiveBack();
    }

    Marked plate, enterTrigger, enterWall, exitWall;
    engine::TweenPtr tweenMove, tweenCamera;
    Level::Passenger player_;
    InputLock input_;
};

struct CheckpointDiantiConfigItem : CheckpointConfigItem {
    int dianti = 0; // the platform
    std::vector<int> walls;
    float spawnTime = 0; // of the ride
    int pointID = 0;     // a group of scene points: from its first to its second
    CheckpointActiveLineConfigItem doneActive, startActive;
    int npcID = 0; // the static id of a role that comes along

    template<class V>
    void Fields(V& v) {
        CheckpointConfigItem::Fields(v);
        v("dianti", dianti);
        v("walls", walls);
        v("spawnTime", spawnTime);
        v("pointID", pointID);
        v("doneActive", doneActive, ResourceMark);
        v("startActive", startActive, ResourceMark);
        v("npcID", npcID);
    }
};

/// An elevator, fenced in while it moves.
class CheckpointDianti final : public CheckpointOf<CheckpointDiantiConfigItem> {
public:
    void Init() override {
        dianti = FindSceneObj(Data->dianti);
        // The walls start hidden, so that the platform can be entered; Active shows them and
        // Arrive hides them again.
        for (const int id : Data->walls) Show(walls.emplace_back(FindSceneObj(id)), false);
        startActive = std::make_unique<CheckpointActiveLineConfigItemFunc>(Data->startActive);
        doneActive = std::make_unique<CheckpointActiveLineConfigItemFunc>(Data->doneActive);
    }
    void Active() {
        const std::vector<Vec3> way = PlacesOf(Data->pointID, 2);
        // Checked before anything is started, so a missing platform or too few points leave the
        // fence down and the start line unsent.
        if (!dianti || way.empty()) return;
        engine::Node& platform = *dianti->GetNode();
        startActive->Active();
        Role* player = Client::CurrentRole();
        // Without a player both gaps are 0, so the comparison below is false and the platform
        // isn't fetched.
        const auto gap = [&](Vec3 place) { return player ? Distance(player->Position(), place) : 0; };
        // Fetches the platform only if the player is nearer to the start than to it. With the
        // start at 0, the platform left at 20 and the player at 1, the gaps are 1 and 19, so it
        // comes. If he stands on it, it stays until he has boarded.
        if (gap(way[0]) < gap(platform.Position())) platform.SetPosition(way[0]); // it may be where it went last
        if (Role* boarded = player_.Board(player, platform))
            boarded->SetPosition(boarded->Position() + Vec3::Up * Lift);
        // An NPC that isn't found alive comes as null, which Board ignores, so the ride goes on
        // without it.
        npc.Board(Man::Roles()->FindAlive(Data->npcID), platform);
        for (const Marked& wall : walls) Show(wall, true);
        // An order during a ride replaces it: the old tween goes, and its arrival with it, before
        // a new one starts from the first point.
        CleanupFunc::Cleanup(tween);
        tween =
            Level::Move(platform, way[0], way[1], Data->spawnTime, CallBack::ThisLife(this, &CheckpointDianti::Arrive));
    }
    void Cleanup() override {
        npc.Leave();
        LetPlayerOff();
        CleanupFunc::Cleanup(dianti);
        CleanupFunc::Cleanup(walls);
        CleanupFunc::Cleanup(startActive);
        CleanupFunc::Cleanup(doneActive);
        CleanupFunc::Cleanup(tween);
    }

private:
    static constexpr float Lift = 0.2f; // of the player, so that the platform doesn't rise into him

    // The line at the end comes last, so whatever it sets off finds the fence open and the riders
    // off the platform.
    void Arrive() {
        npc.Leave();
        for (const Marked& wall : walls) Show(wall, false);
        LetPlayerOff();
        doneActive->Active();
    }
    // Leave gives null when nobody was aboard or another platform has taken him, and then he isn't
    // moved.
    void LetPlayerOff() {
        Role* boarded = player_.Leave();
        if (!boarded) return;
        constexpr float MostLift = 1; // each order to go has lifted him a little
        const float height = boarded->Position().y - boarded->Motion().GetMapHeight();
        // One order to go leaves him 0.2 above the floor and four leave him 0.8, so he comes down.
        // At 6 above the map he stays at that height.
        if (height < MostLift) boarded->Motion().ComeDown(); // else the storey has no floor, and he would fall
    }

    Marked dianti;
    std::vector<Marked> walls;
    std::unique_ptr<CheckpointActiveLineConfigItemFunc> doneActive, startActive;
    engine::TweenPtr tween;
    Level::Passenger player_, npc;
};

struct CheckpointMoveObjConfigItem : CheckpointConfigItem {
    int obj = 0;
    Tran fromPoint, toPoint;
    float speed = 0;

    template<class V>
    void Fields(V& v) {
        CheckpointConfigItem::Fields(v);
        v("obj", obj);
        v("fromPoint", fromPoint);
        v("toPoint", toPoint);
        v("speed", speed);
    }
};

/// Moves a marked object in a straight line.
class CheckpointMoveObj final : public CheckpointOf<CheckpointMoveObjConfigItem> {
public:
    CheckpointMoveObj() { Wants(EachFrame); }

    void Init() override { obj = FindSceneObj(Data->obj); }
    void Active() {
        ClientLogic::Debug::LogFormat("----------Move:{0}", Data->fromPoint.ToString());
        // Also restarts a move that is half done, from the first point.
        t = 0;
    }
    // Stops the object where it is: OnFrame returns before it sets a position.
    void Disactive() { t = 1; }
    void Cleanup() override { CleanupFunc::Cleanup(obj); }

private:
    void OnFrame() override {
        if (t >= 1 || !obj) return;
        const Vec3 from = Data->fromPoint.GetPos(), to = Data->toPoint.GetPos();
        const float dis = Distance(from, to);
        // The share of the way grows by the distance covered in this frame over the whole
        // distance. With 10 units to go, a speed of 2 and a frame of 0.05 seconds it grows by
        // 0.01, so the move takes 5 seconds. The cap makes the last step land on the target. With
        // no distance or no speed the object is put there at once, without a division by zero.
        t = dis > 0 && Data->speed > 0 ? std::min(1.0f, t + engine::Time::Delta() * Data->speed / dis) : 1;
        obj->GetNode()->SetPosition(from + (to - from) * t);
    }

    Marked obj;
    float t = 1; // below 1 while it moves
};

struct CheckpointXiagulieche_yunzai_ConfigItem : CheckpointConfigItem {
    int Huoche = 0;      // the carrier
    int HuochePoint = 0; // a group of scene points: where it comes from, stops, and goes to
    float InTime = 0, OutTime = 0;
    std::string DownClip;                         // lowers its load
    std::vector<std::string> BMsg, DownMsg, CMsg; // it has come, has lowered, has gone

    template<class V>
    void Fields(V& v) {
        CheckpointConfigItem::Fields(v);
        v("Huoche", Huoche);
        v("HuochePoint", HuochePoint);
        v("InTime", InTime);
        v("DownClip", DownClip);
        v("BMsg", BMsg, base::StoredArray());
        v("DownMsg", DownMsg, base::StoredArray());
        v("OutTime", OutTime);
        v("CMsg", CMsg, base::StoredArray());
    }
};

/// A carrier that comes in, lowers its load, and leaves when it is told to.
class CheckpointXiagulieche_yunzai final : public CheckpointOf<CheckpointXiagulieche_yunzai_ConfigItem> {
    using Self = CheckpointXiagulieche_yunzai;

public:
    CheckpointXiagulieche_yunzai() { Wants(EachFrame); }

    void Init() override {
        Huoche = FindSceneObj(Data->Huoche);
        // Three are needed because the way out runs from index 1 to index 2.
        HuochePoint = PlacesOf(Data->HuochePoint, 3);
    }
    // Each starts only its own course anew: the other one's messages still come, but it goes where it was sent last.
    void ComeIn() {
        latest_ = &coming_;
        coming_.Cleanup();
        // A message still waiting from the last lowering must not arrive while the carrier comes
        // in anew.
        lowering_.Cleanup();
        // Puts the load back to the first pose of the clip without playing it: the clip is enabled
        // just for one sample at time 0. A clip that was found also means that carrier and
        // animation exist, so they aren't tested again.
        if (engine::AnimationState* clip = DownClip()) {
            clip->enabled = true;
            clip->time = 0;
            Huoche->CurrentAni()->Sample();
            clip->enabled = false;
        }
        Drive(coming_, 0, Data->InTime, CallBack::ThisLife(this, &Self::Arrive));
    }
    // The load goes up first, by the same clip played backwards, and the carrier leaves when that
    // is over. With a clip of 2 seconds and an OutTime of 5, the last messages come 7 seconds
    // after the order. Without a clip the wait is 0.
    void ComeOut() {
        latest_ = &leaving_;
        lowering_.Cleanup();
        leaving_.Cleanup();
        leaving_.AddTimepoint(PlayDownClip(false), CallBack::ThisLife(this, &Self::Leave));
    }
    void Cleanup() override {
        // The courses go first, since a timepoint that still fired could start a new move or send
        // messages.
        for (TimelineWrap* course : {&coming_, &lowering_, &leaving_}) course->Cleanup();
        CleanupFunc::Cleanup(tweenMove);
        CleanupFunc::Cleanup(Huoche);
    }

private:
    // The first messages go out on arrival and the second ones when the clip has run. With an
    // InTime of 4 and a clip of 2 seconds they come at 4 and at 6.
    void Arrive() {
        const float wait = PlayDownClip(true);
        SendTextEvents(Data->BMsg);
        lowering_.AddTimepoint(wait, [this] { SendTextEvents(Data->DownMsg); });
    }
    void Leave() {
        Drive(leaving_, 1, Data->OutTime, [this] { SendTextEvents(Data->CMsg); });
    }
    /// From that point to the next, wherever it was on its way.
    void Drive(TimelineWrap& course, std::size_t from, float seconds, CallBack then) {
        if (!Huoche || HuochePoint.empty()) return;
        // Added before the test for the latest order, so a course that has been overtaken still
        // sends its messages on time and merely leaves the carrier alone. The end is timed here
        // and not by the tween, which may be replaced on the way.
        course.AddTimepoint(seconds, std::move(then));
        if (latest_ != &course) return;
        CleanupFunc::Cleanup(tweenMove);
        tweenMove = Level::Move(*Huoche->GetNode(), HuochePoint[from], HuochePoint[from + 1], seconds, {});
    }
    /// Null when the carrier has no such clip.
    engine::AnimationState* DownClip() const {
        return Huoche && Huoche->CurrentAni() ? Huoche->CurrentAni()->State(Data->DownClip) : nullptr;
    }
    /// Gives its length.
    float PlayDownClip(bool forwards) const {
        engine::AnimationState* clip = DownClip();
        if (!clip) return 0;
        Huoche->CurrentAni()->Play(Data->DownClip);
        // Backwards means a speed of -1 from the end of the clip. From progress 0 it would have
        // nothing left to play.
        clip->speed = forwards ? 1 : -1;
        clip->SetProgress(forwards ? 0 : 1);
        return clip->Length();
    }
    void OnFrame() override {
        if (Level::IsTestKey(*this, 'F')) ComeIn();
        if (Level::IsTestKey(*this, 'V')) ComeOut();
    }

    Marked Huoche;
    std::vector<Vec3> HuochePoint;
    engine::TweenPtr tweenMove;
    TimelineWrap coming_, lowering_, leaving_;
    // Compared with the address of a course, and not followed.
    const TimelineWrap* latest_ = nullptr;
};

struct CheckpointXiagulieche_oil_ConfigItem : CheckpointConfigItem {
    int OilID = 0, OilPos = 0, OilHP = 0;
    HurtInfoConfigItem OilHurt;
    int OilHurtEffect = 0, OilHurtSound = 0;
    float OilHurtRadius = 0;

    template<class V>
    void Fields(V& v) {
        CheckpointConfigItem::Fields(v);
        v("OilID", OilID);
        v("OilPos", OilPos);
        v("OilHP", OilHP);
        v("OilHurt", OilHurt);
        v("OilHurtEffect", OilHurtEffect);
        v("OilHurtSound", OilHurtSound);
        v("OilHurtRadius", OilHurtRadius);
    }
};

/// Level scripts name it beside the carrier; nothing is built on its row.
class CheckpointXiagulieche_oil final : public CheckpointOf<CheckpointXiagulieche_oil_ConfigItem> {
public:
    // An order to it changes nothing; the operation is there so that the name can be registered
    // below.
    void Active() {}
};

} // namespace

void RegisterMovingMechanisms() {
    // Has no operations, as its ride is started by the trigger it finds in Init and not by an
    // event.
    CheckpointCementCarry::Register<CheckpointCementCarry>("CheckpointCementCarry");
    CheckpointDianti::Register<CheckpointDianti>("CheckpointDianti").Operation("Active", &CheckpointDianti::Active);
    CheckpointMoveObj::Register<CheckpointMoveObj>("CheckpointMoveObj")
        .Operation("Active", &CheckpointMoveObj::Active)
        .Operation("Disactive", &CheckpointMoveObj::Disactive);
    using Carrier = CheckpointXiagulieche_yunzai;
    // The name of the row is given outright here and for the oil: both have an underscore before
    // ConfigItem, which the rows above lack.
    Carrier::Register<Carrier>("CheckpointXiagulieche_yunzai", "CheckpointXiagulieche_yunzai_ConfigItem")
        .Operation("ComeIn", &Carrier::ComeIn)
        .Operation("ComeOut", &Carrier::ComeOut);
    using Oil = CheckpointXiagulieche_oil;
    Oil::Register<Oil>("CheckpointXiagulieche_oil", "CheckpointXiagulieche_oil_ConfigItem")
        .Operation("Active", &Oil::Active);
}
