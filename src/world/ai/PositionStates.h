#pragma once

#include "world/ai/ActionStates.h"

// AI states that place a role toward another one, or toward points. Distances are on the ground, to the other's rim.

/// Away from the controller's target, for three seconds at most.
class AIStateFlee : public AiMovingState {
public:
    explicit AIStateFlee(float stopFleeDis) : stopDis(stopFleeDis) {}
    void Enter() override;
    void Update() override;

private:
    float stopDis;
    base::Ref<ITargetable> target;
};

/// Away from the controller's CurrentFleePos.
class AIStateFleePoint : public AiMovingState {
public:
    explicit AIStateFleePoint(float stopFleeDis) : stopDis(stopFleeDis) {}
    void SetFleeLength(float length) { stopDis = length; }
    void Enter() override;

private:
    float stopDis;
};

/// Faces the controller's target, and gives up when it is gone.
class AiStateFocusTarget : public BaseAiState {
public:
    void Enter() override;
    void Update() override;

private:
    base::Ref<ITargetable> currentTarget;
};

/// Faces the controller's target, and closes in whenever it gets too far. Never ends.
class AiStateFocusKeepDis : public BaseAiState {
public:
    AiStateFocusKeepDis(float minStop, float maxStop, float startAproach)
        : stopDisMin(minStop), stopDisMax(maxStop), startAproachDis(startAproach) {}
    void Enter() override;
    void Update() override;

private:
    bool ShouldApproach() const;
    void SetApproaching(bool approach);

    float stopDisMin, stopDisMax, startAproachDis, stopDis = 0;
    bool isApproaching = false;
    base::Ref<ITargetable> currentTarget;
};

/// Stays with the controller's move target until that dies: runs from `followDis` on, and rests within `stopDis`.
class AiStateFollowSomone : public AiMovingState {
public:
    AiStateFollowSomone(float stopDis, float followDis) : _stopDis(stopDis), _followDis(followDis) {}
    void Enter() override;
    void Update() override;

protected:
    /// `arrived` is false at the entry.
    virtual void Rest(bool arrived);
    virtual bool MayRun() const { return true; }

    float _stopDis, _followDis;
    base::Ref<ITargetable> currentTarget;

private:
    void Run();

    bool isRunning = false;
};

/// Stays with the move target like AiStateFollowSomone, but wanders around it in place of resting.
class AiStateRandomFollow : public AiStateFollowSomone {
public:
    explicit AiStateRandomFollow(float followDis) : AiStateFollowSomone(followDis, followDis) {}

protected:
    void Rest(bool arrived) override;
    bool MayRun() const override;

private:
    float mStartTime = 0, mStateTime = 0; // of wandering
};

/// From waypoint to waypoint.
class AIStateRunAlonePath : public AiMovingState {
public:
    void SetPath(std::vector<base::Vec3> path, int startIndex);
    void Enter() override;

private:
    void RunToCurrent();
    void FinishCurrentPath();

    std::vector<base::Vec3> _path;
    int _startIndex = 0, currentIndex = 0;
};

/// Up to an NPC, until they all but touch.
class AIStateGoTalkToNpc : public BaseAiState {
public:
    void SetTargetNPC(Role* npc);
    void Enter() override;
    void Update() override;

private:
    base::Ref<Role> taregtNPC;
};
