/*
 * Times the opening and the scrolling of the game's list screens, and the opening of the offer
 * pages, in a hospital that is fully built. BuiltHospital starts the game and builds the rooms,
 * and its helpers run frames and open screens. The benchmarks over lists take their screen by its
 * index in one table. A screen is opened within the timing and closed outside it, so that each
 * pass begins without it.
 */
#include <algorithm>

#include <benchmark/benchmark.h>

#include "app/cycle/controller_of_game.h"
#include "app/cycle/game_cycle.h"
#include "app/game.h"
#include "economy/balancy.h"
#include "economy/offer_carousel.h"
#include "engine/controls/scroll_view.h"
#include "engine/flow/loop.h"
#include "modules/module_controller.h"
#include "running_game.h"
#include "stand_ins.h"
#include "ui/ui_manager.h"
#include "world/center_controller.h"

// The screens with lists, in a first hospital whose rooms all stand, with the frame of the game around them. Aims: each
// opens in under 3 ms once it was read, and takes no memory while it is scrolled.

namespace {

// The benchmarks run over the indices of this table, so a new entry is measured by both without
// further changes.
constexpr UiElementType lists[] = {UiElementType::Patients,         UiElementType::Staff,
                                   UiElementType::ModulesList,      UiElementType::Contracts,
                                   UiElementType::Schedule,         UiElementType::Stats,
                                   UiElementType::Relocation,       UiElementType::FAQScreen,
                                   UiElementType::Collector,        UiElementType::PeriodicQuestsScreen,
                                   UiElementType::BattlePassScreen, UiElementType::Store};

// The game is a member and is therefore running before the body of the constructor asks for the
// current center.
struct BuiltHospital {
    BuiltHospital() {
        // Passes over the rooms until one finds nothing to build. Each pass begins as done, and a
        // room that has to be built asks for another, which also catches rooms that appear through
        // the building. The list is copied, so that a change to it does not disturb the loop.
        for (bool isDone = false; !std::exchange(isDone, true);)
            for (const Ref<ModuleController>& room : std::vector(Game::CurrentCenter->InnerModules()))
                if (!room->IsBuilt()) room->ForceBuild(), isDone = false;
        Run(300);
    }
    static void Run(int frames) {
        for (int i = 0; i < frames; i++) Loop::Frame(0.01);
    }
    // Shows the screen and runs one frame, after which it must be active, since the result is
    // dereferenced. The reference holds until the owner of the screen is destroyed.
    static UIElement& Open(UiElementType list, const UiContext& context = {}) {
        UiManager::Instance()->ShowUiElement(list, context);
        Loop::Frame(0.01);
        return *UiManager::Instance()->GetActiveUiElement(list);
    }
    RunningGame game;
    NoRasterizer none;
};

void OpenAList(benchmark::State& state) {
    BuiltHospital hospital;
    UiElementType list = lists[state.range(0)];
    state.SetLabel(std::string(NameOf(list)));
    auto close = [](UIElement& screen) {
        Destroy(screen.Owner());
        BuiltHospital::Run(3);
    };
    const auto& infos = UiManager::Instance()->elementInfos;
    // Each type in the table needs an entry here, as the result is used without a check for the
    // end.
    auto info = std::ranges::find(infos, list, &UiElementInfo::elementType);
    // Held to the end of the benchmark, so that the passes measure the building of the screen and
    // not the reading of its template.
    Ref<Template> read = Content::Get<Template>(info->source.name);
    // One opening before the timing takes what is needed only the first time.
    close(BuiltHospital::Open(list));
    for (auto _ : state) {
        UIElement& screen = BuiltHospital::Open(list);
        state.PauseTiming();
        close(screen);
        state.ResumeTiming();
    }
}
BENCHMARK(OpenAList)->DenseRange(0, std::size(lists) - 1)->Unit(benchmark::kMillisecond)->Iterations(100);

// All that can be on offer at once, each on its page. The aim is the same.
void OpenOfferPages(benchmark::State& state) {
    // Must be set before the hospital is made, because its constructor already starts the game and
    // runs frames.
    GameCycleController::BeginWithLessons = false;  // nothing is on offer before they are over
    BuiltHospital hospital;
    for (const Balancy::Offer& offer : Content::Get<LiveOffersContent>("LiveOffers")->offers)
        BalancyManager::Begin(offer.unnyId);
    BuiltHospital::Run(300);
    auto offers = ControllerOfGame<CarouselOffersController>()->GetOffersForPlacement(EPlacement::Carousel2);
    state.SetLabel(fmt::format("{} pages", offers.size()));
    Ref<Template> read = Content::Get<Template>("OfferCarouselPopup");
    auto close = [](UIElement& screen) {
        Destroy(screen.Owner());
        BuiltHospital::Run(3);
    };
    UiManager::Instance()->HideUiElement(UiElementType::GenericOfferPopup);
    // The first offer is the context of the carousel, so at least one must be on offer by now.
    close(BuiltHospital::Open(UiElementType::OfferCarouselPopup, offers.front()));
    for (auto _ : state) {
        UIElement& screen = BuiltHospital::Open(UiElementType::OfferCarouselPopup, offers.front());
        state.PauseTiming();
        close(screen);
        state.ResumeTiming();
    }
}
BENCHMARK(OpenOfferPages)->Unit(benchmark::kMillisecond)->Iterations(100);

void ScrollAList(benchmark::State& state) {
    BuiltHospital hospital;
    UiElementType list = lists[state.range(0)];
    state.SetLabel(std::string(NameOf(list)));
    UiManager::Instance()->ShowUiElement(list);
    BuiltHospital::Run(100);
    auto views = UiManager::Instance()->GetActiveUiElement(list)->Owner().Below<ScrollView>(false);
    if (views.empty()) return state.SkipWithError("It has no list.");
    ScrollView& view = *views.front();
    int frame = 0;
    auto scroll = [&] {
        // Twenty frames one way and twenty back: frames 0 to 19 turn by -0.2, 20 to 39 by 0.2. The
        // turns cancel out every 40 frames, so the scrolling can go on for any number of passes.
        view.OnWheel({}, frame++ / 20 % 2 == 0 ? -0.2f : 0.2f);
        Loop::Frame(0.01);
    };
    for (int i = 0; i < 100; i++) scroll();
    std::vector<long> taken;  // by each frame; the game around it goes on and takes some now and then
    for (auto _ : state) {
        long before = allocations;
        scroll();
        // The difference is taken before the vector grows, and the next count starts after it, so
        // the growth is not charged to a frame.
        taken.push_back(allocations - before);
    }
    // Puts the median in its place without sorting the rest. Of 1,000 frames, 501 without an
    // allocation are enough for a result of 0, however much the others take; a mean would be moved
    // by a single costly frame.
    std::ranges::nth_element(taken, taken.begin() + taken.size() / 2);
    state.counters["allocations"] = double(taken[taken.size() / 2]);  // of the usual frame
}
BENCHMARK(ScrollAList)->DenseRange(0, std::size(lists) - 1)->Unit(benchmark::kMicrosecond)->Iterations(1000);

}  // namespace
