#include "platform/BatteryLevel.h"

#include "platform/NativeCall.h"
#include "script/host/UIEventManager.h"

int BatteryLevel::CallStatic(const std::string& methodName, base::VariantList args) {
    int result = 0;
    GuardNative([&] { result = engine::NativeObject(CLASS_NAME).CallList<int>(methodName, std::move(args)); });
    return result;
}

void BatteryLevel::DoReStartApp() {
    constexpr int DelayMilliseconds = 500;
    CallStatic("DoRestart", {DelayMilliseconds});
}

engine::Routine BatteryLevel::ReadBattery() {
    for (;;) {
        _battery = static_cast<float>(GetBattery()) / 100;
        m_UpdateBattery = true;
        co_await engine::GameSeconds{static_cast<float>(_updateSeconds)};
    }
}

void BatteryLevel::OnFrame() {
    if (std::exchange(m_UpdateBattery, false))
        Com::Manager::UIEventManager::Raise(Com::Define::UI_EVENT_TYPE::UI_EVENT_BATTERY_UPDATE, _battery);
}
