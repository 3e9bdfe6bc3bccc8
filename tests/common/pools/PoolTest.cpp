/*
 * Checks the pools that keep objects for reuse: plain, by class, by id, by age, and for components
 * on nodes. An object goes in through Release and comes back through Create or Creat. On the way
 * it is told when it is put away, handed out or dropped, and those notes form one text. The pools
 * differ in which object they hand out first and which they give up when full, so the names in the
 * text show the rule. Taking an object back ends the weak references to it, even though the object
 * itself lives on.
 */
#include "base/Log.h"
#include "common/Register.h"
#include "common/objects/Lists.h"
#include "common/pools/AbstractPool.h"
#include "common/pools/ComponentPools.h"
#include "common/pools/GeneralPool.h"
#include "common/pools/KeyedPools.h"
#include "engine/core/Frame.h"
#include "support/logic/ManualClock.h"

using namespace Common;

namespace {

std::string calls;

/// Notes what its pool tells it: "a+" handed out again, "a-" put away, "ax" dropped.
struct Item : base::Tracked, IPoolObject, IStaticIDObject {
    // The default name marks an object the pool has made itself, as the given ones carry letters.
    explicit Item(std::string n = "?", int i = 0) : name(std::move(n)), id(i) {}
    void Spwan() override { calls += name + "+ "; }
    void Recycle() override { calls += name + "- "; }
    void Release() override { calls += name + "x "; }
    int ID() const override { return id; }
    std::string name;
    int id;
};
struct Special : Item {};

class PoolTest : public testing::Test {
protected:
    PoolTest() { calls.clear(); }
    static std::string Take() { return std::exchange(calls, {}); }

    template<class Pool>
    static void Give(Pool& pool, const std::string& names) {
        // Makes one object per letter, and its id counts from 0 at "a". Ownership moves into the
        // pool.
        for (const char name : names) pool.Release(std::make_unique<Item>(std::string(1, name), name - 'a'));
    }
    ManualClock clock;
};

} // namespace

TEST_F(PoolTest, HandsOutTheNewestAndDropsTheOldest) {
    GeneralPool<Item> pool(3);
    Give(pool, "abcd");
    // The fourth object finds three places taken and is dropped itself, without being put away
    // first.
    EXPECT_EQ(Take(), "a- b- c- dx ");
    const auto c = pool.Create();
    EXPECT_EQ(pool.Create()->name, "b");
    EXPECT_EQ(Take(), "c+ b+ ");

    Give(pool, "ef");
    // A lower limit takes from the old end. The pool holds a, e, f, so a goes.
    pool.SetMaxCount(2);
    EXPECT_EQ(Take(), "e- f- ax ");
    pool.PreWarm(9);
    EXPECT_EQ(pool.Count(), 2);
    // PreWarm sets the number of waiting objects both ways: 9 is cut to the limit of 2, while 1
    // drops the older of the two.
    pool.PreWarm(1);
    EXPECT_EQ(Take(), "ex ");
    pool.Clear();
    EXPECT_EQ(Take(), "fx ");
    pool.PreWarm(-1);
    EXPECT_EQ(pool.Create()->name, "?");
    EXPECT_EQ(Take(), "") << "a new one hears nothing";
}

TEST_F(PoolTest, EndsTheLifeOfWhatComesBack) {
    GeneralPool<Item> pool(1);
    auto object = pool.Create();
    const base::Ref<Item> ref = object.get();
    pool.Release(std::move(object));
    EXPECT_FALSE(ref);
    object = pool.Create();
    // A reference taken before the return must not come alive again with the next use, or an old
    // holder would act on somebody else's object.
    EXPECT_FALSE(ref);
}

TEST_F(PoolTest, WhatWaitsTooLongGoes) {
    GeneralPool<Item> pool(3);
    clock.Advance(1000);
    Give(pool, "a");
    clock.Advance(1);
    Give(pool, "b");
    Take();
    // At 31000 a has waited exactly 30000, which is still allowed. One later it is over the limit,
    // while b, returned at 1001, has only just reached it.
    pool.HeartBeat(31000);
    EXPECT_EQ(Take(), "");
    pool.HeartBeat(31001);
    EXPECT_EQ(Take(), "ax ");
}

TEST_F(PoolTest, AFamilyIsKeptByItsClasses) {
    RegisterFoundation();
    base::ClassRegistry::Register<Item>("PoolTest.Item").Interface<IPoolObject>();
    base::ClassRegistry::Register<Special>("PoolTest.Special").Base<Item>();
    AbstractPool pool;
    pool.SetDefaultSingleMax(1);

    std::unique_ptr<Item> object = std::make_unique<Special>();
    const base::Ref<Item> ref = object.get();
    object->name = "s";
    // The pointer's type is Item, but the object is filed under its real class. Create<Item>
    // therefore makes a new one, and only a request for Special finds "s".
    pool.ReleaseT(std::move(object));
    EXPECT_FALSE(ref);
    EXPECT_EQ(pool.Create<Item>()->name, "?") << "another class";
    const auto again = pool.Create(*base::ClassOf<Special>());
    EXPECT_EQ(dynamic_cast<Special*>(again.get())->name, "s");
    EXPECT_EQ(Take(), "s- s+ ");
    EXPECT_EQ(dynamic_cast<Special&>(*pool.Create(*base::ClassOf<Special>())).name, "?");

    pool.SetSingleCount<Item>(2);
    // The limit of 2 set for this class cuts the 5 down, so Clear drops two.
    pool.PreWarm<Item>(5);
    pool.Clear();
    EXPECT_EQ(Take(), "?x ?x ");

    base::LogRecorder log;
    // A class without IPoolObject can't be pooled: the result is null and the error names the
    // class.
    EXPECT_EQ(pool.Create(*base::ClassOf<engine::Component>()), nullptr);
    EXPECT_EQ(log.Texts(base::LogType::Error),
              std::vector<std::string>{"该类型需要继承IPoolObject,类型:engine.Component"});
}

TEST_F(PoolTest, ByIdTheLongestWaitingGoesFirst) {
    CustomIDObjectPool<Item> pool(3);
    pool.SetCreatMethod([](int id) { return std::make_unique<Item>("n", id); });
    pool.OnRelease = [](Item& item) { calls += "(" + item.name + ") "; };
    const auto give = [&](const char* name, int id) { pool.Release(std::make_unique<Item>(name, id)); };
    give("a", 1);
    give("b", 2);
    give("c", 1);
    give("d", 3);
    // The full pool gives up a, which waited longest whatever its id. OnRelease runs after the
    // object's own Release.
    EXPECT_EQ(Take(), "a- b- c- ax (a) d- ");
    give("e", 1);
    // c came before e, so among equal ids the oldest is handed out. An id with nothing waiting
    // goes to the creation method.
    EXPECT_EQ(pool.Create(1)->name, "c");
    EXPECT_EQ(pool.Create(7)->id, 7);
    EXPECT_EQ(Take(), "bx (b) e- c+ ");

    // The 9 is cut to the one free place, and e with id 1 already counts towards it, so nothing is
    // made.
    pool.Prewarm(1, 9); // one place is left
    EXPECT_EQ(pool.Count(), 2) << "one of that id waits already";
    pool.Prewarm(3, 0);
    EXPECT_EQ(Take(), "dx (d) ");
    pool.SetMaxCount(0);
    give("f", 1);
    // With a limit of 0 the arriving object is dropped without being put away.
    EXPECT_EQ(Take(), "ex (e) fx (f) ");
}

TEST_F(PoolTest, TheTimedPoolAgesInGameTime) {
    CustomTimerIDObjectPool<Item> pool(3);
    pool.SetCreatMethod([](int id) { return std::make_unique<Item>("n", id); });
    bool mayDelete = true;
    pool.SetDeleteCondition([&] { return mayDelete; });
    const auto give = [&](const char* name, int id, float life = -1) {
        clock.Advance(1);
        pool.Release(std::make_unique<Item>(name, id), life);
    };
    const auto frame = [&](float seconds) {
        engine::Frame::Step(seconds);
        pool.Tick();
        return Take();
    };
    // A life of 0 is not accepted as the pool's default, so a keeps the 20 seconds. Given to a
    // single object, as for c, it does count.
    pool.SetMaxLife(0);
    give("a", 1);
    give("b", 1, 5);
    give("c", 2, 0);
    Take();
    // While deletion is not allowed nothing ages: the 30 seconds leave the lives untouched.
    // Counting starts afterwards, so b goes after 5 seconds and a after 5 + 15 = 20.
    mayDelete = false;
    EXPECT_EQ(frame(30), "");
    mayDelete = true;
    EXPECT_EQ(frame(0), "cx ");
    EXPECT_EQ(frame(5), "bx ");
    EXPECT_EQ(frame(15), "ax ") << "the life of 20 seconds that it had by itself";

    give("a", 1);
    give("b", 2);
    give("c", 1);
    Take();
    // The pool judges an id by its latest return. a has waited longer than b, but c renewed id 1,
    // so id 2 is the one to lose its object.
    give("d", 3); // id 2 came back least recently
    EXPECT_EQ(Take(), "bx d- ");
    EXPECT_EQ(pool.Create(1)->name, "c") << "the newest";
    pool.Release(std::make_unique<Item>("e", 4));
    pool.Release(std::make_unique<Item>("f", 4));
    pool.Clear();
    EXPECT_EQ(pool.PoolCount(), 0);
}

namespace {
struct Part : engine::Component, IPoolObject, IStaticIDObject {
    void Spwan() override { calls += "+ "; }
    void Release() override { calls += "x "; }
    int ID() const override { return 7; }
};
} // namespace

TEST_F(PoolTest, ComponentsWaitUnderTheNodeOfTheirPool) {
    SimpleGOPool<Part> pool(2);
    EXPECT_TRUE(pool.Top().Name().ends_with("Part_Pool"));
    const auto a = pool.Creat(), b = pool.Creat(), c = pool.Creat();
    // The node pointers are kept because the references to the parts end with Release.
    engine::Node* const nodes[] = {a->GetNode(), b->GetNode(), c->GetNode()};
    nodes[0]->SetParent(nullptr);
    for (const auto& part : {a, b, c}) pool.Release(part);
    EXPECT_FALSE(a);
    // Release brings the node back under the pool, even after its user has moved it elsewhere.
    EXPECT_EQ(nodes[0]->Parent(), &pool.Top());
    engine::Frame::Step(0.1f);
    EXPECT_EQ(pool.Top().ChildCount(), 2) << "there was no room for the third";

    auto again = pool.Creat();
    EXPECT_EQ(again->GetNode(), nodes[0]) << "the one that has waited longest";
    EXPECT_TRUE(again->IsActiveAndEnabled());
    // The second node was still waiting. Its dead entry must be skipped with a log line, and the
    // caller still gets a part.
    engine::DestroyNow(nodes[1]);
    base::LogRecorder log;
    EXPECT_TRUE(pool.Creat());
    EXPECT_TRUE(log.Contains("pool list have null item"));
}

TEST_F(PoolTest, ParkedComponentsEndOneInAFrame) {
    SimpleTimerGOPool<Part> pool(3);
    const auto park = [&](float life) {
        const auto part = engine::Node::Create("n")->Add<Part>();
        // The life is taken over at Release, so setting it before each one gives every parked part
        // its own.
        pool.SetMaxLife(life);
        pool.Release(part);
    };
    const auto lives = [&] {
        std::string text;
        for (const auto& parked : pool.PoolLst()) text += base::Variant(parked.life).Print() + " ";
        return text;
    };
    park(0.5f);
    park(0.25f);
    park(-1);
    pool.Tick(0.25f);
    // 0.25 is used up and goes, while 0.5 has 0.25 left. The second tick ends that one too. A
    // negative life doesn't run out, not even after 100 seconds.
    EXPECT_EQ(lives(), "0.25 -1 ") << "the second one went";
    pool.Tick(0.25f);
    pool.Tick(100);
    EXPECT_EQ(lives(), "-1 ");
    pool.PreWarm(3);
    EXPECT_FALSE(pool.PoolLst().back().component->GetNode()->ActiveSelf());
    EXPECT_TRUE(pool.Creat()->IsActiveAndEnabled());
}

TEST_F(PoolTest, ComponentsMayAlsoLieInAPoolById) {
    CustomTimerIDObjectPool<Part> pool(3);
    pool.SetCreatMethod([](int) { return engine::Node::Create("new")->Add<Part>(); });
    const auto part = pool.Create(7);
    engine::Node* node = part->GetNode();
    pool.Release(part);
    EXPECT_FALSE(part);
    EXPECT_EQ(pool.Create(7)->GetNode(), node);
    // The reference ended with the first Release, so the part has to be fetched from its node
    // again.
    pool.Release(node->Get<Part>());
    engine::DestroyNow(node); // by others, as with a scene
    EXPECT_EQ(pool.Create(7)->GetNode()->Name(), "new");
    // The entry whose node was destroyed has been discarded, so it no longer counts.
    EXPECT_EQ(pool.PoolCount(), 0);
}

TEST(OutList, WalksFromTheEndAndGoesOn) {
    std::vector<std::unique_ptr<int>> list;
    for (int i = 0; i < 3; ++i) list.push_back(std::make_unique<int>(i));
    OutList<int*> view;
    int* member = nullptr;
    EXPECT_FALSE(view.ForeachMember(member));
    // Without a list an index gives null. With one, an index outside it throws.
    EXPECT_EQ(view[5], nullptr);
    view.SetList(list);
    EXPECT_THROW(view[5], base::IndexOutOfRange);

    std::string seen;
    const auto next = [&] { seen += view.ForeachMember(member) ? std::to_string(*member) : "end"; };
    next();
    // The walk goes from the back, so removing the member just given doesn't disturb those still
    // to come.
    list.pop_back(); // the one just given
    next();
    next();
    next();
    next();
    view.BreakForeach();
    next();
    // After 2, 1, 0 the end is reported once and the walk begins again at the new last member, 1.
    // BreakForeach also goes back to the start, so 1 comes a second time instead of 0.
    EXPECT_EQ(seen, "210end11");
}
