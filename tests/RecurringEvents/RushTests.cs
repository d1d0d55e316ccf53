using Tests.TasksTests;

namespace Tests.RecurringEventsTests;

/// <summary>The map drives what was earned, and pays what lies by the road, once.</summary>
public sealed class RushTests
{
    /// <summary>Steps of 10 and 20 miles, with small prizes at 3 and 7, then at 5 and 12. Each pays gems of its own amount.</summary>
    private static EventWeek Join()
    {
        var game = new EventWeek(EventWeek.Rush).Join();
        var steps = game.Record!.SavedActiveRewards;
        steps.RemoveRange(2, steps.Count - 2);
        (steps[0].NeededPoint, steps[0].SupRewards) = (10, [Small(3, 1), Small(4, 2)]);
        (steps[1].NeededPoint, steps[1].SupRewards) = (20, [Small(5, 8), Small(7, 16)]);
        foreach (var (i, step) in steps.Index())
        {
            (step.Items, step.Boosters) = (null!, null!);
            step.Collectables = [new() { Id = 62, Quantity = i == 0 ? 4 : 32 }];
        }
        game.User.SaveBoard();
        return game;
    }

    private static SupReward Small(int miles, int gems) =>
        new() { NeededPoint = miles, Collectables = [new() { Id = 62, Quantity = gems }] };

    private static void OpenMap(EventWeek game)
    {
        game.Tap("RushIcon/PopupButton");
        game.RunUntil(() => game.PopupName == nameof(RushMapPopup));
    }

    private static void CloseMap(EventWeek game)
    {
        game.Rest();
        game.PressKey(Key.Escape);
        game.RunFor(4);
        Assert.Equal(("none", true), (game.PopupName, game.AcceptsInput));
    }

    [Theory]
    [InlineData(10, 1 + 2 + 4)]
    [InlineData(30, 1 + 2 + 4 + 8 + 16 + 32)]
    public void MilesThatComeWhileTheMapIsOpenAtHomeAreDrivenFromThere(int miles, int paid)
    {
        using var game = Join();
        game.ComeHomeTo(() => false);
        game.Tap("RecurringEventHomeIcon/Button");
        game.RunUntil(() => game.PopupName == nameof(RushMapPopup) && game.AcceptsInput);
        var gems = game.User.Gem;
        game.Points(miles);
        game.Tap("PlayButton");
        game.RunFor(1);
        Assert.Equal((nameof(RushMapPopup), gems + paid), (game.PopupName, game.User.Gem));
    }

    [Fact]
    public void AnEndThatIsTakenBackPaysNothingTwice()
    {
        using var game = Join();
        game.Points(4);
        OpenMap(game);
        CloseMap(game);
        game.Restart(30 * EventWeek.Day);
        game.ComeHomeTo(() => game.Record!.IsFinishedCompletely);
        Assert.True(game.Record!.IsFinishedCompletely);
        game.Restart(-30 * EventWeek.Day);
        game.GoToBoard();
        Assert.Equal((false, 4), (game.Record!.IsFinishedCompletely, game.Record.Progress));
        var gems = game.User.Gem;
        OpenMap(game);
        Assert.Equal(gems, game.User.Gem);
    }

    [Theory]
    [InlineData(2, null)]
    [InlineData(4, "1")]
    [InlineData(15, "4")]
    public void TheVanAtHomeCountsEveryPrizeThatWaitsByTheRoad(int miles, string? badge)
    {
        using var game = Join();
        game.Points(miles);
        game.ComeHomeTo(() => false);
        var icon = Node.Root.GetComponentInChildren<RecurringEventHomeIcon>()!;
        Assert.Equal(badge, Badge());
        game.Tap("RecurringEventHomeIcon/Button");
        game.Rest();
        Assert.Null(Badge());

        string? Badge() => icon.NotificationBadge is { Badge.Active: true } shown ? shown.NotificationText.Text : null;
    }

    [Fact]
    public void TheBarIsSeenToFillUpBeforeItTurnsIntoTheClaim()
    {
        using var game = Join();
        game.Points(10);
        var icon = Node.Root.GetComponentInChildren<RushIcon>()!;
        Assert.True(icon.ProgressParent.Active);
        game.RunFor(icon.ProgressBar.Duration + 0.1f);
        Assert.Equal((false, true), (icon.ProgressParent.Active, icon.ClaimableParent.Active));
    }

    [Fact]
    public void TheMilesOfAServedCustomerFlyToTheVanAndAreCountedThere()
    {
        using var game = Join();
        var icon = Node.Root.GetComponentInChildren<RushIcon>()!;
        var before = icon.ProgressBar.ProgressTextRatio!.Text;
        game.PutTaskItems();
        game.RunFor(1.5f);
        game.Tap("DoneButton");
        Assert.True(game.Handler.Progress > 0);
        // Not before they are there.
        Assert.Equal(before, icon.ProgressBar.ProgressTextRatio.Text);
        game.RunUntil(() => icon.ProgressBar.ProgressTextRatio.Text == $"{game.Handler.Progress}/10");
    }

    [Fact]
    public void StepsBeyondTheDrawnRoadLieAtItsEnd()
    {
        List<RecurringRewardData> steps = [.. Enumerable.Range(1, 4).Select(id => new RecurringRewardData { Id = id, NeededPoint = 10 })];
        var road = new RushRoad(
            steps,
            new()
            {
                Road =
                [
                    [0, 0],
                    [0, 100],
                ],
                ChestPositionPercentages = [0, 0.4f, 0.8f],
            }
        );
        Assert.Equal(
            [0.2f, 0.6f, 0.8f, 0.8f, 0.8f],
            Enumerable.Range(1, 5).Select(step => MathF.Round(road.GetRoadFraction(new(step, 5)), 3))
        );
    }

    /// <summary>Reports tell the small prizes of the step that lie behind her, the miles since the last, and those to the next.</summary>
    [Fact]
    public void EachPrizeIsPaidOnceAndTheRestOfTheMilesStays()
    {
        using var game = Join();
        var gems = game.User.Gem;
        game.Points(4);
        OpenMap(game);
        Assert.Equal(gems + 1, game.User.Gem);
        var prize = Node.Root.GetComponentsInChildren<RushMapReward>()[0];
        game.RunUntil(() => prize.AmountText.Node.Active);
        Assert.Equal("+1", prize.AmountText.Text);
        CloseMap(game);
        Assert.EndsWith("_1_1_1_3", game.Handler.GetReportedProgress(0));

        game.Points(11);
        OpenMap(game);
        // The ring still tells of the step that the van is in.
        Assert.Equal(10, ((RushMapPopup)game.Popup!).StepProgressRing.Max);
        Assert.Equal((2, 5, gems + 1 + 2 + 4 + 8), (game.Handler.Step, game.Handler.Progress, game.User.Gem));
        game.RunFor(1);
        game.CrashAndStart();
        game.RunFor(3);
        game.GoToBoard();
        OpenMap(game);
        CloseMap(game);
        Assert.Equal((2, 5, gems + 15), (game.Handler.Step, game.Handler.Progress, game.User.Gem));
        Assert.EndsWith("_2_0_5_0", game.Handler.GetReportedProgress(0));
        game.Points(13);
        Assert.EndsWith("_2_2_7_0", game.Handler.GetReportedProgress(0));
    }

    /// <summary>Beside a small prize, and at the case that ends a step.</summary>
    [Theory]
    [InlineData(3, 1)]
    [InlineData(10, 7)]
    public void APrizeAtWhichTheVanStoppedIsNotPaidAgainWhenItDrivesOn(int miles, int prizes)
    {
        using var game = Join();
        var gems = game.User.Gem;
        foreach (var driven in new[] { miles, 1 })
        {
            game.Points(driven);
            OpenMap(game);
            CloseMap(game);
            Assert.Equal(gems + prizes, game.User.Gem);
        }
    }

    [Theory]
    [NeedsFonts]
    [InlineData(true, 63)]
    [InlineData(false, 7)]
    public void TheMapDrivesTheLastMilesAndBecomesTheFarewell(bool isWon, int prizes)
    {
        using var game = Join();
        var gems = game.User.Gem;
        game.Points(isWon ? 33 : 10);
        if (isWon)
            game.Watch("the last miles", () => game.Tap("RushIcon/PopupButton"), "Rush-won");
        else
        {
            game.CallCheat("SetEventTime", $"eventID={game.ID}", "moment=End");
            game.GoHome();
        }
        game.RunUntil(() => game.PopupName == nameof(RushMapPopup));
        game.Rest();
        Assert.Equal(gems + prizes, game.User.Gem);
        Assert.True(game.Record!.IsFinishedCompletely);
        game.Tap("RushMapPopup/PlayButton");
        game.RunFor(4);
        Assert.Null(game.Handler.GetIconViewName(FeatureIconPosition.HomeLeft));
        Assert.Equal(gems + prizes, game.User.Gem);
    }

    /// <summary>In the middle of a drive, and when the van has long come to rest.</summary>
    [Theory]
    [InlineData(1, 7)]
    [InlineData(12, 7)]
    public void TimeMayRunOutOverTheOpenMap(float seconds, int prizes)
    {
        using var game = Join();
        var gems = game.User.Gem;
        game.Points(10);
        game.RunFor(2);
        OpenMap(game);
        game.RunFor(seconds);
        game.CallCheat("SetEventTime", $"eventID={game.ID}", "moment=End");
        game.Rest();
        if (!game.Record!.IsFinishedCompletely)
        {
            game.PressKey(Key.Escape);
            game.RunFor(2);
            game.GoHome();
            game.Rest();
        }
        Assert.Equal((gems + prizes, true, EventState.Finished), (game.User.Gem, game.Record.IsFinishedCompletely, game.Popup?.State));
        game.PressKey(Key.Escape);
        game.RunFor(4);
        Assert.Null(game.Handler.GetIconViewName(FeatureIconPosition.HomeLeft));
        Assert.Null(game.Handler.GetIconViewName(FeatureIconPosition.TaskStrip));
    }

    [Fact]
    public void APackOfCardsAmongThePrizesTellsWhatItIs()
    {
        using var game = Join();
        game.Record!.SavedActiveRewards[0].Items =
        [
            new()
            {
                SetId = 1,
                Level = 2,
                Quantity = 1,
            },
        ];
        game.User.Level = 12;
        game.User.SaveBoard();
        HeadlessEngine.EnableFeatures("CardAlbum");
        game.Restart();
        CardAlbumManager.Current!.CurrentAlbum!.StartAlbum();
        game.GoToBoard();
        OpenMap(game);
        game.Rest();
        game.Tap("StepRewardsLayout/ClickButton");
        game.RunFor(1);
        var bubble = Node.Root.GetComponentInChildren<CardPackTooltip>()!;
        Assert.Equal(
            ("Blue Card Pack", "x3", 2),
            (bubble.PackNameText.Text, bubble.CardCountText.Text, bubble.Stars.Count(star => star.Active))
        );
    }
}
