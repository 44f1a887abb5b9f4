#pragma once

#include "layoutmodel/components/ComponentManager.h"  // BaseComponentManager is another name of it
