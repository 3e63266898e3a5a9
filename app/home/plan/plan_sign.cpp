/*
 * Writes lengths and areas into the plan as labels with lines, and decides which can be read at
 * once. A PlanSign holds its points and text and joins the list of PlanSigns while enabled. After
 * a frame in which the view or a sign has changed, PlanSigns ranks them and looks for a place on
 * the screen for each in turn. Those that find one are shown and their rectangles join `taken`,
 * which later signs must avoid; the rest are hidden. Places are sought in interface units and
 * turned into metres only for showing.
 */
#include "app/home/plan/plan_sign.h"

#include <algorithm>
#include <optional>

#include "app/core/extensions.h"
#include "app/core/settings/configuration_installer.h"
#include "app/core/style/application_style.h"
#include "app/core/texts/length.h"
#include "app/core/utils.h"
#include "app/home/plan/screen_scale.h"
#include "app/home/rooms/build_measures.h"
#include "app/ui/events/panel_events.h"
#include "app/ui/free_view.h"
#include "app/ui/hint_popup_controller.h"
#include "engine/io/culture.h"

namespace app {

using engine::Rect;
using engine::Vector2;
using engine::Vector3;

static constexpr float ABOVE_WALLS = 0.5f;                                // metres
static constexpr float GAP = 12, MARGIN = 4, TICK = 5, THICKNESS = 1.6f;  // interface units

// --- One ---

void PlanSign::SetLength(Vector3 start, Vector3 end, Vector3 side, float metres) {
    from = start, to = end, aside = side, number = metres, isArea = false;
    Write();
}

void PlanSign::SetArea(Vector3 place, float squareMetres) {
    // Both ends are one point, so any share of the way gives the same place, and Show finds no
    // length to draw a line along.
    from = to = place, aside = Vector3::Forward(), number = squareMetres, isArea = true;
    Write();
}

// How far the nearest wall is; negative outside.
static float Clearance(std::span<const Vector3> corners, Vector3 point) {
    float least = engine::INFINITE;
    for (size_t i = 0; i < corners.size(); ++i) {
        const Vector3 start = corners[i], wall = corners[(i + 1) % corners.size()] - start;
        // How far along the wall the nearest point lies, as a share, kept to the wall itself by
        // Clamp01 below. For a wall from x = 0 to 4 and a point at x = 1 it is 4 / 16 = 0.25. The
        // lower limit avoids dividing by zero where two corners coincide.
        const float along = Vector3::Dot(point - start, wall) / std::max(wall.LengthSquared(), 1e-6f);
        least = std::min(least, Vector3::Distance(point, start + wall * engine::Clamp01(along)));
    }
    return Utils::InsidePolygon(corners, point) ? least : -least;
}

// Takes the middle if it has enough room around it, and otherwise the best of 24 by 24 points
// spread over the box around the corners. Worth is clearance less a small cost for distance, so a
// point 2 m away has to gain more than 0.2 m of clearance to win.
Vector3 PlanSign::PlaceOfArea(std::span<const Vector3> corners,
                              const std::vector<std::vector<Vector3>>& holes) {
    constexpr float ENOUGH = 0.6f;    // metres
    constexpr float NEARNESS = 0.1f;  // what each metre from the middle costs
    constexpr int STEPS = 24;
    const Vector3 middle = Extensions::Centroid(corners);
    const auto worth = [&](Vector3 point) {
        // Clearance beyond ENOUGH earns nothing more, so among roomy points the one nearest to the
        // middle wins.
        float clearance = std::min(Clearance(corners, point), ENOUGH);
        // The sign is turned round for a hole: a point inside it counts as negative, one outside
        // by its distance from the hole's edge.
        for (const auto& hole : holes) clearance = std::min(clearance, -Clearance(hole, point));
        return clearance - NEARNESS * Vector3::Distance(point, middle);
    };
    Vector3 best = middle, low = middle, high = middle;
    float most = worth(middle);
    // An exact comparison works here: the middle pays nothing for distance, so its worth is the
    // capped value itself.
    if (most == ENOUGH) return middle;
    for (const Vector3 corner : corners) {
        low = Vector3::Min(low, corner);
        high = Vector3::Max(high, corner);
    }
    for (int i = 0; i < STEPS * STEPS; ++i) {
        // The remainder gives the column and the whole quotient the row; the half goes to the
        // centre of the cell. For i = 25 both shares are 1.5 / 24 = 0.0625.
        const Vector3 share = Vector3{i % STEPS + 0.5f, 0, i / STEPS + 0.5f} / STEPS;
        const Vector3 point = low + Vector3::Scale(high - low, share);
        if (const float here = worth(point); here > most) {
            most = here;
            best = point;
        }
    }
    return best;
}

void PlanSign::Write() {
    const engine::Culture culture = engine::Host::Current().device.UserCulture();
    text = isArea ? engine::WriteNumber(number, "0.0", culture) + " m²" : InMetres(number);
    // An inactive sign is not in the list; OnEnabled writes it again before it joins.
    if (IsActive()) PlanSigns::Instance()->Rearrange();
}

void PlanSign::SetInHand(bool isSelected) {
    if (isInHand == isSelected) return;
    isInHand = isSelected;
    if (IsActive()) PlanSigns::Instance()->Rearrange();
}

engine::LineRenderer& PlanSign::MakeLine() {
    engine::SceneObject& object = engine::Scene::Create("Line", &Owner());
    object.SetLayer(Owner().Layer());
    return object.Add<engine::LineRenderer>();
}

void PlanSign::OnCreated() {
    line = MakeLine();
    for (auto& tick : ticks) tick = MakeLine();
    label = MeasureLabel::Make(Owner());
    Hide();
}

void PlanSign::OnEnabled() {
    Write();  // the language may have changed since
    PlanSigns::Instance()->Add(*this);
}

void PlanSign::OnDisabled() {
    // PlanSigns keeps bare pointers, so a sign must leave the list before it goes. At the end the
    // list itself may have gone first.
    if (PlanSigns::Exists()) PlanSigns::Instance()->Remove(*this);
}

bool PlanSign::SaysTheSameAs(const PlanSign& other) const {
    // Two rooms can run along their common wall in opposite directions, so the ends are compared
    // both ways.
    return (from == other.from && to == other.to) || (from == other.to && to == other.from);
}

bool PlanSign::IsOfStub() const {
    // An area has no distance between its ends and would count as a stub without the first test.
    return !isArea && !isInHand && Vector3::Distance(from, to) < 2 * BuildMeasures::GetWidth();
}

void PlanSign::Hide() const {
    for (const auto& one : {line, ticks[0], ticks[1]}) one->SetEnabled(false);
    label->Owner().SetActive(false);
}

// `offset` is in metres and moves the whole sign aside from its points; `share` places the label
// between the ends.
void PlanSign::Show(Vector3 offset, float share, float metresPerUnit) {
    const auto style = ConfigurationInstaller::Instance().InstallSettings<ApplicationStyle>();
    const engine::Color color =
        style ? engine::Color(isInHand ? style->activeSceneColor : style->baseColor) : engine::Color();
    label->SetText(text);
    label->SetColors(isInHand ? color : engine::Color::White(), isInHand ? engine::Color::White() : color);
    label->Owner().SetActive(true);

    Vector3 start = from + offset, end = to + offset;
    // One height for all of it, above the walls, so that they do not cover it from above.
    start.y = end.y = BuildMeasures::buildHeight + ABOVE_WALLS;
    label->Pose().SetPosition(Vector3::Lerp(start, end, share));
    // `across` is `way` turned by a quarter on the floor, so each tick crosses the line aslant.
    // For way (1, 0, 0) it is (0, 0, -1), and the tick reaches from (-5, 0, 5) to (5, 0, -5) units
    // around the end.
    const Vector3 way = (end - start).Normalized(), across{way.z, 0, -way.x};
    const Vector3 tick = (way + across) * (TICK * metresPerUnit);
    line->SetPoints({start, end});
    ticks[0]->SetPoints({start - tick, start + tick});
    ticks[1]->SetPoints({end - tick, end + tick});
    // How much of the line the label hides, in interface units. A label of 60 by 20 on a line
    // along x covers 60, so with four ticks of 5 the line shows only when longer than 80 units.
    const float covered = std::fabs(way.x) * label->Size().x + std::fabs(way.z) * label->Size().y;
    const bool isLonger = Vector3::Distance(start, end) > (covered + 4 * TICK) * metresPerUnit;
    for (const auto& one : {line, ticks[0], ticks[1]}) {
        one->SetEnabled(isLonger);
        one->SetWidth(THICKNESS * metresPerUnit);
        one->SetColor(color);
    }
}

// --- All ---

// Other languages write numbers in another way.
void PlanSigns::OnCreated() {
    UIEvents::OnResetUI.Add(this, [this] {
        // Write also asks for a new arrangement, as the new text may need another width.
        for (PlanSign* sign : signs) sign->Write();
    });
}

void PlanSigns::Add(PlanSign& sign) {
    signs.push_back(&sign);
    Rearrange();
}

void PlanSigns::Remove(const PlanSign& sign) {
    std::erase(signs, &sign);
    Rearrange();
}

void PlanSigns::OnAfterFrame() {
    const engine::Camera* camera = engine::Camera::Main();
    // Without a camera that looks in parallel nothing is arranged, and a pending request waits
    // until there is one.
    if (signs.empty() || !camera || !camera->IsOrthographic()) return;
    // What places depend on besides the signs themselves. While it stays equal and nobody calls
    // Rearrange, the frame costs only this comparison.
    const View now{camera->Pose().Position(), camera->OrthographicSize(), FreeView::OnScreen(), buttons,
                   HintPopupController::Instance()->OnScreen()};
    if (isArranged && now == view) return;
    view = now;
    Arrange(*camera);
    isArranged = true;
}

// What is in hand chooses first, then areas, which only have one place, then the longest.
void PlanSigns::Arrange(const engine::Camera& camera) {
    const auto rank = [](const PlanSign* sign) {
        // False sorts before true, hence the negations; the negative distance brings long ones
        // forward.
        return std::tuple(!sign->isInHand, !sign->isArea, -Vector3::Distance(sign->from, sign->to));
    };
    // Stable, so signs of equal rank keep their order from the last time and do not change places
    // as the view moves.
    std::stable_sort(signs.begin(), signs.end(), [&](auto* a, auto* b) { return rank(a) < rank(b); });
    taken = {view.buttons, view.hint};
    for (size_t i = 0; i < signs.size(); ++i) {
        const bool isSaid =
            std::any_of(signs.begin(), signs.begin() + static_cast<ptrdiff_t>(i),
                        [&](const PlanSign* other) { return signs[i]->SaysTheSameAs(*other); });
        // FindPlace comes last because it shows the sign and takes its room; a repeated length or
        // a stub must do neither.
        if (isSaid || signs[i]->IsOfStub() || !FindPlace(*signs[i], camera)) signs[i]->Hide();
    }
}

// The shares of the way from one point to the other between which it is in the area; the first is greater
// when it is nowhere.
static std::pair<float, float> PartInside(Vector2 from, Vector2 to, Vector2 low, Vector2 high) {
    float begin = 0, end = 1;
    const auto cut = [&](float start, float way, float least, float most) {
        // A way that hardly moves on this axis is inside throughout or not at all, and dividing by
        // it would fail. The 2 lies beyond any end, so the caller sees an empty part.
        if (std::fabs(way) < 1e-3f) {
            if (start < least || start > most) begin = 2;
            return;
        }
        // Going from 0 to 100 with limits 20 and 60 gives 0.2 and 0.6. Going backwards swaps the
        // two, which min and max below put right.
        const float enter = (least - start) / way, leave = (most - start) / way;
        begin = std::max(begin, std::min(enter, leave));
        end = std::min(end, std::max(enter, leave));
    };
    cut(from.x, to.x - from.x, low.x, high.x);
    cut(from.y, to.y - from.y, low.y, high.y);
    return {begin, end};
}

bool PlanSigns::FindPlace(PlanSign& sign, const engine::Camera& camera) {
    const auto onScreen = [&](Vector3 point) {
        const Vector3 place = camera.WorldToScreen(point);
        return Vector2{place.x, place.y};
    };
    // The text has to be set before the size is read below.
    sign.label->SetText(sign.text);
    const float metresPerUnit = MetresPerUnit(camera, sign.from);
    const Vector2 from = onScreen(sign.from), to = onScreen(sign.to), half = sign.label->Size() / 2;
    const Vector2 side = (onScreen(sign.from + sign.aside) - from).Normalized();
    // Limits for the label's middle, not its edges: in a free width of 0 to 800, a label 60 wide
    // may have its middle from 34 to 766.
    const Vector2 low = Vector2{view.free.Left(), view.free.Bottom()} + half + Vector2{MARGIN, MARGIN};
    const Vector2 high = Vector2{view.free.Right(), view.free.Top()} - half - Vector2{MARGIN, MARGIN};
    const float wall = BuildMeasures::GetWidth() / 2 / metresPerUnit;  // thick from near by
    // From the measured line to the label's middle. With half a wall of 0.05 m at 0.005 m per
    // unit, the wall takes 10 units, and 10 + 4 is more than GAP.
    const float distance =
        std::fabs(side.x) * half.x + std::fabs(side.y) * half.y + std::max(GAP, wall + MARGIN);
    const auto sides =
        sign.isArea ? std::vector{0.0f, distance, -distance} : std::vector{distance, -distance};
    // Takes the rectangle on the screen and shows the sign at the same place in the scene; both
    // must use the same aside and share.
    const auto put = [&](float aside, float share) {
        const Vector2 corner = Vector2::Lerp(from, to, share) + side * aside - half;
        taken.push_back({corner.x, corner.y, 2 * half.x, 2 * half.y});
        sign.Show(sign.aside.Normalized() * (aside * metresPerUnit), share, metresPerUnit);
        return true;
    };
    std::optional<std::pair<float, float>> lastResort;
    for (const float aside : sides) {
        const Vector2 start = from + side * aside, end = to + side * aside;
        const auto [begin, finish] = PartInside(start, end, low, high);
        if (begin > finish) continue;
        // Shares of the part in view, not of the whole length: between 0.2 and 0.6 these are 0.4,
        // 0.28 and 0.52.
        for (const float part : {0.5f, 0.2f, 0.8f}) {
            const float share = engine::Lerp(begin, finish, part);
            if (IsFree(Vector2::Lerp(start, end, share), half)) return put(aside, share);
            if (!lastResort) lastResort = {aside, share};
        }
    }
    // What is in hand may cover something rather than be missing, but only where its line is in
    // view.
    return sign.isInHand && lastResort && put(lastResort->first, lastResort->second);
}

bool PlanSigns::IsFree(Vector2 middle, Vector2 half) const {
    return std::none_of(taken.begin(), taken.end(), [&](const Rect& other) {
        const Vector2 distance = middle - other.Center(), least = half + other.Size() / 2;
        // Rectangles collide only if they are too close on both axes. Two labels 60 wide at the
        // same height need middles at least 64 apart.
        return std::fabs(distance.x) < least.x + MARGIN && std::fabs(distance.y) < least.y + MARGIN;
    });
}

}  // namespace app
