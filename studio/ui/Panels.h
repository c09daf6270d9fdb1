// How panels lie on the screen, and bars that fill.
#pragma once

#include "engine/ui/Layout.h"
#include "engine/ui/Picture.h"
#include "framework/kernel/Views.h"
#include "studio/Fwd.h"

namespace studio {

namespace SafeAreaBinding {
engine::Rect SafeArea(const World& world);   // in pixels of the screen
bool IsSafeAreaInserts(const World& world);  // whether anything is taken from it
}  // namespace SafeAreaBinding

// Keeps a panel off notches and round corners, on the sides that it is told.
class SafeAreaFitter : public Component {
 public:
  enum FitMode { Left = 1, Right = 2, Top = 4, Bottom = 8, FIT_MODE_ALL = 15 };
  enum class RefreshMode { OnAwake = 256, OnStart = 512, AfterStart = 1024, OnUpdateOnce = 2048, OnUpdateContinuously };

  RefreshMode _refreshMode = RefreshMode::OnStart;
  int _fitMode = FIT_MODE_ALL;
  Ref<SceneObject> _panel;  // its own object, if not said
  FIELDS(SafeAreaFitter, _refreshMode, _fitMode, _panel)

  bool AlreadyRefreshed() const { return _alreadyRefreshed; }
  bool RefreshIsContinuous() const { return _refreshMode == RefreshMode::OnUpdateContinuously; }
  bool MatchFitMode(int sides) const { return (_fitMode & sides) == sides; }
  engine::Pane* Panel() const;

 protected:
  void OnCreate() override { Refresh(RefreshMode::OnAwake); }
  void OnStart() override;
  void OnUpdate(float) override;

 private:
  void Refresh(RefreshMode moment);
  Routine RefreshLater();

  bool _alreadyRefreshed = false;
  int _lastFitMode = 0;
  engine::Rect _lastSafeArea{0, 0, 0, 0};  // shares of the screen
  glm::vec2 _originalAnchorMin{0}, _originalAnchorMax{0};
};
ENUM_NAMES(SafeAreaFitter::RefreshMode, OnAwake, OnStart, AfterStart, OnUpdateOnce, OnUpdateContinuously)

// Lets a child of such a panel reach the edges of the screen again: backgrounds, bars.
class SafeAreaChildAntiFitter : public Component {
 public:
  int _antiFitMode = SafeAreaFitter::FIT_MODE_ALL;
  FIELDS(SafeAreaChildAntiFitter, _antiFitMode)

 protected:
  void OnStart() override { StartRoutine(Follow()); }

 private:
  Routine Follow();
  void AntiFit(const SafeAreaFitter& fitter, glm::vec2 originalMin, glm::vec2 originalMax) const;
};

// How things stand in a list, as tables give it: PZGridExtensions::SetInfo(*list->GridGroup(), category.grid).
struct GridInfo {
  engine::Margins padding;
  glm::vec2 cellSize{100}, spacing{0};
  FIELDS(GridInfo, padding, cellSize, spacing)
};
namespace PZGridExtensions {
void SetInfo(engine::GridLayout& grid, const GridInfo& info);
}

// Makes its object a point at one of nine places of its parent.
class PavoUIAnchor : public Component {
 public:
  enum class AnchorPos { TopLeft = 1, Top, TopRight, MiddleLeft, Middle, MiddleRight, BottomLeft, Bottom, BottomRight };
  AnchorPos anchorPos = AnchorPos::Middle;
  FIELDS(PavoUIAnchor, anchorPos)

 protected:
  void OnUpdate(float) override;

 private:
  std::optional<AnchorPos> seen_;
};
ENUM_NAMES(PavoUIAnchor::AnchorPos, TopLeft, Top, TopRight, MiddleLeft, Middle, MiddleRight, BottomLeft, Bottom,
           BottomRight)

// A frame of any size, made of a corner, an edge for each direction and a middle, which repeat. Pictures whose middle
// may be stretched need none of this: they have a border.
class PavoUIBgTile9ScaleView : public Component {
 public:
  std::shared_ptr<engine::Sprite> ImgCorner, ImgCenter, ImgHorizontal, ImgVertical;  // the upper left, upper and left
  FIELDS(PavoUIBgTile9ScaleView, ImgCorner, ImgCenter, ImgHorizontal, ImgVertical)

 protected:
  void OnUpdate(float) override;

 private:
  void DrawBg();
  void AddPart(const std::shared_ptr<engine::Sprite>& sprite, glm::vec2 place, glm::vec2 size, glm::vec2 mirror);
  glm::vec2 totalSize{-1};
};

// A bar that fills up to a share, with a light on its end and a flash while it moves.
class PavoUIProgressView : public framework::GameView {
 public:
  Ref<engine::Picture> progressBar, imgEffect;
  Ref<SceneObject> light;
  bool isUseHorizontal = true;
  FIELDS(PavoUIProgressView, progressBar, imgEffect, light, isUseHorizontal)

  void Reset();
  void SetValue(float value, bool isAnimation);
  float GetValue() const { return crt_pro; }

 protected:
  void OnRegister() override;

 private:
  void OnCallUpdate(float value);
  float crt_pro = 0;
};

// An arc that empties and fills again for as long as something takes.
class CircularProgressBar : public Component {
 public:
  Ref<engine::Picture> progressBarFront;
  int fillDirection = 1;
  float speed = 1.2f;  // rounds a second
  FIELDS(CircularProgressBar, progressBarFront, fillDirection, speed)

 protected:
  void OnUpdate(float seconds) override;
};

}  // namespace studio
