#pragma once

#include "base/Error.h"
#include "script/binding/Stack.h"

namespace script {

/// How a C++ type crosses to scripts and back, see Value.h.
template<class T>
struct Value;

/// A failed script, with its traceback.
class ScriptError : public base::Error {
public:
    using Error::Error;
};

/// Access to a state from C++. It keeps the state open, and leaves the stack as it was.
class StackFrame : public Stack {
public:
    /// With room for that many values and some more.
    explicit StackFrame(Core& core, std::size_t values = 0);
    ~StackFrame();
    StackFrame(const StackFrame&) = delete;
    StackFrame& operator=(const StackFrame&) = delete;

protected:
    const int top_;
};

/// A value that C++ keeps in a script state. Copies share it; the last one gives it back. It is dead once the state is
/// closed.
class Reference {
public:
    Reference() = default;
    /// Takes the value from the top of the stack.
    explicit Reference(Stack& stack);

    bool IsAlive() const;
    explicit operator bool() const { return IsAlive(); }
    /// NullReference for a dead one.
    void PushTo(Stack& stack) const;
    /// One value for all references to one table or function.
    const void* Identity() const;

protected:
    struct Slot;
    /// NullReference for a dead one.
    Core& TheCore() const;

    std::shared_ptr<Slot> slot_;
};

/// A call from C++ into a script. What is pushed first is the function, then come its arguments.
class ProtectedCall : public StackFrame {
public:
    explicit ProtectedCall(Core& core, std::size_t arguments = 0);
    /// Gives the number of results, which then stand on top of the stack. ScriptError when the script fails.
    int Run(int results);
};

class LuaFunction : public Reference {
public:
    using Reference::Reference;

    /// False too while the state waits for a running script in order to close.
    bool IsAlive() const;
    explicit operator bool() const { return IsAlive(); }

    /// Calls it with any values. When it is dead nothing happens, and a default value comes back. A script that returns
    /// nothing gives a default value too, one that returns another kind of value an ArgumentError.
    template<class R = void, class... A>
    R Call(const A&... arguments) const {
        if (!IsAlive()) return R();
        ProtectedCall call(TheCore(), sizeof...(A));
        PushTo(call);
        (Value<std::decay_t<const A>>::Push(call, arguments), ...);
        call.Run(std::is_void_v<R> ? 0 : 1);
        if constexpr (!std::is_void_v<R>) {
            const int result = call.Top();
            if (call.IsNil(result)) return R();
            call.Require(result, Value<R>::parameter, "result of a script function");
            return Value<R>::Read(call, result);
        }
    }
    /// With all its results.
    base::VariantList CallList(const base::VariantList& arguments) const;
};

/// A table of a script. Operations fill the tables that scripts hand them through it.
///
/// Text keys obey the table's metatable, numbers go straight to the table. Reading gives a default value for what is
/// absent, of another kind or can't be read; nothing converts. Writing fails when the metatable does.
class LuaTable : public Reference {
public:
    using Reference::Reference;

    template<class T>
    void Push(std::string_view key, const T& value) {
        PushAt(key, value);
    }
    template<class T>
    void Push(int key, const T& value) {
        PushAt(key, value);
    }
    /// Replaces what the key held by a new table.
    LuaTable AddTable(std::string_view key);
    LuaTable AddTable(int key);
    /// Writes the values at 1 to n, through the metatable; what stands behind them stays.
    void SetPushArgs(const base::VariantList& values);

    template<class T>
    T Get(std::string_view key) const {
        return GetAt<T>(key);
    }
    template<class T>
    T Get(int key) const {
        return GetAt<T>(key);
    }
    double GetDouble(std::string_view key) const { return Get<double>(key); }
    double GetDouble(int key) const { return Get<double>(key); }
    std::string GetString(std::string_view key) const { return Get<std::string>(key); }
    std::int64_t GetLong(std::string_view key) const { return Get<std::int64_t>(key); }
    LuaTable GetLuaTable(std::string_view key) const { return Get<LuaTable>(key); }
    LuaTable GetLuaTable(int key) const { return Get<LuaTable>(key); }

    /// Puts a function at a free number of the table, and gives that.
    int AddReference(const LuaFunction& function);
    /// Runs the function at a number, if there is one. What goes wrong there is told to the global function `handler`
    /// of the scripts, or logged without one; false then.
    bool CallReference(int number, const char* handler) const;

    int Length() const;
    /// The whole table as a list or map.
    template<class T>
    T To() const {
        StackFrame frame(TheCore());
        PushTo(frame);
        return Value<T>::Read(frame, frame.Top());
    }

private:
    template<class K, class T>
    void PushAt(K key, const T& value) {
        StackFrame frame(TheCore());
        PushTo(frame);
        Value<std::decay_t<const T>>::Push(frame, value);
        SetTop(frame, key);
    }
    template<class T, class K>
    T GetAt(K key) const {
        StackFrame frame(TheCore());
        PushTo(frame);
        GetTop(frame, key);
        const int index = frame.Top();
        return !frame.IsNil(index) && frame.Fits(index, Value<T>::parameter, true) ? Value<T>::Read(frame, index) : T();
    }
    /// Takes the value on top of the stack into the table below it.
    static void SetTop(Stack& stack, std::string_view key);
    static void SetTop(Stack& stack, int key);
    /// Takes the key and the value on top of the stack into the table below them.
    static void SetOrdinary(Stack& stack);
    /// Pushes a field of the table on top of the stack.
    static void GetTop(Stack& stack, std::string_view key);
    static void GetTop(Stack& stack, int key);
};

} // namespace script

#include "script/binding/Value.h"
