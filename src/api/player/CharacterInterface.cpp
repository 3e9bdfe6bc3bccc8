/*
 * Lets scripts read and move characters and play actions or souls on them, each time starting from
 * a unique id. Logic data such as level and branch comes from the logic object behind a character,
 * while actions, souls and the position read come from its avatar. Nothing is kept between calls,
 * so an id whose character has gone is simply not found the next time.
 */
#include "api/player/PlayerFacades.h"
#include "presentation/avatar/AvatarSoul.h"

// Any character of the world, by its unique id. For one that isn't there nothing happens, and numbers are -1.

namespace LuaInterfaces::Facade {

namespace {

using Client::FindAvatar;

// The character is looked up first, and its logic object is touched only once that has succeeded.
int32_t GetBranch(uint32_t uniqueID) {
    return FindChar(uniqueID) ? Character::GetClientLogicObj(uniqueID)->GetBranch() : -1;
}
int32_t GetLevel(uint32_t uniqueID) { return FindChar(uniqueID) ? Character::GetLogicObj(uniqueID)->GetLevel() : -1; }
// The role exists for players only, so IsPlayer has to come before the static_cast, which checks
// nothing itself. Monsters give -1 like missing characters.
int32_t GetRace(uint32_t uniqueID) {
    const auto object = FindChar(uniqueID) ? Character::GetLogicObj(uniqueID) : nullptr;
    return object && object->IsPlayer() ? static_cast<const ClientPlayer&>(*object).GetRole() : -1;
}

void PlayAction(uint32_t uniqueID, int32_t actionID) {
    if (auto* avatar = FindAvatar(uniqueID)) avatar->PlayCommonAction(actionID, 0);
}
void StopAction(uint32_t uniqueID, int32_t actionID) {
    if (auto* avatar = FindAvatar(uniqueID)) avatar->StopAction(actionID);
}
void CreatSoul(uint32_t uniqueID, int32_t soulID) {
    if (auto* avatar = FindAvatar(uniqueID)) avatar->Soul().Play(soulID);
}
void DetroySoul(uint32_t uniqueID, int32_t soulID) {
    if (auto* avatar = FindAvatar(uniqueID)) avatar->Soul().Stop(soulID);
}

// For a missing avatar x, y and z keep what they held, so there is no sign of failure in the
// result.
void GetPosition(uint32_t uniqueID, float& x, float& y, float& z) {
    const auto* avatar = FindAvatar(uniqueID);
    if (!avatar) return;
    const Vec3 place = avatar->GetPosition();
    std::tie(x, y, z) = std::tie(place.x, place.y, place.z);
}
// Goes through the character and not the avatar, unlike GetPosition.
void SetPosition(uint32_t uniqueID, Vec3 pos) {
    if (Character* character = FindChar(uniqueID)) character->SetPosition(pos, true, false);
}

} // namespace

void BindCharacterInterface(script::State& state) {
    state.GetModule("LuaInterfaces.CharacterInterface")
        .Function("GetBranch", &GetBranch)
        .Function("GetLevel", &GetLevel)
        .Function("GetRace", &GetRace)
        .Function("PlayAction", &PlayAction)
        .Function("StopAction", &StopAction)
        .Function("CreatSoul", &CreatSoul)
        .Function("DetroySoul", &DetroySoul)
        .Function("GetPosition", &GetPosition)
        .Function("SetPosition", &SetPosition);
}

} // namespace LuaInterfaces::Facade
