#include "app/boot/BootTest.h"
#include "engine/canvas/Widgets.h"
#include "engine/device/Preferences.h"
#include "platform/PelwinSdk.h"
#include "update/ResUpdateManager.h"

namespace {

/// A start of the client with a private folder or an update server that isn't in order.
class UpdateStartTest : public BootTest {
protected:
    static UpdatePanel& Panel() { return base::Deref(AppFacade::Instance().PanelMgr()->UpdateTips()); }
    static bool IsAsked() {
        return StepUntil([] { return AppFacade::Instance().PanelMgr() && Panel().isRender; });
    }
    static std::string Question() { return Panel().GetText("/UpdatePanel/Panel/ContentText")->GetText(); }
    static void Confirm() { Panel().GetButton("/UpdatePanel/Panel/Btn/UpdateBtn")->onClick.Invoke(); }
};

} // namespace

TEST_F(UpdateStartTest, ADamagedPrivateFolderIsCopiedAgain) {
    Write("package/Android/Record/DataManifest.json", R"({"ConfigRes/TableConfig.dat":{"M":"old","S":"1"}})");
    const std::string zeros(64, '\0');
    Write("private/preferences.json", zeros);
    Write("private/Android/AppVersion.txt", "1.0");
    Write("private/Android/ResVersion.txt", zeros);
    Write("private/Android/GameConfig.txt", zeros);
    Write("private/Android/Record/ResManifest.json", "{\"1\":");
    // It would count more than the package's.
    Write("private/Android/Record/DataManifest.json", R"({"ConfigRes/TableConfig.dat":{"M":"new","S":"99"}})");
    Write("private/Android/Record/DataManifest.json.copy", R"({"ConfigRes/TableConfig.dat":{"M":"old","S":"1"}})");
    Write("private/Android/ConfigRes/TableConfig.dat", "cut");

    ASSERT_TRUE(Boot()) << Loading().Tips();
    for (const char* file :
         {"ResVersion.txt", "GameConfig.txt", "Record/ResManifest.json", "ConfigRes/TableConfig.dat"})
        EXPECT_TRUE(log.Contains("The private file " + std::string(file) + " is damaged and dropped")) << file;
    EXPECT_TRUE(log.Contains("the preferences are damaged"));
    EXPECT_EQ(ServerConfig::LocalResVersion, "1.2");
    EXPECT_FALSE(log.Contains("configuration file TableConfig")) << "that of the package is whole";
}

TEST_F(UpdateStartTest, AnUpdateServerThatIsAwayCanBeTriedAgain) {
    SetMask(GameManager::MASK_CHECK_UPDATE);
    server.SetFile("Android/ResVersion.txt", "<html>out of order</html>");
    Start();
    ASSERT_TRUE(IsAsked()) << Loading().Tips();
    EXPECT_EQ(Question().find("当前网络较差"), 0u);
    EXPECT_TRUE(HasReport("updateFailed:the update server does not tell its version"));
    EXPECT_FALSE(GameManager::initialize);

    engine::Application::Get().reachability = engine::Reachability::None;
    Confirm();
    EXPECT_TRUE(Panel().isRender) << "there is no use in it yet";
    engine::Application::Get().reachability = engine::Reachability::Carrier;
    Confirm();
    EXPECT_FALSE(Panel().isRender);
    ASSERT_TRUE(IsAsked()) << "it is still away";

    server.SetFile("Android/ResVersion.txt", "1.2");
    Confirm();
    EXPECT_TRUE(StepUntil([] { return GameManager::initialize; })) << Loading().Tips();
    EXPECT_FALSE(Panel().isRender);
}

TEST_F(UpdateStartTest, AProgramThatIsTooOldGoesToTheStore) {
    SetMask(GameManager::MASK_CHECK_UPDATE);
    server.SetFile("Android/ResVersion.txt", "1.3");
    server.SetFile("getGroupVersion", "1.1|http://store/|There is a new one.");
    Start();
    ASSERT_TRUE(IsAsked()) << Loading().Tips();
    EXPECT_EQ(Question(), "There is a new one.");
    Confirm();
    EXPECT_EQ(engine::Application::Get().openedAddress, "http://store/");
    for (int i = 0; i < 100; ++i) engine::Frame::Step(0.01f);
    EXPECT_TRUE(Panel().isRender);
    EXPECT_FALSE(GameManager::initialize);
}

TEST_F(UpdateStartTest, TheQuestionCanWaitForTheLogin) {
    ASSERT_TRUE(Boot());
    PelwinSdk::Instance().SetIsLoginSuccess(true);
    EXPECT_FALSE(Panel().isRender);
    Panel().WaitShow = true;
    PelwinSdk::Instance().SetIsLoginSuccess(false);
    EXPECT_FALSE(Panel().isRender);
    PelwinSdk::Instance().SetIsLoginSuccess(true);
    EXPECT_TRUE(Panel().isRender);
    EXPECT_FALSE(Panel().WaitShow);
}
