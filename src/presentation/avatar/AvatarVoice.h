#pragma once

#include "logic/config/ConfigTable.h"
#include "presentation/avatar/AvatarLogicComponent.h"
#include "presentation/objects/TransContainer.h"

class SoundPlayer;

namespace Engine {

/// Speaks the lines of the row's "Voice" list at the body's mouth, one at a time.
class AvatarVoice final : public AvatarLogicComponent {
public:
    /// A type that the row doesn't have leaves the present line alone.
    void Play(int voiceType);
    void Stop() { StopVoice(); }
    void StopVoice();
    /// Also after the line has ended by itself; 0 for none.
    int CurrentVoiceType() const { return m_CurrentPlayVoice; }

    void OnCatachBody(PrefabInstance& body) override;
    void OnSetLoacalRow(const ClientLogic::RowPtr& row) override { m_Voice = row->GetDBCList("Voice"); }
    void Clear() override;

private:
    ClientLogic::DBCList m_Voice;
    base::Ref<SoundPlayer> player_;
    int m_CurrentPlayVoice = 0;
    TransContainer m_VoiceTrans;
};

} // namespace Engine
