#pragma once

#include "common/objects/Singleton.h"
#include "logic/config/ConfigTable.h"
#include "logic/records/combat/SkillPos.h"
#include "logic/support/ClientObjectPool.h"
#include "presentation/characters/CharacterMainPlayer.h"

#include <memory>
#include <unordered_map>

namespace engine {
class Node;
}

namespace Client {

class CharacterCreature;
class Scene;

/// What a map shows over the heads of players about how often they may still be rewarded there.
struct HeadFatiguePanel {
    int ResID = -1, MaxTimes = -1, CustomType = -1;
};

/// Makes, beats and removes what the player sees of the server's objects, and knows how much of them a crowded scene
/// can afford to show.
class CharacterManager : public Common::Singleton<CharacterManager> {
public:
    /// Unique ids, each once, in the order in which they came.
    using IDSet = std::vector<std::uint32_t>;
    static constexpr int MAIN_PLAYER_POOL_NUM = 3, PLAYER_POOL_NUM = 50, CREATURE_POOL_NUM = 200;

    CharacterManager();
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
    /// Puts the one that has stayed back into the world, under the id that it has on the new line.
    void ReturnMainPlayer(std::uint32_t unique_id);
    void HeartBeat(std::uint32_t tick);

    /// One of the world, or null.
    Character* FindChar(std::uint32_t unique_id) const;
    const base::Ref<CharacterMainPlayer>& GetMainPlayer() const { return m_MainPlayer; }
    /// Ends the move that it is making.
    void StopMainPlayer() const;
    /// The world's characters, in the order in which they came. Whoever may make or remove one meanwhile walks a copy.
    const std::vector<Character*>& GetCharacters() const { return world_; }
    /// What a scan function answers to end the scan.
    static constexpr int STOP_SCAN = 3;
    using SCAN_OBJ_FUNCTION = base::Delegate<int(Character& scaner, Character& target)>;
    /// Offers all that the server knows, the scanner too; with `is_check_cond` only the living within the distance,
    /// and no special objects.
    void ScanCharacter_MaxDist(Character& scaner, float distance, bool is_check_cond,
                               const SCAN_OBJ_FUNCTION& scan_func) const;

    // The other players and the real monsters that have a character.
    void AddNearPlayer(std::uint32_t unique_id);
    void RemoveNearPlayer(std::uint32_t unique_id) { std::erase(m_NearPlayerList, unique_id); }
    void ClearNearPlayer() { m_NearPlayerList.clear(); }
    void AddNearMonster(std::uint32_t unique_id);
    void RemoveNearMonster(std::uint32_t unique_id) { std::erase(m_NearMonsterList, unique_id); }
    const IDSet& GetNearPlayerList() const { return m_NearPlayerList; }
    const IDSet& GetNearMonsterList() const { return m_NearMonsterList; }
    int GetNearPlayerCount() const { return static_cast<int>(m_NearPlayerList.size()); }
    int GetNearMonsterCount() const { return static_cast<int>(m_NearMonsterList.size()); }

    // How many get a model, and how many of these all their effects.
    /// At most 20, and less by what the settings take off a crowd.
    void SetPlayerViewCount(std::uint16_t count);
    std::uint16_t GetPlayerViewCount() const { return m_PlayerViewCount; }
    void SetMonsterViewCount(int count) { m_MonsterViewCount = count; }
    int GetMonsterViewCount() const { return m_MonsterViewCount; }
    void SetHighQualityAmount(int amount) { m_HighQualityAmount = amount; }
    int GetHighQualityAmount() const { return m_HighQualityAmount; }
    void SetHighQualityDist(int dist) { m_HighQualityDist = dist * dist; }
    /// Squared.
    int GetHighQualityDist() const { return m_HighQualityDist; }
    int GetDynamicHighQualityAmount() const { return m_DynamicHightQualityAmount; }
    /// Each entry serves up to as many near players as its key says: effect quality and level of detail in per cent,
    /// and the amount of players in high quality.
    void SetQualityData(ClientLogic::DBCList dbc);
    int CalculateQualityIndex() const;
    void ApplyCurrentQuality();

    // What is left off other players: by the player's own choice, and by the level of quality.
    void AddModelMask(MODEL_MASK mask) { SetModelMask(m_ModelMask | mask); }
    void RemoveModelMask(MODEL_MASK mask) { SetModelMask(m_ModelMask & ~mask); }
    void ClearModelMask() { SetModelMask(0); }
    void SetModelMask(int mask);
    void SetModelMaskGloble(int mask);
    bool ContainsModelMask(MODEL_MASK mask) const { return (CalculateCurrentMask() & mask) == mask; }

    /// Stories hide them.
    void SetAllCharacterVisible(bool is_visible);
    void RefreshModelShadow();
    void EnableMonsterDetail(bool enable);
    void EnablePlayerFootStep(bool enable);
    /// What shows the main player through walls.
    void SetXRatMaterialID(int resID) { m_XRayMaterialID = resID; }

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

    /// The first setting of a map stays. Maps without one answer -1; no map stands for the present one.
    void SetHeadFatiguePanelID(int map_id, int res_id, int max_times, int custom_type) {
        m_HeadFatiguePanelID.try_emplace(map_id, HeadFatiguePanel{res_id, max_times, custom_type});
    }
    /// The scripts that have set them have ended.
    void ClearHeadFatiguePanels() { m_HeadFatiguePanelID.clear(); }
    int GetHeadFatiguePanelID(std::optional<int> map_id = {}) const { return FatiguePanel(map_id).ResID; }
    int GetHeadFatigueMaxTimes(std::optional<int> map_id = {}) const { return FatiguePanel(map_id).MaxTimes; }
    int GetHeadFatigueCustom(std::optional<int> map_id = {}) const { return FatiguePanel(map_id).CustomType; }

    /// One of the `znum` positions in the order in which the automatic fight tries skills. Another count begins anew.
    void SetSkillPosList2(ClientLogic::SKILL_POS skillpos, int index, int znum);
    const std::vector<ClientLogic::SKILL_POS>& GetSkillPosList() const { return skill_pos_list; }

    /// The last player that was asked about.
    void SetOtherPlayerInfo(const ClientLogic::PDOtherPlayerInfoResult& info);
    const ClientLogic::PDOtherPlayerInfoResult& GetOtherPlayerInfo() const { return *m_OtherPlayerInfo; }

private:
    /// A character that a full pool drops may be in its own beat.
    struct Retirer {
        void operator()(Character* character) const { base::Retire(character); }
    };
    template<class T>
    using Held = std::unique_ptr<T, Retirer>;
    template<class T>
    using Pool = ClientLogic::ClientObjectPool<T, Held<T>>;

    void PoolInit();
    Held<Character> NewCharacter(CCHAR_TYPE type);
    void GiveBack(Held<Character> character);
    void SetUpAvatar(Character& character, bool is_create_ui);
    void HeartBeat_Quality(std::uint32_t tick);
    int CalculateCurrentMask() const { return m_ModelMask | m_ModelGlobleMask; }
    void CheckModelMaskChange();
    HeadFatiguePanel FatiguePanel(std::optional<int> map_id) const;
    /// For calls that may make or remove characters.
    template<class F>
    void ForEachCharacter(F&& call) const;

    Pool<CharacterMainPlayer> m_MainPlayerPool;
    Pool<CharacterPlayer> m_PlayerPool;
    Pool<CharacterCreature> m_CreaturePool;
    ClientLogic::TickTimer m_HeartBeatTick;
    std::unordered_map<const Character*, Held<Character>> living_; // those of the world and of panels
    std::vector<Character*> world_;
    base::Ref<CharacterMainPlayer> m_MainPlayer;
    IDSet m_NearPlayerList, m_NearMonsterList;

    std::uint16_t m_PlayerViewCount = 20;
    int m_MonsterViewCount = -1;
    int m_HighQualityAmount = 5;
    int m_HighQualityDist = 15;
    int m_DynamicHightQualityAmount = 100;
    ClientLogic::DBCList m_QualityData;
    int m_CurrentQualityIndex = 0;
    ClientLogic::TickTimer m_QualityTimer;
    int m_ModelMask = 0, m_ModelGlobleMask = 0, m_LastModelMask = 0;
    bool m_AllCharacterVisible = true;
    int m_XRayMaterialID = 0;

    base::Vec3 m_NextMainPlayerPos;
    float m_NextMainPlayerAngle = 0;
    int m_NextMapID = -1;
    std::unordered_map<int, HeadFatiguePanel> m_HeadFatiguePanelID;
    std::vector<ClientLogic::SKILL_POS> skill_pos_list;
    std::unique_ptr<ClientLogic::PDOtherPlayerInfoResult> m_OtherPlayerInfo;
};

} // namespace Client
