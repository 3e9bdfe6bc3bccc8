#pragma once

#include "base/Tracked.h"

/// A fighter of the local world.
class Role : public base::Tracked {
public:
    virtual ~Role() = default;
};

class Player : public Role {
public:
    virtual void StopFight() {}
};
