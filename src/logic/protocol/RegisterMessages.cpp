#include "logic/protocol/RegisterMessages.h"

namespace ClientLogic {

void RegisterMessages() {
    // the session, world objects, items, movement, fights and skills
    AddCommandMessages();
    AddLoginMessages();
    AddObjectMessages();
    AddChatMessages();
    AddTunnelMessages();
    AddItemMessages();
    AddSkillMessages();
    AddCombatMessages();
    AddMoveMessages();

    // services, teams, friends, quests, wardrobe, guides and camps
    AddPlayerMessages();
    AddNpcMessages();
    AddTeamMessages();
    AddRecruitMessages();
    AddFriendMessages();
    AddQuestMessages();
    AddEquipmentMessages();
    AddRankMessages();
    AddDonateMessages();
    AddSceneObjectMessages();

    // other players, shops, mail, guilds, rankings and activities
    AddAchieveMessages();
    AddCarnivalMessages();
    AddCarnivalNewsMessages();
    AddCollectionMessages();
    AddDailyQuestMessages();
    AddGuildMessages();
    AddMailMessages();
    AddOtherPlayerMessages();
    AddSceneEventMessages();
    AddShopMessages();
    AddWelfareMessages();
}

} // namespace ClientLogic
