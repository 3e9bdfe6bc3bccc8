#pragma once

#include "base/Math.h"

#include <string>

namespace Common {

/// Geometry on the ground, where heights don't count. Directions are those of the game server: radians from +x toward
/// +z.
class CommonHelper {
    using Vec3 = base::Vec3;

public:
    static float SurfaceSqrDistance(Vec3 src1, Vec3 src2);
    static float SurfaceSqrtDistance(Vec3 src1, Vec3 src2) { return std::sqrt(SurfaceSqrDistance(src1, src2)); }
    static bool DistIsNear(Vec3 src, Vec3 dest, float check_dist) {
        return SurfaceSqrDistance(src, dest) <= check_dist * check_dist;
    }
    static bool DistIsFar(Vec3 src, Vec3 dest, float dist) { return !DistIsNear(src, dest, dist); }

    static float AngleToRadian(float angle) { return angle * base::Pi / 180; }
    static float RadianToAngle(float radian) { return radian * 180 / base::Pi; }
    static float GetRadian(Vec3 src, Vec3 dest) { return std::atan2(dest.z - src.z, dest.x - src.x); }
    /// The opposite direction.
    static float INVERSE_DIR(float radian) {
        return radian + base::Pi > base::Pi ? radian - base::Pi : radian + base::Pi;
    }
    /// The direction in [-pi, pi].
    static float ConvertRadianRange(float radian);
    /// At height 0.
    static Vec3 GetRotatePos(Vec3 src, float dir, float radius);

    /// `radian` is the full opening, half of it on each side of the direction.
    static bool CheckInSector(Vec3 center_pos, float center_dir, float radius, float radian, Vec3 target_dest_pos);
    /// A rectangle around its centre, with its length along the direction.
    static bool CheckInRect(Vec3 center_pos, float center_dir, float width, float length, Vec3 target_dest_pos);

    // The borders of a map.
    /// To the nearest point inside.
    static void Fix(Vec3& vec, float min_x, float min_z, float max_x, float max_z);
    /// Takes a point outside to the border, see GetIntersection.
    static void FixPosByDir(Vec3& pos, float dir, float max_x, float max_z, float min_x, float min_z);
    /// Where the line through the point meets the border of the axis that it runs closer to. False when that lies
    /// outside; the output is then the nearest point inside. Leaves its height alone.
    static bool GetIntersection(Vec3& output, Vec3 src_pos, float dir, float max_x, float max_z, float min_x,
                                float min_z);

    /// Adds the time of day, "01:02:05". Fields below 0 are left out.
    static void GetTimeStr(int value, std::string& sb);
    /// Who called, the outermost first, as "Class.operation()" on a line each; without those whose names the program
    /// doesn't carry.
    static std::string GetStackTraceModelName();
};

} // namespace Common
