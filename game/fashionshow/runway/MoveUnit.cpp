#include "game/fashionshow/runway/MoveUnit.h"

#include "engine/frame/World.h"
#include "studio/people/PoseCycle.h"

namespace game {
namespace {

constexpr float speed = 1.22f;  // metres a second: a step of the walk covers just that
constexpr float floorHeight = .35f;

// Across and along the runway: a start, and two handles and an end for each curve.
constexpr glm::vec2 in[] = {
    {2.73f, -5.69f}, {5.7f, -5.69f},     {5.7f, -5.5018f}, {5.7f, -4.81f},  // behind the curtain
    {5.7f, -2.504f}, {4.8265f, -2.477f}, {3.865f, -2.45f},                  // beside the arch
    {.66f, -2.36f},  {.412f, -2.36f},    {.5f, 0},                          // through it
    {.5f, .582f},    {.5f, 1.254f},      {.5f, 4},         {.25f, 6.11f},  {.25f, 6}, {0, 8}};
constexpr std::span<const glm::vec2> shortWay = std::span(in).subspan(6);
constexpr glm::vec2 out[] = {{0, 8},           {-.6f, 8.14f},   {-.62f, 7.53f},  {-.5f, 5.97f},     {-.5f, 3.367f},
                             {-.5f, 2.734f},   {-.5f, 0},       {-.49f, -2.36f}, {-.8912f, -2.36f}, {-2.54f, -2.39f},
                             {-5.02f, -2.34f}, {-5.7f, -2.29f}, {-5.7f, -4.66f}, {-5.7f, -5.69f},   {-5.65f, -5.63f},
                             {-2.73f, -5.69f}};

float Length(std::span<const glm::vec2> way) {
  constexpr int steps = 32;
  float length = 0;
  for (std::size_t i = 0; i + 3 < way.size(); i += 3) {
    glm::vec2 last = way[i];
    for (int step = 1; step <= steps; ++step) {
      const float t = static_cast<float>(step) / steps, u = 1 - t;
      const glm::vec2 at =
          u * u * u * way[i] + 3 * u * u * t * way[i + 1] + 3 * u * t * t * way[i + 2] + t * t * t * way[i + 3];
      length += glm::distance(last, std::exchange(last, at));
    }
  }
  return length;
}

}  // namespace

void PrepareForRunway(studio::PavoRoleEntity& role, engine::Random& random) {
  using Names = studio::PoseCycle::Names;
  role.Animation().SetAnimatorController("TShowAnimator");
  role.Animation().SetAnimationData(
      std::make_shared<studio::PoseCycle>(random, Names{"standby_01"}, Names{"standby_02"}));
  role.Animation().m_AutoSwitchEanble = true;
  role.Animation().SwitchAnimation();
}

void RoleMoveUnit::OnRegister() {
  GameView::OnRegister();
  role_ = Object().Get<studio::PavoRoleEntity>();
}

void RoleMoveUnit::Walk(std::span<const glm::vec2> way) {
  std::vector<glm::vec3> points;
  for (const glm::vec2 point : way) points.emplace_back(point.x, floorHeight, point.y);
  GetTransform().SetPosition(points.front());
  role_->Animation().Play({.AnimName = "walk", .Audio = "extra/heels_model", .mWrapMode = engine::WrapMode::Loop});
  GetWorld().tweens.MoveAlong(Object(), std::move(points), Length(way) / speed, engine::Tweens::Face::Travel);
}

Routine RoleMoveUnit::GoAct(bool isFirstModel) {
  Walk(isFirstModel ? shortWay : in);
  co_await engine::Seconds{isFirstModel ? 10.7f : 16.5f};
}

Routine RoleMoveUnit::GoWait(std::function<void()> beforeEachPose) {
  std::vector<std::string> poses;
  for (int i = 1; i <= 11; ++i) poses.push_back(fmt::format("t_pose{:02}", i));
  for (int i = 0; i < 3; ++i) {
    const auto pose = poses.begin() + random_->Integer(0, static_cast<int>(poses.size()));
    const studio::PZAnimationData data{*pose};
    poses.erase(pose);
    beforeEachPose();
    role_->Animation().Play(data);
    co_await engine::Seconds{role_->Animation().GetAnimatinClipLength(data)};
  }
}

Routine RoleMoveUnit::GoOver(bool isLastRole) {
  Walk(out);
  co_await engine::Seconds{isLastRole ? 9.f : 12.f};
  StartRoutine(Leave(isLastRole ? 8.f : 5.f));
}

Routine RoleMoveUnit::Leave(float seconds) {
  co_await engine::Seconds{seconds};
  Object().SetActive(false);
}

}  // namespace game
