/*
 * Lets lightning strike at random places from the row, first after an optional delay and then, if
 * the row loops, at a fixed interval. One timer field serves both waits, so OnEnded has a single
 * timer to stop.
 */
#include "world/magic/areas/MagicWeatherLighting.h"

#include "base/Random.h"
#include "media/effects/EffectObject.h"

using OnTimer = Utils::Timer::OnTimer;

void MagicWeatherLighting::OnBorn() {
    if (_data->delayTime <= 0) return DoFirstLighting();
    timer = Utils::DelayTimer::Create(_data->delayTime, OnTimer::ThisLife(this, &MagicWeatherLighting::OnDelayEnd));
}

void MagicWeatherLighting::DoFirstLighting() {
    DoLighting();
    if (_data->isLoop)
        timer = Utils::IntervalTimer::Create(_data->lightingLoopTime,
                                             OnTimer::ThisLife(this, &MagicWeatherLighting::OnLoopTrigger));
}

void MagicWeatherLighting::DoLighting() {
    // The shortest list sets the limit: with 3 effects, 3 positions and 2 angles, only places 0
    // and 1 are drawn.
    const std::size_t places = std::min({_data->lightEffectID.size(), _data->pos.size(), _data->angle.size()});
    if (places == 0) return;
    const int place = base::Random::Range(0, static_cast<int>(places));
    const Vec3 pos(base::At(_data->pos, place));
    lastStrike.Creat(base::At(_data->lightEffectID, place), pos, Vec3(base::At(_data->angle, place)));
    DoShake(place, pos);
}

void MagicWeatherLighting::OnEnded(bool fade) {
    if (timer) std::exchange(timer, nullptr)->Cleanup();
    // On a fading end, a strike that does not loop is left to play out.
    if (!fade || (lastStrike.Get() && lastStrike.Get()->IsLoop())) lastStrike.End(fade);
    lastStrike = {};
}
