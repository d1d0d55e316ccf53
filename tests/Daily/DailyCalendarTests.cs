/*
 * Tests the daily calendar of a headless game, mostly through its home screen: when the icon and
 * the popup appear, what gifts, weekly boxes and chests give, and how one round of chests follows
 * another. A typical test restarts with a changed save, goes home, taps and waits until the game
 * is idle; then it compares the save with the screen. Crashes and clock shifts show what was
 * already saved. The tests of repairs, doubled gifts and box reports call DailyCalendar directly
 * and need no popup.
 */
using Newtonsoft.Json.Linq;
using Tests.ModelTests;
using Tests.TasksTests;
using static Tests.ItemCodes;
using CalendarChestConfig = RibbonRoom.CheckInCalendarConfig.CalendarChestConfig;

namespace Tests.DailyTests;

public class DailyCalendarTests : HomeScreenTestBase
{
    private const string HomeIconNodePath = "CalendarHomeIcon/Button";

    /// <summary>A round lasts 30 days, with chests on the days 8, 18 and 30.</summary>
    private const int DaysPerChestRound = 30,
        DayOfFirstChest = 8;

    /// <summary>The next gift is that of the seventh day of the second week.</summary>
    private const int GiftCountBeforeEndOfSecondWeek = 13;

    /// <summary>
    /// Positions in the list of chests, counted from zero. ClaimedChests in the save holds the same
    /// numbers, and FindChestView uses them as an index.
    /// </summary>
    private const int FirstChestNumber = 0,
        SecondChestNumber = 1,
        LastChestNumber = 2;

    /// <summary>
    /// Read from the current game on each use, so that tests can use it before and after a restart.
    /// </summary>
    private static DailyCalendar Calendar => CurrentGame.Features!.DailyCalendar;

    [Fact]
    public void TheCalendarIconAppearsWhenThePlayerReachesTheLevelOfTheCalendar()
    {
        // The level comes from the config, so the test checks the boundary itself: one level below
        // there is no icon, and at the level there is one.
        var levelOfCalendar = Calendar.CalendarConfig.ShowLevel;
        RestartAtLevelAndGoHome(levelOfCalendar - 1);
        Assert.False(IsVisible(HomeIconNodePath));
        RestartAtLevelAndGoHome(levelOfCalendar);
        // The badge shows that a gift is due.
        Assert.True(IsVisible(HomeIconNodePath + "/Badge"));

        void RestartAtLevelAndGoHome(int playerLevel)
        {
            // The level is written into the save during a restart, so the game decides from a
            // fresh start whether to show the icon.
            RestartWithChangedSave(user => user.Level = playerLevel);
            GoHome();
        }
    }

    [Fact]
    public void TheCalendarOpensAutomaticallyOnlyWhileAGiftIsDue()
    {
        // The tutorials are switched off, so the first gift waits for none of them.
        Game.OpensFirstDailyGift = true;
        ReachPrizeWheelLevelAndGoHome();
        Assert.Equal(nameof(CalendarPopup), Game.PopupName);

        TakeTodaysGift();
        // The gift was marked as taken without any tap. On the same day the calendar must stay
        // closed, and after a shift of one day it must open again.
        RestartAndGoHome();
        Assert.Equal("none", Game.PopupName);

        RestartAndGoHome(secondsLater: SecondsPerDay);
        Assert.Equal(nameof(CalendarPopup), Game.PopupName);

        static void TakeTodaysGift() => Calendar.CalendarSave.CheckInToday();
    }

    /// <summary>The player visits the home screen only once a day, so the calendar has only one chance to open.</summary>
    [Fact]
    public void TheCalendarOpensEachDayForAPlayerWhoStartsTheGameOnceADay()
    {
        const int LevelWithManyFeatures = 14,
            TakenGifts = 1;
        const string AllFeatures = "";
        AppSettings.SettingOverridesByName[FeatureList.EnabledFeaturesSettingName] = AllFeatures;
        // One gift is already taken, so this is not the special case of the first gift, which can
        // wait for a tutorial.
        RestartWithChangedSave(user => (user.Level, user.DailyReward.TotalProgress) = (LevelWithManyFeatures, TakenGifts));
        List<int> daysWithoutCalendar = [];
        for (int day = 1; day <= 10; day++)
        {
            Game.Restart(secondsLater: SecondsPerDay);
            Game.ClosePopupsUntil(() => Game.ScreenName == "home");
            // Days are collected rather than asserted one by one, so that a failure lists all days
            // on which the calendar did not open.
            if (!Game.GoHomeAndClosePopupsUntil<CalendarPopup>())
                daysWithoutCalendar.Add(day);
            CloseAllPopupsAndGoToBoard();
        }
        Assert.Empty(daysWithoutCalendar);

        void CloseAllPopupsAndGoToBoard()
        {
            // The condition never holds, so the call does not stop at any particular popup.
            Game.ClosePopupsUntil(() => false);
            Game.Tap("PlayButton");
            Game.RunFor(3);
        }
    }

    [Fact]
    public void TheCalendarClosesIfTheGiftOfTheDayCannotBeGranted()
    {
        ReachPrizeWheelLevelAndGoHome();
        Tap(HomeIconNodePath);
        var firstDay = PopupManager.FindActivePopup<CalendarPopup>()!.DayCells[0].DayData;
        var currencies = firstDay.Currencies;
        Game.ExpectedErrorText = nameof(NullReferenceException);
        // A null among the currencies makes the grant throw in the middle of the claim, which is
        // the exception announced in the line above.
        firstDay.Currencies = [null!];
        Game.Tap("Day1/Button");
        Game.RunFor(1);
        // The list is restored before the assertions, so that a failing one cannot leave the
        // broken gift behind.
        firstDay.Currencies = currencies;
        Assert.Equal("none", Game.PopupName);
        // A failed grant must not count as a check-in, or the player would lose the gift of the
        // day.
        Assert.True(Calendar.IsTodaysGiftClaimable);
    }

    [Fact]
    public void TheGiftOfADayIsGivenOnceDespiteASecondTapACrashOrAWrongClock()
    {
        const int EnergyOfFirstDay = 25;
        ReachPrizeWheelLevelAndGoHome();
        int energy = User.Energy;
        var reports = new RecordedBusEvents<AnalyticsEvents.CalendarRewardClaimed>();
        Tap(HomeIconNodePath);
        // Day 2 is not due, so this tap must have no effect. The two taps on day 1 may lead to one
        // claim, which the single report proves.
        Game.Tap("Day2/Button");
        Game.Tap("Day1/Button");
        Game.Tap("Day1/Button");
        Game.RunFor(1);
        AssertOnlyFirstGiftIsReported();
        Assert.True(IsVisible(nameof(DoubleCalendarRewardButton)));

        // The crash comes while the reward is still on display. The 25 energy and the check-in
        // must already be saved by then, or the gift would be lost or given twice.
        RestartAndGoHome(isCrash: true);
        AssertGiftWasGivenOnceAndNoneIsLeft();
        // An earlier date also differs from the day of the check-in. The gift must stay taken, or
        // turning the clock back would give it again.
        SetClockBackByTwoDays();
        Assert.False(Calendar.IsTodaysGiftClaimable);

        void AssertOnlyFirstGiftIsReported()
        {
            // Single fails if there is no report or more than one. Here the week index counts from
            // 0 and the reward day from 1.
            var report = Assert.Single(reports);
            Assert.Equal(
                new(
                    AmountText: $"{EnergyOfFirstDay}",
                    RewardName: "energy",
                    CheckedInDayCount: 1,
                    RewardSource: "calendar_daily",
                    WeekIndex: 0,
                    CanBeDoubledByAdClip: true,
                    WasDoubledByAdClip: false,
                    RewardDay: 1
                ),
                report
            );
        }

        void AssertGiftWasGivenOnceAndNoneIsLeft()
        {
            Assert.Equal(energy + EnergyOfFirstDay, User.Energy);
            Assert.Equal(1, Calendar.CalendarSave.TotalProgress);
            Assert.Equal("none", Game.PopupName);
            Assert.False(IsVisible(HomeIconNodePath + "/Badge"));
        }

        void SetClockBackByTwoDays()
        {
            Game.ShiftClock(-2 * SecondsPerDay);
            WaitUntilIdle();
        }
    }

    /// <summary>The game asks the ad network for a clip that could double the gift.</summary>
    [Fact]
    public void TheGiftOfADayCanBeTakenWhileTheAdNetworkFails()
    {
        ReachPrizeWheelLevelAndGoHome();
        var network = RestartWithTestAdNetwork();
        GoHome();
        Tap(HomeIconNodePath);
        Game.RunFor(5);
        // These members throw from now on. The start and the opening of the calendar went by with
        // a working network, so the failure falls exactly into the taking of the gift.
        network.NamesOfThrowingMembers = $"{nameof(IAdNetwork.SupportsAdKind)} {nameof(IAdNetwork.IsAdReady)}";
        Game.ExpectedErrorText = "no network";
        Game.Tap("Day1/Button");
        CloseNextRewardPresentation();
        Game.RunFor(3);
        // Escape closes the calendar, which must still react after the errors.
        Game.PressKey(Key.Escape);
        WaitUntilIdle();
        Assert.Equal("none", Game.PopupName);
        Assert.Equal(1, Calendar.CalendarSave.TotalProgress);

        SdkTests.FakeAdNetwork RestartWithTestAdNetwork()
        {
            Game.Close();
            var testNetwork = new SdkTests.FakeAdNetwork();
            // The factory is set between Close and Start, so that the starting game gets its ad
            // network from it.
            PlatformServices.Current.AdNetworkFactory = testNetwork.GetAdNetworkOrThrow;
            Game.Start();
            WaitUntilIdle();
            return testNetwork;
        }
    }

    [Fact]
    public void AnAdClipDoublesAGiftOnlyOnce()
    {
        const int EnergyOfFirstDay = 25;
        ReachPrizeWheelLevelAndGoHome();
        TakeFirstGift();
        // The position is stored because the second tap has to hit the same place after the button
        // has done its work.
        var doubleButton = Game.GetScreenPosition(nameof(DoubleCalendarRewardButton));
        Game.Tap(doubleButton);
        // The clip has ended when the reward shows twice the amount, 2 * 25 = 50. The wait allows
        // 8 seconds for that.
        Game.RunUntil(() => IsVisible(nameof(PopOutReward)) && GetText(nameof(PopOutReward)) == $"{2 * EnergyOfFirstDay}", 8);
        Game.RunFor(0.5f);
        // This tap closes the reward instead of playing a second clip.
        Game.Tap(doubleButton);
        Assert.False(Game.GameRoot.IsAdOpen);
    }

    [Fact]
    public void AGiftThatBecomesDueWhileTheCalendarIsOpenIsGivenWhenThePlayerClosesTheCalendar()
    {
        const int GemsOfSecondDay = 5,
            SecondsBeforeMidnight = 3;
        ReachPrizeWheelLevelAndGoHome();
        int gems = User.Gem;
        TakeFirstGift();
        CloseNextRewardPresentation();
        WaitUntilIdle();
        // The milliseconds are turned into seconds, and the clock is put 3 seconds before
        // midnight.
        Game.ShiftClock(Calendar.MsUntilNextDay / 1000 - SecondsBeforeMidnight);
        Game.RunFor(1);
        Assert.False(IsVisible("ClaimablePanel"));
        // One second has passed, so 2 remain. Running 4 more ends 2 seconds after midnight, with
        // the calendar open all the time.
        Game.RunFor(SecondsBeforeMidnight + 1);
        Assert.True(IsVisible("Day2/ClaimablePanel"));

        // Closing the calendar while a gift is due takes the gift, so a reward presentation
        // follows and has to be closed too.
        Game.Tap("CalendarPopup/CloseButton");
        CloseNextRewardPresentation();
        Game.RunFor(2);
        WaitUntilIdle();
        Assert.Equal("none", Game.PopupName);
        Assert.Equal(2, Calendar.CalendarSave.TotalProgress);
        Assert.Equal(gems + GemsOfSecondDay, User.Gem);
        AssertGemAndEnergyCountersMatchSave();
    }

    /// <summary>
    /// Goes home with a save that has this many gifts and these chests taken. The two must fit
    /// together: with 13 gifts, the chest of day 8 has to be listed, or it would be due as well.
    /// </summary>
    private void GoHomeAfterTakingGifts(int takenGiftCount, params int[] takenChestNumbers) =>
        ReachPrizeWheelLevelAndGoHome(user =>
            (user.DailyReward.TotalProgress, user.DailyReward.ChestEntity.ClaimedChests) = (takenGiftCount, [.. takenChestNumbers])
        );

    /// <summary>
    /// Leaves the reward on display with the button for doubling it. The caller then either taps
    /// that button or closes the presentation.
    /// </summary>
    private void TakeFirstGift()
    {
        Tap(HomeIconNodePath);
        Game.Tap("Day1/Button");
        Game.RunUntil(() => Game.AcceptsInput && IsVisible(nameof(DoubleCalendarRewardButton)));
        Game.RunFor(1);
    }

    [Fact]
    public void TheDaysOfTheSecondWeekAreNumberedFromOneToSeven()
    {
        GoHomeAfterTakingGifts(GiftCountBeforeEndOfSecondWeek, takenChestNumbers: FirstChestNumber);
        // With 13 gifts taken, the popup shows the second week, which holds the days 8 to 14 of
        // the whole count. Its cells must still read Day 1 to Day 7.
        var days = PopupManager.FindActivePopup<CalendarPopup>()!.DayCells;
        Assert.Equal(Enumerable.Range(1, 7).Select(day => $"Day {day}"), days.Select(day => day.DayText.Text));
    }

    [Fact]
    public void TheGiftBoxOfTheSeventhDayGivesItsRewardsOnlyWhenItIsOpened()
    {
        const int GemsOfBox = 12;
        GoHomeAfterTakingGifts(GiftCountBeforeEndOfSecondWeek, takenChestNumbers: FirstChestNumber);
        int gems = User.Gem;
        ShowClosedBox();
        // The box was shown but not opened, so after the crash neither gems nor progress may have
        // changed.
        RestartAndGoHome(isCrash: true);
        Assert.Equal(gems, User.Gem);
        Assert.Equal(GiftCountBeforeEndOfSecondWeek, Calendar.CalendarSave.TotalProgress);

        ShowClosedBox();
        OpenBox();
        // This time the box was opened before the crash, so its gems and the check-in must both be
        // saved.
        RestartAndGoHome(isCrash: true);
        Assert.Equal(gems + GemsOfBox, User.Gem);
        Assert.Equal(GiftCountBeforeEndOfSecondWeek + 1, Calendar.CalendarSave.TotalProgress);
        Assert.False(Calendar.IsTodaysGiftClaimable);

        void ShowClosedBox() => Tap("Day7/Button");

        void OpenBox() => Tap("ContinueButton");
    }

    [Fact]
    public void TheGiftOfADayIsFollowedByAllDueChests()
    {
        GoHomeAfterTakingGifts(DaysPerChestRound - 1, takenChestNumbers: FirstChestNumber);
        var reports = new RecordedBusEvents<AnalyticsEvents.CalendarRewardClaimed>();
        TakeGiftOfDay30AndBothDueChests();
        // Distinct reduces the reports of one chest to one number, since a chest can hold several
        // rewards.
        var reportedChests = reports.Where(report => report.RewardSource == "calendar_chest").Select(report => report.RewardDay).Distinct();
        // Reports number the chests of the next round from 9 on. The last chest is reported after the next round has started.
        const int FirstNumberOfNextRound = 9;
        // The second chest is reported as 1 and the last one as 9 + 2 = 11. The order of the list
        // also shows that the earlier chest is given first.
        Assert.Equal([SecondChestNumber, FirstNumberOfNextRound + LastChestNumber], reportedChests);
        AssertAllPresentationsHaveEnded();

        void AssertAllPresentationsHaveEnded()
        {
            Assert.Equal("none", Game.PopupName);
            // The pause must not outlast the presentations: unlimited energy may be paused exactly
            // when it is waiting for the board.
            Assert.Equal(Game.GameRoot.EnergyRefill.IsUnlimitedEnergyWaitingForBoard, Game.GameRoot.EnergyRefill.IsUnlimitedEnergyPaused);
            Assert.Equal($"{User.Gem}", GetText("MetaScreen/GemPanel"));
        }
    }

    [Fact]
    public void TheLastChestStartsTheNextRound()
    {
        GoHomeAfterTakingGifts(DaysPerChestRound - 1, takenChestNumbers: FirstChestNumber);
        TakeGiftOfDay30AndBothDueChests();
        Assert.Equal(1, Calendar.CalendarSave.ChestEntity.Week);
        const int NoChest = -1;
        // Day 30 is reached, but the first chest of the new round needs day 38, so none can be
        // claimed.
        Assert.Equal(NoChest, Calendar.GetClaimableChestIndex());

        Tap(HomeIconNodePath);
        Assert.Equal($"{DaysPerChestRound}", GetText("ClaimedDayCountText"));
        Assert.Equal($"{DaysPerChestRound + DayOfFirstChest}", GetText("ChestRow/DayText"));
    }

    private void TakeGiftOfDay30AndBothDueChests()
    {
        // Day 30 is the second day of the fifth week.
        Game.Tap("Day2/Button");
        const int GiftAndTwoChests = 3;
        // One presentation for the gift and one for each of the two chests that day 30 makes due,
        // those of the days 18 and 30.
        for (int presentation = 0; presentation < GiftAndTwoChests; presentation++)
            CloseNextRewardPresentation();
        WaitUntilIdle();
    }

    [Fact]
    public void EachChestIsAtItsDayInTheChestRow()
    {
        // Shows a taken chest, one that can be taken, and a later one.
        GoHomeAfterTakingGifts(DaysPerChestRound - 1, takenChestNumbers: FirstChestNumber);
        var track = HeadlessEngine.FindVisibleNode("ChestRow")!.WorldRect;
        var chests = Node.Root.GetComponentsInChildren<CalendarChestView>();
        Assert.Equal(chests.Select(chest => chest.DayText.Text), chests.Select(chest => $"{GetDayAtPosition(chest):F0}"));

        float GetDayAtPosition(CalendarChestView chest)
        {
            // The share is 0 at the left end of the row and 1 at the right end. A chest at 0.6 of
            // a round of 30 days stands at day 18.
            var shareOfRow = (chest.Node.WorldPosition.X - track.Min.X) / track.Width;
            return shareOfRow * Calendar.DaysPerChestRound;
        }
    }

    [Fact]
    public void TheCalendarStaysOpenForTodaysGiftIfAChestIsTakenFirst()
    {
        GoHomeAfterTakingGifts(DaysPerChestRound - 1, takenChestNumbers: FirstChestNumber);
        // The chest of day 18 has been due since then, because 29 gifts are taken, so it can be
        // tapped before today's gift.
        TapChest(FindChestView(SecondChestNumber));
        CloseNextRewardPresentation();
        WaitUntilIdle();
        Assert.Equal(nameof(CalendarPopup), Game.PopupName);
        Assert.True(Calendar.IsTodaysGiftClaimable);
        Assert.Contains(SecondChestNumber, Calendar.CalendarSave.ChestEntity.ClaimedChests);
    }

    [Fact]
    public void ATakenChestOpensWithTheSameLookAndStaysOpenInTheChestRow()
    {
        GoHomeAfterTakingGifts(DaysPerChestRound - 1, takenChestNumbers: FirstChestNumber);
        var chest = FindChestView(SecondChestNumber);
        // The skin is read before the tap, as it changes from closed to open when the chest is
        // taken.
        var skinInChestRow = chest.ChestFigure.Skin;
        TapChest(chest);
        Game.RunUntil(() => PopupManager.IsPopupActive<RewardPresentationPopup>());
        var skinInPopup = PopupManager.FindActivePopup<RewardPresentationPopup>()!.ChestFigure.Skin;
        // In the chest row, the skin's name also ends with "--closed" or "--open".
        Assert.StartsWith(skinInPopup, skinInChestRow);
        CloseNextRewardPresentation();
        WaitUntilIdle();
        Assert.EndsWith("--open", chest.ChestFigure.Skin);
    }

    /// <summary>
    /// The number is an index into the views as the node tree lists them, so this works while the
    /// row keeps its chests in the order of the config.
    /// </summary>
    private static CalendarChestView FindChestView(int chestNumber) =>
        Node.Root.GetComponentsInChildren<CalendarChestView>().ToList()[chestNumber];

    private void TapChest(CalendarChestView chest) => Game.TapNode(chest.Button.Node);

    [Fact]
    public void AMissedDayRestartsTheWeekButKeepsTheProgressTowardsTheChests()
    {
        ReachPrizeWheelLevelAndGoHome();
        // With this setting, only days without a gap count as progress in the week.
        Calendar.CalendarConfig.UseVolatileProgress = true;
        // The index starts at 0 and rises by one with each visit on the following day, to 1 and
        // then to 2.
        CheckInAndReturnAfter(days: 1);
        Assert.Equal(1, Calendar.CurrentDayIndex);
        CheckInAndReturnAfter(days: 1);
        Assert.Equal(2, Calendar.CurrentDayIndex);
        // Two days between check-ins mean that one day was missed. The week starts again at index
        // 0, while the total keeps its 3 check-ins.
        CheckInAndReturnAfter(days: 2);
        const int FirstDay = 0,
            TakenGifts = 3;
        Assert.Equal(FirstDay, Calendar.CurrentDayIndex);
        Assert.Equal(TakenGifts, Calendar.CalendarSave.TotalProgress);

        void CheckInAndReturnAfter(int days)
        {
            Calendar.CalendarSave.CheckInToday();
            Game.ShiftClock(days * SecondsPerDay);
            // A short run lets the game notice the changed date before the test reads the index.
            Game.RunFor(0.2f);
        }
    }

    [Fact]
    public void ASavedDayCountThatIsTooLowForTheTakenChestsIsCorrected()
    {
        // The first chest of the second round needs 38 days.
        Calendar.CalendarSave.TotalProgress = 0;
        (Calendar.CalendarSave.ChestEntity.Week, Calendar.CalendarSave.ChestEntity.ClaimedChests) = (1, [FirstChestNumber]);
        GameModelTestBase.CloseGame();
        // The count of 0 contradicts a taken chest in the second round. The repair trusts the
        // chest and raises the count to 30 + 8 = 38.
        Calendar.RepairAndInitializeSave();
        Assert.Equal(DaysPerChestRound + DayOfFirstChest, Calendar.CalendarSave.TotalProgress);
    }

    /// <summary>Usually the last chest starts the next round, but the new config has no chest left.</summary>
    [Fact]
    public void TheNextRoundStartsIfTheConfigHasFewerChestsThanThePlayerHasTaken()
    {
        var moreChestsThanInConfig = Calendar.ChestsOfCurrentRound.Count + 1;
        // With three chests in the config, this marks the numbers 0 to 3 as taken, so no chest is
        // left that could end the round.
        Calendar.CalendarSave.ChestEntity.ClaimedChests = [.. Enumerable.Range(0, moreChestsThanInConfig)];
        GameModelTestBase.CloseGame();
        Calendar.RepairAndInitializeSave();
        Assert.Equal(1, Calendar.CalendarSave.ChestEntity.Week);
        Assert.Empty(Calendar.CalendarSave.ChestEntity.ClaimedChests);
        // The count lands exactly on the start of the new round, so the player has no days towards
        // its first chest yet.
        Assert.Equal(Calendar.CheckInsInEarlierChestRounds, Calendar.CalendarSave.TotalProgress);
    }

    /// <summary>The player has taken all gifts and chests of the first round but the last chest. Then the config changes.</summary>
    /// <param name="chestDays">The days of the chests in the new config.</param>
    [Theory]
    [InlineData(30)]
    [InlineData(4, 12, 20, 28)]
    public void AfterAConfigChangeTheLastChestStartsARoundWithTheNewChests(params int[] chestDays)
    {
        // Of the old config, the chest of day 30 alone is still to be taken.
        GoHomeAfterTakingGifts(DaysPerChestRound, takenChestNumbers: [FirstChestNumber, SecondChestNumber]);
        // The config changes while the calendar is open. The row still shows the three old chests,
        // so the last one can be found by its old number.
        Calendar.CalendarConfig.ChestConfigList = [.. chestDays.Select(day => new CalendarChestConfig { RequiredDays = day })];
        TapChest(FindChestView(LastChestNumber));
        CloseNextRewardPresentation();
        WaitUntilIdle();
        // The days of the new chests are added to the 30 of the finished round. The list 4, 12,
        // 20, 28 therefore reads 34, 42, 50, 58, and a single chest at 30 reads 60.
        Assert.Equal(
            chestDays.Select(day => $"{DaysPerChestRound + day}"),
            Node.Root.GetComponentsInChildren<CalendarChestView>().Select(chest => chest.DayText.Text)
        );
        // Today's gift is that of day 31, the third day of the fifth week.
        Tap("Day3/Button");
        Assert.Equal(DaysPerChestRound + 1, Calendar.CalendarSave.TotalProgress);
    }

    [Fact]
    public void ThereIsNoCalendarIfTheConfigHasNoChests()
    {
        ReachPrizeWheelLevelAndGoHome();
        Assert.True(IsVisible(HomeIconNodePath));
        var calendar = (JObject)RemoteFeatures.CheckInCalendar.BuiltInJson.DeepClone();
        // The parent of a value in a JObject is its JProperty, and removing that deletes the name
        // together with the value. The clone protects the built-in JSON, which the game keeps
        // using.
        calendar["ChestConfigList"]!.Parent!.Remove();
        Game.StartFakeOnlineServices().PublishRemoteFeature(RemoteFeatures.CheckInCalendar.Key, calendar);
        // The restarted game reads the published config and must hide the icon, although the
        // player has reached the level for it.
        RestartAndGoHome();
        Assert.False(IsVisible(HomeIconNodePath));
    }

    /// <summary>
    /// Older versions did not save the start of the round, so it is calculated from the config, whose chests may be in any order.
    /// </summary>
    [Fact]
    public void TheSecondRoundOfAnOlderSaveStartsAfterDay30EvenIfTheChestsAreNotInOrder()
    {
        // In reversed order the list ends with the chest of day 8. A calculation that took the
        // last entry would give 8 instead of 30.
        Calendar.CalendarConfig.ChestConfigList.Reverse();
        // The save says that the second round is running but not on which day it started.
        User.DailyReward.ChestEntity = new(true) { Week = 1 };
        GameModelTestBase.CloseGame();
        Calendar.RepairAndInitializeSave();
        Assert.Equal(DaysPerChestRound, Calendar.CheckInsInEarlierChestRounds);
    }

    [Fact]
    public void AnAdClipDoublesOnlyTheFirstRewardOfTheDay()
    {
        // Day 14 gives gems, a booster and an item.
        const int GemsOfDay14 = 12;
        // The list of gifts counts from zero, so day 14 has the index 13.
        var day14 = Calendar.GetDailyRewards()[14 - 1];
        var gems = User.Gem;
        var (rewards, report) = Calendar.ClaimDayReward(day14);
        // Counted after the normal claim and before the doubling, so that the booster of the claim
        // itself does not disturb the comparison.
        var boostersBeforeClip = User.GetTotalBoosterCount();
        DailyCalendar.GrantDoubledReward(rewards, report);
        Assert.Equal(gems + 2 * GemsOfDay14, User.Gem);
        Assert.Equal(boostersBeforeClip, User.GetTotalBoosterCount());
        // The doubling pays a second time but must not count as another check-in.
        Assert.Equal(1, Calendar.CalendarSave.TotalProgress);
    }

    [Fact]
    public void EachRewardOfAGiftBoxIsReported()
    {
        var reports = new RecordedBusEvents<AnalyticsEvents.CalendarRewardClaimed>();
        const int LastDayOfSecondWeek = 14;
        Calendar.ClaimSeventhDayRewards(
            new()
            {
                ID = LastDayOfSecondWeek,
                GameplayBoosters = [new() { Id = (int)BoosterType.Wand, Quantity = 3 }],
                UnlimitedEnergy = new() { Duration = 5 },
                Item = new() { Id = MakeupSetId, Level = 2 },
                SurpriseBox = true,
            }
        );
        // Boosters report their own quantity and unlimited energy its duration, while the item and
        // the surprise box count as 1. The id of the box is known only after the claim, so it is
        // read from the newest active reward.
        Assert.Equal(
            [
                $"3 booster_{(int)BoosterType.Wand}",
                "5 unlimited_energy",
                $"1 item_{MakeupSetId}_2",
                $"1 surprise_box_{User.ActiveRewards[^1].SetID}",
            ],
            reports.Select(report => $"{report.AmountText} {report.RewardName}")
        );
        // Reports use the numbers 1 to 6, and 0 for the seventh day.
        const int SecondWeek = 2,
            SeventhDay = 0;
        // Day 14 ends the second week, as 14 = 2 * 7, and all four reports must carry that week.
        Assert.All(reports, report => Assert.Equal(SecondWeek, report.WeekIndex));
        Assert.All(reports, report => Assert.Equal(SeventhDay, report.RewardDay));
    }
}
