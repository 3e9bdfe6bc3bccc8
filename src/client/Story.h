#pragma once

#include "base/Log.h"
#include "logic/records/player/Positions.h"

#include <cstdint>
#include <functional>
#include <map>
#include <string>

namespace ClientLogic {
class ClientObj;
}

/// Tells in short lines what a player would see: the steps of the start, what the screens say, the way into the world,
/// and who appears, walks and goes there. Scripts speak through lines of the log that begin with "[screen] ".
class Story {
public:
    using Teller = std::function<void(const std::string& line)>;
    explicit Story(Teller tell);
    ~Story();
    Story(const Story&) = delete;
    Story& operator=(const Story&) = delete;

    /// Once per frame.
    void Look();

private:
    struct Seen {
        std::string name;
        ClientLogic::POS goal;
        bool isHere = true;
    };
    void Hear(const base::LogEntry& entry);
    void LookAtLoading();
    void LookAtUpdate();
    void LookAtWorld();
    void LookAt(const ClientLogic::ClientObj& object);
    void LookAtPing();

    Teller tell_;
    base::Log::SinkId sink_;
    std::string tips_; // without the percentage behind them
    float toldTips_ = 0;
    bool isUpdateShown_ = false;
    bool isConnected_ = false, isEntering_ = false, isInScene_ = false;
    std::map<std::uint32_t, Seen> objects_;
    std::int64_t pings_ = 0;
};
