#pragma once

#include "base/Variant.h"
#include "common/objects/BaseKemoBehaviour.h"

#include <memory>
#include <optional>
#include <string>

namespace Com::Res {
class LuaLoader;
}
namespace script {
class State;
}
class LuaLooper;

/// Hosts the scripts that make up the client's screens. The state stands from the creation of the component on; the
/// scripts begin with InitStart.
class LuaManager : public Com::Base::BaseKemoBehaviour {
public:
    LuaManager();
    ~LuaManager() override;

    /// What gives each new state all that scripts may use. Forgotten by Statics::Reset.
    static void SetApi(void (*give)(script::State& state));

    /// Runs "Main.lua" and its function "Main". Throws what goes wrong there; then the scripts get no beats.
    void InitStart();
    /// Ends the scripts. InitStart begins afresh.
    void Close();
    bool IsInited() const { return lua != nullptr; }

    /// Null while closed.
    script::State* GetLuaState() const { return lua.get(); }
    base::VariantList DoFile(const std::string& fileName);
    /// Nothing, with a warning in the log, without such a function.
    std::optional<base::VariantList> CallFunction(const std::string& funcName, const base::VariantList& args);
    void LuaGC();
    void OnHeartBeat() {}

protected:
    void OnAdded() override;
    void OnDestroyed() override { Close(); }

private:
    void Open();
    void InitLuaBundle();
    void StartMain();
    void StartLooper();

    std::unique_ptr<script::State> lua;
    std::unique_ptr<Com::Res::LuaLoader> loader;
    base::Ref<LuaLooper> loop;
};
