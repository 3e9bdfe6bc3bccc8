/*
 * Checks the runtime services: singletons, per-frame hosts, state machines, time scale, switches,
 * id generators, logic boxes, event hubs and heaps. Most tests let callbacks append short words to
 * one shared string and compare the whole text, so the order and number of calls are checked
 * together. Take returns that text and empties it for the next stage. Several cases change or
 * destroy an object from inside its own callback, which needs what is running to outlive the
 * change. Retired objects are released by base::FreeRetired after such calls have returned.
 */
#include "base/Log.h"
#include "common/framework/TimeController.h"
#include "common/objects/BinaryHeap.h"
#include "common/objects/EventHubs.h"
#include "common/objects/IDGenerator.h"
#include "common/objects/ObjLogicBox.h"
#include "common/objects/SceneComponents.h"
#include "common/objects/Singleton.h"
#include "common/objects/StateMachine.h"
#include "common/objects/Switcher.h"
#include "common/time/KemoUpdate.h"
#include "engine/core/Frame.h"
#include "engine/core/Time.h"
#include "support/logic/ManualClock.h"

namespace {

// Shared by the tests of this file, so the fixture clears it first: words left by one test would
// otherwise show up in the next.
std::string calls;
std::string Take() { return std::exchange(calls, {}); }

class RuntimeTest : public testing::Test {
protected:
    RuntimeTest() { calls.clear(); }
    ManualClock clock;
};

// This instance is a plain object, while SceneService below is a component and lives on a node.
// That is why the two are dropped in different ways.
struct Service : Common::Singleton<Service> {
    int value = 0;
};
struct SceneService : Com::Base::BaseSingletonKemo<SceneService> {};

} // namespace

TEST_F(RuntimeTest, APlainInstanceIsMadeAgainOnceDropped) {
    Service& first = Service::Instance();
    first.value = 5;
    EXPECT_EQ(&Service::Instance(), &first);
    // Destroy only detaches the instance: the old reference stays readable with its 5, while the
    // next Instance call makes a new object with 0. After FreeRetired the old reference must not
    // be used.
    first.Destroy();
    EXPECT_EQ(first.value, 5) << "valid until the end of the frame";
    EXPECT_EQ(Service::Instance().value, 0);
    base::FreeRetired();
}

TEST_F(RuntimeTest, AComponentInstanceIsFoundOrMadeUntilOneWasDestroyed) {
    // The registered name turns up in the name of the node that is made and in the warning below.
    base::ClassRegistry::Register<SceneService>("Com.Res.SceneService");
    base::LogRecorder log;
    const auto made = SceneService::Instance();
    EXPECT_EQ(made->Name(), "Com.Res.SceneService(Singleton)");
    EXPECT_EQ(SceneService::Instance(), made);
    EXPECT_EQ(log.Entries().size(), 0u);
    engine::DestroyNow(made->GetNode());
    // Once the instance has been destroyed, the class gives null and a warning instead of making
    // another.
    EXPECT_FALSE(SceneService::Instance());
    EXPECT_EQ(log.Texts(base::LogType::Warning),
              std::vector<std::string>{"[Singleton] Instance 'Com.Res.SceneService' already destroyed on application "
                                       "quit. Won't create again - returning null."});

    // The refusal is kept in the statics. Resetting them lets the next case start as if there had
    // been no instance.
    base::Statics::Reset();
    log.Clear();
    const base::Ref<SceneService> present = engine::Node::Create("Present")->Add<SceneService>();
    EXPECT_EQ(SceneService::Instance(), present);
    EXPECT_EQ(log.Texts(), std::vector<std::string>{"[Singleton] Using instance already created: Present"});

    base::Statics::Reset();
    log.Clear();
    for (int i = 0; i < 2; ++i) engine::Node::Create("Twice")->Add<SceneService>();
    // Two components in the scene are reported, but the caller still gets one.
    EXPECT_TRUE(SceneService::Instance());
    EXPECT_TRUE(log.Contains("never be more than 1 singleton"));
}

TEST_F(RuntimeTest, HostsForwardWhatTheirOwnersWant) {
    const auto note = [](const char* text) { return CallBack([text] { calls += text; }); };
    KemoUpdate::Creat(note("u"), "Host");
    // An equal name doesn't merge hosts, hence two children below. The slots after the name take
    // the late, fixed and release callbacks.
    KemoUpdate::Creat(note("first "), "Host", note("l"), note("f"), note("r"), FramePriority::LocalWorld);
    EXPECT_EQ(KemoUpdate::Top().ChildCount(), 2);
    engine::Frame::Step(0.02f);
    // The fixed callback runs first, then the two updates, then the late one. The host with
    // LocalWorld comes before the one made earlier, so priority beats order of creation.
    EXPECT_EQ(Take(), "ffirst ul");
    engine::Frame::Shutdown();
    EXPECT_EQ(Take(), "r");
}

namespace {

struct Machine : Com::State::StateMachine {
    struct State : Com::State::SateBaseT<Machine> {
        State(Machine* m, int t) : SateBaseT(m), type(t) {}
        void Note(const char* what) { calls += std::to_string(type) + what + " "; }
        int GetStateType() const override { return type; }
        void Init() override {}
        void Release() override { Note("release"); }
        void Enter() override { Note("enter"); }
        void Exit() override { Note("exit"); }
        void Tick(float) override {
            Note("tick");
            if (onTick) onTick();
        }
        // A request is handed out once and falls back to -1, which asks for no change. Without the
        // reset, state 1 would ask for 2 again whenever it is entered.
        int CheckTransition() override { return std::exchange(next, -1); }
        int type, next = -1;
        std::function<void()> onTick;
    };
    void Init() override {
        // The second state of type 1 has no effect: on release, types 1 and 2 are each noted once.
        for (int type : {1, 2, 1}) AddState(std::make_unique<State>(this, type));
        SetDefaultState(1);
    }
    State& At(int type) { return static_cast<State&>(*GetState(type)); }
    // This guards ChangeStateImmediately when its second argument is false. A change that a state
    // asks for itself through CheckTransition reaches 2 all the same.
    bool IsSwitchable(int, int target) override { return target != 2; }
    using StateMachine::SetNextState;
};

} // namespace

TEST_F(RuntimeTest, AStateMachineChangesAtTheNextTick) {
    Machine machine;
    // Without states and a default a tick does nothing, so the machine may be ticked before Init.
    machine.Tick(0);
    EXPECT_EQ(Take(), "");
    machine.Init();
    machine.Tick(0);
    EXPECT_EQ(Take(), "1enter 1tick ");
    machine.At(1).next = 2;
    machine.Tick(0);
    // The tick that picks up the request still belongs to the old state. The next one leaves 1,
    // enters 2 and ticks 2 in one go.
    EXPECT_EQ(Take(), "1tick ");
    machine.Tick(0);
    EXPECT_EQ(Take(), "1exit 2enter 2tick ");

    machine.SetNextState(9);
    machine.Tick(0);
    EXPECT_EQ(Take(), "2tick ") << "there is no such state";
    EXPECT_TRUE(machine.ChangeStateImmediately(1, false));
    EXPECT_FALSE(machine.ChangeStateImmediately(2, false));
    EXPECT_EQ(machine.GetCurrentStateType(), 1);
    // Drops the exit and enter words of the immediate change, so that the next comparison starts
    // empty.
    Take();

    // The state, and the function that is running, must survive until this tick returns, although
    // Release takes the states away from the machine. It leaves the current state first, then
    // releases each one, and the current type becomes -1.
    machine.At(1).onTick = [&] { machine.Release(); }; // inside its own tick
    machine.Tick(0);
    EXPECT_EQ(Take(), "1tick 1exit 1release 2release ");
    EXPECT_EQ(machine.GetCurrentStateType(), -1);
    base::FreeRetired();
}

TEST_F(RuntimeTest, TheTimeScaleIsAProductThatEndsInRealTime) {
    auto& time = TimeController::Instance();
    const auto after = [](float seconds) {
        engine::Frame::Step(seconds);
        return engine::Time::Scale();
    };
    // The arguments are seconds, scale and priority. The hit adds a factor of 0 for 0.1 seconds,
    // so the product is 0 at 0.05 and returns to 0.2 at 0.11. The longer change ends after a total
    // of 1.11 seconds. Real time must be counted here, as a scale of 0 would hold up its own end.
    EXPECT_TRUE(time.ChangeTimeScale(1, 0.2f, 2));
    time.AddHitTimeScaleChange(0.1f, 0, 1);
    EXPECT_EQ(after(0.05f), 0);
    EXPECT_FLOAT_EQ(after(0.06f), 0.2f);
    // Priority 1 can't replace the running change of priority 2.
    EXPECT_FALSE(time.ChangeTimeScale(1, 0.5f, 1));
    EXPECT_FLOAT_EQ(after(0.5f), 0.2f);
    EXPECT_EQ(after(0.5f), 1);

    // A duration of 0 means no end: the scale still holds after 100 seconds.
    time.ChangeTimeScale(0, 0.5f, 3);
    EXPECT_EQ(after(100), 0.5f);
    time.PauseTime(true);
    EXPECT_EQ(engine::Time::Scale(), 0);
    time.PauseTime(false);
    time.RocoverGlobeScale();
    // RocoverGlobeScale gives back the scale but keeps priority 3, which turns down 2.
    // RecoverTimeScale clears the priority as well, so even 0 is accepted afterwards.
    EXPECT_FALSE(time.ChangeTimeScale(1, 0.5f, 2)) << "the priority stayed";
    engine::Time::SetScale(3);
    EXPECT_EQ(after(1), 3) << "at rest it leaves the scale alone";
    time.RecoverTimeScale();
    EXPECT_TRUE(time.ChangeTimeScale(1, 0.5f, 0));
}

TEST_F(RuntimeTest, SwitchesCallBackWhenTheyFlip) {
    const auto note = [](bool on) { calls += on ? "on " : "off "; };
    Common::Switcher switcher(note);
    // The switch starts on, so the first true changes nothing. Further votes for the state it is
    // already in cause no call either.
    for (const bool vote : {true, false, false, true, true, true}) switcher.Enable(vote);
    EXPECT_EQ(Take(), "off on ");

    Common::SwitcherBool all;
    all.SetHandle(note);
    EXPECT_EQ(all.AddControl(true), 0);
    EXPECT_EQ(all.AddControl(false), 1);
    // Index 2 was not handed out, and setting it neither throws nor calls back. Control 1 alone
    // holds the result off until the next line sets it.
    all.SetControl(2, true);
    all.SetControl(1, true);
    EXPECT_EQ(Take(), "on off on ");
    Common::SwitcherBoolOr any;
    any.SetHandle(note);
    any.AddControl(false);
    any.AddControl(true);
    // One true is enough for this kind, so it goes off when its only true control does.
    any.SetControl(1, false);
    EXPECT_EQ(Take(), "on off ");

    Common::MultiplyFloat product;
    product.SetHandle([&](float value) { calls += base::Variant(value).Print() + " "; });
    product.AddControl(0.5f, true);
    EXPECT_EQ(product.Current(), 0.5f);
    product.AddControl(2, true);
    product.SetFloat(0, 0.5f);
    // 3 in slot 0 times 2 in slot 1 gives the 6. The first factor of 0.5 is not reported, and
    // neither is the return to 1 by Reset.
    product.SetFloat(0, 3);
    product.Reset();
    EXPECT_EQ(Take(), "1 6 ");
    EXPECT_EQ(product.Current(), 1);
}

TEST(IDGenerator, NeverGivesZeroOrMinusOne) {
    Common::IDGenerator ids;
    // The first id is one above the lowest int. After ResetIntID the numbers go on from 1, so 0
    // isn't given out.
    EXPECT_EQ(ids.GeneratIntID(), -2147483647);
    ids.ResetIntID();
    EXPECT_EQ(ids.GeneratIntID(), 1);
    EXPECT_EQ(ids.GenerateUintID(), 1u);
}

TEST_F(RuntimeTest, ALogicBoxBeatsWhoWantsIt) {
    struct Logic : Common::ICharacterLogic {
        Logic(const char* n, bool b) : name(n), beats(b) {}
        void Note(const char* what) { calls += name + what + " "; }
        // The comma operator notes the call and then returns false. The box goes on to the
        // heartbeats regardless.
        bool Init() override { return Note("init"), false; }
        void CleanUp() override {}
        void Create(Client::Character*) override { Note("create"); }
        void PreLoad() override {}
        void OnLoad() override {}
        void HeartBeat(std::uint32_t) override { Note("beat"); }
        bool IsEnableHeartBeart() override { return beats; }
        std::string name;
        bool beats;
    };
    Common::ObjLogicBox box(5);
    box.RegisterLogic(4, nullptr, std::make_unique<Logic>("a", true));
    box.RegisterLogic(0, nullptr, std::make_unique<Logic>("b", true));
    box.RegisterLogic(1, nullptr, std::make_unique<Logic>("c", false));
    // A box of 5 has the indexes 0 to 4. This logic is turned away without a call, so "d" is
    // missing from the text.
    box.RegisterLogic(5, nullptr, std::make_unique<Logic>("d", true));
    box.Init();
    box.HeartBeat(1);
    // Create and the heartbeats follow the order of registration, but Init follows the index: b at
    // 0, c at 1, a at 4. c gets no beat because it asks for none.
    EXPECT_EQ(Take(), "acreate bcreate ccreate binit cinit ainit abeat bbeat ");
    EXPECT_EQ(box.GetLogic(5), nullptr);
    EXPECT_EQ(box.GetLogic(2), nullptr);
    EXPECT_THROW(box.GetLogic(-1), base::IndexOutOfRange);
}

TEST_F(RuntimeTest, AHubReachesThoseThatWereThereWhenItBegan) {
    using namespace Com::Event;
    EventCenter hub("global", 2);
    EventHandle second([](const auto&, EventParam& args) { calls += "second" + std::to_string(args.IntParam) + " "; });
    // Each delivery works on the receivers present at its start. The nested one therefore finishes
    // before the outer one reaches second. Deregister takes away one of the two equal entries and
    // Register puts one back, so both deliveries reach second twice. The limit on IntParam ends
    // the recursion after one nested event.
    hub.Register(1, [&](const auto&, EventParam& args) {
        calls += "first" + std::to_string(args.IntParam) + " ";
        hub.Deregister(1, second);
        hub.Register(1, second);
        if (args.IntParam < 2) hub.SendEvent({}, EventParam::Creat(1, args.IntParam + 1));
    });
    // An exception from one receiver is logged, and those after it are still called.
    hub.Register(1, [](const auto&, EventParam&) { throw base::Error("broken receiver"); });
    hub.Register(1, second);
    hub.Register(1, second);
    // With a count of 2 the valid ids are 0 and 1. Id 2 is ignored both here and when sent,
    // whereas a negative id throws.
    hub.Register(2, second);
    base::LogRecorder log;
    hub.SendEvent({}, EventParam::Creat(1, 1));
    EXPECT_EQ(Take(), "first1 first2 second2 second2 second1 second1 ");
    EXPECT_TRUE(log.Contains("broken receiver"));
    hub.SendEvent({}, EventParam::Creat(2, 1));
    EXPECT_THROW(hub.SendEvent({}, EventParam::Creat(-1)), base::IndexOutOfRange);
    EXPECT_EQ(EventParam::Creat(0)->IntParam, 0) << "clean again";
    // Setting the number drops all receivers, even when the number stays the same.
    hub.SetMessageNum(2);
    hub.SendEvent({}, EventParam::Creat(1, 1));
    EXPECT_EQ(Take(), "");

    struct Bone : base::Tracked, Common::IHumanBoneEvent {
        void OnBoneChange() override { calls += "bone "; }
        base::Life Life() const override { return Tracked::Life(); }
    };
    Common::HunanBoneEventSender sender;
    Bone stays;
    {
        Bone goes;
        for (Bone* bone : {&stays, &goes}) sender.AddEvent(bone);
        sender.AddEvent(&stays);
        // stays was added twice and one entry is taken away, so it is called once. goes has died
        // by then, and the sender must notice this through its Life instead of calling it.
        sender.RemoveEvent(&stays);
    }
    sender.OnBoneChange();
    EXPECT_EQ(Take(), "bone ");
}

TEST_F(RuntimeTest, AReceiverMayResizeTheHubThatCallsIt) {
    using namespace Com::Event;
    EventCenter hub("global", 2);
    // The resize clears the list that holds the running function, so both the function and the
    // rest of this delivery must outlive it. The second receiver is still reached in the first
    // round. The second round finds nobody.
    hub.Register(1, [&](const auto&, EventParam&) { hub.SetMessageNum(1000); });
    hub.Register(1, [](const auto&, EventParam&) { calls += "second "; });
    for (int i = 0; i < 2; ++i) hub.SendEvent({}, EventParam::Creat(1));
    EXPECT_EQ(Take(), "second ");
}

TEST_F(RuntimeTest, HeapsGiveTheSmallestFirst) {
    Utility::BinaryHeap<int> heap;
    for (const int item : {5, 3, 8, 1, 4}) heap.Add(item);
    EXPECT_EQ(heap.Capacity(), 8);
    heap.SetCapacity(2);
    // The capacity can't fall below the number of items, so a request for 2 ends at 5.
    EXPECT_EQ(heap.Capacity(), 5);
    EXPECT_TRUE(heap.Contains(4));
    EXPECT_FALSE(heap.Remove(7));
    EXPECT_TRUE(heap.Remove(4));
    // Plain sifting of these adds would leave 1, 3, 8, 5. The items lie fully sorted instead,
    // which is still a valid heap, so Add may continue from there.
    EXPECT_EQ(heap.Items(), (std::vector{1, 3, 5, 8}));
    heap.Add(2);
    // The last expected value comes from the empty heap, which gives the default of its type
    // instead of throwing.
    for (const int item : {1, 2, 3, 5, 8, 0}) EXPECT_EQ(heap.Remove(), item);

    base::LogRecorder log;
    Utility::BinaryHeapMin<int> small;
    for (const int item : {1, 3, 2}) small.Enqueue(item);
    // Three calls leave a single log entry, and it lists the items in heap order, not sorted.
    EXPECT_EQ(log.Texts(), std::vector<std::string>{"Enqueue1\n3\n2\n"});
    for (const int item : {1, 2, 3, 0}) EXPECT_EQ(small.DequeueMin(), item);
}
