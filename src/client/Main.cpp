#include "client/Program.h"

/// Runs the client from an app package.
int main(int count, char** words) {
    const auto options = ReadOptions({words + 1, words + count});
    return options ? RunProgram(*options) : 0;
}
