#include "game/fashionshow/runway/Guests.h"

#include "engine/draw/Shade.h"
#include "engine/frame/World.h"
#include "studio/core/Load.h"
#include "studio/people/Gaze.h"

namespace game {
namespace {

struct Moves {
  std::string_view state;
  float begin, end, length;  // the part of the clip that is filmed, and the clip, in seconds
  Guest::Act act;
};
constexpr float clap = 2.5f / 9;       // seconds: the clip has nine of them
constexpr float places[] = {20, -34};  // degrees: where the model is near, and at the entrance
constexpr int ways = 8;                // of standing there, one each second of its clip
constexpr Moves moves[] = {{"standby_ways", 0, 0, ways, {1, 1, 2}},
                           {"standby_clap", 0, clap / 2, 2.5f, {2, 2 / clap, 1}},
                           {"standby_phone", 0, 0, 4, {1, 1, 1}},
                           {"standby_pose02", 3, 3, 9.2f, {1, 1, 0}},
                           {"standby_poes01", .5f, .85f, 3.33333f, {2, 2 / .7f, 1}}};

const Moves& MovesOf(Gesture gesture) {
  return moves[static_cast<std::size_t>(gesture)];
}

void Pose(PavoRoleEntity& person, const Moves& move, int later, int picture) {
  const int moments = move.act.moments;
  const float share = static_cast<float>(picture % moments) / static_cast<float>(std::max(moments - 1, 1));
  const float time = static_cast<float>(later) + std::lerp(move.begin, move.end, share);
  person.Body().Mover().Play(move.state, time / move.length);
  person.Body().Mover().Evaluate(0);
  if (move.act.looks == 0) return;
  for (const char* bone : {"neck01", "neck03", "head", "eye.L", "eye.R"})
    person.Body().Bone(bone)->transform.Turn(places[picture / moments] / 4, {0, 1, 0});
}

}  // namespace

// The street needs their room, and nobody knows whether the player comes back.
void ShowGuests::PostConstruct() {
  leaving_ = leaves_->Connect([this](studio::PavoSceneID next) {
    if (next == studio::PavoSceneID::Map) SendHome();
  });
}

// Shadows are counted in the background, so the next one is dressed before somebody is filmed.
bool ShowGuests::Work(int count) {
  constexpr std::size_t ahead = 2;
  const auto wanted = static_cast<std::size_t>(std::max(count, 0));
  if (filmed_.size() >= wanted) return false;
  if (!studio_) Open();
  studio_->SetActive(true);
  if (dressed_.size() < std::min(ahead, wanted - filmed_.size()))
    Dress();
  else
    FilmNext();
  studio_->SetActive(false);
  return true;
}

void ShowGuests::Open() {
  SendHome();
  World& world = kernel_->GetWorld();
  studio_ = studio::PavoLoad::InstantiateOrCreate(world, "runway/HallLight", &kernel_->Object(), engine::Stay::Local);
  film_.emplace(world);
  chance_.Seed(random_->FreshSeed());
}

// Pictures cost time and memory, so each does but one thing besides standing there. Half of them clap.
void ShowGuests::Dress() {
  const engine::Assets& assets = *studio_->GetWorld().assets;
  const int faults = assets.Faults();
  const TownLook look = strangers_->Anybody(chance_);
  constexpr int clapping = static_cast<int>(Gesture::Clap), last = static_cast<int>(Gesture::Cheer);
  const auto habit = static_cast<Gesture>(std::max(clapping, chance_.Integer(clapping - 2, last + 1)));
  dressed_.push_back({{.height = look.height, .habit = habit}, chance_.Integer(0, ways), {}});
  PavoRoleEntity* person = looks_->CreateTempRole(look, "Guest", studio_.Get());
  if (!person) return;
  if (assets.Faults() > faults) return person->Object().Destroy();
  engine::Animator& mover = person->Body().Mover();
  mover.SetController(studio_->GetWorld().assets->Load<engine::AnimatorController>("SpectatorAnimator"));
  mover.Object().Get<studio::Gaze>()->SetEnabled(false);  // guests have eyes for the model
  person->Object().Get<engine::Shade>()->Begin(engine::Sky::Part);
  for (const Gesture gesture : {Gesture::Standby, habit}) {
    Guest::Act& act = dressed_.back().guest.acts[gesture] = MovesOf(gesture).act;
    act.first = std::exchange(planned_, planned_ + act.Pictures());
  }
  dressed_.back().person = *person;
}

// A picture at a time. What they wore serves the next ones, until it takes too much room.
void ShowGuests::FilmNext() {
  constexpr std::size_t inAWardrobe = 4;
  auto& [guest, way, person] = dressed_.front();
  if (person) {
    const bool stands = film_->Taken() < guest.acts[guest.habit].first;
    const Gesture gesture = stands ? Gesture::Standby : guest.habit;
    const int picture = film_->Taken() - guest.acts[gesture].first;
    if (gesture == Gesture::Film && picture == 0) person->Dress().AddDressObject("phone", "runway/Phone");
    film_->Take(person->Object(), 1, [&](int) { Pose(*person, MovesOf(gesture), stands ? way : 0, picture); }, 55);
    if (stands || picture + 1 < guest.acts[gesture].Pictures()) return;
    person->Object().Destroy();
  }
  filmed_.push_back(std::move(guest));
  dressed_.pop_front();
  if (filmed_.size() % inAWardrobe == 0) studio_->GetWorld().assets->FreeUnused();
}

std::vector<Guest> ShowGuests::Enter() {
  if (film_ && film_->Taken() > 0) {
    const std::shared_ptr<engine::CardSheet> cards = film_->Finish();
    for (Guest& guest : filmed_) guest.cards = cards;
  }
  std::vector<Guest> guests = std::move(filmed_);
  SendHome();
  return guests;
}

void ShowGuests::SendHome() {
  if (studio_) studio_->Destroy();
  film_.reset();
  dressed_.clear();
  filmed_.clear();
  planned_ = 0;
}

// Nothing that moves or opens shall falter.
void EarlyGuests::OnUpdate(float) {
  const FashionShow show = shows_->GetCurFashionShowData();
  if (show && m_MainController->TouchEnable() && !m_MainController->isPopupShowing()) guests_->Work(show->m_audience);
}

}  // namespace game
