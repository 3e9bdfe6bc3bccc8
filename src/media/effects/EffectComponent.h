#pragma once

#include "common/objects/BaseKemoBehaviour.h"

/// A part of an effect's template that its body tells when the effect comes again and when it goes to sleep.
class EffectComponent : public Com::Base::BaseKemoBehaviour {
public:
    virtual void OnSpwan() {}
    virtual void OnRelease() {}
};
