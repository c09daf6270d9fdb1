// What nearly every file of the studio includes anyway, compiled once.
#pragma once

#include "engine/object/Template.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Text.h"
#include "framework/Precompiled.h"
#include "framework/data/Models.h"
#include "framework/kernel/Views.h"
#include "framework/scene/Modality.h"
