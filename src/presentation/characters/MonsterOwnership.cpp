/*
 * Decides whether a monster's reward belongs to someone else, and words the owner's name for
 * display. The reward type picks one of three tests, for camp, guild or team, and
 * JudgeOtherPlayerMonster negates its answer. The camp and guild tests look the owner up among the
 * client's players, while the team test works from the GUID alone.
 */
#include "presentation/characters/MonsterOwnership.h"

#include "logic/modules/social/GuildLogic.h"
#include "logic/modules/social/TeamLogic.h"
#include "logic/protocol/player/PlayerMessages.h"
#include "presentation/stages/WorldAccess.h"
#include "resources/storage/RelationTexts.h"

namespace Client {

using namespace ClientLogic;

bool JudgeOtherPlayerMonster(const Character* character) {
    const auto monster = character ? character->GetClientMonster() : nullptr;
    if (!monster) return false;
    const std::uint64_t owner = monster->GetModelInfo().OwnerGUID;
    // A monster without an owner is open to everybody, so it isn't another player's.
    if (owner == INVALID_ID) return false;
    switch (base::Deref(monster->GetConfig(), "row of a monster").GetByte("RewardType", INVALID_ID)) {
    case MONSTER_DIE_GUILD:
        return !JudgeIsGuildMonster(owner);
    case MONSTER_DIE_CAMP:
        return !JudgeIsCampMonster(owner);
    default:
        return !JudgeIsTeamMonsyer(owner);
    }
}

bool JudgeIsTeamMonsyer(std::uint64_t charGUID) {
    const TeamLogic& teams = LogicModule<TeamLogic>();
    return teams.HaveTeam(0) ? teams.GetTeamMemberInfo(0, charGUID) != nullptr
                             : LogicPlayer().GetCharGUID() == charGUID;
}

// An owner whom the client doesn't know gives false, and his monster then counts as another's. The
// guild test behaves the same.
bool JudgeIsCampMonster(std::uint64_t charGUID) {
    const auto owner = LogicObjects().GetClientPlayerByGUID(charGUID);
    return owner && owner->GetCampID() == MainPlayerCamp();
}

bool JudgeIsGuildMonster(std::uint64_t charGUID) {
    const auto owner = LogicObjects().GetClientPlayerByGUID(charGUID);
    // Without this check an owner without a guild could match a main player who has none either.
    if (!owner || owner->GetModelInfo().GuildID == INVALID_ID) return false;
    return owner->GetModelInfo().GuildID == static_cast<std::uint64_t>(LogicModule<GuildLogic>().GetGuild().GuildID);
}

int MainPlayerCamp() {
    const auto camp =
        static_cast<std::uint16_t>(LogicPlayer().GetPlayerDetail().Detail.BaseProp[PropertyType::CAMP_TID]);
    return camp == INVALID_ID ? -1 : camp;
}

const char* CampTag(int camp) {
    return camp == PDSelectCamp::CAMP_A ? "<光>" : camp == PDSelectCamp::CAMP_B ? "<怒>" : "";
}

// For type 5, a guild "Sun" and the name "Ann" this gives "(Sun)Ann" and then the suffix. If the
// owner can't be found, the tag is left out and the given name still appears.
std::string MonsterOwnerText(std::uint64_t guid, const std::string& name, std::uint8_t rewardType) {
    std::string text;
    if (const auto owner = LogicObjects().GetClientPlayerByGUID(guid)) {
        const std::string guild = owner->GetModelInfo().GuildName.GetString();
        if (rewardType == MONSTER_DIE_CAMP) text += CampTag(owner->GetCampID());
        if (rewardType == MONSTER_DIE_GUILD)
            text += guild.empty() ? RelationTexts::GetRelation("NIL", "(无)") : "(" + guild + ")";
    }
    return text + name + RelationTexts::GetRelation("MONSTER", "的怪物");
}

} // namespace Client
