/*
 * Binds the time functions, the text checker and the debug output to names that scripts use.
 * RegisterServiceScripts runs three helpers that share nothing but the script state. Many entries
 * go straight to the C++ function; small lambdas and templates stand between where a script calls
 * differently, with arguments left out, a text that may be nil, a result handed back through a
 * parameter, or a message made of several values.
 */
#include "api/logic/LogicScripts.h"
#include "engine/core/Object.h"
#include "logic/config/ConfigTable.h"
#include "logic/config/StringChecker.h"
#include "logic/support/Debug.h"
#include "logic/support/TimeAPI.h"

// The clock, the word filter and the log.

namespace ClientLogic {

namespace {

using base::DateTime;
using base::Variant;
using script::ExtraArguments;
using script::Over;

void RegisterTime(script::State& state) {
    // What scripts call ToString is Format on the C++ side.
    OpenClass<DateTime>(state, "DateTime")
        .Variable("Year", &DateTime::year)
        .Variable("Month", &DateTime::month)
        .Variable("Day", &DateTime::day)
        .Variable("Hour", &DateTime::hour)
        .Variable("Minute", &DateTime::minute)
        .Variable("Second", &DateTime::second)
        .Variable("Millisecond", &DateTime::millisecond)
        .Variable("DayOfWeek", &DateTime::DayOfWeek)
        .Function("ToString", &DateTime::Format);

    OpenClass<BaseDef>(state, "BaseDef")
        .Variable("LocalUTCOffset", &BaseDef::LocalUTCOffset)
        .Variable("StartTick", &BaseDef::StartTick)
        .Variable("StartTickReset", &BaseDef::StartTickReset)
        .Variable("StartTime", &BaseDef::StartTime)
        .Variable("TimeOffset", &BaseDef::TimeOffset);

    using OfNow = uint32_t(uint32_t);
    using OfTime = uint32_t(uint32_t, uint32_t);
    // m_BaseDateTime comes from a lambda that returns by value, so scripts get a copy, and
    // changing its fields does not move the clock. GetDaily and GetWeek each have two forms, told
    // apart by whether one or two numbers are given.
    state.GetModule("ClientLogic.TimeAPI")
        .Variable("m_BaseDef", &TimeAPI::GetBaseDef)
        .Variable("m_BaseDateTime", [] { return TimeAPI::m_BaseDateTime; })
        .Function("Init", &TimeAPI::Init)
        .Function("GetTick", &TimeAPI::GetTick)
        .Function("GetSysTick", &TimeAPI::GetSysTick)
        .Function("GetSysTickReset", &TimeAPI::GetSysTickReset)
        .Function("GetTickReset", &TimeAPI::GetTickReset)
        .Function("GetSysTime", &TimeAPI::GetSysTime)
        .Function("GetTime", &TimeAPI::GetTime)
        .Function("GetUTCOffset", &TimeAPI::GetUTCOffset)
        .Function("Reset", &TimeAPI::Reset)
        .Function("UTCToLocal", &TimeAPI::UTCToLocal)
        .Function("LocalToUTC", &TimeAPI::LocalToUTC)
        .Function("GetDailyTime", &TimeAPI::GetDailyTime)
        .Function("GetSecondsByTime", &TimeAPI::GetSecondsByTime)
        .Function("GetDateTimeBySeconds", &TimeAPI::GetDateTimeBySeconds)
        .Function("GetDaily", Over<OfNow>(&TimeAPI::GetDaily), Over<OfTime>(&TimeAPI::GetDaily))
        .Function("GetWeek", Over<OfNow>(&TimeAPI::GetWeek), Over<OfTime>(&TimeAPI::GetWeek));
}

void RegisterWordFilter(script::State& state) {
    using Text = std::optional<std::string>;
    // There is no New(): scripts reach the shared checker through Instance.
    OpenClass<StringChecker>(state, "StringChecker")
        .Variable("Instance", [] { return ProcessWide(StringChecker::Instance()); })
        .Function("LoadRules", &StringChecker::LoadRules)
        .Function("AddRule", &StringChecker::AddRule)
        .Function("DoAddRule", &StringChecker::DoAddRule)
        .Function("Init", &StringChecker::Init)
        .Function("CleanUp", &StringChecker::CleanUp)
        .Function(
            "Check",
            [](const StringChecker& checker, int type, std::string_view text) { return checker.Check(type, text); },
            [](const StringChecker& checker, int type, std::string_view text, Text& InvalidWorld) {
                // A local string, because Check fills a plain one while the variable of the script
                // may be nil.
                std::string word;
                const bool isAccepted = checker.Check(type, text, &word);
                // Set only when a word was reported. Otherwise the script's variable keeps its
                // former value, so the returned bool, not the word, tells whether the text passed.
                if (!word.empty()) InvalidWorld = word;
                return isAccepted;
            })
        .Function("CheckAndReplace", [](const StringChecker& checker, int type, Text& text) {
            // A nil text stays nil; any other is changed in place and goes back through the
            // reference.
            if (text) checker.CheckAndReplace(type, *text);
        });
    // Values for the type argument of Check and CheckAndReplace.
    state.GetModule("ClientLogic.CHECK_TYPE")
        .Constant("INVALID_CHECK_TYPE", INVALID_CHECK_TYPE)
        .Constant("CHK_CHAR_NAME", CHK_CHAR_NAME)
        .Constant("CHK_CHAT_CONT", CHK_CHAT_CONT)
        .Constant("CHECK_NUM", CHECK_NUM);
}

using Writer = void (*)(const std::string&);
/// The object of the scene that an entry is about. The log has no place for it.
using Context = const engine::Object*;

template<Writer Write>
void WriteJoined(const ExtraArguments& parts) {
    // Parts follow each other with no separator: "a" and "b" become "ab". With no parts an empty
    // text is still written.
    std::string text;
    if (parts)
        for (const Variant& part : *parts) text += part.Print();
    Write(text);
}
template<Writer Write>
void WriteAbout(const Variant& message, Context) {
    // Only the message is printed; the object serves to select this overload.
    Write(message.Print());
}
template<Writer Write>
void WriteFormat(std::string_view format, const ExtraArguments& arguments) {
    // Missing arguments count as an empty list, so the format takes the same path with or without
    // them.
    Write(base::FormatList(format, arguments.value_or(base::VariantList())));
}
template<Writer Write>
void WriteFormatAbout(Context, std::string_view format, const ExtraArguments& arguments) {
    // Here the object comes before the format, the reverse of WriteAbout; it is dropped and the
    // rest goes to WriteFormat.
    WriteFormat<Write>(format, arguments);
}

template<auto Show>
void Draw(base::Vec3 start, base::Vec3 way, std::optional<base::Color> colour, std::optional<float> duration,
          std::optional<bool> depthTest) {
    // Each argument left out gets its own default: with just a colour given, the duration is 0 and
    // the depth test stays on. With none, the colour has all four components at 1.
    Show(start, way, colour.value_or(base::Color{1, 1, 1, 1}), duration.value_or(0), depthTest.value_or(true));
}

void RegisterDebug(script::State& state) {
    // Naming the std::string versions once turns the templates into constant pointers, which can
    // then serve as template arguments below.
    constexpr Writer log = &Debug::Log<std::string>, warn = &Debug::LogWarning<std::string>,
                     fail = &Debug::LogError<std::string>;
    // Takes the place of both assertions: a false condition neither logs nor stops the script,
    // though the script still evaluates the arguments.
    const auto nothing = [](bool /*condition*/, const ExtraArguments&) {};
    // For warnings and errors the overload matters: a message with an object goes to
    // LogWarningOnce or LogErrorOnce, joined values to the ordinary LogWarning or LogError. Log
    // and the format functions make no such difference.
    state.GetModule("Debug")
        .Function("Init", &Debug::Init)
        .Function("SetLogType", &Debug::SetLogType)
        .Function("SetLogTypeEx", &Debug::SetLogTypeEx)
        .Function("Log", &WriteAbout<log>, &WriteJoined<log>)
        .Function("LogWarning", &WriteAbout<&Debug::LogWarningOnce>, &WriteJoined<warn>)
        .Function("LogError", &WriteAbout<&Debug::LogErrorOnce>, &WriteJoined<fail>)
        .Function("LogFormat", &WriteFormat<log>, &WriteFormatAbout<log>)
        .Function("LogWarningFormat", &WriteFormat<warn>, &WriteFormatAbout<warn>)
        .Function("LogErrorFormat", &WriteFormat<fail>, &WriteFormatAbout<fail>)
        .Function("LogException",
                  [](const Variant& error, std::optional<Context>) {
                      // The script may pass a value of another kind than an exception, so its
                      // printed text is wrapped in a ScriptError; nothing is thrown here.
                      Debug::LogException(script::ScriptError(error.Print()));
                  })
        .Function("Assert", nothing)
        .Function("AssertFormat", nothing)
        .Function("DrawLine", &Draw<&Debug::DrawLine>)
        .Function("DrawRay", &Draw<&Debug::DrawRay>)
        .Variable("isDebugBuild", &Debug::isDebugBuild)
        .Variable("developerConsoleVisible", &Debug::developerConsoleVisible, &Debug::SetDeveloperConsoleVisible)
        .Function("DebugBreak", &Debug::DebugBreak)
        .Function("Break", &Debug::Break)
        .Function("ClearDeveloperConsole", &Debug::ClearDeveloperConsole);
}

} // namespace

void RegisterServiceScripts(script::State& state) {
    RegisterTime(state);
    RegisterWordFilter(state);
    RegisterDebug(state);
}

} // namespace ClientLogic
