/*
 * Steers thrown effects to their places and keeps the pools that they turn into. Each entry is
 * first in flight and then, if there is a pool to show, lies there until its time has run out.
 * Update steps every entry and erases those for which Step gives false, while TargetsOf looks at
 * landed entries alone.
 */
#include "world/content/skills/LobbedPools.h"

#include "media/effects/EffectManager.h"
#include "world/content/skills/Visuals.h"
#include "world/roles/Role.h"
#include "world/targeting/TargetCollector.h"

void LobbedPools::Throw(int bomb, base::Vec3 place, float horizontalSpeed, float gravity, int warning) {
    engine::Node* node = NodeOfEffect(bomb);
    // No entry is made in this case, so nothing else here would end the warning.
    if (!node) return EndEffect(warning);
    bombs_.push_back({place, bomb, warning,
                      std::make_unique<CastGravityMove>(node, node->Position(), place, horizontalSpeed, gravity)});
}

void LobbedPools::Update(float seconds, const Looks& looks) {
    for (auto bomb = bombs_.begin(); bomb != bombs_.end();)
        bomb = Step(*bomb, seconds, looks) ? bomb + 1 : bombs_.erase(bomb);
}

bool LobbedPools::Step(Bomb& bomb, float seconds, const Looks& looks) {
    if (bomb.flight) {
        // The node of an effect that has ended serves others.
        if (!NodeOfEffect(bomb.effect)) bomb.flight->CustomMove = [](base::Vec3) {};
        bomb.flight->Update();
        if (!bomb.flight->IsFinished()) return true;
        bomb.flight.reset();
        EndEffect(bomb.effect);
        EndEffect(bomb.warning);
        if (looks.explosion != 0) ShowEffect(looks.explosion, bomb.place);
        if (looks.pool == 0) return false;
        bomb.effect = ShowEffect(looks.pool, bomb.place);
        // The countdown begins with the next Update: a duration of 3 in steps of 0.5 ends on the
        // sixth.
        bomb.timeLeft = looks.duration;
        return true;
    }
    if ((bomb.timeLeft -= seconds) > 0) return true;
    EndEffect(bomb.effect);
    return false;
}

TargetList LobbedPools::TargetsOf(const Role& role, float radius) const {
    // Asks whether one pool at least is near enough, so a target that stands in several is still
    // listed once.
    const auto isTouched = [&](const ITargetable& target) {
        return std::ranges::any_of(bombs_, [&](const Bomb& bomb) {
            return !bomb.flight && base::Distance(bomb.place, target.Position()) <= radius;
        });
    };
    TargetList touched;
    for (const auto& target : TargetCollector::Instance().Targets())
        if (target && target.Get() != &role && !role.IsFriendly(*target) && isTouched(*target))
            touched.push_back(target);
    return touched;
}

void LobbedPools::FadeAll() {
    for (const Bomb& bomb : std::exchange(bombs_, {})) {
        EndEffect(bomb.effect);
        EndEffect(bomb.warning);
    }
}
