// What TypeOf<T>() answers for each kind of member. Included by ClassRegistry.h only.

namespace base {
namespace detail {

template<class T>
struct ListTraits : std::false_type {};
template<class T, class A>
struct ListTraits<std::vector<T, A>> : std::true_type {
    using Element = T;
};

template<class T>
struct MapTraits : std::false_type {};
template<class K, class V>
struct MapTraits<std::unordered_map<K, V>> : std::true_type {
    using Key = K;
    using Element = V;
};
template<class K, class V>
struct MapTraits<OrderedMap<K, V>> : std::true_type {
    using Key = K;
    using Element = V;
};

template<class T>
struct PointerTraits : std::false_type {};
template<class T>
struct PointerTraits<std::shared_ptr<T>> : std::true_type {
    using Target = T;
};
template<class T>
struct PointerTraits<Shared<T>> : std::true_type {
    using Target = T;
};
template<class T>
struct PointerTraits<Ref<T>> : std::true_type {
    using Target = T;
};

template<class T>
struct SharedArrayTraits : std::false_type {};
template<class T>
struct SharedArrayTraits<SharedArray<T>> : std::true_type {
    using Element = T;
};

template<class T>
struct ChoiceTraits : std::false_type {};
template<class... T>
struct ChoiceTraits<std::variant<std::monostate, T...>> : std::true_type {
    static std::vector<const TypeInfo& (*)()> Types() { return {&TypeOf<T>...}; }
    template<std::size_t... I>
    static void* Emplace(void* member, std::size_t index, std::index_sequence<I...>) {
        auto& choice = *static_cast<std::variant<std::monostate, T...>*>(member);
        void* place = nullptr;
        ((I == index ? void(place = &choice.template emplace<I + 1>()) : void()), ...);
        return place;
    }
    static void* Choose(void* member, std::size_t index) {
        return Emplace(member, index, std::index_sequence_for<T...>());
    }
};

template<class T>
inline constexpr bool IsOptionalText = std::is_same_v<T, std::optional<std::string>>;
template<class T>
inline constexpr bool IsPlainValue =
    std::is_arithmetic_v<T> || std::is_enum_v<T> || std::is_same_v<T, std::string> || std::is_same_v<T, Vec3>;

/// The standard containers claim to be copyable whatever they hold.
template<class T>
constexpr bool IsCopyable() {
    if constexpr (ListTraits<T>::value)
        return IsCopyable<typename ListTraits<T>::Element>();
    else if constexpr (MapTraits<T>::value)
        return IsCopyable<typename MapTraits<T>::Element>();
    else
        return std::is_copy_assignable_v<T> && std::is_default_constructible_v<T>;
}

/// Whether one Variant holds the whole value.
template<class T>
constexpr bool Crosses() {
    if constexpr (ListTraits<T>::value)
        return Crosses<typename ListTraits<T>::Element>();
    else if constexpr (SharedArrayTraits<T>::value)
        return Crosses<typename SharedArrayTraits<T>::Element>();
    else
        return IsPlainValue<T> || IsOptionalText<T> || std::is_same_v<T, ClassName> || std::is_same_v<T, Variant> ||
               PointerTraits<T>::value;
}

template<class T>
constexpr Variant::Kind KindOf() {
    using Kind = Variant::Kind;
    if constexpr (std::is_enum_v<T>)
        return KindOf<std::underlying_type_t<T>>();
    else if constexpr (std::is_same_v<T, bool>)
        return Kind::Bool;
    else if constexpr (std::is_same_v<T, float>)
        return Kind::Float;
    else if constexpr (std::is_same_v<T, double>)
        return Kind::Double;
    else if constexpr (std::is_integral_v<T>) {
        constexpr Kind kinds[2][4] = {{Kind::UInt8, Kind::UInt16, Kind::UInt32, Kind::UInt64},
                                      {Kind::Int8, Kind::Int16, Kind::Int32, Kind::Int64}};
        return kinds[std::is_signed_v<T>][sizeof(T) == 1 ? 0 : sizeof(T) == 2 ? 1 : sizeof(T) == 4 ? 2 : 3];
    } else if constexpr (std::is_same_v<T, Vec3>)
        return Kind::Vector;
    else
        return Kind::Text;
}

} // namespace detail

template<class T>
Variant ToVariant(const T& value) {
    if constexpr (std::is_same_v<T, Variant>)
        return value;
    else if constexpr (detail::IsOptionalText<T>)
        return value ? Variant(*value) : Variant();
    else if constexpr (std::is_same_v<T, ClassName>)
        return Variant(value.name);
    else if constexpr (detail::SharedArrayTraits<T>::value)
        return value ? ToVariant(*value) : Variant();
    else if constexpr (std::is_constructible_v<Variant, const T&>)
        return Variant(value);
    else if constexpr (detail::PointerTraits<T>::value)
        return value ? Variant(ObjectRef(value)) : Variant();
    else if constexpr (std::is_pointer_v<T>)
        return value ? Variant(ObjectRef(value)) : Variant();
    else if constexpr (detail::ListTraits<T>::value) {
        VariantList list;
        list.reserve(value.size());
        for (const auto& element : value) list.push_back(ToVariant<typename detail::ListTraits<T>::Element>(element));
        return list;
    } else {
        static_assert(Described<T>, "no Variant holds this type");
        return Variant(ObjectRef(std::make_shared<T>(value)));
    }
}

template<class T>
T FromVariant(const Variant& value) {
    if constexpr (std::is_same_v<T, Variant>)
        return value;
    else if constexpr (std::is_same_v<T, bool>)
        return value.ToBool();
    else if constexpr (std::is_same_v<T, std::uint64_t>)
        return value.ToUInt64();
    else if constexpr (std::is_enum_v<T> || std::is_integral_v<T>)
        return static_cast<T>(value.ToInt64());
    else if constexpr (std::is_floating_point_v<T>)
        return static_cast<T>(value.ToDouble());
    else if constexpr (std::is_same_v<T, Vec3>)
        return value.ToVector();
    else if constexpr (std::is_same_v<T, std::string>)
        return value.IsNone() ? std::string() : value.ToText();
    else if constexpr (detail::IsOptionalText<T>)
        return value.IsNone() ? T() : T(value.ToText());
    else if constexpr (std::is_same_v<T, ClassName>)
        return {value.IsNone() ? std::string() : value.ToText()};
    else if constexpr (std::is_same_v<T, ObjectRef>)
        return value.IsNone() ? T() : value.ToObject();
    else if constexpr (detail::SharedArrayTraits<T>::value)
        return value.IsNone()
                   ? T()
                   : std::make_shared<typename T::element_type>(FromVariant<typename T::element_type>(value));
    else if constexpr (detail::PointerTraits<T>::value) {
        using Target = typename detail::PointerTraits<T>::Target;
        if (value.IsNone()) return T();
        const ObjectRef& object = value.ToObject();
        T result;
        if constexpr (std::is_base_of_v<std::shared_ptr<Target>, T>)
            result = object.AsShared<Target>();
        else
            result = T(object.As<Target>());
        if (!result && object) throw InvalidCast("the object is of another class");
        return result;
    } else if constexpr (std::is_pointer_v<T>) {
        if (value.IsNone()) return nullptr;
        T result = value.ToObject().As<std::remove_pointer_t<T>>();
        if (!result && value.ToObject()) throw InvalidCast("the object is of another class");
        return result;
    } else if constexpr (detail::ListTraits<T>::value) {
        T list;
        if (value.IsNone()) return list;
        for (const Variant& element : value.ToList())
            list.push_back(FromVariant<typename detail::ListTraits<T>::Element>(element));
        return list;
    } else {
        static_assert(Described<T>, "no Variant holds this type");
        const T* object = value.ToObject().As<T>();
        if (!object) throw InvalidCast("the object is of another class");
        return *object;
    }
}

template<class T>
const TypeInfo& TypeOf() {
    static const TypeInfo info = [] {
        TypeInfo type;
        type.size = sizeof(T);
        if constexpr (std::is_move_assignable_v<T> && std::is_default_constructible_v<T>)
            type.reset = [](void* member) { *static_cast<T*>(member) = T(); };
        if constexpr (detail::IsCopyable<T>())
            type.copy = [](void* to, const void* from) { *static_cast<T*>(to) = *static_cast<const T*>(from); };
        if constexpr (detail::Crosses<T>()) {
            type.get = [](const void* member) { return ToVariant(*static_cast<const T*>(member)); };
            type.set = [](void* member, const Variant& value) { *static_cast<T*>(member) = FromVariant<T>(value); };
        }

        if constexpr (detail::IsPlainValue<T> || detail::IsOptionalText<T> || std::is_same_v<T, Variant>) {
            type.kind = TypeKind::Value;
            if constexpr (!std::is_same_v<T, Variant>) type.value = detail::KindOf<T>();
            if constexpr (NamedEnum<T>) type.enumeration = &EnumOf<T>();
        } else if constexpr (std::is_same_v<T, ClassName>) {
            type.kind = TypeKind::Class;
            type.value = Variant::Kind::Text;
        } else if constexpr (detail::SharedArrayTraits<T>::value) {
            using List = typename T::element_type;
            type.kind = TypeKind::List;
            type.element = &TypeOf<typename List::value_type>;
            type.count = [](const void* member) {
                const T& list = *static_cast<const T*>(member);
                return list ? list->size() : 0;
            };
            type.resize = [](void* member, std::size_t count) {
                T& list = *static_cast<T*>(member);
                if (!list) list = std::make_shared<List>();
                list->resize(count);
            };
            if constexpr (!std::is_same_v<typename List::value_type, bool>)
                type.at = [](void* member, std::size_t i) -> void* { return &At(Deref(*static_cast<T*>(member)), i); };
            type.share = [](const void* member) -> std::shared_ptr<void> { return *static_cast<const T*>(member); };
            type.adopt = [](void* member, std::shared_ptr<void> list) {
                *static_cast<T*>(member) = std::static_pointer_cast<List>(std::move(list));
            };
        } else if constexpr (detail::PointerTraits<T>::value) {
            type.kind = TypeKind::Object;
            type.objectClass = &ClassOf<typename detail::PointerTraits<T>::Target>;
        } else if constexpr (detail::ListTraits<T>::value) {
            using Element = typename detail::ListTraits<T>::Element;
            type.kind = TypeKind::List;
            type.element = &TypeOf<Element>;
            type.count = [](const void* member) { return static_cast<const T*>(member)->size(); };
            type.resize = [](void* member, std::size_t count) { static_cast<T*>(member)->resize(count); };
            if constexpr (!std::is_same_v<Element, bool>)
                type.at = [](void* member, std::size_t i) -> void* { return &At(*static_cast<T*>(member), i); };
        } else if constexpr (detail::MapTraits<T>::value) {
            using Key = typename detail::MapTraits<T>::Key;
            type.kind = TypeKind::Map;
            type.key = &TypeOf<Key>;
            type.element = &TypeOf<typename detail::MapTraits<T>::Element>;
            type.count = [](const void* member) { return static_cast<const T*>(member)->size(); };
            type.insert = [](void* member, const Variant& key) -> void* {
                return &(*static_cast<T*>(member))[FromVariant<Key>(key)];
            };
            type.each = [](const void* member, const auto& visit) {
                for (const auto& [key, value] : *static_cast<const T*>(member)) visit(ToVariant<Key>(key), &value);
            };
        } else if constexpr (detail::ChoiceTraits<T>::value) {
            type.kind = TypeKind::Choice;
            type.choices = detail::ChoiceTraits<T>::Types();
            type.chosen = [](const void* member) -> std::pair<int, const void*> {
                const T& choice = *static_cast<const T*>(member);
                return {static_cast<int>(choice.index()) - 1,
                        std::visit([](const auto& held) -> const void* { return &held; }, choice)};
            };
            type.choose = &detail::ChoiceTraits<T>::Choose;
        } else if constexpr (Described<T>) {
            type.kind = TypeKind::Struct;
            type.objectClass = &ClassOf<T>;
            type.fields = &FieldsOf<T>;
            // Zero also where the class initialises its members otherwise.
            type.reset = [](void* member) {
                for (const FieldInfo& field : FieldsOf<T>())
                    if (field.type->reset) field.type->reset(field.In(member));
                if constexpr (requires(T & object) { object.OnLeftOut(); }) static_cast<T*>(member)->OnLeftOut();
            };
        } else if constexpr (std::is_class_v<T>) {
            type.objectClass = &ClassOf<T>;
        }
        return type;
    }();
    return info;
}

} // namespace base
