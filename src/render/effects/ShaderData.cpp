/*
 * Copies the rows of the table "Shader" into a map by id and answers look-ups from it. Look-ups
 * rebuild the map when the tables have changed.
 */
#include "render/effects/ShaderData.h"

#include "engine/core/NameId.h"
#include "logic/config/LogicClientConfig.h"
#include "logic/support/Debug.h"

using ClientLogic::Config;

namespace Engine {

void ShaderData::GenerateData() {
    m_ShaderDataCollection.clear();
    const ClientLogic::TablePtr table = Config().GetTable("Shader");
    if (!table) return;
    for (const ClientLogic::RowPtr& row : table->AllData())
        if (!m_ShaderDataCollection.emplace(row->Key(), CreatData(*row, row->Key())).second)
            ClientLogic::Debug::LogWarningFormat("Shader配置id重复，shaderID:{0}", row->Key());
    Config().RemoveTable("Shader");
}

ShaderDataItem ShaderData::CreatData(const ClientLogic::RowData& row, int id) {
    const auto property = [&](const char* column) { return engine::NameId(row.GetString(column).value_or("")); };
    return {id,
            row.GetBool("Static", false),
            row.GetBool("SupportFade", false),
            property("MainColor"),
            property("FadeColor"),
            property("FadeProperty"),
            row.GetFloat("FadeOutValue", 0)};
}

// The pointer holds until the next rebuild, which clears the map, so don't keep it across
// look-ups.
const ShaderDataItem* ShaderData::GetData(int id) {
    // The table must be there too, since GenerateData clears the map before it looks for the
    // table.
    if (tables_.HaveChanged() && Config().GetTable("Shader")) GenerateData();
    const auto found = m_ShaderDataCollection.find(id);
    return found == m_ShaderDataCollection.end() ? nullptr : &found->second;
}

bool ShaderData::IsStatic(int id) {
    const ShaderDataItem* shader = GetData(id);
    return shader && shader->Static;
}

} // namespace Engine
