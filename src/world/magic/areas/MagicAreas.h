#pragma once

#include "common/time/Timer.h"
#include "world/battle/CheckTargetArea.h"
#include "world/magic/MagicObject.h"
#include "world/motion/TimeLineEvent.h"

class EffectBase;

struct MagicAreaObjectData : MagicObjectData {
    float areaTime = 0;
    float radiusuCorrect = 0;
    float checkHeight = 0; // above and below; 0 for any
    int areaEffectID = 0, areaColliderID = 0;
    bool useRadius = false;
    bool useEffectCollider = false; // goes before the radius

    template<class V>
    void Fields(V& v) {
        MagicObjectData::Fields(v);
        v("areaTime", areaTime);
        v("radiusuCorrect", radiusuCorrect);
        v("checkHeight", checkHeight);
        v("areaEffectID", areaEffectID);
        v("areaColliderID", areaColliderID);
        v("useRadius", useRadius);
        v("useEffectCollider", useEffectCollider);
    }
};

/// Marks a place for a while, and knows which targets are inside.
class MagicAreaObject : public WithRow<MagicAreaObjectData, MagicObject> {
public:
    TargetList GetInAreaTarget() const { return checker ? checker->InAreaTarget() : TargetList(); }

protected:
    /// Where it is born, now or after a delay in game time.
    void CreatArea(float delay = 0);
    bool IsAreaCreated() const { return checker != nullptr; }
    void CheckInUpdate();
    // Those inside leave when it ends.
    virtual void OnTargetEnter(const TargetList& /*targets*/) {}
    virtual void OnTargetExit(const TargetList& /*targets*/) {}
    /// As large as the area, in the colour of its side.
    void ShowWarning(int effectID);
    void OnEnded(bool fade) override;

    float areaTimeCount = 0; // since it has what finds its targets
    bool isBlind = false;    // until the physics tells whom the colliders of its effect meet

private:
    void CreatAreaDelay(Utils::Timer&) { CreatArea(); }
    void SetEffectCollider(EffectBase& body, const base::Variant& par);
    void OnFixedUpdate() override;

    MagicEffect areaEffect, waringEffect;
    CheckTargetSphereArea checkArea;
    CheckTargetColliderArea colliderArea;
    CheckTargetAreaBase* checker = nullptr; // one of the two
    std::shared_ptr<Utils::Timer> timer;
};

struct MagicAreaData : MagicAreaObjectData {
    int bornEffect = 0;
    float areaDelayTime = 0;
    int bornSound = 0, checkTimes = 0, warningEffectID = 0;

    template<class V>
    void Fields(V& v) {
        MagicAreaObjectData::Fields(v);
        v("bornEffect", bornEffect);
        v("areaDelayTime", areaDelayTime);
        v("bornSound", bornSound);
        v("checkTimes", checkTimes);
        v("warningEffectID", warningEffectID);
    }
};

/// Strikes those inside a number of times, spread over the area's time. Its reports count the strikes.
class MagicArea : public WithRow<MagicAreaData, MagicAreaObject> {
public:
    void LoadConfigFromObject(const std::shared_ptr<LocalLogicData>& row) override;
    void SetHarmInfo(HarmInfo::Ptr info) override;
    void SetCheckTimes(int times) { _times = times; }
    int CheckCount() const { return checkCount; }
    bool ChecksAgain() const { return checkCount < _times; }

protected:
    int checkCount = 0;

private:
    void OnBorn() override;
    void OnUpdate() override;

    int _times = 1;
    float frequency = 0;
};

struct MagicAreaDelayExplodeData : MagicAreaData {
    float delayExplodeTime = 0; // of its life time
    int triggerEffect = 0;

    template<class V>
    void Fields(V& v) {
        MagicAreaData::Fields(v);
        v("delayExplodeTime", delayExplodeTime);
        v("triggerEffect", triggerEffect);
    }
};

/// Waits, then explodes in a sphere: once in each frame, as often as its row says.
class MagicAreaDelayExplode final : public WithRow<MagicAreaDelayExplodeData, MagicArea> {
    void OnBorn() override;
    void OnUpdate() override;
};

struct MagicEnterExitAreaData : MagicAreaObjectData {
    int bornSound = 0, warningEffectID = 0;

    template<class V>
    void Fields(V& v) {
        MagicAreaObjectData::Fields(v);
        v("bornSound", bornSound);
        v("warningEffectID", warningEffectID);
    }
};

/// Only reports who comes and who goes.
class MagicEnterExitArea : public WithRow<MagicEnterExitAreaData, MagicAreaObject> {
public:
    enum Report { Enter = 0, Exit = 1 };

protected:
    void OnBorn() override;

private:
    void OnUpdate() override { CheckInUpdate(); }
    void OnTargetEnter(const TargetList& targets) override;
    void OnTargetExit(const TargetList& targets) override;
};

struct MagicAreaYuYinChuanSongData : MagicEnterExitAreaData {
    int bombID = 0, explodeID = 0;

    template<class V>
    void Fields(V& v) {
        MagicEnterExitAreaData::Fields(v);
        v("bombID", bombID);
        v("explodeID", explodeID);
    }
};

/// Reports who comes and goes, and explodes when its time is up. Ended before, it leaves the bomb's effect to run out.
class MagicAreaYuYinChuanSong final : public WithRow<MagicAreaYuYinChuanSongData, MagicEnterExitArea> {
public:
    void Explode();

private:
    void OnBorn() override;
    void OnLifeEnd() override;
    void OnEnded(bool fade) override;

    MagicEffect bomb;
};

struct MagicSpreadAreaData : MagicAreaObjectData {
    int bornEffect = 0;
    float areaDelayTime = 0;
    int bornSound = 0, checkTimes = 0;
    std::vector<float> checkTimePoint; // with as many radii as steps; else they are spread over its life
    std::vector<float> radius, angle;  // of each step
    bool isInclude = false;            // else a step leaves out the inner part of the one before

    template<class V>
    void Fields(V& v) {
        MagicAreaObjectData::Fields(v);
        v("bornEffect", bornEffect);
        v("areaDelayTime", areaDelayTime);
        v("bornSound", bornSound);
        v("checkTimes", checkTimes);
        v("checkTimePoint", checkTimePoint, base::StoredArray());
        v("radius", radius, base::StoredArray());
        v("angle", angle, base::StoredArray());
        v("isInclude", isInclude);
    }
};

/// A wave: harms the enemies of its owner in growing sectors. It reports nobody.
class MagicSpreadArea final : public WithRow<MagicSpreadAreaData, MagicAreaObject> {
public:
    /// Without a direction the sectors are circles.
    void SetBornForward(Vec3 forward) { mBornForward = forward; }
    void Spwan() override;

private:
    void OnBorn() override;
    void OnUpdate() override;
    void OnEnded(bool fade) override;
    void DoHarm();
    TargetList SelectTargets(std::size_t step, float inset) const;

    TimeLineEvent mTimeEvent;
    Vec3 mBornForward;
    std::size_t mTimesCount = 0;
};
