#pragma once

#include "base/Numbers.h"
#include "base/Variant.h"

/// The arguments of a text event that starts or ends something by its id: "(id,0)" ends it, "(id,1)" starts it in the
/// origin, and "(id,1,x,y,z,pitch,yaw,roll)" at a place. What is no number counts as 0.
struct PlacedOrder {
    int id = 0;
    bool isStart = false;
    base::Vec3 position, eulerAngles;

    /// Nothing for any other form.
    static std::optional<PlacedOrder> Read(const base::VariantList& param) {
        if (param.size() < 2) return {};
        const auto number = [&](std::size_t i) { return base::ParseDouble(param[i].Print()).value_or(0); };
        const auto vector = [&](std::size_t i) {
            return base::Vec3{static_cast<float>(number(i)), static_cast<float>(number(i + 1)),
                              static_cast<float>(number(i + 2))};
        };
        const int id = base::ToInt32(number(0)), mode = base::ToInt32(number(1));
        if (mode == 0 || (mode == 1 && param.size() == 2)) return PlacedOrder{id, mode == 1};
        if (mode == 1 && param.size() >= 8) return PlacedOrder{id, true, vector(2), vector(5)};
        return {};
    }
};
