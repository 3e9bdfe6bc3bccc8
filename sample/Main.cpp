#include "base/Statics.h"
#include "client/Program.h"
#include "client/Register.h"
#include "engine/core/Frame.h"
#include "sample/SampleWorld.h"

#include <cstdio>
#include <poll.h>
#include <unistd.h>

namespace {

constexpr const char* Help = R"(Runs the client in a small world of its own, until Ctrl-C. A scripted player plays it;
the lines that you type, it types into the chat.

  --frames N        ends by itself after N frames
  --server ADDRESS  asks the update server at this address, instead of the stand-in ones: http://10.0.0.5/
                    What the build shares with those servers has to stand in Build.txt in the --data folder
  --data FOLDER     takes the world from another folder of sources; "sample/world" when left out
  --storage FOLDER  the client's own files; "build/run/storage" when left out
  --dungeon         starts in the crypt
  --fast            lets the crypt's time run as fast as the machine can
  --log             shows the whole log
)";

/// The lines that are typed into the terminal, without waiting for them.
class Terminal {
public:
    std::optional<std::string> NextLine() {
        char bytes[256];
        for (pollfd input{STDIN_FILENO, POLLIN}; isOpen_ && poll(&input, 1, 0) > 0;) {
            const ssize_t count = read(STDIN_FILENO, bytes, sizeof bytes);
            isOpen_ = count > 0;
            if (isOpen_) typed_.append(bytes, static_cast<std::size_t>(count));
            if (typed_.find('\n') != std::string::npos) break;
        }
        const std::size_t end = typed_.find('\n');
        if (end == std::string::npos) return {};
        const std::string line = typed_.substr(0, end);
        typed_.erase(0, end + 1);
        return line;
    }

private:
    std::string typed_;
    bool isOpen_ = true;
};

int Run(std::span<char* const> words) {
    sample::WorldOptions world;
    ProgramOptions program;
    for (std::size_t i = 0; i < words.size(); ++i) {
        const std::string_view word = words[i];
        if (bool* flag = word == "--log"       ? &program.isChatty
                         : word == "--dungeon" ? &world.startsInCrypt
                         : word == "--fast"    ? &program.isFast
                                               : nullptr) {
            *flag = true;
            continue;
        }
        const char* value = ++i < words.size() ? words[i] : nullptr;
        if (value && word == "--server")
            world.updateServer = value;
        else if (value && word == "--data")
            world.source = value;
        else if (value && word == "--storage")
            program.storage = value;
        else if (const int frames = value ? std::atoi(value) : 0; frames > 0 && word == "--frames")
            program.frames = frames;
        else {
            std::fputs(Help, stdout);
            return word == "--help" ? 0 : 2;
        }
    }
    const base::Path folder = sample::TakeFolder("build/run");
    program.package = folder / "package";
    if (program.storage.empty()) program.storage = folder / "storage";
    sample::SampleWorld servers(world, program.package);
    Terminal terminal;
    engine::Frame::Join(engine::FrameStage::Deliver, [&] {
        if (const auto line = terminal.NextLine()) servers.Player().Say(*line);
    });
    return RunProgram(program);
}

} // namespace

int main(int count, char** words) {
    try {
        return Run({words + 1, words + count});
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
