/*
 * Registers the guide's three row classes and its table by name, after the world config, with
 * ILocalConfig as the table's base.
 */
#include "guide/Register.h"
#include "guide/WizardConfig.h"
#include "resources/tables/Register.h"

void RegisterGuide() {
    using Classes = base::ClassRegistry;
    RegisterWorldConfig();
    Classes::Register<WizardConfigData>("WizardConfigData");
    Classes::Register<WizardContentConfigData>("WizardContentConfigData");
    Classes::Register<WizardTypeConfigData>("WizardTypeConfigData");
    Classes::Register<WizardConfig>("WizardConfig").Base<ILocalConfig>();
}
