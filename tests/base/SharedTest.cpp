/*
 * Checks that an empty Shared throws on access instead of crashing, and that a Variant carries the
 * object itself.
 */
#include "base/ClassRegistry.h"

namespace {

struct Leaf {
    int value = 0;
    template<class V>
    void Fields(V& v) {
        v("value", value);
    }
};

TEST(SharedTest, ChecksAccessAndCrossesAsAnObject) {
    base::Shared<Leaf> empty;
    EXPECT_THROW(empty->value = 1, base::NullReference);
    EXPECT_THROW(*empty, base::NullReference);

    base::ClassRegistry::Register<Leaf>("SharedTest.Leaf");
    const base::Shared<Leaf> leaf = std::make_shared<Leaf>(Leaf{7});
    const auto back = base::FromVariant<base::Shared<Leaf>>(base::ToVariant(leaf));
    EXPECT_EQ(back, leaf);
    // These are leaf and back; the Variant between them was a temporary and has let go.
    EXPECT_EQ(back.use_count(), 2);
    EXPECT_FALSE(base::FromVariant<base::Shared<Leaf>>(base::ToVariant(empty)));
}

} // namespace
