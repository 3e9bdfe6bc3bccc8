#pragma once

#include "common/objects/BaseKemoBehaviour.h"

namespace Com::Manager {

/// Has its place among the managers, and nothing to do: the logic client keeps the connection.
class NetworkManager final : public Com::Base::BaseKemoBehaviour {};

} // namespace Com::Manager
