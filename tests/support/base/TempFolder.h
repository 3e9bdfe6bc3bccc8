#pragma once

#include "base/Files.h"

#include <gtest/gtest.h>
#include <unistd.h>

/// An empty folder for one test.
class TempFolder {
public:
    TempFolder()
        : path_(std::filesystem::canonical(testing::TempDir()).string() + "/" + Name() + std::to_string(getpid())) {
        std::filesystem::remove_all(path_); // of a test that was killed and had the same number
        std::filesystem::create_directories(path_);
    }
    ~TempFolder() { std::filesystem::remove_all(path_); }
    TempFolder(const TempFolder&) = delete;
    TempFolder& operator=(const TempFolder&) = delete;

    const std::string& Path() const { return path_; }
    std::string operator/(const std::string& name) const { return path_ + "/" + name; }

private:
    static std::string Name() {
        const testing::TestInfo* test = testing::UnitTest::GetInstance()->current_test_info();
        const std::string name = test ? test->name() : "Benchmark";
        return name.substr(0, name.find('/')); // the number of a parameter follows
    }

    std::string path_;
};
