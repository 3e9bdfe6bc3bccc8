#include "platform/DeviceSettings.h"

#include "resources/storage/AssetsPath.h"
#include "resources/storage/GameConst.h"
#include "script/host/UIEventManager.h"

#include <algorithm>
#include <initializer_list>

using engine::Device;
using enum DEVICE_LEVEL;

namespace {

bool ContainsAny(const std::string& text, std::initializer_list<const char*> parts) {
    return std::ranges::any_of(parts, [&](const char* part) { return text.find(part) != std::string::npos; });
}

/// The first rule that holds decides.
DEVICE_LEVEL OfAndroid(const Device& device) {
    const int cores = device.processorCount, speed = device.processorMegahertz, memory = device.memoryMegabytes;
    const int power = cores * speed;
    if (cores <= 4 && power <= 8999 && memory <= 2048 && speed < 2000) return Low;
    if (power >= 9001 && power <= 17999 && cores >= 4 && memory > 2048) return Medium;
    if (power >= 18000 && cores >= 6 && memory > 3072 && speed > 2000) return High;
    if (memory <= 1024 || cores <= 3) return Low;
    return power > 18000 ? High : Medium;
}

DEVICE_LEVEL OfIPhone(const Device& device) {
    const std::string& graphics = device.graphicsName;
    if (ContainsAny(graphics, {"Apple A4", "Apple A5", "Apple A6"})) return Low;
    if (ContainsAny(graphics, {"Apple A7", "Apple A8"})) return Medium;
    if (ContainsAny(graphics, {"Apple A9", "Apple A10"})) return High;
    if (ContainsAny(graphics, {"Apple A11", "Apple A12", "Apple A13"})) return Highest;
    if (device.memoryMegabytes <= 1024 && device.processorCount <= 1) return Low;
    if (device.memoryMegabytes < 2048) return Medium;
    return device.processorCount >= 6 ? High : Medium;
}

} // namespace

void DeviceSettings::CheckDeviceInfo() {
    const Device& device = Device::Get();
    switch (AssetsPath::RunPlatform()) {
    case 11:
        _deviceLevel = OfAndroid(device);
        break;
    case 8:
        _deviceLevel = OfIPhone(device);
        break;
    default:
        _deviceLevel = High;
    }
    _isiPhoneX =
        ContainsAny(device.model, {"iPhone10,3", "iPhone10,6", "iPhone11,2", "iPhone11,4", "iPhone11,6", "iPhone11,8"});
    _screenOrientation = engine::Screen::Get().orientation;
}

DEVICE_LEVEL DeviceSettings::DeviceLevel() {
    if (_deviceLevel == Default) CheckDeviceInfo();
    return _deviceLevel;
}

void DeviceSettings::CheckDeviceOrientation() {
    const int orientation = engine::Screen::Get().orientation;
    auto* events = Com::Manager::UIEventManager::Current();
    if (orientation == _screenOrientation || !events) return;
    _screenOrientation = orientation;
    events->OnGameEvent(Com::Define::UI_EVENT_TYPE::UI_EVENT_SCREEN_ORIENTATION, orientation);
}

int DeviceSettings::GetFrameRate() const { return GameConst::GameFrameRate; }
