/*
 * Turns the main player's moves into requests, and the server's messages into the state of objects
 * and notices for the presentation. The handlers look the object up by its id and drop the message
 * when it is unknown; only the path result isn't tied to an object here and is passed straight on.
 * An object is changed before its notice goes out, so the presentation finds the new state in it.
 */
#include "logic/modules/player/MoveLogic.h"

#include "logic/notices/GraphicInterface.h"
#include "logic/objects/LogicObjBox.h"
#include "logic/protocol/player/MoveMessages.h"
#include "logic/session/LogicClient.h"

namespace ClientLogic::Logic {

void MoveLogic::RegisterPacketEventList() {
    RegisterPacketEvent(&MoveLogic::MoveTo_OnResult);
    RegisterPacketEvent(&MoveLogic::OnMoveToError);
    RegisterPacketEvent(&MoveLogic::OnMoveUpdatePos);
    RegisterPacketEvent(&MoveLogic::OnUpdateSpeed);
    RegisterPacketEvent(&MoveLogic::SetDir_OnResult);
    RegisterPacketEvent(&MoveLogic::FindPath_OnResult);
    RegisterPacketEvent(&MoveLogic::OnGotoPos);
}

void MoveLogic::MoveTo_Request(float cur_x, float cur_y, float x, float z) {
    // The span covers just this local point, which lives until SendMoveTo has copied it into the
    // request.
    const POS target(x, z);
    SendMoveTo(POS(cur_x, cur_y), {&target, 1});
}
void MoveLogic::MoveTo_Request(float cur_x, float cur_y, const CustomArray<POS>& path_list) {
    if (!path_list.IsEmpty()) SendMoveTo(POS(cur_x, cur_y), path_list);
}

void MoveLogic::SendMoveTo(const POS& from, std::span<const POS> path) {
    Request<PDMoveTo> request;
    request->ObjID = GetMainPlayer().GetObjID();
    for (const POS& point : path) request->NodeList.Add(point);
    request->SrcPos = from;
    SendPacket(std::move(request));
}

void MoveLogic::MoveEnd_Request(float x, float z) {
    Request<PDMoveEnd> request;
    request->LocalPos.Init(x, z);
    SendPacket(std::move(request));
}

void MoveLogic::MoveTo_OnResult(const PDMoveToResult& input) {
    const auto obj = GetObjBox().GetClientObj(input.ObjID);
    if (!obj) return;
    obj->OnMoveTo(input.TargetPos, input.OwnerPos);
    GetGraphicInterface().OnObjMoveTo(*obj);
}

void MoveLogic::OnMoveToError(const PDMoveToError& input) {
    if (GetObjBox().GetClientObj(input.ObjID) && input.ErrorCode != 0) GetGraphicInterface().OnMoveFail(input);
}

void MoveLogic::OnMoveUpdatePos(const PDMoveUpdatePos& input) {
    const auto obj = GetObjBox().GetClientObj(input.ObjID);
    if (!obj) return;
    // At an end the object takes CurPos, while the notice also carries DestPos, so the two may
    // differ. With another flag value the object is still on its way from CurPos to DestPos.
    if (input.EndFlag == 1) {
        // Where the main player stands is up to the presentation.
        obj->OnMoveEnd(input.CurPos, !obj->IsMainPlayer());
        GetGraphicInterface().OnObjMoveEnd(*obj, input.DestPos, input.EndType);
    } else {
        obj->OnMoveTo(input.DestPos, input.CurPos);
        GetGraphicInterface().OnObjMoveTo(*obj);
    }
}

void MoveLogic::OnUpdateSpeed(const PDUpdateSpeed& input) {
    const auto obj = GetObjBox().GetClientLogicObj(input.ObjID);
    if (!obj) return;
    obj->SetMoveSpeed(input.Speed);
    GetGraphicInterface().OnUpdateObjSpeed(*obj);
}

void MoveLogic::SetDir_OnResult(const PDSetDirResult& input) {
    const auto obj = GetObjBox().GetClientLogicObj(input.ObjID);
    if (!obj) return;
    obj->SetDir(input.Dir);
    GetGraphicInterface().OnUpdateObjDir(*obj);
}

void MoveLogic::FindPath_OnResult(const PDFindPathResult& input) {
    if (!input.NodeList.IsEmpty()) GetGraphicInterface().OnFindPath(input);
}

void MoveLogic::OnGotoPos(const PDGotoPos& input) {
    const auto obj = GetObjBox().GetClientObj(input.ObjID);
    if (!obj) return;
    // Unlike the end of a walk, this passes true for the main player as well.
    obj->OnMoveEnd(input.Pos, true);
    obj->SetDir(input.Dir);
    constexpr uint16_t silent = 65534;
    // With 65534 the object is still placed and turned; only the notice is left out.
    if (input.GotoType != silent) GetGraphicInterface().OnObjGotoPos(input);
}

} // namespace ClientLogic::Logic
