// Stand-in: plates, numbers and the joystick wait for the characters, the roles and the touches.
#include "ui/hud/ControlPanel.h"
#include "ui/hud/HitNum.h"
#include "ui/hud/RoleHeadPanel.h"

// Only the id is kept; no character or role is looked up, and nothing is shown.
void RoleHeadPanel::SetData(std::uint32_t newID) { unique_id = newID; }
void RoleHeadPanel::UpdatData() {}
void RoleHeadPanel::UpdateRender() {}
void RoleHeadPanel::UpdateHp() {}
void RoleHeadPanel::EnableRender(bool) {}
void RoleHeadPanel::ShowHP(bool) {}
void RoleHeadPanel::ShowName(bool) {}
void RoleHeadPanel::ShowTitle(bool) {}
void RoleHeadPanel::ShowTitleImage(bool) {}
void RoleHeadPanel::ShowTitleImageDynamic(bool) {}
void RoleHeadPanel::SetActiveByTitleID(int) {}
// The flag is kept so that `IsByNear` still answers with the last value given.
void RoleHeadPanel::ShowQuest(bool show) { m_NpcByNear = show; }
void RoleHeadPanel::OnQuestClick() {}
void RoleHeadPanel::Initialize() {}
// Passed on to the base, so the node is still switched on and off and `isRender` follows.
void RoleHeadPanel::SetRender(bool isShow) { BaseUI::SetRender(isShow); }
void RoleHeadPanel::Spwan() {}
void RoleHeadPanel::Recycle() {}
void RoleHeadPanel::OnGetPanel(int, BaseUI*, const base::Variant&) {}
// `OnFrame` ends here each frame, so the plate is never placed.
void RoleHeadPanel::DoUpdate(bool) {}

void HitNum::SetNum(const std::string&) {}
void HitNum::SetGradientColor(base::Color, base::Color) {}
void HitNum::SetWorldPos(float, float, float) {}
void HitNum::SetConnectObjectID(std::uint32_t, bool) {}
void HitNum::Spwan() {}
void HitNum::Recycle() {}
// The base has to run, since it sets `Trans` and calls `Initialize`.
void HitNum::OnAdded() { BaseUI::OnAdded(); }
void HitNum::OnFrame() {}
