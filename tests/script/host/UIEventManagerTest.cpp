/*
 * Checks the bridge that carries client events to handlers written in Lua. The tests register
 * handlers, raise events from C++ and mostly compare the lines that the handlers left in said.
 * Handlers get their arguments through __UI_EVENTS_ARG_TABLE, where arg_list_index picks the list
 * of the running event and tab_num gives its length. RegisterEvent returns a place in
 * __UI_EVENTS_TABLE, and a script ends a handler by emptying that place.
 */
#include "script/host/UIEventManager.h"

#include "api/Register.h"
#include "base/Log.h"
#include "base/Statics.h"
#include "engine/core/Frame.h"
#include "engine/core/Node.h"
#include "script/binding/State.h"

#include <gtest/gtest.h>

using base::Statics;
using Com::Manager::UIEventManager;
using enum Com::Define::UI_EVENT_TYPE;

namespace {

/// A bridge into a state of its own. Handlers write what they see into `said`.
class UIEventManagerTest : public testing::Test {
protected:
    UIEventManagerTest() {
        RegisterEngineScripts(state);
        events = engine::Node::Create("GameManager")->Add<UIEventManager>();
        UIEventManager::RegisterScripts(state);
        events->InitStart(state);
        // The length given to unpack is tab_num, since the # operator can't be relied on when an
        // argument is nil.
        state.RunText(R"(
            said, errors = {}, 0
            function say(...) said[#said + 1] = table.concat({...}, ' ') end
            function __G__TRACKBACK__(error) errors = errors + 1 end
            function arguments()
                local list = __UI_EVENTS_ARG_TABLE[__UI_EVENTS_ARG_TABLE.arg_list_index]
                return unpack(list, 1, list.tab_num)
            end
            function on(event, func) return RegisterEvent(event, func) end
        )");
    }
    // Runs before the members are destroyed, so the state still exists while the statics are
    // reset.
    ~UIEventManagerTest() override { Statics::Reset(); }

    std::vector<std::string> Said() { return state.Globals().GetLuaTable("said").To<std::vector<std::string>>(); }
    double Number(const char* text) { return state.RunText(std::string("return ") + text).at(0).ToDouble(); }

    script::State state;
    base::Ref<UIEventManager> events;
};
using Lines = std::vector<std::string>;

TEST_F(UIEventManagerTest, HandsEveryKindOfArgumentToAllHandlers) {
    state.RunText(R"(
        on(155, function() say(155, arguments()) end)
        on('155', function() say('again', __UI_EVENTS_ARG_TABLE[1].tab_num) end)
        on(156, function()
            local id, node, missing = arguments()
            say(tostring(id), node.name, tostring(missing))
        end)
    )");
    UIEventManager::Raise(UI_EVENT_TEST, 7, 2.5f, "text", std::uint8_t(255));
    events->OnGameEvent(UI_EVENT_TEST);
    // The largest 64-bit number would lose digits as a Lua double, and the empty value at the end
    // still has to count as a third argument.
    events->OnGameEvent(UI_EVENT_DEBUG, {std::uint64_t(0xFFFFFFFFFFFFFFFF), base::ToVariant(events->GetNode()), {}});
    events->OnGameEvent(UI_EVENT_CLICK, 1);
    EXPECT_EQ(Said(),
              (Lines{"155 7 2.5 text 255", "again 4", "155", "again 0", "18446744073709551615 GameManager nil"}));
    // Tables are used again, and keep what a shorter list leaves.
    EXPECT_EQ(Number("__UI_EVENTS_ARG_TABLE[1][1] ~= nil and 1 or 0"), 1);
    EXPECT_EQ(Number("__UI_EVENTS_ARG_TABLE.arg_list_index"), 0);
}

TEST_F(UIEventManagerTest, OneThatFailsCostsNobodyElseAnything) {
    state.RunText(R"(
        on(155, function() error('first') end)
        dropped = on(155, function() say('dropped') end)
        on(155, function() say('third') end)
        __UI_EVENTS_TABLE[dropped] = nil
    )");
    // The emptied place is passed over in silence: errors counts only the first handler.
    events->OnGameEvent(UI_EVENT_TEST);
    EXPECT_EQ(Said(), Lines{"third"});
    EXPECT_EQ(Number("errors"), 1);

    // Without a handler for errors they are logged.
    state.RunText("__G__TRACKBACK__ = nil");
    base::LogRecorder log;
    events->OnGameEvent(UI_EVENT_TEST);
    EXPECT_TRUE(log.Contains("first")) << "and its place";
    EXPECT_EQ(Said().size(), 2u);
}

TEST_F(UIEventManagerTest, EventsInsideEventsKeepTheirArgumentsApart) {
    // Each level raises the next, deeper than there are tables at first.
    state.GetModule("test").Function("raise", [](int level) { UIEventManager::Raise(UI_EVENT_TEST, level); });
    // Each level reads its arguments again after the inner event has returned. Had that event
    // written into the same list, a line would show two different numbers. The deepest level
    // speaks first.
    state.RunText(R"(
        on(155, function()
            local level = arguments()
            if level < 8 then test.raise(level + 1) end
            say(level, arguments())
        end)
    )");
    events->OnGameEvent(UI_EVENT_TEST, 1);
    EXPECT_EQ(Said(), (Lines{"8 8", "7 7", "6 6", "5 5", "4 4", "3 3", "2 2", "1 1"}));
    EXPECT_EQ(Number("__UI_EVENTS_ARG_TABLE.arg_list_index"), 0);
}

TEST_F(UIEventManagerTest, ScriptsMayPutOtherTablesForTheArguments) {
    state.RunText("on(155, function() say(arguments()) end)");
    // Scripts replace or remove one list, then the whole table. The argument raised is the script
    // itself, so the last line proves that this very round was heard.
    for (const char* script : {"__UI_EVENTS_ARG_TABLE[1] = {}", "__UI_EVENTS_ARG_TABLE[1] = nil",
                               "__UI_EVENTS_ARG_TABLE = {}", "__UI_EVENTS_ARG_TABLE = {{}, {}}"}) {
        state.RunText(script);
        UIEventManager::Raise(UI_EVENT_TEST, script);
        EXPECT_EQ(Said().back(), script);
        EXPECT_EQ(Number("__UI_EVENTS_ARG_TABLE.arg_list_index"), 0);
    }
    // Any new key in this table now raises an error, so the arguments can't be stored. Raise must
    // still return normally, and the next event must work again with an ordinary table.
    state.RunText("__UI_EVENTS_ARG_TABLE = setmetatable({}, {__newindex = error})");
    UIEventManager::Raise(UI_EVENT_TEST, "lost");
    state.RunText("__UI_EVENTS_ARG_TABLE = {}");
    UIEventManager::Raise(UI_EVENT_TEST, "heard");
    EXPECT_EQ(Said().back(), "heard");
}

TEST_F(UIEventManagerTest, HandlersMayJoinAndAllMayBeForgottenMeanwhile) {
    state.GetModule("test").Function("clear", [] { UIEventManager::Current()->Clear(); });
    state.RunText(R"(
        on(155, function() say('first') on(155, function() say('joined') test.clear() end) end)
        on(155, function() say('second') end)
    )");
    // The first event calls first, second and then joined, which was added while the event was
    // running. Joined makes the bridge forget all handlers, so the second event adds nothing.
    events->OnGameEvent(UI_EVENT_TEST);
    events->OnGameEvent(UI_EVENT_TEST);
    EXPECT_EQ(Said(), (Lines{"first", "second", "joined"}));
}

TEST_F(UIEventManagerTest, AHandlerThatGetsThePlaceOfAnEndedOneHearsItsOwnEventOnce) {
    // A closed handler leaves its place free for a later one. So bag must be heard once in spite
    // of three earlier visits, and shop must not answer to event 156, whose handler was closed
    // just before.
    state.RunText(R"(
        function open(event, name) return on(event, function() say(name) end) end
        function close(place) __UI_EVENTS_TABLE[place] = nil end
        for visit = 1, 3 do close(open(155, 'bag')) end
        open(155, 'bag')
        close(open(156, 'closed'))
        open(34, 'shop')
    )");
    for (const auto event : {UI_EVENT_TEST, UI_EVENT_DEBUG, UI_EVENT_CLICK}) events->OnGameEvent(event);
    EXPECT_EQ(Said(), (Lines{"bag", "shop"}));

    // Also while the event runs: the others in its list are called all the same.
    state.RunText(R"(
        said, __UI_EVENTS_TABLE = {}, {}
        on(157, function()
            say('first')
            local others = __UI_EVENTS_TABLE
            __UI_EVENTS_TABLE = {}
            open(158, 'joined')
            __UI_EVENTS_TABLE[2], __UI_EVENTS_TABLE[3] = others[2], others[3]
        end)
        open(157, 'second')
        open(157, 'third')
    )");
    // The first handler gives up its own place during the event and puts the others back. The
    // second run of 157 therefore lacks first, and joined answers only to 158.
    for (const int event : {157, 157, 158}) events->OnGameEvent(static_cast<Com::Define::UI_EVENT_TYPE>(event));
    EXPECT_EQ(Said(), (Lines{"first", "second", "third", "second", "third", "joined"}));
}

TEST_F(UIEventManagerTest, TheClientMayLetOneFunctionHearMoreEvents) {
    const auto place = static_cast<int>(Number("on(155, function() say('heard') end)"));
    events->RegisterEvent(156, place);
    // Repeated registrations are not merged: the function hears event 156 twice and 155 once.
    events->RegisterEvent(156, place);
    for (const auto& [event, times] : {std::pair{UI_EVENT_TEST, 1u}, {UI_EVENT_DEBUG, 2u}}) {
        state.RunText("said = {}");
        events->OnGameEvent(event);
        EXPECT_EQ(Said().size(), times);
    }
}

TEST_F(UIEventManagerTest, RegistersOnlyFunctionsForNumbers) {
    // Wrong types give nil, while a wrong number of arguments raises an error. The latter needs
    // RegisterEvent itself, because on passes exactly two arguments.
    state.RunText(R"(
        for _, event in ipairs{{}, 'word', true} do assert(on(event, say) == nil) end
        assert(on(155, 'say') == nil)
        assert(not pcall(RegisterEvent, 155, say, 1))
        assert(not pcall(RegisterEvent, 155))
    )");
    EXPECT_FALSE(events->IsHandled(UI_EVENT_TEST));
}

TEST_F(UIEventManagerTest, AnEventMayHaveAnyNumber) {
    // Strings count as numbers the way Lua converts them, with blanks, hexadecimal digits and
    // exponents: 0x9B and 15.5e1 are both 155.
    state.RunText("for _, event in ipairs{-1, ' 0x9B ', '15.5e1', uint64.New(155)} do "
                  "on(event, function() say(tostring(event)) end) end");
    events->OnGameEvent(UI_EVENT_TEST);
    events->OnGameEvent(static_cast<Com::Define::UI_EVENT_TYPE>(-1));
    EXPECT_EQ(Said(), (Lines{" 0x9B ", "15.5e1", "155", "-1"}));
}

TEST_F(UIEventManagerTest, TellsWhetherAnObjectIsGone) {
    state.Globals().Push("node", engine::Node::Create("short"));
    state.RunText("assert(not UIEventIsNull(node) and UIEventIsNull(nil) and UIEventIsNull(7) and UIEventIsNull())");
    // The script still holds its value for the node, but once the object is destroyed that value
    // has to count as null, like nil or a number.
    engine::DestroyNow(engine::Node::Find("short"));
    state.RunText("assert(UIEventIsNull(node))");
}

TEST_F(UIEventManagerTest, DoesNothingOnceTheStateIsClosed) {
    state.RunText("on(155, function() say('never') end)");
    // The event manager lives on after the state is closed, so a late event must be ignored
    // without an exception.
    state.Close();
    EXPECT_NO_THROW(events->OnGameEvent(UI_EVENT_TEST, 1));
}

} // namespace
