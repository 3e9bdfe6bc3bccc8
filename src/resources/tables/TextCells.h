#pragma once

#include <span>
#include <string>
#include <vector>

/// Reads the cells of a text row one after another. A missing cell, or a number that is none, is an error.
class TextCells {
public:
    explicit TextCells(std::span<const std::string> cells) : cells_(cells) {}

    template<class... T>
    void Read(T&... values) {
        (ReadOne(values), ...);
    }
    const std::string& Next();
    bool IsAtEnd() const { return next_ >= cells_.size(); }

private:
    void ReadOne(std::string& value) { value = Next(); }
    void ReadOne(int& value);
    void ReadOne(float& value);
    // Lists are combined in one cell, see ConfigFunction.
    void ReadOne(std::vector<int>& values);
    void ReadOne(std::vector<float>& values);

    std::span<const std::string> cells_;
    std::size_t next_ = 0;
};
