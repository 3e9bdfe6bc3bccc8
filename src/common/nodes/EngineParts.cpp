/*
 * Builds a one-by-one texture on the first request and hands it out afterwards.
 */
#include "common/nodes/EngineParts.h"

engine::Texture* WhiteTexture::WhiteImage() {
    if (!whiteImage) {
        whiteImage = engine::NewAsset<engine::Texture>(1, 1);
        whiteImage->clamp = true;
        whiteImage->SetPixel(0, 0, {1, 1, 1, 1});
    }
    return whiteImage.Get();
}
