/*
 * Runs RegisterLogic, then the script registrations, containers ahead of records, whose
 * fixed-capacity classes take them as bases.
 */
#include "api/Register.h"
#include "api/logic/LogicScripts.h"
#include "logic/Register.h"

void RegisterLogicScripts(script::State& state) {
    using namespace ClientLogic;
    RegisterLogic();
    RegisterStreamScripts(state);
    RegisterContainerScripts(state);
    RegisterServiceScripts(state);
    RegisterRecordScripts(state);
    RegisterObjectScripts(state);
}
