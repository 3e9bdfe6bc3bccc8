#pragma once

#include "base/Files.h"

/// How the client runs on this machine.
struct ProgramOptions {
    /// The app package: "BuiltIn.vexa3d" with what is built into the program, "Start.vexa3d" with the first scene,
    /// "Start", and the folder "StreamingAssets".
    base::Path package;
    base::Path storage;    // private to the client, and kept between runs
    int frames = 0;        // to run; 0 for any number
    bool isChatty = false; // shows the whole log, not only what went wrong
    bool isFast = false;   // on maps that the client runs itself, frames don't wait for the clock
};

/// Readies everything for the client and loads its first scene; the frames are up to the caller. False when there is no
/// sound package.
bool StartProgram(const ProgramOptions& options);

/// Runs the client until it quits, is interrupted or has done its frames. Gives the exit code: 1 when it can't start.
int RunProgram(const ProgramOptions& options);
