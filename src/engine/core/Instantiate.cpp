#include "engine/core/Instantiate.h"

#include "engine/core/RectTransform.h"

#include <unordered_map>

namespace engine {

namespace {

using base::TypeInfo;
using base::TypeKind;

const base::ClassInfo& RegisteredClass(const Object& object) {
    if (const base::ClassInfo* type = base::ClassRegistry::OfType(typeid(object))) return *type;
    throw base::InvalidOperation(std::string("can't copy a component whose class is not registered: ") +
                                 typeid(object).name());
}

class Copier {
public:
    /// The copy as a template, so that no hook runs before it is complete.
    Node* Copy(const Node& source) {
        Node* const copy = Node::CreateTemplate(source.Name());
        try {
            CopyTree(source, *copy);
            for (const auto& [from, to] : copies_)
                if (dynamic_cast<const Component*>(from)) CopyFields(*from, *to);
            RectTransform::PlaceAll(*copy);
        } catch (...) {
            DestroyNow(copy);
            throw;
        }
        return copy;
    }

private:
    void CopyTree(const Node& source, Node& copy) {
        copies_.emplace(&source, &copy);
        copy.SetActive(source.ActiveSelf());
        copy.SetLayer(source.Layer());
        copy.SetTag(source.Tag());
        copy.SetLocalPosition(source.LocalPosition());
        copy.SetLocalRotation(source.LocalRotation());
        copy.SetLocalScale(source.LocalScale());
        for (const Component* component : source.Components())
            if (!component->IsDoomed()) copies_.emplace(component, copy.Add(RegisteredClass(*component)));
        for (const Node* child : source.Children())
            if (!child->IsDoomed()) CopyTree(*child, *Node::Create(child->Name(), &copy));
    }

    void CopyFields(const Object& source, Object& copy) {
        const void* from = dynamic_cast<const void*>(&source);
        void* to = dynamic_cast<void*>(&copy);
        for (const base::FieldInfo& field : RegisteredClass(source).Fields())
            if (field.stored) CopyMember(*field.type, field.In(to), field.In(from));
    }

    void CopyMember(const TypeInfo& type, void* to, const void* from) {
        if (!type.copy) return;
        type.copy(to, from);
        MakeOwn(type, to);
    }

    /// Goes over a member that still shares its objects with the source.
    void MakeOwn(const TypeInfo& type, void* member) {
        switch (type.kind) {
        case TypeKind::Object: {
            const base::Variant held = type.get(member);
            if (held.IsNone()) return;
            const Object* object = held.As<Object>();
            if (!object) return type.set(member, CopyData(held.ToObject()));
            const auto copy = copies_.find(object);
            if (copy != copies_.end()) type.set(member, base::ObjectRef(copy->second));
            return;
        }
        case TypeKind::Struct:
            for (const base::FieldInfo& field : type.fields()) MakeOwn(*field.type, field.In(member));
            return;
        case TypeKind::List:
            // a shared array is data that the copies share
            if (type.share || !type.at || type.element().kind == TypeKind::Value) return;
            for (std::size_t i = 0; i < type.count(member); ++i) MakeOwn(type.element(), type.at(member, i));
            return;
        case TypeKind::Map:
            type.each(member, [&](const base::Variant&, const void* value) {
                MakeOwn(type.element(), const_cast<void*>(value));
            });
            return;
        default:
            return;
        }
    }

    /// Authored data objects belong to their component, so a copy has its own; what the source shares stays shared.
    base::ObjectRef CopyData(const base::ObjectRef& source) {
        if (!source.Type() || !source.Type()->IsStorable()) return source;
        const auto [place, isNew] = data_.emplace(source.Get(), nullptr);
        if (!isNew) return {place->second.get(), source.Type(), {}, place->second};
        const std::shared_ptr<void> copy = place->second = source.Type()->Create();
        for (const base::FieldInfo& field : source.Type()->Fields())
            if (field.stored) CopyMember(*field.type, field.In(copy.get()), field.In(source.Get()));
        return {copy.get(), source.Type(), {}, copy};
    }

    std::unordered_map<const Object*, Object*> copies_;
    std::unordered_map<const void*, std::shared_ptr<void>> data_;
};

Node* Enter(Node* copy, Node* parent) {
    try {
        copy->Enter(parent);
        return copy;
    } catch (...) {
        DestroyNow(copy);
        throw;
    }
}

} // namespace

Node* Instantiate(const Node& source, Node* parent) { return Enter(Copier().Copy(source), parent); }

Node* Instantiate(const Node& source, Vec3 position, Quat rotation, Node* parent) {
    Node* copy = Copier().Copy(source);
    copy->SetLocalPosition(parent ? parent->InverseTransformPoint(position) : position);
    copy->SetLocalRotation(parent ? parent->Rotation().Inverse() * rotation : rotation);
    return Enter(copy, parent);
}

} // namespace engine
