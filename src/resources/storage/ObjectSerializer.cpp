/*
 * Stores a variant's object graph as a file and reads one back from bytes; what can't be stored is
 * refused before the file is touched.
 */
#include "resources/storage/ObjectSerializer.h"

#include "base/Files.h"
#include "base/ObjectGraph.h"
#include "logic/support/Debug.h"

using ClientLogic::Debug;

namespace Com::Res {

void ObjectSerializer::SerializeObject(const std::string& path, const base::Variant& item) {
    const bool isObject = item.GetKind() == base::Variant::Kind::Object;
    // A variant of kind Object can still hold a null object, so both are tested before the type is
    // asked for.
    if (item.IsNone() || (isObject && !item.ToObject())) {
        Debug::LogWarningFormat("试图序列化的对象是空的,目标路径{0}", path);
        return;
    }
    const base::ClassInfo* type = isObject ? item.ToObject().Type() : nullptr;
    if (isObject && (!type || !type->IsStorable())) {
        Debug::LogErrorFormat("试图序列化的对象没有添加可序列化属性,对象类型{0}", type ? type->FullName() : "");
        return;
    }
    // Refusals above are only logged, but a failed write throws, so callers have to expect both.
    if (!base::WriteFile(path, base::WriteObjectGraph(item))) throw base::InvalidOperation("can't write " + path);
}

base::Variant ObjectSerializer::Deserialize(std::string_view fileName, std::string_view bytes) {
    try {
        return base::ReadObjectGraph(bytes);
    } catch (const std::exception&) {
        Debug::LogWarningFormat("反序列化数据错误，文件名：{0}", fileName);
        return {};
    }
}

} // namespace Com::Res
