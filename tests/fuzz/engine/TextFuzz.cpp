#include "engine/canvas/TextLayout.h"

/// Sets any text, as other players send it, in fields of several widths.
extern "C" int LLVMFuzzerTestOneInput(const char* data, std::size_t size) {
    using namespace engine;
    for (const Vec2 field : {Vec2{}, Vec2{30, 0}, Vec2{100, 40}}) {
        const TextLayout layout({data, size}, {}, field, true);
        int next = 0;
        for (const TextLayout::Line& line : layout.Lines()) {
            if (line.first != next) __builtin_trap(); // every character belongs to one line
            next += line.count;
        }
    }
    return 0;
}
