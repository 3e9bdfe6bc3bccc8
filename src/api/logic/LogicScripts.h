#pragma once

// What the files that name the logic's classes to scripts share. Scripts find these classes in the table ClientLogic.

#include "base/Statics.h"
#include "script/binding/State.h"

namespace ClientLogic {

// RegisterLogicScripts calls them in this order.
void RegisterStreamScripts(script::State& state);
void RegisterContainerScripts(script::State& state);
void RegisterServiceScripts(script::State& state);
void RegisterRecordScripts(script::State& state);
void RegisterObjectScripts(script::State& state);

/// Registers a class, after its base class, and opens it as `ClientLogic.<name>`.
template<class T, class Base = void>
script::ClassModule<T> OpenClass(script::State& state, const std::string& name) {
    [[maybe_unused]] auto builder = base::ClassRegistry::Register<T>("ClientLogic." + name);
    if constexpr (!std::is_void_v<Base>) builder.template Base<Base>();
    if constexpr (requires { &T::ToString; }) builder.Operation("ToString", &T::ToString);
    return state.GetClass<T>("ClientLogic." + name);
}

/// A process-wide object, for scripts to keep until the statics are reset.
template<class T>
base::ObjectRef ProcessWide(T& object) {
    static base::StaticSlot<script::Lent<T>, base::ResetStage::Scripts> loan;
    return loan.Get(object);
}

} // namespace ClientLogic
