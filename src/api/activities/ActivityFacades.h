#pragma once

#include "api/logic/Facade.h"

namespace LuaInterfaces::Facade {

// Parts of LuaInterfaces.OtherInterface.
void BindWelfare(script::Module& facade);
void BindRankings(script::Module& facade);
void BindWishes(script::Module& facade);

// Parts of LuaInterfaces.CarnivalInterface.
void BindCarnivals(script::Module& facade);
void BindFestivals(script::Module& facade);

} // namespace LuaInterfaces::Facade
