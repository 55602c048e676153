/*
 * Runs the publish and subscribe types on streams of plain ints: Reactive, which holds a value,
 * Subject, which passes values on, the operators chained to them, MessageBroker and ReactiveList.
 * Most subscribers append what they get to the fixture's vector, and a test then compares the
 * whole sequence, so a missing, extra or misplaced call shows up. Subscriptions mostly go into the
 * fixture's group and last as long as the test unless the test ends them. An error thrown by a
 * callback does not reach the publisher but is fetched with TakeErrors.
 */
#include "engine/flow/observable.h"

#include "engine/flow/message_broker.h"
#include "engine/flow/reactive_list.h"
#include "stage/engine_test.h"

using testing::ElementsAre;

class ObservableTest : public EngineTest {
protected:
    std::vector<int> heard;
    // The callback captures the fixture, so several subscriptions made with it write to the same
    // vector in the order of delivery.
    auto Hear() {
        return [this](int value) { heard.push_back(value); };
    }
    // Declared after heard and therefore destroyed before it, while the vector that the callbacks
    // write to still exists.
    Subscriptions subscriptions;
};

TEST_F(ObservableTest, ReactiveSaysItsValueAndThenEveryDifferentOne) {
    Reactive<int> value = 1;
    subscriptions += value.Subscribe(Hear());
    // Equal to the held value, so nobody is told; the 1 in the result comes from subscribing.
    value = 1;
    value = 2;
    // Repeats the held 2 without any change, which gives the second 2.
    value.Notify();
    EXPECT_THAT(heard, ElementsAre(1, 2, 2));
}

TEST_F(ObservableTest, NewerValueOvertakesTheOneBeingDelivered) {
    Reactive<int> value = 0;
    subscriptions += value.Subscribe([&](int now) {
        // Runs ahead of Hear() because it subscribed first. Hear() must then get the 2 and not the
        // outdated 1 as well, so it goes straight from 0 to 2.
        if (now == 1) value = 2;
    });
    subscriptions += value.Subscribe(Hear());
    value = 1;
    EXPECT_THAT(heard, ElementsAre(0, 2));
}

TEST_F(ObservableTest, WhoSetsTheValueWhileSubscribingHearsIt) {
    Reactive<int> value = 1;
    subscriptions += value.Subscribe([&](int now) {
        heard.push_back(now);
        // Happens inside Subscribe, before the group has received the subscription, and the new
        // value must reach this callback all the same.
        if (now == 1) value = 2;
    });
    EXPECT_THAT(heard, ElementsAre(1, 2));
}

TEST_F(ObservableTest, CopiedReactiveHasTheValueButNotTheSubscribers) {
    Reactive<int> value = 1;
    subscriptions += value.Subscribe(Hear());
    Reactive<int> copy = value;
    // Hear() is attached to the original, so the 5 is heard by nobody and the original keeps its
    // 1.
    copy = 5;
    EXPECT_EQ(value.Value(), 1);
    EXPECT_THAT(heard, ElementsAre(1));
}

TEST_F(ObservableTest, InsideADeliveryEverybodyMaySubscribeEndAndPublish) {
    Subject<int> subject;
    // The first callback captures this by reference, so it has to exist before that callback does;
    // it is filled further down.
    Subscription second;
    subscriptions += subject.Subscribe([&](int value) {
        heard.push_back(value);
        // The nested Publish(2) calls this callback again; without this return every nested call
        // would publish once more, without end.
        if (value != 1) return;
        second.End();                                // hears nothing more
        subscriptions += subject.Subscribe(Hear());  // waits for the next value
        subject.Publish(2);                          // delivered completely first
    });
    second = subject.Subscribe([&](int value) { heard.push_back(value + 100); });
    // The first subscriber records 1, then its nested publish gives 2 to itself and to the
    // newcomer. The second subscriber would have added 101 or 102, and the newcomer does not get
    // the 1 that was under way when it joined.
    subject.Publish(1);
    EXPECT_THAT(heard, ElementsAre(1, 2, 2));
}

TEST_F(ObservableTest, CallbackMayReplaceItsOwnSubscription) {
    Subject<int> subject;
    Subscription own;
    std::string captured = "long enough to live on the heap, not in the string";
    own = subject.Subscribe([&, captured](int value) {
        // Replaces the subscription whose callback is running. The next line still reads the
        // captured string, so the captures must live until the call returns. The new subscriber
        // misses the 0 and hears the 7.
        own = subject.Subscribe(Hear());
        heard.push_back(value + int(captured.size()));
    });
    subject.Publish(0);
    subject.Publish(7);
    EXPECT_THAT(heard, ElementsAre(int(captured.size()), 7));
}

TEST_F(ObservableTest, DeathIsSilentAndCompletionIsNot) {
    int completed = 0;
    auto done = [&] { completed++; };
    auto subject = std::make_unique<Subject<int>>();
    subscriptions += subject->Subscribe(Hear(), done);
    // Destroys the subject in the middle of its own Publish. The third subscriber then hears
    // nothing, so 1 is recorded once, and no completion is called.
    subscriptions += subject->Subscribe([&](int) { subject.reset(); }, done);
    subscriptions += subject->Subscribe(Hear(), done);
    subject->Publish(1);
    EXPECT_THAT(heard, ElementsAre(1));
    EXPECT_EQ(completed, 0);

    Subject<int> ending;
    subscriptions += ending.Subscribe(Hear(), done);
    ending.Complete();
    EXPECT_EQ(completed, 1);
}

TEST_F(ObservableTest, Operators) {
    Subject<int> subject;
    Subject<> end;
    int completed = 0;
    auto done = [&] { completed++; };
    std::vector<int> mapped, filtered, started, skipped, taken, until, merged;
    // Gives each operator a vector of its own, so all of them can be compared on the same input.
    auto into = [](std::vector<int>& to) { return [&to](int value) { to.push_back(value); }; };
    subscriptions += subject.Map([](int value) { return value * 10; }).Subscribe(into(mapped));
    subscriptions += subject.Filter([](int value) { return value % 2 == 0; }).Subscribe(into(filtered));
    // The 0 is delivered on subscribing, before anything is published.
    subscriptions += subject.StartWith(0).Subscribe(into(started));
    subscriptions += subject.Skip(2).Subscribe(into(skipped));
    // Completes by itself after its second value, which is the first of the two completions
    // counted below.
    subscriptions += subject.Take(2).Subscribe(into(taken), done);
    // Completes when end publishes, after 3 and before 4; this is the second completion.
    subscriptions += subject.Until(end).Subscribe(into(until), done);
    // The same subject comes in twice. Skip(1) holds back the 1, so that arrives once and each
    // later value twice.
    subscriptions += Merge<int>({subject, subject.Skip(1)}).Subscribe(into(merged));
    for (int value : {1, 2, 3}) subject.Publish(value);
    end.Publish();
    subject.Publish(4);
    EXPECT_THAT(mapped, ElementsAre(10, 20, 30, 40));
    EXPECT_THAT(filtered, ElementsAre(2, 4));
    EXPECT_THAT(started, ElementsAre(0, 1, 2, 3, 4));
    EXPECT_THAT(skipped, ElementsAre(3, 4));
    EXPECT_THAT(taken, ElementsAre(1, 2));
    EXPECT_THAT(until, ElementsAre(1, 2, 3));
    EXPECT_THAT(merged, ElementsAre(1, 2, 2, 3, 3, 4, 4));
    EXPECT_EQ(completed, 2);
}

TEST_F(ObservableTest, TakeCountsBeforeItCalls) {
    Subject<int> subject;
    subscriptions += subject.Take(1).Subscribe([&](int value) {
        heard.push_back(value);
        // Publishes while the one permitted value is still being delivered. If Take counted after
        // the call, the 2 would pass as well and publish a 3, and so on without end.
        subject.Publish(value + 1);
    });
    subject.Publish(1);
    EXPECT_THAT(heard, ElementsAre(1));
}

TEST_F(ObservableTest, TakeCountsWhatIsMergedTogether) {
    Subject<int> one, other;
    // The limit belongs to the merged stream and not to each source, so the 1 from one source uses
    // it up for the other.
    subscriptions += Merge<int>({one, other}).Take(1).Subscribe(Hear());
    one.Publish(1);
    other.Publish(2);
    EXPECT_THAT(heard, ElementsAre(1));
}

TEST_F(ObservableTest, ThrowingSubscriberIsReportedAndLivesOn) {
    Subject<int> subject;
    subscriptions += subject.Subscribe([&](int value) {
        heard.push_back(value);
        // Thrown after recording, so each value appears twice: once from here and once from
        // Hear(), which must still be reached. The 2 shows that a subscriber stays subscribed
        // after throwing.
        throw Error("Told to fail at {}", value);
    });
    subscriptions += subject.Subscribe(Hear());
    subject.Publish(1);
    subject.Publish(2);
    EXPECT_THAT(heard, ElementsAre(1, 1, 2, 2));
    EXPECT_THAT(TakeErrors(), ElementsAre(testing::HasSubstr("observable_test.cpp"), testing::HasSubstr("fail at 2")));
}

TEST_F(ObservableTest, ClosedBrokerIsSilentForOldAndNew) {
    auto broker = Make<MessageBroker>();
    subscriptions += broker->Receive<int>().Subscribe(Hear());
    // Closes the broker during delivery of the 1, which the third subscriber therefore misses.
    subscriptions += broker->Receive<int>().Subscribe([&] { broker->Close(); });
    subscriptions += broker->Receive<int>().Subscribe(Hear());
    broker->Publish(1);
    // Subscribing to a closed broker is allowed and simply yields nothing.
    subscriptions += broker->Receive<int>().Subscribe(Hear());
    broker->Publish(2);
    EXPECT_THAT(heard, ElementsAre(1));
}

TEST_F(ObservableTest, ClearedGroupWorksAgainAndClosedOneDoesNot) {
    Subject<int> subject;
    Subscriptions group;
    group += subject.Subscribe(Hear());
    // Ends the first subscription but leaves the group usable, so the 1 is heard once, through the
    // second.
    group.Clear();
    group += subject.Subscribe(Hear());
    subject.Publish(1);
    group.Close();
    // A closed group does not keep what is added to it, so neither this subscription nor the
    // earlier one hears the 2.
    group += subject.Subscribe(Hear());
    subject.Publish(2);
    EXPECT_THAT(heard, ElementsAre(1));
}

TEST_F(ObservableTest, ClearedListReportsOnlyItsCount) {
    ReactiveList<int> list;
    std::vector<int> counts;
    subscriptions += list.Count().Subscribe([&](int count) { counts.push_back(count); });
    subscriptions += list.OnRemove().Subscribe(Hear());
    list.Add(7);
    list.Add(8);
    list.Remove(7);
    // The 8 goes without an OnRemove call, while the count still reports the step from 1 to 0.
    list.Clear();
    EXPECT_THAT(heard, ElementsAre(7));
    EXPECT_THAT(counts, ElementsAre(0, 1, 2, 1, 0));
}

TEST_F(ObservableTest, CompletesOnceWhoeverIsFirst) {
    Subject<int> subject;
    Subject<> end;
    int completed = 0;
    subscriptions += subject.Until(end).Subscribe(Hear(), [&] { completed++; });
    // The source completes first; the signal from end, which could also complete the stream, must
    // not call the callback again.
    subject.Complete();
    end.Publish();
    EXPECT_EQ(completed, 1);
}

TEST_F(ObservableTest, WhoThrowsAtTheFirstValueIsReportedToo) {
    Subject<int> subject;
    bool fail = true;
    subscriptions += subject.StartWith(1).Subscribe([&](int value) {
        // The exchange returns true once and false afterwards, so just the 1 that StartWith
        // delivers during Subscribe fails. The subscription survives this and hears the 2.
        if (std::exchange(fail, false)) throw Error("no {}", value);
        heard.push_back(value);
    });
    subject.Publish(2);
    EXPECT_THAT(heard, ElementsAre(2));
    EXPECT_THAT(TakeErrors(), ElementsAre(testing::HasSubstr("no 1")));
}

TEST_F(ObservableTest, AGroupLetsGoOfWhatIsOver) {
    static int living;
    // Set on each run, because a static keeps its value when the test is repeated in the same
    // process.
    living = 0;
    struct Counted : Connection {
        Counted() { living++; }
        ~Counted() override { living--; }
        // Only sets the flag; living drops when the last reference to the object is given up.
        void End() override { over = true; }
    };
    for (int i = 0; i < 1000; i++) {
        Ref<Counted> one = Make<Counted>();
        subscriptions += Subscription(one);
        // The first connection stays alive and the other 999 are over at once. Since one goes out
        // of scope with each round, the group is what could keep them.
        if (i > 0) one->End();  // a long life with many short waits
    }
    // The bound leaves the group free to tidy up from time to time instead of at once; the check
    // after it shows that the live connection was not thrown out too.
    EXPECT_LT(living, 10);
    EXPECT_GT(living, 0);
}
