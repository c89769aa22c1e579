#pragma once
#include <cstdlib>
#include <filesystem>
#include <string>

// A folder of the test's own, also beside others that run at the same time. It goes with the test.
struct TestFolder : std::filesystem::path {
    TestFolder() : path(make()) {}
    TestFolder(const TestFolder&) = delete;
    ~TestFolder() { std::filesystem::remove_all(*this); }

private:
    static std::string make() {
        std::string name = std::filesystem::temp_directory_path() / "test.XXXXXX";
        return mkdtemp(name.data());
    }
};
