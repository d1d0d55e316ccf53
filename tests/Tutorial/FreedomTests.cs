/*
 * Checks that the lessons after the opening leave the player free: a feature works before its
 * lesson has come, a lesson can be left, and the next topic keeps its distance from the last. A
 * test enrols a player at a level with the numbers of the steps still to be taught, puts items on
 * the board that make a lesson due, and reads game.Lesson, which is 0 while none is running.
 * Player.LastLesson is the state that spaces topics out, and some tests set it to hold lessons
 * back. Game time passes through RunFor and RunUntil, while ShiftClock moves the clock for things
 * that take long.
 */
using Tests.TasksTests;

namespace Tests.TutorialTests;

/// <summary>What a lesson is about never waits for it, and no lesson holds the player.</summary>
public sealed class FreedomTests
{
    [Fact]
    public void The_gift_of_energy_waits_until_there_is_none_and_can_be_declined()
    {
        using var game = new School().Enrol(2, 35);
        // With 40 energy left the popup opens as usual and step 35 stays out of it. The same call
        // further down brings the gift once energy is 0.
        game.User.Energy = 40;
        EnergyPopup.Open(isAutomatic: true);
        game.RunFor(1.5f);
        Assert.Equal((nameof(EnergyPopup), 0), (game.PopupName, game.Lesson));
        Assert.Equal("a price and a clip", Offers());
        game.PressKey(Key.Escape);
        game.RunFor(1);

        game.User.Energy = 0;
        // The gift is declined in two ways, by Escape and by the close button. The second visit
        // also proves that declining once does not lose it.
        for (var visit = 0; visit < 2; visit++)
        {
            EnergyPopup.Open(isAutomatic: true);
            game.RunUntil(() => game.Lesson == 35);
            game.RunFor(0.5f);
            Assert.Equal("a gift", Offers());
            if (visit == 0)
                game.PressKey(Key.Escape);
            else
                game.Tap("EnergyPopup/CloseButton");
            game.RunFor(1);
            Assert.Equal(("none", 0), (game.PopupName, game.Lesson));
        }
        Assert.False(game.Player.IsTutorialStepCompleted(35));

        var gems = game.User.Gem;
        EnergyPopup.Open(isAutomatic: true);
        game.RunUntil(() => game.Lesson == 35);
        game.RunFor(0.5f);
        game.Tap("GemRefillButton");
        game.RunFor(2);
        // The refill cost no gems, and the price index is still 0, so the gift does not count as a
        // purchase that moves the price on.
        Assert.Equal((gems, 0, true), (game.User.Gem, game.User.CurrentEnergyPriceIndex, game.Player.IsTutorialStepCompleted(35)));
        Assert.InRange(game.User.Energy, 100, 101);
        // The same situation as before the gift, except that step 35 is now completed: the popup
        // is back to its price.
        game.User.Energy = 0;
        EnergyPopup.Open(isAutomatic: true);
        game.RunFor(1.5f);
        Assert.Equal("a price and a clip", Offers());

        // Needs an open EnergyPopup. A mixture of panels that is neither offer is returned as the
        // three flags, so a failed comparison shows what was visible.
        static string Offers()
        {
            var popup = PopupManager.FindActivePopup<EnergyPopup>()!;
            return (popup.GemPricePanel.Active, popup.FreeText.Active, popup.AdRefillPanel.Active) switch
            {
                (true, false, true) => "a price and a clip",
                (false, true, false) => "a gift",
                var others => $"{others}",
            };
        }
    }

    [Fact]
    public void HomeSellsNoEnergyBeforeTheGiftWasTaken()
    {
        using var game = new School().Enrol(2, 35);
        game.Tap("HomeButton");
        game.RunUntil(() => game.ScreenName == "home" && game.AcceptsInput);
        // The first tap finds step 35 open and must open nothing. Completing the step at the end
        // of that pass is the one thing that lets the second tap open the popup.
        foreach (var popup in (string[])["none", nameof(EnergyPopup)])
        {
            game.Tap("EnergyPanel");
            game.RunFor(1);
            Assert.Equal(popup, game.PopupName);
            game.Player.CompleteTutorialStep(35);
        }
    }

    [Fact]
    public void The_first_refill_is_free_at_any_spawner_and_only_once()
    {
        using var game = new School().Enrol(12, 40);
        // A lesson that ended with the current customer count means that nobody was served since,
        // so no other topic may start. The free refill has to work without its lesson.
        game.Player.LastLesson = new() { Topic = 20, CustomersServed = game.Player.BoardTask.TotalCompletedTaskCount };
        var gems = game.User.Gem;
        // The first pass expects the free label and unchanged gems, the second a price and fewer
        // gems than at the beginning, although the spawner is of the same kind.
        foreach (var paid in (bool[])[false, true])
        {
            game.TapOn(game.PutItem("150_6 empty", 2, 5));
            game.RunFor(0.5f);
            Assert.Equal(
                !paid,
                HeadlessEngine.FindVisibleNode("RechargeWithGemsButtonView")!.GetComponent<GemPriceButton>()!.FreeText.Node.Active
            );
            game.Tap("RechargeWithGemsButtonView");
            game.RunFor(1);
            Assert.Equal((0, paid), (game.Lesson, game.User.Gem < gems));
        }
    }

    [Fact]
    public void The_chargers_lesson_is_over_once_the_spawner_has_filled_up_by_itself()
    {
        using var game = new School().Enrol(12, 56, 57);
        // With a capacity of 1 the two taps are enough to empty the spawner, which makes the
        // lesson due.
        game.FindItem(3, 3)!.Entity.CurrentCapacity = 1;
        game.TapOn(game.FindItem(3, 3)!);
        game.TapOn(game.FindItem(3, 3)!);
        game.Pupil.PlayUntilStep(56);
        game.RunFor(0.5f);
        // Moving the clock refills the spawner while the lesson is running, so the thing it wants
        // to explain is no longer needed.
        game.ShiftClock(1000);
        game.RunUntil(() => game.Lesson == 0);
        game.RunFor(1);

        Assert.True(game.Player.IsTutorialStepCompleted(57));
        // A lesson that ends by itself must also give the board back: no item may stay locked, or
        // the player would be stuck without a hint.
        Assert.All(game.Board.Items, item =>
            Assert.Equal(DraggableItem.InteractionStatus.ACTIVE, item.DraggableItem.CurrentInteractionStatus)
        );
        Assert.Equal("none", game.PopupName);
    }

    [Fact]
    public void TheChargersLessonIsGivenOnASpawnerThatSheTaps()
    {
        using var game = new School().Enrol(12, 56, 57);
        game.PutItem("50_6 empty", 2, 5);
        // The same merge is done before and after the bag arrives, so the bag is the only new
        // thing that can bring the lesson.
        MergeSomething();
        Assert.Equal(0, game.Lesson);

        var bag = game.PutItem("10_5 empty", 3, 5);
        MergeSomething();
        game.Pupil.PlayUntilStep(57);
        game.RunFor(1);
        Assert.Same(bag.Node, game.Guide.Hand.Target);

        void MergeSomething()
        {
            game.PutItem("11_1", 4, 5);
            game.PutItem("11_1", 5, 5);
            game.Drag("4,5", "5,5");
            game.RunFor(2);
        }
    }

    [Fact]
    public void A_booster_can_be_used_for_nothing_before_its_lesson_has_come()
    {
        using var game = new School().Enrol(9, 47, 48);
        var scissors = BoosterButtonStep.FindBoosterButton(BoosterType.Axe);
        // None in stock, so using the scissors has to be either paid or given. The gems at the end
        // tell which.
        scissors.BoosterEntity!.BoosterCount = 0;
        // Something else was explained just now.
        game.Player.LastLesson = new() { Topic = 20, CustomersServed = game.Player.BoardTask.TotalCompletedTaskCount };
        game.PutItem("22_3", 2, 5);
        game.RunFor(1);
        // The lesson is held back by LastLesson, yet the lock is already gone: unlocking does not
        // wait for the explanation.
        Assert.Equal((0, false), (game.Lesson, scissors.LockIcon.Active));

        game.Tap(Camera.WorldToScreen(scissors.Node.WorldRect.Center));
        game.RunFor(1);
        game.Tap("2,5");
        game.RunFor(3);

        // The cut turned the level 3 item into level 2. Step 48 counts as completed because she
        // has done by herself what it teaches.
        Assert.Contains(game.Board.Items, item => item.Entity is { SetID: 22, Level: 2 });
        Assert.True(game.Player.IsTutorialStepCompleted(48));
        Assert.Equal(50, game.User.Gem);
    }

    [Fact]
    public void NoLessonTakesWhatACustomerWaitsFor()
    {
        using var game = new School().Enrol(9);
        // First every task asks for another item, so that the one goal set next, a single 22_3, is
        // the only demand for it.
        game.Tasks.ActiveTasks.ForEach(task => task.SetGoals([new(12, 3, 1)]));
        game.Tasks.ActiveTasks[0].SetGoals([new(22, 3, 1)]);
        var wanted = game.PutItem("22_3", 2, 5);
        Assert.True(TutorialStepBase.IsNeededByTaskOrMachine(wanted));
        // A second equal item makes the first one spare. With one piece wanted and two on the
        // board, a lesson may use it.
        game.PutItem("22_3", 3, 5);
        Assert.False(TutorialStepBase.IsNeededByTaskOrMachine(wanted));
    }

    [Fact]
    public void WhoLeftALessonIsNotAskedAgainBeforeHerNextVisit()
    {
        using var game = new School().Enrol(7, 97);
        game.PutItem("85_1", 2, 2);
        game.RunUntil(() => game.Lesson == 97);
        game.RunFor(1);
        game.PressKey(Key.Escape);
        // A customer is served after the lesson was left, so the rule that topics wait for a
        // customer cannot be what keeps it away.
        game.Supply(game.Cards[0]);
        game.RunFor(1);
        game.Tap("DoneButton");
        // Looks at 0, 1 and so on up to 7 seconds, as the loop lets a second pass after every
        // check.
        for (var second = 0; second < 8; second++, game.RunFor(1))
            Assert.Equal(0, game.Lesson);

        game.Tap("HomeButton");
        game.RunUntil(() => game.ScreenName == "home" && game.AcceptsInput);
        game.GoToBoard();
        game.RunUntil(() => game.Lesson == 97);
    }

    [Fact]
    public void The_next_topic_waits_for_a_customer()
    {
        using var game = new School().Enrol(7, 45, 46, 97);
        game.PutItem("85_1", 2, 2);
        game.Pupil.FollowTutorial();
        // Makes topic 45 due right after 97 has ended. Following the tutorial again must not reach
        // it, since no customer came in between.
        game.PutItem("11_4 bubbled", 3, 5);
        game.Pupil.FollowTutorial();
        Assert.Equal([97], game.Pupil.SeenSteps);

        game.Supply(game.Cards[0]);
        game.RunFor(1);
        game.Tap("DoneButton");
        game.RunUntil(() => game.Lesson == 45);
        // The lesson starts after the served customer has left, not while her finished card is
        // still in the row.
        Assert.DoesNotContain(game.Cards, card => card.IsCompleted);
    }

    /// <summary>On the first day a customer between two topics is enough.</summary>
    [Fact]
    public void Between_two_topics_comes_a_customer_and_later_on_a_pause_too()
    {
        using var game = new School().Enrol(9);
        // On day 0 an hour without a customer is not enough, but one customer is, with no pause at
        // all. On day 2 one customer and 4 minutes are too little, 5 minutes suffice, and 5
        // minutes without a customer do not.
        Assert.Equal(
            [false, true, false, true, false],
            [MayGoOn(0, 0, 60), MayGoOn(0, 1, 0), MayGoOn(2, 1, 4), MayGoOn(2, 1, 5), MayGoOn(2, 0, 5)]
        );
        // The topic that was taught last may go on at once, without customer or pause, so its
        // later steps are not held up.
        Assert.True(MayGoOn(2, 0, 0, TutorialStepId.Scissors));

        // Moves the past instead of the present: install date and end of the last lesson are set
        // back from now, and the served count is lowered by the customers wanted. One minute is
        // 60,000 milliseconds.
        bool MayGoOn(int days, int customers, int minutes, TutorialStepId topic = TutorialStepId.Bubble)
        {
            var now = DateUtils.GetCurrentMilliseconds();
            game.Player.InstallDate = now - days * DateUtils.OneDayInMilliSeconds;
            game.Player.LastLesson = new()
            {
                Topic = (int)TutorialStepId.Scissors,
                CustomersServed = game.Player.BoardTask.TotalCompletedTaskCount - customers,
                EndedAt = now - minutes * 60_000,
            };
            return TutorialController.Instance.CanStartTopic(topic);
        }
    }

    [Fact]
    public void AMachineThatItsLessonStillNeedsStaysOutOfTheBagWithoutAWord()
    {
        using var game = new School().Enrol(9, 105);
        var machine = game.PutItem("95_1", 3, 5);
        game.RunFor(0.5f);
        game.Drag("3,5", "InventoryButton");
        game.RunFor(0.3f);
        Assert.Empty(Node.Root.GetComponentsInChildren<WarningText>(activeOnly: true));
        game.RunFor(1);
        Assert.Same(machine, game.FindItem(3, 5));

        // Completing the step is the only change before the same drag is repeated, which shows
        // that the open lesson was what kept the machine on the board.
        game.Player.CompleteTutorialStep(105);
        game.Drag("3,5", "InventoryButton");
        game.RunFor(1);
        Assert.Null(game.FindItem(3, 5));
    }

    /// <summary>Its next lesson may be long in coming: it waits for two tokens on the board.</summary>
    [Fact]
    public void WhoHasWokenTheVendingMachineAloneCanPutASleepingOneIntoTheBag()
    {
        using var game = new School().Enrol(9, 98, 99, 100, 101, 102, 103, 104, 105);
        game.PutItem("95_1", 2, 5);
        game.PutItem("91_1", 4, 5);
        // Dragging the token onto the first machine wakes it before any lesson has asked for it,
        // so steps 98 to 100 are passed over and teaching starts at 101.
        game.Drag("4,5", "2,5");
        game.PutItem("95_1", 3, 5);
        game.Pupil.FollowTutorial();
        Assert.Equal([101, 102], game.Pupil.SeenSteps);
        // Step 105 is still open here, as in the test above, yet the second machine may go,
        // because another one is already awake.
        game.Drag("3,5", "InventoryButton");
        game.RunFor(1);
        Assert.Null(game.FindItem(3, 5));
    }

    [Fact]
    public void Who_has_the_chest_selected_is_shown_how_to_unlock_it_as_soon_as_another_has_opened()
    {
        using var game = new School().Enrol(5, 79, 80, 81);
        // As long as this chest is being unlocked, selecting the other one brings no lesson.
        game.PutItem("111_1 charging", 2, 5);
        game.TapOn(game.PutItem("112_1", 3, 5));
        game.RunFor(1);
        Assert.Equal(0, game.Lesson);

        game.ShiftClock(86400);
        // Waits for any lesson and not for 80, so that a detour through step 79 would fail the
        // next line instead of passing unnoticed.
        game.RunUntil(() => game.Lesson != 0);
        Assert.Equal(80, game.Lesson);
        game.Tap("StartUnlockingButton");
        game.RunUntil(() => game.Lesson == 81);
    }
}
