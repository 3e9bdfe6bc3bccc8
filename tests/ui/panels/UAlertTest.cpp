/*
 * Shows alerts with several buttons and with the default one, and checks how the buttons are laid
 * out, that only one click is answered, and that the alert is gone after the next frame.
 */
#include "base/Statics.h"
#include "engine/core/Frame.h"
#include "ui/Register.h"
#include "ui/panels/UWin.h"

namespace {

using engine::Button;

/// Labels and places of its buttons, from left to right.
std::string Buttons(const UAlert& alert) {
    std::string text;
    // The height of -200 marks the row of answers; buttons at other heights are left out.
    for (Button* button : alert.GetNode()->AllBelow<Button>())
        if (button->GetNode()->GetRect()->AnchoredPosition().y == -200)
            text += button->GetNode()->GetBelow<engine::Text>()->GetText() + " " +
                    base::Variant(button->GetNode()->GetRect()->AnchoredPosition().x).Print() + " ";
    return text;
}

TEST(UAlertTest, AnyButtonAnswersOnceAndClosesIt) {
    RegisterUi();
    int answers = 0;
    const base::Ref<UAlert> alert = CreateUI<UAlert>();
    alert->Show("title", "Go on?", {UAlert::YES, UAlert::NO, UAlert::CANCEL}, [&] { ++answers; });
    // Three buttons stand 360 apart around the middle, while a single one, as below, stands at 0.
    EXPECT_EQ(Buttons(*alert), "是 -360 不是 0 取消 360 ");
    const auto buttons = alert->GetNode()->AllBelow<Button>();
    buttons.back()->onClick.Invoke();
    EXPECT_EQ(alert->ClickedButton(), UAlert::CANCEL);
    // The alert still exists until a frame has run, so a second click can reach it and must not
    // count.
    buttons.back()->onClick.Invoke();
    EXPECT_EQ(answers, 1);
    engine::Frame::Step(0);
    EXPECT_FALSE(alert);

    UAlert* plain = CreateUI<UAlert>();
    plain->Show("title", "Only that you know.");
    EXPECT_EQ(Buttons(*plain), "确定 0 ");
    base::Statics::Reset();
}

} // namespace
