#pragma once

#include "base/ClassRegistry.h"
#include "resources/tables/Float3.h"

#include <span>
#include <string>
#include <string_view>
#include <vector>

/// Makes objects of row classes from the cells of text rows. Every described member that data files hold takes one
/// cell, those of the base classes first.
class PropertyConvertFunction {
public:
    /// Reads a cell into a member.
    using ConvertProprtyHandle = std::function<void(std::string_view cell, void* member)>;

    /// Empty, with an error in the log, when there are too few cells. A cell that doesn't convert is an exception.
    static base::ObjectRef CreatConfigData(const base::ClassInfo& type, std::span<const std::string> data);
    static std::vector<const base::FieldInfo*> PushFieldInfo(const base::ClassInfo& type);
    /// Empty for a type that no cell holds.
    static ConvertProprtyHandle GetConvertFunction(const base::TypeInfo& type);

    static Float3 ConvertFloat3(std::string_view cell);
    /// Takes the quotes off a cell of a spreadsheet.
    static std::string ConvertExcelString(std::string_view str);
};
