#pragma once

#include "common/nodes/BodyPoints.h"
#include "common/time/Timer.h"
#include "world/content/dungeons/SubstituteStage.h"

struct CheckpointLonghaihuangdi1JumpEnd : JumpEndConfigItem {};

struct CheckpointLonghaihuangdi1_ConfigItem : SubstituteStageRow {
    static constexpr std::size_t Platforms = 3;

    std::vector<Tran> SubstitudeTran = std::vector<Tran>(Platforms), CameraTran = std::vector<Tran>(Platforms);
    CHILD_EFFECT_POINT EffIndicatorFromPos = CHILD_EFFECT_POINT::TOP;
    int StartEnergy = 0, HarmAddEnergy = 5; // at the start, and for each normal attack
    std::vector<std::shared_ptr<CheckpointLonghaihuangdi1JumpEnd>> JumpEndMessage{JUMPPOINT};
    float MonsterDelta = 0; // seconds in which the boss gains one charge
    int MonsterDeltaTotalAdd = 0;
    std::vector<std::string> PlayerTeam, EnemyTeam, CrystalTeam;
    // The duel of beams.
    std::string BattleStartAnim, BattleAnim;
    int BattleShake = 0;
    float BattleDeltaTouch = 0.1f; // how long a tap pushes
    // The lesson.
    float LessUI1Timer = 0, LessUI2Timer = 0, LessUI3Timer = 0;
    bool IsUseYindao = false;

    template<class V>
    void Fields(V& v) {
        CheckpointConfigItem::Fields(v);
        v("SubstitudeID", SubstitudeID);
        v("SubstitudeTran", SubstitudeTran, base::StoredArray());
        v("PlayerPos", PlayerPos);
        v("EffIndicatorFromPos", EffIndicatorFromPos);
        v("EffLineIndicator", EffLineIndicator);
        v("EffIndicatorSections", EffIndicatorSections);
        v("EffLineIndicatorCenter", EffLineIndicatorCenter);
        v("EffLineIndicatorBend", EffLineIndicatorBend);
        v("EffAirIndicator", EffAirIndicator);
        v("EffGroundIndicator", EffGroundIndicator);
        v("MoveSpeed", MoveSpeed);
        v("CameraTran", CameraTran, base::StoredArray());
        v("CameraFov", CameraFov);
        v("CameraFar", CameraFar);
        v("Energy", Energy);
        v("StartEnergy", StartEnergy);
        v("Skills", Skills, base::StoredArray());
        v("JumpSkillID", JumpSkillID);
        v("JumpEndMessage", JumpEndMessage, base::StoredArray());
        v("JumpbackSkillID", JumpbackSkillID);
        v("JumpFourPoints", JumpFourPoints, base::StoredArray());
        v("MonsterDelta", MonsterDelta);
        v("MonsterDeltaTotalAdd", MonsterDeltaTotalAdd);
        v("KillMonstersMessage", KillMonstersMessage);
        v("HarmAddEnergy", HarmAddEnergy);
        v("PlayerTeam", PlayerTeam);
        v("EnemyTeam", EnemyTeam);
        v("CrystalTeam", CrystalTeam);
        v("isKongzhan", isKongzhan);
        v("Radius", Radius);
        v("BattleStartAnim", BattleStartAnim);
        v("BattleAnim", BattleAnim);
        v("BattleShake", BattleShake);
        v("BattleDeltaTouch", BattleDeltaTouch);
        v("LessUI1Timer", LessUI1Timer);
        v("LessUI2Timer", LessUI2Timer);
        v("LessUI3Timer", LessUI3Timer);
        v("IsUseYindao", IsUseYindao);
    }
};

/// The shooting stage of three platforms, with held fire, a boss that charges, a duel of beams that is won by tapping,
/// and a lesson that leads up to that.
class CheckpointLonghaihuangdi1 final : public SubstituteStage {
public:
    /// The one that runs, or null.
    static CheckpointLonghaihuangdi1* Instance() { return running_.Get(); }
    static void RegisterClass();

    // For the level script.
    void UseJumpSkill(const Level::Arguments& arguments);
    /// To the next platform; only from far off the present one.
    void Jumpback();
    void UseNormalSkill(const Level::Arguments& arguments);
    void AddEnergyByText(const Level::Arguments& arguments);
    void UpdateAddPercentState_OnEvent(const Level::Arguments& arguments);
    int CurPlatform() const { return static_cast<int>(curPlatIndex); }

    void OnClickSkillDown(int skillIndex) override;
    void OnClickSkillUp(int skillIndex) override;

    // The charge of the boss, in the air only. The screen tells when it is full.
    void SetUpdateAddPercentState(bool open);
    void OnBossFullEnergy();
    int BossCharge() const { return monsterAdd; }

    // The aim shows while both the guide and the stage allow it.
    void SetYinDaoControlShowIndicator(bool show) { YinDaoControlIndicatorIndicator = show; }
    void SetShowIndicator(bool show) { mIsCanShowIndicator = show; }
    void IndicatorMoveHere(base::Vec3 hitPos);

    // The duel, for its skill.
    void StartYindao();
    /// The next tap calls back.
    void PauseYindao(CallBack callback);
    void EndYindao();
    /// The player taps fast enough.
    bool YinDaoPoint() const;

private:
    enum class Lesson { None = -1, Begun = 0, RuneUsed = 1, Duel = 2, Done = 3 };

    const CheckpointLonghaihuangdi1_ConfigItem& Own() const;
    /// The pose of that platform, or of the last one before it that the row has.
    static const Tran& PoseAt(const std::vector<Tran>& poses, std::size_t platform);
    const Tran& StartPose() const override { return PoseAt(Own().SubstitudeTran, 0); }
    const Tran& Platform() const override { return PoseAt(Own().SubstitudeTran, curPlatIndex); }
    const Tran& CameraPose() const override { return PoseAt(Own().CameraTran, curPlatIndex); }
    void OnStart() override;
    void OnSubstitute(Role& role) override;
    void OnPause(bool isPaused) override { SetUpdateAddPercentState(!isPaused); }
    void OnStop(Role* role) override;
    void OnCopyMapMsg(EventDefine id, const base::VariantList& param) override;
    void OnStageFrame() override;
    void OnAim(const base::Ray& ray) override;
    Vec3 OnArc(Vec3 start, Vec3 middle, Vec3 end, float share) const override;
    void LogRune(int id, int skillID) const override;
    void LogShot(int skillID) const override;

    bool IsShowIndicator() const;
    /// Whatever the state of the substitute.
    bool ForceSpell(int skillID);
    void PlayClip(const std::string& clip) const;
    void CallForDuel();
    void RefillAfter(float seconds);

    static inline base::Ref<CheckpointLonghaihuangdi1> running_;
    std::size_t curPlatIndex = 0;
    // Between a jump and the way back, and when a revival has brought the substitute back meanwhile.
    bool isAway_ = false, isBackAlready_ = false;
    const Button* curUseNormalFuwen = nullptr; // while its button is held
    bool YinDaoControlIndicatorIndicator = true, mIsCanShowIndicator = false;
    std::shared_ptr<Utils::Timer> monsterAddTimer;
    int monsterAdd = 0;
    bool IsInCombat = false, holdsTarget_ = false;
    CallBack yindaoCallback;
    std::optional<float> mLastHitTime;
    Lesson mYindaoStep = Lesson::None;
    TimelineWrap lessonTimers_;
};
