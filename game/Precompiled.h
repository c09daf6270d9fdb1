// What nearly every file of the game includes anyway, compiled once.
#pragma once

#include "studio/Precompiled.h"
#include "studio/core/Localization.h"
#include "studio/core/MainController.h"
#include "studio/core/Popup.h"
#include "studio/core/SceneBase.h"
