#pragma once

#include "media/sound/MediaManager.h"
#include "world/scene/SceneObject.h"
#include "world/scene/TriggerBase.h"

/// Sends text events.
class ScriptTrigger final : public TriggerBase {
public:
    float delayTime = 0;
    std::vector<std::string> SendMessage;

    /// One firing.
    void DoScript();

    template<class V>
    void Fields(V& v) {
        TriggerBase::Fields(v);
        v("delayTime", delayTime);
        v("SendMessage", SendMessage);
    }

private:
    void OnTrigger() override;
    void OnTriggerMessageEnter(engine::Collider& collider) override;
};

/// Changes the music, or plays a sound where the camera looks.
class SoundTrigger final : public TriggerBase {
public:
    int SoundId = 0;
    SOUND_TYPE soundType = SOUND_TYPE::MUSIC;
    float DelayTime = 0;
    float Volume = 0.8f;

    template<class V>
    void Fields(V& v) {
        TriggerBase::Fields(v);
        v("SoundId", SoundId);
        v("soundType", soundType);
        v("DelayTime", DelayTime);
        v("Volume", Volume);
    }

private:
    void OnTrigger() override;
    void Play();
};

/// A scene object with a volume, which notices the bodies whose tags contain one of its own.
class SceneTrigger : public SceneObject {
public:
    std::vector<std::string> checkTag;
    base::Delegate<void(engine::Node&)> OnTrigged;

    template<class V>
    void Fields(V& v) {
        SceneObject::Fields(v);
        v("checkTag", checkTag);
    }

protected:
    virtual void OnEnter(engine::Collider& /*collider*/) {}
    virtual void OnExit(engine::Collider& /*collider*/) {}

private:
    bool Notices(const engine::Collider& collider) const;
    void OnTriggerEnter(engine::Collider& other) final {
        if (Notices(other)) OnEnter(other);
    }
    void OnTriggerExit(engine::Collider& other) final {
        if (Notices(other)) OnExit(other);
    }
};

/// Sends its text events at the first entry, and not again until it is reset.
class SceneSimpleOnceTrigger final : public SceneTrigger {
public:
    std::vector<std::string> TriggerMessage;

    template<class V>
    void Fields(V& v) {
        SceneTrigger::Fields(v);
        v("TriggerMessage", TriggerMessage);
    }

private:
    void OnEnter(engine::Collider& collider) override;
    void OnReset() override { isTrigged = false; }

    bool isTrigged = false;
};
