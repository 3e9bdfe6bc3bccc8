#pragma once

#include "base/Files.h"
#include "sample/GameServer.h"
#include "sample/UpdateServer.h"

#include <memory>
#include <string>

namespace sample {

struct WorldOptions {
    base::Path source = "sample/world";
    /// Somebody else's; empty for the stand-in servers. Then the source has to bring the settings that the build shares
    /// with the servers, in "Build.txt".
    std::string updateServer;
};

/// All that the client needs around it: a package that is made anew, the two servers and the publisher's SDK. Made
/// before the client starts; the game server lives in the client's frames.
class SampleWorld {
public:
    SampleWorld(const WorldOptions& options, const base::Path& package);
    ~SampleWorld();

    /// Null with another's servers.
    GameServer* Game() { return game_.get(); }
    /// Ends the update server.
    void StopUpdates() { updates_.reset(); }

private:
    std::unique_ptr<UpdateServer> updates_;
    std::unique_ptr<GameServer> game_;
};

} // namespace sample
