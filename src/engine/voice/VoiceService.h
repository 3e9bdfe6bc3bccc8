#pragma once

// The three voice services of a device. Without a microphone or their servers they work among themselves: a recording
// is silence of its length, and what is uploaded or sent stays in the process. They fail as the real ones do before
// their start and without a network. Tests read what was sent and set, and play the other users.

#include "base/Files.h"

#include <cstdint>
#include <functional>
#include <optional>
#include <vector>

namespace engine {

enum class VoiceResult {
    Success = 0,
    NotStarted = 1,
    NotLoggedIn = 2,
    InvalidArgument = 3,
    NoNetwork = 4,
    NotFound = 5
};

namespace voice {

bool IsOnline();

/// The bytes of a recording.
std::string Silence(std::int64_t milliseconds);
/// Nothing for a file that can't be read.
std::optional<std::int64_t> LengthOf(const base::Path& recording);

/// What a service has to tell later, never inside the call that caused it.
class Outbox {
public:
    using Call = std::function<void()>;

    void Post(Call call) { calls_.push_back(std::move(call)); }
    /// One at a time: it takes the place of the one before, which then never ends.
    void Play(std::int64_t milliseconds, Call atEnd);
    /// False when nothing was playing.
    bool StopPlaying() { return std::exchange(atEnd_, nullptr) != nullptr; }
    void Deliver();

private:
    std::vector<Call> calls_;
    Call atEnd_;
    std::int64_t end_ = 0;
};

} // namespace voice

} // namespace engine
