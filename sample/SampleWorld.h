#pragma once

#include "base/Files.h"
#include "sample/player/ScriptedPlayer.h"
#include "sample/servers/GameServer.h"
#include "sample/servers/UpdateServer.h"

#include <memory>
#include <string>

namespace sample {

struct WorldOptions {
    base::Path source = "sample/world";
    /// Somebody else's; empty for the stand-in servers. Then the source has to bring the settings that the build shares
    /// with the servers, in "Build.txt".
    std::string updateServer;
    /// How far the player goes.
    Station lastStation = Station::Home;
    int firstMap = Meadow;
};

/// The folder, or else the first of "folder-2", "folder-3"... that no other running program has taken. It stays taken
/// until this program ends.
base::Path TakeFolder(const base::Path& folder);

/// All that the client needs around it: a package that is made anew, the two servers, the publisher's SDK and a player.
/// Game server and player live in the client's frames.
class SampleWorld {
public:
    SampleWorld(const WorldOptions& options, const base::Path& package);
    ~SampleWorld();

    /// Puts SDK, game server and a new player in place for a client that is about to start, after everything static was
    /// reset.
    void Join();

    /// Null with another's servers.
    GameServer* Game() { return game_.get(); }
    ScriptedPlayer& Player() { return player_; }
    /// The update server goes away, and comes back at the same address.
    void SetUpdatesAway(bool isAway);

private:
    const base::Path files_; // that the update server offers
    const Station lastStation_;
    int updatePort_ = 0;
    ScriptedPlayer player_;
    std::unique_ptr<UpdateServer> updates_;
    std::unique_ptr<GameServer> game_;
};

} // namespace sample
