/*
 * Fills the four script modules through which the screens reach the native side. RegisterUi runs
 * first, then each module is fetched by name and handed to its register functions. The seven
 * groups of UIInterface add to one shared module, so a function name has to be checked against all
 * of them.
 */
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
    RegisterUIObjects(ui);
    RegisterUILoading(ui);
    RegisterUINodes(ui);
    script::Module other = state.GetModule("LuaInterfaces.OtherInterface");
    RegisterOtherGuide(other);
    RegisterOtherPresentation(other);
    script::Module media = state.GetModule("LuaInterfaces.MediaInterface");
    RegisterMediaInterface(media);
    script::Module resources = state.GetModule("LuaInterfaces.ResourceInterface");
    RegisterResourceInterface(resources);
}
