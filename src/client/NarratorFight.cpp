/*
 * Tells a fight by comparing states from look to look, not by listening for events. One pass over
 * the roles gathers the running skills, the living monsters and a boss's health; the foes come
 * last, since their line needs the whole count. The last lines in notes_ are the memory between
 * two looks.
 */
#include "base/Format.h"
#include "client/Narrator.h"
#include "common/framework/Man.h"
#include "presentation/stages/WorldAccess.h"
#include "world/battle/ChuJueStates.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/qte/RoleQTE.h"
#include "world/roles/RoleBaseConfig.h"
#include "world/roles/RoleDataElement.h"
#include "world/roles/RoleManager.h"
#include "world/skills/RoleSkill.h"
#include "world/skills/RoleSkillInstance.h"
#include "world/story/StoryManager.h"

using base::Format;

void Narrator::ForgetFight() {
    // With "foes" erased, a next fight that starts without foes isn't told as one whose last foe
    // has just gone. Skill lines have the skill's name as their topic, so they stay.
    for (const char* topic : {"story", "duel", "finisher", "death", "boss", "foes"}) notes_.erase(topic);
}

/// On a map that the client runs itself.
void Narrator::LookAtFight() {
    const MainPlayer* player = Client::CurrentRole();
    if (!player) return ForgetFight();
    Note("story", StoryManager::IsTelling() ? "A story is told" : "");
    Note("duel", player->QTE()->IsQting() ? "A quick-time event begins" : "");
    Note("finisher", player->Behavior().IsState<ChuJue>() ? player->UserName() + " finishes it off" : "");
    Note("death", player->IsDead() ? player->UserName() + " falls" : "");

    std::map<std::string, int> standing;
    std::string boss;
    for (const auto& role : Man::Roles()->Roles()) {
        if (const RoleSkill* skills = role->Skill())
            for (const auto& skill : skills->NormalSkillInstance())
                if (skill && skill->HasRuningSkill())
                    Note(skill->BaseData().name, Format("{0}{1} uses \"{2}\"", role->IsMainPlayer() ? "" : "The ",
                                                        role->NickName(), skill->BaseData().name));
        if (!role->IsRoleType(RoleType::MONSTER) || role->IsDead()) continue;
        ++standing[role->NickName()];
        if (!role->Data().LocalDatas()->IsBoss) continue;
        // Rounded up, so a quarter is told once it is reached: 0.6 gives 2.4, then 3, which reads
        // 75 %, and 0.5 reads 50 %. Above three quarters the result is 4, and no line is due.
        const int quarters = static_cast<int>(std::ceil(role->HPPecent() * 4));
        boss = role->Behavior().IsState<ChuJueWait>() ? Format("The {0} staggers", role->NickName())
               : quarters > 0 && quarters < 4 ? Format("The {0} is down to {1} %", role->NickName(), quarters * 25)
                                              : "";
    }
    // While a finisher line stands, the boss topic keeps its last line and nothing new is told of
    // the boss.
    if (notes_["finisher"].empty()) Note("boss", boss);
    std::string foes;
    for (const auto& [name, count] : standing) foes += Format("{0}{1} x {2}", foes.empty() ? "" : ", ", count, name);
    // Has to be read before the next Note overwrites the topic.
    const bool wereAny = !notes_["foes"].empty();
    Note("foes", foes.empty() ? "" : "Foes: " + foes);
    if (wereAny && foes.empty()) tell_(Format("No foe is left; {0} has {1:0} HP", player->UserName(), player->HP()));
}
