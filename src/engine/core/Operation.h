#pragma once

#include <string>

namespace engine {

/// Something that ends in a later frame, never inside the call that started it: a load, a web request. Routines wait
/// for it, others ask each frame.
class Operation {
public:
    Operation() = default;
    Operation(const Operation&) = delete;
    Operation& operator=(const Operation&) = delete;
    virtual ~Operation() = default;

    bool IsDone() const { return done_; }
    /// 0 to 1.
    virtual float Progress() const { return done_ ? 1.0f : 0.0f; }
    /// Empty when all went well.
    const std::string& Error() const { return error_; }

protected:
    void Finish(std::string error = {}) {
        error_ = std::move(error);
        done_ = true;
    }

private:
    std::string error_;
    bool done_ = false;
};

} // namespace engine
