// A game of a few lines of data: what the kernel needs and a scene to open.
#pragma once

#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <map>

#include "engine/assets/Assets.h"
#include "engine/device/Log.h"
#include "engine/device/Preferences.h"
#include "engine/frame/World.h"
#include "engine/object/Template.h"
#include "framework/Framework.h"
#include "framework/kernel/GameApplication.h"
#include "framework/kernel/Logger.h"
#include "tests/framework/data_folder.h"

namespace framework {

using Lines = std::vector<std::string>;

// Keeps what is logged while it lives.
class LogWitness : public engine::LogHandler {
 public:
  static std::shared_ptr<LogWitness> Begin() {
    auto witness = std::make_shared<LogWitness>();
    witness->before_ = engine::SetLogHandler(witness);
    return witness;
  }
  void End() { engine::SetLogHandler(before_); }
  void Write(engine::LogLevel, const std::string& text) override { lines.push_back(text); }
  bool Has(const std::string& part) const { return Count(part) > 0; }
  long Count(const std::string& part) const {
    return std::ranges::count_if(lines, [&](const std::string& line) { return line.find(part) != std::string::npos; });
  }
  Lines lines;

 private:
  std::shared_ptr<engine::LogHandler> before_;
};

class MemoryPreferences : public engine::Preferences {
 public:
  int Integer(std::string_view key, int otherwise) const override {
    const auto found = integers.find(key);
    return found == integers.end() ? otherwise : found->second;
  }
  void SetInteger(std::string_view key, int value) override { integers[std::string(key)] = value; }
  std::string Text(std::string_view key, std::string_view otherwise) const override {
    const auto found = texts.find(key);
    return found == texts.end() ? std::string(otherwise) : found->second;
  }
  std::map<std::string, int, std::less<>> integers;
  std::map<std::string, std::string, std::less<>> texts;
};

class KernelGame : public testing::Test {
 protected:
  KernelGame() {
    Write("scenes/Start.json", R"({"name": "Start", "components": {"GameInitializer": {"openingScene": "Cover"}}})");
    Write("scenes/Cover.json", R"({"name": "Cover"})");
    Write("resources/Framework/Quorin_Application.json",
          R"({"name": "Kernel", "components": {"GameApplication": {}, "ContextRoot": {}, "GameDbInitializer": {}}})");
    Write("resources/PavoMainController.json", R"({"name": "PavoMainController"})");
    Write("resources/FenroSettingsData.json", R"({"IsCoreLoggerEnabled": true})");
    world.machine.preferences = preferences;
    world.machine.paths = data.paths;
    world.machine.quit = [this] { ++quits; };
    world.machine.fail = [this](const std::string&) { ++quits; };
    engine::AddTemplateLoader(assets, world);
    world.assets = &assets;
    AddFramework(world);
  }
  ~KernelGame() override {
    log->End();
    CoreLogger::SetEnabled(false);
    for (const std::string& module : CoreLogger::Modules()) CoreLogger::SetThreshold(module, 0);
    std::filesystem::remove_all(folder);
  }
  void Write(const std::string& file, const std::string& text) {
    std::filesystem::create_directories((folder / file).parent_path());
    std::ofstream(folder / file) << text;
  }
  void Start() { world.scenes.Load("Start"); }
  void Frames(int count) {
    while (count-- > 0) world.RunFrame(0.1f);
  }
  GameApplication& Kernel() { return *world.Find<GameApplication>(); }

  std::filesystem::path folder = std::filesystem::temp_directory_path() / ("spool-kernel-" + std::to_string(getpid()));
  DataFolder data;
  std::shared_ptr<LogWitness> log = LogWitness::Begin();
  std::shared_ptr<MemoryPreferences> preferences = std::make_shared<MemoryPreferences>();
  int quits = 0;
  engine::Assets assets{folder};
  engine::World world;
};

}  // namespace framework
