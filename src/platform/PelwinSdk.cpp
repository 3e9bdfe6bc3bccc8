#include "platform/PelwinSdk.h"

#include "app/boot/AppFacade.h"
#include "logic/net/Debug.h"
#include "ui/panels/PanelManager.h"
#include "update/UpdatePanel.h"

engine::NativeObject& PelwinSdk::Activity() {
    if (!activity_)
        activity_ = engine::NativeObject("com.example.androidnative.Player").StaticObject("currentActivity");
    return *activity_;
}

void PelwinSdk::Init() {
    Guarded([&] { Activity(); });
    m_IsLoginSuccess = false;
}

void PelwinSdk::SetIsLoginSuccess(bool is_res) {
    m_IsLoginSuccess = is_res;
    PanelManager* panels = AppFacade::Instance().PanelMgr();
    UpdatePanel* update = is_res && panels ? panels->UpdateTips() : nullptr;
    if (!update || !update->WaitShow) return;
    update->CleanClickType();
    update->Show();
}

void PelwinSdk::CallGameFunc(const std::string& func_data) {
    const script::LuaFunction call = m_CallBackFunc; // it may register another
    if (call) call.Call(func_data);
}

void PelwinSdk::Warn(const std::exception& error) { ClientLogic::Debug::LogWarning(error.what()); }
