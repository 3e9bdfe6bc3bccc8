// Dates, bits, 64-bit ids and numerals, which a script's own numbers and texts handle badly.
#include "api/system/SystemGroups.h"
#include "base/Format.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "logic/support/TimeAPI.h"
#include "logic/wire/CustomBitArray.h"
#include "script/binding/Module.h"
#include "ui/text/GUIToolkit.h"

using ClientLogic::TimeAPI;
using std::int64_t;
using std::uint64_t;

namespace LuaInterfaces {

namespace {

base::DateTime DateOf(double time) { return TimeAPI::GetDateTimeBySeconds(time); }

void GetDateTime(double time, script::LuaTable& table) {
    const base::DateTime date = DateOf(time);
    int key = 0;
    // The order is a contract with the scripts, which read by position: 1 is the year, 6 the
    // second and 7 the day of the week. A new field belongs at the end.
    for (const int field : {date.year, date.month, date.day, date.hour, date.minute, date.second, date.DayOfWeek()})
        table.Push(++key, field);
}

double GetCurDay0Time(double time) {
    const base::DateTime date = DateOf(time);
    // Takes the time of day off the given seconds, so the result stays on the same scale. At
    // 13:05:30 that is 13 * 3600 + 5 * 60 + 30 = 47130 seconds. Dividing by 1000.0 keeps the
    // fraction of the milliseconds.
    return time - (date.hour * 3600 + date.minute * 60 + date.second + date.millisecond / 1000.0);
}

double GetDeltaDays(double firstTime, double secondTime) {
    // The cast comes before the division, so parts of a day survive: 36 hours are 129600000 ms and
    // give 1.5. The result is negative when the first time is the earlier one.
    return static_cast<double>(DateOf(firstTime).ToUnixMilliseconds() - DateOf(secondTime).ToUnixMilliseconds()) /
           86'400'000;
}

// The first is indexed by the digit's value, the second by its place counted from the right. Place
// 0 has no unit; its blank only fills the index and is never written.
constexpr std::u16string_view strChnNames = u"零一二三四五六七八九", strArrayLevelNames = u" 十百千";

char16_t ChineseDigit(char digit) {
    // This is the check of the characters for NumToChn: a letter, a blank or a second point ends
    // up here and throws.
    if (digit < '0' || digit > '9') throw base::ArgumentError("the text is no number");
    return strChnNames[static_cast<std::size_t>(digit - '0')];
}

/// One zero stands for several, and none ends a numeral.
void TidyZeros(std::u16string& numeral) {
    for (std::size_t at; (at = numeral.find(u"零零")) != numeral.npos;) numeral.erase(at, 1);
    // The size is checked so that a lone zero stays, since it is the numeral of 0 itself.
    if (numeral.size() > 1 && numeral.ends_with(u'零')) numeral.pop_back();
}

/// Of up to four digits.
std::u16string GroupNumeral(std::string_view digits) {
    std::u16string numeral;
    // The level falls with each digit, and a zero gets no unit. "105" gives 一百, 零 and 五, so 一百零五;
    // "2000" gives 二千零零零, which TidyZeros cuts to 二千.
    for (std::size_t level = digits.size(); const char digit : digits) {
        numeral += ChineseDigit(digit);
        if (--level > 0 && digit != '0') numeral += strArrayLevelNames[level];
    }
    TidyZeros(numeral);
    // Ten to nineteen are said without the leading one: "12" turns from 一十二 into 十二. A full group
    // such as "0012" starts with 零 and keeps it.
    return numeral.starts_with(u"一十") ? numeral.substr(1) : numeral;
}

std::u16string WholeNumeral(std::string_view digits) {
    // Twelve digits are the limit because the loop below knows just two units, 万 and 亿, each
    // followed by four digits.
    if (digits.empty() || digits.size() > 12) throw base::ArgumentError("a numeral has 1 to 12 digits");
    // The first group takes what is left over, 1 to 4 digits, so that the rest divides into fours:
    // 5 digits give 1, and 8 give 4.
    const std::size_t lead = (digits.size() - 1) % 4 + 1;
    std::u16string numeral = GroupNumeral(digits.substr(0, lead));
    for (digits.remove_prefix(lead); !digits.empty(); digits.remove_prefix(4)) {
        numeral += digits.size() > 4 ? u'亿' : u'万';
        const std::u16string words = GroupNumeral(digits.substr(0, 4));
        // A group without thousands needs a zero before it. Its own leading zero may double this
        // one, and TidyZeros merges them: "10500" becomes 一万零零五百 and then 一万零五百.
        if (words.find(u'千') == words.npos) numeral += u'零';
        numeral += words;
    }
    // A group of zeros leaves a 万 with nothing to count. For "100000000" the text is 一亿零零万零零;
    // without the 万 it tidies to 一亿. This must come before TidyZeros, because taking out the 万
    // brings more zeros together.
    if (const std::size_t at = numeral.find(u"零万"); at != numeral.npos) numeral.erase(at + 1, 1);
    TidyZeros(numeral);
    return numeral;
}

std::string NumToChn(std::string_view x) {
    if (x.empty()) return {};
    std::u16string numeral = x.starts_with('-') ? u"负" : u"";
    // The numeral holds one character after a minus and none otherwise, which is just what has to
    // be cut from x. A lone "-" leaves no digits, and WholeNumeral throws.
    x.remove_prefix(numeral.size());
    // Without a point this is the size of x, so the whole text counts as the integer part and the
    // branch below is skipped. ".5" is read as 0.5, and the point of "5." is dropped.
    const std::size_t point = std::min(x.find('.'), x.size());
    numeral += WholeNumeral(x.starts_with('.') ? "0" : x.substr(0, point));
    if (point + 1 < x.size()) {
        numeral += u'点';
        // Decimals are read digit by digit and not tidied, so zeros stay: "-12.05" gives 负十二点零五.
        for (const char digit : x.substr(point + 1)) numeral += ChineseDigit(digit);
    }
    return base::FromUtf16(numeral);
}

// All bits set, the same pattern as -1 in int64_t. A failed StrToLong therefore still counts as
// invalid after LongToULong.
constexpr uint64_t InvalidID = ~uint64_t{0};

} // namespace

void RegisterOtherValues(script::Module& facade) {
    using base::ToInt64;
    using Bits = ClientLogic::CustomBitArray<>;
    // BitAnd and the shifts go through double, which is exact only up to 2^53; larger ids belong
    // in the functions for 64-bit ids. The shift count is masked with 63, since a shift by 64 or
    // more is undefined in C++: BitRShift(8, 65) shifts by 1 and gives 4. In IsEqual, an int of -1
    // widens to InvalidID and so equals it.
    facade.Function("GetDateTime", &GetDateTime)
        .Function("GetCurDay0Time", &GetCurDay0Time)
        .Function("GetDeltaDays", &GetDeltaDays)
        .Function("GetHourAndMin", [] { return DateOf(TimeAPI::GetTime()).Format("HH:mm"); })
        .Function("GetShortDateString", [](std::uint32_t time) { return DateOf(time).Format("yyyy/M/d"); })
        .Function("BitAnd", [](double a, double b) { return static_cast<double>(ToInt64(a) & ToInt64(b)); })
        .Function("BitRShift", [](double a, int n) { return static_cast<double>(ToInt64(a) >> (n & 63)); })
        .Function("BitLShift", [](double a, int n) { return static_cast<double>(ToInt64(a) << (n & 63)); })
        .Function("UlongToStr", [](uint64_t id) { return std::to_string(id); })
        .Function("LongToStr", [](int64_t id) { return std::to_string(id); })
        .Function("LongToULong", [](int64_t id) { return static_cast<uint64_t>(id); })
        .Function("UlongToInt", [](uint64_t src) { return static_cast<int>(src); })
        .Function("IntToUInt", [](int id) { return static_cast<std::uint32_t>(id); })
        .Function("UIntToInt", [](std::uint32_t id) { return static_cast<int>(id); })
        .Function("StrToUlong", [](std::string_view str) { return base::ParseUInt64(str).value_or(InvalidID); })
        .Function("StrToLong", [](std::string_view str) { return base::ParseInt64(str).value_or(-1); })
        .Function("IsValid", [](uint64_t arg) { return arg != InvalidID; })
        .Function("IsInvalid", [](uint64_t arg) { return arg == InvalidID; })
        .Function("IsValid_long", [](int64_t arg) { return arg != -1; })
        .Function("IsInvalid_long", [](int64_t arg) { return arg == -1; })
        .Function(
            "IsEqual", [](int64_t left, int64_t right) { return left == right; },
            [](uint64_t left, uint64_t right) { return left == right; },
            [](uint64_t left, int right) { return left == static_cast<uint64_t>(right); })
        .Function("FormateToChineseNum", [](int num) { return GUIToolkit::FormateToChineseNum(num); })
        .Function("NumToChn", &NumToChn, [](int x) { return NumToChn(std::to_string(x)); })
        .Function("StringFormat",
                  [](std::string_view str, const base::VariantList& objs) { return base::FormatList(str, objs); })
        .Function("GetBitArrayBool",
                  [](const Bits& bit_array, int idx, std::optional<bool> default_bo) {
                      // A script that leaves the default out gets false as the fallback.
                      return bit_array.Get(idx, default_bo.value_or(false));
                  })
        .Function("GetBitArrayValidNum", &Bits::GetValidNum);
}

} // namespace LuaInterfaces
