/*
 * Links the client with native classes in both directions. Calls going out are recorded and
 * answered by functions set beforehand; messages coming in are queued and handed to nodes at the
 * Deliver stage. The mutex covers the message queue alone, so messages may be sent while another
 * thread delivers.
 */
#include "engine/device/NativeBridge.h"

#include "base/Log.h"
#include "base/Statics.h"
#include "engine/core/Frame.h"
#include "engine/core/Node.h"

namespace engine {

// The read is recorded as a call without arguments. Field "current" of class "Player" gives an
// object named "Player.current", under which its own calls are recorded and answered.
NativeObject NativeObject::StaticObject(const std::string& field) const {
    Invoke(field, {});
    return NativeObject(className_ + "." + field);
}

NativeObject NativeObject::New(const base::VariantList& arguments) const {
    // An answer set for "new" runs, but its result is dropped.
    Invoke("new", arguments);
    return *this;
}

base::Variant NativeObject::Invoke(const std::string& method, base::VariantList arguments) const {
    NativeBridge& bridge = NativeBridge::Get();
    constexpr std::size_t MaxCalls = 1000;
    // At 1000 calls the oldest 500 go, so the record stays bounded and keeps the latest.
    if (bridge.calls_.size() == MaxCalls)
        bridge.calls_.erase(bridge.calls_.begin(), bridge.calls_.begin() + MaxCalls / 2);
    bridge.calls_.push_back({className_, method, arguments});
    const auto found = bridge.answers_.find({className_, method});
    if (found == bridge.answers_.end()) return {};
    const NativeBridge::Answer answer = found->second; // it may replace itself
    return answer(arguments);
}

NativeBridge& NativeBridge::Get() {
    static base::StaticSlot<NativeBridge, base::ResetStage::Engine> slot;
    return slot.Get();
}

NativeBridge::NativeBridge() { Frame::Join(FrameStage::Deliver, {this, &NativeBridge::Deliver}); }

void NativeBridge::SetAnswer(const std::string& className, const std::string& method, Answer answer) {
    answers_[{className, method}] = std::move(answer);
}

void NativeBridge::SendMessage(std::string node, std::string operation, std::string text) {
    std::lock_guard lock(mutex_);
    messages_.push_back({std::move(node), std::move(operation), std::move(text)});
}

void NativeBridge::Deliver() {
    std::vector<Message> messages;
    {
        // Receivers run after the lock is released, so they can send messages themselves; those
        // wait for the next delivery.
        std::lock_guard lock(mutex_);
        messages.swap(messages_);
    }
    for (const Message& message : messages) {
        Node* node = Node::Find(message.node);
        if (!node || node->Call(message.operation, {message.text}) == 0)
            base::Log::Warning("nobody takes the message " + message.operation + " for " + message.node);
    }
}

} // namespace engine
