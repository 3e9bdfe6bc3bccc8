#pragma once

#include "base/Enums.h"
#include "common/objects/Singleton.h"
#include "engine/device/Device.h"

#include <string>

#define DEVICE_LEVELS(X) X(Low, 0) X(Medium, 1) X(High, 2) X(Highest, 3) X(Default, 4)
BASE_ENUM(DEVICE_LEVEL, int, DEVICE_LEVELS)

/// How much the device can do, by its processor, memory and graphics: chooses the quality.
class DeviceSettings : public Common::Singleton<DeviceSettings> {
public:
    DeviceSettings() { CheckDeviceInfo(); }

    void CheckDeviceInfo();
    /// A level that was set holds until it is set to Default.
    DEVICE_LEVEL DeviceLevel();
    void SetDeviceLevel(DEVICE_LEVEL level) { _deviceLevel = level; }

    /// See engine::Screen.
    int CurrentScreenOrientation() const { return _screenOrientation; }
    /// Tells the scripts when the device was turned.
    void CheckDeviceOrientation();
    /// One with a notch in its screen.
    bool IsiPhoneX() const { return _isiPhoneX; }
    int GetFrameRate() const;

    // As the device tells them now.
    std::string GraphicsDeviceName() const { return engine::Device::Get().graphicsName; }
    std::string ProcessorType() const { return engine::Device::Get().processorType; }
    int ProcessorCount() const { return engine::Device::Get().processorCount; }
    int ProcessorFrequency() const { return engine::Device::Get().processorMegahertz; }
    int SystemMemorySize() const { return engine::Device::Get().memoryMegabytes; }

private:
    DEVICE_LEVEL _deviceLevel = DEVICE_LEVEL::Default;
    int _screenOrientation = 0;
    bool _isiPhoneX = false;
};
