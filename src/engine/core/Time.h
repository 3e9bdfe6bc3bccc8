#pragma once

#include <cstdint>

namespace engine {

/// The clocks of the frame, in seconds. All but Real are sampled once per frame, so two readings in one frame are
/// equal.
class Time {
public:
    /// Game time: runs at the time scale.
    static float Now();
    /// Length of this frame in game time; inside fixed-step hooks the length of the step.
    static float Delta();
    static float UnscaledNow();
    static float UnscaledDelta();
    /// Since the start of the program; moves inside a frame.
    static float Real();

    static float FixedNow();
    static float FixedDelta();
    static void SetFixedDelta(float seconds);

    static float Scale();
    static void SetScale(float scale); // what lies above 100 counts as 100
    /// Number of the present frame.
    static int FrameCount();

    /// Frames per second that Frame::Run aims at; 0 or less: as many as it can.
    static int TargetFrameRate();
    static void SetTargetFrameRate(int framesPerSecond);

    /// Sets the game clock, for tests and for scenes that must not begin at 0.
    static void SetNow(float seconds);
};

} // namespace engine
