/*
 * Checks text file handling against real files in a temporary folder: how bytes are assigned an
 * encoding, how texts and lists are written, read and appended, and how folders are copied and
 * deleted. Most tests write through FileIO and then compare the raw bytes, so that line breaks and
 * encoding marks are checked as well as the text. Messages caught by a LogRecorder are part of the
 * expected results. The storage folder of the Application and the table of TxtBuilder are reached
 * through static calls, so those tests end with a reset of the statics.
 */
#include "common/files/FileIO.h"

#include "base/Error.h"
#include "base/Log.h"
#include "base/Statics.h"
#include "common/files/TxtBuilder.h"
#include "common/nodes/VexaExpand.h"
#include "engine/device/Application.h"
#include "support/base/TempFolder.h"

using namespace Utility;
using namespace std::string_literals;

namespace {

// Gives the undecoded content, with "(none)" for a file that can't be read, so a missing file
// shows up as a failed comparison.
std::string Bytes(const std::string& path) { return base::ReadFile(path).value_or("(none)"); }

} // namespace

TEST(FileEncoder, TellsEncodingsApart) {
    const Encoding other{"GBK", false};
    // The UTF-32LE mark begins with the UTF-16LE mark, so the longer one has to be tried first.
    // The s suffix keeps the zero bytes in the string, and the split literals stop the A from
    // being read as another hex digit of the escape before it.
    const struct {
        std::string bytes;
        const char* name;
        bool hasMark;
    } cases[] = {
        {"\0\0\xFE\xFF\0\0\0A"s, "UTF-32BE", true},
        {"\xFF\xFE\0\0"s, "UTF-32LE", true},
        {"\xFF\xFE"
         "A\0"s,
         "UTF-16LE", true},
        {"\xFE\xFF\0A"s, "UTF-16BE", true},
        {"\xEF\xBB\xBF"
         "A",
         "UTF-8", true},
        {"ABC", "UTF-8", false},
        {"\xC3\xA9", "UTF-8", false},
        {"\xF8\x88\x80\x80\x80", "UTF-8", false}, // only the form of the bytes counts
        {"\xC3\x28", "GBK", false},
        {"a\xE9", "GBK", false},
        {"\xEF\xBB", "GBK", false}, // a cut mark
        {"\xFF\x80\x80\x80\x80\x80\x80\x80", "GBK", false},
    };
    // The same bytes go through the detection in memory and the one for files, which must agree on
    // each case.
    for (const auto& c : cases) {
        const Encoding expected{c.name, c.hasMark};
        EXPECT_EQ(VexaExpand::GetEncoding(c.bytes, other), expected) << c.name << c.bytes;
        EXPECT_EQ(FileEncoder::GetEncoding(c.bytes, other, "x"), expected) << c.name << c.bytes;
    }
    // Only the given count of bytes is compared: the third one, '?' instead of 0xBF, matters with
    // 3 but not with 2.
    EXPECT_TRUE(VexaExpand::CheckBytes("\xEF\xBB?", 2, {0xEF, 0xBB, 0xBF}));
    EXPECT_FALSE(VexaExpand::CheckBytes("\xEF\xBB?", 3, {0xEF, 0xBB, 0xBF}));
    // A file with one byte says nothing; the same bytes in memory are well-formed.
    EXPECT_EQ(FileEncoder::GetEncoding("A", other, "x"), other);
    EXPECT_EQ(VexaExpand::GetEncoding("A", other), Encoding());
    EXPECT_THROW(FileEncoder::GetEncoding("/no/such/file"s), base::Error);
}

TEST(FileIO, WritesAndReadsTexts) {
    const TempFolder folder;
    base::LogRecorder log;
    const std::string path = folder / "lists/pack.txt";
    // The list is joined with "\n" and gets no break after the last entry. Reading by line still
    // yields a final empty line; passing true drops empty lines and those starting with '#'.
    FileIO::WriteFileByList({"a", "#b", "", "c"}, path);
    EXPECT_EQ(log.Texts(),
              (std::vector<std::string>{"not find file: " + path, "Create new folder: " + (folder / "lists"),
                                        "Create new file: " + path}));
    EXPECT_EQ(Bytes(path), "a\n#b\n\nc");
    EXPECT_EQ(FileIO::ReadFileByLine(path, false), (FileIO::Lines{"a", "#b", "", "c", ""}));
    EXPECT_EQ(FileIO::ReadFileByLine(path, true), (FileIO::Lines{"a", "c"}));

    // This variant joins with "\r\n", and each character takes two bytes after the mark. ReadFile
    // is told no encoding: it finds it from the mark, which it leaves out of the text.
    FileIO::NewWriteFileByList({"a", "b"}, path, {"UTF-16LE", true});
    EXPECT_EQ(Bytes(path), "\xFF\xFE"
                           "a\0\r\0\n\0b\0"s);
    EXPECT_EQ(FileIO::ReadFile(path), "a\r\nb");
    FileIO::WriteFile("甲", path, FileIO::GetDefaultEncoding(true));
    EXPECT_EQ(Bytes(path), "\uFEFF甲");
    EXPECT_EQ(FileIO::ReadFile(path), "甲");

    const std::string notes = folder / "notes.txt";
    // The expected bytes have a break before the first text and none after the last.
    FileIO::NewWriteFileByAppend("x", notes);
    FileIO::NewWriteFileByAppend("y", notes);
    FileIO::WriteFileByAppend("z", notes);
    EXPECT_EQ(Bytes(notes), "\nx\r\ny\nz");

    log.Clear();
    EXPECT_EQ(FileIO::ReadFile(folder / "none"), std::nullopt);
    EXPECT_TRUE(FileIO::ReadFileByLine(folder / "none", false).empty());
    EXPECT_EQ(log.Texts(base::LogType::Warning), std::vector<std::string>(2, "not find file: " + (folder / "none")));
    // Here notes is a regular file, so no folder can be created below it.
    EXPECT_THROW(FileIO::WriteFile("x", notes + "/below/a/file"), std::exception);
}

TEST(FileIO, CopiesAndDeletes) {
    const TempFolder folder;
    const std::string a = folder / "from/a", b = folder / "from/deep/b";
    FileIO::WriteFile("a", a);
    FileIO::WriteFile("b", b);
    base::LogRecorder log;
    EXPECT_FALSE(FileIO::Copy(folder / "none", folder / "x", true));
    EXPECT_TRUE(log.Contains("File not exists:" + (folder / "none")));
    // With false as the last argument an existing target is kept and the result is false; a
    // missing target is created together with its folders.
    EXPECT_FALSE(FileIO::Copy(a, b, false));
    EXPECT_EQ(Bytes(b), "b");
    EXPECT_TRUE(FileIO::Copy(a, folder / "new/folder/a", false));
    EXPECT_EQ(Bytes(folder / "new/folder/a"), "a");

    // The target lies inside the source, so a walk that also visited its own output would go on
    // into deep/deep/deep without end.
    FileIO::CopyDirectory(folder / "from", folder / "from/deep"); // into itself
    EXPECT_EQ(Bytes(folder / "from/deep/a"), "a");
    EXPECT_EQ(Bytes(folder / "from/deep/deep/b"), "b");

    FileIO::DeleFolder(folder / "from", false);
    EXPECT_TRUE(FileIO::FileExists(a)) << "it isn't empty";
    FileIO::DeleFolder(folder / "from", true);
    EXPECT_FALSE(FileIO::DirectoryExists(folder / "from"));
}

TEST(FileIO, WipesFoldersInsideItsOwnStorageOnly) {
    base::Statics::Reset();
    const TempFolder folder;
    engine::Application::Get().persistentFolder = folder / "private";
    FileIO::WriteFile("x", folder / "private/pack/deep/file");
    FileIO::WriteFile("x", folder / "photos/mine");
    std::filesystem::create_directory_symlink(folder / "photos", folder / "private/pack/link");
    // On POSIX an ordinary user can't remove entries from a folder that is only readable, so
    // DeleteDir has to change the permissions before it can empty this one.
    std::filesystem::permissions(folder / "private/pack/deep", std::filesystem::perms::owner_read);

    // None of these may touch the photos: two lead out of the private folder, by ".." or by a
    // link, though they begin inside it. The empty path and "/" are passed as they are, because
    // joining them to the folder would change what they name.
    for (const std::string path : {"", "/", "photos", "private/../photos", "private/pack/link", "private/none"})
        FileIO::DeleteDir(path.size() < 2 ? path : folder / path);
    EXPECT_EQ(Bytes(folder / "photos/mine"), "x");
    FileIO::DeleteDir(folder / "private/pack/");
    EXPECT_FALSE(FileIO::DirectoryExists(folder / "private/pack"));
    EXPECT_EQ(Bytes(folder / "photos/mine"), "x") << "links are not followed";
    FileIO::DeleteDir(folder / "private");
    EXPECT_FALSE(FileIO::DirectoryExists(folder / "private"));
    base::Statics::Reset();
}

TEST(TxtBuilder, KeepsRowsAndEncoding) {
    const TempFolder folder;
    const std::string path = folder / "table.txt";
    // Of the five lines before the last break, the empty one is dropped in either case, which
    // leaves 4. With true the two notes go too, the quoted one included, while c#d stays since its
    // '#' isn't at the start.
    FileIO::WriteFile("a\t\tb\r\n#note\r\n\r\n\"#note\r\nc#d\r\n", path, {"UTF-16BE", true});
    TxtBuilder::Load(path, false);
    EXPECT_EQ(TxtBuilder::Strs().size(), 4u);
    TxtBuilder::Load(path, true);
    EXPECT_EQ(TxtBuilder::Strs(), (std::vector<TxtBuilder::Cells>{{"a", "", "b"}, {"c#d"}}));
    // Strs hands out the table itself, so this change reaches Export, which puts a tab after each
    // cell, even the last, and keeps the encoding found by Load.
    TxtBuilder::Strs()[1] = {"甲"};
    TxtBuilder::Export();
    EXPECT_EQ(FileIO::ReadFile(path), "a\t\tb\t\r\n甲\t\r\n");
    EXPECT_EQ(Bytes(path).substr(0, 4), "\xFE\xFF\0a"s);
    TxtBuilder::Load(folder / "none", true);
    EXPECT_TRUE(TxtBuilder::Strs().empty());
    base::Statics::Reset();
}
