/*
 * Reads the words of a command line from left to right and turns failures into exit codes. `Next`
 * takes an option, `Is` compares it, and `Value` or `Number` takes the word behind it. A value
 * must be read before `Next` is called again, or it would be taken for an option.
 */
#include "client/CommandLine.h"

#include "base/Numbers.h"

#include <cstdio>

bool CommandLine::Next() {
    if (next_ == end_) return false;
    option_ = *next_++;
    return true;
}

std::string_view CommandLine::Value() {
    if (next_ == end_) throw Mistake(std::string(option_) + " needs something behind it");
    return *next_++;
}

int CommandLine::Number() {
    const std::string_view value = Value();
    const auto number = base::ParseInt32(value);
    if (!number || *number <= 0)
        throw Mistake(std::string(option_) + " needs a number above 0, not " + std::string(value));
    return *number;
}

void CommandLine::ReadInto(ProgramOptions& options) {
    if (Is("--storage"))
        options.storage = Value();
    else if (Is("--frames"))
        options.frames = Number();
    else if (Is("--log"))
        options.isChatty = true;
    else
        throw Mistake("there is no option " + std::string(option_));
}

int RunMain(int count, char** words, const char* help, int (*run)(CommandLine& line)) {
    // Looked for among all words before any is parsed, so the help also shows beside a wrong
    // option.
    if (std::find(words + 1, words + count, std::string_view("--help")) != words + count) {
        std::fputs(help, stdout);
        return 0;
    }
    try {
        CommandLine line(count, words);
        return run(line);
    } catch (const CommandLine::Mistake& mistake) {
        std::fprintf(stderr, "%s; --help names the options\n", mistake.what());
        // 2 stands for a wrong option, 1 for any other error.
        return 2;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
