#pragma once

#include <string>
#include <vector>

/// Watches over what the client keeps in its private storage, so that a damaged file there costs a new copy from the
/// package and never the start.
class InstalledFiles {
public:
    /// In a local record, for a file that has yet to come.
    static constexpr const char* MissingDigest = "0000000000";

    /// Ends a copy of the package's files: these are in no record, so their sizes and digests are kept here.
    static bool Seal(const std::vector<std::string>& names);
    /// Deletes the damaged files and tells the log. False when the package has to be copied: for the first time,
    /// because the last copy was never finished, or because something was damaged. An update then brings its part
    /// again.
    static bool Check();

    /// For a client that can't start: the private files may be damaged where no digest looks. Drops them, so that they
    /// come again from the package and the server.
    static void Renew();

    // Between the two, also across the end of the program, files may be newer than their records say, and that is no
    // damage. From any thread.
    /// An exception when that can't be noted.
    static void BeginUpdate();
    /// The records are true again. False when that can't be noted.
    static bool EndUpdate();
    static bool IsUpdating();
};
