/*
 * Starts the built programs through a shell and looks for expected lines in what they write. Run
 * puts the command together, feeds it the typed text and answers the output, which ExpectIn then
 * searches.
 */
#include "sample/SampleWorld.h"
#include "support/base/TempFolder.h"

#include <gtest/gtest.h>
#include <sys/wait.h>

namespace {

/// The programs themselves, with their options, their terminal and their exit codes.
class ProgramsTest : public testing::Test {
protected:
    /// Answers all that a program of this build has written. It has to succeed.
    std::string Run(const std::string& program, const std::string& options, const std::string& typed = "") const {
        // Two folders up from the test's own executable: /build/tests/name gives /build.
        const base::Path build = std::filesystem::read_symlink("/proc/self/exe").parent_path().parent_path();
        // The typed text stands in single quotes and so must not contain one. Errors are joined to
        // the output, where ExpectIn can see them.
        const std::string command = "echo '" + typed + "' | " + (build / program).string() + " " + options +
                                    " --storage " + (root / "storage") + " 2>&1";
        FILE* const output = popen(command.c_str(), "r");
        std::string text;
        char bytes[4096];
        while (const std::size_t count = fread(bytes, 1, sizeof bytes, output)) text.append(bytes, count);
        // Comes after reading to the end, since a closed pipe could end a program that still
        // writes.
        const int status = pclose(output);
        EXPECT_TRUE(WIFEXITED(status) && WEXITSTATUS(status) == 0) << status;
        return text;
    }
    static void ExpectIn(const std::string& text, std::initializer_list<const char*> lines) {
        for (const char* line : lines) EXPECT_NE(text.find(line), std::string::npos) << line << "\n" << text;
        EXPECT_EQ(text.find("error: "), std::string::npos) << text;
    }

    TempFolder root;
};

} // namespace

TEST_F(ProgramsTest, TheSamplePlaysItsCryptAndTakesLinesFromTheTerminal) {
    ExpectIn(Run("sample", "--dungeon --fast --frames 900", "hello"), {"Entering map 3", ": hello", "Foes: "});
}

TEST_F(ProgramsTest, TheClientRunsAPackage) {
    // Needs a name, because it has to live until the client has finished.
    const sample::SampleWorld servers({}, root / "package");
    ExpectIn(Run("client", "--frames 200 --package " + (root / "package")), {"Fetching the patch", "The scripts run"});
}
