using Tests.TasksTests;

namespace Tests.RecurringEventsTests;

/// <summary>
/// In this event, coins that the player earns complete the steps of a renovation. In these tests step 1 takes 100 coins and gives 1 gem,
/// step 2 takes 200 and gives 2, and so on. There are eight steps.
/// </summary>
public sealed class ArtStudioTests
{
    /// <summary>Completes steps 1 and 2, which take 300 coins and give 3 gems.</summary>
    private const int CoinsForTwoSteps = 350,
        GemsOfTwoSteps = 1 + 2,
        SurplusCoins = 50;

    /// <summary>100 + 200 + … + 800 coins, and 1 + 2 + … + 8 gems.</summary>
    private const int CoinsForAllSteps = 3600,
        GemsOfAllSteps = 36;

    private static ArtStudioHandler GetStudio(WeeklyEventGame game) => (ArtStudioHandler)game.Handler;

    private static WeeklyEventGame JoinEvent(int coinsInFirstStep = 0)
    {
        var game = new WeeklyEventGame(WeeklyEventGame.ArtStudioId).JoinEvent();
        var steps = game.SavedEvent!.SavedActiveRewards;
        foreach (var (i, step) in steps.Index())
        {
            step.NeededPoint = 100 * (i + 1);
            step.Items = [];
            step.Boosters = [];
            step.Collectables = [new() { Id = (int)CollectableType.Gem, Quantity = i + 1 }];
        }
        if (coinsInFirstStep > 0)
            steps[0].Collectables.Add(new() { Id = (int)CollectableType.Coin, Quantity = coinsInFirstStep });
        game.User.SaveBoard();
        return game;
    }

    private static void EarnCoins(WeeklyEventGame game, int coins) => game.CallCheat("EarnCoins", $"amount={coins}");

    private static void AssertProgress(WeeklyEventGame game, int step, int progress, int gems)
    {
        Assert.Equal((step, progress), (game.Handler.Step, game.Handler.Progress));
        Assert.Equal(gems, game.User.Gem);
    }

    private static void TapIcon(WeeklyEventGame game) => game.Tap("ArtStudioIcon/PopupButton");

    [Fact]
    public void AnOpenTeaserPopupClosesWhenTheEventStartsAndTheInvitationIsDue()
    {
        using var game = new WeeklyEventGame(WeeklyEventGame.ArtStudioId);
        game.PressKey(Key.Escape);
        game.RunFor(2);
        game.CallCheat("SetEventTime", $"eventID={game.EventId}", "moment=Teaser");
        game.CallCheat("ResetEvent", $"eventID={game.EventId}");
        game.Handler.OpenPopup();
        game.RunFor(2);
        Assert.Equal(EventState.Teaser, game.Popup?.ShownEventState);
        const int HourInWhichTheTeaserEnds = 3601;
        game.ShiftClock(HourInWhichTheTeaserEnds);
        game.RunFor(3);
        Assert.NotEqual(EventState.Teaser, game.Popup?.ShownEventState);
        Assert.Equal(EventState.StartTime, game.Handler.EventState);
        Assert.NotNull(game.Handler.GetDuePopupRequest());
    }

    [Theory]
    [InlineData(0, SurplusCoins)]
    [InlineData(40, SurplusCoins + 40)]
    public void OneClaimCompletesAllStepsForWhichThePlayerHasEarnedEnoughCoins(int coinsAmongRewards, int coinsLeft)
    {
        using var game = JoinEvent(coinsAmongRewards);
        var gems = game.User.Gem;
        EarnCoins(game, CoinsForTwoSteps);
        // Spending coins takes away no progress.
        game.User.ChangeCoins(-200);
        Assert.Equal(CoinsForTwoSteps, game.Handler.Progress);

        TapIcon(game);
        game.RunFor(2);
        AssertProgress(game, step: 3, coinsLeft, gems + GemsOfTwoSteps);
        var popup = (ArtStudioPopup)game.Popup!;
        AssertPopupFirstShowsCompletedStep();
        AssertRewardsShowHasRewardsOfBothSteps();
        AssertPopupThenShowsThirdStep();
        game.PressKey(Key.Escape);
        game.RunFor(4);
        Assert.Equal("none", game.PopupName);
        Assert.True(game.AcceptsInput);
        Assert.Equal(gems + GemsOfTwoSteps, game.User.Gem);

        void AssertPopupFirstShowsCompletedStep()
        {
            Assert.Equal(1, GetStudio(game).LastShownStep);
            Assert.Equal("100/100", popup.CurrentStepProgressBar.ProgressText!.Text);
        }

        void AssertRewardsShowHasRewardsOfBothSteps()
        {
            game.RunUntil(() => game.PopupName == nameof(RewardsShowPopup) && game.AcceptsInput);
            var shownRewards = Node.Root.GetComponentsInChildren<DisplayedReward>();
            Assert.Equal(GemsOfTwoSteps + coinsAmongRewards, shownRewards.Sum(shown => shown.Reward.Amount));
        }

        void AssertPopupThenShowsThirdStep()
        {
            game.WaitUntilIdle();
            Assert.Equal(0, GetStudio(game).UnshownStepCount);
            Assert.Equal(3, GetStudio(game).LastShownStep);
            Assert.Equal(coinsLeft, GetStudio(game).LastShownProgress);
            Assert.Equal(EventState.Active, popup.ShownEventState);
            Assert.Equal(GetStudio(game).Content.StepImages[2], popup.StepImage.Sprite);
            Assert.Equal(300, popup.CurrentStepProgressBar.Max);
        }
    }

    private const float BeforeFirstAnimation = 0.5f,
        DuringFirstAnimation = 2,
        DuringRewardsShow = 8.5f;

    [Theory]
    [InlineData(BeforeFirstAnimation)]
    [InlineData(DuringFirstAnimation)]
    [InlineData(DuringRewardsShow)]
    public void AfterACrashDuringAClaimItsRewardsAreGrantedExactlyOnce(float secondsUntilCrash)
    {
        using var game = JoinEvent();
        var gems = game.User.Gem;
        EarnCoins(game, CoinsForTwoSteps);
        TapIcon(game);
        game.RunFor(secondsUntilCrash);
        game.CrashAndRestart();
        game.RunFor(3);
        game.GoToBoard();
        AssertProgress(game, step: 3, SurplusCoins, gems + GemsOfTwoSteps);
        TapIcon(game);
        game.RunFor(2);
        Assert.True(game.AcceptsInput);
        Assert.Equal(gems + GemsOfTwoSteps, game.User.Gem);
        Assert.NotNull(game.Popup);
    }

    [Fact]
    public void WhenTheEventEndsItsCompletedStepsAreGrantedAndTheEndPopupOpensOnce()
    {
        using var game = JoinEvent();
        var gems = game.User.Gem;
        EarnCoins(game, CoinsForTwoSteps);
        game.CallCheat("SetEventTime", $"eventID={game.EventId}", "moment=End");
        game.RunFor(1);
        CurrentGame.Features!.EndEvent(GetStudio(game));
        game.RunFor(0.2f);
        AssertProgress(game, step: 3, SurplusCoins, gems + GemsOfTwoSteps);
        game.WaitUntilIdle();
        Assert.Equal(gems + GemsOfTwoSteps, game.User.Gem);
        Assert.True(game.SavedEvent!.IsFinishedCompletely);
        // The end popup shows the last renovation that was completed.
        Assert.Equal(GetStudio(game).Content.StepImages[1], ((ArtStudioPopup)game.Popup!).EventEndImage.Sprite);
        game.PressKey(Key.Escape);
        game.RunFor(4);
        Assert.False(WeeklyEventGame.IsIconOnTaskStrip(game.EventId));
    }

    [Fact]
    public void AnEventThatEndsWhileItsPopupIsOpenStillShowsTheCompletedRenovations()
    {
        using var game = JoinEvent();
        TapIcon(game);
        game.RunFor(2);
        EarnCoins(game, CoinsForTwoSteps);
        game.ShiftClock(game.Handler.MsUntilEnd / 1000 + 1);
        HashSet<string> animations = [];
        for (var i = 0; i < 120; i++, game.RunFor(0.1f))
        {
            if (game.Popup is ArtStudioPopup { ShownEventState: EventState.Finished } endPopup)
                animations.Add(endPopup.StudioFigure.GetPlayback()!.Name);
        }
        Assert.Equal(["TASK_1", "TASK_2"], animations);
    }

    [Fact]
    [NeedsFonts]
    public void CoinsForAllStepsCompleteTheEventOnTheBoard()
    {
        using var game = JoinEvent();
        var gems = game.User.Gem;
        EarnCoins(game, CoinsForAllSteps);
        game.CompareWithScenario("all renovations", () => TapIcon(game), "ArtStudio-won");
        AssertEventIsCompleted(game, gems + GemsOfAllSteps);
    }

    [Fact]
    public void CoinsForAllStepsCompleteTheEventOnTheHomeScreen()
    {
        using var game = JoinEvent();
        var gems = game.User.Gem;
        EarnCoins(game, CoinsForAllSteps);
        game.GoHome();
        game.Tap("ArtStudioHomeIcon/Button");
        AssertEventIsCompleted(game, gems + GemsOfAllSteps);
    }

    /// <summary>The end popup opens at home, the event disappears with it, and no reward is granted twice.</summary>
    private static void AssertEventIsCompleted(WeeklyEventGame game, int gems)
    {
        game.RunUntil(() => game.Popup?.ShownEventState == EventState.Finished);
        Assert.Equal("home", game.ScreenName);
        const int AfterLastStep = 9;
        Assert.Equal((AfterLastStep, gems), (game.Handler.Step, game.User.Gem));
        game.WaitUntilIdle();
        Assert.True(game.SavedEvent!.IsFinishedCompletely);
        game.Tap("ArtStudioPopup/PlayButton");
        game.RunFor(4);
        Assert.Null(game.Handler.GetIconViewName(FeatureIconPosition.HomeLeft));
        Assert.Equal(gems, game.User.Gem);
    }

    /// <summary>While the animation of a special task covers the screen, the player would not see the progress bar fill.</summary>
    [Fact]
    public void TheProgressBarWaitsUntilTheStoryNoLongerCoversIt()
    {
        using var game = JoinEvent();
        var counts = new List<string>();
        foreach (var isCovered in new[] { true, false })
        {
            EventBus<SpecialTaskEvents.SpecialTaskAnimationToggled>.Raise(new(isCovered));
            EarnCoins(game, 20);
            game.RunFor(1);
            counts.Add(game.Handler.TaskStripIcon!.ProgressBar.ProgressText!.Text.Split('/')[0]);
        }
        // The first 20 coins are counted only when nothing covers the progress bar any more, together with the second 20.
        Assert.Equal(["0", "40"], counts);
    }

    [Fact]
    public void TheEmblemOfTheHomeIconMovesNowAndThen()
    {
        using var game = JoinEvent();
        game.GoHome();
        var emblem = HeadlessEngine.FindVisibleNode("ArtStudioHomeIcon")!.GetComponent<ArtStudioHomeIcon>()!.EmblemFigure;
        game.RunUntil(IsMoving);
        game.RunUntil(() => !IsMoving(), 3);

        bool IsMoving() => emblem.GetPlayback() is { HasCompletedRound: false };
    }

    [Fact]
    public void AStepCanBeClaimedOnTheHomeScreenOnce()
    {
        using var game = JoinEvent();
        EarnCoins(game, 120);
        game.GoHome();
        game.Tap("ArtStudioHomeIcon/Button");
        game.RunFor(1);
        Assert.Equal(2, game.Handler.Step);
        Assert.Equal(120 - 100, game.Handler.Progress);
        game.WaitUntilIdle();
        Assert.Equal(EventState.Active, game.Popup!.ShownEventState);

        // With nothing to claim, the icon only opens the popup.
        game.PressKey(Key.Escape);
        game.RunFor(1);
        game.Tap("ArtStudioHomeIcon/Button");
        game.RunFor(2);
        Assert.Equal(2, game.Handler.Step);
        Assert.Equal(EventState.Active, game.Popup?.ShownEventState);
    }

    [Fact]
    public void IfTheEventEndsWhileThePopupShowsAClaimedStepThePopupShowsTheEnd()
    {
        using var game = JoinEvent();
        EarnCoins(game, CoinsForTwoSteps);
        game.GoHome();
        game.Tap("ArtStudioHomeIcon/Button");
        game.WaitUntilIdle();
        game.ShiftClock(game.Handler.MsUntilEnd / 1000 + 1);
        game.RunFor(2);
        Assert.Equal(3, game.Handler.Step);
        Assert.Equal(EventState.Finished, game.Popup?.ShownEventState);
    }

    /// <summary>A newer config has added a step for which the room has no picture.</summary>
    [Fact]
    public void AStepThatANewerConfigHasAddedIsGranted()
    {
        const int CoinsForNewStep = 900,
            GemsOfNewStep = 9;
        using var game = JoinEvent();
        var steps = game.SavedEvent!.SavedActiveRewards;
        steps.Add(
            new()
            {
                Id = steps.Count + 1,
                NeededPoint = CoinsForNewStep,
                Collectables = [new() { Id = (int)CollectableType.Gem, Quantity = GemsOfNewStep }],
            }
        );
        game.Restart();
        game.GoToBoard();
        var gems = game.User.Gem;
        EarnCoins(game, CoinsForAllSteps + CoinsForNewStep);
        TapIcon(game);
        game.WaitUntilIdle();
        Assert.Equal(EventState.Finished, game.Popup?.ShownEventState);
        Assert.Equal(gems + GemsOfAllSteps + GemsOfNewStep, game.User.Gem);
        // The end popup shows the last picture that there is.
        Assert.Equal(GetStudio(game).Content.StepImages[^1], ((ArtStudioPopup)game.Popup!).EventEndImage.Sprite);
    }
}
