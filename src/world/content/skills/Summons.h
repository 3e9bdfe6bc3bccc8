#pragma once

#include "world/roles/Role.h"

#include <vector>

// Roles that a skill calls, and what it lends them.

using Roles = std::vector<base::Ref<Role>>;

void KillAll(Roles& roles);
/// A share of the one's attributes in place of the other's own.
void LendAttributes(const Role& from, const Role& to, float share);
/// The values of a skill, with another one of them as the share of the attack.
std::vector<float> ValuesLedBy(std::size_t index, std::vector<float> values);
/// Gives each blow of a role's chain the value of its place.
void LendValuesToAttacks(const Role& role, const std::vector<float>& values);
