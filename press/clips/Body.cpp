#include "press/clips/Body.h"

#include "engine/object/SceneObject.h"
#include "press/Press.h"
#include "press/clips/Words.h"

namespace press {

namespace {

constexpr glm::dvec3 otherSide{-1, 1, 1};

std::string Right(const std::string& left) {
  return left.substr(0, left.size() - 1) + "R";
}

glm::dvec3 TakePoint(Words& words) {
  glm::dvec3 point;
  for (int i = 0; i < 3; ++i) point[i] = words.TakeNumber("three coordinates");
  return point;
}

int Find(const Body& body, const std::string& bone) {
  const auto found = body.indices.find(bone);
  return found == body.indices.end() ? -1 : found->second;
}

void TakeBone(Words& words, Body& body) {
  const std::string name = words.Take("a bone"), parent = words.Take("its parent");
  const glm::dvec3 rest = TakePoint(words);
  const auto add = [&](const std::string& bone, const std::string& above, const glm::dvec3& at) {
    const int index = Find(body, above);
    if (index < 0 && !body.bones.empty()) words.Fail("no bone above is called '" + above + "'");
    if (!body.indices.emplace(bone, body.bones.size()).second) words.Fail("bone '" + bone + "' exists already");
    body.bones.push_back({bone, index, at});
  };
  add(name, parent, rest);
  if (name.ends_with(".L")) add(Right(name), parent.ends_with(".L") ? Right(parent) : parent, rest * otherSide);
}

}  // namespace

std::size_t Body::Index(std::string_view bone) const {
  const auto found = indices.find(bone);
  if (found == indices.end()) throw Fault(file, 0, "expected a bone called '" + std::string(bone) + "'");
  return static_cast<std::size_t>(found->second);
}

const glm::dvec3& Body::Tip(std::string_view bone) const {
  const auto found = tips.find(bone);
  if (found == tips.end()) throw Fault(file, 0, "expected a tip of '" + std::string(bone) + "'");
  return found->second;
}

Body ReadBody(const std::filesystem::path& file) {
  Body body;
  body.file = file;
  ForEachLine(file, [&](Words& words) {
    if (words.TakeIf("floor")) {
      body.floor = words.TakeNumber("the height of the floor");
    } else if (words.TakeIf("bone")) {
      TakeBone(words, body);
    } else if (words.TakeIf("tip")) {
      const std::string bone = words.Take("a bone");
      if (Find(body, bone) < 0) words.Fail("no bone above is called '" + bone + "'");
      body.tips[bone] = TakePoint(words);
      if (bone.ends_with(".L")) body.tips[Right(bone)] = body.tips[bone] * otherSide;
    } else {
      words.Fail("expected floor, bone or tip, found '" + words.Peek() + "'");
    }
    words.End();
  });
  return body;
}

void AddBones(const Body& body, engine::SceneObject& figure) {
  std::vector<engine::SceneObject*> made;
  for (const Body::Bone& bone : body.bones) {
    const bool isRoot = bone.parent < 0;
    const auto parent = static_cast<std::size_t>(isRoot ? 0 : bone.parent);
    const glm::dvec3 from = isRoot ? glm::dvec3(0, body.floor, 0) : body.bones[parent].rest;
    made.push_back(&(isRoot ? figure : *made[parent]).AddChild(bone.name));
    made.back()->transform.SetLocalPosition(glm::vec3((bone.rest - from) * otherSide) / 100.f);
  }
}

}  // namespace press
