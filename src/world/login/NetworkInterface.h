#pragma once

#include "common/objects/Singleton.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

namespace ClientLogic {
class AchieveLogic;
class BaseLogic;
class CDLogic;
class ChatLogic;
class CombatLogic;
class ItemLogic;
class LogicClientConfig;
class NPCLogic;
class PDOtherPlayerInfoResult;
class QuestLogic;
class SceneLogic;
class TeamLogic;
namespace Logic {
class MallLogic;
class MoveLogic;
} // namespace Logic
} // namespace ClientLogic

/// What the presentation and the local world ask of the game server, and the modules of the logic client. Requests go
/// out at once; answers come through the modules.
class NetworkInterface {
public:
    ClientLogic::BaseLogic& baseLogic() const;
    ClientLogic::NPCLogic& npcLogic() const;
    ClientLogic::CombatLogic& combatLogic() const;
    ClientLogic::TeamLogic& teamLogic() const;
    ClientLogic::ItemLogic& itemLogic() const;
    ClientLogic::QuestLogic& questLogic() const;
    ClientLogic::AchieveLogic& achieveLogic() const;
    ClientLogic::Logic::MallLogic& mallLogic() const;
    ClientLogic::Logic::MoveLogic& moveLogic() const;
    ClientLogic::CDLogic& cdLogic() const;
    ClientLogic::SceneLogic& sceneLogic() const;
    ClientLogic::ChatLogic& chatLogic() const;
    const std::shared_ptr<ClientLogic::LogicClientConfig>& clientConfig() const;

    // The session and its characters.
    void Stop();
    void CharLogin_Request(std::uint64_t guid);
    void CreateChar_Request(std::uint8_t role_type, const std::string& name, std::uint8_t sex,
                            std::uint8_t branch_type);
    void RequestCharName(std::uint64_t guid,
                         std::function<void(std::uint64_t char_guid, const std::string& char_name)> callback);
    void OnOtherPlayerInfo_OnRequestGUID(std::uint64_t guid,
                                         std::function<void(const ClientLogic::PDOtherPlayerInfoResult&)> callback);
    void OnOtherPlayerInfo_OnRequestObjID(std::uint64_t id);
    void OnSelectCamp_Request(std::uint8_t type);

    // Scenes.
    void EnterSceneConfirm_Request(std::uint32_t scn_id);
    /// Refused, with a warning in the log, outside the world and during another transmission.
    void Transmission_Request(int transmission_id);
    void ClientScript_Request(int event_id, int arg0, int arg1);
    /// Talks to an NPC of the template that stands near the main player: about the data id, where its menu has that.
    void SendGossip(int templateid, int data_id);

    // Skills, runes and equipment.
    void AskClickActive(std::uint32_t skill_id);
    void AskSkillLevelUp(std::uint32_t skill_id);
    void AskOneKeySkillLevelUp(int branch);
    void AskRuneLevelUp(std::uint32_t rune_id);
    void AskRuneUpStar(std::uint32_t rune_id);
    void AskRuneQualityUp(std::uint32_t rune_id);
    void AskRuneCoreLevelUp();
    void AskEquipOn(std::uint8_t source_type, int source_pos, std::uint8_t target_type, int target_pos);

    // Teams and titles.
    void OnMultiCopySceneLeave_OnRequest();
    void OnMultiCopySceneStart_OnRequest();
    void OnMatchTeamAssemble_OnRequest(std::uint16_t /*map_id*/) {} // the server does it by itself
    void OnQuitMatch_Request();
    void OnJoinMatchCarnival_Request(int carnival_id);
    void ApplyTileList();
    void AskTitleLevelUp(int title_id);
    void AskAddNewTitle(int title_id);
    void SetNowAchieveTitle(int title_id);
};

class NetworkManager : public Common::Singleton<NetworkManager> {
public:
    NetworkInterface NetInterface;
};
