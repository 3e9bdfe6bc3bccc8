/*
 * Builds skill instances from their two configuration rows and lends them out through a pool keyed
 * by skill id. CreatSkillInstance and ReleaseSkill go through the pool, which calls
 * CreatSkillInatanceByID to make an instance.
 */
#include "world/skills/SkillManager.h"

#include "common/pools/KeyedPools.h"
#include "world/skills/RoleSkillInstance.h"

namespace {
constexpr int PoolSize = 30;
}

SkillManager::SkillManager()
    : skillIntancePool(std::make_unique<Common::CustomIDObjectPool<RoleSkillInstance>>(PoolSize)) {
    skillIntancePool->SetCreatMethod(&CreatSkillInatanceByID);
}

SkillManager::~SkillManager() = default;

// The caller gets a plain pointer and doesn't own the row.
const SkillBaseData* SkillManager::GetSkillBaseData(int id) { return SkillConfig::Instance().GetBaseData(id).get(); }
const LocalLogicData* SkillManager::GetSkillLocalData(int id) { return SkillConfig::Instance().GetData(id).get(); }

std::unique_ptr<RoleSkillInstance> SkillManager::CreatSkillInatanceByID(int id) {
    const SkillConfig& table = SkillConfig::Instance();
    const auto& row = table.GetBaseData(id);
    // An instance needs both rows, so an id with only one of them gives null here instead of a
    // half-filled skill.
    if (!row || !table.GetData(row->id)) return nullptr;
    auto instance = std::make_unique<RoleSkillInstance>();
    instance->InitData(row, table.GetData(row->id));
    return instance;
}

std::unique_ptr<RoleSkillInstance> SkillManager::CreatSkillInstance(int id) { return skillIntancePool->Create(id); }

void SkillManager::ReleaseSkill(std::unique_ptr<RoleSkillInstance>& instance) {
    skillIntancePool->Release(std::move(instance));
}
