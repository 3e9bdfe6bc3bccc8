#pragma once

#include "base/Tracked.h"

#include <cstdint>

/// Stand-in: a fighter of the local world.
class Role : public base::Tracked {
public:
    virtual ~Role() = default;
};

class Player : public Role {
public:
    virtual void StopFight() {}
};

/// The role of the player's own character.
class MainPlayer final : public Player {
public:
    MainPlayer(std::uint64_t guid, std::uint8_t jobType) : guid_(guid), jobType_(jobType) {}
    std::uint64_t GetGUID() const { return guid_; }
    std::uint8_t GetJobType() const { return jobType_; }

private:
    std::uint64_t guid_;
    std::uint8_t jobType_;
};
