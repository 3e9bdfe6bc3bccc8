/*
 * Registers the logic classes first, then passes one script state through five registration
 * functions that cover separate areas of it.
 */
#include "logic/Register.h"
#include "script/Register.h"
#include "script/logic/LogicScripts.h"

void RegisterLogicScripts(script::State& state) {
    using namespace ClientLogic;
    RegisterLogic();
    RegisterStreamScripts(state);
    RegisterContainerScripts(state);
    RegisterServiceScripts(state);
    RegisterRecordScripts(state);
    RegisterObjectScripts(state);
}
