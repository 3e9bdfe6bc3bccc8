/*
 * Drives a real PanelManager beside the camera, resource and event managers, over bundles and a
 * UIRes table that the fixture writes itself. A test asks for a panel by name or id, runs frames
 * until a callback or the panel's state tells that it is there, then checks where its node stands
 * and what closing does to it. Tables and bundles have to be in place before the managers are
 * added and Init runs. Loading goes on beside the frames, so its result has to be waited for,
 * while the delays of closing are counted in the seconds a test hands to its frames.
 */
#include "ui/panels/PanelManager.h"

#include "api/Register.h"
#include "app/boot/AppFacade.h"
#include "base/Log.h"
#include "base/Statics.h"
#include "engine/core/Frame.h"
#include "render/camera/CameraManager.h"
#include "resources/bundles/ResManager.h"
#include "resources/storage/AssetsPath.h"
#include "resources/storage/GameConst.h"
#include "script/binding/State.h"
#include "script/host/UIEventManager.h"
#include "support/game/ClientFolders.h"
#include "support/game/UiTemplates.h"
#include "support/logic/ConfigTables.h"

#include <thread>

using Com::Manager::UIEventManager;
using engine::Frame;
using engine::Node;

namespace {

/// Panels 1 to 3, made from the resources 1001 (as main panels) and 1002 (as copies).
class PanelManagerTest : public testing::Test {
protected:
    PanelManagerTest() {
        AddUiTemplates();
        WriteResource("1001", MakePanel("LoginPanel", {"Enter"}, {"Title"}));
        WriteResource("1002", MakePanel("HitNum", {}));
        // Rows 1 and 2 point at the two bundles written above. Row 3 names 1009, for which no
        // bundle is written, so a request for Lost has to fail. The tests on closing and on copies
        // count with the delay of 2, the stage 2 and the pool of 1, so changing a figure here
        // changes what they expect.
        tables.Add("UIRes", R"(
            INT      STRING     INT   BYTE     FLOAT            BYTE  INT
            SystemID Name       ResId SaveType AndroidDelayTime Stage PoolAmount
            1        LoginPanel 1001  3        2                2     1
            2        HitNum     1002  2        10               0     1
            3        Lost       1009  2        10               0     1)");
        AppFacade& facade = AppFacade::Instance();
        facade.AddManager<CameraManager>(ManagerConst::Camera);
        facade.AddManager<ResManager>(ManagerConst::Resource);
        facade.AddManager<UIEventManager>(ManagerConst::UIEvent);
        facade.AddManager<PanelManager>(ManagerConst::Panel);
        panels = PanelManager::Current();
        panels->Init();
    }
    // The body of a destructor runs before the members go, so the folders and tables still exist
    // during the reset.
    ~PanelManagerTest() override { base::Statics::Reset(); }

    void WriteResource(const std::string& id, const Node* panel) {
        base::WriteFile(AssetsPath::GetResPackPath(id), engine::BundleWriter().Add(*panel).Bytes());
    }
    // The defaults make 30 frames of 0.05 s, which is 1.5 s for the panels.
    void Step(int frames = 30, float seconds = 0.05f) {
        while (frames-- > 0) Frame::Step(seconds);
    }

    /// Files are read beside the frames.
    template<class F>
    void StepUntil(F&& done) {
        // The limit turns a panel that never comes into a failure instead of an endless loop. Each
        // round also sleeps for a real millisecond, because the reading of files needs real time
        // and not just stepped time.
        for (int frame = 0; frame < 2000 && !done(); ++frame) {
            Frame::Step(0.01f);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        // A failed ASSERT leaves this function only; the test that called it goes on.
        ASSERT_TRUE(done());
    }
    // Waits for IsActive and not for GetPanel, which already finds a panel that has not been
    // filled yet.
    void Open(const char* name) {
        panels->CreateDefaultUI(name, UI_LAYER::MIDDLE, {}, true);
        StepUntil([&] { return panels->IsActive(name); });
    }

    ClientFolders folders;
    ConfigTables tables;
    base::Ref<PanelManager> panels;
};

TEST_F(PanelManagerTest, FixedPanelsAreThereAtOnce) {
    LoadingPanel& loading = *panels->Loading();
    EXPECT_FALSE(loading.IsShow());
    panels->ShowLoading();
    loading.UpdateProgress(0.2f, 0.5f);
    Step(1, 0.02f);
    // The bar creeps towards its target: one frame of 0.02 s takes it from 0.2 to 0.209. After 100
    // more it stands at exactly 0.5, so it must not run past the target.
    EXPECT_FLOAT_EQ(loading.Value(), 0.209f);
    Step(100, 0.02f);
    EXPECT_EQ(loading.Value(), 0.5f);
    EXPECT_EQ(loading.GetText("/LoadingPanel/ProgressText")->GetText(), "50.00%");

    // The delay of 0.5 s is checked from both sides: after two frames of 0.2 s (0.4 s) the panel
    // still shows, after the third (0.6 s) it is hidden.
    panels->CloseLoading(0.5f);
    Step(2, 0.2f);
    EXPECT_TRUE(loading.IsShow());
    Step(1, 0.2f);
    EXPECT_FALSE(loading.IsShow());

    const Node& waiting = *panels->Waiting()->GetNode();
    EXPECT_FALSE(waiting.ActiveInHierarchy());
    panels->ShowWaiting(true, false);
    EXPECT_TRUE(waiting.ActiveInHierarchy());
    EXPECT_EQ(waiting.LocalPosition(), engine::Vec3()) << "also where nobody moves it in";
    panels->ShowWaiting(false, true);
    panels->ShowWaiting(true, true);
    EXPECT_TRUE(panels->Waiting()->isRender);
    EXPECT_EQ(panels->Waiting()->GetNode()->LocalPosition(), engine::Vec3());
}

TEST_F(PanelManagerTest, OnlyTheNewestRequestGetsTheMainPanel) {
    std::string log;
    const auto note = [&](const char* who) {
        return [&log, who](BaseUI* ui) { log += who + (ui ? ui->panelName : "-"); };
    };
    // Both requests mean the same panel, once by name and once by its id 1. The second replaces
    // the first, whose callback is then never called, so the log holds nothing of "a".
    panels->CreateDefaultUI("LoginPanel", UI_LAYER::TOP, note("a "), true);
    panels->CreateDefaultUI(1, UI_LAYER::TOP, note("b "), true);
    EXPECT_EQ(log, "");
    StepUntil([&] { return !log.empty(); });
    EXPECT_EQ(log, "b LoginPanel");
    BaseUI* login = panels->GetPanel("LoginPanel");
    EXPECT_EQ(login->GetNode()->Parent()->Name(), "TopUI");
    EXPECT_TRUE(panels->IsActive(1));

    // What can't be had answers too and is told, and an unknown panel refuses at once.
    const base::LogRecorder errors;
    panels->GetCreatePanel("Lost", note(" c "), false);
    // "b LoginPanel" has 12 characters and " c -" adds 4, so a length above 15 means that the
    // answer for Lost has come.
    StepUntil([&] { return log.size() > 15; });
    EXPECT_EQ(log, "b LoginPanel c -");
    EXPECT_TRUE(errors.Contains("there is no Lost: its bundle 1009 is missing or damaged"));
    EXPECT_EQ(panels->CreateDefaultUI("Nobody", UI_LAYER::TOP, note("d "), true), 0);
}

TEST_F(PanelManagerTest, APanelThatIsClosedBeforeItWasFilledGoesLikeAnyOther) {
    panels->CreateDefaultUI("LoginPanel", UI_LAYER::MIDDLE, {}, true);
    // Stops in the short time between the creation of the panel and its activation, which is the
    // state this test is about.
    StepUntil([&] { return panels->GetPanel("LoginPanel") != nullptr; });
    EXPECT_FALSE(panels->IsActive("LoginPanel"));
    const Node& login = *panels->GetPanel("LoginPanel")->GetNode();
    panels->ClosePanel("LoginPanel");
    // Closing moves the node far away along z and keeps it. The reference taken before therefore
    // still holds after the panel is opened again, and shows that the same node came back to the
    // origin.
    EXPECT_LT(login.LocalPosition().z, -1000);
    Open("LoginPanel");
    EXPECT_EQ(login.LocalPosition(), engine::Vec3());
}

TEST_F(PanelManagerTest, ClosedPanelsWaitForAWhileAndTellWhenTheyGo) {
    script::State state;
    RegisterEngineScripts(state);
    UIEventManager::RegisterScripts(state);
    UIEventManager::Current()->InitStart(state);
    // The handler adds the first argument of event 252 and a space to a global, so gone() lists
    // the panels that went, in their order.
    state.RunText("RegisterEvent(252, function() gone = (gone or '') .. __UI_EVENTS_ARG_TABLE[1][1] .. ' ' end)");
    const auto gone = [&] { return state.Globals().GetString("gone"); };

    Open("LoginPanel");
    // A Ref becomes empty when its object is destroyed, which lets the test ask later whether the
    // panel still exists.
    const base::Ref<BaseUI> login = panels->GetPanel("LoginPanel");
    panels->ClosePanel("LoginPanel");
    EXPECT_FALSE(panels->IsCreated("LoginPanel"));
    EXPECT_LT(login->GetNode()->LocalPosition().z, -1000);
    // 1.5 s is less than the delay of 2 in the table, so the panel is still there to be taken
    // back. The next 3 s carry it well past the first deadline, which the new request must have
    // cancelled.
    Step(1, 1.5f);
    panels->CreateDefaultUI("LoginPanel", UI_LAYER::MIDDLE, {}, true);
    Step(2, 1.5f);
    EXPECT_EQ(panels->GetPanel("LoginPanel"), login.Get()) << "it was wanted again in time";
    EXPECT_EQ(login->GetNode()->LocalPosition(), engine::Vec3());

    panels->ClosePanel("LoginPanel");
    // Now nobody asks for it again, and 3 s exceed the delay of 2: the panel is destroyed and the
    // event names it.
    Step(3, 1);
    EXPECT_FALSE(login);
    EXPECT_EQ(gone(), "LoginPanel ");

    Open("LoginPanel");
    // The row of LoginPanel has stage 2, so leaving stage 4 does not touch it. Leaving stage 2
    // removes even an open panel, at once and without a frame between.
    panels->HandleStageExit(4);
    EXPECT_TRUE(panels->IsActive("LoginPanel"));
    panels->HandleStageExit(2);
    EXPECT_EQ(gone(), "LoginPanel LoginPanel ");
}

TEST_F(PanelManagerTest, CopiesComeAsTheBudgetAllows) {
    std::vector<BaseUI*> copies;
    std::vector<int> ids;
    const auto open = [&](int count) {
        while (count-- > 0)
            ids.push_back(panels->CloneDefaultUI(2, UI_LAYER::BOTTOM, [&](BaseUI* ui) { copies.push_back(ui); }));
    };
    // The first copy is waited for alone, so that the resource is loaded before the frames below
    // are counted one by one.
    open(1);
    StepUntil([&] { return copies.size() == 1; });
    panels->SetUICloneNum(3);
    panels->SetDynamicUICloneRate(0.5f);
    open(5);
    // The counts include that first copy: the four frames bring 0, 2, 2 and 1 of the five
    // requested.
    for (const std::size_t count : {1u, 3u, 5u, 6u}) {
        Step(1);
        EXPECT_EQ(copies.size(), count);
    }
    // One goes back to its pool and is used again; there is no room for a second.
    panels->ClosePanel(2, ids[0]);
    panels->ClosePanel(2, ids[1]);
    open(1);
    Step(1);
    EXPECT_EQ(copies.back(), copies[0]);
    EXPECT_TRUE(copies.back()->GetNode()->ActiveSelf());
    // Ids are handed out in sequence, so the next one is known before the request is made. Closing
    // it before a frame has run drops the request, and the total stays at 1 + 5 + 1 = 7.
    const int cancelled = ids.back() + 1;
    open(1);
    panels->ClosePanel(2, cancelled);
    Step(1);
    EXPECT_EQ(copies.size(), 7u);
}

TEST_F(PanelManagerTest, ScriptsOpenPanelsAndListenToTheirWidgets) {
    script::State state;
    RegisterEngineScripts(state);
    RegisterUiScripts(state);
    RegisterApi(state);
    // The callback gets the node of the panel and finds its widgets by their full path; the checks
    // below reach the same ones by their bare names.
    state.RunText(R"(
        local panels = LuaHelper.GetPanelManager()
        panels:CreatePanel('LoginPanel', UI_LAYER.DIALOG, function(node)
            local ui = node:GetComponent('BaseUI')
            local title = ui:GetText('/LoginPanel/Title')
            title.text = 'welcome'
            LuaInterfaces.UIInterface.AddClick(ui:GetButton('/LoginPanel/Enter'), function(button)
                title.text = button.name
                panels:ClosePanel(1)
            end)
        end)
    )");
    StepUntil([&] { return panels->IsActive("LoginPanel"); });
    BaseUI* login = panels->GetPanel("LoginPanel");
    EXPECT_EQ(login->GetText("Title")->GetText(), "welcome");
    // The click closes the panel from inside its own handler. A closed panel waits before it is
    // destroyed, so the pointer is still good for the checks that follow.
    login->GetButton("Enter")->onClick.Invoke();
    EXPECT_EQ(login->GetText("Title")->GetText(), "Enter");
    EXPECT_FALSE(panels->IsActive("LoginPanel"));
    state.Close();
    // The button outlives the script state that its handler belongs to, and a click must then do
    // nothing harmful.
    EXPECT_NO_THROW(login->GetButton("Enter")->onClick.Invoke());
}

} // namespace
