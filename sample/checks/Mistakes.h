#pragma once

#include <exception>
#include <string>
#include <vector>

namespace sample {

/// What is wrong with the sources of a world, a line each with its file. All of it is told at once.
class Mistakes {
public:
    void Add(const std::string& file, const std::string& what);
    /// Takes what the reading of a file throws.
    template<class F>
    void Try(const std::string& file, F&& read) {
        try {
            read();
        } catch (const std::exception& error) {
            Add(file, error.what());
        }
    }
    /// InvalidOperation with all lines, if there are any.
    void Raise() const;

private:
    std::vector<std::string> lines_;
};

} // namespace sample
