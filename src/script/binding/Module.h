#pragma once

#include "script/binding/Operation.h"

namespace script {

struct ClassRecord;

/// Registers operations under the name of a table or class. Each takes one line:
///
///     state.GetModule("LuaInterfaces.ItemInterface")
///         .Function("GetItem", &ItemInterface::GetItem)
///         .Function("GetItemNum", Over<int(int)>(&ItemInterface::GetItemNum),
///                   Over<int(const ItemBox*, int)>(&ItemInterface::GetItemNum))
///         .Variable("MaxQuality", &ItemInterface::MaxQuality);
///     state.GetClass<BaseUI>().Function("Show", &BaseUI::Show);
///
/// The signature says what scripts give and get; Value.h has every type. An object is a pointer where it may be nil and
/// a reference where it must be there. Numbers and tables taken by plain reference (`float& x`, `LuaTable& result`)
/// come back as further results. `std::optional` may be left out, `ExtraArguments` takes the rest, and `std::function`,
/// `Delegate` or `LuaFunction` a script function, which does nothing once the state is closed. Exceptions reach the
/// script as its errors. A name that is taken is an error.
class Module {
public:
    Module(Core& core, LuaTable table, std::string path, ClassRecord* record)
        : core_(core), table_(std::move(table)), path_(std::move(path)), record_(record) {}

    /// Functions, member functions or lambdas without captures. Several are overloads: the first one that fits the
    /// arguments runs.
    template<class... F>
    Module& Function(std::string_view name, const F&... overloads) {
        AddFunction(name, {MakeOverload(overloads)...});
        return *this;
    }
    /// A value that scripts read, and write where there is a setter or where it is a variable or member itself.
    template<class G, class S>
    Module& Variable(std::string_view name, const G& get, const S& set) {
        AddVariable(name, MakeOverload(get), MakeOverload(set));
        return *this;
    }
    template<class G>
    Module& Variable(std::string_view name, const G& get) {
        if constexpr (requires { sizeof(detail::Place<G>); })
            AddVariable(name, detail::Place<G>::Getter(get), detail::Place<G>::Setter(get));
        else
            AddVariable(name, MakeOverload(get), {});
        return *this;
    }
    template<class T>
    Module& Constant(std::string_view name, const T& value) {
        StackFrame frame(core_);
        Value<std::decay_t<const T>>::Push(frame, value);
        AddValue(frame, name);
        return *this;
    }
    /// A table of an enumeration's names and numbers.
    template<class E>
    Module& Enum(std::string_view name) {
        AddEnum(name, base::EnumOf<E>());
        return *this;
    }

    const LuaTable& Table() const { return table_; }

protected:
    void AddFunction(std::string_view name, std::vector<Overload> overloads, bool constructor = false);
    void AddVariable(std::string_view name, const Overload& get, const Overload& set);
    void AddIndexer(const Overload& get, const Overload& set);
    void AddEnum(std::string_view name, const base::EnumInfo& info);
    void AddValue(Stack& stack, std::string_view name);
    void RequireFree(Stack& stack, std::string_view name) const;

    Core& core_;
    LuaTable table_;
    std::string path_;
    ClassRecord* record_; // null for a plain table
};

/// What scripts can do with the objects of a class, and with the class itself. Described members (base/Fields.h) and
/// registered operations of the class need no line here. The functions "__tostring" and "__eq" serve `tostring` and
/// `==`; give the second before any derived class is used.
template<class T>
class ClassModule : public Module {
public:
    explicit ClassModule(Module module) : Module(std::move(module)) {}

    /// "New" makes an object, which the script then shares.
    template<class... A>
    ClassModule& New() {
        return Constructor([](A... arguments) { return std::make_shared<T>(arguments...); });
    }
    /// "New" makes an object by one of these functions.
    template<class... F>
    ClassModule& Constructor(const F&... overloads) {
        AddFunction("New", {MakeOverload(overloads)...}, true);
        return *this;
    }
    /// `object[index]`, and `object[index] = value` where there is a setter.
    template<class G, class S = Overload>
    ClassModule& Indexer(const G& get, const S& set = {}) {
        AddIndexer(MakeOverload(get), MakeOverload(set));
        return *this;
    }
};

} // namespace script
