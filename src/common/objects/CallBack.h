#pragma once

#include "base/Delegate.h"

using CallBack = base::Delegate<void()>;
