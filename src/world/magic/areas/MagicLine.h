#pragma once

#include "common/nodes/TransformObject.h"
#include "common/time/Timer.h"
#include "resources/tables/Float3.h"
#include "world/magic/MagicObject.h"

class EffectBase;

struct MagicLineData : MagicObjectData {
    float connectCostTime = 0;
    int sourceEffect = 0, endEffect = 0, lineEffect = 0, touchEffect = 0, touchSound = 0, loopSound = 0;

    template<class V>
    void Fields(V& v) {
        MagicObjectData::Fields(v);
        v("connectCostTime", connectCostTime);
        v("sourceEffect", sourceEffect);
        v("endEffect", endEffect);
        v("lineEffect", lineEffect);
        v("touchEffect", touchEffect);
        v("touchSound", touchSound);
        v("loopSound", loopSound);
    }
};

/// A line that grows from one moving point to another, tells when it is there, and then stays between them. It harms
/// nobody. Without both points, or without its effect, it ends at its birth.
class MagicLine final : public WithRow<MagicLineData, MagicObject> {
public:
    void Recycle() override;

    base::Ref<TransformObject> startTrans, endTrans;
    base::Delegate<void(MagicObject& line)> OnReachTargetTrans;

private:
    void OnBorn() override;
    void OnUpdate() override;
    void OnEnable(bool on) override;
    void OnEnded(bool fade) override;
    void SetTrans(EffectBase& body, const base::Variant& par);

    MagicEffect source, line, tip;
    std::unique_ptr<TransformObject> moveEndTrans; // new in each life, since effects follow it while they fade
    Vec3 startPos, endPos;                         // as last seen
    bool isConnected = false;
};

struct MagicSputteringData : MagicObjectData {
    float radius = 0; // in which it finds the next one
    int bindEffectID = 0, bindType = 0;
    Float3 bindOffset, bindRot;
    int magicLineID = 0;
    int delayTime = 0; // seconds from a strike to the next jump
    int sputteringTimes = 0;
    int effectPoint = 0;

    template<class V>
    void Fields(V& v) {
        MagicObjectData::Fields(v);
        v("radius", radius);
        v("bindEffectID", bindEffectID);
        v("bindType", bindType);
        v("bindOffset", bindOffset);
        v("bindRot", bindRot);
        v("magicLineID", magicLineID);
        v("delayTime", delayTime);
        v("sputteringTimes", sputteringTimes);
        v("effectPoint", effectPoint);
    }
};

/// A chain that strikes a target and then jumps on, along a line, to other enemies of its owner. It ends after its last
/// jump, or with a target that is dead.
class MagicSputtering final : public WithRow<MagicSputteringData, MagicObject> {
public:
    /// Strikes the first one at once; null ends the chain.
    void SetCurrentTarget(base::Ref<ITargetable> target);

private:
    void HarmAndEffectHandle();
    bool Mark(ITargetable& target);
    void OnTimer(Utils::Timer& timer);
    void LinkNext();
    ITargetable& GetNextTarget() const;
    TransformObject* LinkPoint(ITargetable& target) const;
    void OnReachHandle(MagicObject&) { HarmAndEffectHandle(); }
    /// One that ends on its way takes the chain with it.
    void OnLineEnd(MagicObject&, const base::VariantList&) {
        if (mMagicLine) Destroy();
    }
    void OnEnable(bool on) override;
    void OnEnded(bool fade) override;
    void EndLine(bool fade);

    MagicEffect mark;
    base::Ref<MagicLine> mMagicLine;
    base::Ref<ITargetable> mCurrentTarget;
    int mTimeCount = 0; // jumps
    std::shared_ptr<Utils::Timer> mDelayTimer;
};
