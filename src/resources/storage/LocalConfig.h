#pragma once

#include "base/Delegate.h"
#include "base/OrderedMap.h"
#include "engine/assets/Bundle.h"

#include <string>
#include <vector>

/// The bundles of the client's scripts. They stay open as long as the program runs.
class LocalConfig {
public:
    using CallBack = base::Delegate<void()>;
    using Bundles = base::OrderedMap<std::string, base::Ref<engine::Bundle>>;

    /// Opens all that "LuaList.dat" names. Those that are missing or damaged are logged and left out.
    static void CacheLuaConfig(CallBack callback);
    /// By their path in the list.
    static const Bundles& luaBundleList();
    /// A line for each file that the last call has left out.
    static const std::vector<std::string>& Problems();
};
