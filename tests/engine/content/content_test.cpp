/*
 * Checks how JSON files become assets and scene templates. Write puts a file into a temporary
 * folder and hands that folder to Content again; the tests then fetch by name and look at the
 * result, or read the message of a refusal through Failure. Meal stands for plain settings, Cook
 * for a behaviour with references, wired calls and lists. Others cover loads that finish in a
 * frame, the end of the loop, and JSON text that is no content file.
 */
#include "engine/content/content.h"

#include <fstream>

#include "engine/content/register.h"
#include "engine/flow/task.h"
#include "engine/world/renderer.h"
#include "stage/engine_test.h"

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

ENUM(Currency, Cash, Gems);
struct Price {
    Currency currency{};
    int amount = 0;
    FIELDS(currency, amount);
};
struct Meal : Asset {
    std::string title;
    Price price;
    std::vector<Ref<Meal>> courses;
    std::map<std::string, Color> colors;
    std::optional<float> heat;
    NameId drink;
    AssetName<Template> table;
    FIELDS(title, price, courses, colors, heat, drink, table);
};
// A list inside a list, so that references to objects are also resolved below the top level.
struct Shelf {
    std::vector<Weak<SceneObject>> pots;
    FIELDS(pots);
};
// Files give its references as paths, which become pointers to the objects made. CALLS lets wired
// events find Ring by name; rings is not among the FIELDS, so a file cannot set it.
struct Cook : Behaviour {
    Ref<Meal> meal;
    std::vector<Shelf> shelves;
    Weak<SceneObject> pot;
    std::vector<int> steps{1, 2, 3};
    WiredEvent onDone;
    int rings = 0;
    void Ring(int times) { rings += times; }
    FIELDS(meal, pot, steps, onDone, shelves);
    CALLS(Ring);
};

struct ContentTest : EngineTest {
    ContentTest() {
        Register<Meal>();
        Register<Cook>();
        Register<Shapes>();
        std::filesystem::remove_all(folder);
        std::filesystem::create_directories(folder);
        Content::SetFolders({folder});
    }
    ~ContentTest() override {
        Content::SetFolders({});
        std::filesystem::remove_all(folder);
    }
    // Hands the folder over anew after the write, so that Content does not answer from an earlier
    // search. A test that must keep Content's state writes the file directly.
    void Write(const std::string& name, const std::string& text) {
        std::ofstream(folder / (name + ".json")) << text;
        Content::SetFolders({folder});
    }
    std::string Failure(const std::string& name) {
        try {
            Content::Find(name);
        } catch (const std::exception& error) {
            return error.what();
        }
        return "nothing failed";
    }
    // The process id keeps runs side by side apart. The last part must be "content", as the
    // expected messages begin their paths with it.
    std::filesystem::path folder =
        std::filesystem::temp_directory_path() / fmt::format("wk-content-{}", getpid()) / "content";
};

}  // namespace

TEST_F(ContentTest, NameHashNeverChanges) {
    // Fixed numbers, because hashes computed twice by a changed function would still agree.
    EXPECT_EQ(NameHash("abc"), 1099313834);
    EXPECT_EQ(NameHash(""), 371857150);
}

TEST_F(ContentTest, SettingsHoldPartsReferencesAndDefaults) {
    // Soup names Water as its drink; a name that no file has would be refused, even though drink
    // holds just the hash.
    Write("Water", R"({ "is": "Meal" })");
    Write("Soup", R"({ "is": "Meal", "title": "Soup", "drink": "Water" })");
    Write("Menu", R"({
        // comments and trailing commas are fine
        "is": "Meal", "title": "Menu", "price": { "currency": "Gems", "amount": 5 },
        "colors": { "plate": "#FF0000", "cup": [0, 1, 0, 0.5] },
        "courses": [ "Soup", { "is": "Meal", "name": "Cake", "title": "Cake", "heat": 1.5 }, ], })");
    Ref<Meal> menu = Content::Get<Meal>("Menu");
    EXPECT_EQ(menu->price.amount, 5);
    EXPECT_EQ(menu->price.currency, Currency::Gems);
    EXPECT_EQ(menu->colors["plate"], Color(1, 0, 0, 1));
    EXPECT_EQ(menu->courses[0], Content::Get<Meal>("Soup"));
    EXPECT_EQ(menu->courses[0]->drink, NameHash("Water"));
    EXPECT_EQ(menu->courses[1]->Name(), "Cake");
    EXPECT_EQ(menu->courses[1]->heat, 1.5f);
    EXPECT_FALSE(menu->heat);

    // The copy is shallow: its title is its own, while the courses are the same objects as before.
    Ref<Meal> copy = Copy(*menu);
    copy->title = "Mine";
    EXPECT_EQ(copy->Name(), "Menu(Clone)");
    EXPECT_EQ(menu->title, "Menu");
    EXPECT_EQ(copy->courses[1], menu->courses[1]);
}

TEST_F(ContentTest, TemplatesAreMadeOfTemplatesWithChanges) {
    Write("Kitchen", R"({
        "Cook": { "pot": "/Stove/Pot", "onDone": [ { "on": "/Stove", "call": "SetActive", "with": false },
                                                   { "on": "/", "call": "Ring", "with": 2 } ] },
        "children": [ { "name": "Stove", "position": [1, 0, 0],
                        "children": [ { "name": "Pot" }, { "name": "Pan", "scale": 2 } ] } ] })");
    // The changes are laid over Kitchen: steps is replaced, the entry marked #second adds another
    // Cook, and paths reach objects that Kitchen made. Kettle is referred to before the entry that
    // creates it, so references have to wait until the objects exist.
    Write("BigKitchen", R"({ "from": "Kitchen", "Cook": { "steps": [9] }, "Cook#second": { "pot": "/Stove/Kettle" },
        "/Stove": { "rotation": [0, 90, 0], "children": [ { "name": "Kettle" } ] }, "/Stove/Pan": { "active": false } })");
    Weak<SceneObject> big = Instantiate(Content::Get<Template>("BigKitchen")->Root());
    EXPECT_EQ(big->Name(), "BigKitchen");
    SceneObject* stove = big->Find("Stove");
    ASSERT_EQ(stove->Children().size(), 3u);
    EXPECT_EQ(stove->Local().position.x, 1);
    EXPECT_FALSE(stove->Find("Pan")->Active());
    std::vector<Weak<Cook>> cooks = big->All<Cook>();
    ASSERT_EQ(cooks.size(), 2u);
    EXPECT_THAT(cooks[0]->steps, ElementsAre(9));
    EXPECT_EQ(cooks[0]->pot.Get(), stove->Find("Pot"));
    EXPECT_EQ(cooks[1]->pot.Get(), stove->Find("Kettle"));
    // Switches off the Stove of this copy and rings its root with 2. The Stove in the Kitchen
    // template must stay on.
    cooks[0]->onDone();
    EXPECT_FALSE(stove->Active());
    EXPECT_EQ(cooks[0]->rings, 2);
    EXPECT_TRUE(Content::Get<Template>("Kitchen")->Root().Children()[0]->Active());
}

TEST_F(ContentTest, MistakesAreRefusedWithFileLineAndWhatWasExpected) {
    Write("Base", R"({ "children": [ { "name": "Title", "Cook": {} } ] })");
    struct Case {
        const char *name, *text, *line, *what;
    };
    // Each case becomes a file named after it, and the files stay: Asset relies on Type being
    // there as a Meal, Id and Kind on Base. The expected line is where the mistake stands, not
    // where its object begins. 3e9 exceeds a 32-bit int and 1e99 a float.
    const Case cases[] = {
        {"Field", "{ \"is\": \"Meal\",\n \"titel\": \"x\" }", ":2", "no field 'titel', but: title, price"},
        {"Type", "{ \"is\": \"Meal\",\n\n \"title\": 3 }", ":3", "expected Text, found Number"},
        {"Whole", "{ \"is\": \"Meal\", \"price\": { \"amount\": 1.5 } }", ":1", "whole number"},
        {"Size", "{ \"is\": \"Meal\", \"price\": { \"amount\": 3e9 } }", ":1", "does not fit"},
        {"Heat", "{ \"is\": \"Meal\", \"heat\": 1e99 }", ":1", "does not fit"},
        {"Member", "{ \"is\": \"Meal\", \"price\": { \"currency\": \"Gold\" } }", ":1", "none of: Cash, Gems"},
        {"Part", "{ \"is\": \"Meal\", \"courses\": [\n \"Soap\" ] }", ":2", "no Meal 'Soap'"},
        {"Id", "{ \"is\": \"Meal\",\n \"drink\": \"Bose\" }", ":2", "no Asset 'Bose'; the nearest name is 'Base'"},
        {"Asset", "{ \"is\": \"Meal\", \"table\": \"Type\" }", ":1", "'Type' is no Template"},
        {"Kind", "{ \"is\": \"Meal\", \"courses\": [ \"Base\" ] }", ":1", "expected a Meal"},
        {"Class", "{ \"is\": \"Meel\" }", ":1", "no class Meel"},
        {"Syntax", "{ \"is\": \"Meal\",\n \"title\" }", ":2", "colon"},
        {"Path", "{ \"from\": \"Base\",\n \"/Titel\": {} }", ":2", "no object '/Titel'"},
        {"Behaviour", "{ \"Cock\": {} }", ":1", "no behaviour Cock"},
        {"Weak", "{ \"Cook\": {\n \"pot\": \"/Pot\" } }", ":2", "no object '/Pot'"},
        {"Shape", "{ \"Shapes\": { \"shapes\": [\n { \"color\": \"#12\" } ] } }", ":2", "'#12' is no colour"},
        {"Call", "{ \"Cook\": { \"onDone\": [ { \"on\": \"/\", \"call\": \"Sing\" } ] } }", ":1", "told to Sing"},
        {"With", "{ \"Cook\": { \"onDone\": [ { \"on\": \"/\", \"call\": \"Ring\" } ] } }", ":1", "takes Number"},
        {"Order", "{ \"title\": \"x\",\n \"is\": \"Meal\" }", ":2", "\"is\" comes first"},
        {"Name", "{ \"is\": \"Meal\", \"courses\": [ { \"is\": \"Meal\",\n \"name\": 5 } ] }", ":2", "expected Text"},
        {"Twice", "{ \"is\": \"Meal\", \"title\": \"x\",\n \"title\": \"y\" }", ":2", "'title' stands here twice"},
        {"TwiceInMap", "{ \"is\": \"Meal\", \"colors\": { \"cup\": [0, 0, 0, 1],\n \"cup\": [1, 0, 0, 1] } }", ":2",
         "'cup' stands here twice"},
        {"TwiceInObject", "{ \"Cook\": {},\n \"Cook\": {} }", ":2", "'Cook' stands here twice"},
        {"List", "[]", ":1", "expected Object, found List"},
    };
    for (const Case& one : cases) {
        Write(one.name, one.text);
        EXPECT_THAT(Failure(one.name),
                    AllOf(HasSubstr(std::string("content/") + one.name + ".json" + one.line), HasSubstr(one.what)));
    }
    Write("Hen", R"({ "is": "Meal", "courses": [ "Egg" ] })");
    Write("Egg", R"({ "is": "Meal", "courses": [ "Hen" ] })");
    EXPECT_THAT(Failure("Hen"), AllOf(HasSubstr("Hen.json needs itself"), HasSubstr("Egg")));
    Write("Blank", "// to come\n");  // nobody knows which class this was to be, so any search may miss it
    EXPECT_THAT(Failure("Field"), HasSubstr("content/Blank.json is empty"));
}

TEST_F(ContentTest, RequestsForOneAssetShareOneLoad) {
    Write("Soup", R"({ "is": "Meal", "title": "Soup" })");
    Ref<Loading> first = Content::Load(Address<Meal>{"Soup"}), second = Content::Load(Address<Meal>{"Soup"});
    // Both were asked for before a frame passed, so they hold one Loading, and the frame does the
    // work. The third request finds the asset loaded and is done at once.
    EXPECT_EQ(first, second);
    EXPECT_FALSE(first->Done());
    RunFrames(1);
    EXPECT_EQ(first->Result<Meal>()->title, "Soup");
    Ref<Loading> third = Content::Load(Address<Meal>{"Soup"});
    EXPECT_TRUE(third->Done());
    EXPECT_EQ(third->Result<Meal>(), first->Result<Meal>());
    EXPECT_EQ(Content::Only<Meal>(), first->Result<Meal>());
}

TEST_F(ContentTest, LoadsNobodyWaitsForAreDroppedAndFailedOnesTriedAgain) {
    Write("Soup", R"({ "is": "Meal" })");
    // The returned Ref is dropped here, so nobody waits. Had the load gone on, three frames would
    // have finished it and the next request would be done at once.
    Content::Load(Address<Meal>{"Soup"});
    RunFrames(3);
    EXPECT_FALSE(Content::Load(Address<Meal>{"Soup"})->Done());

    Write("Cake", R"({ "is": "Meal", "titel": "" })");
    Ref<Loading> failed = Content::Load(Address<Meal>{"Cake"});
    RunFrames(1);
    EXPECT_TRUE(failed->Error());
    EXPECT_FALSE(failed->Result<Meal>());
    // Written directly, since Write would call SetFolders: the new request has to try again by
    // itself.
    std::ofstream(folder / "Cake.json") << R"({ "is": "Meal" })";
    Ref<Loading> again = Content::Load(Address<Meal>{"Cake"});
    RunFrames(1);
    EXPECT_FALSE(again->Error());
    EXPECT_TRUE(again->Result<Meal>());
}

TEST_F(ContentTest, WhatIsReadWhileTheLoopStopsIsNotKept) {
    Write("Soup", R"({ "is": "Meal" })");
    Weak<Meal> soup;
    Subscription last = Loop::OnEnd().Subscribe([&] {
        // The Ref from Get dies with this statement, so soup is empty unless Content kept the
        // asset.
        soup = Content::Get<Meal>("Soup");
        EXPECT_FALSE(soup);
    });
    Loop::Stop();
}

TEST_F(ContentTest, DataOfOthersMayLackFieldsAndHaveMore) {
    // Unlike in content files, unknown fields are skipped. Missing ones keep their defaults, so
    // currency is Cash. Broken text gives an empty optional, no exception.
    std::optional<Price> price = FromJson<Price>(R"({ "amount": 3, "note": "new" })");
    EXPECT_EQ(price->amount, 3);
    EXPECT_EQ(ToJson(*price), R"({"currency":"Cash","amount":3})");
    EXPECT_FALSE(FromJson<Price>("{ \"amount\": "));
}

TEST_F(ContentTest, AListSetTwiceForgetsTheReferencesOfTheFirst) {
    // The entry "/Cook" sets the shelves a second time, with one pot where the first list had two.
    // A reference left from the first would point into a list that is gone. The path "/.." leads
    // from the Cook to the root.
    Write("Kitchen", R"({ "children": [ { "name": "Cook", "Cook": { "shelves": [ { "pots": ["/", "/.."] } ] } } ],
                          "/Cook": { "Cook": { "shelves": [ { "pots": ["/.."] } ] } } })");
    Ref<Template> kitchen = Content::Get<Template>("Kitchen");
    const Cook& cook = *kitchen->Root().Children()[0]->Get<Cook>();
    ASSERT_EQ(cook.shelves.size(), 1u);
    ASSERT_EQ(cook.shelves[0].pots.size(), 1u);
    EXPECT_EQ(cook.shelves[0].pots[0].Get(), &kitchen->Root());
}

TEST_F(ContentTest, AFolderWithAMistakeIsRefusedEveryTime) {
    Write("Soup", R"({ "is": "Meal" })");
    std::filesystem::create_directories(folder / "more");
    std::ofstream(folder / "more/Soup.json") << "{}";
    // The second round shows that the first failure leaves nothing behind that would pass for a
    // finished search.
    for (int i = 0; i < 2; i++) EXPECT_THAT(Failure("Soup"), HasSubstr("have one name"));
}
