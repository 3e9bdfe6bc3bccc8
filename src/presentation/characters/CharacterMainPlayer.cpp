/*
 * Adds to a player what only the main one needs: its own logics for skills, auto combat,
 * selection, horse and transmission, and the reports of its moves to the server. MovePath starts
 * the walk on the client and then sends the points, while the SendMoveTo overloads only send.
 * m_CanSendMove gates those reports, and without a world nothing is sent. The ids of the chosen
 * collect object and vehicle are reset by Init as well as CleanUp.
 */
#include "presentation/characters/CharacterMainPlayer.h"

#include "common/nodes/VexaLayerExpand.h"
#include "logic/modules/player/MoveLogic.h"
#include "presentation/characters/CharacterHorseLogic.h"
#include "presentation/characters/CharacterTransmissionLogic.h"
#include "presentation/combat/CharacterAutoCombatLogic.h"
#include "presentation/combat/CharacterSelectLogic.h"
#include "presentation/combat/CharacterUseSkillLogic.h"
#include "presentation/stages/WorldAccess.h"

namespace Client {

using base::Vec3;

namespace {
ClientLogic::Logic::MoveLogic& Moves() { return LogicModule<ClientLogic::Logic::MoveLogic>(); }
} // namespace

std::unique_ptr<Common::ObjLogicBox> CharacterMainPlayer::NewLogicBox() const {
    return std::make_unique<Common::ObjLogicBox>(LOGIC_CHARACTER_MAIN_PLAYER_END);
}

// Each class registered here must match the one its accessor below asks for under the same slot.
void CharacterMainPlayer::OnLogicEventRegister() {
    CharacterPlayer::OnLogicEventRegister();
    RegisterLogic<CharacterMainPlayerSkillLogic>(LOGIC_CHARACTER_MAIN_PLAYER_SKILL);
    RegisterLogic<CharacterMainPlayerAutoCombatLogic>(LOGIC_CHARACTER_MAIN_PLAYER_AUTO_COMBAT);
    RegisterLogic<CharacterSelectLogic>(LOGIC_CHARACTER_MAIN_PLAYER_SELECT);
    RegisterLogic<CharacterMainPlayerHorseLogic>(LOGIC_CHARACTER_MAIN_PLAYER_HORSE);
    RegisterLogic<CharacterMainPlayerTransmissionLogic>(LOGIC_CHARACTER_MAIN_PLAYER_TRANSMISSION);
}

CharacterMainPlayerAutoCombatLogic& CharacterMainPlayer::AutoCombatLogic() const {
    return OwnLogic<CharacterMainPlayerAutoCombatLogic>(LOGIC_CHARACTER_MAIN_PLAYER_AUTO_COMBAT);
}
CharacterSelectLogic& CharacterMainPlayer::SelectLogic() const {
    return OwnLogic<CharacterSelectLogic>(LOGIC_CHARACTER_MAIN_PLAYER_SELECT);
}
CharacterMainPlayerHorseLogic& CharacterMainPlayer::HorseLogic() const {
    return OwnLogic<CharacterMainPlayerHorseLogic>(LOGIC_CHARACTER_MAIN_PLAYER_HORSE);
}

void CharacterMainPlayer::Init() {
    CharacterPlayer::Init();
    ForgetBusiness();
}

void CharacterMainPlayer::CleanUp() {
    CharacterPlayer::CleanUp();
    // Comes after the base clean-up, so that whatever this sets on the way is forgotten too.
    ForgetBusiness();
    m_AreaMask = 0;
    m_CanSendMove = true; // whoever has forbidden it may be gone
}

void CharacterMainPlayer::ForgetBusiness() {
    m_CollectObjID = m_VehiccleObjID = INVALID_ID;
    m_ShowQuestDialog = false;
    m_DelayCollectTimer = 0;
}

ClientLogic::ClientMainPlayer& CharacterMainPlayer::GetLogicMainPlayer() const { return LogicPlayer(); }

bool CharacterMainPlayer::ContainsAreaMask(int value) const {
    return Utility::VexaLayerExpand::ContainsLayer(m_AreaMask, value);
}

bool CharacterMainPlayer::IsAnimationForbidMove() const {
    const StageWorld* world = World();
    // Without a world this is false, whatever the base class would say; during a transmission it
    // is true even if no animation forbids moving.
    return world && (CharacterPlayer::IsAnimationForbidMove() || world->IsInTransmission());
}

// Walks to the first point at once, even if sending is forbidden, and hands the whole list to the
// server. Returns what SendMoveTo does, or 0 for an empty list.
int CharacterMainPlayer::MovePath(std::span<const Vec3> list_path, bool update_face_to) {
    if (list_path.empty()) return 0;
    MoveTo(list_path.front(), false, update_face_to);
    const Vec3 place = GetPosition(true);
    return SendMoveTo(place.x, place.z, list_path);
}

void CharacterMainPlayer::SendMoveTo(float src_x, float src_z, float dest_x, float dest_z) const {
    if (m_CanSendMove && World()) Moves().MoveTo_Request(src_x, src_z, dest_x, dest_z);
}

// Returns how many points were sent, -1 if sending is forbidden and 0 without a world. A list of
// 20 points yields 16, which tells the caller that the last four are still to be sent.
int CharacterMainPlayer::SendMoveTo(float src_x, float src_z, std::span<const Vec3> list_path) const {
    if (!m_CanSendMove) return -1;
    if (!World()) return 0;
    constexpr std::size_t MostPoints = 16;
    ClientLogic::CustomArray<ClientLogic::POS, MostPoints> points;
    for (const Vec3 point : list_path.first(std::min(list_path.size(), MostPoints))) points.Add({point.x, point.z});
    Moves().MoveTo_Request(src_x, src_z, points);
    return points.GetSize();
}

// Does not ask m_CanSendMove, so the server learns of a stop even while new moves are held back.
void CharacterMainPlayer::SendMoveEnd() const {
    const Vec3 place = GetPosition(true);
    if (World()) Moves().MoveEnd_Request(place.x, place.z);
}

void CharacterMainPlayer::StopMoving() const {
    // A character that has arrived sends nothing, so repeated calls at rest cost no request.
    if (!IsArrived()) SendMoveEnd();
}

} // namespace Client
