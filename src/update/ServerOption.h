#pragma once

#include "base/Delegate.h"
#include "base/SharedValue.h"

#include <string>
#include <string_view>

/// What the update server publishes for the download of resources, in "Options.txt". The switches may be asked for on
/// any thread.
class ServerOption {
public:
    using CallBack = base::Delegate<void()>;

    static constexpr int DefaultHttpRequestNum = 200;

    /// Always calls back. Without the file everything stays as it is.
    static void InitServerOption(CallBack callBack);
    /// The server has told them, or has none. Any other failure leaves open how it hands out its updates.
    static bool IsKnown() { return m_IsKnown.Get(); }
    static std::string GetValueByKey(std::string_view key, std::string_view defaultValue);

    static bool IsShowPatchUpdateSize() { return m_IsShowPatchUpdateSize.Get(); }
    /// Patches lead from version to version, instead of file by file.
    static bool IsUseNewPatchUpdate() { return m_IsUseNewPatchUpdate.Get(); }
    static bool IsUseBackGroundThreadNum() { return m_IsUseBackGroundThreadNum.Get(); }
    static void SetIsUseBackGroundThreadNum(bool value) { m_IsUseBackGroundThreadNum = value; }
    /// Downloads from one server at a time.
    static int HttpRequestNum() { return m_HttpRequestNum.Get(); }
    static void SetHttpRequestNum(int value) { m_HttpRequestNum = value; }

private:
    static void Parse(std::string_view text);

    static inline base::SharedValue<bool> m_IsKnown{false};
    static inline base::SharedValue<bool> m_IsShowPatchUpdateSize{true};
    static inline base::SharedValue<bool> m_IsUseNewPatchUpdate{false};
    static inline base::SharedValue<bool> m_IsUseBackGroundThreadNum{false};
    static inline base::SharedValue<int> m_HttpRequestNum{DefaultHttpRequestNum};
};
