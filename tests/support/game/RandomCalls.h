/*
 * Fuzzes script classes from inside Lua. The constructor runs one chunk that gathers the functions
 * of the class table into a list of operations and defines the globals `calls`, `reached` and
 * `total`; the other methods are short texts that use those globals in the same state. Each call
 * picks an operation, invents arguments, runs it under pcall and remembers what went through, so
 * later calls build on the objects and arguments of earlier ones.
 */
#pragma once

#include "script/binding/State.h"

#include <gtest/gtest.h>

/// Calls the operations of some classes at random, with right and wrong arguments: each has to answer or raise a script
/// error. --gtest_random_seed gives other calls.
class RandomCalls {
public:
    /// Both are expressions: a table of the classes, and a list of objects to begin with.
    RandomCalls(script::State& lua, const std::string& classes, const std::string& objects) : lua_(lua) {
        // Everything is joined into one chunk, so that the two locals are visible to the functions
        // of Caller. Without the flag the seed is 0, and each run makes the same calls.
        lua.RunText("math.randomseed(" + std::to_string(GTEST_FLAG_GET(random_seed)) +
                    ") local classes, objects = " + classes + ", " + objects + Caller);
    }
    // May be repeated: kept objects, models and the count of reached operations carry over from
    // the earlier calls.
    void Make(int count) { lua_.RunText("calls(" + std::to_string(count) + ")"); }
    /// Of the operations, those that took a call at all.
    double ShareReached() { return lua_.RunText("return reached / total").at(0).ToDouble(); }

private:
    // The operations are sorted because the order of pairs may vary, which would spoil the
    // repetition by seed. Up to three objects of a kind are kept, newest first. An operation
    // counts as reached at its first success, when it has no model yet. In `call`, `mended` is the
    // last position replaced: if argument 2 is refused, each kind is tried there until the refusal
    // moves, say to 3, which is then mended by recursion.
    static constexpr const char* Caller = R"(
        local function any(list) return list[math.random(#list)] end
        local small = {-1, 0, 1, 2, 3, 4, 7, 100} -- for constructors, whose capacities may take all the memory
        local plain = {0, 0, 1, 1, 2, 3, 4, 7, 100, -1, 255, 65536, 2^31 - 1, -2^31, 2^32 - 1, 1e300, 0/0, true, false,
                       '', 'int', 'byte', 'Mira', '火\255', uint64.New('18446744073709551614'), int64.New(-1), {}, {1, 2}, function() end}

        local operations = {}
        for className, class in pairs(classes) do
            for name, call in pairs(class) do
                if type(call) == 'function' then
                    table.insert(operations, {id = className .. name, isNew = name == 'New', call = call})
                end
            end
        end
        table.sort(operations, function(a, b) return a.id < b.id end)

        -- The last few objects of each kind that calls have answered.
        local kindOf, kept, kinds = debug.getmetatable, {}, {}
        local function keep(value)
            if type(value) == 'table' and type(value[1]) == 'userdata' then value = value[1] end
            if type(value) ~= 'userdata' then return end
            local kind = kindOf(value)
            if not kept[kind] then kept[kind], kinds[#kinds + 1] = {}, kind end
            table.insert(kept[kind], 1, value)
            kept[kind][4] = nil
        end
        for _, value in ipairs(objects) do keep(value) end

        -- Mostly of the kinds with which the operation last went through.
        local function invent(operation)
            local model = math.random(4) > 1 and operation.model
            local arguments = {size = model and model.size or math.random(0, 4)}
            for i = 1, arguments.size do
                arguments[i] = any(model and kept[kindOf(model[i])] or operation.isNew and small or plain)
                if type(arguments[i]) == 'table' then arguments[i] = {unpack(arguments[i])} end -- some are filled
            end
            return arguments
        end
        -- Where a new operation refuses an argument, one object of each kind is offered in its place.
        local function call(operation, arguments, mended)
            local isDone, result = pcall(operation.call, unpack(arguments, 1, arguments.size))
            local refused = not isDone and not operation.model and tonumber(result:match('bad argument #(%d)'))
            if not refused or refused <= mended then return isDone, result, refused end
            for _, kind in ipairs(kinds) do
                arguments[refused] = any(kept[kind])
                local isDone, result, next = call(operation, arguments, refused)
                if next ~= refused then return isDone, result end
            end
        end

        reached, total = 0, #operations
        function calls(count)
            for _ = 1, count do
                local operation = any(operations)
                local arguments = invent(operation)
                local isDone, result = call(operation, arguments, 0)
                if isDone then
                    if not operation.model then reached = reached + 1 end
                    operation.model = arguments
                    keep(result)
                end
            end
            collectgarbage()
        end)";

    // Only a reference: the state has to outlive this object.
    script::State& lua_;
};
