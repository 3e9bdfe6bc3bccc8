#pragma once

#include <functional>
#include <optional>
#include <string>

namespace engine {
class Bundle;
}

namespace Com::Res {

/// Reads what the package and its updates hold, wherever that lies at the moment: in a stream pack, in the package or
/// in the private storage.
class DataFiles {
public:
    /// Gets the content; none when the file is missing or can't be read. It may be called inside Read.
    using Done = std::function<void(std::optional<std::string> content)>;
    using Reader = std::function<void(const std::string& path, Done done)>;

    /// The data file of a table: for "Item" it is "ConfigRes/Item.dat". The name may name a folder below that one too,
    /// but nothing outside of it.
    static void Read(const std::string& name, Done done);
    /// Takes over the reading of data files, by their paths. Forgotten by Statics::Reset.
    static void SetReader(Reader reader);

    /// Whether the build keeps what would lie there in its stream packs.
    static bool IsInStreamPack(const std::string& location);
    struct Answer {
        bool isFromPack = false;
        std::string bytes, error; // both empty: the file is empty, or a pack doesn't have it
    };
    /// The file at a place, which a stream pack may hold under its name instead.
    static void Fetch(const std::string& location, const std::string& name, std::function<void(const Answer&)> done);
    /// Opens a bundle, enciphered or not. Null, with a warning in the log, for anything else.
    static engine::Bundle* OpenBundle(std::string bytes);
    /// Trimmed, and deciphered when the files at that place are enciphered.
    static std::string TextOf(const Answer& answer, const std::string& location);
    /// A text of the folder "ConfigRes/", trimmed and deciphered; empty when there is none.
    static void FetchText(const std::string& name, std::function<void(const std::string& text)> done);
};

} // namespace Com::Res
