#pragma once

#include "world/skills/SpellStage.h"

/// A row with an entry for each stage of its script in the first five lists, and for each hit in the others.
struct SkillLogicBaseData : LocalLogicData {
    /// For scripts with more clips than stages.
    static std::vector<std::string_view> AllButClips() {
        return {"timeEventID", "effectPlay", "soundPlay", "shakePlay"};
    }

    std::vector<std::string> animationName;
    std::vector<int> timeEventID, effectPlay, soundPlay, shakePlay;
    ROTATE_TYPE rotateType{};
    ROTATE_FOLLOW_TYPE rotateFollowType{};
    float rotateSpeed = 0, startRotateTime = 0, endRotateTime = 0;
    std::vector<int> hitType;
    std::vector<float> hitDistance, vDis, hitTimeScale, timeLength;
    std::vector<int> hitShakeID;
    std::vector<float> attackRange, attackAngle;

    template<class V>
    void Fields(V& v) {
        LocalLogicData::Fields(v);
        v("animationName", animationName, base::StoredArray(), EachStage);
        v("timeEventID", timeEventID, base::StoredArray(), EachStage);
        v("effectPlay", effectPlay, base::StoredArray(), EachStage);
        v("soundPlay", soundPlay, base::StoredArray(), EachStage);
        v("shakePlay", shakePlay, base::StoredArray(), EachStage);
        v("rotateType", rotateType);
        v("rotateFollowType", rotateFollowType);
        v("rotateSpeed", rotateSpeed);
        v("startRotateTime", startRotateTime);
        v("endRotateTime", endRotateTime);
        v("hitType", hitType, base::StoredArray(), EachHit);
        v("hitDistance", hitDistance, base::StoredArray(), EachHit);
        v("vDis", vDis, base::StoredArray(), EachHit);
        v("hitTimeScale", hitTimeScale, base::StoredArray(), EachHit);
        v("timeLength", timeLength, base::StoredArray(), EachHit);
        v("hitShakeID", hitShakeID, base::StoredArray(), EachHit);
        v("attackRange", attackRange, base::StoredArray());
        v("attackAngle", attackAngle, base::StoredArray());
    }
};

/// Base of the scripts whose casts and hits come from such a row. An entry that the row lacks is an error, which breaks
/// the use.
class SKillLogicBase : public Skill {
public:
    void LoadConfigFromObject(const std::shared_ptr<LocalLogicData>& localData) override;

protected:
    /// The role's cast, cleared and filled with a stage.
    SpellStage Stage(int index);
    /// Stage 0, turning as the row says.
    SpellStage TurningStage() { return Stage(0).Turning(*_baseLogicData); }
    // The same two for any cast.
    void SetSpellAnimationData(RoleActionSpellAnimation& spell, int index) const;
    void SetSpellAnimationData(RoleActionSpellAnimation& spell);

    using Skill::CreatSkillHarmInfo;
    /// Of a hit of the row, with the values of the skill for a harm index.
    HarmInfo::Ptr CreatSkillHarmInfo(int effectIndex, int harmIndex = 0) const;
    const std::string& ClipOf(int stage) const { return Entry("animationName", _baseLogicData->animationName, stage); }
    float AttackRange(int index) const { return Entry("attackRange", _baseLogicData->attackRange, index); }
    float AttackAngle(int index) const { return Entry("attackAngle", _baseLogicData->attackAngle, index); }
    /// Ahead, within range and angle of an entry.
    TargetList EnemiesInSector(int index, float maxHeight = 0) const {
        return EnemiesAhead(AttackRange(index), AttackAngle(index), maxHeight);
    }

    base::Shared<const SkillLogicBaseData> _baseLogicData; // null for a row of another class

private:
    /// The error names the list: where a row leaves out all lists of a kind, none is shorter than the others, and
    /// ShortLists has nothing to tell.
    template<class T>
    static const T& Entry(const char* name, const std::vector<T>& list, int index) {
        try {
            return base::At(list, index);
        } catch (const base::IndexOutOfRange& error) {
            throw base::IndexOutOfRange(std::string(name) + ": " + error.what());
        }
    }
};
