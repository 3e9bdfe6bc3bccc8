#include "base/Numbers.h"
#include "client/Program.h"

#include <cstdio>

namespace {

constexpr const char* Help = R"(Runs the client from an app package.

  --package FOLDER  the app package to run
  --storage FOLDER  the client's own files; "storage" when left out
  --frames N        ends after so many frames
  --log             shows the whole log
)";

} // namespace

int main(int count, char** words) {
    ProgramOptions options;
    options.storage = "storage";
    for (int i = 1; i < count; ++i) {
        const std::string_view word = words[i];
        if (word == "--log") {
            options.isChatty = true;
            continue;
        }
        const char* value = ++i < count ? words[i] : nullptr;
        if (value && word == "--package")
            options.package = value;
        else if (value && word == "--storage")
            options.storage = value;
        else if (const auto frames = base::ParseInt32(value ? value : ""); frames && word == "--frames")
            options.frames = *frames;
        else {
            std::fputs(Help, stdout);
            return word == "--help" ? 0 : 2;
        }
    }
    return RunProgram(options);
}
