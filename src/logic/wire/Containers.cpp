/*
 * Compiles the members of both value containers once for seven integer types; the headers declare
 * these instances extern, so a type listed there but not here could fail to link.
 */
#include "logic/wire/CArray.h"
#include "logic/wire/CustomArrayValue.h"

namespace ClientLogic {

template class CArray<uint8_t>;
template class CArray<int16_t>;
template class CArray<uint16_t>;
template class CArray<int32_t>;
template class CArray<uint32_t>;
template class CArray<int64_t>;
template class CArray<uint64_t>;

template class CustomArrayValue<uint8_t>;
template class CustomArrayValue<int16_t>;
template class CustomArrayValue<uint16_t>;
template class CustomArrayValue<int32_t>;
template class CustomArrayValue<uint32_t>;
template class CustomArrayValue<int64_t>;
template class CustomArrayValue<uint64_t>;

} // namespace ClientLogic
