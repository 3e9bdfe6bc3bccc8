#include "client/Program.h"
#include "engine/CharacterController.h"
#include "engine/Frame.h"
#include "engine/Rigidbody.h"
#include "engine/Time.h"

#include <cstdio>

using namespace engine;

namespace {

template<class... A>
void Tell(const char* text, A... values) {
    std::printf("%5.2f s  ", static_cast<double>(Time::Now()));
    std::printf(text, values...);
    std::putchar('\n');
}

/// Walks forward until nothing is left to stand on, then falls.
class Walker : public Component {
public:
    Walker() { Wants(EachFrame); }

private:
    void OnAdded() override { body_ = GetNode()->Add<CharacterController>(); }

    void OnFrame() override {
        const bool stood = body_->IsGrounded();
        speed_ = stood ? 0 : speed_ - 9.81f * Time::Delta();
        body_->Move((GetNode()->Forward() * 2 + Vec3::Up * (speed_ - 1)) * Time::Delta());
        if (body_->IsGrounded() == stood) return;
        const Vec3 at = GetNode()->Position();
        Tell(stood ? "the walker leaves the edge at z = %.1f" : "the walker stands, at height %.1f",
             stood ? at.z : at.y);
    }

    void OnTriggerEnter(Collider& gate) override { Tell("the walker reaches the %s", gate.Name().c_str()); }
    void OnTriggerExit(Collider& gate) override { Tell("the walker has left the %s", gate.Name().c_str()); }

    CharacterController* body_ = nullptr;
    float speed_ = 0;
};

class Ball : public Component {
    void OnCollisionEnter(const Collision& hit) override {
        Tell("the ball lands on the %s", hit.GetNode()->Name().c_str());
        Destroy(GetNode(), 1);
    }
    void OnDestroyed() override { Tell("the ball is gone"); }
};

BoxCollider* PutBox(const char* name, Vec3 center, Vec3 size) {
    Node* node = Node::Create(name);
    node->SetPosition(center);
    auto* box = node->Add<BoxCollider>();
    box->SetSize(size);
    return box;
}

} // namespace

/// Runs the client when there is a package for it. Without any option it steps a small scene for six seconds of game
/// time and tells what happens in it.
int main(int count, char** words) {
    if (count > 1) {
        const auto options = ReadOptions({words + 1, words + count});
        return options ? RunProgram(*options) : 0;
    }
    PutBox("ground", {0, -3.5f, 0}, {40, 1, 40});
    PutBox("platform", {0, -0.5f, 0}, {4, 1, 8});
    PutBox("gate", {0, 1, 2}, {4, 2, 0.5f})->SetTrigger(true);

    Node* ball = Node::Create("ball");
    ball->SetPosition({5, 4, 0});
    ball->Add<SphereCollider>();
    ball->Add<Rigidbody>();
    ball->Add<Ball>();

    Node* walker = Node::Create("walker");
    walker->SetPosition({0, 1.5f, 0});
    walker->Add<Walker>();

    while (Time::Now() < 6) Frame::Step(1 / 30.0f);
    Frame::Shutdown();
}
