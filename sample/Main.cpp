/*
 * Starts the client against a sample world in the same process and lets the terminal steer its
 * player. Run turns the command line into options, builds the world and hands over to RunProgram.
 * At the Deliver stage of a frame, Terminal is asked for a typed line, which goes to the scripted
 * player.
 */
#include "base/Statics.h"
#include "client/CommandLine.h"
#include "client/Register.h"
#include "engine/core/Frame.h"
#include "sample/SampleWorld.h"

#include <cstdio>
#include <poll.h>
#include <unistd.h>

namespace {

constexpr const char* Help = R"(Runs the client in a small world of its own, until Ctrl-C. A scripted player plays it.
Lines that you type are said in the chat, and "@HudPanel/Bag" taps that widget.

  --frames N        ends by itself after N frames
  --server ADDRESS  asks the update server at this address, instead of the stand-in ones: http://10.0.0.5/
                    What the build shares with those servers has to stand in Build.txt in the --data folder
  --data FOLDER     takes the world from another folder of sources; "sample/world" when left out
  --storage FOLDER  the client's own files; "build/run/storage" when left out
  --map N           the stand-in server lets players begin on that map of the table "Scene"; --dungeon means the crypt
  --fast            lets the crypt's time run as fast as the machine can
  --log             shows the whole log
)";

/// The lines that are typed into the terminal, without waiting for them.
class Terminal {
public:
    // Gives one line without its end, or nothing while none is complete. An empty line comes back
    // as an empty string, which isn't the same as nothing.
    std::optional<std::string> NextLine() {
        char bytes[256];
        for (pollfd input{STDIN_FILENO, POLLIN}; isOpen_ && poll(&input, 1, 0) > 0;) {
            const ssize_t count = read(STDIN_FILENO, bytes, sizeof bytes);
            // At the end of the input poll keeps reporting something to read, so isOpen_ stops the
            // polling for good.
            isOpen_ = count > 0;
            if (isOpen_) typed_.append(bytes, static_cast<std::size_t>(count));
            if (typed_.find('\n') != std::string::npos) break;
        }
        if (!isOpen_ && !typed_.empty() && typed_.back() != '\n') typed_ += '\n'; // the last one may lack its end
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

int Run(CommandLine& line) {
    sample::WorldOptions world;
    ProgramOptions program;
    // --map and --dungeon set the same field, so the later one wins. Words without a case here go
    // to ReadInto.
    while (line.Next()) {
        if (line.Is("--server"))
            world.updateServer = line.Value();
        else if (line.Is("--data"))
            world.source = line.Value();
        else if (line.Is("--map"))
            world.firstMap = line.Number();
        else if (line.Is("--dungeon"))
            world.firstMap = sample::Crypt;
        else if (line.Is("--fast"))
            program.isFast = true;
        else
            line.ReadInto(program);
    }
    const base::Path folder = sample::TakeFolder("build/run");
    program.package = folder / "package";
    // A folder given with --storage is kept; the package folder can't be chosen.
    if (program.storage.empty()) program.storage = folder / "storage";
    sample::SampleWorld servers(world, program.package);
    Terminal terminal;
    // The lambda refers to servers and terminal, so both have to live until RunProgram returns.
    engine::Frame::Join(engine::FrameStage::Deliver, [&] {
        if (const auto line = terminal.NextLine()) servers.Player().Say(*line);
    });
    return RunProgram(program);
}

} // namespace

int main(int count, char** words) { return RunMain(count, words, Help, Run); }
