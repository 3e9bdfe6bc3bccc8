/*
 * Times four questions to the logic modules: two about cool-downs, one about a skill slot and one
 * about a quest. Fighting fills the config tables, initialises the client and feeds it messages
 * through Tell, then returns the module; Measure first demands the right answer and then times the
 * same question over and over.
 */
#include "base/ObjectGraph.h"
#include "base/Text.h"
#include "logic/Register.h"
#include "logic/config/LogicClientConfig.h"
#include "logic/modules/combat/CDLogic.h"
#include "logic/modules/combat/CombatLogic.h"
#include "logic/modules/quests/QuestLogic.h"
#include "logic/notices/GraphicInterface.h"
#include "logic/protocol/combat/SkillMessages.h"
#include "logic/session/LogicClient.h"
#include "support/bench/Allocations.h"

#include <benchmark/benchmark.h>
#include <numeric>

using namespace ClientLogic;

namespace {

// Each table gets 2000 rows with the keys 1 to 2000; the player's slots use the last 17 of them.
constexpr int skills = 2000, slots = 17;

/// A table of whole numbers; the first column is the key.
template<class Cells>
void AddTable(const std::string& name, const std::vector<std::string>& columns, Cells cells) {
    std::vector<Common::ConfigBase::ValueInfo> infos;
    for (const std::string& column : columns)
        infos.push_back({column, base::StringHash(column), static_cast<int32_t>(infos.size()),
                         Common::ConfigBase::ConfigDataType::INT});
    base::OrderedMap<int32_t, RowList> rows;
    for (int id = 1; id <= skills; ++id)
        rows.Set(id, {std::make_shared<RowData>(cells(id), std::vector<RowData::ObjectCell>())});
    ConfigTable table;
    table.name = name;
    table.SetIntKeyData({}, infos, std::move(rows));
    LogicClientConfig::Instance()->AddSourceTable(
        name, base::WriteObjectGraph(base::ToVariant(std::make_shared<ConfigTable>(std::move(table)))));
}

template<class M>
void Tell(const M& message) {
    // The message skips the socket and goes straight to the event handling, as if it had just been
    // received.
    const PacketPtr packet = PacketPool::GetSingleton().NewPacket(MessageId<M>);
    packet->As<M>().CopyFrom(message);
    LogicClient::GetSingleton().GetLogicBox().DoEvent(packet->PacketID, packet.get(), nullptr);
}

/// A skill in each slot, every one with a running cool-down of its own.
template<class Module>
Module& Fighting() {
    // The static belongs to one Module, so the set-up runs at the first call for each module type;
    // the two CombatLogic benchmarks share one.
    static const bool isReady = [] {
        RegisterLogic();
        // Place n holds the number n, so a cell can be read as its value; the extra entry is
        // needed because places start at 0 and ids go up to 2000.
        std::vector<int32_t> numbers(skills + 1); // cells are places in this list
        std::iota(numbers.begin(), numbers.end(), 0);
        LogicClientConfig::Instance()->SetIntData(numbers);
        // Skill, template and cool-down share one number: skill 2000 uses template 2000 and
        // cool-down 2000.
        AddTable("SkillTemplate", {"ID", "Pos", "Branch", "Role", "CDID1"}, [](int id) {
            return std::vector<int32_t>{id, 1, 0, 0, id};
        });
        AddTable("Skill", {"ID", "TemplateID"}, [](int id) { return std::vector<int32_t>{id, id}; });
        AddTable("Quest", {"ID", "AcceptNpcID"}, [](int id) { return std::vector<int32_t>{id, id}; });
        // Static, as the client may go on using it after this lambda has returned.
        static GraphicInterface graphics;
        LogicClient::GetSingleton().Init(graphics);
        PDGetSkillSlotResult result;
        for (int slot = 0; slot < slots; ++slot)
            result.SkillSlot.SkillSlotList[slot].SkillID = static_cast<uint32_t>(skills - slot);
        Tell(result);
        for (int slot = 0; slot < slots; ++slot) {
            PDCDInfo info;
            info.ID = skills - slot;
            info.TotalTime = 3'600'000;
            Tell(info);
        }
        return true;
    }();
    benchmark::DoNotOptimize(isReady);
    return LogicModule<Module>();
}

template<class Ask>
void Measure(benchmark::State& state, bool isRight, Ask ask) {
    // The caller has worked out isRight with the same question, so whatever a first call sets up
    // is done before the count begins.
    if (!isRight) return state.SkipWithError("the answer is wrong");
    const std::int64_t before = allocations;
    for (auto _ : state) benchmark::DoNotOptimize(ask());
    state.counters["allocations"] = static_cast<double>(allocations - before);
}

void CoolDownById(benchmark::State& state) {
    const auto& cds = Fighting<CDLogic>();
    Measure(state, cds.IsCD(skills), [&] { return cds.IsCD(skills); });
}
void CoolDownOfSkill(benchmark::State& state) {
    const auto& combat = Fighting<CombatLogic>();
    Measure(state, combat.IsCD(uint32_t{skills}), [&] { return combat.IsCD(uint32_t{skills}); });
}
void SlotOfPosition(benchmark::State& state) {
    const auto& combat = Fighting<CombatLogic>();
    const SkillSlotInfo* slot = combat.GetSkillSlotBySkillPos(SP_COMMON_END2);
    // Entry 14 of the slot list was given skill 2000 - 14 = 1986; a null slot counts as a wrong
    // answer.
    Measure(state, slot && slot->SkillID == skills - 14, [&] { return combat.GetSkillSlotBySkillPos(SP_COMMON_END2); });
}
void QuestStatus(benchmark::State& state) {
    const auto& quests = Fighting<QuestLogic>();
    Measure(state, quests.GetQuestStatus(skills) == QS_CAN_ACCEPT, [&] { return quests.GetQuestStatus(skills); });
}

} // namespace

BENCHMARK(CoolDownById);    // aim: under 100 ns, no allocations
BENCHMARK(CoolDownOfSkill); // aim: under 100 ns, no allocations
BENCHMARK(SlotOfPosition);  // aim: under 100 ns, no allocations
BENCHMARK(QuestStatus);     // aim: under 1 µs, no allocations
