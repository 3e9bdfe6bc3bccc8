#pragma once

#include "base/OrderedMap.h"
#include "base/Tracked.h"

#include <cstdint>

namespace Client {
class Character;
}
namespace engine {
class Node;
}

/// The characters that panels show. Their ids are of the client's own making.
class UICharacters {
public:
    std::uint32_t LinkUIRole(int model_id, engine::Node* parent);
    /// Null for an id that no panel shows.
    Client::Character* FindUIRole(std::uint32_t unique_id) const;
    void DelUIRole(std::uint32_t unique_id);
    void DelUIAllRole();
    void HeartBeat(std::uint32_t /*tick*/) {} // Stand-in: each character's

private:
    base::OrderedMap<std::uint32_t, base::Ref<Client::Character>> uiCharacters;
};
