#pragma once

#include "common/objects/Singleton.h"
#include "engine/voice/VoiceMessaging.h"

/// Listens to the messaging service, and tells the scripts of the texts and gifts of a room and of how many are in it.
class VoiceLiveMessageManager final : public Common::Singleton<VoiceLiveMessageManager>,
                                      public base::Tracked,
                                      public engine::MessagingListener {
public:
    void Init() { engine::VoiceMessaging::Get().SetListener(this); }

    base::Life Life() const override { return Tracked::Life(); }
    void OnRecvMessage(const engine::InstantMessage& message) override;
    void OnGetRoomMemberCount(engine::VoiceResult errorcode, Text strRoomID, std::uint32_t count) override;
};
