/*
 * Checks the Rush event from earning miles to the end popup, mostly by comparing the player's gems
 * before and after a drive. JoinEvent starts a game, joins the event and replaces its saved
 * rewards with two short steps, so the expected sums don't depend on the real config. Tests then
 * add miles, and opening the map makes the van drive them and grants what it passes. OpenMap
 * returns while the van may still be driving, whereas CloseMap waits for it, and tests that
 * interrupt a drive rely on this difference.
 */
using Tests.TasksTests;

namespace Tests.RecurringEventsTests;

/// <summary>
/// Tasks give miles, which a van drives on a map to collect rewards. Step 1 takes 10 miles and has small rewards after 3 and 7. Step 2
/// takes 20 miles and has them after 5 and 12.
/// </summary>
public sealed class RushTests
{
    /// <summary>All amounts differ, so the sum shows which rewards were granted.</summary>
    private const int GemsInFirstSmallReward = 1,
        GemsInSecondSmallReward = 2,
        GemRewardForFirstStep = 4,
        GemsInThirdSmallReward = 8,
        GemsInFourthSmallReward = 16,
        GemRewardForSecondStep = 32,
        TotalGemsUpToFirstStep = GemsInFirstSmallReward + GemsInSecondSmallReward + GemRewardForFirstStep,
        TotalGemsOfEvent = TotalGemsUpToFirstStep + GemsInThirdSmallReward + GemsInFourthSmallReward + GemRewardForSecondStep;

    /// <summary>
    /// Distances from the start of the event: the first small reward, the end of step 1 and the end
    /// of step 2.
    /// </summary>
    private const int MilesToFirstSmallReward = 3,
        MilesForFirstStep = 10,
        MilesForBothSteps = 10 + 20;

    private static WeeklyEventTestGame JoinEvent()
    {
        var game = new WeeklyEventTestGame(WeeklyEventTestGame.RushId).JoinEvent();
        // This is the list inside the saved event, so the edits below change the running event
        // itself.
        var steps = game.SavedEvent!.SavedActiveRewards;
        steps.RemoveRange(2, steps.Count - 2);
        (steps[0].NeededPoint, steps[0].SupRewards) = (
            10,
            [CreateSmallReward(3, GemsInFirstSmallReward), CreateSmallReward(4, GemsInSecondSmallReward)]
        );
        (steps[1].NeededPoint, steps[1].SupRewards) = (
            20,
            [CreateSmallReward(5, GemsInThirdSmallReward), CreateSmallReward(7, GemsInFourthSmallReward)]
        );
        // Items and boosters are removed so that gems are all a step gives and the sums in the
        // tests stay exact.
        foreach (var (i, step) in steps.Index())
        {
            (step.Items, step.Boosters) = (null!, null!);
            step.Collectables =
            [
                new() { Id = (int)CollectableType.Gem, Quantity = i == 0 ? GemRewardForFirstStep : GemRewardForSecondStep },
            ];
        }
        // Saves the replaced rewards, so that they are still there in tests that restart the game.
        game.User.SavePlayerData();
        return game;
    }

    /// <summary>
    /// The condition is never met, so no popup makes the closing stop early.
    /// </summary>
    private static void GoHomeAndCloseAllPopups(WeeklyEventTestGame game) => game.GoHomeAndClosePopupsUntil(() => false);

    /// <summary>
    /// The miles count from the previous small reward, not from the start of the step. In step 1,
    /// the values 3 and 4 put the rewards at miles 3 and 7, and in step 2, 5 and 7 put them at 5
    /// and 12.
    /// </summary>
    private static SmallRewardWithinStep CreateSmallReward(int miles, int gems) =>
        new() { NeededPoint = miles, Collectables = [new() { Id = (int)CollectableType.Gem, Quantity = gems }] };

    /// <summary>
    /// Waits only until the map is the current popup, not until the van has arrived.
    /// </summary>
    private static void OpenMap(WeeklyEventTestGame game)
    {
        game.Tap("RushIcon/PopupButton");
        game.RunUntil(() => game.PopupName == nameof(RushMapPopup));
    }

    /// <summary>
    /// The wait lets the drive finish before Escape is pressed. The check afterwards also fails if
    /// another popup follows the map.
    /// </summary>
    private static void CloseMap(WeeklyEventTestGame game)
    {
        game.WaitUntilIdle();
        game.PressKey(Key.Escape);
        game.RunFor(4);
        Assert.Equal(("none", true), (game.PopupName, game.AcceptsInput));
    }

    [Theory]
    [InlineData(MilesForFirstStep, TotalGemsUpToFirstStep)]
    [InlineData(MilesForBothSteps, TotalGemsOfEvent)]
    public void ThePlayButtonOfTheMapDrivesMilesThatWereEarnedWhileTheMapWasOpen(int miles, int expectedGems)
    {
        using var game = JoinEvent();
        GoHomeAndCloseAllPopups(game);
        game.Tap("RecurringEventHomeIcon/Button");
        game.RunUntil(() => game.PopupName == nameof(RushMapPopup) && game.AcceptsInput);
        // Read after the map has opened and before the miles are added, so the difference contains
        // only what the play button brings.
        var gems = game.User.Gem;
        game.AddEventPoints(miles);
        game.Tap("PlayButton");
        game.RunFor(1);
        Assert.Equal(nameof(RushMapPopup), game.PopupName);
        // The gem amounts are powers of two, so no two sets of rewards have the same sum. 10 miles
        // give 1 + 2 + 4 = 7 gems, and 30 miles give 63.
        Assert.Equal(gems + expectedGems, game.User.Gem);
    }

    [Fact]
    public void CorrectingAClockThatHadEndedTheEventGrantsNoRewardTwice()
    {
        const int OneMonth = 30 * WeeklyEventTestGame.SecondsPerDay,
            MilesPastFirstReward = 4;
        using var game = JoinEvent();
        game.AddEventPoints(MilesPastFirstReward);
        OpenMap(game);
        // The first drive ends here at mile 4, past the reward at mile 3, so that reward is
        // already granted before the clock changes.
        CloseMap(game);

        EndEventWithWrongClock();
        // A negative time sets the clock back by the month that was added, which puts the game
        // inside the event again.
        game.Restart(-OneMonth);
        game.GoToBoard();
        // The finished mark must be gone and the 4 miles kept, otherwise the player would lose the
        // rest of the event.
        Assert.False(game.SavedEvent!.IsFinishedCompletely);
        Assert.Equal(MilesPastFirstReward, game.SavedEvent.Progress);
        var gems = game.User.Gem;
        OpenMap(game);
        // The first reward was collected before the clock went wrong.
        Assert.Equal(gems, game.User.Gem);

        // Moves the clock a month ahead and closes popups until the save marks the event as
        // finished.
        void EndEventWithWrongClock()
        {
            game.Restart(OneMonth);
            game.GoHomeAndClosePopupsUntil(() => game.SavedEvent!.IsFinishedCompletely);
            Assert.True(game.SavedEvent!.IsFinishedCompletely);
        }
    }

    /// <summary>The first four rewards are 3, 7, 10 and 15 miles away.</summary>
    [Theory]
    [InlineData(2, null)]
    [InlineData(4, "1")]
    [InlineData(15, "4")]
    public void TheHomeIconCountsTheRewardsThatAreWaitingOnTheRoad(int miles, string? expectedBadgeText)
    {
        using var game = JoinEvent();
        // 2 miles reach no reward, 4 miles pass the one at mile 3, and 15 miles reach all four,
        // because a reward counts when the miles arrive exactly at it.
        game.AddEventPoints(miles);
        GoHomeAndCloseAllPopups(game);
        var icon = Node.Root.GetComponentInChildren<RecurringEventHomeIcon>()!;
        Assert.Equal(expectedBadgeText, GetBadgeText());
        game.Tap("RecurringEventHomeIcon/Button");
        game.WaitUntilIdle();
        // The van has collected the rewards on the open map.
        Assert.Null(GetBadgeText());

        // Gives null both when there is no badge and when it is hidden, so null in the test data
        // means that no number is visible.
        string? GetBadgeText() => icon.NotificationBadge is { Badge.Active: true } shown ? shown.NotificationText.Text : null;
    }

    [Fact]
    public void TheProgressBarFillsUpBeforeTheClaimButtonReplacesIt()
    {
        using var game = JoinEvent();
        game.AddEventPoints(MilesForFirstStep);
        var icon = Node.Root.GetComponentInChildren<RushIcon>()!;
        // The step is already complete here, but the bar must stay visible while it fills.
        Assert.True(icon.StepProgressView.Active);
        // The extra 0.1 seconds make sure that the animation is over when the views are checked.
        game.RunFor(icon.ProgressBar.Duration + 0.1f);
        Assert.False(icon.StepProgressView.Active);
        Assert.True(icon.ClaimableStepView.Active);
    }

    [Fact]
    public void TheMilesOfATaskAreShownWhenTheyHaveFlownToTheIcon()
    {
        using var game = JoinEvent();
        var icon = Node.Root.GetComponentInChildren<RushIcon>()!;
        var before = icon.ProgressBar.ProgressText!.Text;
        game.PutItemsForNextTaskOnBoard();
        game.RunFor(1.5f);
        game.Tap("DoneButton");
        // The handler counts the miles as soon as the task is done; only the text on the icon lags
        // behind.
        Assert.True(game.Handler.Progress.PointsInCurrentStep > 0);
        // The text changes when the miles have flown to the icon.
        Assert.Equal(before, icon.ProgressBar.ProgressText.Text);
        game.RunUntil(() => icon.ProgressBar.ProgressText.Text == $"{game.Handler.Progress.PointsInCurrentStep}/{MilesForFirstStep}");
    }

    [Fact]
    public void StepsWithoutAPositionOnTheMapAreShownAtTheLastPosition()
    {
        const int MilesOfEachStep = 10;
        const float EndOfStep1 = 0.4f,
            EndOfStep2 = 0.8f;
        // Positions exist for steps 1 and 2 only, so steps 3 and 4 test the fallback.
        var road = CreateRoadForFourStepsWithTwoPositions();
        // Step 1 runs from 0 to 0.4, so its middle is 0.2. Step 2 runs from 0.4 to 0.8, so its
        // middle is 0.6. Later steps have no length on the road and stay at 0.8.
        Assert.Equal(EndOfStep1 / 2, GetPositionInMiddleOfStep(1), 0.001f);
        Assert.Equal((EndOfStep1 + EndOfStep2) / 2, GetPositionInMiddleOfStep(2), 0.001f);
        Assert.Equal(EndOfStep2, GetPositionInMiddleOfStep(3), 0.001f);
        Assert.Equal(EndOfStep2, GetPositionInMiddleOfStep(4), 0.001f);
        // After all four steps, the player counts as being in step 5.
        Assert.Equal(EndOfStep2, GetPositionInMiddleOfStep(5), 0.001f);

        float GetPositionInMiddleOfStep(int step) => road.GetRoadFractionAtPosition(new(step, MilesOfEachStep / 2));

        // The road is a straight line, and its list of positions begins with the start of the
        // road, so the end of step 1 is the second entry.
        static RushRoad CreateRoadForFourStepsWithTwoPositions() =>
            new(
                [.. Enumerable.Range(1, 4).Select(id => new RecurringEventStepData { Id = id, NeededPoint = MilesOfEachStep })],
                new()
                {
                    Road =
                    [
                        [0, 0],
                        [0, 100],
                    ],
                    ChestPositionPercentages = [0, EndOfStep1, EndOfStep2],
                }
            );
    }

    [Fact]
    public void EachRewardOnTheRoadIsGrantedOnceAndSurplusMilesCountForTheNextStep()
    {
        // The drives add up to 4 + 11 = 15 miles. Step 1 takes 10 of them, which leaves 5 in step
        // 2, exactly at its first small reward.
        const int MilesOfFirstDrive = 4,
            MilesOfSecondDrive = 11,
            MilesInSecondStep = MilesOfFirstDrive + MilesOfSecondDrive - MilesForFirstStep;
        using var game = JoinEvent();
        var gems = game.User.Gem;
        // 7 gems for all of step 1 and 8 for the small reward at mile 5 of step 2, so 15 in total.
        var gemsAfterBothDrives = gems + TotalGemsUpToFirstStep + GemsInThirdSmallReward;
        game.AddEventPoints(MilesOfFirstDrive);
        OpenMap(game);
        // The gems are there as soon as the map has opened, without waiting for the van.
        Assert.Equal(gems + GemsInFirstSmallReward, game.User.Gem);
        AssertMapShowsGemsOfFirstReward();
        CloseMap(game);

        game.AddEventPoints(MilesOfSecondDrive);
        OpenMap(game);
        // The van has not arrived at step 2.
        Assert.Equal(MilesForFirstStep, ((RushMapPopup)game.EventPopup!).StepProgressRing.MaxValue);
        // Progress and gems already have their final values while the van is still on its way, so
        // the crash below can't lose them.
        AssertStepMilesAndGems();

        // After the crash the map is opened again. Neither the interrupted drive nor the repeated
        // opening may change the step, the miles or the gems.
        CrashDuringDrive();
        OpenMap(game);
        CloseMap(game);
        AssertStepMilesAndGems();

        void AssertMapShowsGemsOfFirstReward()
        {
            var firstReward = Node.Root.GetComponentsInChildren<RushMapRewardView>()[0];
            game.RunUntil(() => firstReward.AmountText.Node.Active);
            Assert.Equal($"+{GemsInFirstSmallReward}", firstReward.AmountText.Text);
        }

        void AssertStepMilesAndGems()
        {
            Assert.Equal(2, game.Handler.Progress.CurrentStepNumber);
            Assert.Equal(MilesInSecondStep, game.Handler.Progress.PointsInCurrentStep);
            Assert.Equal(gemsAfterBothDrives, game.User.Gem);
        }

        // Lets the van drive for one second, then saves and crashes, so the game comes back with a
        // drive that was never shown to its end.
        void CrashDuringDrive()
        {
            game.RunFor(1);
            game.SaveThenCrashAndWaitForTaskStrip();
            game.RunFor(3);
            game.GoToBoard();
        }
    }

    [Fact]
    public void ReportsContainTheMilesSinceTheLastSmallRewardAndToTheNextOne()
    {
        using var game = JoinEvent();
        DriveMiles(game, 4);
        // At mile 4, the reward at mile 3 is one mile behind and the one at mile 7 is three miles
        // ahead, so the report ends with _1_1_1_3.
        AssertReportedProgress(step: 1, passedSmallRewards: 1, milesSinceReward: 4 - 3, milesToNextReward: 7 - 4);

        // The van stops at the first small reward, which does not count as passed yet.
        DriveMiles(game, MilesForFirstStep + 5 - 4);
        // 4 + 11 miles are 15 in total, which is mile 5 of step 2. The van stands on the reward
        // there, so the distance to the next one is 0.
        AssertReportedProgress(step: 2, passedSmallRewards: 0, milesSinceReward: 5, milesToNextReward: 0);

        // Earned miles count before the van drives them. After the last small reward, the report contains the distance between the first
        // and the last one.
        const int MilesInSecondStep = 18;
        // Adds 13 miles without opening the map, which makes 18 in step 2 and lies past both small
        // rewards, at miles 5 and 12. The distance between those is 7.
        game.AddEventPoints(MilesInSecondStep - 5);
        AssertReportedProgress(step: 2, passedSmallRewards: 2, milesSinceReward: 12 - 5, milesToNextReward: 0);

        // Only the end of the report is compared, so whatever precedes these four numbers does not
        // matter.
        void AssertReportedProgress(int step, int passedSmallRewards, int milesSinceReward, int milesToNextReward) =>
            Assert.EndsWith(
                $"_{step}_{passedSmallRewards}_{milesSinceReward}_{milesToNextReward}",
                game.Handler.GetProgressForAnalytics(gainedPoints: 0)
            );
    }

    [Theory]
    [InlineData(MilesToFirstSmallReward, GemsInFirstSmallReward)]
    [InlineData(MilesForFirstStep, TotalGemsUpToFirstStep)]
    public void ARewardWhereTheVanStoppedIsNotGrantedAgainWhenTheDriveContinues(int milesToReward, int expectedGems)
    {
        using var game = JoinEvent();
        var gems = game.User.Gem;
        DriveMiles(game, milesToReward);
        Assert.Equal(gems + expectedGems, game.User.Gem);
        // One more mile starts a new drive from the place of the reward and reaches no further
        // one, so the gems must stay the same.
        DriveMiles(game, 1);
        Assert.Equal(gems + expectedGems, game.User.Gem);
    }

    /// <summary>
    /// Returns when the drive is over and the map is closed, so that calls can follow one another.
    /// </summary>
    private static void DriveMiles(WeeklyEventTestGame game, int miles)
    {
        game.AddEventPoints(miles);
        OpenMap(game);
        CloseMap(game);
    }

    [FactWithGameFonts]
    public void TheMapBecomesTheEndPopupAfterTheLastMiles()
    {
        using var game = JoinEvent();
        var gems = game.User.Gem;
        const int SurplusMiles = 3;
        // The 3 miles beyond the last step have no reward, so the expected gems are still those of
        // the whole event.
        game.AddEventPoints(MilesForBothSteps + SurplusMiles);
        game.PerformActionAndCompareWithSnapshot("the last miles", () => game.Tap("RushIcon/PopupButton"), "Rush-won");
        AssertMapBecomesEndPopup(game, expectedGems: gems + TotalGemsOfEvent);
    }

    [Fact]
    public void TheVanDrivesTheRemainingMilesBeforeTheMapBecomesTheEndPopupOfAnExpiredEvent()
    {
        using var game = JoinEvent();
        var gems = game.User.Gem;
        game.AddEventPoints(MilesForFirstStep);
        // The event ends before the map was opened, so the 10 miles are still undriven when the
        // player goes home.
        game.CallCheat("SetEventTime", $"eventID={game.EventId}", "moment=End");
        game.GoHome();
        AssertMapBecomesEndPopup(game, expectedGems: gems + TotalGemsUpToFirstStep);
    }

    /// <summary>Also checks that no reward is granted twice.</summary>
    private static void AssertMapBecomesEndPopup(WeeklyEventTestGame game, int expectedGems)
    {
        // The map has to be opening already, because nothing here taps an icon.
        game.RunUntil(() => game.PopupName == nameof(RushMapPopup));
        game.WaitUntilIdle();
        Assert.Equal(expectedGems, game.User.Gem);
        Assert.True(game.SavedEvent!.IsFinishedCompletely);
        // The button now belongs to the end popup. After it, the event's home icon must be gone
        // and the gems unchanged.
        game.Tap("RushMapPopup/PlayButton");
        game.RunFor(4);
        Assert.Null(game.Handler.GetIconViewName(FeatureIconPosition.HomeLeft));
        Assert.Equal(expectedGems, game.User.Gem);
    }

    /// <summary>
    /// With 1 second the event ends while the van is moving, with 12 seconds after it has arrived.
    /// </summary>
    private const float SecondsUntilEventEndsDuringDrive = 1,
        SecondsUntilEventEndsAfterDrive = 12;

    [Theory]
    [InlineData(SecondsUntilEventEndsDuringDrive)]
    [InlineData(SecondsUntilEventEndsAfterDrive)]
    public void IfAnEventEndsWhileTheMapIsOpenItsRewardsAreGrantedOnceAndTheMapBecomesTheEndPopup(float secondsUntilEnd)
    {
        using var game = JoinEvent();
        var gems = game.User.Gem;
        game.AddEventPoints(MilesForFirstStep);
        game.RunFor(2);
        OpenMap(game);
        game.RunFor(secondsUntilEnd);
        game.CallCheat("SetEventTime", $"eventID={game.EventId}", "moment=End");
        game.WaitUntilIdle();
        Assert.Equal(gems + TotalGemsUpToFirstStep, game.User.Gem);
        Assert.True(game.SavedEvent!.IsFinishedCompletely);
        // The popup that was open as the map must now show the finished state itself.
        Assert.Equal(RecurringEventState.Finished, game.EventPopup?.ShownEventState);

        game.PressKey(Key.Escape);
        game.RunFor(4);
        AssertEventHasNoIcons();

        void AssertEventHasNoIcons()
        {
            Assert.Null(game.Handler.GetIconViewName(FeatureIconPosition.HomeLeft));
            Assert.Null(game.Handler.GetIconViewName(FeatureIconPosition.TaskStrip));
        }
    }

    [Fact]
    public void ACardPackAmongTheRewardsHasATooltipWithItsContents()
    {
        const int CardPackSet = 1,
            BluePackLevel = 2;
        using var game = JoinEvent();
        // The pack is added before the album starts, because StartCardAlbum saves the player and
        // restarts the game, and the pack has to be in that save.
        AddBlueCardPackToRewardsOfFirstStep();
        StartCardAlbum();
        game.GoToBoard();
        OpenMap(game);
        game.WaitUntilIdle();
        game.Tap("StepRewardsLayout/ClickButton");
        game.RunFor(1);
        var tooltip = Node.Root.GetComponentInChildren<CardPackTooltip>()!;
        Assert.Equal("Blue Pack", tooltip.PackNameText.Text);
        Assert.Equal("x3", tooltip.CardCountText.Text);
        // The tooltip shows as many active stars as the level of the pack.
        Assert.Equal(BluePackLevel, tooltip.Stars.Count(star => star.Active));

        void AddBlueCardPackToRewardsOfFirstStep() =>
            game.SavedEvent!.SavedActiveRewards[0].Items = [
                new()
                {
                    SetId = CardPackSet,
                    Level = BluePackLevel,
                    Quantity = 1,
                },
            ];

        // Level and feature are set before the restart, so that the new session starts with both.
        // The album is then taken from the restarted game.
        void StartCardAlbum()
        {
            game.User.Level = 12;
            game.User.SavePlayerData();
            HeadlessGame.EnableGameFeatures("CardAlbum");
            game.Restart();
            CardAlbumManager.Current!.CurrentAlbum!.StartAlbum();
        }
    }
}
