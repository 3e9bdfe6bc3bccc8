#include "sample/player/Fighter.h"

#include "common/framework/Man.h"
#include "engine/canvas/Widgets.h"
#include "engine/core/Time.h"
#include "world/battle/Ground.h"
#include "world/roles/RoleManager.h"
#include "world/skills/RoleSkill.h"
#include "world/story/StoryManager.h"

namespace sample {

using base::Vec2;
using base::Vec3;

namespace {

constexpr float Reach = 5, Pause = 0.15f;

const Role* ClosestEnemy(const Role& self) {
    const Role* closest = nullptr;
    for (const auto& role : Man::Roles()->Roles())
        if (role->IsTargetAvailable() && !self.IsFriendly(*role) &&
            (!closest || GroundGap(self.Position(), *role) < GroundGap(self.Position(), *closest)))
            closest = role.Get();
    return closest;
}

/// Out of the entrance, to the door, and through it to the throne.
Vec3 NextPlace(Vec3 from) {
    if (from.z < 9) return {6, 0, 11};
    return from.z < 21 && std::abs(from.x - 10) > 0.7f ? Vec3{10, 0, 20} : Vec3{10, 0, 34};
}

} // namespace

void Fighter::Step(Hands& hands) {
    const Role* self = Man::Roles()->Current();
    if (!self) return hands.ReleaseStick(); // the next map's stick knows nothing of a thumb that is down already
    if (engine::Time::UnscaledNow() < nextAct_ || Tap(hands, "ResultPanel/Close")) return;
    if (Man::Story()->IsRuning()) {
        if (habits.skipsStories) Tap(hands, "StoryPanel/Skip");
        return;
    }
    if (!habits.fights || self->IsDead()) return hands.ReleaseStick();
    if (const engine::Node* prompt = Hands::See("QtePanel/Prompt"))
        return Answer(hands, prompt->Get<engine::Text>()->GetText());
    if (Tap(hands, "TalkPanel/Next")) return;
    if (runeFor_ != self->Life() && ClosestEnemy(*self) && Tap(hands, "HudPanel/Rune"))
        runeFor_ = self->Life();
    else
        Fight(hands, *self);
}

void Fighter::Answer(Hands& hands, const std::string& prompt) {
    static const std::map<std::string, Vec2> swipes = {
        {"Swipe left", {-1, 0}}, {"Swipe right", {1, 0}}, {"Swipe up", {0, 1}}, {"Swipe down", {0, -1}}};
    hands.ReleaseStick();
    if (swipes.contains(prompt)) hands.Swipe(swipes.at(prompt));
    if (prompt.starts_with("Tap")) Tap(hands, "QtePanel/Prompt");
}

void Fighter::Fight(Hands& hands, const Role& self) {
    const Vec3 place = self.Position();
    const Role* enemy = ClosestEnemy(self);
    if (!enemy || GroundGap(place, *enemy) > Reach)
        return hands.Steer((enemy && place.z >= 9 ? enemy->Position() : NextPlace(place)) - place);

    const RoleSkill& skills = *self.Skill();
    const bool isClose = GroundGap(place, *enemy) < 2;
    for (int pos = RoleSkill::FirstNormalPos; isClose && pos < RoleSkill::FirstNormalPos + 3; ++pos)
        if (skills.IsSpellAvalible(skills.GetCurrentSkillIDByIndex(pos)))
            return void(Tap(hands, "HudPanel/Skill" + std::to_string(pos)));
    Tap(hands, "HudPanel/Attack");
}

bool Fighter::Tap(Hands& hands, std::string_view widget) {
    if (!hands.Tap(widget)) return false;
    hands.ReleaseStick();
    nextAct_ = engine::Time::UnscaledNow() + Pause;
    return true;
}

} // namespace sample
