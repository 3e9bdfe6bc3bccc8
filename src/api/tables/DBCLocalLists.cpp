// What the tables of the local world offer to the test screens.
#include "api/tables/DBCInterface.h"
#include "guide/WizardConfig.h"
#include "script/binding/Module.h"
#include "world/roles/RoleBaseConfig.h"
#include "world/story/StoryInfo.h"

using script::LuaTable;

namespace LuaInterfaces::DBCInterface {

namespace {

// Keys are raised before the push, so the list starts at 1 as Lua arrays do: ids 7 and 9 become
// [1] = 7 and [2] = 9.
void GetStoryLoaclData(LuaTable& table) {
    int key = 0;
    for (const int id : StoryConfig::Instance().StoryList) table.Push(++key, id);
}

// Roles go through a std::map first, so the list comes out by rising number, 9 before 10. If two
// roles share a mStaticID, emplace keeps the name met first.
void GetRoleLocalData(LuaTable& table) {
    std::map<int, std::string> names; // the table keeps no order
    for (const auto& [id, role] : RoleBaseConfig::Instance().GetAllData())
        if (role) names.emplace(role->mStaticID, role->mDefultName);
    int key = 0;
    for (const auto& [id, name] : names) table.Push(++key, name + '\n' + std::to_string(id));
}

// Steps follow the order of mWizard itself. A null step is passed over without using up a key, so
// the list has no gaps.
void GetWizardLoaclData(LuaTable& table) {
    int key = 0;
    for (const auto& [id, step] : WizardConfig::Instance().mWizard)
        if (step) table.Push(++key, step->desc + '\n' + std::to_string(step->id));
}

} // namespace

void RegisterLocalLists(script::Module& facade) {
    facade.Function("GetStoryLoaclData", &GetStoryLoaclData)
        .Function("GetRoleLocalData", &GetRoleLocalData)
        .Function("GetWizardLoaclData", &GetWizardLoaclData);
}

} // namespace LuaInterfaces::DBCInterface
