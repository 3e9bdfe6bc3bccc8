/*
 * Compares two byte ranges after checking their bounds, and writes a three-part vector as text in
 * the form (x,y,z).
 */
#include "logic/net/ValueHelper.h"

namespace ClientLogic {

bool ValueHelper::Memcmp_Byte(std::span<const uint8_t> src1, int32_t src_offset1, std::span<const uint8_t> src2,
                              int32_t src_offset2, int32_t count) {
    const auto inside = [count](std::span<const uint8_t> bytes, int32_t offset) {
        // Adding in 64 bits keeps offset 2147483647 plus count 1 from wrapping to a negative
        // number and passing the test.
        return offset >= 0 && int64_t{offset} + count <= static_cast<int64_t>(bytes.size());
    };
    if (!inside(src1, src_offset1) || !inside(src2, src_offset2)) return false;
    // The count is tested first because memcmp would take a negative count as a huge size_t.
    return count <= 0 || std::memcmp(src1.data() + src_offset1, src2.data() + src_offset2, count) == 0;
}

std::string Common::Base::Float3::ToString() const {
    return '(' + base::NumberText(_x) + ',' + base::NumberText(_y) + ',' + base::NumberText(_z) + ')';
}

} // namespace ClientLogic
