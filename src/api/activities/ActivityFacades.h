#pragma once

#include "api/logic/Facade.h"

namespace ClientLogic {
class CarnivalLogic;
class DCarnivalBox;
class DPlayerOtherBox;
class OtherLogic;
} // namespace ClientLogic

namespace LuaInterfaces::Facade {

ClientLogic::CarnivalLogic& Carnivals();
const ClientLogic::DCarnivalBox& CarnivalBox();
ClientLogic::OtherLogic& Other();
/// What the player has left of things that are counted for him.
const ClientLogic::DPlayerOtherBox& Counters();

// Parts of LuaInterfaces.OtherInterface.
void BindWelfare(script::Module& facade);
void BindRankings(script::Module& facade);
void BindWishes(script::Module& facade);

// Parts of LuaInterfaces.CarnivalInterface.
void BindCarnivals(script::Module& facade);
void BindFestivals(script::Module& facade);

} // namespace LuaInterfaces::Facade
