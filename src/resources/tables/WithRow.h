#pragma once

#include "common/objects/NewObject.h"
#include "resources/tables/LocalLogicData.h"

/// Gives a script the row of its own class:
///
///     class SkillBlink : public WithRow<SkillBlinkData, Skill> { … _data->distance … };
///
/// With a row of another class it can't be made. Where its class adds no fields, `Least` names the one that will do.
template<class Data, class Base, class Least = Data>
class WithRow : public Base {
public:
    using Row = Data;

    void LoadConfigFromObject(const std::shared_ptr<LocalLogicData>& row) override {
        Base::LoadConfigFromObject(row);
        _data = std::dynamic_pointer_cast<const Least>(row);
        if (!_data) throw base::InvalidCast("the row is no " + base::ClassRegistry::NameOf(typeid(Least)));
    }

protected:
    base::Shared<const Least> _data;
};

/// A new script of the class that a row names, with that row. An error when there is no such T, or the row doesn't fit.
template<class T>
std::unique_ptr<T> NewScript(const std::shared_ptr<LocalLogicData>& row) {
    const base::ClassName& type = base::Deref(row).scriptType;
    auto script = Common::NewObject<T>(type.Find());
    if (!script) throw base::InvalidCast(type.name + " is no " + base::ClassRegistry::NameOf(typeid(T)));
    script->LoadConfigFromObject(row);
    return script;
}

/// Registers a script as one of the kind `Root`. Its row class, unless it is known already, gets the script's name with
/// "Data" behind it.
template<class Script, class Root>
void RegisterScript(const std::string& name) {
    base::ClassRegistry::Register<Script>(name).template Base<Root>();
    if constexpr (requires { typename Script::Row; }) {
        using Row = typename Script::Row;
        if (!base::ClassOf<Row>()) base::ClassRegistry::Register<Row>(name + "Data").template Base<LocalLogicData>();
    }
}
