#pragma once

#include "presentation/characters/CharacterPlayer.h"

namespace ClientLogic {
class ClientMainPlayer;
}

namespace Client {

class CharacterMainPlayerAutoCombatLogic;
class CharacterMainPlayerHorseLogic;
class CharacterSelectLogic;

/// The player's own character: the one whose moves the server is told of.
class CharacterMainPlayer final : public CharacterPlayer {
public:
    CHARACTER_DEFINE GetObjType() const override { return CHARACTER_MAIN_PLAYER; }
    void Init() override;
    void CleanUp() override;
    /// Also during a transmission.
    bool IsAnimationForbidMove() const override;

    ClientLogic::ClientMainPlayer& GetLogicMainPlayer() const;
    CharacterMainPlayerAutoCombatLogic& AutoCombatLogic() const;
    CharacterSelectLogic& SelectLogic() const;
    CharacterMainPlayerHorseLogic& HorseLogic() const;

    // What the scripts say that it is busy with; the invalid id for nothing.
    std::uint32_t GetCollectObjID() const { return m_CollectObjID; }
    void SetCollectObjID(std::uint32_t id) { m_CollectObjID = id; }
    std::uint32_t GetVehicleObjID() const { return m_VehiccleObjID; }
    void SetVehicleObjID(std::uint32_t id) { m_VehiccleObjID = id; }
    bool IsShowQuestDialog() const { return m_ShowQuestDialog; }
    void SetShowQuestDialog(bool show) { m_ShowQuestDialog = show; }
    /// The server's time before which nothing offers itself to be collected.
    std::uint32_t GetDelayCollectTimer() const { return m_DelayCollectTimer; }
    void SetDelayCollectTimer(std::uint32_t time) { m_DelayCollectTimer = time; }

    /// What the area allows where the player stands; see AreaOption.
    void SetAreaMask(int mask) { m_AreaMask = mask; }
    bool ContainsAreaMask(int value) const;

    bool CanMove(bool /*check_motion_animation*/) const { return !IsDie() && GetSpeed() > 0; }
    /// Whether the server may hear of its moves.
    void CanSendMove(bool canSend) { m_CanSendMove = canSend; }
    /// Sets out for the first point and tells the server of the way; answers as SendMoveTo.
    int MovePath(std::span<const base::Vec3> list_path, bool update_face_to);
    void SendMoveTo(float src_x, float src_z, float dest_x, float dest_z) const;
    /// How many of the points the server was told; -1 while it may not hear.
    int SendMoveTo(float src_x, float src_z, std::span<const base::Vec3> list_path) const;
    /// Tells the server that it stands still.
    void SendMoveEnd() const;
    /// Tells the server that the player stands still, if he was under way.
    void StopMoving() const;

protected:
    std::unique_ptr<Common::ObjLogicBox> NewLogicBox() const override;
    void OnLogicEventRegister() override;

private:
    void ForgetBusiness();

    std::uint32_t m_CollectObjID = 0xFFFFFFFF;
    std::uint32_t m_VehiccleObjID = 0xFFFFFFFF;
    bool m_ShowQuestDialog = false;
    std::uint32_t m_DelayCollectTimer = 0;
    int m_AreaMask = 0;
    bool m_CanSendMove = true;
};

} // namespace Client
