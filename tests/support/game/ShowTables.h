#pragma once

/// Functions for the scripts of tests. `printed(value)` tells a table as "{1,2,Name=a}", a vector as "(1,0,2)" and a
/// set of flags as "[0 3]". `filled(operation, …)` gives the table that an operation fills after its other arguments.
inline constexpr const char* ShowTables = R"(
    function printed(value)
        if type(value) == 'userdata' and pcall(function() return value.GetValidNum end) then
            local set = {}
            for i = 0, value:GetMaxNum() - 1 do if value[i] then table.insert(set, i) end end
            return '[' .. table.concat(set, ' ') .. ']'
        end
        if type(value) ~= 'table' then return tostring(value) end
        if value.z then return ('(%g,%g,%g)'):format(value.x, math.abs(value.y) < 1e-3 and 0 or value.y, value.z) end
        local parts, keys = {}, {}
        for i, each in ipairs(value) do parts[i] = printed(each) end
        for key in pairs(value) do if not parts[key] then table.insert(keys, key) end end
        table.sort(keys, function(a, b) return tostring(a) < tostring(b) end)
        for _, key in ipairs(keys) do table.insert(parts, key .. '=' .. printed(value[key])) end
        return '{' .. table.concat(parts, ',') .. '}'
    end
    function filled(operation, ...)
        local arguments, count = {...}, select('#', ...) + 1
        arguments[count] = {}
        operation(unpack(arguments, 1, count))
        return arguments[count]
    end)";
