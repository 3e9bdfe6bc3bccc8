#pragma once

#include "logic/session/ClientLogicBase.h"

namespace ClientLogic {

class ClientEffectParam;
class ClientLogicObj;

/// The effects on all objects. An object keeps the ids, for its icons and looks, apart from the effects themselves,
/// which know when they end. What has ended stays there until the server removes it.
class EffectLogic : public ClientLogicBase {
public:
    static constexpr int GetLogicType() { return 4; }
    void RegisterPacketEventList() override;

private:
    void OnObjEffect(const PDObjEffect& input);
    void OnObjListEffect(const PDObjEffectList& input);
    /// The server names the end in its own seconds; the object keeps it as a tick. False when it is over already.
    static bool OnAddEffect(ClientLogicObj& logic_obj, const ClientEffectParam& EffParam);
};

} // namespace ClientLogic
