/*
 * Walks through the settings by taps: music, the list of languages, restoring purchases and the
 * choice of payment. A shop made for the test stands in the services registry and answers
 * differently each time it is asked. The registry and the saved preferences outlast a single test,
 * so the second test clears both before it starts and takes its shop out again at the end.
 */
#include "core/library/services_registry.h"
#include "economy/payment_choice.h"
#include "engine/flow/task.h"
#include "engine/system/preferences.h"
#include "engine/world/camera.h"
#include "screens/hospital_test.h"
#include "services/test_shop.h"
#include "ui/audio.h"

struct SettingsScreenTest : HospitalTest {
    SettingsScreenTest() : HospitalTest({540, 960}) {}
};

TEST_F(SettingsScreenTest, TheMenuKeyOpensSwitchesAndLanguages) {
    Keep("Game view");
    Tap("Menu");
    Wait(0.5);
    Keep("Menu");
    Tap("Settings");
    Wait(1);
    Keep("Settings");
    EXPECT_FALSE(Camera::Newest());  // nothing of the world is seen
    Tap("MusicSwitch");
    EXPECT_FALSE(Audio::Instance()->IsMusicEnabled());
    Tap("Choice");
    Wait(0.2);
    Keep("Settings languages");
    Back();  // closes the list alone
    Wait(0.5);
    EXPECT_FALSE(Sees("Русский"));
    EXPECT_TRUE(Sees("Settings"));
    Tap("Choice");
    Wait(0.2);
    Tap("Русский");
    Wait(0.5);
    Keep("Settings new language");
    // The choice is saved at once, though the texts on screen stay as they are. So the check below
    // still finds "Settings" under its old name.
    EXPECT_EQ(Localization::Current().SavedLanguage().Value()->Name(), "Russian");
    EXPECT_TRUE(Sees("New language"));
    Tap("OK");
    Wait(0.5);
    EXPECT_FALSE(Sees("New language"));
    EXPECT_TRUE(Sees("Settings"));  // in the language of this run
    Tap("Close");
    Wait(0.5);
    EXPECT_FALSE(Sees("Settings"));
    EXPECT_TRUE(Camera::Newest());
}

TEST_F(SettingsScreenTest, PurchasesComeBackAndPlayersChooseHowToPay) {
    struct Shop : TestShop {
        PaymentType type{};
        int toRestore = 1;  // less than 0: the shop does not answer
        Task<RestoreResult> RestorePurchases() override {
            // Counts down with each request: 1 gives success with one purchase, 0 success with
            // none, and -1 a failure. The maximum keeps the failed count at 0 instead of -1.
            int count = toRestore--;
            co_return RestoreResult{.success = count >= 0, .restoredCount = std::max(count, 0)};
        }
        void SetPaymentProcessor(PaymentType to) override { type = to; }
    };
    // A choice saved by an earlier run would answer the question before it is asked.
    for (const char* key : {"SelectedPaymentProcessor", "ShouldPickPaymentProcessor"}) RemovePreference(key);
    Utilities::ServicesRegistry::Unregister<IPurchasing>();  // that of an earlier test
    Manager().ShowUiElement(UiElementType::Settings);
    Wait(0.5);
    Tap("About");
    Wait(0.2);
    Keep("Settings about");
    EXPECT_FALSE(Sees("Restore purchases"));  // there is no shop
    Back();
    Wait(0.5);

    Ref<Shop> shop = Make<Shop>();
    Utilities::ServicesRegistry::Register<IPurchasing>(Ref<IPurchasing>(shop));
    int bought = 0;
    // Without a choice to make, the purchase goes on at once and no question is shown.
    PaymentChoice::TryAsk([&] { bought++; });  // he has no choice
    EXPECT_EQ(bought, 1);
    PaymentChoice::MarkAsEligible();
    PaymentChoice::TryAsk([&] { bought++; });
    Wait(0.5);
    Keep("Settings payment");
    // A question closed this way has no answer, so its purchase must not go on. The next request
    // has to ask again.
    Manager().HideAllElements();  // the game closes it, not the player
    Wait(0.5);
    PaymentChoice::TryAsk([&] { bought++; });
    Wait(0.5);
    EXPECT_EQ(bought, 1);
    Tap("OK");
    // One more, not two: "OK" continues the purchase that asked last, and the abandoned one is
    // dropped.
    EXPECT_EQ(bought, 2);
    EXPECT_EQ(shop->type, PaymentType::Yandex);
    Wait(0.5);

    Manager().ShowUiElement(UiElementType::Settings);
    Wait(0.5);
    Keep("Settings with a shop");
    EXPECT_EQ(shop->type, PaymentType::Yandex);  // opening them decides nothing
    // Here the choice changes with the tap itself, without an "OK".
    Tap("Store");
    EXPECT_EQ(PaymentChoice::SelectedPaymentType(), PaymentType::Google);
    Tap("About");
    // In the order in which the shop counts down: something restored, nothing to restore, no
    // answer. Another order would fail, since each tap uses up one answer.
    for (std::string says :
         {"Everything you bought is back. It missed you.", "There was nothing to restore. Nothing is lost, either.",
          "The shop did not answer. Nothing is lost. Try again later."}) {
        Tap("Restore purchases");
        Wait(0.5);
        EXPECT_TRUE(Sees(says));
        Keep("Settings restored");
        Tap("OK");
        Wait(0.5);
    }
    Keep("Settings about with a shop");
    // The shop is a type of this test alone, and a later test would otherwise find it in the
    // registry.
    Utilities::ServicesRegistry::Unregister<IPurchasing>();
}
