/*
 * Reads, writes, copies and deletes the client's text files, with one mutex around each access to
 * a file's text. Reading takes the bytes under the lock, then finds the encoding from them and
 * decodes outside it. Writing and appending see to the file and its folder first and take the lock
 * afterwards; the mutex is not recursive, so nothing that runs under it may call a method that
 * locks. Copying goes through a second name beside the target, and DeleteDir first checks that the
 * place belongs to the client.
 */
#include "common/files/FileIO.h"

#include "base/Error.h"
#include "base/Files.h"
#include "base/Text.h"
#include "engine/device/Application.h"
#include "logic/support/Debug.h"

#include <atomic>
#include <fstream>
#include <mutex>

namespace Utility {

namespace {

namespace fs = std::filesystem;
using ClientLogic::Debug;

/// Held for the whole of each reading and writing: appending can't be done aside.
std::mutex accessMutex;

// "a/b.txt" gives "a", and "/b.txt" gives an empty text, which CreateFolder passes over. A bare
// "b.txt" throws.
std::string FolderOf(const std::string& path) {
    const std::size_t end = path.rfind('/');
    if (end == std::string::npos) throw base::ArgumentError("the path has no folder: " + path);
    return path.substr(0, end);
}

// The file must exist by now. For a missing one file_size reports the largest number instead of 0,
// and the new file would begin without its mark.
void Append(const std::string& text, const std::string& path, const Encoding& encoding) {
    std::lock_guard lock(accessMutex);
    std::error_code ignored;
    const bool isEmpty = fs::file_size(path, ignored) == 0;
    std::ofstream file(path, std::ios::binary | std::ios::app);
    // The encoding's mark belongs at the very start, so it goes out only while the file is empty;
    // later pieces are encoded without it.
    file << Encoding{encoding.name, encoding.hasMark && isEmpty}.Encode(text);
    // Closing flushes what is still buffered, so the check below also sees a failure of the last
    // write.
    file.close();
    if (!file) throw base::InvalidOperation("can't write to " + path);
}

/// Whether a folder lies in what the system gives the client to write to, or is that folder.
bool IsOwnStorage(const fs::path& folder) {
    // Refused as it is written, before links are resolved.
    if (std::find(folder.begin(), folder.end(), "..") != folder.end()) return false;
    const engine::Application& application = engine::Application::Get();
    for (const base::Path& own : {application.persistentFolder, application.cacheFolder}) {
        if (own.empty()) continue;
        // Both sides are resolved first, so a link on the way can't make a foreign folder look
        // like an own one. With "/data/app" as own folder, "/data/app/x" gives "x" and the folder
        // itself ".", which both pass; "/data/other" gives "../other" and fails. A folder that
        // doesn't exist makes canonical throw, which DeleteDir catches.
        const fs::path inside = fs::canonical(folder).lexically_relative(fs::canonical(own));
        if (!inside.empty() && *inside.begin() != "..") return true;
    }
    return false;
}

/// A name beside a file that no other file has.
fs::path AsideOf(const std::string& path) {
    // Calls at the same time get different numbers. The numbers start at 0 again with each run, so
    // names left from an earlier one are skipped by the loop.
    static std::atomic<unsigned> counter{0};
    std::string aside;
    do aside = path + ".copying" + std::to_string(counter++);
    while (FileIO::FileExists(aside) || FileIO::DirectoryExists(aside));
    return aside;
}

void DeleteTree(const fs::path& folder) {
    // Listing a folder and removing its entries needs the owner's rights on the folder itself, so
    // they are added before the walk.
    fs::permissions(folder, fs::perms::owner_all, fs::perm_options::add);
    for (const fs::directory_entry& entry : fs::directory_iterator(folder)) {
        // is_directory follows links. Without the second test the walk would go on into the folder
        // that a link leads to and empty it.
        if (entry.is_directory() && !entry.is_symlink())
            DeleteTree(entry.path());
        else
            fs::remove(entry.path());
    }
    fs::remove(folder);
}

} // namespace

std::optional<std::string> FileIO::ReadFile(const std::string& path) {
    if (!FileExists(path)) {
        Debug::LogWarning("not find file: ", path);
        return {};
    }
    std::optional<std::string> content;
    {
        std::lock_guard lock(accessMutex);
        content = base::ReadFile(path);
    }
    // The file was there a moment ago, so a failure here is an exception and not the empty result
    // of a missing file.
    if (!content) throw base::InvalidOperation("can't read " + path);
    return FileEncoder::GetEncoding(*content, {}, path).Decode(*content);
}

FileIO::Lines FileIO::ReadFileByLine(const std::string& path, bool isFilter) {
    const std::optional<std::string> text = ReadFile(path);
    // A missing file gives no lines at all, not even the empty one that is added without the
    // filter.
    if (!text) return {};
    Lines lines = base::SplitLines(*text);
    if (isFilter)
        std::erase_if(lines, [](const std::string& line) { return line.empty() || line.find('#') != line.npos; });
    else
        lines.emplace_back();
    return lines;
}

void FileIO::WriteFile(std::string_view str, const std::string& path, const Encoding& encoding) {
    if (!FileExists(path)) {
        Debug::LogWarning("not find file: ", path);
        // Makes the folders too, and must come before the lock. A path without a folder throws
        // here, but only when the file is missing.
        CreateFile(path);
    }
    std::lock_guard lock(accessMutex);
    if (!base::WriteFile(path, encoding.Encode(str))) throw base::InvalidOperation("can't write " + path);
}

void FileIO::WriteFileByList(const Lines& strList, const std::string& path, const Encoding& encoding) {
    WriteFile(base::Join(strList, "\n"), path, encoding);
}

void FileIO::NewWriteFileByList(const Lines& strList, const std::string& path, const Encoding& encoding) {
    WriteFile(base::Join(strList, "\r\n"), path, encoding);
}

// CreateFile asks for the folder even when the file exists, so the path always needs a "/" here.
// It also makes sure that Append finds a file to measure.
void FileIO::WriteFileByAppend(std::string_view str, const std::string& path, const Encoding& encoding) {
    CreateFile(path);
    Append("\n" + std::string(str), path, encoding);
}

void FileIO::NewWriteFileByAppend(std::string_view str, const std::string& path, const Encoding& encoding) {
    if (!FileExists(path)) return WriteFileByAppend(str, path, encoding);
    Append("\r\n" + std::string(str), path, encoding);
}

void FileIO::CreateFile(const std::string& path) {
    CreateFolder(FolderOf(path));
    if (FileExists(path)) return;
    // Opened for appending and not for plain writing, so a file that another thread has made since
    // the check keeps its text.
    if (!std::ofstream(path, std::ios::app)) throw base::InvalidOperation("can't create " + path);
    Debug::Log("Create new file: ", path);
}

void FileIO::CreateFolder(const std::string& path) {
    if (path.empty() || DirectoryExists(path)) return;
    fs::create_directories(path);
    Debug::Log("Create new folder: ", path);
}

// Whatever exists and is no folder counts as a file. What can't be examined counts as missing, as
// does a link that leads nowhere.
bool FileIO::FileExists(const std::string& path) {
    std::error_code ignored;
    return fs::exists(path, ignored) && !fs::is_directory(path, ignored);
}

bool FileIO::DirectoryExists(const std::string& path) {
    std::error_code ignored;
    return fs::is_directory(path, ignored);
}

void FileIO::DeleFile(const std::string& path) {
    if (!FileExists(path)) return;
    fs::remove(path);
    Debug::Log("Delete file: ", path);
}

// Without `recursive` only an empty folder goes; a filled one stays and its error is logged as a
// warning.
void FileIO::DeleFolder(const std::string& path, bool recursive) {
    if (!DirectoryExists(path)) return;
    Debug::Log("Delete folder1: ", path);
    std::error_code error;
    if (recursive)
        fs::remove_all(path, error);
    else
        fs::remove(path, error);
    if (error) Debug::LogWarning(error.message());
}

bool FileIO::Copy(const std::string& sourceFileName, const std::string& destFileName, bool overwrite) {
    Debug::LogFormat("Copy:{0} to:{1}", sourceFileName, destFileName);
    if (!FileExists(sourceFileName)) {
        Debug::LogWarningFormat("File not exists:{0}", sourceFileName);
        return false;
    }
    // Chosen before the try block so that the handler can remove a half-made copy. It lies in the
    // target's folder, which keeps the rename within one file system.
    const base::Path aside = AsideOf(destFileName);
    try {
        CreateFolder(FolderOf(destFileName));
        // Caught below like any other failure: a warning in the log and false for the caller.
        if (!overwrite && FileExists(destFileName)) throw base::InvalidOperation("there is a file " + destFileName);
        fs::copy_file(sourceFileName, aside, fs::copy_options::overwrite_existing);
        // The target gets its name only when the copy is complete, so a failed copy leaves an
        // older target as it was.
        fs::rename(aside, destFileName);
        return true;
    } catch (const std::exception& error) {
        Debug::LogWarning(error.what());
        std::error_code ignored;
        fs::remove(aside, ignored);
        return false;
    }
}

void FileIO::CopyDirectory(const std::string& sourceDirectory, const std::string& destDirectory) {
    if (!DirectoryExists(sourceDirectory)) return Debug::LogFormat("{0} is missing!", sourceDirectory);
    // Listed before anything is copied: the target may lie inside the source.
    Lines files, folders;
    for (const fs::directory_entry& entry : fs::directory_iterator(sourceDirectory))
        (entry.is_directory() ? folders : files).push_back(entry.path().filename());
    if (files.empty()) Debug::LogFormat("no file in directory:{0}", sourceDirectory);
    // A file that can't be copied is logged by Copy and the rest goes on. Target folders are made
    // by Copy as well, so a source folder without files brings forth none.
    for (const std::string& name : files) Copy(sourceDirectory + "/" + name, destDirectory + "/" + name, true);
    for (const std::string& name : folders) CopyDirectory(sourceDirectory + "/" + name, destDirectory + "/" + name);
}

void FileIO::DeleteDir(const std::string& file) {
    try {
        if (!DirectoryExists(file)) return;
        const fs::path folder = file.substr(0, file.find_last_not_of('/') + 1); // "link/" is where the link leads
        if (!fs::is_symlink(folder)) {
            if (IsOwnStorage(folder)) DeleteTree(folder);
        } else if (IsOwnStorage(folder.parent_path())) {
            // A link is judged by the folder it lies in, since its target may be elsewhere. Only
            // the link goes.
            fs::remove(folder);
        }
    } catch (const std::exception&) {
        // what was deleted stays deleted
    }
}

} // namespace Utility
