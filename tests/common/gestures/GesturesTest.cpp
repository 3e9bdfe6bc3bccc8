/*
 * Plays finger events into the input and checks what the touch readers and the tap gesture report.
 * Each callback adds to one string, so a comparison covers the order, the place and the absence of
 * further calls. Events take effect only with the next Step, so every change of the fingers is
 * followed by one before anything is checked.
 */
#include "common/gestures/TouchController.h"
#include "engine/device/Input.h"
#include "support/game/Arena.h"

#include <gtest/gtest.h>

using base::Vec2;

namespace {

class GesturesTest : public testing::Test, public Arena {
protected:
    template<class Reader>
    void Poll(Reader& reader) {
        // The frame has to advance first, or the reader would still see the fingers of the frame
        // before.
        Step();
        reader.UpdateInput();
    }
    base::Delegate<void(Vec2)> Notes(std::string name) {
        return [this, name](Vec2 place) { heard += name + std::to_string(static_cast<int>(place.x)) + " "; };
    }

    engine::Input& fingers = engine::Input::Get();
    std::string heard;
};

} // namespace

TEST_F(GesturesTest, ACancelledFingerLetsGoWhereItLastWas) {
    TouchAndMouseInput reader;
    reader.OnStart = Notes("down");
    reader.OnEnd = Notes("up");
    fingers.TouchDown(1, {100, 100});
    fingers.TouchDown(2, {500, 100});
    Poll(reader);
    fingers.TouchMove(1, {120, 100});
    Poll(reader);
    // The cancel carries an empty place, so the reader has to report 120, the last one it saw.
    fingers.TouchCancel(1, {});
    Poll(reader);
    // Polls once more to show that the finger still down does not start a new touch.
    Poll(reader);
    EXPECT_EQ(heard, "down100 up120 ") << "the other finger has not just landed";
}

TEST_F(GesturesTest, TwoFingersKeepTheirPlacesInAReader) {
    TouchAndMouseDouble reader;
    reader.enableContinueCheck = true;
    reader.OnStart = Notes("a");
    reader.OnStartSecond = Notes("b");
    reader.OnEnd = Notes("-a");
    reader.OnEndSecond = Notes("-b");
    fingers.TouchDown(4, {100, 100});
    fingers.TouchDown(7, {500, 100});
    Poll(reader);
    // When the first finger lifts, the other must stay the second one and not move up to its
    // place.
    fingers.TouchUp(4, {100, 100});
    fingers.TouchMove(7, {530, 100});
    Poll(reader);
    EXPECT_EQ(reader.LastDeltaSecond(), (Vec2{30, 0}));
    Poll(reader);
    // Disabling the reader ends the touch that is still held, at its last place.
    reader.Enable(false);
    Poll(reader);
    EXPECT_EQ(heard, "a100 b500 -a100 -b530 ");
}

TEST_F(GesturesTest, QuickTapsCountOnlyInARowAndFailWhenTheyStop) {
    const auto taps = std::make_shared<TouchContinuesTap>();
    taps->maxTime = 0.3f;
    taps->minStartCount = 3;
    TouchController::Instance().StartCheck([&] { heard += "+"; }, [&] { heard += "-"; }, taps);
    // The pause of 0.5 is longer than maxTime and ends the first row at two taps, which is too few
    // to report anything. Taps three to five make a new row and give the plus; the pause after the
    // sixth gives the minus.
    for (const float pause : {0.1f, 0.5f, 0.1f, 0.1f, 0.1f, 0.5f}) {
        heard += ".";
        fingers.TouchDown(1, {600, 400});
        Step();
        fingers.TouchUp(1, {600, 400});
        Step(pause);
    }
    EXPECT_EQ(heard, ".....+.-");
}
