#include "game/diy/board/ColouringBook.h"

#include <SDL_keycode.h>

#include "engine/frame/World.h"
#include "engine/input/Input.h"
#include "framework/scene/GeneralDialog.h"
#include "game/diy/board/AlbumScroll.h"
#include "game/diy/board/DrawingManager.h"
#include "studio/core/Popup.h"
#include "studio/tools/Shots.h"

namespace game {

namespace {

// Of this run.
struct ColouringBook {
  struct Page {
    DrawingHistory history;
    std::shared_ptr<engine::Texture> picture;  // as it was left
  };
  std::map<std::string, Page> pages;  // by their drawing
  int current = 0;
};

}  // namespace

// Two pages: the album, and the picture that was chosen there.
class ColouringBookPopup : public studio::PavoGenericPopupBase {
 public:
  std::vector<std::string> characters;  // the drawings
  Ref<AlbumScroll> album;
  Ref<DrawingManager> drawing;
  Ref<engine::Text> characterOrder;
  FIELDS_AFTER(PavoGenericPopupBase, ColouringBookPopup, characters, album, drawing, characterOrder)
  OPERATIONS(ColouringBookPopup, ShowAlbum, Next, Previous, AskToClean)

  void ShowAlbum() {
    drawing->Object().SetActive(false);
    album->Object().SetActive(true);
    std::vector<studio::ItemCell::MakeIcon> cards;
    for (const std::string& name : characters) cards.push_back([this, &name] { return CardOf(name); });
    album->Show(cards, book_->current);
  }
  void Next() { LoadCurrentCharacter(book_->current + 1); }
  void Previous() { LoadCurrentCharacter(book_->current - 1); }

  void AskToClean() {
    dialogs_->Show({.title = texts_->Get("txt_book_title"),
                    .message = texts_->Get("txt_book_clear"),
                    .buttons = {{texts_->Get("txt_lost_no")},
                                {texts_->Get("txt_book_clear_yes"), [this] { drawing->CleanContent(); }}}},
                   true, false, false);
  }

  bool HandleBackButtonPress() override {
    if (!IsDrawing()) return PavoGenericPopupBase::HandleBackButtonPress();
    ShowAlbum();
    return true;
  }

 protected:
  void ShowPopup() override {
    PavoGenericPopupBase::ShowPopup();
    opened_ = album->Opened.Connect(this, &ColouringBookPopup::LoadCurrentCharacter);
    ShowAlbum();
  }

  void OnUpdate(float) override {
    const auto& input = GetWorld().machine.input;
    if (!input || !IsDrawing()) return;
    if (input->IsPressed(SDLK_RIGHT)) Next();
    if (input->IsPressed(SDLK_LEFT)) Previous();
  }

 private:
  // On the second page, with no question in front of it.
  bool IsDrawing() const { return drawing->Object().IsActive() && !m_ModaleView->IsInBackground(); }

  std::shared_ptr<engine::Sprite> CardOf(const std::string& name) const {
    const auto& coloured = book_->pages[name].picture;
    return coloured ? std::make_shared<engine::Sprite>(coloured) : GetWorld().assets->Load<engine::Sprite>(name);
  }

  void LoadCurrentCharacter(int index) {
    constexpr int pixels = 640;
    const int count = static_cast<int>(characters.size());
    book_->current = (index + count) % count;
    const std::string& name = characters[static_cast<std::size_t>(book_->current)];
    ColouringBook::Page& page = book_->pages[name];
    const auto lines = GetWorld().assets->Load<engine::Sprite>(name)->texture;
    album->Object().SetActive(false);
    drawing->Object().SetActive(true);
    engine::Image art = lines->Pixels();
    lines->DropPixels();
    if (art.Width() != pixels) art = studio::PZShot::ScaleTexture(art, pixels, pixels);  // that of a large window
    drawing->Open(page.history, pixels, pixels, &art);
    page.picture = drawing->Canvas().Picture();
    characterOrder->text = fmt::format("{}/{}", book_->current + 1, count);
  }

  Inject<ColouringBook> book_;
  Inject<framework::IGeneralDialogService> dialogs_;
  Inject<studio::PavoLocalization> texts_;
  Connection opened_;
};

void OpenColouringBook(studio::PavoMainController& controller) {
  controller.ShowPopup("diy/colouring_book_popup", framework::IModalMaskType::Masked, studio::PavoAudioID::Popup_Open);
}

void AddColouringBook(World& world) {
  world.types.Add<AlbumScroll, ColouringBookPopup>();
  world.contexts.AddBinder("game", [](engine::Context& game) { game.BindShared<ColouringBook>(); });
}

}  // namespace game
