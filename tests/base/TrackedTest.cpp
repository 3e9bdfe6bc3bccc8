/*
 * Checks that a Ref follows one life of a Tracked object and reads as null once that life is over,
 * whether the object went back to a pool, was destroyed or was retired. Retire ends the life at
 * once, and FreeRetired runs the destructors later. Being counts its destructions through a
 * pointer so the tests can tell these two moments apart.
 */
#include "base/Tracked.h"

#include <gtest/gtest.h>

using namespace base;

namespace {

struct Being : Tracked {
    explicit Being(int* f = nullptr) : freed(f) {}
    ~Being() {
        if (freed) ++*freed;
        // The heir is null in most of the tests, so Retire has to accept null.
        Retire(heir);
    }
    int* freed;
    Being* heir = nullptr; // retired by the destructor
};
// An interface that isn't Tracked itself; it offers Life so that a Ref to it can follow the object
// behind it.
struct Shape {
    virtual ~Shape() = default;
    virtual base::Life Life() const = 0;
};
struct Role : Shape, Being {
    base::Life Life() const override { return Tracked::Life(); }
};

} // namespace

TEST(Ref, IsNullFromTheEndOfALifeOn) {
    // The life and the existence end separately: a pooled object is null to its old refs but still
    // exists.
    const struct {
        const char* what;
        void (*change)(Being*);
        bool isNull, exists;
    } cases[] = {
        {"nothing happens", [](Being*) {}, false, true},
        {"the object goes back to its pool", [](Being* b) { b->EndLife(); }, true, true},
        {"it ends, its memory still there", [](Being* b) { b->EndExistence(); }, true, false},
        {"it is assigned", [](Being* b) { *b = Being(); }, false, true}, // identity isn't copied
    };
    for (const auto& [what, change, isNull, exists] : cases) {
        Being object;
        // Taken before the change. In the assigned case a temporary dies right after the copy, and
        // this ref must not take that end for its own.
        const Ref<Being> before = &object;
        change(&object);
        EXPECT_EQ(!before, isNull) << what;
        EXPECT_EQ(before.Get(), isNull ? nullptr : &object) << what;
        EXPECT_EQ(before.Life().Exists(), exists) << what;
        if (!isNull) continue;
        EXPECT_THROW((void)before->freed, NullReference) << what;
    }
}

TEST(Ref, NamesOneLifeNotOnePlaceInMemory) {
    Being pooled;
    const Ref<Being> first = &pooled;
    pooled.EndLife();
    const Ref<Being> second = &pooled; // handed out again
    EXPECT_EQ(first, nullptr);
    EXPECT_EQ(second, &pooled);
    EXPECT_FALSE(first == second);
    EXPECT_TRUE(first == Ref<Being>()) << "all null ones are equal";

    alignas(Being) std::byte memory[sizeof(Being)];
    auto* object = new (memory) Being;
    const Ref<Being> old = object;
    object->~Being();
    EXPECT_FALSE(old);
    // A ref that compared addresses alone would come back to life here.
    auto* next = new (memory) Being; // the same address and the same slot
    EXPECT_FALSE(old);
    EXPECT_FALSE(old.Life().Exists());
    // Placement new has no matching delete, so the destructor is called by hand.
    next->~Being();
}

TEST(Ref, PassesThroughInterfacesWithTheSameLife) {
    Role role;
    const Ref<Role> ref = &role;
    const Ref<Shape> shape = ref;
    // Shape and Being are unrelated bases that meet in Role. Their addresses inside it can differ,
    // so the life has to travel with the ref.
    const Ref<Being> being = DynamicCast<Being>(shape);
    EXPECT_EQ(being.Get(), &role);
    role.EndLife();
    EXPECT_FALSE(shape);
    EXPECT_FALSE(being);
}

TEST(Retire, EndsAtOnceAndFreesLater) {
    int freed = 0;
    auto* object = new Being(&freed);
    object->heir = new Being(&freed);
    const Ref<Being> ref = object, heir = object->heir;
    Retire(object);
    EXPECT_FALSE(ref);
    // The heir is retired by the destructor of the object, which hasn't run yet.
    EXPECT_TRUE(heir);
    EXPECT_EQ(freed, 0);
    FreeRetired();
    // The list grows while it is being emptied, so FreeRetired must go on until nothing is left.
    EXPECT_EQ(freed, 2) << "what the destructors retire goes in the same call";
    FreeRetired();
    EXPECT_EQ(freed, 2);
}
