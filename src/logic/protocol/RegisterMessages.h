#pragma once

namespace ClientLogic {

/// Names every message class to the registry (PacketRegister::Add).
void RegisterMessages();

// One for each source file of messages; RegisterMessages calls them.

// the session, world objects, items, movement, fights and skills
void AddCommandMessages();
void AddLoginMessages();
void AddObjectMessages();
void AddChatMessages();
void AddTunnelMessages();
void AddItemMessages();
void AddSkillMessages();
void AddCombatMessages();
void AddMoveMessages();

// services, teams, friends, quests, wardrobe, guides and camps
void AddPlayerMessages();
void AddNpcMessages();
void AddTeamMessages();
void AddRecruitMessages();
void AddFriendMessages();
void AddQuestMessages();
void AddEquipmentMessages();
void AddRankMessages();
void AddDonateMessages();
void AddSceneObjectMessages();

// other players, shops, mail, guilds, rankings and activities
void AddAchieveMessages();
void AddCarnivalMessages();
void AddCarnivalNewsMessages();
void AddCollectionMessages();
void AddDailyQuestMessages();
void AddGuildMessages();
void AddMailMessages();
void AddOtherPlayerMessages();
void AddSceneEventMessages();
void AddShopMessages();
void AddWelfareMessages();

} // namespace ClientLogic
