/*
 * Reads and writes whole files, and checks names before they become paths. A write goes to a
 * temporary file beside the target, whose name carries the process id and a shared counter so that
 * writers running at once don't meet, and a rename then puts it in place. The name checks work on
 * the text alone and don't look at the disk.
 */
#include "base/Files.h"

#include "base/Log.h"

#include <atomic>
#include <cerrno>
#include <fstream>
#include <unistd.h>

namespace base {

std::optional<std::string> ReadFile(const Path& path) {
    std::error_code error;
    if (!std::filesystem::is_regular_file(path, error)) return {};
    std::ifstream file(path, std::ios::binary);
    const std::uintmax_t size = std::filesystem::file_size(path, error);
    if (error) return {};
    std::string content(size, '\0');
    if (!file.read(content.data(), static_cast<std::streamsize>(content.size()))) return {};
    return content;
}

bool WriteFile(const Path& path, std::string_view content) {
    static std::atomic<unsigned> counter{0};
    std::error_code error;
    if (path.has_parent_path()) std::filesystem::create_directories(path.parent_path(), error);
    Path aside = path;
    aside += ".new" + std::to_string(getpid()) + "_" + std::to_string(counter++);
    {
        errno = 0;
        std::ofstream file(aside, std::ios::binary | std::ios::trunc);
        file.write(content.data(), static_cast<std::streamsize>(content.size()));
        file.close();
        // Opening, writing and closing are judged together, since a failure in one leaves the
        // stream failed. Success also clears an error from making the folders, which then did not
        // matter.
        if (file)
            error.clear();
        else if (!error) // which would be the reason
            error = {errno != 0 ? errno : EIO, std::generic_category()};
    }
    if (!error) std::filesystem::rename(aside, path, error);
    if (!error) return true;
    Log::Warning("could not write " + path.filename().string() + ": " + error.message());
    std::error_code ignored;
    std::filesystem::remove(aside, ignored);
    errno = error.value();
    return false;
}

std::optional<Path> SafeJoin(const Path& folder, std::string_view name) {
    if (name.empty() || name.front() == '/' ||
        name.find_first_of(std::string_view("\\:\0", 3)) != std::string_view::npos)
        return {};
    // Counts how deep below the folder the path stands: "a/../b" ends at 1 and passes, "a/../../b"
    // reaches -1 and gives nothing, and "a/.." ends at 0, the folder itself, which gives nothing
    // either.
    int depth = 0;
    for (const Path& element : Path(name)) {
        if (element == "..")
            --depth;
        else if (element != "." && !element.empty())
            ++depth;
        if (depth < 0) return {};
    }
    if (depth == 0) return {};
    return (folder / Path(name)).lexically_normal();
}

bool IsPlainFileName(std::string_view name) {
    return !name.empty() && name != "." && name != ".." &&
           name.find_first_of(std::string_view("/\\:\0", 4)) == std::string_view::npos;
}

} // namespace base
