/*
 * Opens the record types that scripts receive as objects, then binds the functions: most groups
 * add to one shared ItemInterface module, while the horse, fashion and mall groups get the state
 * itself.
 */
#include "api/Register.h"
#include "api/items/ItemInterface.h"
#include "api/logic/Records.h"

void RegisterItemFacades(script::State& state) {
    using namespace LuaInterfaces::Facade;
    Records records(state);
    records.Open<DBLotteryInfo>();
    records.Open<MallItemData>();

    script::Module items = state.GetModule("LuaInterfaces.ItemInterface");
    BindItemQueries(items);
    BindItemMatching(items);
    BindItemRequests(items);
    BindItemEnhancement(items);
    BindSpirits(items);
    BindItemProperties(items);
    BindItemFighting(items);
    BindItemRecommendation(items);
    BindHorseInterface(state);
    BindFashionInterface(state);
    BindMallInterface(state);
}
