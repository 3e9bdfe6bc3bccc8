#pragma once

#include "base/Variant.h"

#include <cstdint>
#include <string>
#include <string_view>

namespace ClientLogic {

/// The packed bytes of one data file, turned into its object when that is first asked for.
class SourceTable {
public:
    SourceTable(std::string name, std::int32_t id, std::string data)
        : m_TableName(std::move(name)), m_TableID(id), m_SourceData(std::move(data)) {}

    const std::string& TableName() const { return m_TableName; }
    std::int32_t TableID() const { return m_TableID; }
    /// The root of the file; none when it could not be read.
    const base::Variant& GetDataObject();
    void Convert();
    /// Frees the bytes, which are of no use after the conversion.
    void ClearSourceData() { std::string().swap(m_SourceData); }

    /// The root of a stored object graph. None, with a warning in the log, for bytes that can't be read.
    static base::Variant DeserializeObject(std::string_view bytes);

private:
    std::string m_TableName;
    std::int32_t m_TableID;
    std::string m_SourceData;
    base::Variant m_DataObject;
    bool m_IsConvert = false;
};

} // namespace ClientLogic
