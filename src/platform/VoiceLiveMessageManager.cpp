/*
 * Turns what the messaging service reports into UI events for the scripts. Texts and gifts share
 * one event, told apart by its first argument, while a member count has an event of its own.
 */
#include "platform/VoiceLiveMessageManager.h"

#include "base/Format.h"
#include "logic/support/Debug.h"
#include "script/host/UIEventManager.h"

using Com::Manager::UIEventManager;
using enum Com::Define::UI_EVENT_TYPE;

void VoiceLiveMessageManager::OnRecvMessage(const engine::InstantMessage& message) {
    constexpr int textKind = 1, giftKind = 2; // as the scripts tell them apart
    if (message.type == engine::InstantMessage::Type::Text) {
        ClientLogic::Debug::Log("OnRecvMessage text:", message.content, " send:", message.sender,
                                "recv:", message.receiver);
        UIEventManager::Raise(UI_EVENT_VOICE_LIVE_ROOM_RECEIVE_MSG, textKind, message.sender, message.content,
                              message.attachParam);
    } else if (message.type == engine::InstantMessage::Type::Gift) {
        // The gift is packed into one string: anchor 5, gift 7 and count 3 arrive as 5^7^3. The
        // nickname stands where a text has its content, and is empty when the message has no
        // giftSender.
        UIEventManager::Raise(UI_EVENT_VOICE_LIVE_ROOM_RECEIVE_MSG, giftKind, message.sender,
                              message.giftSender ? message.giftSender->nickName : std::string(),
                              base::Format("{0}^{1}^{2}", message.anchor, message.giftId, message.giftCount));
    }
}

void VoiceLiveMessageManager::OnGetRoomMemberCount(engine::VoiceResult, Text strRoomID, std::uint32_t count) {
    UIEventManager::Raise(UI_EVENT_VOICE_LIVE_ROOM_GET_MEMBER_NUM, strRoomID, count);
}
