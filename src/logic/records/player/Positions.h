#pragma once

#include "logic/wire/Record.h"

namespace ClientLogic {

/// A point of the world. The ground is X-Z: distances, angles and validity leave the height out.
class POS : public Record<POS> {
public:
    float Y = 0, X = 0, Z = 0;

    POS() = default;
    POS(float x, float z) : X(x), Z(z) {}
    /// One for everybody, to be filled and handed on within a call.
    static POS& GetIns();

    void Init(float x, float y, float z) {
        X = x;
        Y = y;
        Z = z;
    }
    void Init(float x, float z) { Init(x, 0, z); }

    bool IsValid() const { return X + Z > 0.0001f; }
    float GetDist_Sqr(const POS& dest) const { return (dest.X - X) * (dest.X - X) + (dest.Z - Z) * (dest.Z - Z); }
    float GetDist_Sqrt(const POS& dest) const;
    float GetDist_Sqrt(float x, float z) const { return GetDist_Sqrt(POS(x, z)); }
    /// Radians from +X towards +Z.
    float GetRadian(const POS& dest) const;
    bool DistIsNear(const POS& dest, float check_dist) const { return GetDist_Sqr(dest) <= check_dist * check_dist; }
    bool DistIsFar(const POS& dest, float dist) const { return !DistIsNear(dest, dist); }
    std::string ToString() const;

    template<class V>
    void Fields(V& v) {
        v("Y", Y);
        v("X", X);
        v("Z", Z);
    }
};

/// A point and the direction in which somebody stands there.
class SCENE_POS : public Record<SCENE_POS> {
public:
    POS Pos;
    float Dir = 0;

    void SetPos(const POS& pos) { Pos.CopyFrom(pos); }
    POS& GetPos() { return Pos; }
    const POS& GetPos() const { return Pos; }
    void SetDir(float dir) { Dir = dir; }
    float GetDir() const { return Dir; }
    std::string ToString() const;

    template<class V>
    void Fields(V& v) {
        v("Pos", Pos);
        v("Dir", Dir);
    }
};

/// One running instance of a map: the map, its line, and who owns it where it is a copy of somebody's own. A new key is
/// all zero, a clean one names nothing.
class SCENE_KEY : public Record<SCENE_KEY> {
public:
    uint64_t OwnerID = 0;
    uint16_t MapID = 0;
    uint8_t OwnerType = 0;
    uint8_t LineID = 0;

    template<class V>
    void Fields(V& v) {
        v("OwnerID", OwnerID, base::ResetTo(INVALID_ID));
        v("MapID", MapID, base::ResetTo(INVALID_ID));
        v("OwnerType", OwnerType, base::ResetTo(INVALID_ID));
        v("LineID", LineID, base::ResetTo(INVALID_ID));
    }
};

} // namespace ClientLogic
