/*
 * Converts screen lengths between units by way of pixels, with a density that is read from the
 * device once and then kept.
 */
#include "common/nodes/VexaExpand.h"

#include "base/Statics.h"
#include "engine/device/Device.h"

namespace Utility {

float VexaExpand::ScreenDPI() {
    if (screenDPI <= 0) {
        const float told = engine::Screen::Get().dpi;
        screenDPI = told > 0 ? told : DESKTOP_SCREEN_STANDARD_DPI;
        // An engine reset makes the kept density negative again, so the next call asks the device
        // anew.
        base::Statics::OnReset(base::ResetStage::Engine, [] { screenDPI = -1; });
    }
    return screenDPI;
}

float VexaExpand::Convert(float distance, DistanceUnit fromUnit, DistanceUnit toUnit) {
    if (fromUnit == DistanceUnit::Inches) distance *= ScreenDPI();
    // At 96 pixels per inch, 2.54 centimeters become 96 pixels here and 1 inch at the end.
    if (fromUnit == DistanceUnit::Centimeters) distance *= CENTIMETERS_TO_INCHES * ScreenDPI();
    if (toUnit == DistanceUnit::Centimeters) return distance / ScreenDPI() * INCHES_TO_CENTIMETERS;
    return toUnit == DistanceUnit::Inches ? distance / ScreenDPI() : distance;
}

} // namespace Utility
