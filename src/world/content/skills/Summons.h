#pragma once

#include "world/roles/Role.h"

#include <functional>
#include <vector>

// Roles that a skill calls, and what it lends them.

using Roles = std::vector<base::Ref<Role>>;

void KillAll(Roles& roles);
/// Gives a new role something for its life as soon as it is shown, since its row fills its numbers and skills only
/// then. Its health is full afterwards. By that time the lender may have gone, so `lend` takes along what it needs.
void Lend(Role& to, std::function<void(Role&)> lend);
/// A share of the one's present attributes in place of the other's own, and then whatever `more` gives.
void LendAttributes(const Role& from, Role& to, float share, std::function<void(Role&)> more = {});
/// The values of a skill, with another one of them as the share of the attack.
std::vector<float> ValuesLedBy(std::size_t index, std::vector<float> values);
/// Gives each blow of a role's chain the value of its place.
void LendValuesToAttacks(const Role& role, const std::vector<float>& values);
