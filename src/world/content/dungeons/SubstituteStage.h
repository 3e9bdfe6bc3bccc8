#pragma once

#include "media/effects/EffectObject.h"
#include "world/content/checkpoints/LevelTools.h"
#include "world/level/CheckpointBase.h"
#include "world/level/LevelRunner.h"
#include "world/skills/FuWenData.h"

enum class EventDefine : int;
namespace engine {
struct RayHit;
}

struct RuneButtonConfigItem {
    int fuwenID = 0;
    bool isYindao = false; // its skill is channelled

    template<class V>
    void Fields(V& v) {
        v("fuwenID", fuwenID);
        v("isYindao", isYindao);
    }
};

/// What the skill of a jump is to do when it lands.
struct JumpEndConfigItem {
    std::vector<std::string> KillCluster, EndMessage;

    void TakeEffect() const;

    template<class V>
    void Fields(V& v) {
        v("KillCluster", KillCluster);
        v("EndMessage", EndMessage);
    }
};

/// What the rows of both such stages have. Each of them lists its fields itself.
struct SubstituteStageRow : CheckpointConfigItem {
    static constexpr std::size_t SKILLCOUNT = 4, JUMPPOINT = 3;

    int SubstitudeID = 0;
    Float3 PlayerPos; // where the main player waits
    // The line to the aim is an arc: that far along, it has risen by that share of its length.
    int EffLineIndicator = 0, EffIndicatorSections = 10;
    float EffLineIndicatorCenter = 0.5f, EffLineIndicatorBend = 0;
    int EffAirIndicator = 0, EffGroundIndicator = 0;
    float MoveSpeed = 0, CameraFov = 0, CameraFar = 0;
    int Energy = 0;
    std::vector<RuneButtonConfigItem> Skills = std::vector<RuneButtonConfigItem>(SKILLCOUNT); // the last one attacks
    int JumpSkillID = 0, JumpbackSkillID = 0;
    std::vector<Float3> JumpFourPoints = std::vector<Float3>(JUMPPOINT);
    std::vector<std::string> KillMonstersMessage;
    bool isKongzhan = false; // a battle in the air: the aim snaps to enemies within the radius
    float Radius = 1;
};

/// A shooting stage. The main player is parked, and the player commands a substitute on a platform instead: the
/// joystick moves an aim over the screen, and four rune buttons fire at it. When the substitute dies, so does the
/// player.
class SubstituteStage : public CheckpointOf<SubstituteStageRow> {
public:
    enum class StageState { None = 0, Running = 1, Pause = 2 };

    SubstituteStage() { Wants(EachFrame); }
    void Init() override;
    void Cleanup() override;

    // For the level script.
    void Active();
    void Disactive();
    void Pause();
    void Continue();
    /// The text goes to each skill that the substitute fires.
    void SetPlatform(const Level::Arguments& arguments);
    /// Moves the aim by the joystick, for one frame.
    void SetScreenMove();

    /// For the skill of a leap that was cut short: the substitute arrives with the next frame all the same, or the
    /// level would wait for its landing for ever.
    void CompleteLeap(base::Vec3 place, const JumpEndConfigItem& landing) { cutLeap_ = {place, landing}; }

    // For the buttons. A skill index of 0 is the normal attack, any other the rune that was chosen last.
    /// Chooses a rune and pays for it. Nothing for one that no button has.
    void OnClickFuwen(int id);
    virtual void OnClickSkillDown(int skillIndex) = 0;
    virtual void OnClickSkillUp(int skillIndex) = 0;
    bool IsSpellAvalible(int id) const;
    float FuwenSkillCD = 10, PublicCoolDownTime = 1; // of that rune

    StageState State() const { return state_; }
    /// Null while it doesn't run.
    Role* Substitute() const { return substitude.Get(); }
    int Energy() const { return energy; }

protected:
    using Vec3 = base::Vec3;
    struct Button {
        base::Shared<FuWenData> fuwen;
        RuneButtonConfigItem config;
    };

    /// Without the operations for jumps, whose arguments differ.
    template<class Kind, class Row>
    static base::ClassBuilder<Kind> RegisterStage(const std::string& name) {
        return CheckpointOf<Row>::template Register<Kind>(name, name + "_ConfigItem")
            .Operation("Active", &Kind::Active)
            .Operation("Disactive", &Kind::Disactive)
            .Operation("Pause", &Kind::Pause)
            .Operation("Continue", &Kind::Continue)
            .Operation("SetPlatform", &Kind::SetPlatform)
            .Operation("SetScreenMove", &Kind::SetScreenMove)
            .Operation("UseJumpSkill", &Kind::UseJumpSkill)
            .Operation("Jumpback", &Kind::Jumpback);
    }

    // Poses: where the substitute begins, where it belongs now, and that of the camera.
    virtual const Tran& StartPose() const { return Platform(); }
    virtual const Tran& Platform() const = 0;
    virtual const Tran& CameraPose() const = 0;
    virtual void OnStart() = 0;
    /// The substitute has its skills by now.
    virtual void OnSubstitute(Role& role) = 0;
    virtual void OnPause(bool /*isPaused*/) {}
    /// With the substitute, if there is one, which is nobody's any more.
    virtual void OnStop(Role* role) = 0;
    /// The event "MapCopy", while the stage runs or pauses.
    virtual void OnCopyMapMsg(EventDefine id, const base::VariantList& param);
    /// Unless it is stopped; `isTooFar` is up to date.
    virtual void OnStageFrame() = 0;
    /// The aim has moved, while it runs with a substitute.
    virtual void OnAim(const base::Ray& ray) = 0;
    /// The point at that share of an arc.
    virtual Vec3 OnArc(Vec3 start, Vec3 middle, Vec3 end, float share) const = 0;
    virtual void LogRune(int id, int skillID) const = 0;
    virtual void LogShot(int /*skillID*/) const {}

    void AddEnergy(int amount) { energy = std::max(0, std::min(energy + amount, Data->Energy)); }
    void ReportHP(EventNotify, Role&, const RoleEventParam*) { ShowHP(); }
    void LogState() const;
    void MoveAim(base::Vec2 direction);
    void AimAt(base::Vec2 viewportPoint);
    engine::RayHit CastForEnemy(const base::Ray& ray) const;
    static engine::RayHit CastForGround(const base::Ray& ray);
    void ShowIndicator(Vec3 start, const engine::RayHit& hit, bool onGround);
    void HideIndicator();
    bool TakesPresses() const { return state_ == StageState::Running && !isTooFar; }
    /// At `mHitPos`. Without a substitute that counts as done.
    bool UseSkill(const Button* button);
    /// Of the rune of a button; 0 when the tables lack that.
    static int SkillOf(const Button& button) { return button.fuwen ? button.fuwen->skillID : 0; }
    /// None for an argument that names no jump point.
    std::optional<std::size_t> JumpPoint(const Level::Arguments& arguments) const;
    /// Tells the substitute where to go, and gives it the skill for that.
    void PrepareJumpback() const;
    bool StartSpell(int skillID) const;
    /// The substitute has died, and the player with it.
    bool AwaitsRevival() const;
    /// The next one has begun.
    void ForgetCutLeap() { cutLeap_.reset(); }

    base::Ref<Role> substitude;
    std::vector<Button> fuwen;
    const Button* curFuwen = nullptr;
    bool isTooFar = true; // from its platform
    Vec3 mHitPos;

private:
    struct Leap {
        Vec3 place;
        JumpEndConfigItem landing;
    };

    void OnFrame() final;
    void Arrive();
    void CreateSubstitute(const Tran& pose);
    void OnSubstituteDeath(EventNotify, Role&, const RoleEventParam*);
    void ShowStage();
    void ShowHP() const;
    const Button* FindButton(int id) const;

    StageState state_ = StageState::None;
    Level::ParkedPlayer lock_;
    int energy = 0;
    std::string strPlatform = "0";
    std::optional<Leap> cutLeap_;
    base::Vec2 screenPos{0.5f, 0.5f}; // the aim, in the viewport
    base::Ref<EffectObject> lineIndicator_, groundIndicator_, airIndicator_;
};
