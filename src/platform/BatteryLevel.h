#pragma once

#include "common/objects/SingletonKemo.h"
#include "engine/core/Routine.h"

/// Reads the charge of the battery now and then, and tells the scripts.
class BatteryLevel final : public Common::SingletonKemo<BatteryLevel> {
public:
    static constexpr const char* CLASS_NAME = "com.example.androidnative.GetBattery";

    BatteryLevel() { Wants(EachFrame); }

    void Initialized() { m_Init = true; }
    bool IsInit() const { return m_Init; }
    /// The last reading, 0 to 1.
    float GetCurBattery() const { return _battery; }
    float CurrentBattery() const { return _battery; }
    /// Between readings, from the next one on.
    void SetUpdate(int seconds) { _updateSeconds = seconds; }

    // Asked of the device now; 0 when it doesn't answer.
    /// In percent.
    static int GetBattery() { return CallStatic("BatteryLevel"); }
    static int GetBatteryLevel() { return GetBattery(); }
    static int GetTotalPss() { return CallStatic("GetMemInfo"); }
    static int GetMemInfo() { return GetTotalPss(); }
    void DoReStartApp();

protected:
    void OnFirstFrame() override { StartRoutine(ReadBattery()); }
    void OnFrame() override;

private:
    static int CallStatic(const std::string& methodName, base::VariantList args = {});
    engine::Routine ReadBattery();

    float _battery = 1;
    int _updateSeconds = 300;
    bool m_UpdateBattery = false; // the scripts haven't heard of the reading yet
    bool m_Init = false;
};
