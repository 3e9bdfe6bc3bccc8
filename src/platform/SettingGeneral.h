#pragma once

#include <functional>
#include <string>

/// One setting, kept as one whole number in the preferences: switches as 1 and 0, fractions in ten-thousandths. Read it
/// in the form in which it was written.
class SettingGeneral {
public:
    using Handler = std::function<void(const SettingGeneral& setting)>;
    static constexpr float FLOAT_PRECISION = 10000;

    // Each begins with what the preferences hold, or else with the default.
    SettingGeneral(std::string name, int default_val, bool isNeedSave, Handler onValueChange);
    SettingGeneral(std::string name, bool default_val, bool isNeedSave, Handler onValueChange);
    SettingGeneral(std::string name, float default_val, bool isNeedSave, Handler onValueChange);

    int GetInt() const { return m_Current; }
    bool GetBool() const { return m_Current != 0; }
    float GetFloat() const { return static_cast<float>(m_Current) / FLOAT_PRECISION; }

    /// Another value than the last is applied, and then saved.
    void SetInt(int value);
    void SetBool(bool value) { SetInt(value ? 1 : 0); }
    void SetFloat(float value);

    /// Applies the value.
    void Do() const;
    /// Where the setting is one to keep.
    void Save() const;

private:
    std::string m_ValueName;
    int m_Current, m_Last;
    bool m_IsNeedSave;
    Handler OnValueChange;
};
