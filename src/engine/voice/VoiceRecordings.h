/*
 * Ties voice message calls to delegates that hear of the outcome later. A call reads the settings
 * of that moment, so mode and appId must be set before ApplyMessageKey, and the microphone opened
 * before StartRecording. The delegates are looked up at delivery, so one bound after the call is
 * still told.
 */
#pragma once

#include "base/Delegate.h"
#include "base/Enums.h"
#include "engine/voice/VoiceService.h"

#include <map>

namespace engine {

// Each name carries its own number, so an entry can be added without shifting the others.
#define ENGINE_VOICE_COMPLETIONS(X)                                                                                    \
    X(KeyApplied, 7)                                                                                                   \
    X(KeyTimedOut, 8) X(UploadDone, 11) X(UploadFailed, 12) X(DownloadDone, 13) X(DownloadFailed, 14)                  \
        X(SpeechRecognized, 15) X(SpeechFailed, 16) X(PlayDone, 21) X(PlayFailed, 22)
BASE_ENUM(VoiceCompletion, int, ENGINE_VOICE_COMPLETIONS)

/// The service for voice messages: records into a file, keeps uploads under an id, fetches and plays them. Its
/// completions come during Poll. Time-outs are milliseconds.
class VoiceRecordings {
public:
    // ApplyMessageKey succeeds just in Messages, which isn't the default.
    enum class Mode { RealTime = 0, Messages = 1 };
    struct Settings {
        std::string server, appId, appKey, openId;
        Mode mode = Mode::RealTime;
        bool isLogged = false, isMicrophoneOpen = false, isLoudspeakerOn = false;
        int speakerVolume = 100, microphoneVolume = 100;
    };
    // Both stay 0 for a file that can't be read.
    struct FileParam {
        int bytes = 0;
        float seconds = 0;
    };
    using Text = const std::string&;

    static VoiceRecordings& Get();
    // The end of a playing file is noticed here as well, so onPlay comes no earlier than the first
    // Poll after it.
    void Poll() { outbox_.Deliver(); }

    /// Nothing is transferred without the key.
    void ApplyMessageKey(int timeout);
    void StartRecording(const base::Path& path);
    void StopRecording();
    FileParam GetFileParam(const base::Path& path) const;
    void UploadRecordedFile(const base::Path& path, int timeout);
    void DownloadRecordedFile(Text fileId, const base::Path& path, int timeout);
    void PlayRecordedFile(const base::Path& path);
    // onPlay isn't called for a file that was stopped.
    void StopPlayFile() { outbox_.StopPlaying(); }
    /// Silence comes to no words.
    void SpeechToText(Text fileId, int language, int timeout);

    Settings settings;
    base::Delegate<void(VoiceCompletion)> onApplyMessageKey;
    // A failed upload has an empty fileId, while a failed download names the one that was asked
    // for.
    base::Delegate<void(VoiceCompletion, Text path, Text fileId)> onUpload, onDownload;
    base::Delegate<void(VoiceCompletion, Text path)> onPlay;
    base::Delegate<void(VoiceCompletion, Text fileId, Text words)> onSpeechToText;

private:
    // The network is asked anew for every transfer; the key survives its loss.
    bool CanTransfer() const { return hasKey_ && voice::IsOnline(); }

    voice::Outbox outbox_;
    bool hasKey_ = false;
    base::Path recording_; // empty between recordings
    std::int64_t recordingStart_ = 0;
    std::map<std::string, std::string> uploads_;
};

} // namespace engine
