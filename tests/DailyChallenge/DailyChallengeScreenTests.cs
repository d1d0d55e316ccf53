/*
 * Plays the daily challenge in a headless game with taps, key presses and clock shifts, and checks
 * the day change at midnight, reward claims, weekly points, popup rows, reports and cheats. Each
 * test calls StartChallenge, directly or through a helper, which enables the feature and restarts
 * with a changed save. Tests then bring about the wanted state with cheats or planted items, act
 * on the popup or board, and check saved progress, visible nodes or analytics reports.
 * CurrentChallenge and Player are looked up on each access, so a test that needs the old day after
 * midnight keeps its handler in a local variable.
 */
using Tests.ScreensTests;
using Tests.TasksTests;
using static Tests.ItemCodes;

namespace Tests.DailyChallengeTests;

/// <summary>The game starts on the day of the picnic challenge.</summary>
public sealed class DailyChallengeScreenTests : ScreenTestBase
{
    /// <summary>
    /// Shifting the clock by whole days keeps the time of day, so a shift of one day crosses
    /// exactly one midnight.
    /// </summary>
    private const int SecondsPerDay = 86_400,
        BasketSetId = 3023;

    /// <summary>The tasks are named after their rewards.</summary>
    private const int ItemRewardTaskId = 1,
        EnergyRewardTaskId = 2,
        GemRewardTaskId = 3;

    /// <summary>
    /// These paths name no particular icon or row. Where a test needs a certain one of several, it
    /// passes that node to Game.TapNode instead.
    /// </summary>
    private const string TaskStripIconNodePath = "DailyChallengeTaskStripIcon/Button",
        ClaimButtonNodePath = "DailyChallengeTaskRow/ClaimButton";

    /// <summary>
    /// Looked up on each access instead of being kept in a field, so that it follows whatever
    /// GameRoot holds after a restart.
    /// </summary>
    private PlayerSave Player => Game.GameRoot.PlayerSave;

    /// <summary>
    /// The result can change during a test: after midnight it may be the handler of another day,
    /// and after a restart it comes from the newly started game. Don't use it to reach a challenge
    /// that has ended.
    /// </summary>
    private static DailyChallengeDayHandler CurrentChallenge => CurrentGame.Features!.GetHandler<DailyChallengeDayHandler>()!;

    /// <summary>The items on the board, in the inventory and among the won items.</summary>
    private IEnumerable<ItemInfo> OwnedPicnicAndGemItems =>
        Player
            .Positions.Select(place => place.Item?.ToItemInfo() ?? default)
            .Concat(Player.Inventory.InventoryItems.Select(item => item.ToItemInfo()))
            .Concat(User.ActiveRewards.Select(reward => reward.ToItemInfo()))
            .Where(item => item.SetID is BasketSetId or (int)CollectableType.Gem);

    /// <summary>The player may be using the items at midnight.</summary>
    [Fact]
    public void ItemsOfTheOldChallengeAreRemovedWhenThePlayerLeavesTheBoardAfterMidnight()
    {
        StartChallengeAndAddItsItems();
        ShiftClockPastMidnightAndAssertItemsStay();
        Tap("HomeButton");
        AssertNextChallengeRunsWithoutOldItems();
    }

    /// <summary>
    /// No button is tapped between midnight and the crash, so the removal has to happen during the
    /// new start and not on leaving the board.
    /// </summary>
    [Fact]
    public void ItemsOfTheOldChallengeAreRemovedAfterACrashAfterMidnight()
    {
        StartChallengeAndAddItsItems();
        ShiftClockPastMidnightAndAssertItemsStay();
        Game.SimulateCrash();
        Game.Start();
        AssertNextChallengeRunsWithoutOldItems();
    }

    /// <summary>
    /// The player is already at home here, with the popup of the old day open, so closing that
    /// popup is the event that has to trigger the removal.
    /// </summary>
    [Fact]
    public void ItemsOfTheOldChallengeAreRemovedWhenItsPopupClosesAfterMidnight()
    {
        StartChallengeAndAddItsItems();
        Tap("HomeButton");
        CloseOtherPopupsUntilDayPopupOpens();
        ShiftClockPastMidnightAndAssertItemsStay();
        Tap("DailyChallengeDayPopup/CloseButton");
        AssertNextChallengeRunsWithoutOldItems();

        void CloseOtherPopupsUntilDayPopupOpens()
        {
            // The limit of five keeps a popup that can't be closed from hanging the test. The
            // assertion after the loop then reports which popup is open.
            for (var otherPopups = 0; otherPopups < 5 && Game.PopupName != nameof(DailyChallengeDayPopup); otherPopups++)
            {
                Game.PressKey(Key.Escape);
                WaitUntilIdle();
            }
            Assert.Equal(nameof(DailyChallengeDayPopup), Game.PopupName);
        }
    }

    /// <summary>
    /// Midnight passes while the game isn't running, so there is no moment at which the old items
    /// could be seen to stay, and that check is left out.
    /// </summary>
    [Fact]
    public void ItemsOfTheOldChallengeAreRemovedIfTheGameIsClosedAtMidnight()
    {
        StartChallengeAndAddItsItems();
        Game.Restart(secondsLater: SecondsFromGameStartToAfterMidnight);
        AssertNextChallengeRunsWithoutOldItems();
    }

    /// <summary>The game starts at 10:00, so this leads to 1:00.</summary>
    private const int SecondsFromGameStartToAfterMidnight = 15 * 3600;

    /// <summary>
    /// Puts one item into each of the three places that OwnedPicnicAndGemItems reads: the board,
    /// the inventory and the won items. That is where the count of 3 after midnight comes from, so
    /// a further item here must change that number too.
    /// </summary>
    private void StartChallengeAndAddItsItems()
    {
        StartChallenge();
        Game.PutItem($"{BasketSetId}_1", 3, 4);
        Player.Inventory.AddToInventory(ItemEntityFactory.Create(new(BasketSetId, 2), "extra"));
        User.AddWonItem(BasketSetId, 1, "test");
        // OwnedPicnicAndGemItems reads the board from the positions in the save, and a crash
        // leaves only saved data, so the board has to be saved after the item is put there.
        Game.Board.SavePlayerData();
    }

    /// <summary>
    /// Proves the starting point of the tests: after midnight the picnic challenge is still current
    /// and its three items exist. Without this check, a later empty list wouldn't show that the
    /// next step removed them.
    /// </summary>
    private void ShiftClockPastMidnightAndAssertItemsStay()
    {
        Game.ShiftClock(SecondsFromGameStartToAfterMidnight);
        WaitUntilIdle();
        Assert.Equal(FeatureIDs.DailyChallengePicnic, CurrentChallenge.ID);
        Assert.Equal(3, OwnedPicnicAndGemItems.Count());
    }

    /// <summary>
    /// Waits before checking, because the change of challenge follows the last tap or start. The
    /// last assertion makes sure that the new day doesn't begin as a finished one.
    /// </summary>
    private void AssertNextChallengeRunsWithoutOldItems()
    {
        WaitUntilIdle();
        Assert.Empty(OwnedPicnicAndGemItems);
        Assert.Equal(FeatureIDs.DailyChallengeWinter, CurrentChallenge.ID);
        Assert.False(CurrentChallenge.SavedDay.IsFinishedCompletely);
    }

    /// <summary>
    /// Four days after Wednesday is Sunday, and one more day is Monday, so the last shift changes
    /// both the day and the week. The claim must therefore add its points to a week that is no
    /// longer the current one.
    /// </summary>
    [Fact]
    public void ARewardOfSundaysChallengeCanBeClaimedOnMondayAndItsPointsCountForTheOldWeek()
    {
        const int DaysFromWednesdayToSunday = 4,
            PointsOfTask = 10;
        StartChallenge();
        Game.ShiftClock(DaysFromWednesdayToSunday * SecondsPerDay);
        WaitUntilIdle();
        // The task is completed on Sunday but deliberately left unclaimed, which keeps the icon of
        // the old challenge on the strip after midnight.
        DailyChallengeCheats.CompleteChallengeTask(EnergyRewardTaskId);
        Game.ShiftClock(SecondsPerDay);
        WaitUntilIdle();
        // Monday's handler is kept so that later checks can compare its week and its icon with
        // those of the old challenge.
        var today = DailyChallengeManager.Current!.CurrentDayHandler!;
        var icons = Node.Root.GetComponentsInChildren<DailyChallengeTaskStripIcon>();
        Assert.Equal([FeatureIDs.DailyChallengeMagicLamp, FeatureIDs.DailyChallengeDisco], icons.Select(icon => icon.Feature!.ID));
        // Monday's challenge runs, although a reward of Sunday's is unclaimed.
        AssertMergeCountsForToday();

        // Both weeks are checked: the 10 points must be in the old one, and the current one must
        // still have 0.
        var weekOfOldChallenge = ClaimRewardOfOldChallenge();
        Assert.Equal(PointsOfTask, weekOfOldChallenge.Progress);
        Assert.Equal(0, today.WeekHandler!.SavedWeek.Progress);
        var remainingIcon = Assert.Single(Node.Root.GetComponentsInChildren<DailyChallengeTaskStripIcon>());
        Assert.Same(today, remainingIcon.Feature);

        void AssertMergeCountsForToday()
        {
            const int MergeTaskId = 1;
            // Two equal items lie in neighbouring cells, so dragging one onto the other is a
            // single merge and raises the progress of the task from 0 to 1.
            Game.PutItem(MakeupLevel1, 3, 4);
            Game.PutItem(MakeupLevel1, 3, 5);
            Game.Drag("3,4", "3,5");
            WaitUntilIdle();
            Assert.Equal(1, today.SavedDay.FindTask(MergeTaskId)!.Progress);
        }

        DailyChallengeWeekEntity ClaimRewardOfOldChallenge()
        {
            // The first icon belongs to the older challenge, as the order asserted above shows.
            Game.TapNode(icons[0].Button.Node);
            Game.RunUntil(() => IsVisible(ClaimButtonNodePath));
            // The week is taken from the open popup, because the popup can't be found once it is
            // closed. Its progress is read by the caller only after the claim.
            var week = PopupManager.FindActivePopup<DailyChallengeDayPopup>()!.Day.WeekHandler!.SavedWeek;
            Tap(ClaimButtonNodePath);
            TapUntilRewardPresentationCloses();
            Tap("DailyChallengeDayPopup/CloseButton");
            return week;
        }
    }

    /// <summary>
    /// The popup is opened over the board in one case and over the home screen in the other. At
    /// home, the test must go back to the board before it checks the won items.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void RewardsClaimedAfterMidnightAreReportedForTheOldChallengeAndCanBeUsed(bool isAtHome)
    {
        Game.StartAnalyticsReportJournal();
        StartChallenge();
        Game.ShiftClock(4 * SecondsPerDay);
        WaitUntilIdle();
        var challenge = DailyChallengeManager.Current!.CurrentDayHandler!;
        DailyChallengeCheats.CompleteChallengeTask();
        // The next points reach the first reward of the week.
        DailyChallengeCheats.SetChallengeWeek(addPoints: challenge.WeekHandler!.Rewards[0].NeededPoint - 1);
        if (isAtHome)
        {
            Tap("HomeButton");
            // The wait stands in the loop's increment, so it follows each key press and the popup
            // name is compared only after the game has settled.
            for (var otherPopups = 0; otherPopups < 9 && Game.PopupName != "none"; otherPopups++, WaitUntilIdle())
                Game.PressKey(Key.Escape);
        }
        // The popup is bound to the old handler before midnight, so the claim after the clock
        // shift still goes to that challenge.
        PopupManager.Open<DailyChallengeDayPopup>(popup => popup.Initialize(challenge));
        Game.RunUntil(() => IsVisible(ClaimButtonNodePath));
        Game.ShiftClock(SecondsPerDay);
        WaitUntilIdle();
        Assert.NotSame(challenge, DailyChallengeManager.Current!.CurrentDayHandler);
        // The result is dropped on purpose: the call marks the reports so far as read, so the next
        // call returns only those that the claim causes.
        Game.AnalyticsReportJournal!.GetReportsSinceLastCall();
        // Chooses a task that gives an item of the old challenge, because the end of the test
        // checks that this item reaches the board and vanishes afterwards.
        var task = challenge.DayConfig.TaskConfigList.First(task =>
            task.RewardData.GetValidRewards().Any(prize => IsOfOldChallenge(prize.Id))
        );
        // Both values are read before the claim, since the report is expected to contain the
        // balances from before the rewards.
        var (points, energy) = (challenge.WeekHandler.SavedWeek.Progress, User.Energy);
        Game.TapNode(
            PopupManager
                .FindActivePopup<DailyChallengeDayPopup>()!
                .Node.GetComponentsInChildren<DailyChallengeTaskRow>()
                .First(row => row.Config == task)
                .ClaimButton.Node
        );
        // The first popup shows the task's reward, and the second one that of the week.
        CloseNextRewardPresentation();
        WaitUntilIdle();
        CloseNextRewardPresentation();
        WaitUntilIdle();
        var report = Game.AnalyticsReportJournal.GetReportsSinceLastCall("daily_challenge_task_done").First();
        Assert.Equal(challenge.Content.CodeName, $"{report["daily_challenge_type"]}");
        Assert.Equal(DailyChallengeReports.GetRewardText(task.RewardData), $"{report["task_rewards"]}");
        Assert.Equal($"{task.WeeklyPoint}", $"{report["wcc_amount"]}");
        // The balances must be the old ones although points and energy have risen by now. With 19
        // points before a claim of 10, the report says 19 while the saved week has 29.
        Assert.Equal(($"{points}", $"{energy}"), ($"{report["wcc_balance"]}", $"{report["energy_balance"]}"));
        Assert.Equal(points + task.WeeklyPoint, challenge.WeekHandler.SavedWeek.Progress);
        Assert.True(User.Energy > energy);

        Tap("DailyChallengeDayPopup/CloseButton");
        if (isAtHome)
            GoBackToBoard();
        // The won item is still there on the board after midnight, and only leaving the board
        // removes it.
        Assert.Contains(User.ActiveRewards, reward => IsOfOldChallenge(reward.SetID));
        Tap("HomeButton");
        Assert.DoesNotContain(User.ActiveRewards, reward => IsOfOldChallenge(reward.SetID));

        // Asks the old challenge for its item sets, because the current handler already belongs to
        // another day.
        bool IsOfOldChallenge(int setID) => challenge.Content.ItemSets.ContainsKey(setID);
    }

    [Fact]
    public void ClaimedRewardsFlyToTheCountersWhenThePopupCloses()
    {
        const int EnergyOfTasks = 10,
            GemsOfTasks = 1;
        StartChallenge();
        DailyChallengeCheats.CompleteChallengeTask(EnergyRewardTaskId);
        DailyChallengeCheats.CompleteChallengeTask(GemRewardTaskId);
        // Read after the cheats and before the claims, so the differences checked below come from
        // the claims alone.
        var (energy, gems) = (User.Energy, User.Gem);
        OpenChallengePopup();
        ClaimLastClaimableTask(GetTaskRows());
        ClaimLastClaimableTask(GetTaskRows());
        // Both rewards are claimed, but the counters must keep the old numbers as long as the
        // popup is open.
        Assert.True(DoCountersShow(energy, gems));

        Game.PressKey(Key.Escape);
        WaitUntilIdle();
        // The counters need time to reach the new values, so the test runs frames until the texts
        // match: 10 more energy and 1 more gem.
        Game.RunUntil(() => DoCountersShow(energy + EnergyOfTasks, gems + GemsOfTasks));

        bool DoCountersShow(int shownEnergy, int shownGems) =>
            GetText("EnergyPanel") == $"{shownEnergy}" && GetText("GemPanel") == $"{shownGems}";
    }

    [Fact]
    public void TheIconHasNoBadgeAfterAllRewardsAreClaimedInThePopup()
    {
        StartChallenge();
        DailyChallengeCheats.CompleteChallengeTask(EnergyRewardTaskId);
        OpenChallengePopup();
        // The badge is kept in a variable, so both assertions look at the same icon before and
        // after the claim.
        var badge = Node.Root.GetComponentInChildren<DailyChallengeTaskStripIcon>()!.NotificationBadge;
        Assert.True(badge.IsBadgeShown());
        ClaimLastClaimableTask(GetTaskRows());
        Game.PressKey(Key.Escape);
        WaitUntilIdle();
        Assert.False(badge.IsBadgeShown());
    }

    [Fact]
    public void ClaimedTasksMoveSmoothlyToTheEndOfTheList()
    {
        StartChallenge();
        DailyChallengeCheats.CompleteChallengeTask(EnergyRewardTaskId);
        DailyChallengeCheats.CompleteChallengeTask(GemRewardTaskId);
        OpenChallengePopup();
        // The same list is used throughout. It keeps the order from the opening of the popup, so
        // each index stays matched with its entry in positions even when the rows change places.
        var rows = GetTaskRows();
        var (positions, longestStep) = (rows.ConvertAll(GetPosition), 0f);
        // Measuring covers only the frames of the two claims, so movements during the opening of
        // the popup don't count.
        Game.FrameCompleted += MeasureSteps;
        ClaimLastClaimableTask(rows);
        ClaimLastClaimableTask(rows);
        Game.FrameCompleted -= MeasureSteps;

        // Without an animation, a row would move by its whole height in one frame.
        Assert.InRange(longestStep, 1, rows[0].Node.Size.Y / 2);
        // SiblingIndex gives the order now shown, whereas the list itself still has the old one.
        Assert.Equal(
            [GemRewardTaskId, EnergyRewardTaskId],
            rows.OrderBy(row => row.Node.SiblingIndex).Select(row => row.Config.TaskID).TakeLast(2)
        );

        // Adds the offset of the animated content to the position of the row. If a row jumps by
        // 200 while its content is offset by -200, the sum stays equal, and only movement that the
        // player can see is measured.
        static float GetPosition(DailyChallengeTaskRow row) => row.Node.Position.Y + row.AnimatedRowContent.AnchoredPosition.Y;

        void MeasureSteps()
        {
            foreach (var (index, row) in rows.Index())
            {
                // A claimed row is invisible while it moves to its new place.
                if (row.AnimatedRowContent.Scale.Y > 0.1f)
                    longestStep = MathF.Max(longestStep, MathF.Abs(GetPosition(row) - positions[index]));
                // Updated for invisible rows too. Otherwise a row that reappears at its new place
                // would be measured from its old one and count as a large jump.
                positions[index] = GetPosition(row);
            }
        }
    }

    [Fact]
    public void ALockedGoldenTaskShowsHowManyOrdinaryTasksAreLeft()
    {
        StartChallenge();
        DailyChallengeCheats.CompleteChallengeTask(EnergyRewardTaskId);
        DailyChallengeCheats.CompleteChallengeTask(GemRewardTaskId);
        OpenChallengePopup();
        var rows = GetTaskRows();
        ClaimLastClaimableTask(rows);
        ClaimLastClaimableTask(rows);
        // Two ordinary tasks have just been claimed, so with six in the list the locked row must
        // say that four are left.
        var tasksLeft = CurrentChallenge.DayConfig.TaskConfigList.Count - 2;
        Assert.Equal(
            Localizer.GetText("key_task_locked", tasksLeft),
            rows.Single(row => row.ShownTaskState == DailyChallengeTaskState.Locked).UnlockConditionText.Text
        );
    }

    [Fact]
    public void ACrashAfterAClaimLosesNoRewardAndGivesNoneTwice()
    {
        const int PointsPerTask = 10;
        StartChallenge();
        DailyChallengeCheats.CompleteChallengeTask(ItemRewardTaskId);
        OpenChallengePopup();
        // Nothing closes the reward presentation after this tap, so the crash comes while the
        // claim is still being shown.
        Game.Tap(ClaimButtonNodePath);
        SaveThenCrashAndRestart();
        // Together the four checks cover both mistakes: a lost reward would lower the points,
        // items or claim count, and a reward given twice would raise them or leave something to
        // claim.
        Assert.Equal(PointsPerTask, CurrentChallenge.WeekHandler!.SavedWeek.Progress);
        Assert.Single(OwnedPicnicAndGemItems);
        Assert.Equal(1, CurrentChallenge.ClaimedOrdinaryTaskRewardCount);
        Assert.Equal(0, CurrentChallenge.ClaimableRewardCount);
    }

    [Fact]
    public void ATaskWhoseRewardCanBeClaimedIsFirstInTheListAndStaysThere()
    {
        StartChallenge();
        // The task with the highest ID is completed, so that its place at the top comes from its
        // claimable reward and not from its number.
        var lastTask = CurrentChallenge.DayConfig.TaskConfigList.MaxBy(task => task.TaskID)!;
        DailyChallengeCheats.CompleteChallengeTask(lastTask.TaskID);
        PopupManager.Open<DailyChallengeDayPopup>(popup => popup.Initialize(CurrentChallenge));
        // Runs frames without waiting for idle, so that the order is checked right after opening.
        // The same order is checked again once the game has been idle for three seconds.
        Game.RunFrames();
        var rows = GetTaskRows();
        Assert.Same(lastTask, rows[0].Config);

        WaitUntilIdle();
        Game.RunFor(3);
        Assert.True(rows[0].ClaimButton.Node.Active);
        Assert.Equal(rows, GetTaskRows());
    }

    private static List<DailyChallengeTaskRow> GetTaskRows() =>
        PopupManager.FindActivePopup<DailyChallengeDayPopup>()!.Node.GetComponentsInChildren<DailyChallengeTaskRow>(activeOnly: true);

    /// <summary>
    /// Needs at least one row with an active claim button, otherwise Last throws. "Last" refers to
    /// the order of the given list, which can differ from the shown order if rows have moved since
    /// it was made.
    /// </summary>
    private void ClaimLastClaimableTask(List<DailyChallengeTaskRow> rows)
    {
        Game.TapNode(rows.Last(row => row.ClaimButton.Node.Active).ClaimButton.Node);
        WaitUntilIdle();
        TapUntilRewardPresentationCloses();
    }

    private void TapUntilRewardPresentationCloses()
    {
        // A presentation may take several taps. After nine the loop ends without an error, so the
        // caller's next check has to notice a popup that stays open.
        for (var taps = 0; taps < 9 && PopupManager.IsPopupActive<RewardPresentationPopup>(); taps++)
            Tap(EmptyScreenPosition);
    }

    [Fact]
    public void TheNextRewardCanBeClaimedDuringTheAnimationOfThePreviousOne()
    {
        StartChallenge();
        // The third task stays unclaimed, because the rows move when nothing is left to claim.
        DailyChallengeCheats.CompleteChallengeTask(ItemRewardTaskId);
        DailyChallengeCheats.CompleteChallengeTask(EnergyRewardTaskId);
        DailyChallengeCheats.CompleteChallengeTask(GemRewardTaskId);
        OpenChallengePopup();
        WaitUntilIdle();
        // The buttons are collected before the first claim. With three claimable tasks, the first
        // and the last button belong to different rows.
        var buttons = PopupManager
            .FindActivePopup<DailyChallengeDayPopup>()!
            .Node.GetComponentsInChildren<DailyChallengeTaskRow>()
            .FindAll(row => row.ClaimButton.Node.Active)
            .ConvertAll(row => row.ClaimButton.Node);
        Game.TapNode(buttons[0]);
        // The first presentation is closed here, so the one found at the end of the test must come
        // from the second claim.
        CloseNextRewardPresentation();
        const float SecondsUntilRowIsAnimated = 0.6f;
        Game.RunFor(SecondsUntilRowIsAnimated);
        Game.TapNode(buttons[^1]);
        WaitUntilIdle();
        Assert.Equal(2, CurrentChallenge.ClaimedOrdinaryTaskRewardCount);
        Assert.True(PopupManager.IsPopupActive<RewardPresentationPopup>());
    }

    [Fact]
    public void TheMagicLampGivesTheSelectedRewardAndVanishes()
    {
        const int EnergyOfFirstOption = 100;
        PutMagicLampOnBoardAndOpenPopup();
        int energy = User.Energy;
        var options = GetRewardOptions();
        // Selecting the second option and then the first checks that a selection replaces the
        // previous one: only the first option may be marked afterwards.
        Game.TapNode(options[1].SelectButton.Node);
        Game.TapNode(options[0].SelectButton.Node);
        WaitUntilIdle();
        Assert.Equal([options[0]], options.Where(option => option.SelectedBackground.Active));
        Game.Tap("PickButton");
        // Energy and board are checked after a crash, so both the reward and the disappearance of
        // the lamp must have been saved.
        SaveThenCrashAndRestart();
        Assert.Equal(energy + EnergyOfFirstOption, User.Energy);
        Assert.Null(SavedItemInMiddleCell);
    }

    [Fact]
    public void TheInfoButtonOfAChestInTheMagicLampShowsItsContentsWithoutSelectingIt()
    {
        const int ChestIndex = 2,
            RewardsInChest = 2;
        // An option with two rewards is shown as a chest.
        PutMagicLampOnBoardAndOpenPopup(lamp => AddSecondRewardTo(lamp.GetRewards()[ChestIndex]));
        var options = GetRewardOptions();
        var chest = options[ChestIndex];
        // The info button must be shown for the option with two rewards and for no other.
        Assert.Equal([chest], options.Where(option => option.InfoButton.Node.Active));
        Game.TapNode(chest.InfoButton.Node);
        WaitUntilIdle();
        var tooltip = Node.Root.GetComponentInChildren<RewardContentsTooltip>();
        Assert.Equal(RewardsInChest, tooltip?.Node.GetComponentsInChildren<RewardView>(activeOnly: true).Count);
        Assert.DoesNotContain(options, option => option.SelectedBackground.Active);

        // The only entry in the weight list has the amount 1, so the added gem reward leaves
        // nothing to chance.
        static void AddSecondRewardTo(DailyChallengeRewardData reward) =>
            reward.Collectables.Add(new() { Id = (int)CollectableType.Gem, QuantityWeightList = [new() { Amount = 1, Weight = 1 }] });
    }

    /// <summary>
    /// The order matters: the clock is shifted before the challenge starts, and changeConfig runs
    /// before the popup opens, so that the options are made from the changed rewards.
    /// </summary>
    private void PutMagicLampOnBoardAndOpenPopup(Action<DailyChallengePickBoxBoardItem>? changeConfig = null)
    {
        // Sunday is the day of the magic lamp.
        Game.ShiftClock(4 * SecondsPerDay);
        StartChallenge();
        PutItemInMiddleCell(MagicLamp);
        WaitUntilIdle();
        var lamp = (DailyChallengePickBoxBoardItem)CurrentGame.MainBoardData.GetItemInCurrentChainVersion(3032, 1)!;
        changeConfig?.Invoke(lamp);
        Tap(MiddleCell);
        Tap(MiddleCell);
        // This tap opens the choice popup. The popup has a button of the same name, which takes
        // the selected reward.
        Game.Tap("PickButton");
        Assert.Equal(nameof(DailyChallengeRewardChoicePopup), Game.PopupName);
        Assert.Equal(lamp.Image, PopupManager.FindActivePopup<DailyChallengeRewardChoicePopup>()!.ChestImage.Sprite);
    }

    private void PutItemInMiddleCell(string itemCode) => Game.PutItem(itemCode, 3, 4);

    private static List<DailyChallengeRewardOption> GetRewardOptions() =>
        [.. PopupManager.FindActivePopup<DailyChallengeRewardChoicePopup>()!.RewardOptions];

    /// <summary>The items of the camping challenge exist only after its start.</summary>
    [Fact]
    public void AnEmptiedGrandTentBecomesATent()
    {
        const int DaysUntilCampingChallenge = 2,
            EnoughTapsToEmptyTent = 8;
        StartChallenge();
        Tap("HomeButton");
        Game.ShiftClock(DaysUntilCampingChallenge * SecondsPerDay);
        WaitUntilIdle();
        Assert.Equal(FeatureIDs.DailyChallengeCamping, CurrentChallenge.ID);
        Game.SkipIntroductionPopups();
        GoBackToBoard();
        PutItemInMiddleCell(GrandTent);
        // The number of taps is fixed. If the tent changes earlier, the remaining taps land on the
        // new item, which must still be there at the end.
        for (var taps = 0; taps < EnoughTapsToEmptyTent; taps++)
            Tap(MiddleCell);
        Assert.Equal(Tent, $"{SavedItemInMiddleCell}");
    }

    [Fact]
    public void TheRewardsOfTheWeekAreReportedAsShownOnlyOnce()
    {
        // The journal starts before the challenge, because the rewards of the week are reported
        // when the challenge is first shown.
        Game.StartAnalyticsReportJournal();
        StartChallenge();
        Assert.Equal(CurrentChallenge.WeekHandler!.Rewards.Select(DailyChallengeReports.GetRewardText), TakeReportedRewards());
        Tap("HomeButton");
        GoBackToBoard();
        Assert.Empty(TakeReportedRewards());

        // Each call returns only what was reported since the previous one, so the second call sees
        // just the return to the board. The filter is needed because the same event is used for
        // other task types.
        List<string> TakeReportedRewards() =>
            [
                .. Game.AnalyticsReportJournal!.GetReportsSinceLastCall("daily_challenge_task_shown")
                    .Where(report => $"{report["task_type"]}".StartsWith("weekly", StringComparison.Ordinal))
                    .Select(report => $"{report["task_rewards"]}"),
            ];
    }

    [Fact]
    public void GoldenTasksThatWereUnlockedBeforeACrashAreShownAsUnlockedAfterwards()
    {
        StartChallenge();
        // The claims go straight to the handler without the popup, so the popup opens for the
        // first time after the crash and must take the unlocked state from the save.
        ClaimAllOrdinaryTasks();
        SaveThenCrashAndRestart();
        TapIconUntilChallengePopupOpens();
        const int SecondsUntilPopupIsIdle = 6;
        Game.RunFor(SecondsUntilPopupIsIdle);
        var rows = GetTaskRows();
        Assert.Equal(CurrentChallenge.DayConfig.GetAllTasks().Count(), rows.Count);
        Assert.DoesNotContain(DailyChallengeTaskState.Locked, rows.Select(row => row.ShownTaskState));
    }

    [Fact]
    public void TheIconHasABadgeWhileTheBigRewardCanBeClaimed()
    {
        StartChallenge();
        ClaimAllOrdinaryTasks();
        // The icon gets a few frames to update its badge, since the claims were made without any
        // tap.
        Game.RunFor(0.1f);
        var badge = Node.Root.GetComponentInChildren<DailyChallengeTaskStripIcon>()!.NotificationBadge;
        Assert.True(badge.IsBadgeShown());
        CurrentChallenge.ClaimBigReward();
        Game.RunFor(0.1f);
        Assert.False(badge.IsBadgeShown());
    }

    [Fact]
    public void TasksShowNoPointsAfterTheLastRewardOfTheWeekIsReached()
    {
        StartChallenge();
        ClaimAllOrdinaryTasks();
        CurrentChallenge.ClaimBigReward();
        var week = CurrentChallenge.WeekHandler!;
        // The week is set after the other claims, because these add points of their own and would
        // spoil the exact distance to the last reward.
        SetWeekToOnePointBeforeLastReward();
        var goldenTask = CurrentChallenge.DayConfig.ExtraTaskConfigList[0];
        DailyChallengeCheats.CompleteChallengeTask(goldenTask.TaskID);
        OpenChallengePopup();
        // The rows are kept over the claim, so the check at the end sees whether the same rows
        // have hidden their points.
        var rows = GetTaskRows();
        Assert.Contains(rows, row => row.WeeklyPointsBadge.Active);
        Tap(ClaimButtonNodePath);
        TapUntilRewardPresentationCloses();
        Assert.True(week.AreAllRewardsClaimed);
        Assert.DoesNotContain(rows, row => row.WeeklyPointsBadge.Active);

        // The last step begins with the points needed for the reward before it, so these are
        // subtracted. If the last two rewards need 80 and 100 points, 19 are added to 80, which
        // gives 99, and any further point reaches the end.
        void SetWeekToOnePointBeforeLastReward() =>
            DailyChallengeCheats.SetChallengeWeek(
                step: week.Rewards.Count,
                addPoints: week.PointsForFinalReward - 1 - week.Rewards[^2].NeededPoint
            );
    }

    /// <summary>
    /// Completes and claims the tasks directly on the handler, without popups or presentations. The
    /// golden tasks are in another list and stay unclaimed.
    /// </summary>
    private static void ClaimAllOrdinaryTasks()
    {
        foreach (var task in CurrentChallenge.DayConfig.TaskConfigList)
        {
            DailyChallengeCheats.CompleteChallengeTask(task.TaskID);
            CurrentChallenge.ClaimTaskReward(task.TaskID);
        }
    }

    [Fact]
    public void CheatsSetTheProgressOfTheWeek()
    {
        StartChallenge();
        var week = CurrentChallenge.WeekHandler!;
        // Steps count from 1, and a step begins with the points of the reward before it. Step 3
        // therefore starts with the points of Rewards[1], and step 1 starts with 0.
        var pointsForSecondReward = week.Rewards[1].NeededPoint;
        // The player collects points for the third reward.
        DailyChallengeCheats.SetChallengeWeek(step: 3);
        AssertProgress(step: 3, pointsForSecondReward);
        DailyChallengeCheats.SetChallengeWeek(step: 1);
        AssertProgress(step: 1, points: 0);
        DailyChallengeCheats.SetChallengeWeek(addPoints: 5);
        Assert.Equal(5, week.SavedWeek.Progress);

        void AssertProgress(int step, int points)
        {
            Assert.Equal(step, week.SavedWeek.Step);
            Assert.Equal(points, week.SavedWeek.Progress);
        }
    }

    [Fact]
    public void CheatsResetTheDayAndTheWeekSeparately()
    {
        const int PointsOfWeek = 5;
        StartChallenge();
        DailyChallengeCheats.SetChallengeWeek(addPoints: PointsOfWeek);
        // The task is completed but not claimed, so it adds no points and the week stays at 5.
        DailyChallengeCheats.CompleteChallengeTask(ItemRewardTaskId);
        Assert.Equal(1, CurrentChallenge.ClaimableRewardCount);

        // Both cheats take effect at the next start.
        DailyChallengeCheats.ForgetChallengeDay();
        SaveThenCrashAndRestart();
        Assert.Equal(0, CurrentChallenge.ClaimableRewardCount);
        Assert.Equal(PointsOfWeek, CurrentChallenge.WeekHandler!.SavedWeek.Progress);

        // The tutorial step is forgotten at once, as the next line checks, whereas the progress of
        // the week is checked only after the restart.
        DailyChallengeCheats.ForgetChallengeWeek();
        Assert.False(Player.IsTutorialStepCompleted((int)TutorialStepId.WeeklyChallenge));
        SaveThenCrashAndRestart();
        Assert.Equal(0, CurrentChallenge.WeekHandler!.SavedWeek.Progress);
    }

    private void SaveThenCrashAndRestart()
    {
        // Gives the game some frames to store its latest changes before they are flushed. The
        // flush must come before the crash, since the next start can only load what was written.
        Game.RunFor(0.2f);
        KeyValueStore.Flush();
        Game.SimulateCrash();
        Game.Start();
        WaitUntilIdle();
    }

    /// <summary>Also waits until a reward can be claimed.</summary>
    private void OpenChallengePopup()
    {
        // Call this only when a completed task is unclaimed, because the second step waits for a
        // claim button. A test without one uses TapIconUntilChallengePopupOpens alone.
        TapIconUntilChallengePopupOpens();
        Game.RunUntil(() => IsVisible(ClaimButtonNodePath));
    }

    /// <summary>The task strip ignores taps while a timed task arrives.</summary>
    private void TapIconUntilChallengePopupOpens()
    {
        // Gives up silently after nine taps, so the caller has to notice if the popup is missing.
        for (var taps = 0; taps < 9 && Game.PopupName != nameof(DailyChallengeDayPopup); taps++)
            Tap(TaskStripIconNodePath);
    }

    private void GoBackToBoard()
    {
        // Each pass does one thing and then looks again: it closes a popup or, if none is open,
        // taps the play button. With two popups open, this takes three of the nine passes.
        for (var otherPopups = 0; otherPopups < 9 && Game.ScreenName == "home"; otherPopups++)
        {
            if (Game.PopupName == "none")
                Tap("PlayButton");
            else
                Game.PressKey(Key.Escape);
            WaitUntilIdle();
        }
    }

    private void StartChallenge()
    {
        // The feature is enabled before the restart, so that the newly started game already runs
        // with it.
        HeadlessGame.EnableGameFeatures("DailyChallenge");
        RestartWithChangedSave(user => user.Level = 7);
    }
}
