#pragma once

#include "base/Tracked.h"
#include "common/time/PassClock.h"
#include "common/time/TimeActionBase.h"
#include "resources/tables/Float3.h"
#include "resources/tables/LocalMapConfig.h"

class Role;
namespace engine {
class Node;
}
namespace Utils {
class Timer;
}

/// One effect that goes with an animation. Its times are on the clock of whoever plays it.
struct EffectLogicData {
    int id = 0;
    int effectID = 0;
    float startTime = 0;
    float endTime = 0;         // counts when it lies after the start
    float releaseBindTime = 0; // the same; from then on the effect stays where it is
    bool endDestroy = false;   // it goes with the animation, even though it would end by itself
    bool isBind = false;
    int pointType = 0; // below 0 the world, 0 the model, else one of its points
    Float3 positionOffset, elurOffset;

    template<class V>
    void Fields(V& v) {
        v("id", id);
        v("effectID", effectID);
        v("startTime", startTime);
        v("endTime", endTime);
        v("releaseBindTime", releaseBindTime);
        v("endDestroy", endDestroy);
        v("isBind", isBind);
        v("pointType", pointType);
        v("positionOffset", positionOffset);
        v("elurOffset", elurOffset);
    }
};

class EffectPlayConfig : public CLocalConfig<EffectPlayConfig> {
public:
    using Rows = std::vector<base::Shared<EffectLogicData>>;

    std::vector<Rows> dataList; // until Init; each list goes by the id of its first row

    /// Empty for an unknown id.
    const Rows& GetData(int id) const { return FindRow(data, id); }
    base::VariantList GetDataObject(int id) const override;
    void Load() override {}
    void Init() override;

    template<class V>
    void Fields(V& v) {
        ILocalConfig::Fields(v);
        v("dataList", dataList);
    }

private:
    std::unordered_map<int, Rows> data;
};

/// Plays the effects of one id on a role. Its owner sets the time and updates it.
class EffectPlayRole : public TimeActionBase {
public:
    void SetParent(Role* role);
    /// Counts when there is no role.
    void SetParent(engine::Node* parent);
    /// Forgets the effects of the last id.
    void Init(int playID, float passLength, bool isLoop);
    /// With `autoLoop`, `t` is the time since the start, which goes on over all passes (see PassClock); else it is one
    /// on the time line.
    void SetTime(float t, bool autoLoop = true);
    void Update() override;
    void SetLocalTimeScale(float) override {}
    /// Ends the effects as their rows say.
    void End();
    /// Ends them all at once.
    void Destroy();

private:
    struct PlayData {
        base::Shared<EffectLogicData> logicData;
        bool isStartPlay = false, isEnd = false, isReleaseBind = false;
        int effectID = 0; // unique
        bool isLoop = false;
    };

    void PlayDue();
    void BeginAnew();
    bool IsOver(const EffectLogicData& row) const;
    /// Its unique id.
    int CreatEffect(const EffectLogicData& row) const;
    void ReleaseBind(PlayData& slot) const;

    PassClock clock_;
    base::Ref<Role> _role;
    base::Ref<engine::Node> parentTrans;
    std::vector<PlayData> playData;
};

/// Plays the effects on a clock of its own.
class EffectPlayRoleEx : public EffectPlayRole {
public:
    enum class EffectPlayRoleExState { None, Running, Ending };

    ~EffectPlayRoleEx() override { StopTimers(); }
    /// With a total time of 0 or less it runs until it is stopped.
    void Init(float totalTime, Role* role, int playID, float passLength, bool isLoop);
    void Init(Role* role, int playID, float passLength, bool isLoop) { Init(0, role, playID, passLength, isLoop); }
    void Start();
    void Stop() { EndAs(EffectPlayRoleExState::None); }
    void InternalEnd() { EndAs(EffectPlayRoleExState::Ending); }

    EffectPlayRoleExState State = EffectPlayRoleExState::None;

private:
    void EndAs(EffectPlayRoleExState next);
    void StopTimers();

    std::shared_ptr<Utils::Timer> timer1, timer2; // the steps, the end
};
