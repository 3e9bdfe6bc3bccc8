#pragma once

#include <string>
#include <vector>

/// Watches over what the client keeps in its private storage, so that a damaged file there costs a new copy from the
/// package and never the start. What updates have brought beside it stays, and needn't come again.
class InstalledFiles {
public:
    /// Deletes the damaged files and tells the log; also what is left of downloads that the program's end has cut off.
    /// False when the package has to be copied: for the first time, because the last copy was never finished, because
    /// something was damaged, or because it is another package. An update then brings its part again.
    static bool Check();
    /// Of the program. Empty when the package doesn't tell it.
    static std::string PackagedVersion();

    // A copy of the package's files.
    /// Before it: the tables and settings of updates go, as the client would prefer them. Of the bundles, the next
    /// update finds out which are still good.
    static void BeginCopy();
    /// After it. These files are in no record, so their sizes and digests are kept here.
    static bool Seal(std::vector<std::string> names);
    /// For one that the disk has refused: the next start copies again, and finds what has been downloaded. False when
    /// there is nothing worth it, and when that was tried already: then it has to make room.
    static bool KeepDownloads();

    /// For a client that can't start: the private files may be damaged where no digest looks. Drops them, so that they
    /// come again from the package and the server. False, and nothing dropped, when that was done for this version and
    /// the server's already: then the files aren't to blame.
    static bool Renew();
    /// The client has started with them, or can't be helped that way.
    static void EndRenewal(bool hasHelped);
    /// Drops all that updates have brought, but for the tail packs. The package has to be copied then.
    static void DropUpdates();

    // Between the two, also across the end of the program, files may be newer than their records say, and that is no
    // damage. From any thread.
    enum class Way { FileByFile, PatchPack };
    /// An exception when that can't be noted.
    static void BeginUpdate(const std::string& version, Way way);
    /// The records are true again. False when that can't be noted.
    static bool EndUpdate();
    static bool IsUpdating();
    /// Some of the files are newer than others. Not so after a copy of the package beside old bundles.
    static bool IsCutOff();
    /// The update that was cut off led to this version.
    static bool IsUpdatingTo(const std::string& version);
    /// A patch pack was, of which no record tells what it has replaced.
    static bool HasHalfPack();
    /// For a package that is newer than all that the server has: of earlier bundles none can be good any more.
    static void DropOldBundles();
};
