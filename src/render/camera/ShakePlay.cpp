/*
 * Plays a list of timed camera shakes. Init fills playData and starts the clock, SetTime moves the
 * clock and has Update start the rows that are due, and End stops those that would run on. The
 * flag isStartPlay keeps a row from starting twice in one pass.
 */
#include "render/camera/ShakePlay.h"

#include "engine/core/Node.h"
#include "render/camera/CamShake.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "render/camera/ShakeConfig.h"

void ShakePlay::Init(int playID, float _length, bool _loop) {
    playData.clear();
    const ShakePlayConfig::Rows* rows = ShakePlayConfig::Instance().GetData(playID);
    if (!rows) return;
    clock_.Start(_length, _loop);
    for (const auto& row : *rows)
        if (row) playData.push_back({row});
}

void ShakePlay::SetTime(float t, bool autoLoop) {
    if (!autoLoop) return clock_.SetNow(t);
    const auto playDue = [this] {
        if (IsEffective()) Update();
    };
    clock_.Advance(t, playDue, [this] { LoopEnd(); });
}

void ShakePlay::LoopEnd() {
    // A row with time 0 shakes on from the earlier pass. Starting it anew would overwrite shakeID,
    // and End could no longer stop the first shake.
    for (PlayData& entry : playData)
        if (entry.logicData->time > 0) entry.isStartPlay = false;
}

void ShakePlay::Update() {
    for (PlayData& entry : playData) {
        const ShakePlayData& row = *entry.logicData;
        if (entry.isStartPlay || row.startTime > clock_.Now()) continue;
        // Set even without a current camera, so a shake missed that way isn't started late.
        entry.isStartPlay = true;
        const base::Vec3 from = shakeSource && row.disFade ? shakeSource->Position() : base::Vec3();
        if (auto* camera = CamerasManager::Current())
            entry.shakeID = camera->Shake().StartShake(row.range, from, row.time, row.randomStrength, row.fadeIn);
    }
}

void ShakePlay::End() {
    constexpr float FadeTime = 0.1f;
    if (auto* camera = CamerasManager::Current())
        for (const PlayData& entry : playData)
            if (entry.logicData->endDestroy || entry.logicData->time == 0)
                camera->Shake().StopShake(entry.shakeID, FadeTime);
    playData.clear();
}
