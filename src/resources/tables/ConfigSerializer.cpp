#include "resources/tables/ConfigSerializer.h"

#include "base/Files.h"
#include "base/ObjectGraph.h"
#include "engine/assets/Json.h"
#include "logic/support/Debug.h"

using ClientLogic::Debug;

base::Variant ConfigSerializer::DeserializeObject(std::string_view data) {
    if (!data.data()) return {};
    try {
        return base::ReadObjectGraph(data);
    } catch (const std::exception& error) {
        Debug::LogWarning(error.what());
        return {};
    }
}

base::Variant ConfigSerializer::DeserializeConfig(const std::string& path) {
    if (const auto content = base::ReadFile(path)) return DeserializeObject(*content);
    Debug::LogWarning("can't read ", path);
    return {};
}

std::string ConfigSerializer::PackTable(const base::ClassInfo& table, std::string_view json) {
    try {
        const std::shared_ptr<void> object = table.Create();
        engine::JsonReader().ReadFields(table.Fields(), object.get(), engine::ParseJson(json));
        return base::WriteObjectGraph(base::ObjectRef(object.get(), &table, {}, object));
    } catch (const base::Error& error) {
        throw base::FormatError(table.ShortName() + ": " + error.what());
    }
}

void ConfigSerializer::SerializeConfig(const std::string& itemkey, const base::Variant& item) {
    if (item.IsNone()) return Debug::LogWarning("Serializable is null:", itemkey);
    if (const base::ClassInfo* type = item.GetKind() == base::Variant::Kind::Object ? item.ToObject().Type() : nullptr;
        type && !type->IsStorable())
        return Debug::LogError("Serialize error: ", itemkey, " (Reason: ", type->ShortName(), ")");
    try {
        if (!base::WriteFile(itemkey, base::WriteObjectGraph(item))) throw base::InvalidOperation("can't write it");
    } catch (const std::exception& error) {
        Debug::LogError("Faile to serialize object to file ", itemkey, " (Reason: ", error.what(), ")");
    }
}
