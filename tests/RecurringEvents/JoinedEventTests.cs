using Tests.TasksTests;

namespace Tests.RecurringEventsTests;

/// <summary>A player who has joined an event can play until the announced end, and gets the rewards once.</summary>
public sealed class JoinedEventTests
{
    private const int Hour = 3600,
        Day = 24 * Hour;

    public static TheoryData<string> AllFeatures => [.. TimedEvent.EventsByName.Keys, "Garden", "Season", "Album"];

    public static TheoryData<string> RecurringEvents => [.. TimedEvent.EventsByName.Keys];

    public static TheoryData<string, int> FeaturesAndAbsences
    {
        get
        {
            TheoryData<string, int> cases = [];
            foreach (var name in TimedFeatureGame.FeatureNames.Append("Album"))
            foreach (var seconds in (int[])[2 * Hour, Day, 7 * Day])
                cases.Add(name, seconds);
            return cases;
        }
    }

    public static TheoryData<string, double, int> FeaturesAndScheduleChanges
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
    public void TheClaimButtonOfThePopupWorksOnTheBoard()
    {
        using var game = JoinAndEarn("PinataParty");
        game.GoToBoard();
        var party = game.Master.MasterFeatureHandler.GetHandlerEvenIfUninitialized<RecurringEventHandlerBase>(FeatureIDs.PinataParty)!;
        party.OpenPopup();
        game.EarnReward();
        game.RunUntil(() => game.AcceptsInput);
        var (step, popup) = (party.Step, PopupManager.FindTopLayerPopup<RecurringEventPopup>()!);

        // Each step has the picture of its own piñata.
        Assert.Equal(
            party.Rewards.Select(reward => $"{reward.Id}"),
            popup.StepTrack!.Steps.Select(each => each.StepImage!.Sprite!.Name.Split('-')[^1])
        );

        // The help shows a sweet and the next level that two of them merge to.
        game.Tap("InfoButton");
        game.RunFor(2);
        var info = PopupManager.FindActivePopup<RecurringEventInfoPopup>()!;
        Assert.All(info.CurrencyImages, sweet => Assert.EndsWith("_1", sweet.Sprite!.Name));
        Assert.EndsWith("_2", info.MergedCurrencyPicture!.Sprite!.Name);
        game.PressKey(Key.Escape);
        game.RunFor(1);
        game.TapOn(popup.PlayButton.Node);
        game.RunFor(6);
        Assert.Equal((step + 1, "board"), (party.Step, game.ScreenName));
    }

    /// <summary>
    /// If the popup of the smashed piñata closed earlier, the board would be visible for a moment before the rewards show.
    /// </summary>
    [Fact]
    public void TheSmashedPinataStaysOpenUntilTheRewardsShowCoversIt()
    {
        using var game = JoinAndEarn("PinataParty");
        game.BeginClaim();
        game.RunUntil(() => game.PopupName == nameof(RecurringEventUniqueRewardPopup) && game.AcceptsInput);
        game.RunFor(1);
        game.CloseTopPopup();
        game.RunUntil(() => PopupManager.IsPopupActive<RewardsShowPopup>());
        var show = PopupManager.FindActivePopup<RewardsShowPopup>()!;
        game.RunUntil(() =>
        {
            Assert.True(PopupManager.IsPopupActive<RecurringEventUniqueRewardPopup>());
            return show.Background.Alpha > 0.95f;
        });
        game.RunFor(1);
        Assert.False(PopupManager.IsPopupActive<RecurringEventUniqueRewardPopup>());
    }

    [Theory]
    [MemberData(nameof(FeaturesAndAbsences))]
    public void APlayerWhoReturnsLongAfterTheEndGetsTheRewardsAndTheEndPopupOnce(string name, int seconds)
    {
        using var game = JoinAndEarn(name);
        var expectedRewards = game.ExpectedRewards;
        game.Restart(game.SecondsLeft + seconds);
        game.RunFor(5);
        game.ComeHome();
        AssertRewardsAndEndPopups(game, Join(expectedRewards), game.CountDueEndPopups(hasJoined: true));
    }

    [Theory]
    [MemberData(nameof(RecurringEvents))]
    public void AnEventRunThatFollowsDirectlyStartsWithoutProgressOfTheLast(string name)
    {
        using var game = (TimedEvent)TimedFeatureGame.Create(name);
        game.Join();
        game.CloseAllPopups();
        var dataAfterJoining = game.SavedData;
        game.EarnReward();
        game.PublishConfig(ConfigChange.EachWeek);
        game.Restart(game.SecondsLeft + 7 * Day);
        game.ComeHome();
        Assert.Equal(dataAfterJoining, game.SavedData);

        // The second event run ends as well, and a third begins.
        game.EarnReward();
        game.ShiftClock(game.SecondsLeft + 1);
        game.RunFor(1);
        game.CloseAllPopups();
        game.ComeHome();
        Assert.Equal(2, game.EndPopupCount);
        Assert.InRange(game.SecondsLeft, 6 * Day, 7 * Day);
        Assert.True(game.IsJoined);
    }

    [Theory]
    [InlineData("PinataParty")]
    [InlineData("HatTrick")]
    [InlineData("PoolRace")]
    public void AnEventThatIsSwitchedOffShowsItsEndPopupAndThenNoIcon(string name)
    {
        using var game = JoinAndEarn(name);
        game.PublishConfig(ConfigChange.Off);
        game.Restart(4 * 7 * Day);
        game.ComeHome();
        Assert.Equal(1, game.EndPopupCount);
        Assert.Empty(Node.Root.GetComponentsInChildren<RecurringEventHomeIcon>(activeOnly: true));
    }

    [Fact]
    public void APlayerWhoHasCompletedTheEventIsNotInvitedAgainWhenTheCalendarChanges()
    {
        using var game = (TimedEvent)TimedFeatureGame.Create("PinataParty");
        game.Join();
        game.CloseAllPopups();
        var party = CurrentGame.Features!.GetHandler<RecurringEventHandlerBase>(FeatureIDs.PinataParty)!;
        party.IncrementStep(party.Rewards.Count);
        game.Restart();
        game.ComeHome();
        Assert.Equal((1, false), (game.EndPopupCount, game.IsJoined));
        game.PublishConfig(ConfigChange.EachWeek);
        game.Restart(60);
        game.ComeHome();
        Assert.Equal((1, false), (game.EndPopupCount, game.IsJoined));
    }

    [Theory]
    [MemberData(nameof(AllFeatures))]
    public void NoChangeOfTheConfigExceptSwitchingOffEndsAnEventThatThePlayerHasJoined(string name)
    {
        using var game = JoinAndEarn(name);
        var (paid, expectedRewards, left) = (Join(game.GrantedRewards), game.ExpectedRewards, game.SecondsLeft);
        foreach (
            var plan in (ConfigChange[])
                [
                    ConfigChange.NoCalendar,
                    ConfigChange.ForOlderPlayers,
                    ConfigChange.Unplayable,
                    ConfigChange.NextWeek,
                    ConfigChange.AsItWas,
                ]
        )
        {
            game.PublishConfig(plan);
            game.Restart(60);
            game.ComeHome();
            Assert.Equal((plan, paid), (plan, Join(game.GrantedRewards)));
            Assert.Equal(0, game.EndPopupCount);
            Assert.InRange(game.SecondsLeft, 1, left);
        }

        // Switching the event off ends it and grants its rewards. When it is switched on again, it goes on until its usual end.
        game.PublishConfig(ConfigChange.Off);
        game.Restart(60);
        game.ComeHome();
        AssertRewardsAndEndPopups(game, Join(expectedRewards), endPopups: 1);
        game.PublishConfig(ConfigChange.AsItWas);
        game.Restart(60);
        game.ComeHome();
        AssertRewardsAndEndPopups(game, Join(expectedRewards), endPopups: 1);
        game.Restart(game.SecondsLeft + 1);
        game.ComeHome();
        AssertRewardsAndEndPopups(game, Join(expectedRewards), endPopups: 2);
    }

    /// <summary>A new duration or start time counts from the next event run on.</summary>
    [Theory]
    [MemberData(nameof(FeaturesAndScheduleChanges))]
    public void AChangedScheduleDoesNotMoveTheEndOfTheCurrentEventRun(string name, double durationFactor, int hoursLater)
    {
        using var game = JoinAndEarn(name);
        var (paid, expectedRewards, end) = (Join(game.GrantedRewards), string.Join(' ', game.ExpectedRewards), GetEndMs());
        game.PublishSchedule(durationFactor, hoursLater);
        game.Restart(60);
        game.ComeHome();
        Assert.Equal(end, GetEndMs());
        AssertRewardsAndEndPopups(game, paid, endPopups: 0);
        game.Restart(game.SecondsLeft + 1);
        game.ComeHome();
        AssertRewardsAndEndPopups(game, expectedRewards, game.CountDueEndPopups(hasJoined: true));

        long GetEndMs() => DateUtils.GetCurrentMilliseconds() + (long)Math.Round(1000 * game.SecondsLeft);
    }

    private static string Join(IEnumerable<string> rewards) => string.Join(' ', rewards);

    private static void AssertRewardsAndEndPopups(TimedFeatureGame game, string grantedRewards, int endPopups)
    {
        Assert.Equal(grantedRewards, Join(game.GrantedRewards));
        Assert.Equal(endPopups, game.EndPopupCount);
    }

    /// <summary>Joins an event and earns enough for a reward.</summary>
    private static TimedFeatureGame JoinAndEarn(string name)
    {
        var game = TimedFeatureGame.Create(name);
        game.Join();
        game.CloseAllPopups();
        game.EarnReward();
        return game;
    }
}
