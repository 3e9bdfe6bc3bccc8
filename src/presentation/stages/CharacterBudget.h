#pragma once

#include "base/Math.h"
#include "presentation/stages/CharacterDataBuffered.h"

#include <map>

namespace ClientLogic {
class ClientMonster;
class ClientObj;
class ClientPlayer;
class ClientSpecialObj;
} // namespace ClientLogic

namespace Client {

class Character;
class StageWorld;

/// A crowded map has more objects than a phone can draw. So a character is made without a model, and has one only while
/// it is near, wanted by the player's settings and within their limits; objects far beyond these limits get no
/// character at all until there is room.
class CharacterBudget {
public:
    /// Near players beyond these wait for their character.
    static constexpr int MostNearPlayers = 20;

    explicit CharacterBudget(StageWorld& world) : world_(world) {}

    // The server announces an object. Whatever had its id before goes.
    /// False when it has to wait for its character.
    bool AddPlayer(const ClientLogic::ClientPlayer& player);
    void AddMonster(const ClientLogic::ClientMonster& monster);
    void AddSpecialObj(const ClientLogic::ClientSpecialObj& object, CCHAR_TYPE type);
    /// With its character.
    void Remove(std::uint32_t unique_id);
    /// Forgets who waits; the characters stay.
    void Clear();

    /// Gives models and characters where there is room, takes them away where there isn't, and grades the players.
    void HeartBeat_CharacterDataBuffered(std::uint32_t tick);
    const CharacterQueue& GetCharacterBufferedPlayerQueue() const { return m_CharacterBufferedPlayerQueue; }

    // What a character does shows as far as the details of its top master do.
    /// Its casts.
    static bool IsCharacterIsActiveDetail(const Character* cur_char);
    /// Its effects, and the magic objects themselves.
    static bool IsCharacterIsActiveDetailSelf(const Character* cur_char);

private:
    /// What one beat goes by.
    struct View;
    struct Ranked {
        float distance; // squared
        std::size_t order;
        Character* character;
    };

    void CreateWaitingPlayer(const CharacterDataBuffered& record, const ClientLogic::ClientPlayer& player);
    void CreateCreateeureDefaultModelBody(const CharacterDataBuffered& buff);
    void SupplementPlayerData(const View& view);
    void SupplementCreatureData(const View& view);
    void SwapFarCreature(const View& view, bool isReplaced);
    void OnPlayerShowAvator(const View& view);
    /// The player who is to get the figure of the farthest one, because he has stayed much closer without one.
    std::uint32_t FindCloserPlayer(const View& view);
    void OnCreatureShowAvator(const View& view);
    void CheckDefineModel(const View& view);
    void TakeModel(Character& character);
    void UpdatePlayerDistEffect(const View& view);
    void UpdatePlayerPlayerEffect(const View& view);
    /// Fills m_SortedCharacterDistanceList.
    void RankShownPlayers(const View& view);

    StageWorld& world_;
    CharacterQueue m_CharacterBufferedQueue, m_CharacterBufferedPlayerQueue;               // for a model
    CharacterQueue m_CharacterBufferedNotCreatureQueue, m_CharacterBufferedNotPlayerQueue; // for a character
    std::vector<std::uint32_t> m_CharacterShowQueue;                                       // players with a model
    ClientLogic::TickTimer m_SupplementTicker, m_QualityDistTicker, exchangeTicker_;
    std::map<std::uint32_t, std::uint32_t> closerSince_; // since which tick players without a figure are close enough
    bool m_HaveDisable = false;
    // Kept for their memory.
    std::vector<Ranked> m_SortedCharacterDistanceList;
    std::vector<std::uint32_t> HelperCheckDefineModel;
};

} // namespace Client
