/*
 * Unpacks zip archives to disk and packs files and folders into new ones with libzip. Unpacking
 * from a path, from bytes or on the worker ends up in the stream overload of UnzipFile, which
 * reads the archive through ServeStream and lets ExtractAll write one entry after the other. For
 * packing, Zip owns one ZipOutputStream, ZipFile and ZipDirectory add to it, and Close writes the
 * archive. Helpers throw; the public functions turn that into a logged false.
 */
#include "resources/storage/ZipUtility.h"

#include "base/Files.h"
#include "logic/support/Debug.h"

#include <algorithm>
#include <deque>
#include <fstream>
#include <sstream>
#include <zip.h>

namespace fs = std::filesystem;
using ClientLogic::Debug;
using ZipEntry = ZipUtility::ZipEntry;

namespace {

constexpr std::size_t ChunkSize = 10240;
constexpr zip_uint32_t CompressionLevel = 6;

using Archive = std::unique_ptr<zip_t, decltype([](zip_t* archive) { zip_discard(archive); })>;
using OpenEntry = std::unique_ptr<zip_file_t, decltype([](zip_file_t* file) { zip_fclose(file); })>;

// Hands the result back, so that a caller can report and return in one statement.
template<class Callback>
bool Finish(Callback* callback, bool result) {
    if (callback) callback->OnFinished(result);
    return result;
}

// Seeks to the end and then back, so the caller's read position survives. The flags are cleared
// first because tellg gives -1 on a failed stream.
std::int64_t LengthOf(std::istream& stream) {
    stream.clear();
    const auto position = stream.tellg();
    const auto length = stream.seekg(0, std::ios::end).tellg();
    stream.seekg(position);
    return length;
}

/// A stream as a source of the library.
zip_int64_t ServeStream(void* user, void* data, zip_uint64_t length, zip_source_cmd_t command) {
    auto& stream = *static_cast<std::istream*>(user);
    // A read that hits the end sets the fail flag, which would make the next seek or tell fail
    // too.
    stream.clear();
    switch (command) {
    case ZIP_SOURCE_SUPPORTS:
        return ZIP_SOURCE_SUPPORTS_SEEKABLE;
    case ZIP_SOURCE_OPEN:
        return stream.seekg(0) ? 0 : -1;
    case ZIP_SOURCE_READ:
        // The count may be smaller than asked for: with 300 bytes left and 8192 wanted it is 300,
        // and at the end it is 0.
        return stream.read(static_cast<char*>(data), static_cast<std::streamsize>(length)).gcount();
    case ZIP_SOURCE_TELL:
        return stream.tellg();
    case ZIP_SOURCE_SEEK: {
        const auto& seek = *static_cast<const zip_source_args_seek_t*>(data);
        const auto from = seek.whence == SEEK_SET   ? std::ios::beg
                          : seek.whence == SEEK_CUR ? std::ios::cur
                                                    : std::ios::end;
        return stream.seekg(seek.offset, from) ? 0 : -1;
    }
    case ZIP_SOURCE_STAT: {
        auto& stat = *static_cast<zip_stat_t*>(data);
        stat.size = static_cast<zip_uint64_t>(LengthOf(stream));
        // The library trusts only the fields whose flag is set, here the size alone.
        stat.valid |= ZIP_STAT_SIZE;
        return sizeof stat;
    }
    case ZIP_SOURCE_ERROR: {
        const zip_error_t error{ZIP_ER_READ, 0, nullptr};
        return zip_error_to_data(&error, data, length);
    }
    // Closing and freeing need no work, since the stream belongs to the caller.
    default:
        return 0;
    }
}

// The archive goes on reading from the stream, so the stream must outlive it.
Archive OpenArchive(std::istream& stream) {
    zip_source_t* const source = zip_source_function_create(ServeStream, &stream, nullptr);
    Archive archive(source ? zip_open_from_source(source, ZIP_RDONLY, nullptr) : nullptr);
    if (archive) return archive;
    // The library takes over the source only when opening succeeds; after a failure it is still
    // ours to free.
    zip_source_free(source);
    throw base::FormatError("it is no zip archive, or a damaged one");
}

// The folder of the target must exist: otherwise the file doesn't open, the loop is skipped and
// the flush throws.
void Extract(zip_t* archive, zip_uint64_t index, const base::Path& target, const engine::StopToken& stop) {
    const OpenEntry entry(zip_fopen_index(archive, index, 0));
    if (!entry) throw base::FormatError(zip_strerror(archive));
    std::ofstream file(target, std::ios::binary | std::ios::trunc);
    char chunk[ChunkSize];
    // Zero is the end of the entry, a negative size an error. An entry of 25000 bytes takes at
    // least three rounds.
    for (zip_int64_t size; file && (size = zip_fread(entry.get(), chunk, ChunkSize)) != 0;) {
        if (size < 0) throw base::FormatError(zip_file_strerror(entry.get()));
        // Asked for each chunk, so a stop also takes effect in the middle of a large file. The
        // part written so far stays on disk.
        if (stop.IsStopped()) throw base::InvalidOperation("it was stopped");
        file.write(chunk, size);
    }
    // Pushes out what is still buffered, so that a full disk shows up here and not in the
    // destructor, which can't report it.
    if (!file.flush()) throw base::InvalidOperation(target.string() + " can't be written");
}

void ExtractAll(zip_t* archive, const std::string& folder, ZipUtility::UnzipCallback* callback,
                const engine::StopToken& stop) {
    const auto count = static_cast<zip_uint64_t>(zip_get_num_entries(archive, 0));
    for (zip_uint64_t index = 0; index < count; ++index) {
        zip_stat_t stat;
        if (zip_stat_index(archive, index, 0, &stat) != 0) throw base::FormatError(zip_strerror(archive));
        const ZipEntry entry{stat.name, static_cast<std::int64_t>(stat.size),
                             static_cast<std::int64_t>(stat.comp_size)};
        // An entry left out here gets no OnPostUnzip, so its size is missing from unzipSize.
        if (entry.Name.empty() || (callback && !callback->OnPreUnzip(entry))) continue;
        const auto target = base::SafeJoin(folder, entry.Name);
        if (!target) throw base::FormatError("the entry " + entry.Name + " leaves its folder");
        if (entry.IsDirectory()) {
            // A folder has no content to extract, and OnPostUnzip isn't called for it.
            fs::create_directories(*target);
            continue;
        }
        Extract(archive, index, *target, stop);
        if (callback) callback->OnPostUnzip(entry);
    }
}

// An empty side brings no slash: "" and "a.txt" give "a.txt", "dir" and "a.txt" give "dir/a.txt".
std::string Combine(const std::string& folder, const std::string& name) {
    return folder.empty() ? name : name.empty() ? folder : folder + '/' + name;
}

} // namespace

bool ZipUtility::UnzipCallback::OnPreUnzipAll(std::istream& inputStream) {
    // The length of the packed archive, to be comparable with unzipSize, which adds up compressed
    // sizes.
    totalSize = LengthOf(inputStream);
    return true;
}

void ZipUtility::UnzipCallback::OnFinished(bool result) {
    // Set before the finished flag, so a thread that sees unzipFinished reads the final result.
    unzipCompleted = result;
    unzipFinished = true;
}

void ZipUtility::UnzipFileThread(std::string filePathName, std::string outputPath,
                                 std::shared_ptr<UnzipCallback> unzipCallback) {
    StopZipThread(); // first, since it may report to the same callback
    if (unzipCallback) {
        // Reset before the worker starts, so that nobody who polls afterwards takes the end of an
        // earlier run for this one.
        unzipCallback->totalSize = unzipCallback->unzipSize = 0;
        unzipCallback->unzipCompleted = unzipCallback->unzipFinished = false;
    }
    // Captures copies of the paths and a share of the callback, which keeps them alive while the
    // worker runs.
    zipThread.Start("Unzip", [=](const engine::StopToken& stop) {
        Debug::Log("ZipThreadProc started！");
        if (UnzipFile(filePathName, outputPath, unzipCallback.get(), stop)) Debug::Log("ZipThread.Abort！");
    });
}

void ZipUtility::StopZipThread() {
    if (zipThread.IsRunning()) Debug::Log("ZipThread.Abort！");
    zipThread.Stop();
}

// Reports the end itself only when it can't open the file; otherwise the stream overload does, so
// OnFinished comes once.
bool ZipUtility::UnzipFile(const std::string& filePathName, const std::string& outputPath, UnzipCallback* unzipCallback,
                           const engine::StopToken& stop) {
    if (filePathName.empty() || outputPath.empty()) return Finish(unzipCallback, false);
    std::ifstream file(filePathName, std::ios::binary);
    if (file) return UnzipFile(file, outputPath, unzipCallback, stop);
    Debug::LogErrorFormat("_filePathName:{0} _outputPath:{1} can't be opened", filePathName, outputPath);
    return Finish(unzipCallback, false);
}

bool ZipUtility::UnzipFile(std::istream& inputStream, const std::string& outputPath, UnzipCallback* unzipCallback,
                           const engine::StopToken& stop) {
    if (outputPath.empty()) return Finish(unzipCallback, false);
    try {
        if (unzipCallback) unzipCallback->OnPreUnzipAll(inputStream);
        fs::create_directories(outputPath);
        // The temporary archive lives until ExtractAll returns and is discarded then, also when
        // that throws.
        ExtractAll(OpenArchive(inputStream).get(), outputPath, unzipCallback, stop);
    } catch (const std::exception& error) {
        // A stop arrives here as well, as the exception from Extract, and so counts as a failure.
        Debug::LogError("[ZipUtility.UnzipFile]: ", error.what());
        return Finish(unzipCallback, false);
    }
    return Finish(unzipCallback, true);
}

bool ZipUtility::UnzipFile(std::span<const std::uint8_t> fileBytes, const std::string& outputPath,
                           UnzipCallback* unzipCallback) {
    if (fileBytes.empty()) return Finish(unzipCallback, false);
    // The stream holds its own copy of the bytes. No stop token is passed on, so this runs to its
    // end.
    std::istringstream stream(std::string(fileBytes.begin(), fileBytes.end()));
    return UnzipFile(stream, outputPath, unzipCallback);
}

// Collects the entries and writes the archive in one go. Without a successful Close the destructor
// discards them, and none reaches the disk.
class ZipUtility::ZipOutputStream {
public:
    explicit ZipOutputStream(const base::Path& path) {
        if (path.has_parent_path()) fs::create_directories(path.parent_path());
        // An archive that exists already is replaced, not extended.
        archive_.reset(zip_open(path.c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr));
        if (!archive_) throw base::InvalidOperation(path.string() + " can't be written");
    }
    void AddFolder(const std::string& name) { Check(zip_dir_add(archive_.get(), name.c_str(), ZIP_FL_ENC_UTF_8)); }
    void AddFile(const std::string& name, std::string content) {
        // A deque doesn't move its elements as it grows, so the pointer handed to the library
        // stays valid.
        const std::string& kept = contents_.emplace_back(std::move(content));
        zip_source_t* const source = zip_source_buffer(archive_.get(), kept.data(), kept.size(), 0);
        // A name that is already taken fails: "a/x.txt" and "b/x.txt" passed to Zip both become
        // "x.txt", and the second is refused.
        const zip_int64_t index = zip_file_add(archive_.get(), name.c_str(), source, ZIP_FL_ENC_UTF_8);
        // Once added, the source belongs to the archive; after a failure it must be freed before
        // Check throws.
        if (index < 0) zip_source_free(source);
        Check(zip_set_file_compression(archive_.get(), Check(index), ZIP_CM_DEFLATE, CompressionLevel));
    }
    void Close() {
        // Closing frees the archive only on success. Then release keeps the deleter off it; after
        // a failure Check throws and the deleter discards it.
        Check(zip_close(archive_.get()));
        (void)archive_.release();
    }

private:
    zip_uint64_t Check(zip_int64_t result) const {
        if (result < 0) throw base::InvalidOperation(zip_strerror(archive_.get()));
        return static_cast<zip_uint64_t>(result);
    }

    // Declared before the archive and so destroyed after it.
    std::deque<std::string> contents_; // the library reads them as it closes
    Archive archive_;
};

bool ZipUtility::Zip(const std::vector<std::string>& fileOrDirectoryArray, const std::string& outputPathName,
                     ZipCallback* zipCallback) {
    if (fileOrDirectoryArray.empty() || outputPathName.empty()) return Finish(zipCallback, false);
    bool isWhole = false;
    try {
        ZipOutputStream output(outputPathName);
        // Stops at the first path that fails. What was added by then is still written by Close,
        // but the result is false.
        isWhole = std::ranges::all_of(fileOrDirectoryArray, [&](const std::string& path) {
            if (fs::is_directory(path)) return ZipDirectory(path, "", output, zipCallback);
            return fs::is_regular_file(path) && ZipFile(path, "", output, zipCallback);
        });
        output.Close();
    } catch (const std::exception& error) {
        Debug::LogError("[ZipUtility.Zip]: ", error.what());
        isWhole = false;
    }
    return Finish(zipCallback, isWhole);
}

bool ZipUtility::ZipFile(const std::string& filePathName, const std::string& parentRelPath,
                         ZipOutputStream& zipOutputStream, ZipCallback* zipCallback) {
    try {
        ZipEntry entry{Combine(parentRelPath, base::Path(filePathName).filename().string())};
        // Leaving a file out is no failure, so the packing still counts as whole.
        if (zipCallback && !zipCallback->OnPreZip(entry)) return true;
        auto content = base::ReadFile(filePathName);
        if (!content) throw base::InvalidOperation(filePathName + " can't be read");
        // Known only to OnPostZip; OnPreZip sees 0. The compressed size stays 0, as compression
        // waits for Close.
        entry.Size = static_cast<std::int64_t>(content->size());
        zipOutputStream.AddFile(entry.Name, std::move(*content));
        if (zipCallback) zipCallback->OnPostZip(entry);
        return true;
    } catch (const std::exception& error) {
        Debug::LogError("[ZipUtility.ZipFile]: ", error.what());
        return false;
    }
}

bool ZipUtility::ZipDirectory(const std::string& path, const std::string& parentRelPath,
                              ZipOutputStream& zipOutputStream, ZipCallback* zipCallback) {
    try {
        const std::string name = base::Path(path).filename().string(), relPath = Combine(parentRelPath, name);
        const ZipEntry entry{relPath + '/'};
        if (zipCallback && !zipCallback->OnPreZip(entry)) return true;
        // A path with a slash at its end, such as "data/", has an empty name: its content then
        // goes straight into the parent, without a folder entry.
        if (!name.empty()) zipOutputStream.AddFolder(entry.Name);

        std::vector<std::string> files, folders;
        for (const auto& item : fs::directory_iterator(path))
            (item.is_directory() ? folders : files).push_back(item.path().string());
        // Folders list their items in no fixed order; sorting makes the order of entries
        // repeatable.
        std::ranges::sort(files);
        std::ranges::sort(folders);
        bool isWhole = true;
        // The operator evaluates its right side even after a failure, so the remaining files are
        // still packed.
        for (const std::string& file : files) isWhole &= ZipFile(file, relPath, zipOutputStream, zipCallback);
        for (const std::string& folder : folders)
            isWhole &= ZipDirectory(folder, relPath, zipOutputStream, zipCallback);
        if (zipCallback) zipCallback->OnPostZip(entry);
        return isWhole;
    } catch (const std::exception& error) {
        Debug::LogError("[ZipUtility.ZipDirectory]: ", error.what());
        return false;
    }
}
