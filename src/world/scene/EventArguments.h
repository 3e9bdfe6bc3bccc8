#pragma once

#include "base/Variant.h"

#include <optional>
#include <span>

// What the handlers of text events and the rows that send them have in common.

/// A number, or a text that is one; none for anything else, and where there is no such argument.
std::optional<int> IntArgument(const base::VariantList& param, std::size_t index);
std::optional<float> FloatArgument(const base::VariantList& param, std::size_t index);

/// In order. Empty ones are passed over, and one that names no event costs only itself.
void SendTextEvents(std::span<const std::string> messages);
inline void SendTextEvent(const std::string& message) { SendTextEvents({&message, 1}); }
