// For the source files of GuideDataManager: every kind of object that has a record.
#pragma once

#include "guides/objects/AnimatedModel.h"
#include "guides/objects/AssemblyNodeGroup.h"
#include "guides/objects/GuideAssembly.h"
#include "guides/objects/GuideAssemblyNode.h"
#include "guides/objects/GuidesComponent.h"
#include "guides/objects/GuideShape.h"
#include "guides/objects/GuidesMediaItem.h"
#include "guides/objects/PointCloudObject.h"
#include "guides/objects/ToolActivator.h"
