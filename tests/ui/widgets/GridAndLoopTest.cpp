/*
 * Scrolls a grid that shows many items with only six children, and checks which child is given
 * which item. The fixture writes each call of the list into a string: "0=6" when child 0 gets item
 * 6, "-0" when item 0 is let go. A test moves the content, lets WrapContent react and compares
 * that string, which is emptied at each reading.
 */
#include "ui/widgets/GridAndLoop.h"

#include "base/Statics.h"
#include "engine/core/Frame.h"
#include "engine/core/Node.h"
#include "engine/core/RectTransform.h"
#include "ui/Register.h"

#include <gtest/gtest.h>

using engine::Node;

namespace {

/// Six children, two in a row, in cells of 100. They hang on the upper left corner, which stays as the content grows.
class GridAndLoopTest : public testing::Test {
protected:
    GridAndLoopTest() {
        RegisterUi();
        content = Node::Create("content");
        content->Add<engine::RectTransform>();
        for (int i = 0; i < 6; ++i)
            Node::Create("item", content)->Add<engine::RectTransform>()->SetAnchors({0, 1}, {0, 1});
        grid = content->Add<GridAndLoop>();
        grid->ConstraintCount = 2;
        grid->SetRenderItemFunc(
            [this](Node*, int child, int item) { heard += std::to_string(child) + "=" + std::to_string(item) + " "; });
        grid->SetUnbindReadItemFunc([this](int item) { heard += "-" + std::to_string(item) + " "; });
    }
    ~GridAndLoopTest() override { base::Statics::Reset(); }
    std::string Heard() { return std::exchange(heard, {}); }
    std::string ScrollTo(float y) {
        content->SetLocalPosition({0, y, 0});
        grid->WrapContent(false);
        return Heard();
    }
    float ContentHeight() const { return content->GetRect()->SizeDelta().y; }

    Node* content = nullptr;
    GridAndLoop* grid = nullptr;
    std::string heard;
};

} // namespace

TEST_F(GridAndLoopTest, ChildrenThatLeaveTheViewShowTheItemsThatEnterIt) {
    // The argument is a count, so the items are 0 to 8. Item i goes to child i % 6.
    grid->SetMaxIndex(9);
    EXPECT_EQ(Heard(), "0=0 1=1 2=2 3=3 4=4 5=5 ");
    // At 100 the first row just touches the edge of the view and stays; one unit more and its two
    // children move on to items 6 and 7.
    EXPECT_EQ(ScrollTo(100), "");
    EXPECT_EQ(ScrollTo(101), "-0 0=6 -1 1=7 ");
    // The second row would need items 8 and 9. There is no item 9, so child 3 is switched off, and
    // five rows make a height of 500.
    EXPECT_EQ(ScrollTo(201), "-2 2=8 ");
    EXPECT_FALSE(content->Children()[3]->ActiveSelf());
    EXPECT_EQ(ContentHeight(), 500);
    EXPECT_EQ(ScrollTo(101), "-8 2=2 3=3 ");

    // Five items are left and the view is scrolled past the first row, so children 0 and 1 get
    // nothing: the items 6 and 7 they would show no longer exist.
    grid->SetMaxIndex(5, true);
    EXPECT_EQ(Heard(), "2=2 3=3 4=4 ") << "the view stays where it is";
    EXPECT_EQ(ContentHeight(), 300);
    grid->SetMaxIndex(5);
    EXPECT_EQ(Heard(), "0=0 1=1 2=2 3=3 4=4 ") << "no view has it scrolled";
}

TEST_F(GridAndLoopTest, JumpsToTheRowOfAnItem) {
    grid->SetMaxIndex(20);
    Heard();
    grid->JumpContentIndex(7);
    // Item 7 is in row 7 / 2 = 3, which begins at 3 x 100.
    EXPECT_EQ(content->LocalPosition().y, 300);
    grid->WrapContent(false);
    EXPECT_EQ(Heard(), "-0 0=6 -1 1=7 -2 2=8 -3 3=9 ") << "the row just above the view stays";
}

TEST_F(GridAndLoopTest, AFunctionMayReleaseTheListThatCallsIt) {
    grid->SetMaxIndex(20);
    // This replaces the function that writes to the string. It stays empty only if the list stops
    // at once after its release and renders nothing more.
    grid->SetUnbindReadItemFunc([this](int) { grid->Release(); });
    Heard();
    EXPECT_EQ(ScrollTo(301), "");
}

TEST_F(GridAndLoopTest, AnItemThatFailsIsTheOnlyOneThatLacks) {
    grid->SetRenderItemFunc([this](Node*, int, int item) {
        // The error must not leave the loop over the children, or the items after 1 would be
        // missing.
        if (item == 1) throw base::Error("no such record");
        heard += std::to_string(item) + " ";
    });
    grid->SetMaxIndex(9);
    EXPECT_EQ(Heard(), "0 2 3 4 5 ");
    EXPECT_TRUE(content->Children()[5]->ActiveSelf());
}

TEST_F(GridAndLoopTest, RollsByItselfUnlessAFingerHoldsIt) {
    grid->ConstraintCount = 1;
    grid->LoopSpeed = 50; // 500 units a second
    grid->SetMaxIndex(9);
    grid->SetLoopNum(6);
    grid->SetAutoLoop(true);
    const auto roll = [&](int frames) {
        while (frames-- > 0) engine::Frame::Step(0.1f);
        return std::lround(content->LocalPosition().y);
    };
    engine::PointerEventData finger;
    // 500 units a second make 50 in a frame of 0.1 s, so three frames give 150. The finger stops
    // it there, and four frames after its release it is at 350.
    EXPECT_EQ(roll(3), 150);
    grid->OnPointer(engine::PointerKind::Down, finger);
    EXPECT_EQ(roll(3), 150);
    grid->OnPointer(engine::PointerKind::Up, finger);
    EXPECT_EQ(roll(4), 350);
    // The next frame goes back to the top instead of on to 400.
    EXPECT_EQ(roll(1), 0) << "the last item is in view";
}
