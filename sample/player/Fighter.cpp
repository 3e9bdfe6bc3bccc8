/*
 * Plays the current role through the widgets on the screen, with one decision per Step. Step goes
 * down a fixed list: closing the result, skipping a story, answering a prompt, going on with a
 * talk, the rune, and at last Fight, which walks, aims or strikes. A tap through Fighter::Tap
 * holds Step back for a moment, while steering is renewed from call to call. Explore keeps its
 * goals between steps and, like the rune, ties them to the role's life.
 */
#include "sample/player/Fighter.h"

#include "common/framework/Man.h"
#include "engine/canvas/Widgets.h"
#include "engine/core/Time.h"
#include "engine/navigation/NavGraph.h"
#include "world/roles/FightTools.h"
#include "world/roles/RoleDataElement.h"
#include "world/roles/RoleManager.h"
#include "world/skills/RoleSkill.h"
#include "world/story/StoryManager.h"

namespace sample {

using base::Vec2;
using base::Vec3;

namespace {

constexpr float Reach = 5, Pause = 0.15f;

/// An enemy whom nothing can harm counts only when there is nobody else.
const Role* ClosestEnemy(const Role& self) {
    std::pair<bool, float> least;
    const Role* closest = nullptr;
    for (const auto& role : Man::Roles()->Roles()) {
        if (!role->IsTargetAvailable() || self.IsFriendly(*role)) continue;
        // Pairs compare the flag first, and false is less than true: an enemy that can be harmed
        // at a gap of 40 wins over an invincible one at 1.
        const std::pair gap{FightTools::IsInvincible(*role), GroundGap(self.Position(), *role)};
        // least begins as false and 0, which no gap is below, so the first enemy is taken without
        // a comparison.
        if (!closest || gap < least) least = gap, closest = role.Get();
    }
    return closest;
}

/// The corners of the way there.
std::vector<Vec3> Way(Vec3 from, Vec3 to) {
    std::vector<Vec3> corners;
    if (auto* ground = engine::NavGraph::Active())
        ground->FindPath(from, to, engine::NavGraph::End::SnapToCell, false, corners);
    return corners;
}

float Length(const std::vector<Vec3>& way) {
    float length = 0;
    for (std::size_t i = 1; i < way.size(); ++i) length += Distance(way[i - 1], way[i]);
    return length;
}

/// The farthest last.
std::vector<Vec3> PlacesAround(Vec3 start) {
    // Takes the centre of one cell in four each way: on 10 by 10 cells these are 0.5, 4.5 and 8.5
    // on both axes. Each walkable one costs a path search, so a smaller step makes this much
    // slower.
    constexpr int Apart = 4;
    const auto* ground = engine::NavGraph::Active();
    std::vector<std::pair<float, Vec3>> places;
    for (int z = 0; ground && z < std::ssize(ground->rows); z += Apart)
        for (int x = 0; x < std::ssize(ground->rows.front()); x += Apart)
            if (const Vec3 place(x + 0.5f, 0, z + 0.5f); ground->IsWalkable(place))
                places.emplace_back(Length(Way(start, place)), place);
    // Sorted by the length of the walk, not the straight gap. An empty way counts as 0 and comes
    // first, so Explore, which takes from the back, gets to it last.
    std::ranges::stable_sort(places, {}, &std::pair<float, Vec3>::first);
    std::vector<Vec3> sorted;
    for (const auto& [length, place] : places) sorted.push_back(place);
    return sorted;
}

} // namespace

void Fighter::Step(Hands& hands) {
    const Role* self = Man::Roles()->Current();
    if (!self) return hands.ReleaseStick(); // the next map's stick knows nothing of a thumb that is down already
    if (engine::Time::UnscaledNow() < nextAct_ || (habits.leaves && Tap(hands, "ResultPanel/Close"))) return;
    if (Man::Story()->IsRuning()) {
        hands.ReleaseStick(); // the story hides it, and it knows nothing of the thumb afterwards
        if (habits.skipsStories) Tap(hands, "StoryPanel/Skip");
        return;
    }
    if (!habits.fights || self->IsDead()) return hands.ReleaseStick();
    if (const engine::Node* prompt = Hands::See("QtePanel/Prompt"))
        return Answer(hands, prompt->Get<engine::Text>()->GetText());
    if (Tap(hands, "TalkPanel/Next")) return;
    // The life is noted only after a tap that worked. Otherwise the step goes on to Fight, and the
    // rune is tried again in a later one.
    if (runeFor_ != self->Life() && ClosestEnemy(*self) && Tap(hands, "HudPanel/Rune"))
        runeFor_ = self->Life();
    else
        Fight(hands, *self);
}

void Fighter::Answer(Hands& hands, const std::string& prompt) {
    static const std::map<std::string, Vec2> swipes = {
        {"Swipe left", {-1, 0}}, {"Swipe right", {1, 0}}, {"Swipe up", {0, 1}}, {"Swipe down", {0, -1}}};
    hands.ReleaseStick();
    // A swipe needs the exact text, a tap just the beginning. Any other prompt only lets go of the
    // stick.
    if (swipes.contains(prompt)) hands.Swipe(swipes.at(prompt));
    if (prompt.starts_with("Tap")) Tap(hands, "QtePanel/Prompt");
}

void Fighter::Fight(Hands& hands, const Role& self) {
    const Vec3 place = self.Position();
    const Role* enemy = ClosestEnemy(self);
    const auto* ground = engine::NavGraph::Active();
    if (!enemy || GroundGap(place, *enemy) > Reach || (ground && !ground->IsStraight(place, enemy->Position()))) {
        const Vec3 goal = enemy ? enemy->Position() : Explore(self);
        const auto way = Way(place, goal);
        // Corners within 0.5 would give hardly any direction, so they are skipped. If none is
        // farther, the role heads straight for the goal.
        const auto corner =
            std::ranges::find_if(way, [&](Vec3 point) { return Horizontal(point - place).Length() > 0.5f; });
        return hands.Steer((corner == way.end() ? goal : *corner) - place);
    }

    const ITargetable* struck = self.Data().CurrentSkillTarget.Get();
    if (struck && FightTools::IsInvincible(*struck) && !FightTools::IsInvincible(*enemy)) {
        hands.Steer(enemy->Position() - place); // else each blow goes where the last one went
        // Goes to hands directly, because Fighter::Tap would release the stick that has just been
        // aimed.
        return void(hands.Tap("HudPanel/Attack"));
    }
    const RoleSkill& skills = *self.Skill();
    // Skills wait for a gap under 2; from there up to Reach the plain attack is used.
    const bool isClose = GroundGap(place, *enemy) < 2;
    for (int pos = RoleSkill::FirstNormalPos; isClose && pos < RoleSkill::FirstNormalPos + 3; ++pos)
        if (skills.IsSpellAvalible(skills.GetCurrentSkillIDByIndex(pos)))
            return void(Tap(hands, "HudPanel/Skill" + std::to_string(pos)));
    Tap(hands, "HudPanel/Attack");
}

Vec3 Fighter::Explore(const Role& self) {
    constexpr float Patience = 3.1f; // before a closed door, say
    const float now = engine::Time::UnscaledNow();
    const bool isNew = explorer_ != self.Life();
    // The goal at the back is dropped once it is reached or Patience has run out. A new life
    // replaces the whole list.
    if (isNew || now > givesUpAt_ || gap_ < 1) {
        if (!isNew && !unseen_.empty()) unseen_.pop_back();
        // A dungeon leads away from its entrance.
        if (isNew || unseen_.empty()) unseen_ = PlacesAround(self.Position());
        explorer_ = self.Life();
        // Lets the first measurement of a new goal count as progress, which starts its patience.
        // An old gap under 1 would drop the goal at the next call.
        gap_ = std::numeric_limits<float>::max();
    }
    if (unseen_.empty()) return self.Position();
    // Only a gain of more than 0.5 renews the patience: after 20, a gap of 19.6 changes nothing,
    // while 19.4 is noted and grants another 3.1.
    if (const float gap = Length(Way(self.Position(), unseen_.back())); gap < gap_ - 0.5f) {
        gap_ = gap;
        givesUpAt_ = now + Patience;
    }
    return unseen_.back();
}

bool Fighter::Tap(Hands& hands, std::string_view widget) {
    // A failed tap changes nothing, so the caller can go on to its next choice.
    if (!hands.Tap(widget)) return false;
    hands.ReleaseStick();
    nextAct_ = engine::Time::UnscaledNow() + Pause;
    return true;
}

} // namespace sample
