/*
 * Starts the client's managers and a script state for each test, then drives them by script text,
 * touches and frames. The constructor sets up registrations, templates and tables before the
 * managers, and the scripts last. Run turns results and script errors alike into text, which
 * Expect compares; Swipe carries out every touch, Tap included.
 */
#include "support/game/UiTest.h"

#include "api/Register.h"
#include "app/boot/AppFacade.h"
#include "client/Register.h"
#include "common/framework/Framework.h"
#include "engine/core/Frame.h"
#include "engine/device/Application.h"
#include "engine/device/Input.h"
#include "presentation/stages/StageManager.h"
#include "render/camera/CameraManager.h"
#include "resources/bundles/ResManager.h"
#include "resources/storage/GameConst.h"
#include "script/binding/State.h"
#include "script/host/UIEventManager.h"
#include "support/engine/TestScreen.h"
#include "support/game/LocalTables.h"
#include "support/game/UiTemplates.h"
#include "ui/panels/PanelManager.h"

using namespace engine;
using Com::Manager::UIEventManager;

UiTest::UiTest() {
    RegisterClient();
    Application::Get().persistentFolder = storage.Path();
    UseTestScreen();
    AddUiTemplates();
    InstallEmptyTables();
    AppFacade& facade = AppFacade::Instance();
    facade.AddManager<CameraManager>(ManagerConst::Camera);
    facade.AddManager<ResManager>(ManagerConst::Resource);
    facade.AddManager<UIEventManager>(ManagerConst::UIEvent);
    facade.AddManager<PanelManager>(ManagerConst::Panel);
    panels = PanelManager::Current();
    panels->Init();
    Framework::Instance().OnInitialize();
    Client::StageManager::Instance().Init();

    lua = std::make_unique<script::State>();
    RegisterScripts(*lua);
    UIEventManager::Current()->InitStart(*lua);
    // In say, select('#', ...) also counts nil arguments, so say('x', 1, nil) notes "x(1,nil)". In
    // hear, tab_num gives unpack its end for the same reason: the length of a list with holes is
    // not reliable.
    lua->RunText(R"(
        UI, Other, panels = LuaInterfaces.UIInterface, LuaInterfaces.OtherInterface, LuaHelper.GetPanelManager()
        said = {}
        function say(what, ...)
            local words = {}
            for i = 1, select('#', ...) do words[i] = tostring((select(i, ...))) end
            said[#said + 1] = what .. '(' .. table.concat(words, ',') .. ')'
        end
        function hear(event)
            RegisterEvent(event, function()
                local list = __UI_EVENTS_ARG_TABLE[__UI_EVENTS_ARG_TABLE.arg_list_index]
                say(event, unpack(list, 1, list.tab_num))
            end)
        end)");
    Step();
}

// Members go in reverse order, which would release panels before lua; the reset ends the scripts
// first.
UiTest::~UiTest() { lua.reset(); }

std::string UiTest::Run(const std::string& text) {
    std::string printed;
    try {
        // Each value brings a leading bar and the first one is erased: "|1|true" becomes "1|true".
        // No values give an empty text.
        for (const base::Variant& value : lua->RunText(text)) printed += "|" + value.Print();
        return printed.erase(0, 1);
    } catch (const script::ScriptError& error) {
        printed = error.what();
        // Without a traceback find gives npos, and the minimum keeps the whole message. An error
        // in the first line also loses its 8 characters "text:1: ".
        printed.resize(std::min(printed.size(), printed.find("\nstack traceback:")));
        return printed.starts_with("text:1: ") ? printed.substr(8) : printed;
    }
}

void UiTest::Expect(std::initializer_list<std::pair<const char*, const char*>> cases) {
    for (const auto& [text, result] : cases) EXPECT_EQ(Run(text), result) << text;
}

void UiTest::Hear(std::initializer_list<int> events) {
    // Calls RunText directly, so a script error is thrown here and not returned as text.
    for (const int event : events) lua->RunText("hear(" + std::to_string(event) + ")");
}

void UiTest::Give(const char* name, Object* object) { lua->Globals().Push(name, object); }

void UiTest::Step(int frames, float seconds) {
    while (frames-- > 0) Frame::Step(seconds);
}

// With 0 steps the loop in Swipe is skipped, and with it the division by steps.
void UiTest::Tap(Vec2 point) { Swipe(point, point, 0); }

void UiTest::Swipe(Vec2 from, Vec2 to, int steps) {
    from = OnScreen(from);
    to = OnScreen(to);
    Input::Get().TouchDown(0, from);
    Step();
    for (int i = 1; i <= steps; ++i) {
        // With 5 steps the finger goes 1/5, 2/5 and so on to the full way, one frame for each
        // move.
        Input::Get().TouchMove(0, from + (to - from) * (static_cast<float>(i) / static_cast<float>(steps)));
        Step();
    }
    Input::Get().TouchUp(0, to);
    Step(2);
}

Node* UiTest::Place(Node* node, base::Rect pixels) const {
    node->SetParent(panels->MiddleParent(), false);
    RectTransform& rect = RectTransform::Of(*node);
    rect.SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
    rect.SetPivot({0, 0});
    // The anchors are in the middle and the pivot is the lower left corner, so half of 1280x720 is
    // taken off: pixel (0,0) becomes (-640,-360).
    rect.SetAnchoredPosition({pixels.x - 640, pixels.y - 360});
    rect.SetSizeDelta({pixels.width, pixels.height});
    return node;
}
