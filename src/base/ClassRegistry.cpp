/*
 * Holds the process-wide table of registered classes and answers questions about them at run time.
 * Add fills indexes by full name, plain name and type, which the static lookups read. From the
 * ClassInfo they return, the walk goes up the chain of bases to test kinship, cast a pointer or
 * call an operation by name.
 */
#include "base/ClassRegistry.h"

#include "base/OrderedMap.h"
#include "base/Text.h"

#include <cstdlib>
#include <cxxabi.h>
#include <typeindex>

namespace base {

namespace {

// Lives as long as the process: classes are registered once and never go.
struct Registry {
    // The hash and std::equal_to<> allow a search by string_view without building a string.
    template<class V>
    using NameMap = std::unordered_map<std::string, V, detail::KeyHash<std::string>, std::equal_to<>>;
    // Owns the entries. Each sits behind its own pointer, so its address survives a rehash and the
    // raw pointers elsewhere stay valid.
    NameMap<std::unique_ptr<ClassInfo>> byFullName;
    NameMap<const ClassInfo*> byPlainName;
    std::unordered_map<std::type_index, const ClassInfo*> byType;
    std::vector<const ClassInfo*> inOrder;
};
Registry& Classes() {
    // Made on first use and never deleted, so it does not depend on the order in which static
    // objects come and go.
    static auto* registry = new Registry;
    return *registry;
}

} // namespace

const ClassInfo* ClassName::Find() const { return ClassRegistry::Find(name); }

bool ClassInfo::IsA(const ClassInfo* other) const {
    for (const ClassInfo* info = this; info && other; info = info->base_) {
        if (info == other) return true;
        for (const Interface& interface : info->interfaces_)
            if (interface.type->IsA(other)) return true;
    }
    return false;
}

std::shared_ptr<void> ClassInfo::Create() const {
    // Registration sets create_ only for classes that are not abstract and have a default
    // constructor, so this refuses both other cases.
    if (!create_) throw InvalidOperation("no object can be made of the abstract class " + fullName_);
    return create_();
}

void* ClassInfo::New() const {
    if (!new_) throw InvalidOperation("no object can be made of the abstract class " + fullName_);
    return new_();
}

const std::vector<FieldInfo>& ClassInfo::Fields() const {
    static const std::vector<FieldInfo> none;
    // A class without a field list gives an empty one, so callers can loop without asking first.
    return fieldsOf_ ? fieldsOf_() : none;
}

const FieldInfo* ClassInfo::FindField(std::string_view name) const {
    for (const FieldInfo& field : Fields())
        if (field.name == name) return &field;
    return nullptr;
}

std::optional<Variant> ClassInfo::Invoke(void* object, std::string_view name, const VariantList& arguments) const {
    for (const ClassInfo* info = this; info; info = info->base_) {
        // The search starts at the class itself, so its operation hides one of the same name in a
        // base.
        for (const auto& [operationName, operation] : info->operations_)
            if (operationName == name) return operation(object, arguments);
        // An operation casts the raw pointer straight to its own class. A base may start at
        // another address within the object, so the pointer has to move along with the class.
        if (info->toBase_) object = info->toBase_(object);
    }
    return {};
}

bool ClassInfo::HasOperation(std::string_view name) const {
    for (const ClassInfo* info = this; info; info = info->base_)
        for (const auto& operation : info->operations_)
            if (operation.first == name) return true;
    return false;
}

void* ClassInfo::CastTo(const ClassInfo* target, void* object) const {
    for (const ClassInfo* info = this; info && target; info = info->base_) {
        if (info == target) return object;
        for (const Interface& interface : info->interfaces_)
            if (void* found = interface.type->CastTo(target, interface.cast(object))) return found;
        if (info->toBase_) object = info->toBase_(object);
    }
    return nullptr;
}

ClassInfo& ClassRegistry::Add(std::string fullName, const std::type_info& type) {
    Registry& classes = Classes();
    auto& slot = classes.byFullName[fullName];
    // The slot is null only for a new name. The same class under the same name gets its present
    // entry back.
    if (slot && *slot->type_ != type) throw InvalidOperation("two classes are registered as " + fullName);
    if (slot) return *slot;
    slot = std::make_unique<ClassInfo>();
    // Without a dot, npos + 1 wraps to 0 and the whole name remains; "Com.Res.Loader" gives
    // "Loader". It has to be cut before the next line moves the text away.
    slot->shortName_ = fullName.substr(fullName.find_last_of('.') + 1);
    slot->fullName_ = std::move(fullName);
    slot->type_ = &type;
    classes.byPlainName.try_emplace(slot->shortName_, slot.get());
    classes.byType.try_emplace(type, slot.get());
    classes.inOrder.push_back(slot.get());
    return *slot;
}

const ClassInfo* ClassRegistry::FindFull(std::string_view fullName) {
    const auto found = Classes().byFullName.find(fullName);
    return found == Classes().byFullName.end() ? nullptr : found->second.get();
}

const ClassInfo* ClassRegistry::Find(std::string_view name) {
    // Full names win: a class registered as plain "KemoUpdate" is found ahead of any whose name
    // merely ends in it.
    if (const ClassInfo* info = FindFull(name)) return info;
    const auto found = Classes().byPlainName.find(name);
    return found == Classes().byPlainName.end() ? nullptr : found->second;
}

const ClassInfo* ClassRegistry::OfType(const std::type_info& type) {
    const auto found = Classes().byType.find(type);
    return found == Classes().byType.end() ? nullptr : found->second;
}

std::string ClassRegistry::NameOf(const std::type_info& type) {
    if (const ClassInfo* info = OfType(type)) return info->FullName();
    // The demangled text is allocated with malloc, hence std::free. It is null on failure, and the
    // raw type name serves instead.
    const std::unique_ptr<char, decltype(&std::free)> name(abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr),
                                                           &std::free);
    return name ? Replace(name.get(), "::", ".") : type.name();
}

std::vector<const ClassInfo*> ClassRegistry::All() { return Classes().inOrder; }

} // namespace base
