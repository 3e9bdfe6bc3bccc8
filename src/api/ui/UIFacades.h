#pragma once

namespace script {
class Module;
class State;
} // namespace script

/// What the scripts of the screens call: widgets, sounds, resources, the guide, and small pieces of the presentation.
void RegisterUiFacades(script::State& state);

namespace LuaInterfaces {

// The groups of "UIInterface". A widget or node that is nil or gone changes nothing and gives nil, false or 0.
void RegisterUIEvents(script::Module& facade);
void RegisterUIInput(script::Module& facade);
void RegisterUIScrolling(script::Module& facade);
void RegisterUIObjects(script::Module& facade);
void RegisterUITweens(script::Module& facade);
void RegisterUILoading(script::Module& facade);
void RegisterUINodes(script::Module& facade);

// Two of the groups of "OtherInterface".
void RegisterOtherGuide(script::Module& facade);
void RegisterOtherPresentation(script::Module& facade);

void RegisterMediaInterface(script::Module& facade);
void RegisterResourceInterface(script::Module& facade);

} // namespace LuaInterfaces
