#pragma once

#include "base/Enums.h"
#include "common/nodes/NodeTools.h"

namespace OldClient {

class OldClientTools : public Utility::NodeTools {
public:
    /// From a name or a decimal number. ArgumentError for a name that isn't one of T's.
    template<class T>
    static T ToEnum(std::string_view input, bool ingoreCase) {
        if constexpr (!std::is_enum_v<T>) {
            throw base::InvalidCast("不是枚举类型。");
        } else {
            if (const auto value = base::EnumOf<T>().Parse(input, ingoreCase)) return static_cast<T>(*value);
            throw base::ArgumentError("no name of " + std::string(base::EnumOf<T>().Name()) + ": " +
                                      std::string(input));
        }
    }
};

} // namespace OldClient
