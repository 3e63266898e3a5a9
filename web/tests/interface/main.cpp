// An interface to be used by interface.test.ts. What has happened stands in its texts.
#include <cmath>

#include "engine/input/input.h"
#include "engine/io/base64.h"
#include "engine/io/http.h"
#include "engine/letters.h"
#include "engine/ui/build.h"
#include "web/host/run.h"

using namespace engine;
using namespace engine::build;

// Handlers change counters and fields, and Show turns them into text on every frame, so a press
// needs no update of its own.
class TestPage final : public Component {
public:
    void OnCreated() override {
        const Theme& theme = Theme::Current();
        Piece page = Column(Owner()).Pin(Align::TopLeft, {20, -20}).Width(300).Gap(10);
        presses = Text(page, "");
        hands = Text(page, "");
        TextButton(page, "Guardar", theme.Primary()).Get<Button>().onClick.Add(this, &TestPage::CountPress);
        TextButton(page, "Apagado", theme.Primary()).Get<Button>().SetInteractable(false);
        Switch(page, "Todas").Get<Toggle>().SetOn(true);
        name = Field(page, "Nombre");
        // What the function returns takes the place of the text. Only the whole word "prohibido"
        // becomes empty, and a longer text containing it passes unchanged.
        name->SetLimit(20).validate = [](const std::string& text) { return text == "prohibido" ? "" : text; };
        name->onChange.Add(this, &TestPage::ShowName);
        shown = MarkedText(page, "");
        Piece list = Scroll(page).Height(120);
        for (int i = 0; i < 30; ++i) TextButton(Inside(list), "Fila " + std::to_string(i), theme.Quiet());
        TextButton(page, "Preguntar", theme.Secondary()).Get<Button>().onClick.Add(this, &TestPage::Ask);
        TextButton(page, "Esperar", theme.Secondary()).Get<Button>().onClick.Add(this, [this] {
            StartRoutine(Cover());
        });
        Track(page, 0, 10, "Luz").FillWidth();
        AddPairs();
        Piece letters = TextButton(Owner(), "Otras letras", theme.Secondary()).Pin(Align::Bottom, {0, 20});
        letters.Get<Button>().onClick.Add(this, &TestPage::AddLetters);

        Scene::Create("Camera").Add<Camera>();
        SceneObject& standing = Canvas::MakeInScene("Actions", {120, 60}, 0.01f);
        standing.pose.SetPosition({0.8f, 0.4f, 3});
        standing.pose.SetEulerAngles({0, 50, 0});
        Piece remove = TextButton(standing, "Borrar", theme.Primary()).Pin(Align::Left);
        // Shares its counter with "Guardar", so a press on this slanted canvas shows up in the
        // same number.
        remove.Get<Button>().onClick.Add(this, &TestPage::CountPress);

        Piece scrim = Element(Canvas::Make("Popups", 1)).Stretch().Box(theme.scrim).Hidden();
        scrim.Add<ElementGroup>().SetModal(true);
        Piece card = Row(scrim).Padding(20).Gap(10).Pin(Align::Center).Box(theme.white, theme.Popup());
        TextButton(card, "No", theme.Secondary()).Get<Button>().onClick.Add(this, &TestPage::Answer);
        TextButton(card, "Sí", theme.Primary()).Get<Button>().onClick.Add(this, &TestPage::Answer);
        // Refers to the scrim rather than the card, so switching it on or off takes the card
        // inside along.
        popup = scrim;
        // The labels were made empty, and Show uses them through their references, so it can run
        // only once they are assigned.
        Show();
    }

    void OnFrame() override {
        for (const Touch& touch : Input::Touches()) {
            // A touch counts in the frame it begins, not while it is held, and not when it lands
            // on the interface.
            if (touch.phase == Touch::Phase::Began && !touch.onInterface) ++touchesOfScene;
        }
        undone += Input::WasPressed("Control+z");
        // Factors multiply up over the frames: 1.5 and then 2 make 3, shown as 30 tenths. A factor
        // of 1 changes nothing.
        spread *= Input::Pinch();
        Show();
    }

private:
    void AddPairs() {
        Piece pair = Row(Owner(), "Pair");
        for (int i = 0; i < 2; ++i) Text(Row(pair, "Thing").Fill(), "");
        Piece list = Rows(Owner(), pair, 20).Pin(Align::TopRight, {-20, -20}).Size(150, 100);
        auto& rows = list.Get<RowList>().SetColumns(2);
        rows.onFill.Add(this, [](int row, SceneObject& filled) {
            // Row 0 gets numbers 1 and 2. Row 499 starts from 998, so its first label says 999 and
            // its second, at 1000, is blanked, which also clears any older text.
            int thing = 2 * row;
            // Inactive labels are included because the number goes up per label visited, and
            // leaving one out would shift those after it.
            for (Label* label : filled.GetAllBelow<Label>(Inactive::Include))
                label->SetText(++thing <= 999 ? "n.º " + std::to_string(thing) : "");
        });
        rows.Show(999);
    }
    // The page's own once more, as an edition brings others.
    void AddLetters() {
        // The callback captures nothing of the page, so it does not depend on the page still being
        // there when the answer comes.
        Http::Send(Http::Get("/fonts/hanken-grotesk-latin.woff2"),
                   [](const HttpAnswer& answer) { Letters::add(ToBase64(answer.body), 0); });
    }
    void CountPress() { ++pressed; }
    void Ask() { popup->SetActive(true); }
    void Answer() { popup->SetActive(false); }
    // Opens the popup, gives control back for 0.3 seconds and then closes it. If a button has
    // closed it meanwhile, the last call merely sets the same state again, but a popup reopened in
    // that time is closed too.
    Routine Cover() {
        Ask();
        co_await RealSeconds(0.3);
        Answer();
    }
    void ShowName(const std::string& text) {
        // What was typed goes through Literal before it joins the markup, so the bold tags are the
        // only ones written here.
        shown->SetMarkup("<b>Hola</b>, " + Literal(text));
        const bool isWrong = text == "Nadie";
        // Runs on every change, so any text other than exactly "Nadie" also takes back an earlier
        // refusal and its message.
        name->SetRefused(isWrong, isWrong ? "Así no se llama nadie" : "");
    }
    void Show() {
        presses->SetText("pulsado " + std::to_string(pressed) + ", escena " + std::to_string(touchesOfScene) +
                         ", deshecho " + std::to_string(undone));
        // Rounded to whole tenths to keep the text steady: a spread of 1.26 reads 13, and the
        // initial 1 reads 10.
        hands->SetText("separado " + std::to_string(std::lround(spread * 10)) + " décimos" +
                       (Input::IsHeld("KeyA") ? ", anda" : ", quieto"));
    }

    int pressed = 0, touchesOfScene = 0, undone = 0;
    float spread = 1;
    Ref<Label> presses, hands, shown;
    Ref<InputField> name;
    Ref<SceneObject> popup;
};

int main() {
    web::Run([] { Canvas::Make("Page").Add<TestPage>(); });
}
