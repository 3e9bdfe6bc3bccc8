#pragma once

#include "app/foundation/Singleton.h"
#include "base/Math.h"
#include "base/Tracked.h"

namespace Client {

class CharacterMainPlayer : public base::Tracked {
public:
    base::Vec3 GetPosition(bool /*is_logic_pos*/) const { return m_Position; }
    void SetPosition(base::Vec3 pos) { m_Position = pos; }

private:
    base::Vec3 m_Position;
};

/// The bodies of what the server shows.
class CharacterManager : public Common::Singleton<CharacterManager> {
public:
    const base::Ref<CharacterMainPlayer>& GetMainPlayer() const { return m_MainPlayer; }
    void SetMainPlayer(CharacterMainPlayer* player) { m_MainPlayer = player; }

private:
    base::Ref<CharacterMainPlayer> m_MainPlayer;
};

} // namespace Client
