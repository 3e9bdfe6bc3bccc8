/*
 * Checks how a delegate ties a call to an object, when two delegates count as equal, and how an
 * event list copes with handlers that change it, throw or outlive their object. A tracked counter
 * serves as the object, and its sum shows which calls went through. Objects end in several ways
 * here: retired, deleted, replaced at the same address, or given a new life by a pool.
 */
#include "base/Delegate.h"

#include "base/Log.h"

#include <gtest/gtest.h>

using namespace base;

namespace {
struct Counter : Tracked {
    int calls = 0;
    void Add(int n) { calls += n; }
};
} // namespace

TEST(Delegate, ComparesObjectAndOperation) {
    Counter a, b;
    using D = Delegate<void(int)>;
    EXPECT_EQ(D(&a, &Counter::Add), D(&a, &Counter::Add));
    EXPECT_FALSE(D(&a, &Counter::Add) == D(&b, &Counter::Add));
    int hits = 0;
    const auto lambda = [&hits](int) { ++hits; };
    // A copy stays equal to its source, but wrapping the same lambda again makes a different
    // delegate.
    const D first(lambda), copy(first), second(lambda);
    EXPECT_EQ(first, copy);
    EXPECT_FALSE(first == second);
}

TEST(Delegate, DoesNothingForARetiredObject) {
    auto* object = new Counter;
    Delegate<void(int)> always(object, &Counter::Add);
    Retire(object); // its memory stays until the end of the frame
    always(1);
    EXPECT_EQ(object->calls, 0);
    // The counter is read above, while its memory still exists; this call frees it.
    FreeRetired();
}

TEST(Delegate, FollowsTheLifeOfItsObject) {
    auto object = std::make_unique<Counter>();
    Delegate<void(int)> always(object.get(), &Counter::Add);
    // Bound to the present life only, while the other delegate lasts as long as the object. After
    // EndLife the 1 is counted and the 10 is not.
    auto thisLife = Delegate<void(int)>::ThisLife(object.get(), &Counter::Add);
    object->EndLife(); // as a pool does when the object comes back
    always(1);
    thisLife(10);
    EXPECT_EQ(object->calls, 1);
    object.reset();
    EXPECT_FALSE(always.IsLive());
    always(1);
    // A new object in the old slot must not revive the delegate, so the slot alone cannot decide
    // whether the target lives.
    Counter next; // takes the slot of the dead object
    always(1);
    EXPECT_EQ(next.calls, 0);
}

TEST(EventList, SurvivesHandlersThatChangeItOrThrow) {
    EventList<int> event;
    std::vector<int> order;
    Delegate<void(int)> last([&](int) { order.push_back(3); });
    event.Add([&](int) {
        order.push_back(1);
        event.Remove(last);
        event.Add([&](int) { order.push_back(4); });
    });
    event.Add([](int) { throw Error("broken handler"); });
    event.Add(last);
    LogRecorder log;
    event.Raise(0);
    // The first handler removes the one that adds 3 and appends one that adds 4, and both changes
    // count in the same round. The exception in between is logged and doesn't end the round.
    EXPECT_EQ(order, (std::vector{1, 4}));
    EXPECT_TRUE(log.Contains("broken handler"));
}

TEST(Delegate, IsTheSameThroughEveryClassOfItsObject) {
    struct Other {
        virtual ~Other() = default;
    };
    // Counter is the second base, so its part lies at another address than the whole object. The
    // two ways of naming the target must still compare equal.
    struct Both : Other, Counter {};
    Both both;
    using D = Delegate<void(int)>;
    EXPECT_EQ(D(&both, &Counter::Add), D(static_cast<Counter*>(&both), &Counter::Add));
    D(&both, &Counter::Add)(3);
    EXPECT_EQ(both.calls, 3);
}

TEST(EventList, RemovingIsNotMisledByHandlersOfAnEarlierLife) {
    using D = Delegate<void(int)>;
    EventList<int> event;
    std::optional<Counter> object(std::in_place);
    const D ofTheFirst(&*object, &Counter::Add);
    event.Add(ofTheFirst);
    object.emplace(); // another one at the same address
    EXPECT_FALSE(ofTheFirst == D(&*object, &Counter::Add));
    event.Add(D::ThisLife(&*object, &Counter::Add));
    object->EndLife(); // through its pool
    EXPECT_TRUE(event.IsEmpty());

    event.Add({&*object, &Counter::Add});
    // The handler of the living object must be the one removed, although the list was given others
    // for the same address and operation. If a wrong one went, the raise below would be counted.
    EXPECT_TRUE(event.Remove({&*object, &Counter::Add}));
    event.Raise(1);
    EXPECT_EQ(object->calls, 0);
}
