/*
 * Plays through tasks with a time limit and special tasks in a headless game, from their arrival
 * to their end. Tests of timed tasks start at level 11, wait for the card, and then move the
 * virtual clock or restart to see what stays, ends or comes again. Some replace the task
 * configuration and ask the task factory directly, without a card. Tests of special tasks accept
 * the offer through its icon and popup, complete the task, and check rewards, pictures, reports
 * and the removal of the task's items.
 */
using Newtonsoft.Json.Linq;
using static Tests.ItemCodes;

namespace Tests.TasksTests;

public class TimedAndSpecialTaskTests
{
    /// <summary>
    /// Steps for the virtual clock and for the time that passes during a restart. A day has 24 *
    /// 3600 = 86,400 seconds.
    /// </summary>
    private const int SecondsPerMinute = 60,
        SecondsPerHour = 3600,
        SecondsPerDay = 24 * SecondsPerHour;

    [Fact]
    public void TimedTaskLeavesAfterAnHourAndComesAgainOnlyOnTheNextDay()
    {
        using var game = new HeadlessGame().StartAtBeginningOfLevel(11);
        WaitForTimedTaskCard(game);
        // Moves only the clock. The game notices the end of the task in the frames that run next.
        Device.AdvanceVirtualTime(SecondsPerHour);
        game.RunFor(0.2f);
        Assert.Null(game.FindTaskCard(BoardTaskType.TimeLimited));

        // Only a minute passes here, so the task that has just ended must not be replaced yet.
        game.Restart(SecondsPerMinute);
        game.WaitForIdleTaskStrip();
        // Leaves time for a new task to turn up, so that its absence means something. The save is
        // checked as well as the card was before.
        game.RunFor(2);
        Assert.False(game.SavedTasks.HasActiveTaskOfType(BoardTaskType.TimeLimited));

        game.Restart(SecondsPerDay);
        WaitForTimedTaskCard(game);
    }

    [Fact]
    public void TimedTaskIsStillTheFirstAndEndsAtTheSameTimeAfterARestart()
    {
        using var game = new HeadlessGame().StartAtBeginningOfLevel(11);
        WaitForTimedTaskCard(game);
        // The end is saved as a point in time and not as seconds left, so it must be the same
        // number after the restart.
        long end = game.SavedTasks.TimeLimitedTaskEntity!.TaskEndTime;
        game.Restart(SecondsPerMinute);
        game.WaitForIdleTaskStrip();
        // A card can exist before its content is shown, so the content is checked too.
        Assert.True(game.FindTaskCard(BoardTaskType.TimeLimited)!.ContentNode.Active);
        Assert.Equal(BoardTaskType.TimeLimited, game.TaskCards[0].BoardTaskType);
        Assert.Equal(end, game.SavedTasks.TimeLimitedTaskEntity!.TaskEndTime);
    }

    [Fact]
    public void TimedTaskHasACustomerOfItsOwn()
    {
        using var game = new HeadlessGame().StartAtBeginningOfLevel(11);
        var customer = game.Board.BoardData.TimeLimitedTaskData.TimeLimitedTaskDataUI!;
        Assert.Equal(customer.CharAnimationData, WaitForTimedTaskCard(game).Customer.CharacterFigure.Art);
        // The figure must also be missing among the customers of regular tasks, or two cards could
        // show the same one.
        Assert.DoesNotContain(customer.CharAnimationData, game.TaskStrip.TaskCardPool.CustomerFigureData.BoardTaskAnimations.Values);
    }

    /// <summary>
    /// Checks each goal of the timed task against the item collection: its item may have any state
    /// of discovery except unknown.
    /// </summary>
    [Fact]
    public void ItemGuideShowsTheItemsThatATimedTaskAsksFor()
    {
        using var game = new HeadlessGame().StartAtBeginningOfLevel(11);
        // The item guide shows unknown items as question marks.
        Assert.All(WaitForTimedTaskCard(game).CustomerTask.SplitIntoSingleItemGoals(), goal =>
            Assert.NotEqual(
                DiscoverableItem.Type.Unknown,
                game.Board.Session.ItemCollection!.GetDiscoveryState(new(goal.ItemSet, goal.ItemLevel))
            )
        );
    }

    [Fact]
    public void ItemsForATimedTaskAreHighlightedUntilTheTaskLeaves()
    {
        using var game = new HeadlessGame().StartAtBeginningOfLevel(11);
        game.PutTaskItemsOnBoard(WaitForTimedTaskCard(game));
        game.RunFor(0.5f);
        // Makes sure that there is a highlight at all before the task leaves.
        Assert.Contains(game.Board.Grid.Positions, IsHighlighted);

        // The task runs out while its items still lie on the board, so only the end of the task
        // can remove their highlight.
        Device.AdvanceVirtualTime(SecondsPerHour);
        game.RunFor(0.7f);
        // Other tasks may still have highlighted items.
        Assert.Equal(game.TaskCards.Exists(card => card.AreGoalsSatisfied), game.Board.Grid.Positions.Any(IsHighlighted));

        // The pattern also fails for a cell without a highlight object. Alpha and tree are both
        // checked, because a faded or inactive highlight cannot be seen.
        static bool IsHighlighted(BoardPosition position) =>
            position.Cell.DeliverableItemHighlight is { Alpha: > 0, Node.IsActiveInTree: true };
    }

    [Fact]
    public void DoneButtonOfATimedTaskDoesNotCoverItsCountdown()
    {
        using var game = new HeadlessGame().StartAtBeginningOfLevel(11);
        // The cast gives access to the countdown, which belongs to this kind of card.
        var card = (TimeLimitedTaskCardController)WaitForTimedTaskCard(game);
        game.PutTaskItemsOnBoard(card);
        game.RunFor(0.5f);
        // The button has to be visible, or the check for overlap would say nothing about the real
        // layout.
        Assert.True(card.DoneButtonNode.Active);
        Assert.False(card.Countdown.Node.WorldRect.Overlaps(card.DoneButtonNode.WorldRect));
    }

    [Fact]
    public void OpenTimedTaskStaysButNoOtherComesIfTimedTasksAreSwitchedOff()
    {
        using var game = new HeadlessGame().StartAtBeginningOfLevel(11);
        WaitForTimedTaskCard(game);
        // The built-in configuration is shared, so a copy is changed to keep other tests
        // unaffected.
        var config = (JObject)RemoteFeatures.TimeLimitedTasks.BuiltInJson.DeepClone();
        config["IsActive"] = false;
        // Published before the restart, so that the game loads with the feature switched off while
        // a timed task is still open.
        game.StartFakeOnlineServices().PublishRemoteFeature(RemoteFeatures.TimeLimitedTasks.Key, config);
        game.Restart(SecondsPerMinute);
        game.WaitForIdleTaskStrip();
        Assert.NotNull(game.FindTaskCard(BoardTaskType.TimeLimited));

        // A day later a new timed task would normally be due, so its absence shows that the switch
        // works.
        game.Restart(SecondsPerDay);
        game.WaitForIdleTaskStrip();
        game.RunFor(5);
        Assert.Null(game.FindTaskCard(BoardTaskType.TimeLimited));
    }

    /// <summary>Make-up is worth 20 coins, and hair items 10.</summary>
    [Theory]
    [InlineData(false, HairSetId)]
    [InlineData(true, MakeupSetId)]
    public void RandomTimedTaskPrefersTheMostOrTheLeastValuableItemSets(bool prefersHighValues, int preferredSet)
    {
        // With only one preferred set the result does not depend on chance: it is the set with the
        // highest or the lowest value.
        using var game = StartWithRandomTimedTasks(prefersHighValues, preferredSetCount: 1);
        var goal = CreateTimedTaskAndGetGoal(game);
        Assert.Equal(preferredSet, goal.ItemSet);
        // The previous task, which asked for higher levels, does not come again.
        Assert.Equal(ItemLevelOfNewTimedTasks, goal.ItemLevel);
    }

    [Theory]
    [InlineData(false, HairSetId, MakeupSetId)]
    [InlineData(true, MakeupSetId, HairSetId)]
    public void RandomTimedTaskDoesNotAskForAnItemSetBeforeItsIntroTasks(bool prefersHighValues, int setOfPendingIntroTasks, int otherSet)
    {
        // Without the pending intro tasks, each timed task could ask for either item set.
        using var game = StartWithRandomTimedTasks(prefersHighValues, preferredSetCount: 2);
        // A pending batch of intro tasks marks its sets as not yet introduced, which leaves only
        // the other set to choose from.
        game.SavedTasks.PendingIntroBatches.Add(new() { UnlockedItemSets = [setOfPendingIntroTasks] });
        // If both sets were equally likely, nine tasks in a row would all ask for the right one
        // only once in 2^9 = 512 runs.
        const int EnoughTasksToRuleOutLuck = 9;
        for (var task = 0; task < EnoughTasksToRuleOutLuck; task++)
            Assert.Equal(otherSet, CreateTimedTaskAndGetGoal(game).ItemSet);
    }

    /// <summary>
    /// The two levels differ, so the level of a goal tells whether the previous task came again.
    /// </summary>
    private const int ItemLevelOfPreviousTimedTask = 9,
        ItemLevelOfNewTimedTasks = 1;

    /// <summary>
    /// Clears the saved timed task and lets a new factory create the next one, without a card or a
    /// wait. The tasks expected here have one goal, so the first goal describes the whole task.
    /// </summary>
    private static TaskGoal CreateTimedTaskAndGetGoal(HeadlessGame game)
    {
        game.SavedTasks.TimeLimitedTaskEntity = null;
        var factory = new TimeLimitedTaskFactory(game.Board.BoardData.TimeLimitedTaskData, game.Board.PlayerSave);
        return factory.CreateTask()!.SplitIntoSingleItemGoals()[0];
    }

    /// <param name="prefersHighValues">
    /// True if timed tasks prefer the item sets with the highest values, and false if they prefer those with the lowest.
    /// </param>
    /// <param name="preferredSetCount">The number of preferred item sets. A timed task asks for one of them.</param>
    private static HeadlessGame StartWithRandomTimedTasks(bool prefersHighValues, int preferredSetCount)
    {
        // Not disposed here, because the running game goes to the caller, who has to dispose it.
        var game = new HeadlessGame().StartAtBeginningOfLevel(11);
        var data = game.Board.BoardData.TimeLimitedTaskData;
        // The settings are changed in place in the board data of this game, where the factory
        // reads them later.
        var config = data.TimeLimitedTaskConfig;
        (config.IsRandom, config.IsHighToLow, config.SortedTaskCount) = (true, prefersHighValues, preferredSetCount);
        // The first task below counts as the previous one.
        config.TaskBuckets = [config.TaskBuckets![^1]];
        // The first entry asks for both sets at level 9. As it is not repeated, the choice is left
        // to the two entries at level 1, one for each set, and the set in the result shows which
        // was preferred.
        config.TaskBuckets[0].TaskGoals =
        [
            new() { Goals = [new(MakeupSetId, ItemLevelOfPreviousTimedTask, 1), new(HairSetId, ItemLevelOfPreviousTimedTask, 1)] },
            new() { Goals = [new(MakeupSetId, ItemLevelOfNewTimedTasks, 1)] },
            new() { Goals = [new(HairSetId, ItemLevelOfNewTimedTasks, 1)] },
        ];
        config.ItemCoinRewardings =
        [
            new()
            {
                // If this level counted, hair would be worth more than make-up. The expected
                // results rest on level 5, the level that the active tasks are given below, where
                // hair brings 10 coins and make-up 20.
                ItemSet = HairSetId,
                ItemLevel = 2,
                CoinReward = 90,
            },
            new()
            {
                ItemSet = HairSetId,
                ItemLevel = 5,
                CoinReward = 10,
            },
            new()
            {
                ItemSet = MakeupSetId,
                ItemLevel = 5,
                CoinReward = 20,
            },
        ];
        // Limits the choice to the two sets that have rewards and tasks above.
        data.CalculatedItemSets = [MakeupSetId, HairSetId];
        // All active tasks get the same goals, so that the tasks of the level do not influence
        // which set is chosen.
        game.SavedTasks.ActiveTasks.ForEach(task => task.SetGoals([new(MakeupSetId, 5, 1), new(HairSetId, 5, 1)]));
        return game;
    }

    [Fact]
    public void TimedTaskThatEndsDuringItsCompletionCountsAsCompletedInTime()
    {
        using var game = new HeadlessGame();
        var journal = game.StartAnalyticsReportJournal();
        game.StartAtBeginningOfLevel(11);
        var card = WaitForTimedTaskCard(game);
        var task = card.CustomerTask;
        // Read before the task is completed, so that the rewards can be checked as differences.
        var (coinsBefore, gemsBefore) = (game.User.Coin, game.User.Gem);
        game.PutTaskItemsOnBoard(card);

        game.TapDoneButton(card);
        // The hour passes after the tap and before the completion has ended. The tap has to
        // decide, so the rewards are still due.
        Device.AdvanceVirtualTime(SecondsPerHour);
        game.WaitForIdleTaskStrip();

        Assert.Equal(coinsBefore + task.CoinReward, game.User.Coin);
        Assert.Equal(gemsBefore + task.GemReward, game.User.Gem);
        Assert.Null(game.FindTaskCard(BoardTaskType.TimeLimited));
        // New tasks are always reported with 0 seconds left.
        AssertReportedTimer("time_limited_task_shown", minSecondsLeft: 0, maxSecondsLeft: 0);
        // Allows for the time that the test needs to reach the button: the report may show 3600 -
        // 100 = 3500 to 3599 seconds left. A task that counted as late would show far less.
        const int MaxSecondsUntilDoneButtonWasTapped = 100;
        AssertReportedTimer(
            "time_limited_task_done",
            minSecondsLeft: SecondsPerHour - MaxSecondsUntilDoneButtonWasTapped,
            maxSecondsLeft: SecondsPerHour - 1
        );
        // A further completion shows that the end of the time limit has not left the strip stuck.
        game.CompleteTask(game.TaskCards[0]);

        // The timers are JSON text inside the report, so they are parsed once more. Single demands
        // exactly one report of this name since the last call.
        void AssertReportedTimer(string reportName, int minSecondsLeft, int maxSecondsLeft)
        {
            var timer = JObject.Parse($"{journal.GetReportsSinceLastCall(reportName).Single()["timers"]}");
            Assert.Equal(SecondsPerHour, (int)timer["start"]!);
            Assert.InRange((int)timer["end"]!, minSecondsLeft, maxSecondsLeft);
        }
    }

    /// <summary>
    /// Accepts the special task on offer the way a player does. The icon must already be on the
    /// strip, and it is scrolled into view first, because a tap needs a visible button. When the
    /// method returns, the strip is idle and the new card can be found.
    /// </summary>
    private static void AcceptSpecialTask(HeadlessGame game)
    {
        var icon = game.TaskStrip.Node.GetComponentInChildren<SpecialTaskIcon>()!;
        game.TaskStrip.ScrollToEntry(icon.Node);
        game.RunFor(0.5f);
        game.TapNode(icon.Button.Node);
        var popup = PopupManager.FindPopupInTopLayer<SpecialTaskPopup>()!;
        // The popup has two pages, each with its own continue button press. The wait lets a page
        // settle before the tap.
        for (int page = 0; page < 2; page++)
        {
            game.RunFor(1.2f);
            game.TapNode(popup.ContinueButton.Node);
        }
        game.WaitForIdleTaskStrip();
    }

    [Fact]
    public void NoCustomerLooksLikeTheOneOfASpecialTask()
    {
        const int LevelAtWhichBothAskForItems = 5;
        using var game = new HeadlessGame().StartAtBeginningOfLevel(LevelAtWhichBothAskForItems);
        var figure = game.Board.BoardData.StoryData!.GetSpecialTaskData(1)!.UI.CharAnimationData;
        // Before the offer is accepted, a regular customer wears this figure. Without that, the
        // test could not show that the customer has to change.
        Assert.Contains(figure, GetFiguresByTask().Values);

        AcceptSpecialTask(game);
        var figures = GetFiguresByTask();
        Assert.Contains(figure, figures.Values);
        // The special task now has the figure, so the regular customer must have got another one.
        Assert.Distinct(figures.Values);

        game.Restart();
        game.WaitForIdleTaskStrip();
        Assert.Equal(figures, GetFiguresByTask());

        // Type and number together form the key, since ToDictionary would throw if tasks of two
        // types shared a number.
        Dictionary<string, string> GetFiguresByTask() =>
            game.TaskCards.ToDictionary(
                card => $"{card.BoardTaskType} {card.CustomerTask.TaskNo}",
                card => card.Customer.CharacterFigure.Art!
            );
    }

    [Fact]
    public void AllSpecialTasksCanBePlayedAndRemoveTheirItemsAtTheEnd()
    {
        using var game = new HeadlessGame();
        var journal = game.StartAnalyticsReportJournal();
        game.StartAtBeginningOfLevel(11);
        // The timed task has to arrive first, because the strip scrolls to it and could pull the
        // special task's icon out of view.
        WaitForTimedTaskCard(game);
        // Both recorders have to exist before the first task is accepted, since they collect
        // events from their creation on.
        var acceptedReports = new RecordedBusEvents<AnalyticsEvents.SpecialTaskAccepted>();
        var completedReports = new RecordedBusEvents<AnalyticsEvents.SpecialTaskCompleted>();
        var specialTasks = game.Board.BoardData.StoryData!.SpecialTaskDataList;
        List<(long Energy, long Coins, long Gems)> expectedRewards = [];
        foreach (var specialTask in specialTasks)
        {
            // Counted before the task is accepted, as a base for the first task, after which the
            // number must be unchanged.
            int spawnersBefore = CountWonSpawners();
            AcceptSpecialTask(game);
            // The first special task grants no spawner, because the player gets the first spawner in parts.
            Assert.Equal(specialTask.ID > 1 ? 1 : spawnersBefore, CountWonSpawners());
            // Tried once, with the first task: after a restart the open task must still be known,
            // so that no second offer appears.
            if (specialTask.ID == 1)
            {
                game.Restart();
                game.WaitForIdleTaskStrip();
                // Asks for the icon directly, so that its absence cannot be a matter of waiting
                // too briefly.
                game.TaskStrip.SpecialTaskIconCreator!.CreateIconIfDue();
                Assert.Null(game.TaskStrip.Node.GetComponentInChildren<SpecialTaskIcon>());
            }
            Assert.Equal(specialTask.UI.CharAnimationData, game.FindTaskCard(BoardTaskType.Special)!.Customer.CharacterFigure.Art);
            // Worked out before the configured reward is emptied below. Single fails unless
            // exactly one entry has this ID.
            int gems = game.User.Gem + specialTask.PromisedOrConfiguredReward.Currencies!.Single(currency => currency.Id == 62).Quantity;
            expectedRewards.Add(
                (
                    GetReward(specialTask, CollectableType.Energy),
                    GetReward(specialTask, CollectableType.Coin),
                    GetReward(specialTask, CollectableType.Gem)
                )
            );
            // A later change of the config must not change the rewards of an open task.
            specialTask.GetSpecialTaskConfig()!.Reward = new();
            // Puts items of the task's set, and hair items for comparison, in each place that the
            // end of the task has to clear.
            var lockedCell = PutItemsOnBoardAndInInventory(game, specialTask.ItemSet);

            game.CompleteTask(game.FindTaskCard(BoardTaskType.Special)!);

            // The full amount must arrive although the configured reward is empty by now, so it
            // has to come from what was promised on acceptance.
            Assert.Equal(gems, game.User.Gem);
            Assert.Null(game.FindTaskCard(BoardTaskType.Special));
            Assert.False(game.Board.SpawnerControl.AreAutoSpawnersBlocked);
            Assert.DoesNotContain(game.User.ActiveRewards, reward => reward.SetID == specialTask.SpawnerSet);
            Assert.DoesNotContain(game.Board.Items, item =>
                item.Entity.SetID == specialTask.ItemSet || item.Entity.SetID == specialTask.SpawnerSet
            );
            // The saved positions are checked apart from the items on the live board, because an
            // item could vanish from one and remain in the other.
            Assert.DoesNotContain(game.Board.PlayerSave.Positions, position => position.Item?.SetID == specialTask.ItemSet);
            // The locked cell must lose its lock together with the item, or it would wait for a
            // set that is gone.
            Assert.Equal(0, lockedCell.Cell.LockedItemSetID);
            Assert.False(lockedCell.Cell.IsItemLocked);
            // Hair items are the counterpart: the cleanup must leave other sets alone in the
            // inventory, among the won items and on the board.
            Assert.Equal([HairSetId], game.Board.PlayerSave.Inventory.InventoryItems.Select(item => item.SetID).Distinct());
            Assert.DoesNotContain(game.User.ActiveRewards, reward => reward.SetID == specialTask.ItemSet);
            Assert.Contains(game.User.ActiveRewards, reward => reward.SetID == HairSetId);
            Assert.Contains(game.Board.Items, item => item.Entity.SetID == HairSetId);

            int CountWonSpawners() => game.User.ActiveRewards.Count(reward => reward.SetID == specialTask.SpawnerSet);
        }
        // After the last special task there is nothing left to offer.
        Assert.Null(game.TaskStrip.Node.GetComponentInChildren<SpecialTaskIcon>());
        // Compares whole sequences, so each task has to be reported once and in the order played.
        Assert.Equal(specialTasks.Select(specialTask => specialTask.ID), acceptedReports.Select(report => report.SpecialTaskData.ID));
        Assert.Equal(specialTasks.Select(specialTask => specialTask.ID), completedReports.Select(report => report.SpecialTaskData.ID));
        Assert.Equal(
            expectedRewards,
            journal
                .GetReportsSinceLastCall("special_task_done")
                .Select(report => ((long)report["energy_reward"]!, (long)report["coin_reward"]!, (long)report["gem_reward"]!))
        );

        // A currency that is not part of the reward counts as 0, which is what the report is
        // expected to say.
        static long GetReward(SpecialTaskData specialTask, CollectableType currency) =>
            specialTask.PromisedOrConfiguredReward.Currencies!.Find(reward => reward.Id == (int)currency)?.Quantity ?? 0;
    }

    [Fact]
    public void TheRewardsAreaShowsTheItemOfASpecialTaskOnlyWhenItHasFlownThere()
    {
        using var game = new HeadlessGame().StartAtBeginningOfLevel(5);
        AcceptSpecialTask(game);
        var card = game.FindTaskCard(BoardTaskType.Special)!;
        game.PutTaskItemsOnBoard(card);
        // Other won items would make the rewards area visible from the start.
        game.User.RemoveAllWonItems();
        // A reward of just one item replaces the promised one, so that exactly one entry can reach
        // the rewards area.
        game.SavedTasks.SpecialTaskEntity!.PromisedReward = new()
        {
            Item = new()
            {
                Id = HairSetId,
                Level = 1,
                Quantity = 1,
            },
        };
        var area = game.TaskStrip.RewardsAreaController!;

        game.TapDoneButton(card);
        // The item belongs to the player right after the tap, while the area stays hidden until
        // the flight has ended.
        Assert.Single(game.User.ActiveRewards);
        Assert.False(area.ContentNode.Active);
        game.WaitForIdleTaskStrip();
        Assert.True(area.ContentNode.Active);
    }

    /// <summary>Players who started before version 4.1.0 keep the old pictures.</summary>
    [Theory]
    [InlineData("4.0.9", false)]
    [InlineData("4.1.0", true)]
    public void FirstSpecialTaskShowsItsNewPicturesToNewPlayersOnly(string installVersion, bool showsNewPictures)
    {
        const string NewGoalPicture = "well",
            NewItemPicture = "gem";
        using var game = new HeadlessGame().StartAtBeginningOfLevel(5);
        // The version has to reach the save before the game closes, because the next start reads
        // it from there. Hence the request to save and the second of play.
        game.GameRoot.PlayerSave.InstallVersion = installVersion;
        EventRaiser.RequestPlayerDataSave();
        game.RunFor(1);
        game.Close();
        // Loaded while no game is running, so that the new pictures are in place before the start.
        // The test relies on the start using this same board data.
        var board = BoardDataLoader.LoadMainBoard();
        var specialTask = board.StoryData!.GetSpecialTaskData(1)!;
        var items = board.GetItemSet(specialTask.ItemSet)!.Items;
        specialTask.UI.GoalImageTask1Override = NewGoalPicture;
        specialTask.UI.ItemImagesTask1Override = [.. items.Select(_ => NewItemPicture)];
        game.Start();
        // Both checks are equalities with the expected flag, so old players must see neither the
        // new goal picture nor only new item pictures.
        Assert.Equal(showsNewPictures, specialTask.UI.GoalImage == NewGoalPicture);
        Assert.Equal(showsNewPictures, items.TrueForAll(item => item.Image.Name == NewItemPicture));
    }

    [Fact]
    public void ClosedSpecialTaskOfferStaysOnTheTaskStrip()
    {
        using var game = new HeadlessGame().StartAtBeginningOfLevel(11);
        // The task strip scrolls to a new timed task, away from the special task.
        WaitForTimedTaskCard(game);
        var icon = game.TaskStrip.Node.GetComponentInChildren<SpecialTaskIcon>()!;
        game.TaskStrip.ScrollToEntry(icon.Node);
        game.RunFor(0.5f);
        game.TapNode(icon.Button.Node);
        game.RunFor(1.2f);
        // Escape closes the offer without accepting it, so the icon has to remain and open the
        // same popup again.
        game.PressKey(Key.Escape);
        game.RunFor(1);
        Assert.Equal("none", game.PopupName);
        Assert.True(icon.Node.IsActiveInTree);
        game.TapNode(icon.Button.Node);
        game.RunFor(0.5f);
        Assert.Equal(nameof(SpecialTaskPopup), game.PopupName);
    }

    [Fact]
    public void SpecialTaskPagesCanBeClosedByKeyOrTapAndAreReportedByName()
    {
        using var game = new HeadlessGame().StartAtBeginningOfLevel(11);
        WaitForTimedTaskCard(game);
        // Created before the popup opens, so that the list checked at the end covers all four
        // visits.
        var reports = new RecordedBusEvents<AnalyticsEvents.PopupOpenedOrClosed>();
        game.CallCheat("ShowStory");
        game.RunFor(1.2f);
        game.Tap("SpecialTaskPopup/ContinueButton");
        // The first page was left by its button, and Escape closes the rest. The task must count
        // as accepted all the same, as its card is used next.
        PressUntilClosed();
        var card = game.FindTaskCard(BoardTaskType.Special)!;
        // Opens the information page of the running task twice and closes it once by key and once
        // by button, which accounts for the two equal names in the expected reports.
        foreach (var byKey in new[] { true, false })
        {
            game.TaskStrip.ScrollToEntry(card.Node);
            game.RunFor(0.5f);
            game.TapNode(card.RewardsPanel.SpecialTaskInfoButton.Node);
            game.RunFor(1);
            if (byKey)
                game.PressKey(Key.Escape);
            else
                game.Tap("SpecialTaskPopup/ContinueButton");
            game.RunFor(1);
            Assert.Equal("none", game.PopupName);
        }
        // Looking at the information must not add the task a second time.
        Assert.Single(game.SavedTasks.ActiveTasks, task => task.BoardTaskType == BoardTaskType.Special);
        int gemsBefore = game.User.Gem;
        game.PutTaskItemsOnBoard(card);
        game.TapDoneButton(card);
        // The completion opens the popup once more, and the strip does not become idle before it
        // is closed.
        game.RunUntil(() => game.PopupName == nameof(SpecialTaskPopup));
        PressUntilClosed();
        game.WaitForIdleTaskStrip();
        Assert.True(game.User.Gem > gemsBefore);
        // Opening and closing are both recorded, so only the closings are counted, one for each
        // visit.
        Assert.Equal(
            ["special_task_accepted", "special_task_reward_info", "special_task_reward_info", "special_task_completed"],
            reports.Where(report => report.IsClosed && report.PopupName.StartsWith("special_task")).Select(report => report.PopupName)
        );

        // Presses Escape until no popup is open. If one is still open after four presses, the
        // range check fails, which keeps the loop from running forever.
        void PressUntilClosed()
        {
            for (int presses = 0; game.PopupName != "none"; presses++)
            {
                Assert.InRange(presses, 0, 3);
                // A key pressed while the game blocks input would be lost and still count as a
                // press.
                game.RunUntil(() => game.AcceptsInput);
                game.PressKey(Key.Escape);
                game.RunFor(1.5f);
            }
        }
    }

    [Fact]
    public void LetterBoxesOfTheFirstLevelsMergeExactlyIntoTheSpawnerForTheFirstSpecialTask()
    {
        // The merged level must equal this one within 0.01. A lower value would mean too few
        // letter boxes for a spawner, and a higher one leftovers.
        const int FirstLetterBoxLevelThatIsASpawner = 4;
        using var game = new HeadlessGame().StartAtBeginningOfLevel(1);
        // Completes regular tasks in the order of their numbers until special tasks become
        // available. Tasks outside the task limit are passed over, so that only the designed ones
        // supply letter boxes.
        while (game.User.Level < SpecialTaskIconCreator.MinPlayerLevelForSpecialTasks)
            game.CompleteTask(
                game.TaskCards.Where(card => card.CustomerTask.CountsTowardsTaskLimit).MinBy(card => card.CustomerTask.TaskNo)!
            );

        // The letter boxes merge to exactly one spawner, with none left over.
        Assert.Equal(
            FirstLetterBoxLevelThatIsASpawner,
            LetterBoxes.GetLevelIfAllItemsWereMerged(ItemSetIDs.LetterBox, game.GameRoot.PlayerSave),
            0.01f
        );
        // The offer has to be there at the very level at which the spawner is complete.
        Assert.NotNull(game.TaskStrip.Node.GetComponentInChildren<SpecialTaskIcon>());
    }

    /// <returns>A locked cell that has an item of the set too.</returns>
    private static BoardPositionEntity PutItemsOnBoardAndInInventory(HeadlessGame game, int itemSetId)
    {
        var save = game.Board.PlayerSave;
        // Each set gets one item in the inventory, one among the won items and one on the board.
        foreach (var set in new[] { itemSetId, HairSetId })
        {
            save.Inventory.AddToInventory(ItemEntityFactory.Create(new(set, 1), "DP"));
            game.User.AddWonItem(set, 1, "gift");
            // Searched anew for each set, because the previous item has taken the last free
            // position.
            var free = save.Positions.Last(position => !position.Cell.IsLocked && position.Item == null).Cell.BoardIndex;
            // The name of an item joins its set and its level, here always level 1.
            game.PutItem($"{set}_1", free.x, free.y);
        }
        // Takes one more free position and writes lock and item straight into the save, so the
        // cleanup has to deal with a cell that is both locked and occupied.
        var lockedCell = save.Positions.Last(position => !position.Cell.IsLocked && position.Item == null);
        (lockedCell.Cell.LockedItemSetID, lockedCell.Cell.LockedItemLevel, lockedCell.Cell.IsItemLocked) = (itemSetId, 1, true);
        lockedCell.Item = ItemEntityFactory.Create(new(itemSetId, 1), "extra", lockedCell.Index);
        return lockedCell;
    }

    /// <summary>
    /// The game must be at a level with timed tasks. The card may exist before its content is
    /// shown, so its content is awaited, and then the strip, which scrolls to the new card. Callers
    /// can therefore use the card at once.
    /// </summary>
    private static TaskCardController WaitForTimedTaskCard(HeadlessGame game)
    {
        game.WaitForIdleTaskStrip();
        game.RunUntil(() => game.FindTaskCard(BoardTaskType.TimeLimited) is { ContentNode.Active: true }, 6);
        game.WaitForIdleTaskStrip();
        return game.FindTaskCard(BoardTaskType.TimeLimited)!;
    }
}
