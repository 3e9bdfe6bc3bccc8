#pragma once

#include "common/objects/Singleton.h"
#include "engine/core/Worker.h"

#include <atomic>
#include <cstdint>
#include <iosfwd>
#include <span>
#include <string>
#include <vector>

/// Unpacks zip archives into folders, also in the background, and packs files and folders into them.
class ZipUtility : public Common::Singleton<ZipUtility> {
public:
    enum class ZIP_TYPE { FIRST_PACK, SUB_PACK, TAIL_PACK, TOTAL_PACK };

    struct ZipEntry {
        std::string Name;
        std::int64_t Size = 0, CompressedSize = 0;

        bool IsDirectory() const { return Name.ends_with('/'); }
    };

    /// Follows an unpacking. Its figures may be read from another thread.
    class UnzipCallback {
    public:
        virtual ~UnzipCallback() = default;
        virtual bool OnPreUnzipAll(std::istream& inputStream);
        /// False leaves the entry out.
        virtual bool OnPreUnzip(const ZipEntry&) { return true; }
        virtual void OnPostUnzip(const ZipEntry& entry) { unzipSize += entry.CompressedSize; }
        virtual void OnFinished(bool result);

        /// The second stays below the first by the headers of the archive.
        std::atomic<std::int64_t> totalSize = 0, unzipSize = 0;
        /// Finished, but not completed: it has failed.
        std::atomic<bool> unzipCompleted = false, unzipFinished = false;
    };

    class ZipCallback {
    public:
        virtual ~ZipCallback() = default;
        /// False leaves the entry out, and all that is in it.
        virtual bool OnPreZip(const ZipEntry&) { return true; }
        virtual void OnPostZip(const ZipEntry&) {}
        virtual void OnFinished(bool result) { zipCompleted = result; }

        bool zipCompleted = false;
    };

    /// An archive that is being written.
    class ZipOutputStream;

    /// Stops the unpacking before, which then has failed.
    void UnzipFileThread(std::string filePathName, std::string outputPath,
                         std::shared_ptr<UnzipCallback> unzipCallback);
    void StopZipThread();

    /// Folders are made only for entries of their own. An entry that would leave the folder fails the unpacking; what
    /// has been written by then stays.
    static bool UnzipFile(const std::string& filePathName, const std::string& outputPath,
                          UnzipCallback* unzipCallback = nullptr, const engine::StopToken& stop = {});
    static bool UnzipFile(std::istream& inputStream, const std::string& outputPath,
                          UnzipCallback* unzipCallback = nullptr, const engine::StopToken& stop = {});
    static bool UnzipFile(std::span<const std::uint8_t> fileBytes, const std::string& outputPath,
                          UnzipCallback* unzipCallback = nullptr);

    static bool Zip(const std::vector<std::string>& fileOrDirectoryArray, const std::string& outputPathName,
                    ZipCallback* zipCallback = nullptr);
    static bool ZipFile(const std::string& filePathName, const std::string& parentRelPath,
                        ZipOutputStream& zipOutputStream, ZipCallback* zipCallback);
    /// A file that can't be read makes it false, but the others are packed.
    static bool ZipDirectory(const std::string& path, const std::string& parentRelPath,
                             ZipOutputStream& zipOutputStream, ZipCallback* zipCallback);

private:
    engine::Worker zipThread;
};
