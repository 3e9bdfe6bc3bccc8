/*
 * Starts the client: `main` hands `Run` to `RunMain`, which shows the help or turns the exceptions
 * of `Run` into exit codes.
 */
#include "client/CommandLine.h"

namespace {

constexpr const char* Help = R"(Runs the client from an app package.

  --package FOLDER  the app package to run
  --storage FOLDER  the client's own files; "storage" when left out
  --frames N        ends after so many frames
  --log             shows the whole log
)";

int Run(CommandLine& line) {
    ProgramOptions options;
    // Set ahead of the loop so that --storage can replace it.
    options.storage = "storage";
    while (line.Next()) {
        if (line.Is("--package"))
            options.package = line.Value();
        else
            line.ReadInto(options);
    }
    return RunProgram(options);
}

} // namespace

int main(int count, char** words) { return RunMain(count, words, Help, Run); }
