/*
 * Fills a list with choices of one kind and applies a tap on a cell to the heroine, either as a
 * garment through the wardrobe or as a part of her looks. ShowKind rebuilds the cells, Choose
 * applies a tap, and ShowWorn then sets every toggle from what she really has on. Parts of the
 * looks have no icons, so a double is changed cell by cell and photographed over several frames.
 * The same double makes way while the line-up of strangers is filmed.
 */
#include "app/showroom/Salon.h"

#include <SDL_keycode.h>

#include <algorithm>

#include "app/showroom/Backstage.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Shade.h"
#include "engine/draw/SolidRenderer.h"
#include "engine/draw/Texture.h"
#include "engine/frame/World.h"
#include "engine/input/Input.h"
#include "engine/ui/Picture.h"
#include "studio/core/Load.h"

namespace app {

using namespace engine;

using game::ShapingCategory;

namespace {
constexpr int iconPixels = 152;  // twice what a cell shows
constexpr Shot face{{0, -.02f}, .36f, "eye.L"};
}  // namespace

// Either category is set and the cells come from the wardrobe, or part, first and count are set
// and the cells are numbered.
struct Salon::Kind {
  const char* title;
  const char* category = nullptr;                // of the wardrobe
  ShapingCategory part = ShapingCategory::None;  // or of her looks, of which a double shows each
  int first = 0, count = 0;
  Shot shot = face;
};

static constexpr Salon::Kind kinds[] = {
    {"Dresses", "dress"},
    {"Tops", "top"},
    {"Trousers", "bottom"},
    {"Skirts", "skirt"},
    {"Jackets", "jacket"},
    {"Shoes", "shoes"},
    {"Jewellery", "accessories"},
    {"Hair", "hair"},
    {"Whole faces", nullptr, ShapingCategory::Role, 0, 6},
    {"Hair colour", nullptr, ShapingCategory::HairColor, 1, 22},
    {"Eyes", nullptr, ShapingCategory::Eyecolor, 0, 12, {{0, 0}, .075f, "eye.L"}},
    {"Brows", nullptr, ShapingCategory::Eyebrow, 0, 16, {{.0f, .02f}, .09f, "eye.L"}},
    {"Skin", nullptr, ShapingCategory::Skin, 0, 8},
    {"Face", nullptr, ShapingCategory::Face, 0, 6},
    {"Eye shape", nullptr, ShapingCategory::Eye, 0, 6},
    {"Nose", nullptr, ShapingCategory::Nose, 0, 6},
    {"Mouth", nullptr, ShapingCategory::Mouth, 0, 6},
};

void Salon::OnStart() {
  GameView::OnStart();
  lineUp->SetActive(false);
  // Kept so that ComeCloser can bring the camera back.
  far_ = camera->GetTransform().LocalPosition();
  heroine_ = looks->GetMainRole(game::GameRoleID::Pavo);
  roles->CurRole = heroine_;
  heroine_->Object().SetActive(true);
  heroine_->Animation().SetAnimatorController("showroom/SalonAnimator");
  appearing_ = studio::PavoLoad::Instantiate<studio::PavoShowModelFadeView>(GetWorld(), "effects/ModelFade",
                                                                            &heroine_->Object(), Stay::Local);
  appearing_->modelObj = heroine_->Object();
  appearing_->obeysKeys = true;
  game::TownLook plain;
  plain.lashes = "eyelash_001";
  double_ = AddBackstage(GetWorld(), plain, "dress_player_animator");
  // Her time stands still; a pose is taken only when Evaluate is called, which keeps her the same
  // from picture to picture.
  double_->Body().Mover().SetSpeed(0);
  double_->Object().Get<Shade>()->SetEnabled(false);  // would take too long for so many
  ShowKind(0);
}

void Salon::OnUpdate(float) {
  if (GetWorld().machine.input->IsPressed(SDLK_p)) engine::Log("{}", wardrobe->ConfigHolder().PrintContent());
}

void Salon::OnDestroy() {
  if (appearing_) appearing_->Object().Destroy();
  // She came from looks and is only hidden, whereas the fade was made here and is destroyed.
  if (heroine_) heroine_->Object().SetActive(false);
  GameView::OnDestroy();
}

void Salon::LastKind() {
  // Adding one less than the number of kinds steps back without going below zero: from 0 it asks
  // for 16, the last of 17.
  ShowKind(kind_ + std::size(kinds) - 1);
}

void Salon::ShowKind(std::size_t kind) {
  kind_ = kind % std::size(kinds);
  title->text = kinds[kind_].title;
  // The connections go before the toggles they listen to.
  taps_.clear();
  for (const Cell& old : cells_)
    if (old.toggle) old.toggle->Object().Destroy();
  cells_.clear();
  const Kind& shown = kinds[kind_];
  // Just one of the two loops adds cells: without a category this one finds nothing, and with one
  // count is 0 and the next does not run.
  for (const auto& [id, item] : wardrobe->ConfigHolder().ItemHolderDic)
    if (shown.category && item->category->id == shown.category && !item->spriteHolders.empty()) AddCell(id, 0);
  for (int index = shown.first; index < shown.first + shown.count; ++index)
    AddCell(fmt::format("{}_{:03}", NameOf(shown.part), index - shown.first + 1), index);
  list->SetShares({0, 1});
  ShowWorn();
  // A routine still filming the former kind would go on with the new cells, so it is stopped
  // before another starts.
  filming_.Stop();
  if (!shown.category) filming_ = StartRoutine(FilmCells());
}

void Salon::AddCell(const std::string& name, int index) {
  SceneObject& made = cell->Instantiate(list->content.Get());
  made.SetName(name);
  Toggle& toggle = *made.Get<Toggle>();
  // Names of parts are not found in the wardrobe; their icons come from FilmCells.
  if (const auto* item = wardrobe->ConfigHolder().GetItemHolder(name))
    item->LoadIconImage(*made.At("Icon")->Get<Picture>(), false);
  cells_.push_back({name, index, toggle});
  // Name and index are captured by value, since cells_ moves its elements as it grows.
  taps_.push_back(toggle.Changed.Connect(this, [this, name, index](bool on) { Choose(name, index, on); }));
}

void Salon::Choose(const std::string& name, int index, bool on) {
  // A part can be changed but not taken off, so on is not looked at: a tap on the chosen cell
  // chooses it again, and ShowWorn switches its toggle back on.
  if (!kinds[kind_].category) {
    looks->Choose(*heroine_, kinds[kind_].part, index);
  } else if (on) {
    heroine_->Dress().AddDressItem({name});
  } else {
    heroine_->Dress().RemoveDressItem({name});
  }
  // All cells are set again, because one choice can change what others show.
  ShowWorn();
}

void Salon::ShowWorn() {
  const auto has = [this](const Cell& cell) {
    return kinds[kind_].category ? heroine_->Dress().ItemIsDressed(cell.name)
                                 : looks->GetItemSelect(kinds[kind_].part, cell.index);
  };
  // Without Notify::No each Set could call Choose, which would come back here.
  for (const Cell& each : cells_)
    if (each.toggle) each.toggle->Set(has(each), Notify::No);
}

Routine Salon::FilmCells() {
  co_await NextFrame{};
  double_->Object().SetActive(true);
  double_->Dress().AddDressItem(heroine_->Dress().GetAllDressIds());
  // The double starts from the heroine's clothes and current choices, so the pictures show her
  // with just the part in question exchanged.
  looks->SetRoleData(*double_, globalData->curRoleInfos());
  for (std::size_t i = 0; i < cells_.size(); ++i) {
    looks->SetPart(*double_, kinds[kind_].part, cells_[i].index);
    // Applies the pose without moving time on, as the photograph is taken before the next frame.
    double_->Body().Mover().Evaluate(0);
    auto picture = std::make_shared<RenderTexture>(iconPixels, iconPixels);
    Photograph(*double_, picture, {0, 0, 1, 1}, kinds[kind_].shot);
    Picture& icon = *cells_[i].toggle->Object().At("Icon")->Get<Picture>();
    icon.Object().GetPane()->SetSize(glm::vec2(iconPixels / 1.5f));
    icon.sprite = std::make_shared<Sprite>(std::move(picture));
    // One picture a frame, so that a long list such as the 22 hair colours does not hold up the
    // screen.
    co_await NextFrame{};
  }
  double_->Object().SetActive(false);
}

void Salon::ComeCloser() {
  close_ = !close_;
  heroine_->Body().Mover().Set("close", close_);
  if (close_) heroine_->Body().Mover().CrossFade("talk03", .1f);
  const glm::vec3 place = close_ ? glm::vec3(0, 1.6f, 1.4f) : far_;
  // A second press during the .6 s would otherwise leave two movements pulling at the camera.
  GetWorld().tweens.Cancel(camera->Object());
  GetWorld().tweens.MoveLocal(camera->Object(), place, .6f).Easing(Ease::QuadInOut);
}

void Salon::ShowLineUp() {
  lineUp->SetActive(!lineUp->IsSelfActive());
  if (lineUp->IsSelfActive()) lining_ = StartRoutine(FilmLineUp());
}

// Ten guests share one picture of 2400 by 800, each in a strip 240 wide: guest 3 starts at .3 of
// the width, pixel 720.
Routine Salon::FilmLineUp() {
  const auto picture = std::make_shared<RenderTexture>(2400, 800);
  lineUpPicture->texture = picture;
  constexpr int count = 10;
  constexpr float width = 1.f / count;
  for (int i = 0; i < count; ++i) {
    // FilmCells may be halfway through its own pictures and need the double, so she is put back as
    // she was before this routine gives up the frame.
    const bool wasThere = double_->Object().IsSelfActive();
    double_->Object().SetActive(false);  // there is room for one
    studio::PavoRoleEntity& guest = AddBackstage(GetWorld(), strangers->Anybody(*random), "TShowAnimator");
    // Each guest starts .09 further into the same state, from 0 to .81, so they do not all stand
    // alike.
    guest.Body().Mover().Play("standby_02", static_cast<float>(i) * .09f);
    guest.Body().Mover().Evaluate(0);
    Photograph(guest, picture, {static_cast<float>(i) * width, 0, width, 1}, {});
    guest.Object().Destroy();
    double_->Object().SetActive(wasThere);
    co_await NextFrame{};
  }
}

}  // namespace app
