#pragma once

#include "base/OrderedMap.h"
#include "common/objects/Singleton.h"
#include "presentation/characters/Character.h"

#include <memory>

namespace engine {
class Node;
}

namespace Client {

class Scene;

/// Stand-in: makes, beats and removes what the player sees of the server's objects. So far the world shows the main
/// player only.
class CharacterManager : public Common::Singleton<CharacterManager> {
public:
    ~CharacterManager();

    /// Where new characters stand. The stages set it when they load a map.
    void SetScene(Scene* scn);
    /// One of the world, which takes the place of another with the same id. Null without a scene.
    Character* CreateChar(std::uint32_t unique_id, int model_id, CCHAR_TYPE cchar_type);
    /// With `is_add_list` one of the world, else one that its maker looks after, as panels do.
    Character* DoCreateChar(std::uint32_t unique_id, int model_id, CCHAR_TYPE cchar_type, bool is_add_list,
                            bool is_create_ui, engine::Node* parent = nullptr);
    void DestroyChar(std::uint32_t unique_id, bool enable_fade_out);
    void DoDestroyChar(Character* del_char, bool enable_fade_out);
    /// While the player only changes to another line of the map, its own character stays.
    void DestroyAllChars();
    void HeartBeat(std::uint32_t tick);

    /// One of the world, or null.
    Character* FindChar(std::uint32_t unique_id) const;
    const base::Ref<CharacterMainPlayer>& GetMainPlayer() const { return m_MainPlayer; }
    /// Ends the move that it is making.
    void StopMainPlayer() const;
    void SetMainPlayer(CharacterMainPlayer* player) { m_MainPlayer = player; }
    /// Stories hide them.
    void SetAllCharacterVisible(bool is_visible);

    // Where the main player will stand on the next map; its id is -1 when nobody has said so.
    void SetNextMapMainPlayerInfo(base::Vec3 pos, float angle, int map_id) {
        m_NextMainPlayerPos = pos;
        m_NextMainPlayerAngle = angle;
        m_NextMapID = map_id;
    }
    void ClearNextMapMainPlayerInfo() { m_NextMapID = -1; }
    base::Vec3 GetNextMainPlayerPos() const { return m_NextMainPlayerPos; }
    float GetNextMainPlayerAngle() const { return m_NextMainPlayerAngle; }
    int GetNextMapID() const { return m_NextMapID; }

private:
    base::Ref<CharacterMainPlayer> m_MainPlayer;
    base::OrderedMap<Character*, std::unique_ptr<Character>> characters_; // those of the world and others
    bool m_AllCharacterVisible = true;
    base::Vec3 m_NextMainPlayerPos;
    float m_NextMainPlayerAngle = 0;
    int m_NextMapID = -1;
};

} // namespace Client
