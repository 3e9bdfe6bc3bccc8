/*
 * Checks how the facade keeps managers by name and how a message finds its receiver, a command
 * first and the views otherwise. The command and the views write into one shared list of strings,
 * so a single comparison shows who was reached and in what order. The list is emptied whenever a
 * fixture is built, while the facade is one shared instance that the fixture doesn't build anew.
 */
#include "app/boot/AppFacade.h"

#include "app/boot/NetworkManager.h"
#include "app/boot/View.h"
#include "script/host/LuaManager.h"
#include "support/game/ClientFolders.h"

namespace {

std::vector<std::string> heard;

class Greet : public ICommand {
    void Execute(const Message& message) override { heard.push_back("command " + message.Name()); }
};
class Screen : public View {
    void OnMessage(const Message& message) override { heard.push_back(Name() + " " + message.Body.ToText()); }
};

class AppFacadeTest : public testing::Test, protected ClientFolders {
protected:
    AppFacadeTest() { heard.clear(); }
    AppFacade& facade = AppFacade::Instance();
};

} // namespace

TEST_F(AppFacadeTest, KeepsOneManagerForEachName) {
    EXPECT_EQ(facade.GetManager<Com::Manager::NetworkManager>("Net"), nullptr);
    EXPECT_EQ(facade.AddManager<Com::Manager::NetworkManager>("Net"), nullptr);
    const auto* manager = facade.GetManager<Com::Manager::NetworkManager>("Net");
    ASSERT_TRUE(manager);
    EXPECT_EQ(facade.AddManager<Com::Manager::NetworkManager>("Net"), manager);
    // A known name with another type throws, so a null result keeps the one meaning that nothing
    // has that name.
    EXPECT_THROW(facade.GetManager<LuaManager>("Net"), base::InvalidCast);
    facade.RemoveManager("Net");
    EXPECT_EQ(facade.GetManager<Com::Manager::NetworkManager>("Net"), nullptr);
}

TEST_F(AppFacadeTest, BringsMessagesToTheCommandOrElseToTheViews) {
    using Texts = std::vector<std::string>;
    Controller& controller = facade.GetController();
    auto* first = engine::Node::Create("first")->Add<Screen>();
    auto* second = engine::Node::Create("second")->Add<Screen>();
    // "A" stands here twice, yet the view must hear each "A" once: the later "y" gives a single
    // "first y".
    controller.RegisterViewCommand(first, {"A", "B", "A"});
    controller.RegisterViewCommand(second, {"A"});
    controller.RegisterCommand<Greet>("A");
    facade.SendMessageCommand("A", "x");
    EXPECT_EQ(heard, Texts{"command A"});
    controller.RemoveCommand("A");
    facade.SendMessageCommand("A", "y");
    EXPECT_EQ(heard, (Texts{"command A", "first y", "second y"}));
    controller.RemoveViewCommand(first, {"A"});
    engine::DestroyNow(second->GetNode());
    // Nobody hears this one: the first view gave up "A" and the second died while still
    // registered. The single "first z" comes from "B" below.
    facade.SendMessageCommand("A", "z");
    facade.SendMessageCommand("B", "z");
    EXPECT_EQ(heard, (Texts{"command A", "first y", "second y", "first z"}));
    facade.RegisterMultiCommand<Greet>({"A", "C"});
    facade.SendMessageCommand("C");
    EXPECT_EQ(heard.back(), "command C");
    facade.RemoveMultiCommand({"C", "A"});
    EXPECT_FALSE(controller.HasCommand("A") || controller.HasCommand("C"));
    EXPECT_EQ(Message("A").ToString(), "Notification Name: A\nBody:null\nType:null");
}
