using Tests.TasksTests;

namespace Tests.RecurringEventsTests;

/// <summary>Who has joined plays to the end that she was told, and is paid once.</summary>
public sealed class JoinedTurnTests
{
    private const int Hour = 3600,
        Day = 24 * Hour;

    public static TheoryData<string> Names => [.. TimedEvent.Turns.Keys, "Garden", "Season", "Album"];

    public static TheoryData<string> Events => [.. TimedEvent.Turns.Keys];

    public static TheoryData<string, int> Absences
    {
        get
        {
            TheoryData<string, int> cases = [];
            foreach (var name in LastMinute.Names.Append("Album"))
            foreach (var seconds in (int[])[2 * Hour, Day, 7 * Day])
                cases.Add(name, seconds);
            return cases;
        }
    }

    public static TheoryData<string, double, int> Schedules
    {
        get
        {
            TheoryData<string, double, int> cases = [];
            foreach (var name in (string[])["Season", "Album", "Trail", "PinataParty", "Garden", "Party"])
            foreach (var (share, hours) in ((double, int)[])[(1.5, 0), (0.5, 0), (1, 5)])
                cases.Add(name, share, hours);
            return cases;
        }
    }

    [Fact]
    public void ThePopupsButtonClaimsOnTheBoardAsItSays()
    {
        using var game = Join("PinataParty");
        game.GoToBoard();
        var party = game.Master.MasterFeatureHandler.GetHandlerEvenIfUninitialized<RecurringEventHandlerBase>(FeatureIDs.PinataParty)!;
        party.OpenPopup();
        game.Earn();
        game.RunUntil(() => game.AcceptsInput);
        var (step, popup) = (party.Step, PopupManager.FindTopLayerPopup<RecurringEventPopup>()!);
        // Each step shows the pinata that will hang there.
        Assert.Equal(
            party.Rewards.Select(reward => $"{reward.Id}"),
            popup.StepTrack!.Steps.Select(each => each.StepImage!.Sprite!.Name.Split('-')[^1])
        );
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

    /// <summary>Between what she has smashed and the show of what was in it, the board does not flash up.</summary>
    [Fact]
    public void AShowTakesTheStageWithoutAGap()
    {
        using var game = Join("PinataParty");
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
    [MemberData(nameof(Absences))]
    public void HoweverLateSheComesBackItIsPaidAndTold(string name, int seconds)
    {
        using var game = Join(name);
        var reached = game.Reached;
        game.Restart(game.SecondsLeft + seconds);
        game.RunFor(5);
        game.ComeHome();
        Assert.Equal((string.Join(' ', reached), game.CountDueFarewells(hasJoined: true)), (string.Join(' ', game.Paid), game.Farewells));
    }

    [Theory]
    [MemberData(nameof(Events))]
    public void ATurnStraightAfterTheLastBeginsWithNothingOfIt(string name)
    {
        using var game = (TimedEvent)LastMinute.Of(name);
        game.Join();
        game.BeQuiet();
        var asJoined = game.Kept;
        game.Earn();
        game.Deliver(Plan.EachWeek);
        game.Restart(game.SecondsLeft + 7 * Day);
        game.ComeHome();
        Assert.Equal(asJoined, game.Kept);
        game.Earn();
        game.ShiftClock(game.SecondsLeft + 1);
        game.RunFor(1);
        game.BeQuiet();
        game.ComeHome();
        Assert.Equal(2, game.Farewells);
        Assert.InRange(game.SecondsLeft, 6 * Day, 7 * Day);
        Assert.True(game.IsJoined);
    }

    [Theory]
    [InlineData("PinataParty")]
    [InlineData("HatTrick")]
    [InlineData("PoolRace")]
    public void WhatIsSwitchedOffInvitesNobodyAfterItsLastFarewell(string name)
    {
        using var game = Join(name);
        game.Deliver(Plan.Off);
        game.Restart(4 * 7 * Day);
        game.ComeHome();
        Assert.Equal(1, game.Farewells);
        Assert.Empty(Node.Root.GetComponentsInChildren<RecurringEventHomeIcon>(activeOnly: true));
    }

    [Fact]
    public void WhoHasWonAllIsNotAskedAgainWhenTheCalendarMovesTheTurn()
    {
        using var game = (TimedEvent)LastMinute.Of("PinataParty");
        game.Join();
        game.BeQuiet();
        var party = CurrentGame.Features!.GetHandler<RecurringEventHandlerBase>(FeatureIDs.PinataParty)!;
        party.IncrementStep(party.Rewards.Count);
        game.Restart();
        game.ComeHome();
        Assert.Equal((1, false), (game.Farewells, game.IsJoined));
        game.Deliver(Plan.EachWeek);
        game.Restart(60);
        game.ComeHome();
        Assert.Equal((1, false), (game.Farewells, game.IsJoined));
    }

    [Theory]
    [MemberData(nameof(Names))]
    public void WhateverDesignersChangeSheGoesOn(string name)
    {
        using var game = Join(name);
        var (paid, reached, left) = (string.Join(' ', game.Paid), game.Reached, game.SecondsLeft);
        foreach (var plan in (Plan[])[Plan.NoCalendar, Plan.ForOlderPlayers, Plan.Unplayable, Plan.NextWeek, Plan.AsItWas])
        {
            game.Deliver(plan);
            game.Restart(60);
            game.ComeHome();
            Assert.Equal((plan, paid, 0), (plan, string.Join(' ', game.Paid), game.Farewells));
            Assert.InRange(game.SecondsLeft, 1, left);
        }

        // A switch is an end like any other, and is taken back like any other that came too early.
        game.Deliver(Plan.Off);
        game.Restart(60);
        game.ComeHome();
        Assert.Equal((string.Join(' ', reached), 1), (string.Join(' ', game.Paid), game.Farewells));
        game.Deliver(Plan.AsItWas);
        game.Restart(60);
        game.ComeHome();
        Assert.Equal((string.Join(' ', reached), 1), (string.Join(' ', game.Paid), game.Farewells));
        game.Restart(game.SecondsLeft + 1);
        game.ComeHome();
        Assert.Equal((string.Join(' ', reached), 2), (string.Join(' ', game.Paid), game.Farewells));
    }

    /// <summary>Other lengths and beginnings are those of the next turn.</summary>
    [Theory]
    [MemberData(nameof(Schedules))]
    public void WhatRunsGoesOnToTheEndThatItNamed(string name, double share, int hours)
    {
        using var game = Join(name);
        var (paid, reached, end) = (string.Join(' ', game.Paid), string.Join(' ', game.Reached), End());
        game.Reschedule(share, hours);
        game.Restart(60);
        game.ComeHome();
        Assert.Equal((paid, end, 0), (string.Join(' ', game.Paid), End(), game.Farewells));
        game.Restart(game.SecondsLeft + 1);
        game.ComeHome();
        Assert.Equal((reached, game.CountDueFarewells(hasJoined: true)), (string.Join(' ', game.Paid), game.Farewells));

        long End() => DateUtils.GetCurrentMilliseconds() + (long)Math.Round(1000 * game.SecondsLeft);
    }

    private static LastMinute Join(string name)
    {
        var game = LastMinute.Of(name);
        game.Join();
        game.BeQuiet();
        game.Earn();
        return game;
    }
}
