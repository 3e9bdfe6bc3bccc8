/*
 * Sets up an imaginary device, lets the settings judge it and compares the level, for a row of
 * platforms and hardware. Then a level set by hand must win over the judgement until Default gives
 * it back.
 */
#include "platform/DeviceSettings.h"

#include "engine/device/Device.h"
#include "support/game/ClientFolders.h"

using enum DEVICE_LEVEL;

class DeviceSettingsTest : public testing::Test, protected ClientFolders {};

TEST_F(DeviceSettingsTest, KnowsDevicesByWhatTheyAreMadeOf) {
    using engine::Platform;
    // Neighbouring rows differ in what decides: four cores and 2048 MB are Medium at 2249 MHz but
    // Low at 1800, and two cores stay Low even at 3000 MHz.
    const struct {
        Platform platform;
        int cores, megahertz, memory;
        const char* graphics;
        DEVICE_LEVEL level;
    } cases[] = {
        {Platform::Android, 4, 2249, 2048, "", Medium},
        {Platform::Android, 4, 1800, 2048, "", Low},
        {Platform::Android, 4, 2250, 3072, "", Medium},
        {Platform::Android, 8, 2400, 6144, "Apple A12", High},
        {Platform::Android, 2, 3000, 3072, "", Low},
        {Platform::Android, 8, 2400, 1536, "", High},
        {Platform::IPhone, 6, 2490, 4096, "Apple A12 GPU", Highest},
        {Platform::IPhone, 2, 1300, 1024, "Apple A5 GPU", Low},
        {Platform::IPhone, 6, 2490, 2048, "Apple GPU", High},
        {Platform::IPhone, 2, 1000, 1024, "Apple GPU", Medium},
        {Platform::WindowsPlayer, 1, 1, 1, "", High},
    };
    for (const auto& [platform, cores, megahertz, memory, graphics, level] : cases) {
        engine::Application::Get().platform = platform;
        auto& device = engine::Device::Get();
        device.processorCount = cores;
        device.processorMegahertz = megahertz;
        device.memoryMegabytes = memory;
        device.graphicsName = graphics;
        // The instance would keep the level of the row before, so it is dropped and the next
        // Instance() judges the new values.
        DeviceSettings::Destroy();
        EXPECT_EQ(DeviceSettings::Instance().DeviceLevel(), level) << cores << " x " << megahertz << " " << graphics;
    }

    DeviceSettings::Instance().SetDeviceLevel(Low);
    EXPECT_EQ(DeviceSettings::Instance().DeviceLevel(), Low);
    DeviceSettings::Instance().SetDeviceLevel(Default);
    // The last row's device is still set, a WindowsPlayer, which is High.
    EXPECT_EQ(DeviceSettings::Instance().DeviceLevel(), High);
}
