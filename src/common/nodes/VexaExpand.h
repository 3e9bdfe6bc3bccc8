#pragma once

#include "common/files/FileEncoder.h"
#include "common/geometry/RandomTools.h"
#include "common/geometry/VectorTools.h"
#include "common/nodes/NodeTools.h"
#include "common/nodes/VexaPhysicsExpand.h"

#include <utility>
#include <vector>

namespace Utility {

/// The tools for nodes, directions, chance, physics and encodings, with lengths on the screen and a sort of their own.
class VexaExpand : public NodeTools,
                   public VectorTools,
                   public RandomTools,
                   public VexaPhysicsExpand,
                   public EncodingTools {
public:
    enum class DistanceUnit { Pixels = 0, Inches = 1, Centimeters = 2 };

    static constexpr float DESKTOP_SCREEN_STANDARD_DPI = 96;
    static constexpr float INCHES_TO_CENTIMETERS = 2.54f;
    static constexpr float CENTIMETERS_TO_INCHES = 1 / 2.54f;

    /// Pixels per inch, as the device tells when it is first asked, or else those of a desktop screen.
    static float ScreenDPI();
    static float Convert(float distance, DistanceUnit fromUnit, DistanceUnit toUnit);

    /// Swaps every two entries for which the comparison gives `exchangeValue`. Equal ones may change their order.
    template<class T, class F>
    static void SortListCustom(std::vector<T>& inLst, F&& comapreFunc, int exchangeValue) {
        for (std::size_t i = 0; i + 1 < inLst.size(); ++i)
            for (std::size_t j = i + 1; j < inLst.size(); ++j)
                if (comapreFunc(inLst[i], inLst[j]) == exchangeValue) std::swap(inLst[i], inLst[j]);
    }
    template<class T, class F>
    static std::vector<T> SortListCustomNew(std::vector<T> inLst, F&& comapreFunc, int exchangeValue) {
        SortListCustom(inLst, comapreFunc, exchangeValue);
        return inLst;
    }

private:
    static inline float screenDPI = -1;
};

} // namespace Utility
