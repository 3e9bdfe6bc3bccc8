#pragma once

#include "base/Enums.h"
#include "base/Fields.h"
#include "base/Shared.h"
#include "base/Variant.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <unordered_map>
#include <utility>
#include <variant>
#include <vector>

namespace base {

template<class K, class V>
class OrderedMap;

/// True for classes with a field list.
struct AnyVisitor {
    template<class T, class... Marks>
    void operator()(const char*, T&, const Marks&...) {}
};
template<class T>
concept Described = requires(T& object, AnyVisitor& visitor) { object.Fields(visitor); };

/// A class named in a data file and looked up when it is first needed, so that a missing script class costs its row,
/// not the file.
struct ClassName {
    std::string name;
    const ClassInfo* Find() const;
    friend bool operator==(const ClassName&, const ClassName&) = default;
};

/// An array that may be absent, which differs from empty, and that several objects may share.
template<class T>
using SharedArray = std::shared_ptr<std::vector<T>>;

enum class TypeKind : std::uint8_t {
    Value,  // everything that one Variant holds: numbers, bool, enumerations, text, vectors
    Struct, // a described class held by value
    Object, // std::shared_ptr or Ref to a registered class
    List,   // std::vector or SharedArray
    Map,
    Class,  // ClassName
    Choice, // std::variant of std::monostate and any of the above
    Opaque  // nothing is known of its inside; scripts reach it where its class is registered
};

struct FieldInfo;

/// The run-time description of a member's type: enough to read it from a file, copy it with a template or show it to a
/// script without knowing its class.
struct TypeInfo {
    TypeKind kind = TypeKind::Opaque;
    Variant::Kind value = Variant::Kind::None; // for Value: the kind that `get` gives
    std::size_t size = 0;
    const EnumInfo* enumeration = nullptr;
    const ClassInfo* (*objectClass)() = nullptr;         // for Struct, Object and Opaque classes
    const TypeInfo& (*key)() = nullptr;                  // for Map
    const TypeInfo& (*element)() = nullptr;              // for List and Map
    const std::vector<FieldInfo>& (*fields)() = nullptr; // for Struct
    std::vector<const TypeInfo& (*)()> choices;          // for Choice, std::monostate left out

    void (*reset)(void* member) = nullptr; // zero or empty
    void (*copy)(void* to, const void* from) = nullptr;
    Variant (*get)(const void* member) = nullptr;
    /// InvalidCast for a value that does not fit.
    void (*set)(void* member, const Variant& value) = nullptr;

    // lists and maps
    std::size_t (*count)(const void* member) = nullptr;
    /// Elements lie side by side. A list of bools has no places: it crosses as a whole, by `get` and `set`.
    void* (*at)(void* member, std::size_t index) = nullptr;
    void (*resize)(void* member, std::size_t count) = nullptr;
    /// For SharedArray: the std::vector behind it, null when it is absent.
    std::shared_ptr<void> (*share)(const void* member) = nullptr;
    void (*adopt)(void* member, std::shared_ptr<void> list) = nullptr;
    /// Adds a map entry and returns the place of its value.
    void* (*insert)(void* member, const Variant& key) = nullptr;
    void (*each)(const void* member, const std::function<void(const Variant& key, const void* value)>& visit) = nullptr;

    /// For Choice: the number and place of the one held (-1: none), and the place of a new one.
    std::pair<int, const void*> (*chosen)(const void* member) = nullptr;
    void* (*choose)(void* member, std::size_t index) = nullptr;
};

template<class T>
const TypeInfo& TypeOf();
template<class T>
const std::vector<FieldInfo>& FieldsOf();

/// A value as a Variant and back. Objects of registered classes cross as references.
template<class T>
Variant ToVariant(const T& value);
template<class T>
T FromVariant(const Variant& value);

/// One described member of a registered class.
struct FieldInfo {
    std::string name;
    const TypeInfo* type = nullptr;
    std::size_t offset = 0;
    bool stored = true;
    bool asArray = false;           // see StoredArray
    std::vector<std::string> marks; // names of further marks, see FieldMark

    void* In(void* object) const { return static_cast<char*>(object) + offset; }
    const void* In(const void* object) const { return static_cast<const char*>(object) + offset; }
};

/// A mark that is data only: tools and tests ask for it by name.
struct FieldMark {
    explicit FieldMark(std::string n) : name(std::move(n)) {}
    std::string name;
};

/// What the program knows at run time about one registered class.
class ClassInfo {
public:
    const std::string& FullName() const { return fullName_; }   // "Com.Skill.SkillConfigData"
    const std::string& ShortName() const { return shortName_; } // "SkillConfigData"
    const std::string& Library() const { return library_; }     // the code library that data files name beside it
    const std::type_info& TypeId() const { return *type_; }
    const ClassInfo* Base() const { return base_; }
    /// Itself, a base class or a registered interface.
    bool IsA(const ClassInfo* other) const;
    bool IsAbstract() const { return !create_; }
    /// Plain data with a field list, which object graphs may hold; never an object of the running world.
    bool IsStorable() const { return isStorable_; }
    /// A new object; InvalidOperation for an abstract class.
    std::shared_ptr<void> Create() const;
    /// A new object whose owner is the caller.
    void* New() const;

    /// Base classes first, then declaration order.
    const std::vector<FieldInfo>& Fields() const;
    const FieldInfo* FindField(std::string_view name) const;
    bool IsDescribed() const { return fieldsOf_; }

    using Operation = std::function<Variant(void* object, const VariantList& arguments)>;
    /// Calls an operation of this class or a base class by its name. Nothing comes back when there is none; an
    /// operation without a result gives an empty value.
    std::optional<Variant> Invoke(void* object, std::string_view name, const VariantList& arguments) const;
    bool HasOperation(std::string_view name) const;

    /// The object as seen through one of its base classes or interfaces; null when `target` is none of them.
    void* CastTo(const ClassInfo* target, void* object) const;

private:
    friend class ClassRegistry;
    template<class T>
    friend class ClassBuilder;

    std::string fullName_, shortName_, library_ = "Client";
    const std::type_info* type_ = nullptr;
    const ClassInfo* base_ = nullptr;
    void* (*toBase_)(void*) = nullptr;
    struct Interface {
        const ClassInfo* type;
        void* (*cast)(void*);
    };
    std::vector<Interface> interfaces_;
    std::shared_ptr<void> (*create_)() = nullptr;
    void* (*new_)() = nullptr;
    const std::vector<FieldInfo>& (*fieldsOf_)() = nullptr;
    bool isStorable_ = false;
    std::vector<std::pair<std::string, Operation>> operations_;
};

namespace detail {
template<class T>
inline const ClassInfo* classSlot = nullptr;
} // namespace detail

/// The information of a class known at compile time; null when it is not registered.
template<class T>
const ClassInfo* ClassOf() {
    return detail::classSlot<std::remove_cv_t<T>>;
}

template<class T>
class ClassBuilder {
public:
    explicit ClassBuilder(ClassInfo& info) : info_(info) {}

    /// The base class has to be registered first.
    template<class B>
    ClassBuilder& Base() {
        info_.base_ = RegisteredBase<B>();
        info_.toBase_ = &Upcast<B>;
        return *this;
    }
    /// A further base class that objects are asked for.
    template<class I>
    ClassBuilder& Interface() {
        const ClassInfo* type = RegisteredBase<I>();
        for (const auto& present : info_.interfaces_)
            if (present.type == type) return *this;
        info_.interfaces_.push_back({type, &Upcast<I>});
        return *this;
    }
    ClassBuilder& Library(std::string name) {
        info_.library_ = std::move(name);
        return *this;
    }
    /// An operation that scripts, messages and animation events may call by its name.
    template<class R, class C, class... A>
    ClassBuilder& Operation(std::string name, R (C::*operation)(A...)) {
        return AddOperation<R, A...>(std::move(name), operation);
    }
    template<class R, class C, class... A>
    ClassBuilder& Operation(std::string name, R (C::*operation)(A...) const) {
        return AddOperation<R, A...>(std::move(name), operation);
    }

private:
    template<class R, class... A, class F>
    ClassBuilder& AddOperation(std::string name, F operation) {
        for (const auto& present : info_.operations_)
            if (present.first == name) return *this;
        info_.operations_.emplace_back(std::move(name), [operation](void* object, const VariantList& arguments) {
            return Call<R, A...>(static_cast<T*>(object), operation, arguments, std::index_sequence_for<A...>());
        });
        return *this;
    }
    template<class B>
    const ClassInfo* RegisteredBase() const {
        static_assert(std::is_base_of_v<B, T>);
        if (const ClassInfo* base = ClassOf<B>()) return base;
        throw InvalidOperation("a base class of " + info_.fullName_ + " is not registered");
    }
    template<class B>
    static void* Upcast(void* object) {
        return static_cast<B*>(static_cast<T*>(object));
    }
    template<class R, class... A, class F, std::size_t... I>
    static Variant Call(T* object, F operation, const VariantList& arguments, std::index_sequence<I...>) {
        static const Variant none;
        auto argument = [&](std::size_t i) -> const Variant& { return i < arguments.size() ? arguments[i] : none; };
        if constexpr (std::is_void_v<R>) {
            (object->*operation)(FromVariant<std::decay_t<A>>(argument(I))...);
            return {};
        } else {
            return ToVariant((object->*operation)(FromVariant<std::decay_t<A>>(argument(I))...));
        }
    }
    ClassInfo& info_;
};

/// All registered classes. Each group of classes has one source file that registers them, called from one list at
/// start; nothing registers itself.
class ClassRegistry {
public:
    /// Full names are unique; the short name follows from the last dot. Registering a class again changes nothing;
    /// another one under the same name is an InvalidOperation.
    template<class T>
    static ClassBuilder<T> Register(std::string fullName);

    static const ClassInfo* FindFull(std::string_view fullName);
    /// Several classes may share a plain name: the first one registered answers.
    static const ClassInfo* Find(std::string_view plainOrFullName);
    /// Null for a class that is not registered itself.
    static const ClassInfo* OfType(const std::type_info& type);
    /// The full name of a class, "Com.Res.Loader"; of one that is not registered its C++ name in the same form.
    static std::string NameOf(const std::type_info& type);
    static std::vector<const ClassInfo*> All();

private:
    static ClassInfo& Add(std::string fullName, const std::type_info& type);
};

template<class T>
ClassBuilder<T> ClassRegistry::Register(std::string fullName) {
    ClassInfo& info = Add(std::move(fullName), typeid(T));
    detail::classSlot<T> = &info;
    if constexpr (!std::is_abstract_v<T> && std::is_default_constructible_v<T>) {
        info.create_ = []() -> std::shared_ptr<void> { return std::make_shared<T>(); };
        info.new_ = []() -> void* { return new T(); };
        if constexpr (Described<T>) info.fieldsOf_ = &FieldsOf<T>;
        info.isStorable_ = Described<T> && !std::is_base_of_v<Tracked, T>;
    }
    return ClassBuilder<T>(info);
}

namespace detail {
struct FieldCollector {
    const char* start;
    std::vector<FieldInfo>& fields;

    template<class M, class... Marks>
    void operator()(const char* name, M& member, const Marks&... marks) {
        FieldInfo field;
        field.name = name;
        field.type = &TypeOf<M>();
        field.offset = static_cast<std::size_t>(reinterpret_cast<const char*>(&member) - start);
        field.stored = !HasMark<NotStored, Marks...>;
        field.asArray = HasMark<StoredArray, Marks...>;
        (AddMark(field, marks), ...);
        fields.push_back(std::move(field));
    }
    static void AddMark(FieldInfo& field, const FieldMark& mark) { field.marks.push_back(mark.name); }
    template<class Other>
    static void AddMark(FieldInfo&, const Other&) {}
};
} // namespace detail

/// Names, types and places of the members that T lists.
template<class T>
const std::vector<FieldInfo>& FieldsOf() {
    static const std::vector<FieldInfo> fields = [] {
        std::vector<FieldInfo> collected;
        const auto sample = std::make_unique<T>();
        detail::FieldCollector collector{reinterpret_cast<const char*>(sample.get()), collected};
        sample->Fields(collector);
        return collected;
    }();
    return fields;
}

template<class T>
const ClassInfo* DynamicClassOf(const T* object) {
    if constexpr (std::is_polymorphic_v<T>) {
        if (const ClassInfo* info = ClassRegistry::OfType(typeid(*object))) return info;
    }
    return ClassOf<T>();
}

template<class T>
ObjectRef::ObjectRef(T* object) {
    if (!object) return;
    type_ = DynamicClassOf(object);
    if constexpr (std::is_polymorphic_v<T>) {
        // the start of the whole object is where its own class counts from
        object_ = type_ == ClassOf<T>() ? static_cast<void*>(object) : dynamic_cast<void*>(object);
    } else {
        object_ = object;
    }
    if constexpr (requires { object->Life(); }) life_ = object->Life();
}

template<class T>
ObjectRef::ObjectRef(std::shared_ptr<T> object) : ObjectRef(object.get()) {
    life_ = {};
    owner_ = std::move(object);
}

template<class T>
T* ObjectRef::As() const {
    void* object = Get();
    if (!object || !type_) return nullptr;
    return static_cast<T*>(type_->CastTo(ClassOf<T>(), object));
}

template<class T>
std::shared_ptr<T> ObjectRef::AsShared() const {
    T* object = As<T>();
    return object && owner_ ? std::shared_ptr<T>(owner_, object) : nullptr;
}

} // namespace base

#include "base/TypeInfo.inl"
