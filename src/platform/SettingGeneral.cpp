/*
 * Keeps a setting as a whole number that starts from the preferences; the setters all end in
 * SetInt, which calls the handler and then writes the number back when it differs from the last
 * one.
 */
#include "platform/SettingGeneral.h"

#include "base/Numbers.h"
#include "engine/device/Preferences.h"

using engine::Preferences;

namespace {
int Stored(float value) { return base::ToInt32(value * SettingGeneral::FLOAT_PRECISION); }
} // namespace

// m_ValueName and m_Current must stay declared before m_Last, because each is read to fill the
// next.
SettingGeneral::SettingGeneral(std::string name, int default_val, bool isNeedSave, Handler onValueChange)
    : m_ValueName(std::move(name)), m_Current(Preferences::Get().GetInt(m_ValueName, default_val)), m_Last(m_Current),
      m_IsNeedSave(isNeedSave), OnValueChange(std::move(onValueChange)) {}

SettingGeneral::SettingGeneral(std::string name, bool default_val, bool isNeedSave, Handler onValueChange)
    : SettingGeneral(std::move(name), default_val ? 1 : 0, isNeedSave, std::move(onValueChange)) {}

SettingGeneral::SettingGeneral(std::string name, float default_val, bool isNeedSave, Handler onValueChange)
    : SettingGeneral(std::move(name), Stored(default_val), isNeedSave, std::move(onValueChange)) {}

// The new number is in place before the handler runs, so the handler reads it, but m_Last moves
// afterwards: a handler that sets its own setting to anything but the old number is called again
// from within itself.
void SettingGeneral::SetInt(int value) {
    m_Current = value;
    if (m_Current != m_Last) {
        Do();
        Save();
    }
    m_Last = m_Current;
}

void SettingGeneral::SetFloat(float value) { SetInt(Stored(value)); }

void SettingGeneral::Do() const {
    if (OnValueChange) OnValueChange(*this);
}

void SettingGeneral::Save() const {
    if (m_IsNeedSave) Preferences::Get().SetInt(m_ValueName, m_Current);
}
