#pragma once

#include <cstdint>
#include <string>

namespace Client {

class Character;

/// Who gets the reward of a monster that has an owner: the column "RewardType". Any other value means the team.
enum MONSTER_REWARD_TYPE : std::uint8_t { MONSTER_DIE_CAMP = 4, MONSTER_DIE_GUILD = 5 };

/// Whether the monster belongs to a team, camp or guild that the main player is not part of. False for null.
bool JudgeOtherPlayerMonster(const Character* character);
// Whether a player is on the main player's side. Without a team, that is only the main player.
bool JudgeIsTeamMonsyer(std::uint64_t charGUID);
bool JudgeIsCampMonster(std::uint64_t charGUID);
bool JudgeIsGuildMonster(std::uint64_t charGUID);
/// -1 for none.
int MainPlayerCamp();

/// Empty for no camp.
const char* CampTag(int camp);
/// Says whose monster it is, with the camp or guild of that player where the reward goes to one.
std::string MonsterOwnerText(std::uint64_t guid, const std::string& name, std::uint8_t rewardType);

} // namespace Client
