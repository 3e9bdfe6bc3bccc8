/*
 * Tests distances, sectors, rectangles and map borders on the x-z plane, and writes times and call
 * stacks as text. The area checks build on SurfaceSqrDistance and GetRadian. FixPosByDir hands
 * points outside the map to GetIntersection, which clamps one axis through Fix and solves the line
 * for the other.
 */
#include "common/geometry/CommonHelper.h"

#include "base/Text.h"
#include "logic/support/ValueHelper.h"

#include <array>
#include <cxxabi.h>
#include <dlfcn.h>
#include <execinfo.h>
#include <memory>

namespace Common {

using base::Pi, base::Vec3;
using ClientLogic::ValueHelper;

float CommonHelper::SurfaceSqrDistance(Vec3 src1, Vec3 src2) {
    const float x = src1.x - src2.x, z = src1.z - src2.z;
    return x * x + z * z;
}

float CommonHelper::ConvertRadianRange(float radian) {
    radian = std::fmod(radian, 2 * Pi);
    return std::abs(radian) > Pi ? radian - std::copysign(2 * Pi, radian) : radian;
}

Vec3 CommonHelper::GetRotatePos(Vec3 src, float dir, float radius) {
    return {src.x + std::cos(dir) * radius, 0, src.z + std::sin(dir) * radius};
}

bool CommonHelper::CheckInSector(Vec3 center_pos, float center_dir, float radius, float radian, Vec3 target_dest_pos) {
    if (SurfaceSqrDistance(center_pos, target_dest_pos) > radius * radius) return false;
    float difference = std::abs(GetRadian(center_pos, target_dest_pos) - center_dir);
    // Two directions in [-pi, pi] can differ by up to 2 pi. Beyond pi the shorter way round
    // counts, so 3 and -3 are about 0.28 apart.
    if (difference > Pi) difference = 2 * Pi - difference;
    return difference * 2 <= radian;
}

bool CommonHelper::CheckInRect(Vec3 center_pos, float center_dir, float width, float length, Vec3 target_dest_pos) {
    const float distance = SurfaceSqrtDistance(center_pos, target_dest_pos);
    const float turn = GetRadian(center_pos, target_dest_pos) - center_dir;
    // Sine and cosine split the offset into its parts across and along the direction. Both repeat
    // every 2 pi, so the turn needs no folding.
    return std::abs(distance * std::sin(turn)) <= width / 2 && std::abs(distance * std::cos(turn)) <= length / 2;
}

void CommonHelper::Fix(Vec3& vec, float min_x, float min_z, float max_x, float max_z) {
    vec.x = ValueHelper::FIX_VALUE(vec.x, min_x, max_x);
    vec.z = ValueHelper::FIX_VALUE(vec.z, min_z, max_z);
}

void CommonHelper::FixPosByDir(Vec3& pos, float dir, float max_x, float max_z, float min_x, float min_z) {
    // The point is source and output at once, which works because GetIntersection takes its source
    // by value.
    if (pos.x < min_x || pos.x > max_x || pos.z < min_z || pos.z > max_z)
        GetIntersection(pos, pos, dir, max_x, max_z, min_x, min_z);
}

bool CommonHelper::GetIntersection(Vec3& output, Vec3 src_pos, float dir, float max_x, float max_z, float min_x,
                                   float min_z) {
    const float line = ConvertRadianRange(dir), back = std::abs(INVERSE_DIR(line));
    Vec3 inside = src_pos;
    Fix(inside, min_x, min_z, max_x, max_z);
    // Here the line runs closer to the z axis, so its tangent isn't small and can be divided by.
    // With borders 0 to 10, the point (5, 14) and a tangent of 2 give z 10 and x 5 + (10 - 14) / 2
    // = 3.
    if (ValueHelper::Between(back, Pi / 4, Pi * 3 / 4)) {
        output.z = inside.z;
        output.x = back == Pi / 2 ? inside.x : src_pos.x + (inside.z - src_pos.z) / std::tan(line);
    } else {
        output.x = inside.x;
        output.z = back == 0 ? inside.z : src_pos.z + std::tan(line) * (inside.x - src_pos.x);
    }
    if (min_x <= output.x && output.x <= max_x && min_z <= output.z && output.z <= max_z) return true;
    Fix(output, min_x, min_z, max_x, max_z);
    return false;
}

void CommonHelper::GetTimeStr(int value, std::string& sb) {
    const auto add = [&](int field, const char* end) {
        if (field < 0) return;
        if (field <= 9) sb += '0';
        sb += std::to_string(field) + end;
    };
    // Whole days drop out: 90061 becomes 3661 and adds "01:01:01".
    value %= 24 * 3600;
    add(value / 3600, ":");
    add(value / 60 % 60, ":");
    add(value % 60, "");
}

std::string CommonHelper::GetStackTraceModelName() {
    std::array<void*, 64> frames;
    const int count = backtrace(frames.data(), static_cast<int>(frames.size()));
    std::string text;
    // Frame 0 is this function itself.
    for (int i = 1; i < count; ++i) {
        Dl_info place;
        if (!dladdr(frames[i], &place) || !place.dli_sname) continue;
        // The demangled name is allocated with malloc, hence the free. It is null for names that
        // aren't mangled C++, which are then used as they stand.
        const std::unique_ptr<char, void (*)(void*)> name(
            abi::__cxa_demangle(place.dli_sname, nullptr, nullptr, nullptr), &std::free);
        std::string caller = name ? name.get() : place.dli_sname;
        caller = base::Replace(caller.substr(0, caller.find('(')), "::", ".");
        // Frames come innermost first, so each goes in front of the text.
        text = caller + "()\n" + text;
    }
    return text;
}

} // namespace Common
