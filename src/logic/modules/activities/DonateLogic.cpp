/*
 * Asks once for offline donations when the main player first enters a scene, and relays the answer
 * to the presentation without keeping any of it.
 */
#include "logic/modules/activities/DonateLogic.h"

#include "logic/notices/GraphicInterface.h"
#include "logic/protocol/activities/DonateMessages.h"

namespace ClientLogic {

void DonateLogic::RegisterPacketEventList() { RegisterRelay(&GraphicInterface::OnGetDonateResult); }

bool DonateLogic::Init() {
    RegisterEvent(MainPlayerEvent::EnterSceneFirst, &DonateLogic::GetOfflineDonate_OnRequest);
    return true;
}

void DonateLogic::GetOfflineDonate_OnRequest() { SendPacket(Request<PDGetOfflineDonate>()); }

} // namespace ClientLogic
