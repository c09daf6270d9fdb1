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

// Designs come without colours.
Garment GarmentNamed(const std::string& name) {
  constexpr std::pair<const char*, Color> cloths[] = {{"silk", {.93f, .35f, .55f}},  {"cotton", {.50f, .70f, .88f}},
                                                      {"wool", {.88f, .63f, .24f}},  {"linen", {.56f, .80f, .73f}},
                                                      {"jeans", {.36f, .47f, .72f}}, {"knit", {.76f, .62f, .90f}}};
  const auto number = static_cast<std::size_t>(name[name.find_last_of("0123456789")]);
  const auto& [fabric, color] = cloths[number % std::size(cloths)];
  return {name, fabric, color};
}

std::string LastName(const std::string& path) {
  return path.substr(path.rfind('/') + 1);
}

using Names = std::vector<std::string>;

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
  const char* category = nullptr;  // of the wardrobe; all others say what there is, and show a double who has it
  Names (*items)(const Assets& assets) = nullptr;
  void (*choose)(Person& figure, const std::string& item) = nullptr;
  bool (*has)(const Person& figure, const std::string& item) = nullptr;
  Shot shot = {};
};

namespace {

const Salon::Kind kinds[] = {
    {"Dresses", "dress"},
    {"Tops", "top"},
    {"Trousers", "bottom"},
    {"Skirts", "skirt"},
    {"Jackets", "jacket"},
    {"Shoes", "shoes"},
    {"Jewellery", "accessories"},
    {"Hair", "hair"},
    {"Hair colour", nullptr,
     [](const Assets& assets) { return FilesOf(assets, "role/hair/common/materials", "haircolor_"); },
     [](Person& figure, const std::string& item) { figure.SetHairColor(item); },
     [](const Person& figure, const std::string& item) { return figure.look.hairColor == item; }, face},
    {"Eyes",
     nullptr,
     [](const Assets& assets) { return FilesOf(assets, "cast/makeup", "eye_"); },
     [](Person& figure, const std::string& item) { figure.SetEyes(item, figure.look.brows); },
     [](const Person& figure, const std::string& item) { return figure.look.eyes == item; },
     {{0, 0}, .075f, "eye.L"}},
    {"Brows",
     nullptr,
     [](const Assets& assets) { return FilesOf(assets, "cast/makeup", "eyebrow_"); },
     [](Person& figure, const std::string& item) { figure.SetEyes(figure.look.eyes, item); },
     [](const Person& figure, const std::string& item) { return figure.look.brows == item; },
     {{.0f, .02f}, .09f, "eye.L"}},
    {"Lips",
     nullptr,
     [](const Assets& assets) { return FilesOf(assets, "cast/makeup", "lipstick_"); },
     [](Person& figure, const std::string& item) { figure.SetLips(item); },
     [](const Person& figure, const std::string& item) { return figure.look.lips == item; },
     {{.03f, -.065f}, .1f, "eye.L"}},
    {"Skin", nullptr,
     [](const Assets&) {
       return Names{"#FFE4D2", "#F7D3BC", "#F2CDAA", "#E8B98F", "#D29A70", "#B97E55", "#8F5A3C", "#6E4430"};
     },
     [](Person& figure, const std::string& item) {
       Color color;
       if (ReadColor(item, color)) figure.SetSkin(color);
     },
     [](const Person& figure, const std::string& item) {
       Color color;
       return ReadColor(item, color) && figure.look.skin == color;
     },
     face},
    {"Face", nullptr,
     [](const Assets&) {
       return Names{"face oval",     "face heart",  "face round",    "face long",  "face diamond", "face square",
                    "nose slim",     "nose soft",   "nose upturned", "nose wide",  "nose high",    "nose round",
                    "mouth natural", "mouth small", "mouth heart",   "mouth full", "mouth slim",   "mouth wide smile",
                    "eye bright",    "eye cat",     "eye gentle",    "eye large",  "eye dreamy",   "eye wide"};
     },
     [](Person& figure, const std::string& item) {  // one of each kind
       const std::string kind = item.substr(0, item.find(' ') + 1);
       for (const auto& [shape, weight] : engine::OrderedMap<std::string, float>(figure.look.shapes))
         if (shape.starts_with(kind)) figure.SetShape(shape, 0);
       figure.SetShape(item, 1);
     },
     [](const Person& figure, const std::string& item) {
       const float* weight = figure.look.shapes.Find(item);
       return weight && *weight > 0;
     },
     face},
};

}  // namespace

void Salon::OnStart() {
  GameView::OnStart();
  lineUp->SetActive(false);
  far_ = camera->GetTransform().LocalPosition();
  double_ = AddBackstage(GetWorld(), figure->Current(), "dress_player_animator");
  double_->Mover().SetSpeed(0);
  double_->Role().Object().Get<Shade>()->SetEnabled(false);  // would take too long for so many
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
  const char* category = kinds[kind_].category;
  Names items = category ? Names() : kinds[kind_].items(*GetWorld().assets);
  for (const auto& [id, item] : wardrobe->ConfigHolder().ItemHolderDic)
    if (category && item.category->id == category && !item.spriteHolders.empty()) items.push_back(id);
  for (const std::string& item : items) {
    SceneObject& made = cell->Instantiate(list->content.Get());
    made.SetName(item);
    Toggle& toggle = *made.Get<Toggle>();
    if (category) wardrobe->ConfigHolder().GetItemHolder(item)->LoadIconImage(*made.At("Icon")->Get<Picture>(), false);
    cells_.push_back({item, toggle});
    taps_.push_back(toggle.Changed.Connect(this, [this, item](bool on) { Choose(item, on); }));
  }
  list->SetShares({0, 1});
  ShowWorn();
  filming_.Stop();
  if (!category) filming_ = StartRoutine(FilmCells());
}

void Salon::Choose(const std::string& item, bool on) {
  if (!kinds[kind_].category) {
    kinds[kind_].choose(*figure, item);
  } else if (on) {
    figure->Wear(GarmentNamed(item));
  } else {
    figure->TakeOff(item);
  }
  ShowWorn();
}

void Salon::ShowWorn() {
  for (const Cell& each : cells_)
    if (each.toggle)
      each.toggle->Set(kinds[kind_].category ? figure->Role().Dress().ItemIsDressed(each.item)
                                             : kinds[kind_].has(*figure, each.item),
                       Notify::No);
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
    Person& guest = AddBackstage(GetWorld(), people->people[i], "TShowAnimator");
    guest.Mover().Play("standby_02", static_cast<float>(i) * .09f);
    guest.Mover().Evaluate(0);
    Photograph(guest, picture, {static_cast<float>(i) * width, 0, width, 1}, {});
    guest.Object().Destroy();
    double_->Object().SetActive(wasThere);
    co_await NextFrame{};
  }
}

}  // namespace app
