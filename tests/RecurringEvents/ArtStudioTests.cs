using Tests.TasksTests;

namespace Tests.RecurringEventsTests;

/// <summary>Coins rebuild the studio: what the popup shows is what the record has gained.</summary>
public sealed class ArtStudioTests
{
    private static ArtStudioHandler StudioOf(EventWeek game) => (ArtStudioHandler)game.Handler;

    private static EventWeek Join(int coinsInFirstStep = 0)
    {
        var game = new EventWeek(EventWeek.ArtStudio).Join();
        var steps = game.Record!.SavedActiveRewards;
        foreach (var (i, step) in steps.Index())
        {
            step.NeededPoint = 100 * (i + 1);
            step.Items = [];
            step.Boosters = [];
            step.Collectables = [new() { Id = 62, Quantity = i + 1 }];
        }
        if (coinsInFirstStep > 0)
            steps[0].Collectables.Add(new() { Id = 63, Quantity = coinsInFirstStep });
        game.User.SaveBoard();
        return game;
    }

    private static void Earn(EventWeek game, int coins) => game.CallCheat("EarnCoins", $"amount={coins}");

    private static void TapIcon(EventWeek game) => game.Tap("ArtStudioIcon/PopupButton");

    [Fact]
    public void AnOpenTeaserMakesRoomForTheInvitation()
    {
        using var game = new EventWeek(EventWeek.ArtStudio);
        game.PressKey(Key.Escape);
        game.RunFor(2);
        game.CallCheat("SetEventTime", $"eventID={game.ID}", "moment=Teaser");
        game.CallCheat("ResetEvent", $"eventID={game.ID}");
        game.Handler.OpenPopup();
        game.RunFor(2);
        Assert.Equal(EventState.Teaser, game.Popup?.State);
        game.ShiftClock(3601);
        game.RunFor(3);
        Assert.NotEqual(EventState.Teaser, game.Popup?.State);
        Assert.Equal((EventState.StartTime, true), (game.Handler.EventState, game.Handler.GetDuePopup() != null));
    }

    [Theory]
    [InlineData(0, 50)]
    [InlineData(40, 90)]
    public void OneClaimPaysAllThatTheCoinsCover(int coinsAmongThePrizes, int left)
    {
        using var game = Join(coinsAmongThePrizes);
        var gems = game.User.Gem;
        Earn(game, 350);
        game.User.ChangeCoin(-200);
        Assert.Equal(350, game.Handler.Progress);

        TapIcon(game);
        game.RunFor(2);
        Assert.Equal((3, left, gems + 3), (game.Handler.Step, game.Handler.Progress, game.User.Gem));
        // It opens on the step that she has filled.
        var popup = (ArtStudioPopup)game.Popup!;
        Assert.Equal((1, "100/100"), (StudioOf(game).LastShownStep, popup.CurrentStepProgressBar.ProgressTextRatio!.Text));
        game.RunUntil(() => game.PopupName == nameof(RewardsShowPopup) && game.AcceptsInput);
        Assert.Equal(3 + coinsAmongThePrizes, Node.Root.GetComponentsInChildren<DisplayedReward>().Sum(plate => plate.Reward.Amount));
        game.Rest();
        Assert.Equal((0, 3, left), (StudioOf(game).UnshownStepCount, StudioOf(game).LastShownStep, StudioOf(game).LastShownProgress));
        Assert.Equal(EventState.Active, popup.State);
        // It tells of the step that begins.
        Assert.Equal((StudioOf(game).Content.StepImages[2], 300), (popup.StepImage.Sprite, popup.CurrentStepProgressBar.Max));
        game.PressKey(Key.Escape);
        game.RunFor(4);
        Assert.Equal(("none", true), (game.PopupName, game.AcceptsInput));
        Assert.Equal(gems + 3, game.User.Gem);
    }

    /// <summary>Before the first clip, in it, in the rewards show.</summary>
    [Theory]
    [InlineData(0.5f)]
    [InlineData(2)]
    [InlineData(8.5f)]
    public void ACrashInTheShowCostsNothingAndPaysNothingTwice(float seconds)
    {
        using var game = Join();
        var gems = game.User.Gem;
        Earn(game, 350);
        TapIcon(game);
        game.RunFor(seconds);
        game.CrashAndStart();
        game.RunFor(3);
        game.GoToBoard();
        Assert.Equal((3, 50, gems + 3), (game.Handler.Step, game.Handler.Progress, game.User.Gem));
        TapIcon(game);
        game.RunFor(2);
        Assert.Equal((true, gems + 3), (game.AcceptsInput, game.User.Gem));
        Assert.NotNull(game.Popup);
    }

    [Fact]
    public void ATimeOutPaysWhatIsCoveredAndSaysFarewellOnce()
    {
        using var game = Join();
        var gems = game.User.Gem;
        Earn(game, 350);
        game.CallCheat("SetEventTime", $"eventID={game.ID}", "moment=End");
        game.RunFor(1);
        CurrentGame.Features!.EndEvent(StudioOf(game));
        game.RunFor(0.2f);
        Assert.Equal((3, 50, gems + 3), (game.Handler.Step, game.Handler.Progress, game.User.Gem));
        game.Rest();
        Assert.Equal(gems + 3, game.User.Gem);
        Assert.True(game.Record!.IsFinishedCompletely);
        // The farewell recalls the last thing that she has paid for.
        Assert.Equal(StudioOf(game).Content.StepImages[1], ((ArtStudioPopup)game.Popup!).EndImage.Sprite);
        game.PressKey(Key.Escape);
        game.RunFor(4);
        Assert.False(EventWeek.IsOnStrip(game.ID));
    }

    [Fact]
    public void ATimeOutOverTheOpenPopupStillRenovatesWhatIsCovered()
    {
        using var game = Join();
        TapIcon(game);
        game.RunFor(2);
        Earn(game, 350);
        game.ShiftClock(game.Handler.MsUntilEnd / 1000 + 1);
        HashSet<string> clips = [];
        for (var i = 0; i < 120; i++, game.RunFor(0.1f))
        {
            if (game.Popup is ArtStudioPopup { State: EventState.Finished } farewell)
                clips.Add(farewell.StudioFigure.GetPlayback()!.Name);
        }
        Assert.Equal(["TASK_1", "TASK_2"], clips);
    }

    [Theory]
    [NeedsFonts]
    [InlineData(true)]
    [InlineData(false)]
    public void CoinsForAllStepsEndTheEventFromEitherScreen(bool fromBoard)
    {
        using var game = Join();
        var gems = game.User.Gem;
        Earn(game, 3600);
        if (fromBoard)
            game.Watch("all renovations", () => TapIcon(game), "ArtStudio-won");
        else
        {
            game.GoHome();
            game.Tap("ArtStudioHomeIcon/Button");
        }
        game.RunUntil(() => game.Popup?.State == EventState.Finished);
        Assert.Equal(("home", 9, gems + 36), (game.ScreenName, game.Handler.Step, game.User.Gem));
        game.Rest();
        Assert.True(game.Record!.IsFinishedCompletely);
        game.Tap("ArtStudioPopup/PlayButton");
        game.RunFor(4);
        Assert.Null(game.Handler.GetIconViewName(FeatureIconPosition.HomeLeft));
        Assert.Equal(gems + 36, game.User.Gem);
    }

    /// <summary>Nobody would see the bar fill under it.</summary>
    [Fact]
    public void CoinsThatAStoryPaysAreCountedWhenItsShowHasClosed()
    {
        using var game = Join();
        var counts = new List<string>();
        foreach (var isCovered in new[] { true, false })
        {
            EventBus<SpecialTaskEvents.SpecialTaskAnimationToggled>.Raise(new(isCovered));
            Earn(game, 20);
            game.RunFor(1);
            counts.Add(game.Handler.TaskStripIcon!.ProgressBar.ProgressTextRatio!.Text.Split('/')[0]);
        }
        Assert.Equal(["0", "40"], counts);
    }

    [Fact]
    public void AStepCanBeClaimedAtHome()
    {
        using var game = Join();
        Earn(game, 120);
        game.GoHome();
        // The emblem paints now and then, and comes to an end each time.
        var emblem = HeadlessEngine.FindVisibleNode("ArtStudioHomeIcon")!.GetComponent<ArtStudioHomeIcon>()!.EmblemFigure;
        game.RunUntil(() => emblem.GetPlayback() is { IsComplete: false });
        game.RunUntil(() => emblem.GetPlayback() is not { IsComplete: false }, 3);
        game.Tap("ArtStudioHomeIcon/Button");
        game.RunFor(1);
        Assert.Equal((2, 20), (game.Handler.Step, game.Handler.Progress));
        game.Rest();
        Assert.Equal(EventState.Active, game.Popup!.State);

        // With nothing to claim she reads how things stand.
        game.PressKey(Key.Escape);
        game.RunFor(1);
        game.Tap("ArtStudioHomeIcon/Button");
        game.RunFor(2);
        Assert.Equal((2, EventState.Active), (game.Handler.Step, game.Popup?.State));

        // Time runs out while she looks at what the next claim has brought.
        game.PressKey(Key.Escape);
        game.RunFor(1);
        Earn(game, 200);
        game.Tap("ArtStudioHomeIcon/Button");
        game.Rest();
        game.ShiftClock(game.Handler.MsUntilEnd / 1000 + 1);
        game.RunFor(2);
        Assert.Equal((3, EventState.Finished), (game.Handler.Step, game.Popup?.State));
    }

    /// <summary>The room has nothing to show for it.</summary>
    [Fact]
    public void AStepThatANewerBalanceHasAddedIsPaid()
    {
        using var game = Join();
        var steps = game.Record!.SavedActiveRewards;
        steps.Add(
            new()
            {
                Id = steps.Count + 1,
                NeededPoint = 900,
                Collectables = [new() { Id = 62, Quantity = 9 }],
            }
        );
        game.Restart();
        game.GoToBoard();
        var gems = game.User.Gem;
        Earn(game, 4500);
        TapIcon(game);
        game.Rest();
        Assert.Equal((EventState.Finished, gems + 45), (game.Popup?.State, game.User.Gem));
        Assert.Equal(StudioOf(game).Content.StepImages[^1], ((ArtStudioPopup)game.Popup!).EndImage.Sprite);
    }
}
