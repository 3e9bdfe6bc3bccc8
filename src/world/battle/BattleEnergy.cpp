/*
 * Splits an amount of rune energy into balls, sends them to a role or character, and credits the
 * energy when they arrive. CreatRuneEnergyBall splits the amount and launches one magic object per
 * part; the arrival callback then calls the given handler or falls back on AddPlayerEnergy.
 */
#include "base/Random.h"
#include "common/framework/Man.h"
#include "presentation/characters/Character.h"
#include "script/host/UIEventManager.h"
#include "world/battle/Battle.h"
#include "world/magic/MagicObjectManager.h"
#include "world/magic/bullets/HomingBullets.h"
#include "world/roles/Role.h"
#include "world/skills/RoleClientFuWen.h"

using base::Vec3;

namespace {

/// The magic objects that carry rune energy, and what each is worth.
constexpr Battle::EnergyBall BallSizes[] = {{6202, 20}, {6201, 6}, {6200, 1}};

} // namespace

std::vector<Battle::EnergyBall> Battle::SplitEnergy(int amount, int maxBallAmount) {
    std::vector<EnergyBall> balls;
    int left = amount;
    bool isFull = false; // only the place for the rest is left
    for (const EnergyBall& size : BallSizes) {
        if (std::ssize(balls) >= maxBallAmount && &size != BallSizes) break;
        // An amount of 47 with room for 10 gives 20, 20, 6 and 1. With room for 3 it stops after
        // 20 and 20, as one place is left, and the remaining 7 go into the last ball.
        for (; left >= size.count && !isFull; left -= size.count) {
            balls.push_back(size);
            isFull = std::ssize(balls) + 1 == maxBallAmount;
        }
    }
    // The sizes run from large to small, so the first that fits is the largest: 7 left over takes
    // the object worth 6 but carries 7. The size of 1 makes sure that one is found.
    if (left >= 1)
        balls.push_back({std::ranges::find_if(BallSizes, [&](auto size) { return size.count <= left; })->id, left});
    return balls;
}

void Battle::CreatRuneEnergyBall(Vec3 bornPos, Vec3 footPos, const base::ObjectRef& target, int amount,
                                 int maxBallAmount, const EnergyHandle& handle, int type) const {
    if (!IsPVPBattle() || !CreatEnergy) return;
    for (const auto [id, count] : SplitEnergy(amount, maxBallAmount)) {
        // Each ball gets its own ground point, 4 to 6 units from footPos in a random level
        // direction.
        const Vec3 side = base::Quat::Euler(0, base::Random::Range(0.0f, 360.0f), 0) * Vec3::Forward;
        CreatSingleEnergyBall(bornPos, {}, footPos + side * base::Random::Range(4.0f, 6.0f), id, count, type, target,
                              handle);
    }
}

void Battle::AddPlayerEnergy(const TargetList& targets, int count, int type) {
    // Off server maps the energy is added here, to the first target alone, and without a living
    // player there the rune bar is not told either. On a server map only the event is raised.
    if (!IsPVPBattle()) {
        const Role* role = !targets.empty() && targets[0] ? targets[0]->OwnerRole() : nullptr;
        if (!role || role->IsDead() || !role->IsPlayer()) return;
        if (auto* runes = role->Ele<RoleClientFuWen>()) runes->UpdateEnergy(count);
    }
    Com::Manager::UIEventManager::Raise(Com::Define::UI_EVENT_TYPE::UI_EVENT_RUNE_BAR_UPDATE, type, count);
}

void Battle::CreatSingleEnergyBall(Vec3 bornPos, Vec3 bornAngle, Vec3 groundPos, int id, int count, int type,
                                   const base::ObjectRef& target, const EnergyHandle& handle) {
    Role* role = target.As<Role>();
    auto* character = target.As<Client::Character>();
    // A target that is neither role nor character gets no ball.
    MagicObject* ball =
        role || character ? Man::Magic()->CreatMagicObject(base::ObjectRef(), id, bornPos, bornAngle) : nullptr;
    if (!ball) return;
    ball->PD().SetVector3("groundPos", groundPos);
    // A role can be the target of any magic object, but a character only that of a
    // MagicRuneEnergy.
    if (role)
        ball->SetTarget(role, CentreOf(*role));
    else if (auto* energy = dynamic_cast<MagicRuneEnergy*>(ball))
        energy->SetCharacter(character, character->GetPosition(true));
    // Captured by value, because the ball arrives after this call has returned.
    ball->AddTargetHandle([=](MagicObject&, const EventMagicObjHandleTarget& event, const base::VariantList&) {
        handle ? handle(event.targets, count, type) : AddPlayerEnergy(event.targets, count, type);
    });
}
