using Newtonsoft.Json.Linq;
using Tests.ModelTests;
using Chest = RibbonRoom.BalanceCalendarConfigModel.BalanceCalendarChestModel;

namespace Tests.DailyTests;

public class DailyCalendarTests : DailyTestBase
{
    private const string HomeIconPath = "CalendarHomeIcon/Button";

    private static DailyCalendarHandler Calendar => CurrentGame.Features!.DailyCalendarHandler;

    [Fact]
    public void TheCalendarIconComesWithThePlayersLevel()
    {
        RestartWith(user => user.Level = 2);
        Tap("HomeButton");
        Assert.False(IsVisible(HomeIconPath));
        SetLevelAndGoHome();
        Assert.True(IsVisible(HomeIconPath + "/Badge"));
        // The tutorial of the prize wheel comes before the first gift.
        Assert.Equal("none", Game.PopupName);
    }

    [Fact]
    public void TheCalendarOpensAutomaticallyOnlyWhileAGiftIsDue()
    {
        SetLevelAndGoHome();
        Game.Master.BoardEntity.CompleteTutorialStep(TutorialStepId.PrizeWheelIcon);
        Restart();
        Assert.Equal(nameof(CalendarPopup), Game.PopupName);
        Calendar.CalendarSave.CheckInToday();
        Restart();
        Assert.Equal("none", Game.PopupName);
        Restart(secondsLater: SecondsPerDay);
        Assert.Equal(nameof(CalendarPopup), Game.PopupName);
    }

    [Fact]
    public void TheFirstGiftWaitsForNoTutorialIfThereIsNoPrizeWheel()
    {
        Settings.OverriddenValues[FeatureList.OnlyFeaturesSettingName] = "None";
        SetLevelAndGoHome();
        Assert.Equal(nameof(CalendarPopup), Game.PopupName);
    }

    [Fact]
    public void TheFirstGiftComesAfterTheTutorialOfThePrizeWheel()
    {
        RestartWith(user => user.Level = 2);
        SetLevelAndGoHome();
        Assert.Null(Calendar.GetDuePopupRequest());
        Game.Master.BoardEntity.CompleteTutorialStep(TutorialStepId.PrizeWheelIcon);
        Tap("PlayButton");
        Tap("HomeButton");
        Assert.Equal(nameof(CalendarPopup), Game.PopupName);
    }

    /// <summary>The player closes the game on the board screen, and so the calendar can open only once a day.</summary>
    [Fact]
    public void TheCalendarOpensEachDayForAPlayerWhoStartsTheGameOnceADay()
    {
        Settings.OverriddenValues[FeatureList.OnlyFeaturesSettingName] = "";
        RestartWith(user => (user.Level, user.DailyReward.TotalProgress) = (14, 1));
        List<int> daysWithoutCalendar = [];
        for (int day = 1; day <= 10; day++)
        {
            Game.Restart(SecondsPerDay);
            Game.ClosePopupsUntil(() => Game.ScreenName == "home");
            if (!Game.GoHomeAndClosePopupsUntil<CalendarPopup>())
                daysWithoutCalendar.Add(day);
            Game.ClosePopupsUntil(() => false);
            Game.Tap("PlayButton");
            Game.RunFor(3);
        }
        Assert.Empty(daysWithoutCalendar);
    }

    [Fact]
    public void TheGiftOfADayIsGivenOnceInSpiteOfTwoTapsAndACrash()
    {
        const int EnergyOfFirstDay = 25;
        SetLevelAndGoHome();
        int energy = User.Energy;
        var reports = new RecordedEvents<ReportEvents.CalendarRewardClaimed>();
        Tap(HomeIconPath);
        Game.Tap("Day2/Button");
        Game.Tap("Day1/Button");
        Game.Tap("Day1/Button");
        Game.RunFor(1);
        Assert.Equal(
            [new($"{EnergyOfFirstDay}", "energy", 1, "calendar_daily", 0, IsAdClipAvailable: true, IsAdClipShown: false, 1)],
            reports
        );
        Assert.True(IsVisible(nameof(DoubleCalendarRewardButton)));

        Restart(isKilled: true);
        Assert.Equal(energy + EnergyOfFirstDay, User.Energy);
        Assert.Equal((1, "none"), (Calendar.CalendarSave.TotalProgress, Game.PopupName));
        Assert.False(IsVisible(HomeIconPath + "/Badge"));
        // A clock that is set back brings no further gift.
        Game.ShiftClock(-2 * SecondsPerDay);
        WaitUntilIdle();
        Assert.False(Calendar.IsTodaysGiftClaimable);
    }

    /// <summary>An ad clip could double the gift.</summary>
    [Fact]
    public void TheGiftOfADayCanBeTakenWhileTheAdNetworkFails()
    {
        SetLevelAndGoHome();
        Game.Close();
        var network = new SdkTests.TestAdNetwork();
        AdController.PlatformAdsFactory = network.Create;
        Game.Start();
        WaitUntilIdle();
        GoHome();
        Tap(HomeIconPath);
        Game.RunFor(5);
        (Game.ExpectedErrorText, network.ThrowingMembers) = (
            "no network",
            $"{nameof(IAdNetwork.HasAdsOfKind)} {nameof(IAdNetwork.IsAdReady)}"
        );
        Game.Tap("Day1/Button");
        CloseNextRewardsShow();
        Game.RunFor(3);
        Game.PressKey(Key.Escape);
        WaitUntilIdle();
        Assert.Equal(("none", 1), (Game.PopupName, Calendar.CalendarSave.TotalProgress));
    }

    [Fact]
    public void AnAdClipDoublesAGiftOnlyOnce()
    {
        const int EnergyOfFirstDay = 25;
        SetLevelAndGoHome();
        TakeFirstGift();
        var doubleButton = Game.GetScreenPosition(nameof(DoubleCalendarRewardButton));
        Game.Tap(doubleButton);
        Game.RunUntil(() => IsVisible(nameof(DisplayedReward)) && GetText(nameof(DisplayedReward)) == $"{2 * EnergyOfFirstDay}", 8);
        Game.RunFor(0.5f);
        // The next tap closes the show instead of playing a second clip.
        Game.Tap(doubleButton);
        Assert.False(Game.Master.IsAdOpen);
    }

    [Fact]
    public void AtMidnightTheOpenCalendarUnlocksTheNextGiftAndClosingItTakesTheGift()
    {
        const int GemsOfSecondDay = 5;
        SetLevelAndGoHome();
        int gems = User.Gem;
        TakeFirstGift();
        CloseNextRewardsShow();
        WaitUntilIdle();
        Game.ShiftClock(Calendar.MillisecondsToNextDay / 1000 - 3);
        Game.RunFor(1);
        Assert.False(IsVisible("ClaimablePanel"));
        Game.RunFor(4);
        Assert.True(IsVisible("Day2/ClaimablePanel"));

        Game.Tap("CalendarPopup/CloseButton");
        CloseNextRewardsShow();
        Game.RunFor(2);
        WaitUntilIdle();
        Assert.Equal(gems + GemsOfSecondDay, User.Gem);
        Assert.Equal((2, "none"), (Calendar.CalendarSave.TotalProgress, Game.PopupName));
        AssertCountersMatchSave();
    }

    private void TakeFirstGift()
    {
        Tap(HomeIconPath);
        Game.Tap("Day1/Button");
        Game.RunUntil(() => Game.AcceptsInput && IsVisible(nameof(DoubleCalendarRewardButton)));
        Game.RunFor(1);
    }

    [Fact]
    public void TheGiftBoxOfTheSeventhDayGivesItsRewardsOnlyWhenItIsOpened()
    {
        const int GemsOfBox = 12;
        SetLevelAndGoHome(user => (user.DailyReward.TotalProgress, user.DailyReward.ChestEntity.ClaimedChests) = (13, [0]));
        int gems = User.Gem;
        // The days of each week are numbered from 1 to 7.
        var days = PopupManager.FindActivePopup<CalendarPopup>()!.DayCells;
        Assert.Equal(Enumerable.Range(1, 7).Select(day => $"Day {day}"), days.Select(day => day.DayText.Text));
        Tap("Day7/Button");
        Restart(isKilled: true);
        Assert.Equal((gems, 13), (User.Gem, Calendar.CalendarSave.TotalProgress));

        Tap("Day7/Button");
        Tap("ContinueButton");
        Restart(isKilled: true);
        Assert.Equal((gems + GemsOfBox, 14), (User.Gem, Calendar.CalendarSave.TotalProgress));
        Assert.False(Calendar.IsTodaysGiftClaimable);
    }

    /// <summary>
    /// The chests of a round stand at its days 8, 18 and 30. The player has taken only the first, and now reaches day 30.
    /// </summary>
    [Fact]
    public void TheGiftOfADayOpensAllDueChestsAndTheLastChestStartsTheNextRound()
    {
        SetLevelAndGoHome(user => (user.DailyReward.TotalProgress, user.DailyReward.ChestEntity.ClaimedChests) = (29, [0]));
        var reports = new RecordedEvents<ReportEvents.CalendarRewardClaimed>();
        Game.Tap("Day2/Button");
        for (int show = 0; show < 3; show++)
            CloseNextRewardsShow();
        WaitUntilIdle();
        // The reports number the chests from 0, and add 9 for each round. The last chest is counted as part of the next round.
        var reportedChests = reports.Where(report => report.ClaimType == "calendar_chest").Select(report => report.RewardDay).Distinct();
        Assert.Equal([1, 2 + 9], reportedChests);
        Assert.Equal(1, Calendar.CalendarSave.ChestEntity.Week);
        Assert.Equal(-1, Calendar.GetClaimableChestIndex());
        Assert.Equal("none", Game.PopupName);
        Assert.False(Game.Master.IsUnlimitedEnergyPaused);
        Assert.Equal($"{User.Gem}", GetText("MetaScreen/GemPanel"));

        Tap(HomeIconPath);
        Assert.Equal("30", GetText("DayCountText"));
        Assert.Equal($"{30 + 8}", GetText("ChestRow/DayText"));
    }

    [Fact]
    public void TheCalendarStaysOpenForTodaysGiftIfAChestIsTakenFirst()
    {
        SetLevelAndGoHome(user => (user.DailyReward.TotalProgress, user.DailyReward.ChestEntity.ClaimedChests) = (29, [0]));
        var chests = Node.Root.GetComponentsInChildren<CalendarChestView>().ToList();
        // The position of each chest on the track fits the day below it.
        var track = HeadlessEngine.FindVisibleNode("ChestRow")!.WorldRect;
        Assert.Equal(
            chests.Select(chest => chest.DayText.Text),
            chests.Select(chest => $"{(chest.Node.WorldPosition.X - track.Min.X) / track.Width * Calendar.DaysPerChestRound:F0}")
        );
        var skin = chests[1].ChestFigure.Skin;
        Game.Tap(Camera.WorldToScreen(chests[1].Button.Node.WorldRect.Center));
        Game.RunUntil(() => PopupManager.IsPopupActive<RewardsShowPopup>());
        Assert.StartsWith(PopupManager.FindActivePopup<RewardsShowPopup>()!.ChestFigure.Skin, skin);
        CloseNextRewardsShow();
        WaitUntilIdle();
        Assert.Equal(nameof(CalendarPopup), Game.PopupName);
        Assert.True(Calendar.IsTodaysGiftClaimable);
        Assert.Contains(1, Calendar.CalendarSave.ChestEntity.ClaimedChests);
        Assert.EndsWith("--open", chests[1].ChestFigure.Skin);
    }

    [Fact]
    public void AMissedDayRestartsTheWeekButKeepsTheProgressTowardsTheChests()
    {
        SetLevelAndGoHome();
        Calendar.CalendarConfig.UseVolatileProgress = true;
        foreach (var (daysAway, expectedDayIndex) in new[] { (1, 1), (1, 2), (2, 0) })
        {
            Calendar.CalendarSave.CheckInToday();
            Game.ShiftClock(daysAway * SecondsPerDay);
            Game.RunFor(0.2f);
            Assert.Equal(expectedDayIndex, Calendar.CurrentDayIndex);
        }
        Assert.Equal(3, Calendar.CalendarSave.TotalProgress);
    }

    [Fact]
    public void ADayCountThatIsTooLowForTheTakenChestsIsRepaired()
    {
        (Calendar.CalendarSave.ChestEntity.Week, Calendar.CalendarSave.ChestEntity.ClaimedChests) = (1, [0]);
        ModelTestBase.CloseGame();
        Calendar.RepairAndInitializeSave();
        // The player has taken the first chest of the second round.
        Assert.Equal(30 + 8, Calendar.CalendarSave.TotalProgress);
    }

    /// <summary>Usually the last chest starts the next round, but here no chest is left.</summary>
    [Fact]
    public void TheNextRoundStartsIfTheConfigHasFewerChestsThanThePlayerHasTaken()
    {
        Calendar.CalendarSave.ChestEntity.ClaimedChests = [.. Enumerable.Range(0, Calendar.ChestsOfCurrentRound.Count + 1)];
        ModelTestBase.CloseGame();
        Calendar.RepairAndInitializeSave();
        Assert.Equal(1, Calendar.CalendarSave.ChestEntity.Week);
        Assert.Empty(Calendar.CalendarSave.ChestEntity.ClaimedChests);
        Assert.Equal(Calendar.CheckInsBeforeChestRound, Calendar.CalendarSave.TotalProgress);
    }

    /// <summary>The config has changed during the first round. Today's gift can still be taken afterwards.</summary>
    /// <param name="days">The days of the chests in the new config.</param>
    [Theory]
    [InlineData(30)]
    [InlineData(4, 12, 20, 28)]
    public void AfterTheLastChestTheTrackShowsTheChestsOfTheNextRound(params int[] days)
    {
        SetLevelAndGoHome(user => (user.DailyReward.TotalProgress, user.DailyReward.ChestEntity.ClaimedChests) = (30, [0, 1]));
        Calendar.CalendarConfig.ChestConfigList = [.. days.Select(day => new Chest { RequiredDays = day })];
        var lastChest = Node.Root.GetComponentsInChildren<CalendarChestView>().Last();
        Game.Tap(Camera.WorldToScreen(lastChest.Button.Node.WorldRect.Center));
        CloseNextRewardsShow();
        WaitUntilIdle();
        Assert.Equal(
            days.Select(day => $"{30 + day}"),
            Node.Root.GetComponentsInChildren<CalendarChestView>().Select(chest => chest.DayText.Text)
        );
        Tap("Day3/Button");
        Assert.Equal(31, Calendar.CalendarSave.TotalProgress);
    }

    [Fact]
    public void ThereIsNoCalendarIfTheConfigHasNoChests()
    {
        SetLevelAndGoHome();
        Assert.True(IsVisible(HomeIconPath));
        var calendar = (JObject)RemoteFeatures.Calendar.BuiltInJson.DeepClone();
        calendar["ChestConfigList"]!.Parent!.Remove();
        Game.StartFakeServices().PublishFeature(RemoteFeatures.Calendar.Key, calendar);
        Restart();
        Assert.False(IsVisible(HomeIconPath));
    }

    /// <summary>The second round starts after the 30 days of the first one, even if that chest is not the last in the list.</summary>
    [Fact]
    public void ASaveOfAnOlderVersionGoesOnInItsRoundEvenIfTheChestsAreNotInOrder()
    {
        Calendar.CalendarConfig.ChestConfigList.Reverse();
        User.DailyReward.ChestEntity = new(true) { Week = 1 };
        ModelTestBase.CloseGame();
        Calendar.RepairAndInitializeSave();
        Assert.Equal(30, Calendar.CheckInsBeforeChestRound);
    }

    [Fact]
    public void AnAdClipDoublesOnlyTheFirstRewardOfTheDay()
    {
        const int GemsOfDay14 = 12;
        var gems = User.Gem;
        var (rewards, report) = Calendar.ClaimDayReward(Calendar.GetDailyRewards()[13]);
        var boosters = User.GetTotalBoosterCount();
        DailyCalendarHandler.GrantDoubledReward(rewards, report);
        Assert.Equal(gems + 2 * GemsOfDay14, User.Gem);
        Assert.Equal(boosters, User.GetTotalBoosterCount());
        Assert.Equal(1, Calendar.CalendarSave.TotalProgress);
    }

    [Fact]
    public void EachRewardOfAGiftBoxIsReported()
    {
        var reports = new RecordedEvents<ReportEvents.CalendarRewardClaimed>();
        Calendar.ClaimSeventhDayRewards(
            new()
            {
                ID = 14,
                GameplayBoosters = [new() { Id = 2, Quantity = 3 }],
                UnlimitedEnergy = new() { Duration = 5 },
                Item = new() { Id = 11, Level = 2 },
                SurpriseBox = true,
            }
        );
        Assert.Equal(
            ["3 booster_2", "5 unlimited_energy", "1 item_11_2", $"1 surprise_box_{User.ActiveRewards[^1].SetID}"],
            reports.Select(report => $"{report.Amount} {report.RewardName}")
        );
        const int SecondWeek = 2;
        Assert.All(reports, report => Assert.Equal((SecondWeek, 0), (report.CalendarType, report.RewardDay)));
    }
}
