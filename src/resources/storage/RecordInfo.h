#pragma once

#include <string>
#include <unordered_map>

/// What a record of the resources says of a file.
struct RecordInfo {
    std::string M; // the digest
    std::string S; // bytes, as a decimal text

    template<class V>
    void Fields(V& v) {
        v("M", M);
        v("S", S);
    }
};

/// By the file's path.
using RecordList = std::unordered_map<std::string, RecordInfo>;
