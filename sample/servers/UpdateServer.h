#pragma once

#include "base/Files.h"

#include <memory>
#include <string>

namespace sample {

/// A small update server on the loopback address, with threads of its own. It tells clients where everything is, and
/// hands out its patches at a pace that lets them show their progress; reports and logs that they send are taken and
/// forgotten.
class UpdateServer {
public:
    /// At port 0 a free one is taken.
    explicit UpdateServer(int port = 0);
    ~UpdateServer();

    int Port() const;
    std::string Address() const;
    /// Begins to answer, with the files of this folder and the game server on that port.
    void Start(const base::Path& folder, int gamePort);

private:
    struct State;
    std::unique_ptr<State> state_;
};

} // namespace sample
