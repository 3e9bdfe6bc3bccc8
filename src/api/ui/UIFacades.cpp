#include "api/ui/UIFacades.h"

#include "script/binding/State.h"
#include "ui/Register.h"

using namespace LuaInterfaces;

void RegisterUiFacades(script::State& state) {
    RegisterUi();
    script::Module ui = state.GetModule("LuaInterfaces.UIInterface");
    RegisterUIEvents(ui);
    RegisterUIInput(ui);
    RegisterUIScrolling(ui);
    RegisterUITweens(ui);
    RegisterUINodes(ui);
}
