#pragma once

#include "logic/config/ConfigTable.h"
#include "presentation/avatar/AvatarLogicComponent.h"

namespace Engine {

/// Gives each step an effect, a sound and a shake, by the tag of the ground. Only the main player's avatar has it.
class AvatarFootStep final : public AvatarLogicComponent, public Com::Event::IEventObject {
public:
    base::Life Life() const override { return Tracked::Life(); }
    void OnSetLoacalRow(const ClientLogic::RowPtr& row) override;
    void Clear() override { m_GroundEffectConfig = {}; }

private:
    void OnLifeStart() override;
    void OnEvent(const base::ObjectRef& sender, Com::Event::EventParam& param) override;

    ClientLogic::DBCList m_GroundEffectConfig; // by kind of ground; the first one serves for all others
};

} // namespace Engine
