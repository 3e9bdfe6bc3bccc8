#pragma once

#include "common/framework/LogicObject.h"

#include <memory>

class LocalLogicData;
class RoleSkillInstance;
struct SkillBaseData;
namespace Common {
template<class T>
class CustomIDObjectPool;
}

/// Makes skills from their rows, and lends them to whoever needs one without a role.
class SkillManager : public LogicObject {
public:
    SkillManager();
    ~SkillManager() override;

    // Null for an unknown id.
    static const SkillBaseData* GetSkillBaseData(int id);
    static const LocalLogicData* GetSkillLocalData(int id);
    /// Null unless the skill has both rows.
    static std::unique_ptr<RoleSkillInstance> CreatSkillInatanceByID(int id);

    std::unique_ptr<RoleSkillInstance> CreatSkillInstance(int id);
    /// Clears the reference.
    void ReleaseSkill(std::unique_ptr<RoleSkillInstance>& instance);

private:
    std::unique_ptr<Common::CustomIDObjectPool<RoleSkillInstance>> skillIntancePool;
};
