#pragma once

#include "base/Error.h"
#include "client/Program.h"

#include <string_view>

/// The options that a program was started with, one after the other.
class CommandLine {
public:
    /// Names a wrong option.
    struct Mistake : base::Error {
        using Error::Error;
    };

    CommandLine(int count, char** words) : next_(words + 1), end_(words + count) {}

    /// False after the last one.
    bool Next();
    bool Is(std::string_view option) const { return option_ == option; }
    /// What stands behind the option.
    std::string_view Value();
    int Number(); // above 0
    /// The options that all programs around the client have; any other is a mistake.
    void ReadInto(ProgramOptions& options);

private:
    char **next_, **end_;
    std::string_view option_;
};

/// Runs a program, which gives the exit code, and tells what ends it early. `--help` shows the help instead.
int RunMain(int count, char** words, const char* help, int (*run)(CommandLine& line));
