#pragma once

#include "script/binding/Module.h"

namespace script {

/// A script state with the language's libraries and whatever is registered with it. Main thread only.
class State {
public:
    /// The source of a module by its name ("UI/Login/LoginPanel"); nothing when there is none. Serves `require` and
    /// RunFile.
    using Loader = std::function<std::optional<std::string>(const std::string& name)>;

    State();
    ~State() { Close(); }
    State(const State&) = delete;
    State& operator=(const State&) = delete;

    void SetLoader(Loader loader);
    /// Runs a text and gives its results. ScriptError when it fails. `name` shows in tracebacks.
    base::VariantList RunText(std::string_view text, const std::string& name = "text");
    base::VariantList RunFile(const std::string& name);

    LuaTable Globals();
    LuaTable NewTable();
    /// A global function, also inside tables ("Panel.Show"). Without one the name is logged, and what comes back is
    /// dead.
    LuaFunction GetFunction(std::string_view name);

    /// A table of operations, made when it isn't there: "LuaInterfaces.ItemInterface".
    Module GetModule(std::string_view path);
    /// A class whose objects scripts handle. It has to be in the class registry, its base classes too.
    template<class T>
    ClassModule<T> GetClass(std::string_view path = {}) {
        return ClassModule<T>(OpenClass(base::ClassOf<T>(), path));
    }

    /// Runs the garbage collector until nothing more is to be had.
    void CollectAll();
    /// Ends the state; every reference into it is dead from then on. While a script runs, that waits until it has
    /// returned. Closing twice is closing once.
    void Close();
    bool IsOpen() const;

    /// For what goes beyond this binding. The thread that runs now.
    lua_State* Raw() const;

private:
    Core& Open();
    Module OpenClass(const base::ClassInfo* info, std::string_view path);
    std::shared_ptr<Core> core_;
};

} // namespace script
