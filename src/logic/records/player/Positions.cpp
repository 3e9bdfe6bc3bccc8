/*
 * Instantiates the position records and holds their distance, angle and text functions that aren't
 * inline.
 */
#include "logic/records/player/Positions.h"

#include "logic/wire/RecordOperations.h"

namespace ClientLogic {

template class Record<POS>;
template class Record<SCENE_POS>;
template class Record<SCENE_KEY>;

POS& POS::GetIns() {
    static POS instance;
    return instance;
}

float POS::GetDist_Sqrt(const POS& dest) const { return std::sqrt(GetDist_Sqr(dest)); }
// The Z difference goes first: from the origin to X 0, Z 1 gives about 1.57, a quarter turn.
float POS::GetRadian(const POS& dest) const { return std::atan2(dest.Z - Z, dest.X - X); }

std::string POS::ToString() const {
    return "x=" + base::NumberText(X) + "\r\nz=" + base::NumberText(Z) + "\r\ny=" + base::NumberText(Y);
}

std::string SCENE_POS::ToString() const { return "Dir:" + base::NumberText(Dir) + "\r\npos:" + Pos.ToString(); }

} // namespace ClientLogic
