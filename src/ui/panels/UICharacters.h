#pragma once

#include "base/Delegate.h"
#include "base/OrderedMap.h"
#include "base/Tracked.h"

#include <cstdint>
#include <optional>

namespace Client {
class Character;
class CharacterPlayer;
} // namespace Client
namespace engine {
class Node;
}

/// The players that panels show: on a character sheet, in a wardrobe. Their ids are of the client's own making, and
/// stand for nothing when the character could not be made.
class UICharacters {
public:
    static constexpr std::uint32_t NoID = 0xFFFFFFFF;
    /// Hears of the character before its maker has the id.
    using OnMade = base::Delegate<void(std::uint32_t unique_id)>;

    /// The character wears what the player `copy_unique_id` of the scene wears. The profession, -1 for none, chooses
    /// its animations while there is no main player. Without `useDefault` it is left to the caller to turn and size it.
    std::uint32_t LinkUIRole(int model_id, std::uint32_t copy_unique_id, engine::Node* parent, const OnMade& func = {},
                             int jobType = -1, bool useDefault = true);
    /// The player that was last asked about. NoID on a map of the client's own.
    std::uint32_t CreateUIRoleByOtherInfo(engine::Node* parent, const OnMade& func);
    /// Null for an id that no panel shows.
    Client::CharacterPlayer* FindUIRole(std::uint32_t unique_id) const;
    void DelUIRole(std::uint32_t unique_id);
    void DelUIAllRole();
    void HeartBeat(std::uint32_t tick);

    /// The animations of a profession on the present map.
    static void LoadController(Client::Character& character, std::uint8_t jopType);

private:
    std::uint32_t Keep(Client::CharacterPlayer& character, const OnMade& func);

    base::OrderedMap<std::uint32_t, base::Ref<Client::CharacterPlayer>> uiCharacters;
};
