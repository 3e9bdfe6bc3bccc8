/*
 * Remembers the state of a panel's elements and puts it back, and loads sprites into images. Save
 * has to run before scripts change anything and before the first Recover, which would otherwise
 * work with the default values of the fields. UIRecoverData passes both calls on to its lists.
 * UISpritLoader works apart from them: StartLoad asks for the sprite, its listener puts it in, and
 * StopLoad gives the request back.
 */
#include "ui/panels/UIRecoverData.h"

#include "engine/canvas/Widgets.h"
#include "resources/bundles/ResourceRequestManager.h"

namespace Com::Core::UI {

void UIRectTransformData::Save() {
    if (!trans) return;
    orignWidth = trans->SizeDelta().x;
    orignHeight = trans->SizeDelta().y;
}
void UIRectTransformData::Recover() const {
    if (trans) trans->SetSizeDelta({orignWidth, orignHeight});
}

void UITextData::Save() {
    if (!text) return;
    orignString = text->GetText();
    orignColor = text->GetColor();
}
void UITextData::Recover() const {
    if (!text) return;
    text->SetText(orignString);
    text->SetColor(orignColor);
}

void UIGameObjectData::Save() {
    if (go) orignActive = go->ActiveSelf();
}
void UIGameObjectData::Recover() const {
    if (go) go->SetActive(orignActive);
}

void UISpritData::Save() {
    if (image) orignSprit = image->GetSprite();
}
void UISpritData::Recover() const {
    if (image && !image->GetSprite()) image->SetSprite(orignSprit.Get());
}

void UISelectData::Save() {
    if (select) startActive = select->interactable;
}
void UISelectData::Recover() const {
    if (select) select->interactable = startActive;
}

void UIRecoverData::Save() {
    for (auto& data : imageLst) data.Save();
    for (auto& data : textLst) data.Save();
    for (auto& data : goLst) data.Save();
    for (auto& data : selectLst) data.Save();
}

void UIRecoverData::Recover() const {
    RecoverImage();
    for (const auto& data : textLst) data.Recover();
    for (const auto& data : goLst) data.Recover();
    for (const auto& data : selectLst) data.Recover();
}

void UIRecoverData::RecoverImage() const {
    for (const auto& data : imageLst) data.Recover();
}

struct UISpritLoader::Listener final : base::Tracked, Com::Res::IResourceRequestObject {
    base::Ref<engine::Image> image;
    base::Ref<engine::Sprite> placeholder;

    base::Life Life() const override { return Tracked::Life(); }
    void OnGetResource(int, int, engine::Object* res, const base::Variant&) override {
        auto* sprite = dynamic_cast<engine::Sprite*>(res);
        // The resource may be missing or of another kind, and the image may be gone by the time it
        // arrives.
        if (!sprite || !image) return;
        // What a script has put there meanwhile is newer than the image's own picture.
        if (!image->GetSprite() || placeholder == image->GetSprite()) image->SetSprite(sprite);
    }
};

void UISpritLoader::StartLoad() {
    if (spritID == 0 || !image) return;
    // An earlier request goes back first, since useID has room for just one.
    StopLoad();
    listener = std::make_shared<Listener>();
    listener->image = image;
    // What the image shows now counts as its own picture, which the loaded sprite may replace. It
    // is noted before the request, so that even an answer from within that call finds it.
    listener->placeholder = image->GetSprite();
    useID = Com::Res::SpritRequestManager::Instance().GetRequest(spritID, listener.get(), 0, {}, false);
}

void UISpritLoader::StopLoad() {
    if (useID != 0) Com::Res::SpritRequestManager::Instance().ReturnRequest(useID);
    // Zero means that no request is held, so a second stop gives nothing back twice.
    useID = 0;
}

} // namespace Com::Core::UI
