/*
 * Shows the guilds of the current center with their places, wages and keys to hire and fire, and
 * marks the key of the screen when a guild needs people. StaffScreen gives each GuildPanel its
 * guild by agentType and keeps the totals current. A panel draws everything that can change in
 * ShowValues, which runs again after hiring, firing, a pause or a change of tutorial mode.
 * StaffIndicator works on its own and judges the guilds afresh after messages about staff and
 * modules.
 */
#include "screens/staff_screen.h"

#include <algorithm>

#include "agents/builders.h"
#include "agents/staff_controller.h"
#include "app/game.h"
#include "collection/staff_skin.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/image.h"
#include "engine/canvas/label.h"
#include "engine/canvas/layout.h"
#include "engine/controls/button.h"
#include "engine/flow/loop.h"
#include "engine/flow/task.h"
#include "engine/scene/instantiate.h"
#include "modules/module_controller.h"
#include "modules/ui_helper.h"
#include "screens/resource_buttons.h"
#include "ui/interface_effects.h"
#include "ui/standing_model.h"
#include "ui/tap_guard.h"
#include "world/center_controller.h"

static std::string AnHour(const std::string& amount) {
    return fmt::format("{} / {}", amount, LocalizableText("{common.hours_short}").Localize());
}

void PlacesRow::Show(int amount, int limit) {
    // The mark from the layout is itself the first of the row; the others are copies of it. Marks
    // are added but not removed, and a lower limit merely hides the surplus.
    if (marks.empty()) marks.push_back(mark);
    while (int(marks.size()) < limit)
        marks.push_back(Instantiate(mark->Owner(), {.parent = &*mark->Owner().Parent()})->Get<Image>());
    float gaps = mark->Owner().Parent()->Get<LayoutGroup>()->spacing * float(limit - 1);
    // With a width of 200, a spacing of 4 and a limit of 5, the gaps take 16 and each mark gets
    // 36.8, unless widest is less. Many places shrink the marks to no less than 2.
    float each = std::clamp((width - gaps) / float(limit), 2.f, widest);
    for (int index = 0; index < int(marks.size()); index++) {
        marks[index]->Owner().SetActive(index < limit);
        // With 3 of 5 places filled, marks 0 to 2 are taken, 3 and 4 are free, and later ones are
        // hidden.
        marks[index]->color = index < amount ? taken : free;
        Rect::Of(marks[index]->Owner())->SetSize(Axis::X, each);
    }
}

// ---- a guild

static constexpr double secondsToPart = 1.5;  // a second tap meant the first one

void GuildPanel::OnShow(const Ref<GuildController>& shown) {
    guild = shown;
    // A pause begun in an earlier showing must not leave the key locked in this one.
    isParting = false;
    guildName->text = guild->Settings().guildName.Localize();
    hireButton->Show(guild->HireCost());
    ShowPortrait();
    ShowValues();
    untilPurge += Game::MessageBroker.Receive<StaffHiredMessage>().Subscribe([this](const StaffHiredMessage& hired) {
        // Each panel refreshes whoever was hired, but only the one of that type bounces.
        ShowValues();
        if (hired.agent->AgentType() == agentType) Bounce(portrait->Owner());
    });
    untilPurge += Game::MessageBroker.Receive<StaffFiredMessage>().Subscribe([this] { ShowValues(); });
    untilPurge += hireButton->OnClick().Subscribe([this] { guild->Hire().Forget(); });
    untilPurge += fireButton->OnClick().Subscribe([this] {
        guard->Begin();
        // Set before Fire, so that a ShowValues set off by the firing already finds the key
        // locked.
        isParting = true;
        untilPurge += After(secondsToPart, [this] {
            isParting = false;
            ShowValues();
        });
        guild->Fire();
    });
}

void GuildPanel::OnHide(TransitionMode mode) {
    hireButton->Hide(mode);
    // Null means that nothing is shown, which SetTutorialMode checks before it draws.
    guild = nullptr;
}

void GuildPanel::ShowPortrait() {
    Ref<Template> look = Content::Get<Template>(guild->Look()->Config().sources.front().name);
    // The exchange remembers the new look and compares the old one; the same look needs no new
    // model.
    if (std::exchange(standing, look) == look) return;
    LetStand(*look, *stand, Rect::Of(portrait->Owner())->Size().y, Portion::HeadAndShoulders);
}

void GuildPanel::ShowValues() {
    int regular = guild->CurrentRegular();
    // A guild that is inactive but has a module to wait for asks for that module in place of its
    // description.
    bool isEmpty = regular <= 0, lacksRoom = !guild->IsActive() && guild->Module();
    description->text = lacksRoom ? roomFirst.Localize({{"[Thing]", guild->Module()->ModuleName()}})
                                  : guild->Settings().description.Localize();
    places->Show(regular, guild->Cap());
    currentCap->text = fmt::format("{}/{}", regular, guild->Cap());
    // Amounts come in as positive costs and are negated to be shown as spending.
    auto money = [](float amount) { return UiHelper::AsMoneyInteger(-amount, true); };
    auto ofOne = [this](const std::string& amount) { return each.Localize({{"[amount]", amount}}); };
    UiHelper::TextInfo all = money(guild->Expenses());
    std::string wages = AnHour(all.text);
    // Expenses of 300 for 3 people add an average of 100 for each. One person needs no average,
    // and the condition also keeps zero out of the division.
    if (regular > 1) wages += ", " + ofOne(money(guild->Expenses() / float(regular)).text);  // less with a card
    // An empty guild has no expenses to show, so it names the salary of one person instead.
    expenses->text = isEmpty ? ofOne(AnHour(money(guild->Salary()).text)) : wages;
    expenses->color = isEmpty ? disabledTextColor : all.color;

    guildName->color = isEmpty ? disabledTextColor : enabledTextColor;
    background->color = isEmpty ? disabledColor : enabledColor;
    portrait->alpha = isEmpty ? 0.5f : 1;
    fireButton->Owner().SetActive(!isEmpty);
    // The key also rests during the tutorial and the pause after a firing, but the text below
    // changes only when the guild itself cannot let anyone go.
    fireButton->SetInteractable(!tutorialMode && !isParting && guild->CanFireSomeone());
    fireText->text = (guild->CanFireSomeone() ? fire : forbidFiring).Localize();
    bool isFull = regular >= guild->Cap();
    // A blocked key stays in view while there are places left; at the cap it gives way to full.
    hireButton->SetBlocked(tutorialMode || !guild->IsActive() || isFull);
    hireButton->Owner().SetActive(!isFull);
    full->SetActive(isFull);
}

void GuildPanel::SetTutorialMode(bool on) {
    // Kept even while no guild is shown, as the next OnShow draws with it.
    tutorialMode = on;
    if (guild) ShowValues();
}

// ---- the screen

void StaffScreen::ShowSelf(const UiContext&, TransitionMode mode) {
    const Ref<StaffController>& staff = Game::CurrentCenter->StaffController();
    for (const Weak<GuildPanel>& panel : Owner().Below<GuildPanel>(true)) {
        Ref<GuildController> guild = staff->GetGuild(panel->agentType);
        // A type without a guild in this center is hidden; an inactive guild is shown unless its
        // panel has onlyActive set.
        bool isShown = guild && (guild->IsActive() || !panel->onlyActive);
        panel->Owner().SetActive(isShown);
        if (isShown) panel->Show(guild, mode);
    }
    untilPurge += staff->Wages().Subscribe(
        [this](float wages) { totalWages->text = AnHour(UiHelper::AsMoneyInteger(-wages, true).text); });
    // The controller is captured by value, so the limit comes from the same center as the total.
    untilPurge += staff->TotalStaff().Subscribe([this, staff](int total) {
        totalStaff->text =
            places.Localize({{"[amount]", std::to_string(total)}, {"[limit]", std::to_string(staff->TotalCap())}});
    });
}

void StaffScreen::HideSelf(TransitionMode mode) {
    for (const Weak<GuildPanel>& panel : Owner().Below<GuildPanel>(false)) panel->Hide(mode);
}

// ---- the key that opens it

void StaffIndicator::OnShow(const UiContext&, TransitionMode) {
    ShowAttention();
    MessageBroker& game = Game::MessageBroker;
    auto later = [this] { untilPurge += AfterFrames(1, [this] { ShowAttention(); }); };  // the guild counts first
    untilPurge += game.Receive<StaffHiredMessage>().Subscribe(later);
    untilPurge += game.Receive<StaffFiredMessage>().Subscribe(later);
    untilPurge += game.Receive<ModuleBuiltMessage>().Subscribe(later);
    untilPurge += game.Receive<ModuleConstructingMessage>().Subscribe(later);
}

void StaffIndicator::ShowAttention() {
    // Without a center there is nothing to judge, and the mark stays as it was.
    if (!Game::CurrentCenter) return;
    const StaffController& staff = *Game::CurrentCenter->StaffController();
    Ref<BuildersGuild> builders = staff.GetGuild<BuildersGuild>();
    bool isAllBuilt = std::ranges::all_of(Game::CurrentCenter->InnerModules(), &ModuleController::IsBuilt);
    auto isEmpty = [&](const Ref<GuildController>& guild) {
        // Once all inner modules are built, an empty builders' guild is no reason for the mark,
        // while any other empty guild still is. With no builders' guild the comparison holds for
        // all guilds.
        bool isMissed = !isAllBuilt || guild.Get() != builders.Get();  // nobody needs builders then
        return isMissed && guild->CurrentRegular() <= 0;
    };
    // Builders can also be too few without being none, which the first test would miss.
    attention->SetActive(std::ranges::any_of(staff.ActiveGuilds(), isEmpty) ||
                         (builders && builders->NotEnoughBuildersToConstructAll()));
}
