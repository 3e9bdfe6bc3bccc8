#pragma once

#include "base/Numbers.h"

#include <algorithm>
#include <cstdint>
#include <string>
#include <unordered_map>

/// What a record of the resources says of a file.
struct RecordInfo {
    /// In a local record, for a file that has yet to come.
    static constexpr const char* MissingDigest = "0000000000";

    std::string M; // the digest
    std::string S; // bytes, as a decimal text. Not all tools know them

    /// The file's bytes; 0 when the record doesn't tell them.
    std::int64_t Size() const { return std::max<std::int64_t>(0, base::ParseInt64(S).value_or(0)); }
    /// As far as the two tell. The digest covers only both ends of a file, so its size counts, too.
    bool IsSame(const RecordInfo& other) const {
        return M == other.M && (S == other.S || Size() == 0 || other.Size() == 0);
    }

    template<class V>
    void Fields(V& v) {
        v("M", M);
        v("S", S);
    }
};

/// By the file's path.
using RecordList = std::unordered_map<std::string, RecordInfo>;
