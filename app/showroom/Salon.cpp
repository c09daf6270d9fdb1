#include "app/showroom/Salon.h"

#include <algorithm>

#include "app/showroom/Backstage.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Shade.h"
#include "engine/draw/SolidRenderer.h"
#include "engine/draw/Texture.h"
#include "engine/frame/World.h"
#include "engine/ui/Picture.h"

namespace app {

using namespace engine;

namespace {

constexpr Shot face{{0, -.02f}, .36f, "eye.L"};
constexpr int iconPixels = 152;  // twice what a cell shows

// The player's own designs come without colours.
Garment GarmentNamed(const std::string& name) {
  constexpr std::pair<const char*, Color> cloths[] = {{"silk", {.93f, .35f, .55f}},  {"cotton", {.50f, .70f, .88f}},
                                                      {"wool", {.88f, .63f, .24f}},  {"linen", {.56f, .80f, .73f}},
                                                      {"jeans", {.36f, .47f, .72f}}, {"knit", {.76f, .62f, .90f}}};
  const std::size_t number = name.empty() ? 0 : static_cast<std::size_t>(name.back());
  const auto& [fabric, color] = cloths[number % std::size(cloths)];
  return {name, fabric, color};
}

std::string LastFolder(const std::string& path) {
  const std::string folder = path.substr(0, path.rfind('/'));
  return folder.substr(folder.rfind('/') + 1);
}
std::string LastName(const std::string& path) {
  return path.substr(path.rfind('/') + 1);
}

using Names = std::vector<std::string>;

Names GarmentsOf(const Assets& assets, const std::string& folder) {
  Names names;
  for (const std::string& path : assets.List("role/" + folder + "/common/materials", ".json"))
    if (path.ends_with("mat_001")) names.push_back(LastFolder(path));
  for (std::string path : assets.List("role/" + folder + "/diy/models", ".json")) {
    path = LastName(path);
    if (const auto end = path.find("_final"); end != std::string::npos) names.push_back(path.substr(0, end));
  }
  return names;
}

Names FilesOf(const Assets& assets, const std::string& folder, const std::string& begins) {
  Names names;
  for (const char* ending : {".json", ".png"})
    for (const std::string& path : assets.List(folder, ending))
      if (const std::string name = LastName(path); name.starts_with(begins) && !name.ends_with("_mask"))
        names.push_back(name);
  return names;
}

}  // namespace

struct Salon::Kind {
  const char* title;
  Names (*items)(const Assets& assets);
  void (*choose)(Figure& figure, const std::string& item);
  bool (*has)(const Figure& figure, const std::string& item);
  Shot shot;
};

namespace {

void PutOn(Figure& figure, const std::string& item) {
  figure.Wear(GarmentNamed(item));
}
bool Wears(const Figure& figure, const std::string& item) {
  const auto slot = SlotOf(item);
  const Garment* worn = slot ? figure.Worn(*slot) : nullptr;
  return worn && worn->name == item;
}

const Salon::Kind kinds[] = {
    {"Dresses", [](const Assets& assets) { return GarmentsOf(assets, "dress"); }, PutOn, Wears, {{0, .86f}, 1.3f}},
    {"Tops", [](const Assets& assets) { return GarmentsOf(assets, "top"); }, PutOn, Wears, {{0, 1.2f}, .66f}},
    {"Trousers", [](const Assets& assets) { return GarmentsOf(assets, "bottom"); }, PutOn, Wears, {{0, .58f}, 1.2f}},
    {"Skirts", [](const Assets& assets) { return GarmentsOf(assets, "skirt"); }, PutOn, Wears, {{0, .72f}, .9f}},
    {"Jackets", [](const Assets& assets) { return GarmentsOf(assets, "jacket"); }, PutOn, Wears, {{0, 1.1f}, .85f}},
    {"Shoes", [](const Assets& assets) { return GarmentsOf(assets, "shoes"); }, PutOn, Wears, {{0, .17f}, .42f}},
    {"Jewellery",
     [](const Assets& assets) { return GarmentsOf(assets, "accessories"); },
     PutOn,
     Wears,
     {{0, 1.5f}, .42f}},
    {"Hair",
     [](const Assets& assets) { return FilesOf(assets, "role/hair/common/Prefab", "hair_"); },
     [](Figure& figure, const std::string& item) { figure.SetHair(item, figure.Current().hairColor); },
     [](const Figure& figure, const std::string& item) { return figure.Current().hair == item; },
     {{0, 1.5f}, .56f}},
    {"Hair colour", [](const Assets& assets) { return FilesOf(assets, "role/hair/common/materials", "haircolor_"); },
     [](Figure& figure, const std::string& item) { figure.SetHair(figure.Current().hair, item); },
     [](const Figure& figure, const std::string& item) { return figure.Current().hairColor == item; }, face},
    {"Eyes",
     [](const Assets& assets) { return FilesOf(assets, "cast/makeup", "eye_"); },
     [](Figure& figure, const std::string& item) { figure.SetEyes(item, figure.Current().brows); },
     [](const Figure& figure, const std::string& item) { return figure.Current().eyes == item; },
     {{0, 0}, .075f, "eye.L"}},
    {"Brows",
     [](const Assets& assets) { return FilesOf(assets, "cast/makeup", "eyebrow_"); },
     [](Figure& figure, const std::string& item) { figure.SetEyes(figure.Current().eyes, item); },
     [](const Figure& figure, const std::string& item) { return figure.Current().brows == item; },
     {{.0f, .02f}, .09f, "eye.L"}},
    {"Lips",
     [](const Assets& assets) { return FilesOf(assets, "cast/makeup", "lipstick_"); },
     [](Figure& figure, const std::string& item) { figure.SetLips(item); },
     [](const Figure& figure, const std::string& item) { return figure.Current().lips == item; },
     {{.03f, -.065f}, .1f, "eye.L"}},
    {"Skin",
     [](const Assets&) {
       return Names{"#FFE4D2", "#F7D3BC", "#F2CDAA", "#E8B98F", "#D29A70", "#B97E55", "#8F5A3C", "#6E4430"};
     },
     [](Figure& figure, const std::string& item) {
       Color color;
       if (ReadColor(item, color)) figure.SetSkin(color);
     },
     [](const Figure& figure, const std::string& item) {
       Color color;
       return ReadColor(item, color) && figure.Current().skin == color;
     },
     face},
    {"Face",
     [](const Assets&) {
       return Names{"face oval",     "face heart",  "face round",    "face long",  "face diamond", "face square",
                    "nose slim",     "nose soft",   "nose upturned", "nose wide",  "nose high",    "nose round",
                    "mouth natural", "mouth small", "mouth heart",   "mouth full", "mouth slim",   "mouth wide smile",
                    "eye bright",    "eye cat",     "eye gentle",    "eye large",  "eye dreamy",   "eye wide"};
     },
     [](Figure& figure, const std::string& item) {  // one of each kind
       const std::string kind = item.substr(0, item.find(' ') + 1);
       for (const auto& [shape, weight] : engine::OrderedMap<std::string, float>(figure.Current().shapes))
         if (shape.starts_with(kind)) figure.SetShape(shape, 0);
       figure.SetShape(item, 1);
     },
     [](const Figure& figure, const std::string& item) {
       const float* weight = figure.Current().shapes.Find(item);
       return weight && *weight > 0;
     },
     face},
};

}  // namespace

void Salon::OnStart() {
  lineUp->SetActive(false);
  far_ = camera->GetTransform().LocalPosition();
  double_ = AddBackstage(GetWorld(), figure->Current(), "dress_player_animator");
  double_->Mover().SetSpeed(0);
  double_->Object().Get<Shade>()->SetEnabled(false);  // would take too long for so many
  ShowKind(0);
}

void Salon::LastKind() {
  ShowKind(kind_ + std::size(kinds) - 1);
}

void Salon::ShowKind(std::size_t kind) {
  kind_ = kind % std::size(kinds);
  title->text = kinds[kind_].title;
  taps_.clear();
  for (const Cell& old : cells_)
    if (old.toggle) old.toggle->Object().Destroy();
  cells_.clear();
  for (const std::string& item : kinds[kind_].items(*GetWorld().assets)) {
    SceneObject& made = cell->Instantiate(list->content.Get());
    made.SetName(item);
    Toggle& toggle = *made.Get<Toggle>();
    cells_.push_back({item, toggle});
    taps_.push_back(toggle.Changed.Connect(this, [this, item](bool on) { Choose(item, on); }));
  }
  list->SetShares({0, 1});
  ShowWorn();
  filming_.Stop();
  filming_ = StartRoutine(FilmCells());
}

void Salon::Choose(const std::string& item, bool on) {
  const auto slot = SlotOf(item);
  if (on || !slot) {
    kinds[kind_].choose(*figure, item);
  } else {
    figure->TakeOff(*slot);
  }
  ShowWorn();
}

void Salon::ShowWorn() {
  for (const Cell& each : cells_)
    if (each.toggle) each.toggle->Set(kinds[kind_].has(*figure, each.item), Notify::No);
}

Routine Salon::FilmCells() {
  co_await NextFrame{};
  double_->Object().SetActive(true);
  for (std::size_t i = 0; i < cells_.size(); ++i) {
    const Kind& kind = kinds[kind_];
    double_->Become(figure->Current());
    kind.choose(*double_, cells_[i].item);
    double_->Mover().Evaluate(0);
    auto picture = std::make_shared<RenderTexture>(iconPixels, iconPixels);
    Photograph(*double_, picture, {0, 0, 1, 1}, kind.shot);
    Picture& icon = *cells_[i].toggle->Object().At("Icon")->Get<Picture>();
    icon.Object().GetPane()->SetSize(glm::vec2(iconPixels / 1.5f));
    icon.sprite = std::make_shared<Sprite>(std::move(picture));
    co_await NextFrame{};
  }
  double_->Object().SetActive(false);
}

void Salon::ComeCloser() {
  close_ = !close_;
  figure->Mover().Set("close", close_);
  if (close_) figure->Mover().CrossFade("talk03", .1f);
  const glm::vec3 place = close_ ? glm::vec3(0, 1.6f, 1.4f) : far_;
  GetWorld().tweens.Cancel(camera->Object());
  GetWorld().tweens.MoveLocal(camera->Object(), place, .6f).Easing(Ease::QuadInOut);
}

void Salon::ShowLineUp() {
  lineUp->SetActive(!lineUp->IsSelfActive());
  if (lineUp->IsSelfActive() && people && !lineUpPicture->texture) lining_ = StartRoutine(FilmLineUp());
}

Routine Salon::FilmLineUp() {
  const auto picture = std::make_shared<RenderTexture>(2400, 800);
  lineUpPicture->texture = picture;
  const float width = 1 / static_cast<float>(people->people.size());
  for (std::size_t i = 0; i < people->people.size(); ++i) {
    const bool wasThere = double_->Object().IsSelfActive();
    double_->Object().SetActive(false);  // there is room for one
    Figure& guest = AddBackstage(GetWorld(), people->people[i], "TShowAnimator");
    guest.Mover().Play("standby_02", static_cast<float>(i) * .09f);
    guest.Mover().Evaluate(0);
    Photograph(guest, picture, {static_cast<float>(i) * width, 0, width, 1}, {});
    guest.Object().Destroy();
    double_->Object().SetActive(wasThere);
    co_await NextFrame{};
  }
}

}  // namespace app
