#pragma once

#include "base/Shared.h"

#include <optional>
#include <string_view>

// Names what headers hold or return without looking into it. The classes are in ConfigTable.h.

namespace ClientLogic::Common::ConfigBase {

class DBCKeyValue;
class RowData;
template<class T>
class ConfigArray;
using ConfigText = std::optional<std::string_view>;
using DBCList = ConfigArray<DBCKeyValue>;
using DBCPtr = base::Shared<const DBCKeyValue>;
using RowPtr = base::Shared<RowData>;

} // namespace ClientLogic::Common::ConfigBase

namespace ClientLogic {
using Common::ConfigBase::ConfigText;
using Common::ConfigBase::DBCList;
using Common::ConfigBase::DBCPtr;
using Common::ConfigBase::RowPtr;
} // namespace ClientLogic
