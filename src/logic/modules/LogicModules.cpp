#include "logic/modules/LogicModules.h"

#include "base/Statics.h"

namespace ClientLogic {

namespace {

template<class Module>
[[maybe_unused]] std::unique_ptr<ClientLogicBase> Make() {
    return std::make_unique<Module>();
}

// A slot without a module does nothing, as slot 10 always does.
struct ModuleTable {
    LogicBox::Factories factories{
        nullptr, // 0 BaseLogic
        nullptr, // 1 ChatLogic
        nullptr, // 2 ItemLogic
        nullptr, // 3 CombatLogic
        nullptr, // 4 EffectLogic
        nullptr, // 5 MoveLogic
        nullptr, // 6 NPCLogic
        nullptr, // 7 RankLogic
        nullptr, // 8 QuestLogic
        nullptr, // 9 SceneLogic
        nullptr, // 10 PropLogic
        nullptr, // 11 TeamLogic
        nullptr, // 12 FriendLogic
        nullptr, // 13 CDLogic
        nullptr, // 14 OtherLogic
        nullptr, // 15 RuneMineLogic
        nullptr, // 16 AchieveLogic
        nullptr, // 17 DonateLogic
        nullptr, // 18 MallLogic
        nullptr, // 19 CarnivalLogic
        nullptr, // 20 MailLogic
        nullptr, // 21 GuildLogic
        nullptr, // 22 HorseLogic
    };
};

} // namespace

LogicBox::Factories& LogicModules() {
    static base::StaticSlot<ModuleTable, base::ResetStage::Base> slot;
    return slot.Get().factories;
}

} // namespace ClientLogic
