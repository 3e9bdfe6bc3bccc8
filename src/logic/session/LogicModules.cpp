/*
 * Decides which class fills which slot of the logic box. The table is filled by its constructor,
 * each Add storing a small maker function under the number that the module class itself gives.
 * LogicBox calls these makers while the client is constructed, so a changed entry affects only a
 * client made afterwards.
 */
#include "logic/session/LogicModules.h"

#include "base/Statics.h"
#include "logic/modules/activities/AchieveLogic.h"
#include "logic/modules/activities/CarnivalLogic.h"
#include "logic/modules/activities/DonateLogic.h"
#include "logic/modules/activities/OtherLogic.h"
#include "logic/modules/activities/RankLogic.h"
#include "logic/modules/combat/CDLogic.h"
#include "logic/modules/combat/CombatLogic.h"
#include "logic/modules/combat/EffectLogic.h"
#include "logic/modules/items/HorseLogic.h"
#include "logic/modules/items/ItemLogic.h"
#include "logic/modules/items/MallLogic.h"
#include "logic/modules/items/RuneMineLogic.h"
#include "logic/modules/player/BaseLogic.h"
#include "logic/modules/player/MoveLogic.h"
#include "logic/modules/player/PropLogic.h"
#include "logic/modules/player/SceneLogic.h"
#include "logic/modules/quests/NPCLogic.h"
#include "logic/modules/quests/QuestLogic.h"
#include "logic/modules/social/ChatLogic.h"
#include "logic/modules/social/FriendLogic.h"
#include "logic/modules/social/GuildLogic.h"
#include "logic/modules/social/MailLogic.h"
#include "logic/modules/social/TeamLogic.h"

namespace ClientLogic {

namespace {

struct ModuleTable {
    // The braces set each entry to null, which LogicBox answers with a plain ClientLogicBase.
    LogicBox::Factories factories{};

    ModuleTable() {
        // the session
        Add<BaseLogic>();
        Add<Logic::MoveLogic>();
        Add<SceneLogic>();
        Add<PropLogic>();

        // items, skills and quests
        Add<ItemLogic>();
        Add<Logic::MallLogic>();
        Add<CombatLogic>();
        Add<CDLogic>();
        Add<EffectLogic>();
        Add<HorseLogic>();
        Add<QuestLogic>();
        Add<NPCLogic>();

        // other players
        Add<ChatLogic>();
        Add<TeamLogic>();
        Add<FriendLogic>();
        Add<MailLogic>();
        Add<DonateLogic>();
        Add<GuildLogic>();
        Add<RankLogic>();

        // activities
        Add<CarnivalLogic>();
        Add<OtherLogic>();
        Add<RuneMineLogic>();
        Add<AchieveLogic>();
    }

private:
    template<class Module>
    void Add() {
        // The order of the Add lines has no effect: a module whose GetLogicType gives 20 lands in
        // factories[20]. Of two modules with the same number the later one stays, and a number
        // outside 0 to 22 makes at() throw. The lambda captures nothing, which lets it convert to
        // the plain function pointer that Factories holds.
        factories.at(Module::GetLogicType()) = []() -> std::unique_ptr<ClientLogicBase> {
            return std::make_unique<Module>();
        };
    }
};

} // namespace

LogicBox::Factories& LogicModules() {
    static base::StaticSlot<ModuleTable, base::ResetStage::Base> slot;
    return slot.Get().factories;
}

} // namespace ClientLogic
