/*
 * Enters three components of the update in the class registry, each under its own name and with
 * its direct base, once RegisterUi has run.
 */
#include "engine/canvas/Widgets.h"
#include "resources/storage/ResPackPath.h"
#include "ui/Register.h"
#include "update/Register.h"
#include "update/ResCopyManager.h"
#include "update/UpdatePanel.h"

void RegisterUpdate() {
    using Classes = base::ClassRegistry;
    RegisterUi();
    Classes::Register<ResCopyManager>("ResCopyManager").Base<Com::Base::BaseKemoBehaviour>();
    Classes::Register<ResPackPath>("ResPackPath").Base<Com::Base::BaseKemoBehaviour>();
    Classes::Register<UpdatePanel>("UpdatePanel").Base<BaseUI>();
}
