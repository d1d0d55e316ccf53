/*
 * Plays the daily calendar through the home screen of a headless game: when it opens by itself,
 * what a gift, a weekly box or a chest pays, and how a round of chests ends. Tests usually arrange
 * a save, come home, tap and then compare the player's record with what the screen shows. Kills
 * and clock shifts in between show what was stored and when. The last tests call the handler
 * directly to check repairs of the save, doubled gifts and reports.
 */
using Newtonsoft.Json.Linq;
using Tests.ModelTests;
using Chest = RibbonRoom.BalanceCalendarConfigModel.BalanceCalendarChestModel;

namespace Tests.DailyTests;

public class CalendarTests : DailyTest
{
    private const string Icon = "CalendarHomeIcon/Button";

    /// <summary>
    /// Looked up anew on each use, so that a test can go on using it after a restart.
    /// </summary>
    private static DailyCalendarHandler Calendar => CurrentGame.Features!.DailyCalendarHandler;

    [Fact]
    public void ItOpensByItselfWheneverAGiftIsDueButBeforeTheFirstItLetsTheLessonOnTheWheelGoAhead()
    {
        Arrange(user => user.Level = 2);
        Tap("HomeButton");
        Assert.False(Sees(Icon));
        ComeHome();
        Assert.True(Sees(Icon + "/Badge"));
        // The badge says that a gift is due, yet no popup opens, because the lesson on the wheel
        // has not been completed.
        Assert.Equal("none", Game.PopupName);

        Game.Master.BoardEntity.CompleteTutorialStep(TutorialStepId.PrizeWheelIcon);
        Restart();
        Assert.Equal(nameof(CalendarPopup), Game.PopupName);
        // This records today's gift as taken without any show, so the restart on the same day must
        // open nothing and the one a day later must open the calendar again.
        Calendar.CalendarSave.CheckInToday();
        Restart();
        Assert.Equal("none", Game.PopupName);
        Restart(secondsLater: Day);
        Assert.Equal(nameof(CalendarPopup), Game.PopupName);
    }

    [Fact]
    public void WithoutAWheelTheFirstGiftWaitsForNoLesson()
    {
        Settings.Overrides[FeatureList.OnlyFeaturesSetting] = "None";
        ComeHome();
        Assert.Equal(nameof(CalendarPopup), Game.PopupName);
    }

    [Fact]
    public void AGiftThatLetTheLessonGoAheadComesAfterIt()
    {
        Arrange(user => user.Level = 2);
        ComeHome();
        // While the lesson is outstanding, the handler offers no popup at all. Once the step is
        // completed, the player has to leave the home screen and return before the calendar opens.
        Assert.Null(Calendar.GetDuePopup());
        Game.Master.BoardEntity.CompleteTutorialStep(TutorialStepId.PrizeWheelIcon);
        Tap("PlayButton");
        Tap("HomeButton");
        Assert.Equal(nameof(CalendarPopup), Game.PopupName);
    }

    /// <summary>Whoever plays once a day and closes the window on the board has one chance a day.</summary>
    [Fact]
    public void OnTenDaysInARowWithOneStartADayTheGiftOpensOnEach()
    {
        Settings.Overrides[FeatureList.OnlyFeaturesSetting] = "";
        Arrange(user => (user.Level, user.DailyReward.TotalProgress) = (14, 1));
        List<int> missed = [];
        for (int day = 1; day <= 10; day++)
        {
            Game.Restart(Day);
            Game.ListenFor(() => Game.ScreenName == "home");
            // The days without a calendar are collected instead of failing at once, so that a
            // failure names them all.
            if (!Game.ComeHomeTo<CalendarPopup>())
                missed.Add(day);
            Game.ListenFor(() => false);
            Game.Tap("PlayButton");
            Game.RunFor(3);
        }
        Assert.Empty(missed);
    }

    [Fact]
    public void ADayIsPaidOnceThoughTappedTwiceAndKilledInItsShow()
    {
        ComeHome();
        int energy = User.Energy;
        var reports = new Heard<ReportEvents.CalendarRewardClaimed>();
        Tap(Icon);
        // The second day is not due yet, so this tap must pay nothing. Of the two taps on the
        // first day, one may pay: the list of reports below holds a single entry.
        Game.Tap("Day2/Button");
        Game.Tap("Day1/Button");
        Game.Tap("Day1/Button");
        Game.RunFor(1);
        Assert.Equal([new("25", "energy", 1, "calendar_daily", 0, IsAdClipAvailable: true, IsAdClipShown: false, 1)], reports);
        Assert.True(Sees(nameof(DoubleCalendarRewardButton)));

        // The game is killed while the show still runs. Energy and progress must therefore have
        // been stored with the claim and not at the end of the show.
        Restart(isKilled: true);
        Assert.Equal((energy + 25, 1, "none"), (User.Energy, Calendar.CalendarSave.TotalProgress, Game.PopupName));
        Assert.False(Sees(Icon + "/Badge"));
        // With the clock two days back, today is no longer the day of the check-in, but the gift
        // must not become due again.
        Game.ShiftClock(-2 * Day);
        Settle();
        Assert.False(Calendar.IsDayClaimable);
    }

    /// <summary>A clip would double it.</summary>
    [Fact]
    public void AGiftIsTakenToTheEndThoughTheAdNetworkBreaksDownMeanwhile()
    {
        ComeHome();
        // The game is closed before the factory is replaced, so that the next start gets its ads
        // from the test network.
        Game.Close();
        var network = new SdkTests.TestNetwork();
        AdController.PlatformAdsFactory = network.Make;
        Game.Start();
        Settle();
        GoHome();
        Tap(Icon);
        Game.RunFor(5);
        (Game.ExpectedErrorText, network.Broken) = ("no network", $"{nameof(IAdNetwork.HasAdsOfKind)} {nameof(IAdNetwork.IsReady)}");
        // The network breaks only now, with the calendar already open. The question whether a clip
        // is ready fails, but the gift must still be paid and the window must close.
        Game.Tap("Day1/Button");
        TapThroughShow();
        Game.RunFor(3);
        Game.PressKey(Key.Escape);
        Settle();
        Assert.Equal(("none", 1), (Game.PopupName, Calendar.CalendarSave.TotalProgress));
    }

    [Fact]
    public void MidnightUnlocksTheNextDayUnderThePlayersEyesAndClosingClaimsIt()
    {
        ComeHome();
        int gems = User.Gem;
        Tap(Icon);
        Game.Tap("Day1/Button");
        Game.RunUntil(() => Game.AcceptsInput && Sees(nameof(DoubleCalendarRewardButton)));
        Game.RunFor(1);
        // The position is kept because the second tap has to hit the same spot even when the
        // button is gone.
        var offer = Game.GetScreenPosition(nameof(DoubleCalendarRewardButton));
        Game.Tap(offer);
        // The first day gives 25 energy, so the doubled reward shows 50.
        Game.RunUntil(() => Sees(nameof(DisplayedReward)) && TextOf(nameof(DisplayedReward)) == "50", 8);
        Game.RunFor(0.5f);
        // Once is enough: the next tap goes on, and shows no second clip.
        Game.Tap(offer);
        Assert.False(Game.Master.IsAdOpen);
        Settle();
        // The clock now stands three seconds before midnight. After one second the second day is
        // still locked, and after four more midnight has passed.
        Game.ShiftClock(Calendar.MillisecondsToNextDay / 1000 - 3);
        Game.RunFor(1);
        Assert.False(Sees("ClaimablePanel"));
        Game.RunFor(4);
        Assert.True(Sees("Day2/ClaimablePanel"));

        // Closing the window with a gift due claims that gift, which is why a show follows and the
        // progress reaches 2.
        Game.Tap("CalendarPopup/CloseButton");
        TapThroughShow();
        Game.RunFor(2);
        Settle();
        Assert.Equal((gems + 5, 2, "none"), (User.Gem, Calendar.CalendarSave.TotalProgress, Game.PopupName));
        AssertCountersShowTheRecord();
    }

    [Fact]
    public void TheGiftBoxIsPaidOnlyWhenItOpens()
    {
        // With 13 gifts taken, the next is day 14, the seventh of the second week. The chest of
        // day 8 is marked as taken so that it does not come up as well.
        ComeHome(user => (user.DailyReward.TotalProgress, user.DailyReward.ChestEntity.ClaimedChests) = (13, [0]));
        int gems = User.Gem;
        // Each week counts its days from one.
        var days = PopupManager.FindActivePopup<CalendarPopup>()!.DayCells;
        Assert.Equal(Enumerable.Range(1, 7).Select(day => $"Day {day}"), days.Select(day => day.DayText.Text));
        Tap("Day7/Button");
        // The box is shown but not opened, so the kill must leave both gems and progress as they
        // were.
        Restart(isKilled: true);
        Assert.Equal((gems, 13), (User.Gem, Calendar.CalendarSave.TotalProgress));

        Tap("Day7/Button");
        Tap("ContinueButton");
        // Here the box was opened first, so its 12 gems and the fourteenth day must survive the
        // kill.
        Restart(isKilled: true);
        Assert.Equal((gems + 12, 14, false), (User.Gem, Calendar.CalendarSave.TotalProgress, Calendar.IsDayClaimable));
    }

    [Fact]
    public void EveryChestThatIsDueOpensAndTheLastStartsANewRound()
    {
        ComeHome(user => (user.DailyReward.TotalProgress, user.DailyReward.ChestEntity.ClaimedChests) = (29, [0]));
        var reports = new Heard<ReportEvents.CalendarRewardClaimed>();
        // Day 30 is the second day of the fifth week, as 29 = 4 * 7 + 1. It makes the chests 1 and
        // 2 due together, so three shows follow: the gift and two chests.
        Game.Tap("Day2/Button");
        for (int show = 0; show < 3; show++)
            TapThroughShow();
        Settle();
        // The last chest is reported as the next round's.
        Assert.Equal(
            [1, 2 + 9],
            reports.Where(report => report.ClaimType == "calendar_chest").Select(report => report.RewardDay).Distinct()
        );
        // The last chest has moved the save to round 1. No chest can be claimed there (-1),
        // because the first one needs 38 days.
        Assert.Equal((1, -1, "none"), (Calendar.CalendarSave.ChestEntity.Week, Calendar.GetClaimableChestIndex(), Game.PopupName));
        Assert.False(Game.Master.IsUnlimitedEnergyPaused);
        Assert.Equal($"{User.Gem}", TextOf("MetaScreen/GemPanel"));

        Tap(Icon);
        // The track counts on from the round before: 30 days plus the 8 of the first chest.
        Assert.Equal(("30", "38"), (TextOf("DayCountText"), TextOf("ChestTrack/DayText")));
    }

    [Fact]
    public void AChestThatIsTakenFirstLeavesTheCalendarOpenForTodaysGift()
    {
        ComeHome(user => (user.DailyReward.TotalProgress, user.DailyReward.ChestEntity.ClaimedChests) = (29, [0]));
        var chests = Node.Root.GetComponentsInChildren<CalendarTrackChest>().ToList();
        // Each stands at the day that it names.
        var track = HeadlessEngine.FindVisibleNode("ChestTrack")!.WorldRect;
        // The distance from the left end, as a share of the width, times the days of a round gives
        // the day. At 0.6 of a track of 30 days that is day 18.
        Assert.Equal(
            chests.Select(chest => chest.DayText.Text),
            chests.Select(chest => $"{(chest.Node.WorldPosition.X - track.Min.X) / track.Width * Calendar.DaysPerChestRound:F0}")
        );
        // Read before the tap, because the skin on the track changes once the chest is taken.
        var look = chests[1].ChestFigure.Skin;
        Game.Tap(Camera.WorldToScreen(chests[1].Button.Node.WorldRect.Center));
        Game.RunUntil(() => PopupManager.IsPopupActive<RewardsShowPopup>());
        Assert.StartsWith(PopupManager.FindActivePopup<RewardsShowPopup>()!.ChestFigure.Skin, look);
        TapThroughShow();
        Settle();
        Assert.Equal((nameof(CalendarPopup), true), (Game.PopupName, Calendar.IsDayClaimable));
        Assert.Contains(1, Calendar.CalendarSave.ChestEntity.ClaimedChests);
        Assert.EndsWith("--open", chests[1].ChestFigure.Skin);
    }

    [Fact]
    public void AMissedDayBreaksAStreakButNotTheWayToTheChests()
    {
        ComeHome();
        Calendar.CalendarConfig.UseVolatileProgress = true;
        // Each pair holds the days until the next visit and the index expected then. After one day
        // the index rises to 1 and then 2; after two days one was missed, so it falls back to 0.
        foreach (var (daysAway, expectedDay) in new[] { (1, 1), (1, 2), (2, 0) })
        {
            Calendar.CalendarSave.CheckInToday();
            Game.ShiftClock(daysAway * Day);
            Game.RunFor(0.2f);
            Assert.Equal(expectedDay, Calendar.CurrentDayIndex);
        }
        // The total still counts all three check-ins, and the chests depend on it.
        Assert.Equal(3, Calendar.CalendarSave.TotalProgress);
    }

    [Fact]
    public void ACountBehindItsChestsIsRepaired()
    {
        (Calendar.CalendarSave.ChestEntity.Week, Calendar.CalendarSave.ChestEntity.ClaimedChests) = (1, [0]);
        ModelBench.Close();
        Calendar.RepairAndInitializeSave();
        // The first chest of the second round needs 30 + 8 days, so the repair raises the count to
        // 38.
        Assert.Equal(38, Calendar.CalendarSave.TotalProgress);
    }

    /// <summary>Nothing would ever begin the next round, as that comes with a chest.</summary>
    [Fact]
    public void WhereABalanceHasFewerChestsThanWereTakenTheNextRoundBegins()
    {
        // One number more than there are chests: with three chests this gives 0, 1, 2 and 3.
        Calendar.CalendarSave.ChestEntity.ClaimedChests = [.. Enumerable.Range(0, Calendar.CurrentChests.Count + 1)];
        ModelBench.Close();
        Calendar.RepairAndInitializeSave();
        Assert.Equal((1, 0), (Calendar.CalendarSave.ChestEntity.Week, Calendar.CalendarSave.ChestEntity.ClaimedChests.Count));
        // The count is set to the start of the new round, so its days begin at zero.
        Assert.Equal(Calendar.DaysBeforeChestRound, Calendar.CalendarSave.TotalProgress);
    }

    /// <summary>The configuration has changed since hers began, and today's gift waits.</summary>
    [Theory]
    [InlineData(30)]
    [InlineData(4, 12, 20, 28)]
    public void WithTheLastChestTheTrackIsThatOfTheNextRound(params int[] days)
    {
        ComeHome(user => (user.DailyReward.TotalProgress, user.DailyReward.ChestEntity.ClaimedChests) = (30, [0, 1]));
        // The list is replaced while the calendar is open. The track still shows the old chests,
        // so the next line can tap the last of them.
        Calendar.CalendarConfig.ChestConfigList = [.. days.Select(day => new Chest { RequiredDays = day })];
        Game.Tap(Camera.WorldToScreen(Node.Root.GetComponentsInChildren<CalendarTrackChest>().Last().Button.Node.WorldRect.Center));
        TapThroughShow();
        Settle();
        // The new chests are counted from the end of the old round: day 4 becomes 34, and day 30
        // becomes 60.
        Assert.Equal(
            days.Select(day => $"{30 + day}"),
            Node.Root.GetComponentsInChildren<CalendarTrackChest>().Select(chest => chest.DayText.Text)
        );
        Tap("Day3/Button");
        Assert.Equal(31, Calendar.CalendarSave.TotalProgress);
    }

    [Fact]
    public void WithoutChestsInTheConfigurationThereIsNoCalendar()
    {
        ComeHome();
        Assert.True(Sees(Icon));
        var calendar = (JObject)RemoteFeatures.Calendar.BuiltInJson.DeepClone();
        // The parent of the value is its JProperty. Removing that drops the whole member, and the
        // clone keeps the built-in JSON unchanged.
        calendar["ChestConfigList"]!.Parent!.Remove();
        Game.StartFakeServices().PublishFeature(RemoteFeatures.Calendar.Key, calendar);
        Restart();
        Assert.False(Sees(Icon));
    }

    /// <summary>Its second round began after the last chest of the first, wherever that stands.</summary>
    [Fact]
    public void AnOlderRecordGoesOnInItsRoundThoughTheChestsStandInNoOrder()
    {
        // Reversed, the list ends with day 8. The expected 30 shows that the latest day counts and
        // not the last entry.
        Calendar.CalendarConfig.ChestConfigList.Reverse();
        User.DailyReward.ChestEntity = new(true) { Week = 1 };
        ModelBench.Close();
        Calendar.RepairAndInitializeSave();
        Assert.Equal(30, Calendar.DaysBeforeChestRound);
    }

    [Fact]
    public void AnAdDoublesOnlyTheFirstKind()
    {
        var gems = User.Gem;
        var (payment, report) = Calendar.ClaimDay(Calendar.GetDailyRewards()[13]);
        // Counted after the claim has paid once, so that the comparison shows whether doubling
        // adds boosters. Gems go from 12 to 24.
        var boosters = User.GetTotalBoosterCount();
        DailyCalendarHandler.GrantDoubledReward(payment, report);
        Assert.Equal((gems + 24, boosters, 1), (User.Gem, User.GetTotalBoosterCount(), Calendar.CalendarSave.TotalProgress));
    }

    [Fact]
    public void ReportsNameEachThingThatAWeeksBoxHeld()
    {
        var reports = new Heard<ReportEvents.CalendarRewardClaimed>();
        Calendar.ClaimSeventhDay(
            new()
            {
                ID = 14,
                GameplayBoosters = [new() { Id = 2, Quantity = 3 }],
                UnlimitedEnergy = new() { Duration = 5 },
                Item = new() { Id = 11, Level = 2 },
                SurpriseBox = true,
            }
        );
        // The id of the surprise box is not part of the input, so it is read from the newest
        // active reward.
        Assert.Equal(
            ["3 booster_2", "5 unlimited_energy", "1 item_11_2", $"1 surprise_box_{User.ActiveRewards[^1].SetID}"],
            reports.Select(report => $"{report.Amount} {report.RewardName}")
        );
        // Day 14 closes the second week, hence 2, and a seventh day is reported as 0.
        Assert.All(reports, report => Assert.Equal((2, 0), (report.CalendarType, report.RewardDay)));
    }
}
