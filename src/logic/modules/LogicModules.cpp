/*
 * Holds the table of factories from which the logic modules are made. The constructor of
 * ModuleTable enters one factory per module class, at the place that the class names through
 * GetLogicType. LogicModules gives out that one table from its static slot by reference, so a
 * change made by one caller is seen by the others while the slot keeps it.
 */
#include "logic/modules/LogicModules.h"

#include "base/Statics.h"
#include "logic/modules/AchieveLogic.h"
#include "logic/modules/BaseLogic.h"
#include "logic/modules/CDLogic.h"
#include "logic/modules/CarnivalLogic.h"
#include "logic/modules/ChatLogic.h"
#include "logic/modules/CombatLogic.h"
#include "logic/modules/DonateLogic.h"
#include "logic/modules/EffectLogic.h"
#include "logic/modules/FriendLogic.h"
#include "logic/modules/GuildLogic.h"
#include "logic/modules/HorseLogic.h"
#include "logic/modules/ItemLogic.h"
#include "logic/modules/MailLogic.h"
#include "logic/modules/MallLogic.h"
#include "logic/modules/MoveLogic.h"
#include "logic/modules/NPCLogic.h"
#include "logic/modules/OtherLogic.h"
#include "logic/modules/PropLogic.h"
#include "logic/modules/QuestLogic.h"
#include "logic/modules/RankLogic.h"
#include "logic/modules/RuneMineLogic.h"
#include "logic/modules/SceneLogic.h"
#include "logic/modules/TeamLogic.h"

namespace ClientLogic {

namespace {

struct ModuleTable {
    // Starts out with empty values, so a logic type without an Add call below has no factory.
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
        // Two classes with the same logic type would share a place, and the later Add would win
        // without notice. Each call of the factory makes a new module, which the caller owns.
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
