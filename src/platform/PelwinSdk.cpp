#include "platform/PelwinSdk.h"

#include "platform/ImeSdk.h"
#include "ui/panels/PanelManager.h"
#include "update/UpdatePanel.h"

engine::NativeObject& PelwinSdk::Activity() {
    if (!jo) jo = engine::NativeObject("com.example.androidnative.Player").StaticObject("currentActivity");
    return *jo;
}

void PelwinSdk::Init() {
    GuardNative([&] { Activity(); });
    ImeSdk::Instance().Init();
    m_IsLoginSuccess = false;
}

void PelwinSdk::SetIsLoginSuccess(bool is_res) {
    m_IsLoginSuccess = is_res;
    UpdatePanel* update = is_res ? PanelManager::UpdateTipsIfAny() : nullptr;
    if (!update || !update->WaitShow) return;
    update->CleanClickType();
    update->Show();
}

void PelwinSdk::CallGameFunc(const std::string& func_data) {
    const script::LuaFunction call = m_CallBackFunc; // it may register another
    call.Call(func_data);
}
