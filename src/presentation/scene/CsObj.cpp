/*
 * Passes placement and naming on to the object's node, which the constructor creates and the
 * destructor destroys. The node can be gone while the object lives, so each access tests it first:
 * setters then do nothing, and getters return a default vector.
 */
#include "presentation/scene/CsObj.h"

namespace Engine::Scene::CsObject {

CsObj::CsObj(SCENE_OBJ_TYPE type, std::uint32_t uniqueID, const char* name)
    : type_(type), m_UniqueID(uniqueID), m_Trans(engine::Node::Create(name)) {}

CsObj::~CsObj() { engine::Destroy(m_Trans); }

base::Vec3 CsObj::GetPosition() const { return m_Trans ? m_Trans->Position() : base::Vec3(); }
base::Vec3 CsObj::GetEulerAngles() const { return m_Trans ? m_Trans->EulerAngles() : base::Vec3(); }

void CsObj::SetPosition(base::Vec3 pos) {
    if (m_Trans) m_Trans->SetPosition(pos);
}

// The height is read back from the node: from (0, 3, 0), SetPosition(1, 2) leads to (1, 3, 2).
void CsObj::SetPosition(float x, float z) { SetPosition({x, GetPosition().y, z}); }

void CsObj::SetEulerAngles(base::Vec3 degrees) {
    if (m_Trans) m_Trans->SetEulerAngles(degrees);
}

void CsObj::SetLocalPosition(base::Vec3 pos) {
    if (m_Trans) m_Trans->SetLocalPosition(pos);
}

void CsObj::SetLocalEulerAngles(base::Vec3 degrees) {
    if (m_Trans) m_Trans->SetLocalEulerAngles(degrees);
}

void CsObj::SetTransParent(engine::Node* parent) {
    if (m_Trans) m_Trans->SetParent(parent);
}

void CsObj::SetName(const std::string& name) {
    if (m_Trans) m_Trans->SetName(name);
}

void CsObj::SetTag(const std::string& tag) {
    if (m_Trans) m_Trans->SetTag(tag);
}

void CsObj::SetLayer(int layer) {
    if (m_Trans) m_Trans->SetLayer(layer);
}

} // namespace Engine::Scene::CsObject
