#pragma once

#include "base/Delegate.h"
#include "engine/assets/Loading.h"
#include "engine/core/Node.h"

#include <memory>
#include <string>
#include <vector>

namespace engine {

/// Scenes come from open scene bundles. Loading one replaces all nodes that are not kept, or adds to them; it is done
/// when the creation hooks of the new nodes have run. New nodes belong to the scene that was last loaded as a
/// replacement.
class Scenes {
public:
    enum class Mode { Replace, Add };

    /// Throws at once when no open bundle holds a sound scene of that name.
    static std::shared_ptr<Loading> Load(std::string name, Mode mode = Mode::Replace);
    /// Throws when no such scene is loaded.
    static std::shared_ptr<Loading> Unload(std::string name);
    static bool IsLoaded(std::string_view name);
    /// Loads may take their time from the frames, behind a loading screen. Only kept: here each is done in one step.
    static void SetHurry(bool hurry) { hurry_ = hurry; }
    static bool IsInHurry() { return hurry_; }

    /// Called once, when the first scene of the program has been loaded.
    static void AfterFirstLoad(base::Delegate<void()> call);

private:
    static void Place(const std::string& name, Mode mode, const std::vector<Ref<Node>>& nodes);

    static inline bool hurry_ = false;
};

} // namespace engine
