/*
 * Converts cells in the order of the arguments given to Read. Each ReadOne takes exactly one cell
 * through Next, so that order has to match the columns.
 */
#include "resources/tables/TextCells.h"

#include "base/Numbers.h"
#include "resources/tables/ConfigFunction.h"

namespace {

template<class T>
T Number(std::optional<T> number, const std::string& cell) {
    if (!number) throw base::FormatError("no number: " + cell);
    return *number;
}

template<class T>
std::vector<T> List(const base::SharedArray<T>& values) {
    // A null array becomes an empty list.
    return values ? *values : std::vector<T>();
}

} // namespace

// The position moves on before the cell is parsed, so after a bad number the next read takes the
// following cell.
const std::string& TextCells::Next() { return base::At(cells_, next_++); }

void TextCells::ReadOne(int& value) {
    const std::string& cell = Next();
    value = Number(base::ParseInt32(cell), cell);
}

void TextCells::ReadOne(float& value) {
    const std::string& cell = Next();
    value = Number(base::ParseFloat(cell), cell);
}

void TextCells::ReadOne(std::vector<int>& values) { values = List(ConfigFunction::GetIntFromCombineStr(Next())); }
void TextCells::ReadOne(std::vector<float>& values) { values = List(ConfigFunction::GetFloatFromCombineStr(Next())); }
