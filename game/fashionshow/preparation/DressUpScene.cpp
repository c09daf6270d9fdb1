#include "game/fashionshow/preparation/DressUpScene.h"

#include "engine/frame/World.h"
#include "game/fashionshow/preparation/Casting.h"
#include "studio/core/Load.h"
#include "studio/people/PoseCycle.h"
#include "studio/tools/Sparkle.h"

namespace game {
namespace {

// What comes with a garment that she puts on: sparks at that height, and how she shows it.
struct Greeting {
  std::string_view word;
  const char* effect;
  glm::vec3 place;  // above her feet
  const char* movement;
};
constexpr Greeting greetings[] = {
    {"top", "Particle_top", {0, 1.2f, 0}, "model_du_coat"},
    {"bottom", "particle_bottom", {0, .3f, 0}, "model_du_bottom"},
    {"shoes", "Particle_shoes", {0, .2f, 0}, "model_du_bottom"},
    {"necklace", "Particle_accessories", {0, 1.45f, .5f}, "du_hair"},
    {"earring", "Particle_accessories", {0, 1.45f, .5f}, nullptr},
    {"glasses", "Particle_accessories", {0, 1.45f, .5f}, nullptr},
};

}  // namespace

void FashionShowDressUpSceneManager::AddListeners() {
  GameGenericSceneBase::AddListeners();
  picks_ = m_dressUpUI->Picked.Connect(this, &FashionShowDressUpSceneManager::GenerateRole);
  categories_ = m_dressUpUI->CategoryPicked.Connect(this, &FashionShowDressUpSceneManager::LookAt);
  garments_ = m_dressUpUI->GarmentPicked.Connect(this, &FashionShowDressUpSceneManager::Redress);
}

// Whoever comes back goes on with the model that was hired last.
void FashionShowDressUpSceneManager::initUI() {
  GameGenericSceneBase::initUI();
  show_ = fashionDataManager->GetCurFashionShowData();
  if (!show_ || !IsReadyToCast(*show_)) return show_.reset();
  KeepModels(*show_);
  m_dressUpUI->Begin(show_);
  if (show_->m_characterModelDataDic.Size() == 0) return OfferModels();
  for (const auto& [design, model] : show_->m_characterModelDataDic) fashionDataManager->m_curDIYFashionID = design;
  GenerateRole(show_->m_characterModelDataDic[fashionDataManager->m_curDIYFashionID]);
  m_dressUpUI->ChangeToDress();
}

void FashionShowDressUpSceneManager::PlayStart() {
  GameGenericSceneBase::PlayStart();
  if (!show_) OnBackButtonClick();
}

void FashionShowDressUpSceneManager::OnButtonClickWithButtonName(PavoUINormalButton&, const std::string& buttonName) {
  if (!show_) return;
  if (buttonName == "Hire") return Hire();
  if (buttonName == "Rent" && m_dressUpUI->RentFunc()) return OnNextUI();
  if (buttonName == "CloseTrendPop") m_dressUpUI->m_trendyUI->PlayAnimationToRight();
}

// The next button takes the place of the one that was tapped: a second tap in haste is not meant for it.
Routine FashionShowDressUpSceneManager::ChangePanels() {
  const studio::TouchBlock changing = m_MainController->BlockTouch();
  co_await engine::Seconds{.5f};
}

// ---------------------------------------------------------------- who wears it

void FashionShowDressUpSceneManager::OfferModels() {
  if (m_tempRoleEntity) m_tempRoleEntity->Object().Destroy();
  m_hanger->Object().SetActive(true);
  m_hanger->ShowDesign(fashionDataManager->GetNextFashionID());
  view->figure = m_hanger->Object();
  m_dressUpUI->ResetUIState();
}

void FashionShowDressUpSceneManager::GenerateRole(const CharacterModelsData& model) {
  m_hanger->Object().SetActive(false);
  if (m_tempRoleEntity) m_tempRoleEntity->Object().Destroy();
  m_tempRoleEntity =
      roles_->CreateTempRole(GameGlobalData::GetRoleConfigID(GameRoleID::Companion), "Model", place.Get(), false);
  if (!m_tempRoleEntity) return;
  PavoRoleEntity& role = *m_tempRoleEntity;
  roles_->CurRole = role;
  view->figure = role.Object();
  role.Animation().SetAnimatorController("ModelDressAnimator");
  role.Animation().SetAnimationData(
      std::make_shared<studio::PoseCycle>(*random_, studio::PoseCycle::Names{"standby_01", "standby_02"},
                                          studio::PoseCycle::Names{"model_du_pose01", "model_du_pose02"}));
  role.Animation().Play("standby_01");
  role.Dress().AddDressItem(model.m_dressID);
  looks_->SetRoleData(role, model.m_roleDB);
  designs_->AddDressToRole(fashionDataManager->m_curDIYFashionID, role);
}

void FashionShowDressUpSceneManager::Hire() {
  if (!m_dressUpUI->CanHire()) return GotoTheShow();  // what nobody can be paid for stays at home
  if (!m_dressUpUI->HireFunc()) return;
  if (show_->m_fashionShowNumber == 1) report_->Report(TutorialStep::HireModel);
  if (show_->m_fashionShowNumber == 2)
    report_->Report(show_->m_characterModelDataDic.Size() == 1 ? TutorialStep::HireModel1 : TutorialStep::HireModel2);
  m_dressUpUI->ChangeToDress();
  StartRoutine(ChangePanels());
}

// ---------------------------------------------------------------- what goes with it

void FashionShowDressUpSceneManager::Redress(const std::string& dressID) {
  const auto& wanted = show_->m_characterModelDataDic[fashionDataManager->m_curDIYFashionID].m_dressID;
  PavoRoleEntity& role = *m_tempRoleEntity;
  std::vector<std::string> off = role.Dress().GetAllDressIds();
  std::erase_if(off, [&](const std::string& id) {
    return id.find('_') == std::string::npos || std::ranges::count(wanted, id) > 0;
  });
  role.Dress().RemoveDressItem(off);
  for (const std::string& id : wanted) designs_->AddDressToRole(id, role);
  if (std::ranges::count(wanted, dressID)) PlayEffect(dressID);
}

void FashionShowDressUpSceneManager::PlayEffect(const std::string& dressID) {
  const auto* greeting =
      std::ranges::find_if(greetings, [&](const Greeting& each) { return dressID.starts_with(each.word); });
  if (greeting == std::end(greetings)) return;
  if (effect_) effect_->Destroy();
  if (const auto sparks = GetWorld().assets->Load<engine::Template>(greeting->effect)) {
    effect_ = sparks->Instantiate(place.Get());
    effect_->transform.SetLocalPosition(greeting->place);
  }
  audio->PlaySound(studio::PavoAudioID::Button_Click_07, false);
  if (greeting->movement) m_tempRoleEntity->Animation().Play(greeting->movement);
}

void FashionShowDressUpSceneManager::LookAt(const std::string& category) {
  const glm::vec3 point = category == "shoes"         ? glm::vec3(-.27f, .55f, 2)
                          : category == "accessories" ? glm::vec3(-.22f, 1.37f, 1.65f)
                                                      : glm::vec3(-.47f, .95f, 3.53f);
  engine::Tweens& tweens = GetWorld().tweens;
  tweens.Cancel(mainCamera->Object());
  tweens.MoveLocal(mainCamera->Object(), point, .5f).Easing(engine::Ease::QuadInOut);
}

void FashionShowDressUpSceneManager::OnNextUI() {
  LookAt("");
  if (show_->m_characterModelDataDic.Size() >= show_->m_fashionIndexToIDDic.Size()) return GotoTheShow();
  StartRoutine(SeeOff());
}

// She vanishes to wait behind the stage, and the next design wants a model.
Routine FashionShowDressUpSceneManager::SeeOff() {
  const studio::TouchBlock leaving = m_MainController->BlockTouch();
  auto* fade = studio::PavoLoad::Instantiate<studio::PavoShowModelFadeView>(
      GetWorld(), "effects/ModelFade", &m_tempRoleEntity->Object(), engine::Stay::Local);
  if (fade) {
    fade->modelObj = m_tempRoleEntity->Object();
    fade->Close();
    co_await engine::Seconds{1};
  }
  OfferModels();
  StartRoutine(ChangePanels());
}

void FashionShowDressUpSceneManager::GotoTheShow() {
  report_->Report(show_->m_fashionShowNumber == 1 ? TutorialStep::GoToLondonShow : TutorialStep::GoToSecondShow);
  m_MainController->EnterScene(PavoSceneID::TShow);
}

}  // namespace game
