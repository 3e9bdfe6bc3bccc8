/*
 * Keeps the runes that a role knows, the offer drawn from them and the energy that drives both.
 * When UpdateEnergy fills the energy up, SelectFuWenFromPool draws an offer. UseFuWen then puts
 * the skill of an offered rune into slot 0, pays for it and empties the offer. The offer changes
 * through SetCurrentFuWen, which tells the listeners, except in OnSpwan, which empties it
 * silently.
 */
#include "world/roles/MonsterFuWen.h"

#include "base/Random.h"
#include "world/roles/Role.h"
#include "world/skills/RoleSkill.h"
#include "world/skills/RoleSkillInstance.h"
#include "world/skills/SkillConfig.h"

void MonsterFuWen::AddFuWen(int id) {
    if (const auto& row = SkillConfig::Instance().GetFuWenData2(id))
        fuWenData.TryAdd(id, std::make_shared<ClientFuWenData>(ClientFuWenData{.id = id, .level = 1, .data = row}));
}

MonsterFuWen::Rune MonsterFuWen::GetFuWenData(int id) const {
    const Rune* rune = fuWenData.Find(id);
    return rune ? *rune : nullptr;
}

void MonsterFuWen::SetCurrentFuWen(std::vector<int> current, bool reachMaxTime) {
    currentFuWen = std::move(current);
    currentFuWenData.clear();
    // An unknown id adds a null here, so that both lists keep the same length and indices.
    for (const int id : currentFuWen) currentFuWenData.push_back(GetFuWenData(id));
    _Role->OnEvent(EventNotify::FuWenUseUpdate, {.ObjectParam = base::ObjectRef(this), .BoolParam = reachMaxTime});
}

void MonsterFuWen::SelectFuWenFromPool(int selectCount) {
    std::vector<int> pool, drawn;
    for (const auto& [id, rune] : fuWenData) pool.push_back(id);
    // With 2 known runes and 3 wanted, both are offered. The loop below therefore starts with more
    // runes than it has to draw.
    if (selectCount >= std::ssize(pool)) return SetCurrentFuWen(std::move(pool), false);
    while (std::ssize(drawn) < selectCount) {
        const auto pick = pool.begin() + base::Random::Range(0, static_cast<int>(pool.size()));
        drawn.push_back(*pick);
        // Taking the pick out of the pool keeps a rune from being offered twice.
        pool.erase(pick);
    }
    SetCurrentFuWen(std::move(drawn), false);
}

bool MonsterFuWen::SetCurrentUse(int id) {
    if (!fuWenData.Contains(id)) throw base::InvalidOperation("the role has no such rune");
    SetCurrentFuWen({}, false);
    return true;
}

bool MonsterFuWen::UseFuWen(int id) {
    const Rune rune = GetFuWenData(id);
    RoleSkill* skill = _Role->Skill();
    if (!rune || !skill || std::ranges::find(currentFuWen, id) == currentFuWen.end() || energy < rune->data->cost)
        return false;
    RoleSkillInstance* instance = skill->ReplaceNormalSkill(0, *rune, true);
    if (!instance) return false;
    const auto onCast = base::Delegate<void(RoleSkillInstance&)>::ThisLife(this, &MonsterFuWen::RemoveSkill);
    instance->OnSpellStart.Remove(onCast); // the slot may have held this skill already
    instance->OnSpellStart.Add(onCast);
    UpdateEnergy(-rune->data->cost);
    SetCurrentFuWen({}, false);
    return true;
}

void MonsterFuWen::RemoveSkill(RoleSkillInstance&) { _Role->Skill()->RemoveNormalSkill(0); }

void MonsterFuWen::UpdateEnergy(int count) {
    const int old = energy;
    energy = std::max(0, std::min(old + count, MaxEnergyCount));
    // Only the step up to the maximum draws an offer. With a maximum of 100, adding 30 to 90 gives
    // 100, draws, and reports a change of 10; adding more then does nothing.
    if (energy == MaxEnergyCount && old < MaxEnergyCount) SelectFuWenFromPool(OfferSize);
    if (energy != old)
        _Role->OnEvent(EventNotify::FuWenEnergyUpdate,
                       {.IntParam = energy, .IntParam2 = energy - old, .IntParam3 = MaxEnergyCount});
}

void MonsterFuWen::SetEnergyProgress(float progress) {
    SetEnergy(base::RoundToInt(static_cast<float>(MaxEnergyCount) * progress));
}

void MonsterFuWen::OnSpwan() {
    // The known runes stay, since OnRelease is what clears them.
    currentFuWen.clear();
    currentFuWenData.clear();
    energy = 0;
    MaxEnergyCount = UsualMaxEnergy;
}
