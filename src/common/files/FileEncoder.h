#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace Utility {

/// A text encoding, and whether files written in it begin with its byte order mark.
struct Encoding {
    const char* name = "UTF-8"; // as base::Decode takes it
    bool hasMark = false;

    /// A byte order mark is left out, and says more than the name.
    std::string Decode(std::string_view bytes) const;
    /// With the mark, if files have it.
    std::string Encode(std::string_view text) const;
    friend bool operator==(const Encoding& a, const Encoding& b) {
        return std::string_view(a.name) == b.name && a.hasMark == b.hasMark;
    }
};

/// Tells the encoding of bytes in memory. Callers find this in VexaExpand, too.
class EncodingTools {
public:
    /// By the byte order mark, else UTF-8 if the bytes have its form, else the given one.
    static Encoding GetEncoding(std::string_view bs, const Encoding& defEnc);
    /// Looks at lead and continuation bytes alone: longer forms than needed pass, also those of five and six bytes.
    static bool IsUTF8WithoutBom(std::string_view bs);
    /// Whether the first `count` bytes have these values. Both have to be as long as that.
    static bool CheckBytes(std::string_view bytes, int count, const std::vector<int>& values);
};

/// Tells the encoding of text files.
class FileEncoder {
public:
    /// The file has to be there.
    static Encoding GetEncoding(const std::string& fileName, const Encoding& defaultEncoding = {});
    /// Of a file's whole content; the path only shows in the log. Less than two bytes say nothing.
    static Encoding GetEncoding(std::string_view content, const Encoding& defaultEncoding, std::string_view path);
    static bool IsUTF8Byte(std::string_view content) { return EncodingTools::IsUTF8WithoutBom(content); }
};

} // namespace Utility
