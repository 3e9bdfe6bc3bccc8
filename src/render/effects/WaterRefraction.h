#pragma once

/// Stand-in: whether water shows what lies below it.
class WaterRefraction {
public:
    static void EnableWaterRefraction(bool enable) { m_Enable = enable; }
    static bool IsEnabled() { return m_Enable; }

private:
    static inline bool m_Enable = true;
};
