#pragma once

#include "world/level/ActiveLine.h"

struct NPCMovetoConfigItem {
    Float3 moveto;

    template<class V>
    void Fields(V& v) {
        v("moveto", moveto);
    }
};

struct NPCAnimConfigItem {
    std::string clipName;
    int clipEventID = 0;

    template<class V>
    void Fields(V& v) {
        v("clipName", clipName);
        v("clipEventID", clipEventID);
    }
};

struct NPCWaitForPlayerConfigItem {
    float waitingDistance = 0; // 0 stands for 5

    template<class V>
    void Fields(V& v) {
        v("waitingDistance", waitingDistance);
    }
};

struct NPCRotatetoConfigItem {
    Float3 rotateto; // a direction

    template<class V>
    void Fields(V& v) {
        v("rotateto", rotateto);
    }
};

#define NPC_CONTROLS(X) X(MoveTo, 0) X(PlayAnimation, 1) X(WaitForPlayer, 2) X(RotateTo, 3)
BASE_ENUM(NPCControl, int, NPC_CONTROLS)

/// One of these four things, and a line when it is done.
struct NPCControlConfigItem {
    NPCControl controlType = NPCControl::MoveTo;
    NPCMovetoConfigItem moveto;
    NPCAnimConfigItem play;
    NPCWaitForPlayerConfigItem wait;
    NPCRotatetoConfigItem rotateto;
    CheckpointActiveLineConfigItem doneActive;

    template<class V>
    void Fields(V& v) {
        v("controlType", controlType);
        v("moveto", moveto);
        v("play", play);
        v("wait", wait);
        v("rotateto", rotateto);
        v("doneActive", doneActive);
    }
};

/// Has an NPC do one thing. It never ends without an NPC, nor with a clip that loops. A walk goes on after whatever has
/// held the NPC up. Spent after `Cleanup`, which lets the NPC go on with what it does.
class NPCControlConfigItemFunc final : public LevelRunner {
public:
    explicit NPCControlConfigItemFunc(const NPCControlConfigItem& data) : Data(data), doneFunc(data.doneActive) {}

    void SetRole(Role* role);
    void SetOnEnd(CallBack onEnd) { OnEnd = std::move(onEnd); }
    void Active() override;
    void Cleanup() override;
    /// The NPC has something else to do than to walk on.
    void LeaveWalk();

private:
    /// Asks in each frame, for as long as the NPC is there.
    void EndWhen(bool (NPCControlConfigItemFunc::*isDone)());
    void SetOut();
    bool IsHeldUp() const;
    bool HasPlayed();
    bool IsPlayerNear();
    bool HasTurned();
    void HandleOnEnd();

    NPCControlConfigItem Data;
    CheckpointActiveLineConfigItemFunc doneFunc;
    base::Ref<Role> npc;
    CallBack OnEnd;
};
