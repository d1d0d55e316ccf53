using Tests.TasksTests;

namespace Tests.RecurringEventsTests;

/// <summary>A player who has joined an event can play until the announced end, and gets the rewards once.</summary>
public sealed class JoinedEventTests
{
    private const int SecondsPerHour = 3600,
        SecondsPerDay = 24 * SecondsPerHour;

    public static TheoryData<string> AllFeatureNames =>
        [.. TimedEventTestGame.EventIdsAndStartDelaysByName.Keys, "Garden", "Season", "Album"];

    public static TheoryData<string> RecurringEventNames => [.. TimedEventTestGame.EventIdsAndStartDelaysByName.Keys];

    public static TheoryData<string, int> FeaturesWithSecondsAfterEnd
    {
        get
        {
            TheoryData<string, int> cases = [];
            foreach (var name in TimedFeatureTestGame.FeatureNames.Append("Album"))
            foreach (var seconds in (int[])[2 * SecondsPerHour, SecondsPerDay, 7 * SecondsPerDay])
                cases.Add(name, seconds);
            return cases;
        }
    }

    public static TheoryData<string, double, int> FeaturesWithScheduleChanges
    {
        get
        {
            TheoryData<string, double, int> cases = [];
            foreach (var name in (string[])["Season", "Album", "Trail", "PinataParty", "Garden", "Party"])
            foreach (var (durationFactor, hoursLater) in ((double, int)[])[(1.5, 0), (0.5, 0), (1, 5)])
                cases.Add(name, durationFactor, hoursLater);
            return cases;
        }
    }

    [Fact]
    public void TheEventPopupOnTheBoardShowsPicturesAndHelpAndLetsThePlayerClaimAStep()
    {
        using var game = JoinFeatureAndEarnReward("PinataParty");
        game.GoToBoard();
        var party = game.Master.FeatureManager.GetHandlerEvenIfUninitialized<RecurringEventHandlerBase>(FeatureIDs.PinataParty)!;
        party.OpenEventPopup();
        game.EarnReward();
        game.RunUntil(() => game.AcceptsInput);
        var popup = PopupManager.FindTopLayerPopup<RecurringEventPopup>()!;
        AssertEachStepHasThePictureOfItsPinata();
        AssertHelpShowsTwoSweetsThatMerge();

        var claimedStep = party.CurrentStepNumber;
        game.TapNode(popup.PlayButton.Node);
        game.RunFor(6);
        Assert.Equal(claimedStep + 1, party.CurrentStepNumber);
        Assert.Equal("board", game.ScreenName);

        void AssertEachStepHasThePictureOfItsPinata() =>
            Assert.Equal(
                party.Steps.Select(reward => $"{reward.Id}"),
                popup.StepTrack!.StepViews.Select(step => step.StepImage!.Sprite!.Name.Split('-')[^1])
            );

        void AssertHelpShowsTwoSweetsThatMerge()
        {
            game.Tap("InfoButton");
            game.RunFor(2);
            var help = PopupManager.FindActivePopup<RecurringEventInfoPopup>()!;
            Assert.All(help.CurrencyImages, sweet => Assert.EndsWith("_1", sweet.Sprite!.Name));
            Assert.EndsWith("_2", help.Level2CurrencyPicture!.Sprite!.Name);
            game.PressKey(Key.Escape);
            game.RunFor(1);
        }
    }

    /// <summary>Otherwise the board would be visible for a moment before the rewards show.</summary>
    [Fact]
    public void TheSmashedPinataStaysOpenUntilTheRewardPresentationCoversIt()
    {
        using var game = JoinFeatureAndEarnReward("PinataParty");
        game.StartClaimingReward();
        game.RunUntil(() => game.PopupName == nameof(RecurringEventUniqueRewardPopup) && game.AcceptsInput);
        game.RunFor(1);
        game.CloseTopPopup();
        game.RunUntil(() => PopupManager.IsPopupActive<RewardPresentationPopup>());
        var show = PopupManager.FindActivePopup<RewardPresentationPopup>()!;
        game.RunUntil(() =>
        {
            Assert.True(PopupManager.IsPopupActive<RecurringEventUniqueRewardPopup>());
            return show.Background.Alpha > 0.95f;
        });
        game.RunFor(1);
        Assert.False(PopupManager.IsPopupActive<RecurringEventUniqueRewardPopup>());
    }

    [Theory]
    [MemberData(nameof(FeaturesWithSecondsAfterEnd))]
    public void APlayerWhoReturnsLongAfterTheEndGetsTheRewardsAndTheEndPopupOnce(string featureName, int secondsAfterEnd)
    {
        using var game = JoinFeatureAndEarnReward(featureName);
        var expectedRewards = game.ExpectedRewardNames;
        game.Restart(game.SecondsUntilEnd + secondsAfterEnd);
        game.RunFor(5);
        game.GoHomeAndCloseAllPopups();
        AssertRewardsAndEndPopups(game, FormatRewardNames(expectedRewards), game.GetExpectedEndPopupCount(hasJoined: true));
    }

    [Theory]
    [MemberData(nameof(RecurringEventNames))]
    public void EachEventRunStartsAfterTheEndPopupOfThePreviousOneAndWithoutItsProgress(string name)
    {
        using var game = (TimedEventTestGame)TimedFeatureTestGame.CreateGame(name);
        game.AcceptInvitation();
        game.CloseAllPopups();
        var dataAfterJoining = game.SavedEventAsText;
        game.EarnReward();
        game.PublishConfig(PublishedConfigChange.EachWeek);
        ComeBackAWeekAfterTheEnd();
        Assert.Equal(dataAfterJoining, game.SavedEventAsText);

        game.EarnReward();
        StayInTheGameUntilTheNextEventRun();
        const int EndedEventRuns = 2;
        Assert.Equal(EndedEventRuns, game.ShownEndPopupCount);
        Assert.InRange(game.SecondsUntilEnd, 6 * SecondsPerDay, 7 * SecondsPerDay);
        Assert.True(game.IsJoined);

        void ComeBackAWeekAfterTheEnd()
        {
            game.Restart(game.SecondsUntilEnd + 7 * SecondsPerDay);
            game.GoHomeAndCloseAllPopups();
        }

        void StayInTheGameUntilTheNextEventRun()
        {
            game.ShiftClock(game.SecondsUntilEnd + 1);
            game.RunFor(1);
            game.CloseAllPopups();
            game.GoHomeAndCloseAllPopups();
        }
    }

    [Theory]
    [InlineData("PinataParty")]
    [InlineData("HatTrick")]
    [InlineData("PoolRace")]
    public void AnEventThatIsSwitchedOffShowsItsEndPopupAndThenNoIcon(string featureName)
    {
        using var game = JoinFeatureAndEarnReward(featureName);
        game.PublishConfig(PublishedConfigChange.Off);
        const int FourWeeks = 4 * 7 * SecondsPerDay;
        game.Restart(FourWeeks);
        game.GoHomeAndCloseAllPopups();
        Assert.Equal(1, game.ShownEndPopupCount);
        Assert.Empty(Node.Root.GetComponentsInChildren<RecurringEventHomeIcon>(activeOnly: true));
    }

    [Fact]
    public void APlayerWhoHasCompletedTheEventIsNotInvitedAgainWhenTheCalendarChanges()
    {
        using var game = (TimedEventTestGame)TimedFeatureTestGame.CreateGame("PinataParty");
        game.AcceptInvitation();
        game.CloseAllPopups();
        var party = CurrentGame.Features!.GetHandler<RecurringEventHandlerBase>(FeatureIDs.PinataParty)!;
        party.AdvanceByCompletedSteps(party.Steps.Count);
        game.Restart();
        game.GoHomeAndCloseAllPopups();
        AssertEventIsOver();
        game.PublishConfig(PublishedConfigChange.EachWeek);
        // The game reads the new calendar when it starts.
        game.Restart(60);
        game.GoHomeAndCloseAllPopups();
        AssertEventIsOver();

        void AssertEventIsOver()
        {
            Assert.Equal(1, game.ShownEndPopupCount);
            Assert.False(game.IsJoined);
        }
    }

    [Theory]
    [MemberData(nameof(AllFeatureNames))]
    public void OnlySwitchingAnEventOffEndsItForPlayersWhoHaveJoined(string featureName)
    {
        using var game = JoinFeatureAndEarnReward(featureName);
        var rewardsBeforeEnd = FormatRewardNames(game.GrantedRewardNames);
        var rewardsAfterEnd = FormatRewardNames(game.ExpectedRewardNames);
        AssertEventGoesOnAfter(PublishedConfigChange.NoCalendar);
        AssertEventGoesOnAfter(PublishedConfigChange.ForOlderPlayers);
        AssertEventGoesOnAfter(PublishedConfigChange.Unplayable);
        AssertEventGoesOnAfter(PublishedConfigChange.NextWeek);
        AssertEventGoesOnAfter(PublishedConfigChange.AsItWas);

        AssertSwitchingOffEndsEvent();
        AssertEventContinuesUntilItsUsualEndWhenSwitchedOnAgain();

        void AssertSwitchingOffEndsEvent()
        {
            PublishAndRestart(PublishedConfigChange.Off);
            AssertRewardsAndEndPopups(game, rewardsAfterEnd, endPopupCount: 1);
        }

        void AssertEventContinuesUntilItsUsualEndWhenSwitchedOnAgain()
        {
            PublishAndRestart(PublishedConfigChange.AsItWas);
            AssertRewardsAndEndPopups(game, rewardsAfterEnd, endPopupCount: 1);
            game.Restart(game.SecondsUntilEnd + 1);
            game.GoHomeAndCloseAllPopups();
            AssertRewardsAndEndPopups(game, rewardsAfterEnd, endPopupCount: 2);
        }
        void AssertEventGoesOnAfter(PublishedConfigChange change)
        {
            var secondsUntilEnd = game.SecondsUntilEnd;
            PublishAndRestart(change);
            Assert.Equal($"{change}: {rewardsBeforeEnd}", $"{change}: {FormatRewardNames(game.GrantedRewardNames)}");
            Assert.Equal(0, game.ShownEndPopupCount);
            Assert.InRange(game.SecondsUntilEnd, 1, secondsUntilEnd);
        }

        void PublishAndRestart(PublishedConfigChange change)
        {
            game.PublishConfig(change);
            game.Restart(60);
            game.GoHomeAndCloseAllPopups();
        }
    }

    /// <summary>A changed duration or start time applies only to later event runs.</summary>
    [Theory]
    [MemberData(nameof(FeaturesWithScheduleChanges))]
    public void AChangedScheduleDoesNotMoveTheEndOfTheCurrentEventRun(string featureName, double durationFactor, int hoursLater)
    {
        using var game = JoinFeatureAndEarnReward(featureName);
        var rewardsBeforeEnd = FormatRewardNames(game.GrantedRewardNames);
        var rewardsAfterEnd = FormatRewardNames(game.ExpectedRewardNames);
        var originalEnd = GetEndMs();
        game.PublishSchedule(durationFactor, hoursLater);
        game.Restart(60);
        game.GoHomeAndCloseAllPopups();
        Assert.Equal(originalEnd, GetEndMs());
        AssertRewardsAndEndPopups(game, rewardsBeforeEnd, endPopupCount: 0);

        game.Restart(game.SecondsUntilEnd + 1);
        game.GoHomeAndCloseAllPopups();
        AssertRewardsAndEndPopups(game, rewardsAfterEnd, game.GetExpectedEndPopupCount(hasJoined: true));

        long GetEndMs() => DateUtils.GetCurrentUnixMilliseconds() + (long)Math.Round(1000 * game.SecondsUntilEnd);
    }

    private static string FormatRewardNames(IEnumerable<string> rewardNames) => string.Join(' ', rewardNames);

    private static void AssertRewardsAndEndPopups(TimedFeatureTestGame game, string grantedRewards, int endPopupCount)
    {
        Assert.Equal(grantedRewards, FormatRewardNames(game.GrantedRewardNames));
        Assert.Equal(endPopupCount, game.ShownEndPopupCount);
    }

    private static TimedFeatureTestGame JoinFeatureAndEarnReward(string featureName)
    {
        var game = TimedFeatureTestGame.CreateGame(featureName);
        game.AcceptInvitation();
        game.CloseAllPopups();
        game.EarnReward();
        return game;
    }
}
