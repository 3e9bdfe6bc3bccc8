#include "resources/tables/ConfigResourceFinder.h"

#include <algorithm>

using base::FieldInfo, base::TypeInfo, base::TypeKind;

namespace {

constexpr int MaxDepth = 64; // rows come from files, and may hold themselves

class Collector {
public:
    std::vector<int> ids;

    void AddFields(const std::vector<FieldInfo>& fields, const void* object) {
        if (++depth_ > MaxDepth) throw base::InvalidOperation("the rows lie too deep in each other");
        for (const FieldInfo& field : fields) {
            if (!field.stored) continue;
            if (HasMark(field, ResourceMark))
                AddMember(*field.type, field.In(object));
            else if (HasMark(field, ResourceArrayMark))
                for (const int id : base::FromVariant<std::vector<int>>(field.type->get(field.In(object))))
                    ids.push_back(id);
        }
        --depth_;
    }
    void AddObject(const base::ObjectRef& object) {
        if (object) AddFields(object.Type()->Fields(), object.Get());
    }

private:
    static bool HasMark(const FieldInfo& field, const base::FieldMark& mark) {
        return std::find(field.marks.begin(), field.marks.end(), mark.name) != field.marks.end();
    }
    void AddMember(const TypeInfo& type, const void* member) {
        if (type.kind == TypeKind::Struct) return AddFields(type.fields(), member);
        if (type.kind == TypeKind::Object) return AddObject(base::FromVariant<base::ObjectRef>(type.get(member)));
        if (type.kind != TypeKind::List) return ids.push_back(type.get(member).ToInt32());
        const TypeInfo& element = type.element();
        if (element.kind == TypeKind::Value) return; // numbers in lists have a mark of their own
        for (std::size_t i = 0; i < type.count(member); ++i) AddMember(element, type.at(const_cast<void*>(member), i));
    }

    int depth_ = 0;
};

} // namespace

std::vector<int> ConfigResourceFinder::GetResID(const base::ObjectRef& data) {
    Collector collector;
    collector.AddObject(data);
    return std::move(collector.ids);
}

std::vector<int> ConfigResourceFinder::RemoveRepeatAndZero(const std::vector<int>& id) {
    std::vector<int> distinct;
    for (auto each = id.rbegin(); each != id.rend(); ++each)
        if (*each != 0 && std::find(distinct.begin(), distinct.end(), *each) == distinct.end())
            distinct.push_back(*each);
    return distinct;
}
