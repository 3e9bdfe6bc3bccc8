/*
 * Performs the main player's transmission: a vanishing action at the start, an appearing one at
 * the end, and the event that clears the transmission from the world. Events of the owner drive
 * it, and the action and transmission IDs they leave in the fields let later calls stop an action
 * or recognise its end. It also tells the UI when special transmission becomes forbidden or
 * allowed by area.
 */
#include "presentation/characters/CharacterTransmissionLogic.h"

#include "common/framework/Man.h"
#include "presentation/stages/EventManager.h"
#include "presentation/stages/WorldAccess.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "world/actions/ActionController.h"

namespace Client {

using ClientLogic::DBCPtr;
using ClientLogic::RowPtr;
using Com::Define::UI_EVENT_TYPE;
using Com::Manager::UIEventManager;
using enum CHARACTGER_EVENT;
using Self = CharacterMainPlayerTransmissionLogic;

namespace {

// Doors have their rows in "Transmission", every other type in "Path". Null when the row is
// missing.
DBCPtr Option(int id, std::uint64_t type, std::string_view key) {
    const RowPtr row = Config().GetRow(type == ByDoor ? "Transmission" : "Path", id);
    return row ? row->GetSubDBC("ClientOption", key) : DBCPtr();
}

/// In thousandths of a degree.
void TurnCamera(const std::vector<std::int32_t>& angles) {
    auto* camera = CamerasManager::Current();
    if (!camera || !camera->IsFreeState()) return;
    // Takes exactly three values: 30000, 90000, 0 become 30, 90 and 0 degrees. With any other
    // count all three angles are 0.
    const auto degrees = [&](std::size_t i) { return angles.size() == 3 ? static_cast<float>(angles[i]) * 0.001f : 0; };
    camera->SetRigAngle({degrees(0), degrees(1), degrees(2)});
}

} // namespace

Self::CharacterMainPlayerTransmissionLogic(Character& owner) : CharacterObjLogic(owner) {
    Subscribe(CHARACTER_TRANSMISSION_START, &Self::OnStartTrans);
    Subscribe(CHARACTER_TRANSMISSION_BREAK, &Self::StopTransmissionPerform);
    Subscribe(CHARACTER_TRANSMISSION_END, &Self::OnEndTrans);
    Subscribe(TRANSMISSION_PERFORM_END, &Self::OnTransmissionPreformEnd);
    Subscribe(CHARACTER_ENTER_AREA, &Self::OnEnterArea);
}

bool Self::Init() {
    // The flag keeps repeated calls from registering twice, and CleanUp resets it so that the next
    // Init registers again.
    if (!std::exchange(m_EventRegisted, true))
        EventManager::Instance().Register(GLOBAL_EVENT_TYPE::AREA_EXIT, {this, &Self::OnExitArea});
    return true;
}

void Self::CleanUp() {
    if (std::exchange(m_EventRegisted, false))
        EventManager::Instance().Deregister(GLOBAL_EVENT_TYPE::AREA_EXIT, {this, &Self::OnExitArea});
    m_LastStartBevID = m_LastEndBevID = m_LastTransmissionID = 0;
    m_LastDisableSpecTransmssion = false;
}

void Self::OnStartTrans(const Event& event) {
    if (m_Owner.IsDie()) return;                                                   // the dead lie where they are
    if (m_Owner.GetActionType() == ACTION_MOVE) m_Owner.ChangeAction(ACTION_IDLE); // or it would run on the spot
    const DBCPtr actions = Option(event.arg1, event.arg2, "P");
    // The first number of "P" is the vanishing action, the second the appearing one; 0 means none.
    if (!actions || actions->IntArray.empty() || actions->IntArray[0] == 0) return;
    m_LastStartBevID = actions->IntArray[0];
    m_Owner.SetMotion_CommonAction(m_LastStartBevID, 0);
    m_Owner.ChangeAction(ACTION_IDLE);
}

void Self::StopTransmissionPerform() {
    m_Owner.StopMotion(m_LastStartBevID);
    m_Owner.StopMotion(m_LastEndBevID);
}

void Self::OnEndTrans(const Event& event) {
    m_LastTransmissionID = event.arg1;
    const DBCPtr actions = Option(event.arg1, event.arg2, "P");
    auto* avatar = m_Owner.BoundAvatar();
    // The appearing action needs both numbers: {501, 502} gives 502, {501} gives none.
    const int appearing = avatar && actions && actions->IntArray.size() == 2 ? actions->IntArray[1] : 0;
    if (appearing != 0) {
        m_LastEndBevID = appearing;
        // The ID and the handler are set before the action plays, so that its end finds both in
        // place.
        avatar->ActionPlayer().OnActionEnd =
            base::Delegate<void(int)>::Guarded(&m_Owner, [this](int id) { OnActionEnd(id); });
        avatar->PlayCommonAction(appearing, 0);
    }
    // Only behind a door the player waits until it has appeared.
    if (appearing == 0 || event.arg2 != ByDoor) m_Owner.DoEvent(TRANSMISSION_PERFORM_END, {}, event.arg1);
    if (appearing != 0 && event.arg2 != ByDoor) UIEventManager::Raise(UI_EVENT_TYPE::UI_EVENT_TRANSMISSION_END);
    // Without a "C" entry the camera keeps its angle.
    if (const DBCPtr angles = Option(event.arg1, event.arg2, "C")) TurnCamera(angles->IntArray);
}

// Both IDs must match: other actions end here too, and the world may by then be in another
// transmission, which this must not finish.
void Self::OnActionEnd(int actionID) {
    const StageWorld* world = World();
    if (actionID == m_LastEndBevID && world && world->GetTransmissionID() == m_LastTransmissionID)
        m_Owner.DoEvent(TRANSMISSION_PERFORM_END, {}, m_LastTransmissionID);
}

void Self::OnTransmissionPreformEnd() {
    if (StageWorld* world = World()) world->ClearTransmission();
}

void Self::OnEnterArea() {
    const bool isDisabled = GetOwner<CharacterMainPlayer>()->ContainsAreaMask(AREA_NO_SPECIAL_TRANSMISSION);
    // Raised only when the ban flips; moving between two areas that both forbid it stays silent.
    if (std::exchange(m_LastDisableSpecTransmssion, isDisabled) != isDisabled)
        UIEventManager::Raise(UI_EVENT_TYPE::UI_EVENT_ENTER_AREA_UPDATE_SPC_TRANS);
}

} // namespace Client
