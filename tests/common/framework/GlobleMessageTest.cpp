/*
 * Tests that a message reaches its handlers before Send returns, and that a manager reports a
 * creation step that fails. The handlers write to one string, whose order shows how nested sends,
 * removal, late registration and an exception work together. Argument objects come from a creator
 * and are free again once their send is over.
 */
#include "common/framework/GlobleMessage.h"

#include "base/Log.h"
#include "common/framework/LogicObject.h"
#include "common/framework/Man.h"
#include "support/logic/ManualClock.h"

TEST(GlobleMessage, ArrivesInsideTheCall) {
    ManualClock clock;
    auto& messages = Man::Message();
    std::string calls;
    const auto send = [&](SCENE_LOAD_STATE state) {
        auto args = messages.argsCreator.CreatArgs<ArgsSceneLoad>(GlobleMSGType::SceneLoad);
        EXPECT_FALSE(args->Free());
        args->SetData(state);
        // The plain pointer can still be read after the send because the argument object is kept
        // for reuse.
        const MSGArgs* told = args.get();
        messages.Send({}, std::move(args));
        EXPECT_TRUE(told->Free());
        calls += "; ";
        return told;
    };
    const auto note = [&](const char* name) {
        return GlobleMessage::MessageHandle([&calls, name](const base::ObjectRef&, MSGArgs& args) {
            calls += name + std::to_string(static_cast<int>(dynamic_cast<ArgsSceneLoad&>(args).State()));
        });
    };
    const auto twice = note("a");
    // Removes itself before it sends again, or the nested message would call it without end. Its
    // exception is logged and does not stop the handlers after it.
    GlobleMessage::MessageHandle once = [&](const base::ObjectRef&, MSGArgs&) {
        messages.Remove(GlobleMSGType::SceneLoad, once);
        messages.Register(GlobleMSGType::SceneLoad, note("late"));
        send(SCENE_LOAD_STATE::EXIT);
        throw base::Error("broken handler");
    };
    messages.Register(GlobleMSGType::SceneLoad, twice);
    messages.Register(GlobleMSGType::SceneLoad, once);
    messages.Register(GlobleMSGType::SceneLoad, note("next"));
    messages.Register(GlobleMSGType::SceneLoad, twice);
    messages.Register(GlobleMSGType::SceneLoadEnd, note("other"));
    base::LogRecorder log;
    const MSGArgs* told = send(SCENE_LOAD_STATE::ENTER);
    // ENTER writes 0 and EXIT writes 1. The nested send runs completely after a0, then the outer
    // one goes on with its own state and also reaches late, which was added during the send.
    EXPECT_EQ(calls, "a0a1next1a1late1; next0a0late0; ");
    EXPECT_TRUE(log.Contains("broken handler"));
    // The handler is registered two times and Remove takes out the first entry, so the remaining a
    // comes after next.
    messages.Remove(GlobleMSGType::SceneLoad, twice);
    calls.clear();
    EXPECT_EQ(send(SCENE_LOAD_STATE::EXIT), told) << "the arguments are used again";
    EXPECT_EQ(calls, "next1a1late1; ");

    log.Clear();
    // Asking for a class that does not fit the message type gives null and logs an error.
    EXPECT_FALSE(messages.argsCreator.CreatArgs<ArgsSceneLoad>(GlobleMSGType::RoleDie));
    EXPECT_FALSE(messages.argsCreator.CreatArgs<ArgsRole>(GlobleMSGType::PlayerEnterPortal));
    EXPECT_EQ(log.Texts(base::LogType::Error), (std::vector<std::string>{"args type error", "args type error"}));
}

namespace {
struct BrokenManager : LogicObject {
    int OnCreate() override { return -3; }
};
} // namespace

TEST(LogicObject, TellsWhichStepFailed) {
    base::ClassRegistry::Register<BrokenManager>("Test.BrokenManager");
    BrokenManager manager;
    base::LogRecorder log;
    manager.Initialize();
    manager.Create();
    EXPECT_TRUE(manager.IsInitialize());
    EXPECT_FALSE(manager.IsCreate());
    // The warning names the class without the Test prefix it was registered with.
    EXPECT_EQ(log.Texts(base::LogType::Warning),
              std::vector<std::string>{"BrokenManager : Create abnormal return, code : -3"});
}
