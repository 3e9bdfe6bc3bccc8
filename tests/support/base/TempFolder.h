#pragma once

#include "base/Files.h"

#include <gtest/gtest.h>
#include <unistd.h>

/// An empty folder for one test.
class TempFolder {
public:
    TempFolder()
        : path_(std::filesystem::canonical(testing::TempDir()).string() + "/" +
                testing::UnitTest::GetInstance()->current_test_info()->name() + std::to_string(getpid())) {
        std::filesystem::create_directories(path_);
    }
    ~TempFolder() { std::filesystem::remove_all(path_); }
    TempFolder(const TempFolder&) = delete;
    TempFolder& operator=(const TempFolder&) = delete;

    const std::string& Path() const { return path_; }
    std::string operator/(const std::string& name) const { return path_ + "/" + name; }

private:
    std::string path_;
};
