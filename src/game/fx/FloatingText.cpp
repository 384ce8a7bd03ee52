#include "fx/FloatingText.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <optional>

#include "assets/TemplateNames.h"
#include "board/camera/CameraManager.h"
#include "board/grid/Board.h"
#include "core/app/DEBUG.h"
#include "core/app/Faults.h"
#include "core/objects/Globals.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/TextMesh.h"
#include "engine/motion/Tweens.h"
#include "engine/text/DateTime.h"
#include "engine/ui/UiWidget.h"
#include "fx/RoomOverBoard.h"
#include "fx/motion/Tween.h"
#include "objects/PrefabDB.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/GuiManager.h"
#include "sound/AudioManager.h"
#include "text/Localization_TextObjectToggler.h"

namespace {
constexpr const char* k_chainTexts[] = {"FloatingTextPro_Chain_1", "FloatingTextPro_Chain_2",
                                        "FloatingTextPro_Chain_3", "FloatingTextPro_Chain_4",
                                        "FloatingTextPro_Chain_5"};
constexpr const char* k_pointsText = "FloatingTextPro_Points";
constexpr const char* k_celebrations[] = {"Misc/Combo_3B", "Misc/Combo_3C", "Misc/Combo_4B", "Misc/Combo_4C",
                                          "Misc/Combo_5B", "Misc/Combo_6B", "Misc/Combo_8A", "Misc/Combo_8C"};

const char* TemplateOf(CurrencyID currency) {
    switch (currency) {
        case CurrencyID::Emblems: return "FloatingTextPro_Emblems2";
        case CurrencyID::Stone: return "FloatingTextPro_Stone2";
        case CurrencyID::Premium: return "FloatingTextPro_Premium2";
        case CurrencyID::Steam: return "FloatingTextPro_GoldGear";
        case CurrencyID::EggStorage: return "FloatingTextPro_SilverGear";
        case CurrencyID::Orbs: return "FloatingTextPro_CopperGear";
        case CurrencyID::Energy: return "FloatingTextPro_Energy2";
        default: return nullptr;
    }
}

template <size_t N>
const char* AnyOf(const char* const (&names)[N]) {
    return names[Globals::RandomInt(0, int(N) - 1)];
}
std::string Plus(int amount) {
    return "+" + std::to_string(amount);
}
/// Grows with the number of digits rather than the amount.
float SizeOf(int amount, int largest, float growth) {
    return 1 + std::log(float(std::max(amount, 1))) / std::log(float(largest)) * growth;
}

bool ShowText(Ref<Node> node, const std::string& text, TextTypeID type) {
    auto toggler = node->GetComponentInChildren<Localization_TextObjectToggler>(true);
    if (type == TextTypeID::LocKey) {
        if (toggler) toggler->SetText_ByLocKey(text);
        return bool(toggler);
    }
    auto meshes = node->GetComponentsInChildren<TextMesh>();
    for (const Ref<TextMesh>& mesh : meshes) mesh->SetText(text);
    if (meshes.IsEmpty() && toggler) toggler->SetText(text);
    return !meshes.IsEmpty() || toggler;
}

/// Next to the object, so that both can be read.
Vector3 PlaceFor(Ref<Node> text, Ref<DrawnObject> object, TextAppearLocationID where) {
    auto toggler = text->GetComponentInChildren<Localization_TextObjectToggler>(true);
    if (toggler && !toggler->GetActiveTextGameObject()) {
        ReportFault("Found null text mesh object in TextObjectToggler in FloatingText::GetPositionForText()");
        return {1, 1, 1};
    }
    Vector3 place = object->m_root->Position();
    Bounds around = Globals::GetTotalBounds(object->m_root, true);
    Vector3 middle = around.Center(),
            reach = (around.Size() + Globals::GetTotalBounds(text, true).Size()) * 0.5f;
    switch (where) {
        case TextAppearLocationID::Left: place.x = middle.x - reach.x; break;
        case TextAppearLocationID::Right: place.x = middle.x + reach.x; break;
        case TextAppearLocationID::Above: place.y = middle.y + reach.y; break;
        case TextAppearLocationID::Below: place.y = middle.y - reach.y; break;
        case TextAppearLocationID::OverlapObject: break;
    }
    return place;
}
constexpr float k_noLimit = std::numeric_limits<float>::infinity();
/// What is visible may extend beyond the window, but its text keeps clear of the edges, and of the tags and
/// tabs there; a text that is too long for this is centred. Returns how far it may rise.
float MoveIntoView(Vector3& start, Vector2 size, float rise) {
    using namespace RoomOverBoard;
    constexpr float k_tallest = 1.5f, k_halfWidest = 0.7f;
    constexpr float k_gap = 18;
    constexpr Frame k_frame{
        .left = k_allOfFrame.left, .right = k_allOfFrame.right, .top = k_tagsAndTabs.top + k_gap};
    Ref<CameraManager> camera = CameraManager::Instance();
    if (!camera) return k_noLimit;
    const Rect window = ViewWithin(*camera->GetCamera(), {}),
               free = ViewWithin(*camera->GetCamera(), k_frame);
    float middle = free.Center().x, farthest = std::max((free.width - size.x) / 2, 0.f);
    if (std::abs(start.x - window.Center().x) < window.width / 2 + k_halfWidest)
        start.x = std::clamp(start.x, middle - farthest, middle + farthest);
    if (start.y - k_tallest >= window.y + window.height) return k_noLimit;
    float highest = free.y + free.height;
    start.y = std::min(start.y, highest - rise - 2 * size.y);  // leaves room for another one
    return highest;
}
/// Whatever covers a won board hides the panels over it, and would hide half of a text.
bool IsBoardCovered() {
    Ref<Node> panels = Board::InWorldUIRoot(false);
    return panels && !panels->IsActiveSelf();
}
int64_t Now() {
    return DateTime::UtcNow().ToUnixSeconds();
}
}  // namespace

// ---- Making one ----

Ref<FloatingText> FloatingText::Create(const std::string& text, TextTypeID type, std::string_view prefabName,
                                       Vector3 position, const Motion& motion) {
    Ptr<Template> prefab = PrefabDB::GetPrefab(prefabName);
    Ref<Node> node = prefab ? prefab->Create() : nullptr;
    if (!node) {
        ReportFault("Could not instantiate Text from FloatingText::Create(): " + text);
        return nullptr;
    }
    if (!ShowText(node, text, type)) {
        ReportFault(
            type == TextTypeID::LocKey
                ? "Could not get a Localization_TextObjectToggler component in FloatingText::Create(): " +
                      text + ". It needs one."
                : "A floating text needs a text component to show: " + text);
        Destroy(node);
        return nullptr;
    }
    node->SetPosition(position);
    if (auto drawn = node->GetComponentInChildren<Renderer>())
        node->SetPosition({position.x, position.y + drawn->WorldBounds().Size().y / 2, position.z});
    return Begin(node, motion);
}

Ref<FloatingText> FloatingText::Begin(Ref<Node> node, const Motion& motion) {
    auto text = node->AddComponent<FloatingText>();
    text->m_motion = motion;
    text->m_madeInFrame = Time::FrameNumber();
    Vector3 place = node->Position();
    text->m_box = RoomOverBoard::FlatBoxOf(Globals::GetTotalBounds(node, true));
    text->m_box.x -= place.x;
    text->m_box.y -= place.y;
    node->SetLocalRotation(
        Quaternion::FromAngles({0, 0, Globals::Random(-motion.rotation, motion.rotation)}));
    node->SetLocalScale({0, 0, 1});
    return text;
}

void FloatingText::Rise() {
    m_isRising = true;
    float delay = m_overUI ? 0 : FindRoom();
    m_lifetime.AddTime(delay);
    Tweens::Start(GetNode(), {.name = "Floating Text - Scale Up",
                              .kind = TweenKind::ScaleTo,
                              .seconds = 0.5f,
                              .x = m_motion.size,
                              .y = m_motion.size,
                              .delay = delay});
    Tweens::Start(GetNode(), {.name = "Floating Text - Rise",
                              .kind = TweenKind::MoveBy,
                              .seconds = k_secondsToLive,
                              .x = Globals::Random(-m_motion.drift, m_motion.drift),
                              .y = m_motion.rise,
                              .delay = delay,
                              .ease = Ease::OutQuint});
}

std::vector<Rect> FloatingText::TakenPlaces() {
    constexpr float k_gap = 0.08f;
    std::vector<Rect> taken = RoomOverBoard::TakenByPanels();
    for (const auto& said : S().m_said) taken.push_back(said.place);
    for (Rect& place : taken)
        place = {place.x - k_gap, place.y - k_gap, place.width + 2 * k_gap, place.height + 2 * k_gap};
    return taken;
}

float FloatingText::FindRoom() {
    constexpr float k_farthest = 3;   // any farther, and it could refer to anything
    constexpr float k_unread = 0.7f;  // share of its path while it is still growing
    std::erase_if(S().m_said, [](const auto& said) { return !said.text; });
    Vector2 size = Vector2(m_box.width, m_box.height) * m_motion.size;
    Vector3 start = GetNode()->Position();
    const float highest = MoveIntoView(start, size, m_motion.rise);

    const Rect wished{start.x + m_box.x - (size.x - m_box.width) / 2,
                      start.y + m_box.y - (size.y - m_box.height) / 2 + m_motion.rise * k_unread, size.x,
                      size.y + m_motion.rise * (1 - k_unread)};
    const std::vector<Rect> taken = TakenPlaces();
    Rect room = RoomOverBoard::Beyond(taken, wished, true);
    auto isFar = [&] { return std::abs(room.y - wished.y) > k_farthest; };
    if (room.y + room.height > highest || isFar()) room = RoomOverBoard::Beyond(taken, wished, false);
    if (isFar()) room = wished;
    GetNode()->SetPosition({start.x, start.y + room.y - wished.y, start.z});

    constexpr double k_secondsApart = 0.3;
    double now = Time::SeenClock(), begins = now;
    for (const auto& said : S().m_said) {
        Vector2 way = said.place.Center() - room.Center();
        if (room.y != wished.y && std::abs(way.x) < k_farthest / 2 && std::abs(way.y) < k_farthest)
            begins = std::max(begins, said.begins + k_secondsApart);
    }
    S().m_said.push_back({this, room, begins});
    return float(begins - now);
}

// ---- The kinds ----

Ref<FloatingText> FloatingText::CreateOverheadSpeech(const std::string& text, Vector3 position,
                                                     Ref<Node> speaker, std::string_view prefabName) {
    auto speech = Create(text, TextTypeID::Text, prefabName, position, {0.25f, 0.1f, 2, 1});
    if (speech) speech->GetNode()->SetParent(speaker);
    return speech;
}

void FloatingText::CreateChainText(const std::string& locKey, int chainCount, Vector3 position) {
    int last = int(std::size(k_chainTexts)) - 1;
    Create(locKey, TextTypeID::LocKey, k_chainTexts[std::clamp(chainCount, 0, last)], position,
           {1.5f, 0.2f, 22, 1.2f});
}
void FloatingText::CreateCelebrationText(Vector3 position) {
    Create(AnyOf(k_celebrations), TextTypeID::LocKey, AnyOf(k_chainTexts), position, {1.5f, 0.2f, 22, 1.2f});
}

void FloatingText::CreateDragonPowerUp(Ref<DrawnObject> owner) {
    if (owner) CreateDragonPowerUp(owner, owner->Definition->DragonPower);
}
void FloatingText::CreateDragonPowerUp(Ref<DrawnObject> owner, int amount) {
    if (owner) CreateDragonPowerUpAtLocation(owner->m_root->Position(), amount);
}
void FloatingText::CreateDragonPowerUpAtLocation(Vector3 position, int amount) {
    Create(Plus(amount), TextTypeID::Text, "FloatingTextPro_DragonPower_Up", position,
           {1, 0.1f, 0, SizeOf(amount, k_maxDragonPower, k_maxScaleIncreaseDragonPower)});
}

Ref<FloatingText> FloatingText::CreateEventCurrencyAtLocation(Vector3 position, int amount, Ref<Node> bar) {
    auto text = Create(Plus(amount), TextTypeID::Text, "FloatingTextPro_EngagementEventCurrency", position,
                       {1, 0.1f, 0, 1.5f});
    AudioManager::Play(amount >= 9                  ? "SFX_PointsEarned_Long_2"
                       : amount >= 1 && amount <= 6 ? "SFX_PointsEarned_Short_2"
                                                    : "SFX_PointsEarned_Medium");
    if (text && bar) text->FlyToPosition(GuiManager::GetWorldPositionOfGUI(bar), 0.5f);
    return text;
}

void FloatingText::CreateCurrencyFloatingText(const std::string& text, CurrencyID currency, Vector3 position,
                                              int itemLevelForScale) {
    if (const char* prefabName = TemplateOf(currency))
        Create(text, TextTypeID::Text, prefabName, position,
               {0.5f, 0.1f, 6, 1 + 0.2f * float(itemLevelForScale - 1)});
    else
        ReportFault("Could not find a floating text prefab for currency ID: " + EnumText(currency));
}

float FloatingText::SizeOfPoints(int points) {
    return SizeOf(points, k_maxPointsPossible, k_maxScaleIncreasePointsText);
}
void FloatingText::CreateBonusPointsText(const std::string& text, int points, Vector3 position) {
    Create(text, TextTypeID::Text, k_pointsText, position, {0.5f, 0.1f, 6, SizeOfPoints(points)});
}
void FloatingText::CreateObjectMatchedPointsText(int points, Ref<DrawnObject> object) {
    if (Now() < S()._muteUntil) return;
    Bounds drawn = object->DrawnBounds();
    Vector3 place{drawn.Center().x, drawn.max.y, object->Z()};
    // All results of a merge appear in one place, so their points are added up to stay readable.
    auto& last = S().LastMatched;
    if (last.text && last.frame == Time::FrameNumber() && (last.place - Vector2(place)).Length() < 0.5f) {
        points += last.points;
        Destroy(last.text->GetNode());
    }
    float size = k_pointsScale * SizeOfPoints(points);
    last.text = Create(Plus(points), TextTypeID::Text, k_pointsText, place,
                       {Globals::Random(0.5f, size / 2), size / 2, 6, size});
    last.place = Vector2(place);
    last.points = points;
    last.frame = Time::FrameNumber();
}
void FloatingText::MuteFor(int seconds) {
    S()._muteUntil = Now() + seconds;
}
void FloatingText::CreateDeathHealedPointsText(int points, Vector3 position) {
    Create(Plus(points), TextTypeID::Text, k_pointsText, position, {Globals::Random(0.5f, 1), 0.5f, 6, 1});
}

Ref<FloatingText> FloatingText::CreateInfoText(const std::string& text, InfoTextColorID color,
                                               Ref<DrawnObject> object, TextAppearLocationID place,
                                               InfoMotion motion) {
    Ptr<Template> prefab =
        PrefabDB::GetPrefab(TemplateNames::kPrefabName_TextInfoNormal_Base + EnumText(color));
    Ref<Node> node = prefab ? prefab->Create() : nullptr;
    if (!node) {
        ReportFault("Could not instantiate EasyText from FloatingText::CreateInfoText(): " + EnumText(color));
        return nullptr;
    }
    if (!ShowText(node, text, TextTypeID::Text)) {
        ReportFault("Could not get a Localization_TextObjectToggler in FloatingText::CreateInfoText(): " +
                    text + ". It needs one.");
        Destroy(node);
        return nullptr;
    }
    node->SetPosition(PlaceFor(node, object, place));
    if (motion.parentToObject) node->SetParent(object->m_localPositionAnimTarget);
    return Begin(node, {motion.moveY ? Globals::Random(0.5f, 1) : 0.2f, motion.moveX ? 0.5f : 0,
                        motion.rotate ? 6.f : 0, 1});
}

// ---- What can be added ----

Ref<FloatingText> FloatingText::FlyToPosition(Vector2 target, float seconds) {
    _targetPosition = target;
    _additionalTravelTime = seconds;
    m_lifetime.AddTime(seconds);
    return this;
}
Ref<FloatingText> FloatingText::OverUI(Ref<UiWidget> widget) {
    m_overUI = Node::Create("Over UI", GetNode()->Parent());
    constexpr float scale = Globals::k_interfaceUnitsPerWorldUnit;
    m_overUI->SetLocalScale({scale, scale, 1});
    GetNode()->SetParent(m_overUI, false);
    GetNode()->SetLocalPosition({});
    m_overUI->SetLayerInTree(widget->GetNode()->Layer());
    AddComponent<UiTied>()->Tie(widget);
    return this;
}
Ref<FloatingText> FloatingText::AddCompleteCallback(Callback<void()> callback) {
    _callback = std::move(callback);
    return this;
}
Ref<FloatingText> FloatingText::Reparent(Ref<Node> parent) {
    Top()->SetParent(parent, !m_overUI);
    Top()->SetLocalPosition({});
    return this;
}

// ---- Its life ----

void FloatingText::Update() {
    if (m_madeInFrame < 0) {
        ReportFault("Somehow floating text was made without being initialized.");
        return Destroy(Ref<Component>(this));
    }
    if (!m_overUI && IsBoardCovered()) {
        if (!m_isRising) return End();
        m_lifetime.Set(std::min(m_lifetime.TimeLeft(), k_fadeOverSeconds));
    }
    if (!m_isRising) {
        // The bars of things created together with it only appear now.
        if (Time::FrameNumber() == m_madeInFrame) return;
        Rise();
    }
    m_lifetime.Update(Time::Delta());
    if (_targetPosition && !m_startedToMoveToPosition && m_lifetime.TimeLeft() <= _additionalTravelTime) {
        m_startedToMoveToPosition = true;
        Tween::MoveTo(GetNode(), "", false, _additionalTravelTime, _targetPosition->x, _targetPosition->y);
    }
    if (!m_startedScaleOut && m_lifetime.TimeLeft() <= k_fadeOverSeconds) {
        m_startedScaleOut = true;
        Tween::ScaleTo(GetNode(), "Floating Text - Scale Out", k_fadeOverSeconds, 1, 0, TweenLoop::None);
    }
    if (m_lifetime.Done()) End();
}

void FloatingText::End() {
    if (DEBUG::S().PrintObjectDestruction) LogInfo("Destroying Floating Text: " + GetNode()->Name());
    Destroy(Top());  // first: if the callback fails, it must not be called again in each frame
    _callback();
}
