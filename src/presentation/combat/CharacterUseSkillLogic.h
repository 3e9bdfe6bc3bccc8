#pragma once

#include "logic/config/ConfigFwd.h"
#include "presentation/characters/CharacterObjLogic.h"

#include <array>
#include <unordered_map>

namespace Client {

/// The rows of one skill, and what its last selection has found.
struct SkillInstance {
    base::Ref<Character> FirstTarget;
    base::Vec3 TargetPos;
    float NoTargetDis = 0; // how far ahead it aims when it finds nobody
    std::uint32_t SkillID = 0xFFFFFFFF;
    ClientLogic::RowPtr SkillTemplateConf, SkillConf;
    float ScanTargetDistance = 0;
    float FrozenTime = 0; // seconds

    void Init(std::uint32_t skill_id);
};

/// Turns the press of a skill into a request to the server: finds the step of a combo and a target, and keeps a press
/// that came during a cast for its end. The cast is shown when the server has confirmed it; see CharacterCombatLogic.
class CharacterUseSkillLogic final : public CharacterObjLogic {
public:
    static constexpr int TimerNum = 2;
    /// Values of "TargetFriendly"; any other admits everybody.
    static constexpr int ENEMIES_ONLY = -1, NO_ENEMIES = 1;

    explicit CharacterUseSkillLogic(Character& owner);
    bool Init() override;
    void CleanUp() override;

    /// With the invalid target it looks for one. By force it doesn't wait for cool-downs or the last cast.
    bool StartUseSkill(std::uint32_t input_skill_id, std::uint32_t target_obj_id, bool force_use_skill,
                       bool needRecord) {
        return Press(input_skill_id, target_obj_id, force_use_skill, needRecord, 0);
    }
    /// Sends the request.
    bool DoUseSkill(std::uint32_t target_id, std::uint32_t skill_id, base::Vec3 pos, bool ingoreActiveCheck);
    /// The step of its combo that a press of the skill means now.
    std::uint32_t GetRealSkillID(std::uint32_t skill_id) const;
    bool CanUseSkill(std::uint32_t skill_id) const;
    static bool IsCD(std::uint32_t skill_id);
    /// The short one that all skills share.
    static void StartClientCD(std::uint32_t skill_id);
    /// The server has the main player cast. Whether that ends his route: a journey goes on when he had asked before it.
    bool TakeAnswer();

    // After a cast the owner is busy for some milliseconds, and for some more its combo may go on. A window that
    // doesn't exist is open.
    void SetBusyTick(std::uint32_t tick, int idx_time) { Open(m_Busy, tick, idx_time); }
    void SetTotalTick(std::uint32_t tick, int idx_time) { Open(m_Total, tick, idx_time); }
    bool IsBusyTick(int idx_time) const { return IsOpen(m_Busy, idx_time); }
    bool IsTotalTick(int idx_time) const { return IsOpen(m_Total, idx_time); }

    // The press that waits for the end of the cast.
    static bool JudgeNeedRecordSkill(std::uint32_t use_skill_id);
    void SetDelaySkillInfo(std::uint32_t use_skill_id, std::uint32_t target_obj_id, bool is_break);
    void ClearDelaySkillInfo();
    std::uint32_t GetNextSkillID() const { return m_NextSkillID; }
    void SetNextSkillID(std::uint32_t skill_id) { m_NextSkillID = skill_id; }
    bool IsAllowBreakNextSkill() const { return m_AllowBreakNextSkill; }
    void SetAllowBreakNextSkill(bool allow) { m_AllowBreakNextSkill = allow; }
    /// False for a skill that goes on with another by itself.
    static bool CheckIsLatSkill(std::uint32_t skillID);

    // Targets.
    SkillInstance& GetSkillInstance(std::uint32_t skill_id);
    /// Fills in target and point as the skill's kind of selection has it: 0. It has no such kind: 1.
    int SkillTarget(std::uint32_t skill_id, SkillInstance& ins);
    /// The next selection passes over the present target.
    void ReselectTarget() { m_ReselectTarget = true; }
    void SetCurrentSkillTarget(std::uint32_t targetID);
    /// The best in a sector of so many degrees: players before monsters, then rank, low health, nearness. Or null.
    static Character* FindTarget(Character& owner, base::Vec3 direction, float radius, float scan_angle, int is_friend);
    /// In front, else all around.
    static Character* DoFindTarget(Character& owner, base::Vec3 direction, float radius, int is_friend,
                                   bool only_forward);
    // Whether a skill may be aimed at the target; at none it always may.
    static bool CheckSkillTargetFriend(const Character& owner_char, const Character* target_char_null,
                                       int skill_friend);
    static bool CheckSkillTargetFriendByCampConf(const Character& owner_char, const Character* target_char_null,
                                                 int skill_friend);

private:
    struct Window {
        ClientLogic::TickTimer timer;
        std::uint32_t duration = 0;
    };
    using Windows = std::array<Window, TimerNum>;
    /// A cast that the server hasn't answered yet.
    struct Request {
        unsigned journey; // the number of the last that had begun when it was pressed
        ClientLogic::TickTimer since = {};
    };
    static void Open(Windows& windows, std::uint32_t duration, int index);
    static bool IsOpen(const Windows& windows, int index);

    static unsigned PresentJourney();
    bool Press(std::uint32_t input, std::uint32_t target_id, bool force, bool needRecord, int depth);
    void OnCharacterSpellEnd();
    /// Whom the waiting press is for; the invalid id when it has to look for somebody.
    std::uint32_t NextTarget();
    void TargetSelect_NoTarge(SkillInstance& ins) const;
    void TargetSelect_SelectNormal(SkillInstance& ins);

    bool m_ReselectTarget = false;
    Windows m_Busy, m_Total;
    std::uint32_t m_NextSkillID = 0xFFFFFFFF;
    std::uint32_t nextTargetID_ = 0xFFFFFFFF; // the one that the press has named
    unsigned nextPressedOn_ = 0;              // the journey of the waiting press
    std::optional<unsigned> pressedOn_;       // the same while that press is made
    std::vector<Request> asked_;
    bool m_AllowBreakNextSkill = true;
    std::unordered_map<std::uint32_t, SkillInstance> m_SkillCollection;
};

/// The place for what only the main player's skills need.
class CharacterMainPlayerSkillLogic final : public CharacterObjLogic {
public:
    using CharacterObjLogic::CharacterObjLogic;
};

} // namespace Client
