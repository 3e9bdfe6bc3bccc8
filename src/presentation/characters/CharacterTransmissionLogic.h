#pragma once

#include "presentation/characters/CharacterObjLogic.h"

namespace Com::Event {
class EventParam;
}

namespace Client {

/// Plays how the main player vanishes and appears in a transmission, and sets it free afterwards.
class CharacterMainPlayerTransmissionLogic final : public CharacterObjLogic {
public:
    explicit CharacterMainPlayerTransmissionLogic(Character& owner);
    bool Init() override;
    void CleanUp() override;
    bool IsEnableHeartBeart() override { return false; }
    void StopTransmissionPerform();

private:
    void OnStartTrans(const Event& event);
    void OnEndTrans(const Event& event);
    void OnActionEnd(int actionID);
    void OnTransmissionPreformEnd();
    void OnEnterArea();
    void OnExitArea(const base::ObjectRef& /*sender*/, Com::Event::EventParam& /*args*/) { OnEnterArea(); }

    int m_LastStartBevID = 0, m_LastEndBevID = 0; // action stages
    int m_LastTransmissionID = 0;
    bool m_LastDisableSpecTransmssion = false;
    bool m_EventRegisted = false;
};

} // namespace Client
