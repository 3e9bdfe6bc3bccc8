/*
 * Times a report to the guides that none of them waits for. The tables are filled before the
 * framework starts, and the main guide is set going after that, so the reports meet a running
 * guide.
 */
#include "base/Statics.h"
#include "client/Register.h"
#include "common/framework/Framework.h"
#include "guide/WizardConfig.h"
#include "guide/WizardManager.h"
#include "support/game/LocalTables.h"

#include <benchmark/benchmark.h>

namespace {

/// Monsters die while the main guide and a trigger guide wait for other things.
void ConditionThatNobodyListensTo(benchmark::State& state) {
    RegisterClient();
    InstallEmptyTables();
    // The three conditions all begin with Open, so a monster's death matches none of them.
    AddToTable<WizardConfig>(R"({
        "mWizard": {"10000": {"id": 10000, "type": 1, "triggerID": ["Open$Bag"], "wizardID": 1, "commonTrigIDs": [20]},
                    "20": {"id": 20, "type": 3, "triggerID": ["Open$Shop"], "wizardID": 1}},
        "mContent": {"1": [{"id": 1, "finishCondition": "Open$Map"}]},
        "mCondition": {"1": {}}, "mConditionDescMaping": {"Open": 1}})");
    Framework::Instance().OnInitialize();
    Man::Wizard()->UpdateMainWizard(WizardManager::MIN_WIZARD_NUM);
    int monster = 0;
    for (auto _ : state) {
        benchmark::DoNotOptimize(++monster);
        WizardManager::Report(WizardConditionType::OnMonsterDie, monster);
    }
    // With no main guide running, a report would have less to look at and the time would mean
    // little.
    if (Man::Wizard()->MainWizardID() == 0) state.SkipWithError("no guide");
    base::Statics::Reset();
}

} // namespace

BENCHMARK(ConditionThatNobodyListensTo); // aim: under 20 ns
