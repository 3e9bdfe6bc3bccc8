/*
 * Adds the plain values to the module LuaInterfaces.BaseInterface: server time and calendar sums,
 * tests for the invalid value of a type, casts between integer types, and numbers or texts in the
 * preferences. Calendar sums are done in 64 bits and then cut to the signed 32 bits that scripts
 * use. Preferences go through one store under two kinds of key, one built by StoredValues::Key and
 * one by the character's name, so a value has to be read the way it was written.
 */
#include "api/player/PlayerFacades.h"
#include "base/Log.h"
#include "engine/device/Preferences.h"
#include "resources/storage/StoredValues.h"
#include "update/ServerOption.h"

// Times and days, the numbers that scripts have no type for, and the preferences.

namespace LuaInterfaces::Facade {

namespace {

// Scripts count time in signed seconds. Sums wrap at 32 bits.
constexpr int32_t Day = 86400, FirstWeekday = 4; // day 0 was a Thursday
// Keeps the low 32 bits: 2147483648, one above the largest int32_t, becomes -2147483648.
int32_t Wrapped(int64_t value) { return static_cast<int32_t>(value); }

int32_t GetTick() { return Wrapped(TimeAPI::GetTick()); }
int32_t GetTime() { return Wrapped(TimeAPI::GetTime()); }
int32_t Today() { return Wrapped(TimeAPI::GetDaily(0)); }
// The offset moves the hour at which a day begins. At 100000 with an offset of 18000 it computes
// 82000 / 86400 = 0, so the new day hasn't begun yet. Division cuts towards zero.
int32_t GetDaily(int32_t cur_time, int32_t offset) { return Wrapped(int64_t{cur_time} - offset) / Day; }
// Multiplies in 64 bits, since the seconds of a day's start could overflow before Wrapped sees
// them.
int32_t TimeOfToday(int32_t offset) { return Wrapped(int64_t{Today()} * Day + offset); }
// Start of the day of cur_time, plus offset: 100000 with 3600 gives 100000 + 3600 - 13600 = 90000,
// which is 86400 + 3600. Unlike in GetDaily, the offset has no say in which day is meant.
int32_t GetDailyTime(int32_t cur_time, int32_t offset) { return Wrapped(int64_t{cur_time} + offset - cur_time % Day); }
// Adding 4 makes weeks begin on Sunday: day 2, a Saturday, gives 6 / 7 = 0, and day 3 gives 7 / 7
// = 1.
int32_t GetWeek(int32_t cur_time, int32_t offset) { return (GetDaily(cur_time, offset) + FirstWeekday) / 7; }
// The reverse of GetWeek, with dayofweek 0 for Sunday. Week 1, day 0 is (7 + 0 - 4) = day 3, or
// 259200 seconds, and GetWeek with the same offset returns 1 for it.
int32_t GetAppointTime(int32_t week, int32_t dayofweek, int32_t offset) {
    return Wrapped((int64_t{week} * 7 + dayofweek - FirstWeekday) * Day + offset);
}
int32_t GetSecondsByTime(int year, int month, int day, int hour, int minute, int second) {
    return Wrapped(TimeAPI::GetSecondsByTime(year, month, day, hour, minute, second));
}

// For integers the invalid value has all bits set: -1 when signed, 255 for a byte, 65535 for 16
// bits unsigned. The cast to T matters, as a byte of 255 would never equal a plain -1. Zero is
// invalid only for bool and float.
template<class T>
bool IsValid(T value) {
    return value != static_cast<T>(std::is_same_v<T, bool> || std::is_same_v<T, float> ? 0 : -1);
}

// Adds four casts for one source type, with names put together like ForceConverIntToULong.
// Widening keeps the sign, so an int of -1 becomes 18446744073709551615; narrowing keeps the low
// bits, so 4294967297 becomes 1.
template<class From>
void BindConversions(script::Module& facade, const std::string& from) {
    facade.Function("ForceConver" + from + "ToULong", [](From value) { return static_cast<uint64_t>(value); })
        .Function("ForceConver" + from + "ToLong", [](From value) { return static_cast<int64_t>(value); })
        .Function("ForceConver" + from + "ToUInt", [](From value) { return static_cast<uint32_t>(value); })
        .Function("ForceConver" + from + "ToInt", [](From value) { return static_cast<int32_t>(value); });
}

using Text = const std::string&;
using StoredValues::Key;
engine::Preferences& Store() { return engine::Preferences::Get(); }

void SetPlayerPrefsFloat(Text key, float value, bool isPublic) { Store().SetFloat(Key(key, isPublic), value); }
float GetPlayerPrefsFloat(Text key, float fallback, bool isPublic) {
    return Store().GetFloat(Key(key, isPublic), fallback);
}
void SetPlayerPrefsString(Text key, Text value, bool isPublic) { Store().SetText(Key(key, isPublic), value); }
std::string GetPlayerPrefsString(Text key, Text fallback, bool isPublic) {
    return Store().GetText(Key(key, isPublic), fallback);
}
// Deletes only under the key that the same isPublic yields; a value stored with the other setting
// stays.
void DeletePlayerPrefsKey(Text key, bool isPublic) { Store().Delete(Key(key, isPublic)); }
void DeletePlayerPrefsAll() {
    base::Log::Warning("a script deletes all preferences, those of the settings and the account too");
    Store().DeleteAll();
}
// The same entry as SetPlayerPrefsInt with isPublic false, so the two can read each other's
// values.
void SetGuidInt(Text key, int32_t value) { StoredValues::SetInt(key, value, false); }
int32_t GetGuidInt(Text key, int32_t fallback) { return StoredValues::GetInt(key, fallback, false); }
// Joins name and key with an underscore: "Ann" and "volume" give "Ann_volume". While the player's
// name is still empty, it is taken from the stored character model, so that early reads find the
// same entry; without a model the key begins with the underscore.
std::string KeyByName(Text key) {
    std::string name = LogicPlayer().GetName();
    if (name.empty()) { // its first map is loading, unless nobody plays
        const ClientLogic::CharModel* model = LogicPlayer().GetCharModel(StoredValues::Owner());
        if (model) name = Config().ReplaceName(model->Name.GetString(), std::nullopt);
    }
    return name + "_" + key;
}
// Bound to the name and not to StoredValues::Key, so SetGuidInt and SetCharInt keep separate
// entries for one key.
void SetCharInt(Text key, int32_t value) { Store().SetInt(KeyByName(key), value); }
int32_t GetCharInt(Text key, int32_t fallback) { return Store().GetInt(KeyByName(key), fallback); }

} // namespace

void BindBaseInterfaceValues(script::State& state) {
    constexpr int32_t NameSize = 20, BulletinSize = 150;
    script::Module facade = state.GetModule("LuaInterfaces.BaseInterface");
    // GetDaily has three forms: the server's day, the day now with an offset, and the day of a
    // given time. GetDailyTime follows the same pattern with the start of the day.
    facade.Function("GetTick", &GetTick)
        .Function("GetTime", &GetTime)
        .Function(
            "GetDaily", &Today, [](int32_t offset) { return GetDaily(GetTime(), offset); }, &GetDaily)
        .Function(
            "GetDailyTime", [] { return TimeOfToday(0); }, &TimeOfToday, &GetDailyTime)
        .Function("GetWeek", &GetWeek)
        .Function("GetAppointTime", &GetAppointTime)
        .Function("GetSecondsByTime", &GetSecondsByTime)
        .Function("GetCharNameSize", [] { return NameSize; })
        .Function("GetGuildNameSize", [] { return NameSize; })
        .Function("GetGuildBulletinSize", [] { return BulletinSize; })
        .Function("GetGuildRecruitBulletinSize", [] { return BulletinSize; })
        .Function("IS_VALID_BOOL", &IsValid<bool>)
        .Function("IS_VALID_CHAR", &IsValid<uint16_t>)
        .Function("IS_VALID_BYTE", &IsValid<uint8_t>)
        .Function("IS_VALID_SHORT", &IsValid<int16_t>)
        .Function("IS_VALID_USHORT", &IsValid<uint16_t>)
        .Function("IS_VALID_INT", &IsValid<int32_t>)
        .Function("IS_VALID_UINT", &IsValid<uint32_t>)
        .Function("IS_VALID_LONG", &IsValid<int64_t>)
        .Function("IS_VALID_ULONG", &IsValid<uint64_t>)
        .Function("IS_VALID_FLOAT", &IsValid<float>)
        .Function("SetPlayerPrefsInt", &StoredValues::SetInt)
        .Function("GetPlayerPrefsInt", &StoredValues::GetInt)
        .Function("SetPlayerPrefsFloat", &SetPlayerPrefsFloat)
        .Function("GetPlayerPrefsFloat", &GetPlayerPrefsFloat)
        .Function("SetPlayerPrefsString", &SetPlayerPrefsString)
        .Function("GetPlayerPrefsString", &GetPlayerPrefsString)
        .Function("DeletePlayerPrefsKey", &DeletePlayerPrefsKey)
        .Function("DeletePlayerPrefsAll", &DeletePlayerPrefsAll)
        .Function("SetGuidInt", &SetGuidInt)
        .Function("GetGuidInt", &GetGuidInt)
        .Function("SetCharInt", &SetCharInt)
        .Function(
            "GetCharInt", [](Text key) { return GetCharInt(key, -1); }, &GetCharInt)
        .Function("GetServerOption", &ServerOption::GetValueByKey);
    BindConversions<int32_t>(facade, "Int");
    BindConversions<uint32_t>(facade, "UInt");
    BindConversions<uint64_t>(facade, "ULong");
    BindConversions<int64_t>(facade, "Long");
    BindConversions<int16_t>(facade, "Short");
    BindConversions<uint16_t>(facade, "UShort");
    BindConversions<uint8_t>(facade, "Byte");
}

} // namespace LuaInterfaces::Facade
