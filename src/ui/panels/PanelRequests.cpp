/*
 * Passes a finished panel to whoever asked for it and clears pooled requests between uses. For
 * numbers, the base handler runs first, then text and colours are set, and OnHandleNum adds what
 * differs between healing and hurting.
 */
#include "ui/panels/PanelRequests.h"

#include "ui/hud/HitNum.h"

void LuaRequest::Recycle() {
    BaseRequest::Recycle();
    LuaFunc.Reset();
}

void CSRequest::HandleRequest(BaseUI& panel) {
    Handle(&panel);
    if (RequestObj) RequestObj->OnGetPanel(0, &panel, {});
}

// A reused request may still carry false from its last use.
void CSRequest::Spwan() {
    BaseRequest::Spwan();
    Active = true;
}

void CSRequest::Recycle() {
    BaseRequest::Recycle();
    Handle.Reset();
    RequestObj = nullptr;
}

void HitNumRequest::HandleRequest(BaseUI& panel) {
    CSRequest::HandleRequest(panel);
    auto* number = dynamic_cast<HitNum*>(&panel);
    if (!number) return;
    number->SetNum(Text);
    number->SetGradientColor(BottomColor, TopColor);
    OnHandleNum(*number);
}

void HealNumRequest::OnHandleNum(HitNum& number) { number.SetConnectObjectID(TargetID, Follow); }

void HurtNumRequest::OnHandleNum(HitNum& number) {
    number.SetPosOffset(PosOffset.x, PosOffset.y);
    number.SetWorldPos(WorldPos.x, WorldPos.y, WorldPos.z);
    number.SetCrit(IsCrit);
}
