#pragma once

#include "api/logic/LogicScripts.h"
#include "base/Text.h"
#include "logic/wire/CArray.h"
#include "logic/wire/CustomArray.h"
#include "logic/wire/CustomArrayByte.h"
#include "logic/wire/CustomArrayValue.h"
#include "logic/wire/CustomBitArray.h"
#include "logic/wire/FixedString.h"

namespace ClientLogic {

/// A visitor of field lists that opens the class of every member, under the name that it has in C++:
///
///     Records records(state);
///     records.Open<PDInviteInfo>();                               // with all the records and lists inside it
///     records.Open<POS>().Function("GetRadian", &POS::GetRadian); // and more than its fields
///
/// Opening a class again, also from another file, does no harm.
class Records {
public:
    explicit Records(script::State& state) : state_(state) {}

    /// Functions make new ones, or else its constructor without arguments.
    template<class T, class... F>
    script::ClassModule<T> Open(const F&... constructors) {
        if (IsOpen<T>()) return state_.GetClass<T>();
        auto record = OpenClass<T>(state_, Name<T>());
        if constexpr (sizeof...(F) > 0)
            record.Constructor(constructors...);
        else if constexpr (std::is_default_constructible_v<T>)
            record.New();
        record.Function("CopyFrom", [](T& self, const T& source) { self.CopyFrom(source); });
        if constexpr (requires(T& self, int32_t value) { self.CleanUp(value); })
            record.Function("CleanUp", [](T& self, std::optional<int32_t> value) { self.CleanUp(value.value_or(0)); });
        else
            record.Function("CleanUp", [](T& self) { self.CleanUp(); });
        if constexpr (requires(const T& self) { self.IsValid(); })
            record.Function("IsValid", [](const T& self) { return self.IsValid(); });
        if constexpr (base::Described<T>) std::make_unique<T>()->Fields(*this);
        return record;
    }

    template<class M, class... Marks>
    void operator()(const char*, M&, const Marks&...) {
        Add<M>();
    }
    /// Records and containers alike.
    template<class M, class... More>
    void Add() {
        if constexpr (std::is_class_v<M>) Add(static_cast<M*>(nullptr));
        (Add<More>(), ...);
    }

private:
    template<class T>
    bool IsOpen() const {
        return base::ClassOf<T>() && state_.GetClass<T>().Table().template Get<script::LuaFunction>("CopyFrom");
    }
    template<class T>
    static std::string Name() {
        return base::Replace(base::ClassRegistry::NameOf(typeid(T)), "ClientLogic.", "");
    }

    template<class T>
    void Add(T*) {
        Open<T>();
    }
    // A container of a fixed capacity has the operations of that of any capacity.
    template<int N>
    void Add(CustomArrayByte<N>*) {
        Derive<CustomArrayByte<N>, CustomArrayByte<>>();
    }
    template<int N>
    void Add(CustomBitArray<N>*) {
        Derive<CustomBitArray<N>, CustomBitArray<>>();
    }
    template<class Length, int N>
    void Add(FixedString<Length, N>*) {
        Derive<FixedString<Length, N>, FixedString<Length>>();
    }
    template<class T, int N>
    void Add(CArray<T, N>*) {
        Derive<CArray<T, N>, CArray<T>>();
    }
    template<class T, int N, class Count>
    void Add(CustomArrayValue<T, N, Count>*) {
        Derive<CustomArrayValue<T, N, Count>, CustomArrayValue<T>>();
    }
    template<class T, int N, class Count>
    void Add(CustomArray<T, N, Count>*) {
        AddList<CustomArray<T, N, Count>, T>();
    }
    template<class T, int N>
    void Add(CArrayEx<T, N>*) {
        AddList<CArrayEx<T, N>, T>();
    }

    template<class C, class AnySize>
    static void Derive() {
        if (!base::ClassOf<C>()) base::ClassRegistry::Register<C>("ClientLogic." + Name<C>()).template Base<AnySize>();
    }
    /// The records of a list stay in their slots, so scripts get them themselves.
    template<class List, class T>
    void AddList() {
        base::ClassRegistry::Register<List>("ClientLogic." + Name<List>());
        state_.GetClass<List>()
            .Indexer([](List& list, int32_t index) { return script::Part(list[index]); })
            .Function("GetSize", [](const List& list) { return list.GetSize(); });
        Add<T>();
    }

    script::State& state_;
};

} // namespace ClientLogic
