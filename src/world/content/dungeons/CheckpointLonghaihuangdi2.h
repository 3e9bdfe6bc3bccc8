#pragma once

#include "world/content/dungeons/SubstituteStage.h"

class MSGArgs;

/// The skill of the jump doesn't act on these.
struct CheckpointLonghaihuangdi2JumpEnd : JumpEndConfigItem {};

struct CheckpointLonghaihuangdi2_ConfigItem : SubstituteStageRow {
    Tran SubstitudeTran, CameraTran;
    std::vector<std::shared_ptr<CheckpointLonghaihuangdi2JumpEnd>> JumpEndMessage{JUMPPOINT};
    int KillMonsters = 0; // after so many, the messages go out

    template<class V>
    void Fields(V& v) {
        CheckpointConfigItem::Fields(v);
        v("SubstitudeID", SubstitudeID);
        v("SubstitudeTran", SubstitudeTran);
        v("PlayerPos", PlayerPos);
        v("EffLineIndicator", EffLineIndicator);
        v("EffIndicatorSections", EffIndicatorSections);
        v("EffLineIndicatorCenter", EffLineIndicatorCenter);
        v("EffLineIndicatorBend", EffLineIndicatorBend);
        v("EffAirIndicator", EffAirIndicator);
        v("EffGroundIndicator", EffGroundIndicator);
        v("MoveSpeed", MoveSpeed);
        v("CameraTran", CameraTran);
        v("CameraFov", CameraFov);
        v("CameraFar", CameraFar);
        v("Energy", Energy);
        v("Skills", Skills, base::StoredArray());
        v("JumpSkillID", JumpSkillID);
        v("JumpEndMessage", JumpEndMessage, base::StoredArray());
        v("JumpbackSkillID", JumpbackSkillID);
        v("JumpFourPoints", JumpFourPoints, base::StoredArray());
        v("KillMonsters", KillMonsters);
        v("KillMonstersMessage", KillMonstersMessage);
        v("isKongzhan", isKongzhan);
        v("Radius", Radius);
    }
};

/// The shooting stage of one platform, which counts what the substitute kills.
class CheckpointLonghaihuangdi2 final : public SubstituteStage {
public:
    /// The one that was started last, also when it has stopped; null once its map is gone.
    static CheckpointLonghaihuangdi2* Instance() { return last_.Get(); }
    static void RegisterClass();

    void Init() override;
    void UseJumpSkill(const Level::Arguments& arguments);
    void Jumpback();
    void OnClickSkillDown(int skillIndex) override;
    void OnClickSkillUp(int skillIndex) override;

private:
    const CheckpointLonghaihuangdi2_ConfigItem& Own() const;
    const Tran& Platform() const override { return Own().SubstitudeTran; }
    const Tran& CameraPose() const override { return Own().CameraTran; }
    void OnStart() override;
    void OnSubstitute(Role& role) override;
    void OnStop(Role* role) override;
    void OnStageFrame() override;
    void OnAim(const base::Ray& ray) override;
    Vec3 OnArc(Vec3 start, Vec3 middle, Vec3 end, float share) const override;
    void LogRune(int id, int skillID) const override;
    void OnRoleDie(const base::ObjectRef& sender, MSGArgs& args);
    void ReadTestKeys();
    void TryJump(std::size_t index);
    void TryJumpback();
    /// With that skill, or `again` when the substitute is busy.
    void Leap(int skillID, CallBack again);

    static inline base::Ref<CheckpointLonghaihuangdi2> last_;
    const Button* curUseYindaoFuwen = nullptr; // its skill is channelled until the button is let go
    int killCount = 0;
    CallBack dueJump_; // the last one, as soon as the substitute is free to
};
