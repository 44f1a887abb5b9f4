#include "engine/math/Types.h"
