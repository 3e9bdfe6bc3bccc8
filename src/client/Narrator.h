#pragma once

#include "base/Log.h"

#include <cstdint>
#include <functional>
#include <map>
#include <string>

namespace ClientLogic {
class ClientObj;
}

/// Tells in short lines what a player would see: the steps of the start, what the screens say, the way into the world,
/// who appears and goes there, and what the player does and gets. Scripts speak through lines of the log that begin
/// with "[screen] ".
class Narrator {
public:
    using Teller = std::function<void(const std::string& line)>;
    explicit Narrator(Teller tell);
    ~Narrator();
    Narrator(const Narrator&) = delete;
    Narrator& operator=(const Narrator&) = delete;

    /// Once per frame.
    void Look();

private:
    struct Seen {
        std::string name;
        bool hasWalked = false;
        std::int64_t hp = -1;
        bool wasHurt = false;
        bool isHere = true;
    };
    void Hear(const base::LogEntry& entry);
    void LookAtLoading();
    void LookAtUpdate();
    void LookAtWorld();
    void LookAt(const ClientLogic::ClientObj& object);
    void LookAtPing();
    // NarratorPlay.cpp
    void LookAtPlay();
    void LookAtWay();
    void LookAtHealth(const ClientLogic::ClientObj& object);
    void LookAtBelongings();
    // NarratorFight.cpp
    void LookAtFight();
    /// The next one begins with nothing told.
    void ForgetFight();
    /// Tells the line unless it is empty, or the last one on that topic.
    void Note(const std::string& topic, const std::string& line);

    Teller tell_;
    base::Log::SinkId sink_;
    std::string tips_; // without the percentage behind them
    float toldTips_ = 0;
    bool isUpdateShown_ = false;
    bool isConnected_ = false, isInScene_ = false;
    std::map<std::uint32_t, Seen> objects_;
    std::map<std::string, std::string> notes_; // by topic
    std::int64_t pings_ = 0;
};
