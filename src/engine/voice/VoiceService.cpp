/*
 * Holds what the voice services share: the network check, recordings made of silence, and the
 * outbox for later calls. Silence and LengthOf convert by the same rate, so a length survives
 * being written and read.
 */
#include "engine/voice/VoiceService.h"

#include "base/Clock.h"
#include "base/Log.h"
#include "engine/device/Application.h"

namespace engine::voice {

namespace {
constexpr std::int64_t BytesPerMillisecond = 2, LongestRecording = 60'000;
}

bool IsOnline() { return Application::Get().reachability != Reachability::None; }

std::string Silence(std::int64_t milliseconds) {
    // A negative time gives no bytes, and 70,000 ms are cut to 60,000, which makes 120,000 bytes.
    return std::string(
        static_cast<std::size_t>(std::clamp<std::int64_t>(milliseconds, 0, LongestRecording) * BytesPerMillisecond),
        '\0');
}

std::optional<std::int64_t> LengthOf(const base::Path& recording) {
    std::error_code error;
    const auto bytes = std::filesystem::file_size(recording, error);
    if (error) return {};
    return static_cast<std::int64_t>(bytes) / BytesPerMillisecond;
}

void Outbox::Play(std::int64_t milliseconds, Call atEnd) {
    end_ = base::Clock::SteadyMilliseconds() + milliseconds;
    atEnd_ = std::move(atEnd);
}

void Outbox::Deliver() {
    if (atEnd_ && base::Clock::SteadyMilliseconds() >= end_) Post(std::exchange(atEnd_, nullptr));
    // The list is emptied first, so what a call posts waits for the next Deliver.
    for (const Call& call : std::exchange(calls_, {})) base::Guard("voice service", call);
}

} // namespace engine::voice
