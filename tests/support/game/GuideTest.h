#pragma once

#include "guide/WizardConfig.h"
#include "guide/WizardManager.h"
#include "logic/objects/ClientPlayer.h"
#include "resources/storage/DataFiles.h"
#include "resources/tables/ConfigSerializer.h"
#include "support/game/LocalTables.h"
#include "support/game/UiTest.h"

/// A player in the world, whose guides call conditions and operations by the names of their enumerators.
class GuideTest : public UiTest {
protected:
    GuideTest() { session->EnterScene(); }

    static WizardManager& Guide() { return base::Deref(Man::Wizard()); }
    /// The last main guide that the server knows as done.
    void SetProgress(int id) const {
        auto& progress = session->Player().GetSetting().UserGuideList;
        progress.CleanUp();
        ClientLogic::DKeyValue pair;
        pair.Key = 1;
        pair.Value = id;
        progress.Add(pair);
    }
    /// With these guides the player's records arrive.
    static void Begin(std::string_view json) {
        AddToTable<WizardConfig>(json);
        AddNames<WizardConditionType>("mCondition", static_cast<int>(WizardConditionType::OnRegister));
        AddNames<WizardOperationType>("mOperation", static_cast<int>(WizardOperationType::ActiveWizard));
        WizardConfig::Instance(); // it counts before the file that the guide fetches
        Com::Res::DataFiles::SetReader([](const std::string&, const Com::Res::DataFiles::Done& done) {
            done(ConfigSerializer::PackTable(*base::ClassOf<WizardConfig>(), "{}"));
        });
        Guide().OnCreate();
        Guide().OnInitWizardData();
        Step(3);
    }

private:
    template<class Type>
    static void AddNames(const std::string& field, int last) {
        std::string rows, names;
        for (int id = 1; id <= last; id++) {
            const std::string number = std::to_string(id), comma = id > 1 ? ",\"" : "\"";
            rows += comma + number + "\": {}";
            names += comma + std::string(base::EnumOf<Type>().NameOf(id)) + "\":" + number;
        }
        AddToTable<WizardConfig>("{\"" + field + "\": {" + rows + "}, \"" + field + "DescMaping\": {" + names + "}}");
    }
};
