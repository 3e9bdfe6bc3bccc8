/*
 * Decodes a table's stored bytes into an object graph on the first request and keeps the result
 * for later calls.
 */
#include "logic/config/SourceTable.h"

#include "base/Clock.h"
#include "base/ObjectGraph.h"
#include "logic/support/Debug.h"

namespace ClientLogic {

const base::Variant& SourceTable::GetDataObject() {
    Convert();
    return m_DataObject;
}

void SourceTable::Convert() {
    if (m_IsConvert) return;
    const std::int64_t start = base::Clock::SteadyMilliseconds();
    m_DataObject = DeserializeObject(m_SourceData);
    // Set after a failed read as well, so unreadable bytes are tried and logged once, and the
    // object stays empty.
    m_IsConvert = true;
    Debug::LogWarningFormat("表格{0}进行了解析操作，耗时：{1}", m_TableName, base::Clock::SteadyMilliseconds() - start);
}

base::Variant SourceTable::DeserializeObject(std::string_view bytes) {
    if (bytes.empty()) return {};
    try {
        return base::ReadObjectGraph(bytes);
    } catch (const std::exception& error) {
        Debug::LogWarning(error.what());
        return {};
    }
}

} // namespace ClientLogic
