/*
 * Plays levels in a headless game and checks the strip of task cards: order and position, what a
 * card shows about its items, the hint at the done button, short tasks, recovery from failures,
 * and scrolling. A test starts a level, puts items on the board or taps, lets frames or seconds
 * run, and then compares cards, saved tasks or reports. The waits between an action and its
 * assertion matter, because the strip reacts while the game runs. The last tests need no level:
 * they hand a task to a small race event and read the points it got.
 */
using static Tests.ItemCodes;

namespace Tests.TasksTests;

public class TaskStripTests
{
    [Fact]
    public void CardOfATaskThatCanBeCompletedMovesToTheFrontAsSoonAsTheStripIsUnlocked()
    {
        using var game = new HeadlessGame().StartAtBeginningOfLevel(3);
        // A card that needs a single item is enough to make its task ready, and taking the last
        // such card makes the later move to the front visible.
        var lastCard = game.TaskCards.Last(card => card.CustomerTask.SplitIntoSingleItemGoals().Count == 1);
        var cardsBefore = game.TaskCards;
        // The task becomes ready while the strip is locked, so the order must stay as it was.
        // Disposing the lock at the end of the block allows the strip to sort its cards.
        using (game.TaskStrip.Scrolling.Lock())
        {
            game.PutTaskItemsOnBoard(lastCard);
            Assert.Equal(cardsBefore, game.TaskCards);
        }
        // Three frames, rather than a wait for an idle strip, check that the move follows the
        // unlocking at once.
        game.RunFrames(3);

        Assert.Same(lastCard, game.TaskCards[0]);
        // The list could be sorted while the nodes still stand in their old places, so the
        // position is checked separately.
        var leftmostCard = game.TaskCards.MinBy(card => card.Node.Position.X);
        Assert.Same(lastCard, leftmostCard);
    }

    [Fact]
    public void TaskCardsStandSideBySideAndShowWhichItemsAreReadyAfterEachAction()
    {
        using var game = new HeadlessGame();
        // The restart check below reads game.AnalyticsReportJournal, so the journal has to be
        // started before that check runs.
        game.StartAnalyticsReportJournal();
        game.StartAtBeginningOfLevel(3);
        // The empty action puts the untouched starting state through the same assertions as the
        // later ones.
        CheckCardsAfter("the start", () => { });
        CheckCardsAfter("finding the items for a task", () =>
            game.PutTaskItemsOnBoard(game.TaskCards.Last(card => card.CustomerTask.SplitIntoSingleItemGoals().Count == 1))
        );
        // Items of the makeup bag set stay on the board. Cards that were ready through other items
        // have to drop their check marks, frame and done button again.
        CheckCardsAfter("losing all items", () => game.Board.Placer.RemoveItemsWhere(item => item.Entity.SetID != MakeupBagSetId));
        CheckCardsAfter("a restart", RestartAndCheckThatTasksAreReportedAgain);
        // Completing the second card opens a gap between neighbours, which the side-by-side check
        // then expects to be closed.
        CheckCardsAfter("completing a task", () => game.CompleteTask(game.TaskCards[1]));
        CheckCardsAfter("leaving the board", () => game.Tap("HomeButton"));
        CheckCardsAfter("a pause", () => game.MinimizeWindowFor(60));

        // Runs the action, waits until the strip is idle and adds three seconds, so that the
        // assertions see cards at rest. The actions build on each other, since they share one
        // game.
        void CheckCardsAfter(string actionName, Action action)
        {
            action();
            game.WaitForIdleTaskStrip();
            game.RunFor(3);
            var cards = game.TaskCards;
            // OrderBy is stable, so this holds exactly if no card has a lower sort order than the
            // one before it. Cards with equal values pass.
            Assert.Equal(cards.OrderBy(card => card.GetSortOrder()), cards);
            Assert.Equal(cards.OrderBy(card => card.Node.Position.X), cards);
            // Zipping the list with itself shifted by one gives each pair of neighbours: three
            // cards give (0, 1) and (1, 2). The right edge of one must meet the left edge of the
            // next within 0.01.
            foreach (var (left, right) in cards.Zip(cards.Skip(1)))
                Assert.Equal(left.Node.WorldRect.Max.X, right.Node.WorldRect.Min.X, 0.01f);
            foreach (var card in cards)
            {
                AssertCardShowsIfTaskCanBeCompleted(card, actionName);
                AssertAnimationsHaveResetCard(card);
                AssertCardMarksItemsOnBoard(card);
            }
        }

        void RestartAndCheckThatTasksAreReportedAgain()
        {
            // The numbers are copied to a list of their own, which the restart cannot change.
            var before = game.TaskCards.ConvertAll(card => card.CustomerTask.TaskNo);
            // The result is dropped on purpose: the call moves the journal's starting point, so
            // that the next call returns only what is reported from here on.
            game.AnalyticsReportJournal!.GetReportsSinceLastCall();
            game.Restart();
            game.WaitForIdleTaskStrip();
            Assert.Equal(before, game.TaskCards.Select(card => card.CustomerTask.TaskNo));
            // One report is expected for each card. A task with number 7 has to appear as "static
            // initial_load static_7".
            Assert.Equal(
                before.Order().Select(task => $"static initial_load static_{task}"),
                game.AnalyticsReportJournal.GetReportsSinceLastCall("item_task_shown")
                    .Select(shown => $"{shown["task_source"]} {shown["task_trigger"]} {shown["task_id"]}")
                    .Order()
            );
        }

        void AssertCardShowsIfTaskCanBeCompleted(TaskCardController card, string actionName)
        {
            var canBeCompleted = card.CustomerTask.CanBeCompleted(game.Board.PlayerSave);
            var expectedAnimation = canBeCompleted ? "HAPPY_ANIM" : "IDLE_ANIM";
            // The action name stands on both sides, so it never decides the result, but a failure
            // shows after which action it happened. Without a playback the clip name is empty and
            // the comparison fails instead of throwing.
            Assert.Equal(
                $"{expectedAnimation} after {actionName}",
                $"{card.Customer.CharacterFigure.GetPlayback()?.ClipName} after {actionName}"
            );
            Assert.Equal(canBeCompleted, card.Customer.TaskReadyParticles.Node.Active);
            Assert.Equal(canBeCompleted, card.DoneButtonNode.Active);
            Assert.Equal(canBeCompleted, card.TaskReadyFrame.Active);
        }

        void AssertCardMarksItemsOnBoard(TaskCardController card)
        {
            // Goals and views are paired by index, so the views have to stand in the order of the
            // single-item goals.
            foreach (var (goal, view) in card.CustomerTask.SplitIntoSingleItemGoals().Zip(card.Goals.Views))
            {
                // One accessible item is enough for a check mark, even if the whole task still
                // lacks others.
                var isOnBoard = game.Board.PlayerSave.GetAccessibleBoardItemCount(goal.ItemLevel, goal.ItemSet) > 0;
                Assert.Equal(isOnBoard, view.CheckMark.Active);
                Assert.Equal(isOnBoard, view.BackgroundOfSatisfiedGoal.Active);
                Assert.True(view.Button.Interactable);
                // The icon is ruled out only for items on the board. For a missing item both
                // states pass.
                Assert.False(isOnBoard && view.HotSalesIcon.Active);
            }
        }
    }

    /// <summary>
    /// Checks the values that a card has at rest: no offset, a scale of one and a visible rewards
    /// panel. An animation that ended without resetting the card would show up here.
    /// </summary>
    private static void AssertAnimationsHaveResetCard(TaskCardController card)
    {
        Assert.Equal(Vector2.Zero, card.GoalsPanelImage.Node.AnchoredPosition);
        Assert.Equal(Vector2.One, card.GoalsPanelImage.Node.Scale);
        Assert.Equal(Vector2.Zero, card.VisibleContent!.AnchoredPosition);
        Assert.True(card.RewardsPanel.Node.Active);
        Assert.Equal(Vector2.One, card.RewardsPanel.Node.Scale);
    }

    [Fact]
    public void CardShowsThatItsItemIsInTheInventory()
    {
        using var game = new HeadlessGame().StartAtBeginningOfLevel(3);
        var card = game.TaskCards[0];
        const int Level = 6;
        // The goal is replaced by one item of a known level, so the test can add exactly the item
        // that the card asks for.
        card.CustomerTask.SetGoals([new(MakeupSetId, Level, 1)]);
        var inventory = game.Board.SavedBoard.Inventory;

        inventory.AddToInventory(ItemEntityFactory.Create(new(MakeupSetId, Level), ItemOriginHistoryEntity.CreateEmpty()));
        AssertInventoryIconShown(true);

        inventory.RemoveItemsOfSet(MakeupSetId);
        AssertInventoryIconShown(false);

        // Gives the card half a second to react. The check mark must stay off in both cases,
        // because an item in the inventory does not count as one on the board.
        void AssertInventoryIconShown(bool isIconExpected)
        {
            game.RunFor(0.5f);
            Assert.Equal(isIconExpected, card.Goals.Views[0].InventoryIcon.Active);
            Assert.False(card.Goals.Views[0].CheckMark.Active);
        }
    }

    /// <summary>The customers of special and timed tasks are only reserved while there is such a task.</summary>
    [Fact]
    public void EachTaskHasTheSameCustomerBeforeAndAfterARestart()
    {
        using var game = new HeadlessGame().StartAtBeginningOfLevel(4);
        var customerCount = game.TaskStrip.TaskCardPool.CustomerFigureData.BoardTaskAnimationIndexMapping.Count;
        // One round for each customer lets the task numbers run past the customer count, so the
        // sequence has to begin again.
        for (int round = 0; round < customerCount; round++)
        {
            // Restarts in rounds 3, 7, 11 and so on, which mixes freshly loaded cards with cards
            // that appeared during play.
            if (round % 4 == 3)
                game.Restart();
            // Both a restart and the completion at the end of the previous round leave the strip
            // busy, so the cards are read only when it is idle.
            game.WaitForIdleTaskStrip();
            // Customers count from 1 and repeat. With 10 customers, task 10 gets (10 - 1) % 10 + 1
            // = 10, and task 11 gets (11 - 1) % 10 + 1 = 1.
            foreach (var card in game.TaskCards)
                Assert.Equal((card.CustomerTask.TaskNo - 1) % customerCount + 1, card.Customer.CharacterIndex);
            game.CompleteTask(game.TaskCards[0]);
        }
    }

    [Fact]
    public void DeliveredItemNoLongerMarksOtherTasksAsReady()
    {
        using var game = new HeadlessGame().StartAtBeginningOfLevel(3);
        var (first, second) = (game.TaskCards[0], game.TaskCards[1]);
        // Both tasks ask for the same single item, so that one item on the board makes both ready.
        foreach (var card in (TaskCardController[])[first, second])
            card.CustomerTask.SetGoals([new(MakeupSetId, 3, 1)]);
        game.PutTaskItemsOnBoard(first);
        Assert.True(second.AreGoalsSatisfied);

        game.TapDoneButton(first);
        // Two frames are enough for the second card to notice the loss, long before the strip is
        // idle again.
        game.RunFrames(2);

        Assert.False(second.AreGoalsSatisfied);
        // With another item, the second task can still be completed.
        game.WaitForIdleTaskStrip();
        game.CompleteTask(second);
    }

    [Fact]
    public void ACardShowsInTheSameFrameWhetherTheItemCanBeUsedWhateverHasChangedIt()
    {
        using var game = new HeadlessGame().StartAtBeginningOfLevel(3);
        var card = game.TaskCards[0];
        game.PutTaskItemsOnBoard(card);
        // The test changes the entity itself and tells neither the board nor the card, so the card
        // has to find out on its own.
        var item = game.Board.Items.First(item => card.CustomerTask.RequiresItem(item.Entity)).Entity;
        // Jelly comes first, because the card starts out ready: the first pass checks the loss of
        // readiness, and the second its return.
        foreach (bool isInJelly in (bool[])[true, false])
        {
            item.IsJelly = isInJelly;
            game.RunFrames(1);
            Assert.Equal(!isInJelly, card.AreGoalsSatisfied);
        }
    }

    [Fact]
    public void HandPointsAtTheDoneButtonTwoSecondsAfterATapElsewhere()
    {
        using var game = new HeadlessGame().StartAtBeginningOfLevel(2);
        var card = game.TaskCards[0];
        game.PutTaskItemsOnBoard(card);

        var awayFromDoneButton = new Vector2(560, 2400);
        // Pressing and releasing away from the button counts as a tap, after which the hand has to
        // wait.
        game.PressPointer(awayFromDoneButton);
        game.ReleasePointer();
        // The hand appears after two seconds.
        Assert.Equal(new(card, ShouldShowPointingHand: false, IsPointingHandDelayed: true), UpdateDoneButtonHint(game, 1.5f));
        // The handler has now been given 1.5 + 0.6 = 2.1 seconds since the tap, just over the
        // delay of two.
        Assert.Equal(new(card, ShouldShowPointingHand: true, IsPointingHandDelayed: false), UpdateDoneButtonHint(game, 0.6f));
        // Without another tap the hand has to stay, so after more play even a tiny time step must
        // find it shown.
        game.RunFor(2.1f);
        Assert.True(UpdateDoneButtonHint(game, 0.01f).ShouldShowPointingHand);
    }

    [Fact]
    public void HandPointsAtTheDoneButtonOfTheNextTaskAfterTheFirstIsCompleted()
    {
        using var game = new HeadlessGame().StartAtBeginningOfLevel(2);
        var card = game.TaskCards[0];
        game.PutTaskItemsOnBoard(card);
        Assert.Same(card, UpdateDoneButtonHint(game, 0.01f).TaskCard);

        game.CompleteTask(card);
        // Read only after the completion, when another card has taken the first place.
        var nextCard = game.TaskCards[0];
        game.PutTaskItemsOnBoard(nextCard);
        // This call only ends the hint for the previous customer.
        UpdateDoneButtonHint(game, 0.01f);
        Assert.Same(nextCard, UpdateDoneButtonHint(game, 0.01f).TaskCard);
    }

    [Fact]
    public void HandPointsAtNoDoneButtonIfNoTaskCanBeCompleted()
    {
        using var game = new HeadlessGame().StartAtBeginningOfLevel(2);
        // The long time step rules out that the hint is missing merely because of its delay.
        Assert.Equal(NoHint, UpdateDoneButtonHint(game, SecondsLongerThanHintDelay));
    }

    [Fact]
    public void HandPointsAtDoneButtonsOnlyBelowLevelThree()
    {
        using var game = new HeadlessGame().StartAtBeginningOfLevel(2);
        game.PutTaskItemsOnBoard(game.TaskCards[0]);
        // The same board does give a hint at level 2, so the level alone explains the change
        // below.
        Assert.NotEqual(NoHint, UpdateDoneButtonHint(game, SecondsLongerThanHintDelay));

        game.User.Level = 3;
        Assert.Equal(NoHint, UpdateDoneButtonHint(game, SecondsLongerThanHintDelay));
    }

    /// <summary>
    /// Well above the two seconds that the hand waits after a tap.
    /// </summary>
    private const float SecondsLongerThanHintDelay = 5;

    /// <summary>
    /// The handler returns the default value if there is no button to point at.
    /// </summary>
    private static DoneButtonHintHandler.DoneButtonHint NoHint => default;

    /// <summary>
    /// Calls the handler directly with a chosen time step, so that a test can pass through the
    /// delay without running frames. The handler keeps the hint between calls, so the order of
    /// calls matters.
    /// </summary>
    private static DoneButtonHintHandler.DoneButtonHint UpdateDoneButtonHint(HeadlessGame game, float elapsedSeconds) =>
        TutorialController.Instance.Hints.DoneButtonHintHandler.UpdateHint(game.TaskCards, game.Board.PlayerSave, elapsedSeconds);

    [Fact]
    public void ShortTaskGrantsCoinsWithoutCountingAsAStepOfTheTaskList()
    {
        using var game = new HeadlessGame().StartAtBeginningOfLevel(3);
        var (coinsBefore, lastTaskBefore) = (game.User.Coin, game.SavedTasks.GetHighestCompletedTaskNumber());

        int reward = CompleteShortTaskAndGetCoins(game);

        Assert.Equal(coinsBefore + reward, game.User.Coin);
        // A short task must not raise the highest completed number, from which the progress in the
        // task list is read.
        Assert.Equal(lastTaskBefore, game.SavedTasks.GetHighestCompletedTaskNumber());
        // With the short task gone, the strip must hold as many cards as the board allows, so no
        // regular task has lost its place.
        Assert.Equal(game.Board.BoardData.MaxActiveTaskCount, game.TaskCards.Count);
    }

    [Fact]
    public void ACompletedShortTaskIsCountedForTheDayAndReported()
    {
        // The level starts in a separate step, so that the journal is already recording by then.
        using var game = new HeadlessGame();
        var reports = game.StartAnalyticsReportJournal();
        game.StartAtBeginningOfLevel(3);

        CompleteShortTaskAndGetCoins(game);

        Assert.Equal(1, game.SavedTasks.DailyShortTaskCount);
        // Reports call short tasks dynamic.
        Assert.Equal("dynamic", Assert.Single(reports.GetReportsSinceLastCall("item_task_done"))["task_type"]);
    }

    [Fact]
    public void AnotherShortTaskMayFollowACompletedOne()
    {
        using var game = new HeadlessGame().StartAtBeginningOfLevel(3);
        CompleteShortTaskAndGetCoins(game);
        Assert.False(game.TaskStrip.CustomerTaskController.ShortTasks.AreBlocked);
    }

    /// <summary>
    /// Adds a short task directly instead of waiting for the game to offer one, and completes it.
    /// The reward is read before the completion, while the card still belongs to the task. The last
    /// second gives coins and counters time to settle.
    /// </summary>
    private static int CompleteShortTaskAndGetCoins(HeadlessGame game)
    {
        game.TaskStrip.CustomerTaskController.ShortTasks.AddTaskForItemsOnBoard(BalanceConfig.GetActiveBalanceValues().BoardTasksConfig);
        game.RunFor(1);
        var card = game.FindTaskCard(BoardTaskType.Short)!;
        int reward = card.CustomerTask.CoinReward;
        game.CompleteTask(card);
        game.RunFor(1);
        return reward;
    }

    [Fact]
    public void TaskStripStaysUsableAfterAnExceptionDuringACompletion()
    {
        using var game = new HeadlessGame().StartAtBeginningOfLevel(3);
        var card = game.TaskCards[0];
        game.PutTaskItemsOnBoard(card);
        // The next task is searched in this list.
        var taskList = game.Board.Session.DesignedTasks.TaskList;
        // The search for the next task fails on the null entry, so the exception strikes in the
        // middle of the completion.
        taskList.Add(null!);

        // The headless game passes on exceptions from the game as its own type, so the cause is
        // recognised by its name in the message.
        Assert.Contains(nameof(NullReferenceException), Assert.Throws<HeadlessGameException>(() => game.TapDoneButton(card)).Message);
        taskList.Remove(null!);
        game.WaitForIdleTaskStrip();

        // Strip and save must agree again after the interruption, and a further completion has to
        // work.
        Assert.Equal(game.SavedTasks.ActiveTasks.Count, game.TaskCards.Count);
        game.CompleteTask(game.TaskCards[0]);
    }

    /// <summary>The coins of the first task are enough for a makeover, whose icon then moves the cards.</summary>
    [Fact]
    public void NextDoneButtonDoesNotMoveBeforeTheCompletedCardIsGone()
    {
        using var game = new HeadlessGame().StartAtBeginningOfLevel(3);
        // Won items would take the space of the makeover's icon.
        game.CallCheat("ResetRewardsArea");
        var (first, second) = (game.TaskCards[0], game.TaskCards[1]);
        // Both tasks have to be ready, because the test follows the done button of the second
        // while the first is completed.
        game.PutTaskItemsOnBoard(second);
        game.PutTaskItemsOnBoard(first);
        var area = Node.Root.GetComponentInChildren<RewardsAreaAndMakeoverIcon>()!;
        var priceOfMakeover = game.Board.BoardData.MakeoverData!.GetActiveTasks(game.Board.PlayerSave.Meta).Min(task => task.CoinAmount);
        // One coin short of the cheapest makeover: at a price of 50 the player starts with 49, so
        // the icon is hidden and the task's coins bring it within reach.
        var coinsBeforeTask = priceOfMakeover - 1;
        // ChangeCoins takes a difference. To get from 120 coins to 49, it is called with 49 - 120
        // = -71.
        game.User.ChangeCoins(coinsBeforeTask - game.User.Coin);
        game.RunFor(1);
        Assert.False(area.IsMakeoverIconVisible);

        var place = second.DoneButton.Node.WorldPosition;
        game.TapDoneButton(first);
        // Compares the position frame by frame until the completed card has faded out or is no
        // longer marked as completed.
        while (first.IsCompleted && first.CardContentGroup.Alpha > 0)
        {
            Assert.Equal(place, second.DoneButton.Node.WorldPosition);
            game.RunFrames();
        }
        game.WaitForIdleTaskStrip();
        // The icon waits until the player rests.
        game.RunFor(4);
        Assert.True(area.IsMakeoverIconVisible);
    }

    [Fact]
    public void TaskStripContinuesIfTheAnimationOfACompletedCardIsKilled()
    {
        using var game = new HeadlessGame().StartAtBeginningOfLevel(3);
        var card = game.TaskCards[0];
        game.PutTaskItemsOnBoard(card);
        game.TapDoneButton(card);
        // The mask shows that the customer is leaving, so the animation is under way when it is
        // interrupted.
        game.RunUntil(() => card.MaskOfLeavingCharacter.Enabled);

        // The strip has to become idle even though these tweens never finish.
        card.GoalsPanelImage.Node.KillTweens();
        game.WaitForIdleTaskStrip();

        Assert.Equal(game.SavedTasks.ActiveTasks.Count, game.TaskCards.Count);
        game.CompleteTask(game.TaskCards[0]);
    }

    [Fact]
    public void TaskStripScrollsBackWhenAllTemporaryScrollsHaveEnded()
    {
        using var game = new HeadlessGame().StartAtBeginningOfLevel(3);
        var strip = game.TaskStrip;
        var (lastCard, start) = (game.TaskCards[^1].Node, strip.ScrollView.ScrollOffset);

        // Two locks on the same card: each needs its own unlock before the strip may scroll back.
        strip.Scrolling.ScrollToEntryAndLock(lastCard);
        strip.Scrolling.ScrollToEntryAndLock(lastCard);
        game.RunFor(0.5f);
        strip.Scrolling.UnlockAndScrollBack();
        // The same time is enough for scrolling back further below, so a strip that has not
        // returned by now is held by the second lock.
        game.RunFor(1.5f);
        Assert.NotEqual(start, strip.ScrollView.ScrollOffset);
        Assert.False(strip.IsTaskStripIdle);

        strip.Scrolling.UnlockAndScrollBack();
        game.RunFor(1.5f);
        Assert.Equal(start, strip.ScrollView.ScrollOffset);
        Assert.True(strip.IsTaskStripIdle);
    }

    [Fact]
    public void TaskStripDoesNotScrollBackAfterATemporaryScrollIfAPermanentOneFollowed()
    {
        using var game = new HeadlessGame().StartAtBeginningOfLevel(3);
        var strip = game.TaskStrip;
        var (lastCard, start) = (game.TaskCards[^1].Node, strip.ScrollView.ScrollOffset);

        strip.Scrolling.ScrollToEntryAndLock(lastCard);
        // This scroll is permanent.
        strip.ScrollToEntry(lastCard);
        // Ends the temporary scroll, but must leave the later permanent one in place.
        strip.Scrolling.UnlockAndScrollBack();
        game.RunFor(1.5f);
        Assert.NotEqual(start, strip.ScrollView.ScrollOffset);
    }

    [Fact]
    public void TaskStripShowsTheFirstCardWhenTheBoardOpensAgain()
    {
        using var game = new HeadlessGame().StartAtBeginningOfLevel(3);
        var strip = game.TaskStrip;
        var start = strip.ScrollView.ScrollOffset;
        strip.ScrollToEntry(game.TaskCards[^1].Node);
        game.RunFor(1.5f);
        // Makes sure that the strip has left its start, or the final comparison would prove
        // nothing.
        Assert.NotEqual(start, strip.ScrollView.ScrollOffset);

        // The condition never holds, so it cannot end the way home early.
        game.GoHomeAndClosePopupsUntil(() => false);
        game.Tap("PlayButton");
        game.WaitForIdleTaskStrip();
        Assert.Equal(start, strip.ScrollView.ScrollOffset);
    }

    /// <summary>The race grants 1 point for up to 10 coins, 2 for up to 30 and 3 for more.</summary>
    [Theory]
    [InlineData(5, 1)]
    [InlineData(30, 2)]
    [InlineData(100, 3)]
    public void ActiveEventAddsPointsToATaskByItsCoins(int coins, int expectedPoints) =>
        Assert.Equal(
            expectedPoints,
            AddRacePointsAndGetTotal(new() { EventState = RecurringEventState.Active, GrantsPointsForTasks = true }, coins)
        );

    [Fact]
    public void ActiveEventAddsNoPointsToATaskThatAlreadyHasSome()
    {
        const int PointsBefore = 2;
        var race = new TestRaceEvent { EventState = RecurringEventState.Active, GrantsPointsForTasks = true };
        // 100 coins would bring 3 points, so a total of 2 shows that the existing points were
        // neither raised nor replaced.
        Assert.Equal(PointsBefore, AddRacePointsAndGetTotal(race, coinReward: 100, PointsBefore));
    }

    [Theory]
    [InlineData(RecurringEventState.StartTime)]
    [InlineData(RecurringEventState.Finished)]
    public void EventAddsNoPointsToTasksBeforeItsStartAndAfterItsEnd(RecurringEventState state) =>
        Assert.Equal(0, AddRacePointsAndGetTotal(new() { EventState = state, GrantsPointsForTasks = true }, coinReward: 100));

    [Fact]
    public void EventWithoutPointsForTasksAddsNoPointsToTasks() =>
        Assert.Equal(
            0,
            AddRacePointsAndGetTotal(new() { EventState = RecurringEventState.Active, GrantsPointsForTasks = false }, coinReward: 100)
        );

    /// <summary>
    /// Gives the task an entry for the race, even with 0 points, and lets the race fill in what is
    /// missing. AddMissingPointsToTasks is implemented by the interface and not by the class, hence
    /// the cast.
    /// </summary>
    private static int AddRacePointsAndGetTotal(TestRaceEvent race, int coinReward, int pointsBefore = 0)
    {
        using var game = new HeadlessGame();
        var task = new CustomerTask { CoinReward = coinReward, FeatureExtraTaskInfo = new() };
        task.FeatureExtraTaskInfo.AddPoints(race.ID, pointsBefore);
        ((IEventWithTaskPoints)race).AddMissingPointsToTasks([task]);
        // Single also fails if the race adds a second entry instead of using the existing one.
        return task.FeatureExtraTaskInfo.ExtraTaskInfoItems.Single().Point;
    }

    private sealed class TestRaceEvent : IEventWithFlyingTaskPoints
    {
        public int ID => 4;
        /// <summary>
        /// Stays true in all tests, so that they differ only in EventState and
        /// GrantsPointsForTasks.
        /// </summary>
        public bool IsActive => true;

        public RecurringEventState EventState { get; set; }

        public bool GrantsPointsForTasks { get; init; }

        /// <summary>
        /// Pairs of coin limit and points, in rising order. A limit includes its own value, so 30
        /// coins give 2 points, and 100 coins, above the last limit, still give 3.
        /// </summary>
        public IEnumerable<KeyValuePair<int, int>> EventPointsByCoinRewardLimit => [new(10, 1), new(30, 2), new(60, 3)];

        public void OnTaskWithPointsCompleted(CustomerTask task, int points) { }

        public Sprite? GetPointsSprite() => null;

        public Node? GetPointsFlightTarget() => null;

        public void OnPointsLanded(FlyingRewardPiece piece) { }
    }
}
