/*
 * Plays the avatar's voice lines one at a time, from a point that follows its mouth. Play looks up
 * the sound for a kind of voice in m_Voice, and OnCatachBody gives m_VoiceTrans the node that the
 * player follows.
 */
#include "presentation/avatar/AvatarVoice.h"

#include "common/framework/Man.h"
#include "media/sound/MediaManager.h"
#include "media/sound/SoundPlayer.h"
#include "presentation/objects/PrefabInstance.h"
#include "world/body/RoleModelInfo.h"

namespace Engine {

void AvatarVoice::Play(int voiceType) {
    const auto* line = std::ranges::find(m_Voice, voiceType, &ClientLogic::DBCKeyValue::KeyInt);
    // A kind without an entry lets the present line go on, while an entry with sound 0 silences
    // it.
    if (line == m_Voice.end()) return;
    StopVoice();
    if (line->IntValue == 0) return;
    SoundPlayer* player = nullptr;
    base::Deref(Man::Media()).CreateSimpleSoundPlayer(player, SOUND_TYPE::VOICE, line->IntValue, 1, false, true, true);
    player_ = player;
    if (!player) return;
    player_->SetFollowParent(&m_VoiceTrans);
    m_CurrentPlayVoice = voiceType;
    player_->PlayByPlayID(line->IntValue);
}

void AvatarVoice::StopVoice() {
    if (const auto player = std::exchange(player_, nullptr)) player->Stop();
    m_CurrentPlayVoice = 0;
}

void AvatarVoice::OnCatachBody(PrefabInstance& body) {
    const RoleModelInfo* model = body.OldModelInfo();
    engine::Node* mouth = model ? model->effectPoints.Get(CHILD_EFFECT_POINT::MOUTH).Get() : nullptr;
    // A body without model info or a mouth point speaks from its root node.
    m_VoiceTrans.SetTrans(mouth ? mouth : body.Trans());
}

void AvatarVoice::Clear() {
    StopVoice();
    m_Voice = {};
    m_VoiceTrans.Abandon();
}

} // namespace Engine
