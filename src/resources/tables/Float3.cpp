#include "resources/tables/Float3.h"

#include "base/Format.h"

const Float3 Float3::zero(0, 0, 0), Float3::one(1, 1, 1);

std::string Float2::ToString() const { return base::Format("({0},{1})", _x, _y); }
std::string Float3::ToString() const { return base::Format("({0},{1},{2})", _x, _y, _z); }
std::string Float4::ToString() const { return base::Format("({0},{1},{2},{3})", _x, _y, _z, _w); }

void Float3::Set(int index, float value) {
    if (index == 0) _x = value;
    if (index == 1) _y = value;
    if (index == 2) _z = value;
}

void Float3::Normalized() {
    const float length = base::Vec3{_x, _y, _z}.Length();
    if (length > 0) *this = {_x / length, _y / length, _z / length};
}
