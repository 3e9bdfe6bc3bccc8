#pragma once

#include "common/files/FileEncoder.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Utility {

/// The client's own text files: whole texts and lists of lines, in the encoding that a file has. Folders that are
/// missing are made, and the log tells what changes. Usable from any thread; a file holds either its old or its new
/// text, also for a reader on another thread.
///
/// What the system refuses is an exception; copying and deleting whole folders log it instead.
class FileIO {
public:
    using Lines = std::vector<std::string>;

    /// Nothing for a missing file.
    static std::optional<std::string> ReadFile(const std::string& path);
    /// With the filter, lines that are empty or hold a "#" are left out; without it one empty line follows the last.
    static Lines ReadFileByLine(const std::string& path, bool isFilter);

    static Encoding GetDefaultEncoding(bool encoderShouldEmitUTF8Identifier) {
        return {"UTF-8", encoderShouldEmitUTF8Identifier};
    }
    static void WriteFile(std::string_view str, const std::string& path, const Encoding& encoding = {});
    static void WriteFileWithoutBom(std::string_view str, const std::string& path) { WriteFile(str, path); }
    /// Line feeds between the lines, none behind the last.
    static void WriteFileByList(const Lines& strList, const std::string& path, const Encoding& encoding = {});
    static void WriteFileByListWithoutBom(const Lines& strList, const std::string& path) {
        WriteFileByList(strList, path);
    }
    /// Carriage returns and line feeds between the lines, none behind the last.
    static void NewWriteFileByList(const Lines& strList, const std::string& path, const Encoding& encoding = {});
    static void WriteFileByStringList(const Lines& strList, const std::string& path) {
        NewWriteFileByList(strList, path);
    }
    /// A line feed, then the text; a new file begins so too.
    static void WriteFileByAppend(std::string_view str, const std::string& path, const Encoding& encoding = {});
    /// A carriage return and a line feed, then the text; a new file begins with a line feed alone.
    static void NewWriteFileByAppend(std::string_view str, const std::string& path, const Encoding& encoding = {});

    /// An empty file, unless there is one. The path has a folder.
    static void CreateFile(const std::string& path);
    static void CreateFolder(const std::string& path);
    static bool FileExists(const std::string& path);
    static bool DirectoryExists(const std::string& path);
    static void DeleFile(const std::string& path);
    static void DeleFolder(const std::string& path, bool recursive);
    static bool Copy(const std::string& sourceFileName, const std::string& destFileName, bool overwrite);
    static void CopyDirectory(const std::string& sourceDirectory, const std::string& destDirectory);
    /// Deletes a folder with all that is in it, write-protected or not, and says nothing when that fails. Only inside
    /// the client's own storage; links are deleted, not followed.
    static void DeleteDir(const std::string& file);
};

} // namespace Utility
