#pragma once

#include <string>
#include <vector>

/// Watches over what the client keeps in its private storage, so that a damaged file there costs a new copy from the
/// package and never the start.
class InstalledFiles {
public:
    /// Ends a copy of the package's files: these no update changes, so they have to keep their size.
    static void Seal(const std::vector<std::string>& names);
    /// Deletes the damaged files and tells the log. False when the package has to be copied: for the first time,
    /// because the last copy was never finished, or because something was damaged. An update then brings its part
    /// again.
    static bool Check();
};
