#pragma once

#include "base/Shared.h"

#include <optional>
#include <string_view>

// Names what headers hold or return without looking into it. The classes are in ConfigTable.h.

namespace ClientLogic::ConfigBase {

class ConfigTable;
class DBCKeyValue;
class RowData;
template<class T>
class ConfigArray;
using ConfigText = std::optional<std::string_view>;
using DBCList = ConfigArray<DBCKeyValue>;
using DBCPtr = base::Shared<const DBCKeyValue>;
using RowPtr = base::Shared<RowData>;

} // namespace ClientLogic::ConfigBase

// Data files and callers say ClientLogic.Common.ConfigBase. Were that a namespace of its own, it would hide ::Common.
namespace Common {
namespace ConfigBase = ClientLogic::ConfigBase;
}

namespace ClientLogic {
namespace Common = ::Common;
using ConfigBase::ConfigText;
using ConfigBase::DBCList;
using ConfigBase::DBCPtr;
using ConfigBase::RowPtr;
} // namespace ClientLogic
