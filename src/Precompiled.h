// What nearly every source file needs. Of our own only the headers that most files include anyway: they take half the
// time that a small file takes, and a change there rebuilds everything.
#include "base/Delegate.h"
#include "base/Variant.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <cstring>
#include <functional>
#include <list>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <unordered_map>
#include <unordered_set>
#include <utility>
#include <variant>
#include <vector>
