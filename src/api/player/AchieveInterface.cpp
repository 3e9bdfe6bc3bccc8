/*
 * Lets scripts query and change titles and achievements through free functions bound to one
 * module. Nearly all of them fetch the AchieveLogic module and pass the call on; the functions
 * ending in _OnRequest start a request and return nothing, so scripts have to read any outcome
 * separately.
 */
#include "api/player/PlayerFacades.h"
#include "logic/modules/activities/AchieveLogic.h"

// Titles and achievements.

namespace LuaInterfaces::Facade {

namespace {

// Looked up on each call and not kept, so no function here holds a reference from an earlier one.
AchieveLogic& Achievements() { return LogicModule<AchieveLogic>(); }

int32_t GetCurrentTitleID() { return Achievements().GetTitleBox().NowTitleID; }
uint32_t GetEndTimeByTitleID(int32_t title_id) { return Achievements().GetTitleBox().GetTitleInfo(title_id).EndTime; }
bool HaveRealTitle(int32_t title_id) { return Achievements().GetTitleBox().HasTitle(title_id); }
// The one getter that asks the player and not the achievement module.
int32_t GetCampID() { return LogicPlayer().GetCampID(); }
void TitleListQuery_OnRequest() { Achievements().AchieveTitleListQuery_OnRequest(); }
void SetNowAchieveTitle_OnRequest(int32_t title_id) { Achievements().SetNowAchieveTitle_OnRequest(title_id); }

void GetAchieveProgress(uint16_t id, int32_t idx, LuaTable& table) {
    // An id without an achievement goes to base::Deref before the table is touched.
    const AchieveInfo& achievement = base::Deref(Achievements().GetAchieveBox().GetAchieve(id), "achievement");
    table.Push(1, achievement.State);
    table.Push(2, achievement.AchieveFlag[idx]);
}
void SubmitAchieve_OnRequest(uint16_t achieve_id) {
    // The invalid id is dropped silently: no request is made and the script gets no sign of it.
    if (achieve_id != INVALID_ID) Achievements().SubmitAchieve_OnRequest(achieve_id);
}

} // namespace

void BindAchieveInterface(script::State& state) {
    state.GetModule("LuaInterfaces.AchieveInterface")
        .Function("GetCurrentTitleID", &GetCurrentTitleID)
        .Function("GetEndTimeByTitleID", &GetEndTimeByTitleID)
        .Function("HaveRealTitle", &HaveRealTitle)
        .Function("GetCampID", &GetCampID)
        .Function("TitleListQuery_OnRequest", &TitleListQuery_OnRequest)
        .Function("SetNowAchieveTitle_OnRequest", &SetNowAchieveTitle_OnRequest)
        .Function("GetAchieveProgress", &GetAchieveProgress)
        .Function("SubmitAchieve_OnRequest", &SubmitAchieve_OnRequest);
}

} // namespace LuaInterfaces::Facade
