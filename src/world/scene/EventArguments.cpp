/*
 * Reads the arguments of text events by index, turning numbers and numeric texts into optionals,
 * and sends texts as events one by one.
 */
#include "world/scene/EventArguments.h"

#include "base/Log.h"
#include "base/Numbers.h"
#include "common/framework/EventManager.h"
#include "common/framework/Man.h"

// The index is checked first, so a handler may ask for trailing arguments that a row left out:
// index 2 of two arguments gives none.
std::optional<int> IntArgument(const base::VariantList& param, std::size_t index) {
    if (index >= param.size()) return std::nullopt;
    const base::Variant& value = param[index];
    if (value.IsNumber()) return value.ToInt32();
    return value.IsText() ? base::ParseInt32(value.ToText()) : std::nullopt;
}

std::optional<float> FloatArgument(const base::VariantList& param, std::size_t index) {
    if (index >= param.size()) return std::nullopt;
    const base::Variant& value = param[index];
    if (value.IsNumber()) return value.ToFloat();
    return value.IsText() ? base::ParseFloat(value.ToText()) : std::nullopt;
}

// Each message has a guard of its own, so a failing one doesn't keep back those after it.
void SendTextEvents(std::span<const std::string> messages) {
    for (const std::string& message : messages)
        if (!message.empty()) base::Guard("text event", [&] { Man::Event().Send(message); });
}
