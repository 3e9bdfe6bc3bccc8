#pragma once

#include "common/framework/CSScriptBase.h"
#include "common/time/TimeActionBase.h"

class Role;

/// Something that a role does over time and that can be broken off: a skill, a finisher.
class BehaviourBase : public CSScriptBase, public ILocalTime {
public:
    float TimeScale() const override { return localtimeScale; }
    void SetLocalTimeScale(float scale) override { localtimeScale = scale; }

    virtual void Init(Role& role);
    void Start();
    /// Once per frame.
    virtual void Update();
    /// Nothing unless it runs.
    virtual void Break();
    void Destroy();

    virtual bool Finished() const { return isFinished; }
    /// The role may do something else.
    bool Free() const { return isFree; }
    bool Enable() const { return enable; }
    void SetEnable(bool value) { enable = value; }
    bool IsRunning() const { return enable && !Finished(); }

protected:
    virtual void Active() {}
    virtual void OnUpdate() {}
    virtual void OnFinish() {}
    virtual void OnBreak() {}
    virtual void OnDestroy() {}

    float DeltaTime() const;
    static float Time();

    base::Ref<Role> _role;
    bool enable = true;
    bool isFinished = false;
    bool isFree = false;
    bool released = false;
    float localtimeScale = 1;
};
