/*
 * Answers scripts about the player's fashion from the box that Items() holds, and passes on their
 * requests to change it.
 */
#include "api/items/ItemInterface.h"

// The wardrobe.

namespace LuaInterfaces::Facade {

namespace {

/// An invalid one, without stars or effects, when the player doesn't own it.
const FashionInfo& Fashion(int32_t fashion_id) { return Items().GetFashionBox().FindFashionInfo(fashion_id); }

bool HaveEffect(int32_t fashion_id, int32_t effect_index) { return Fashion(fashion_id).EffectFlag[effect_index]; }

} // namespace

void BindFashionInterface(script::State& state) {
    // HaveUseEffect needs the effect to be both owned and in use: with effect 2 owned and
    // UseEffectIndex at 1, it gives false for 2.
    state.GetModule("LuaInterfaces.FashionInterface")
        .Function("HaveFashion", [](int fashion_id) { return Fashion(fashion_id).IsValid(); })
        .Function("HaveEffect", &HaveEffect)
        .Function("HaveUseEffect",
                  [](int id, int effect) { return HaveEffect(id, effect) && Fashion(id).UseEffectIndex == effect; })
        .Function("GetWearFashion",
                  [](int type) { return std::as_const(Items().GetFashionBox()).UseFashionList[type]; })
        .Function("GetFashionStar", [](int fashion_id) { return Fashion(fashion_id).Star; })
        .Function("FashionOpt_Request", [](int fashion_id, uint8_t req_type, std::optional<int> pararm) {
            // The request type goes first here, unlike in the script's call, and a parameter left
            // out is sent as -1.
            Items().OnFashionOpt_Request(req_type, fashion_id, pararm.value_or(-1));
        });
}

} // namespace LuaInterfaces::Facade
