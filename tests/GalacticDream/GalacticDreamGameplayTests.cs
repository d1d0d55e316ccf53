/*
 * Follows the star event from the spawning of a star to the event's end by tapping through a
 * WeeklyEventTestGame. Stars come from a prepared spawner or are put on the board. Using one, or
 * adding points directly, moves Handler.Progress, and the main popup then plays the heroine's
 * flight along the stations. The helpers bundle steps that need waits between them, such as two
 * taps on an item, or points followed by a tap on the icon. A won and a timed-out event end in one
 * shared check, AssertEventHasEndedAndStarWasExchanged.
 */
using Tests.DiariesTests;
using Tests.RecurringEventsTests;
using Tests.TasksTests;

namespace Tests.GalacticDreamTests;

/// <summary>Plays Galactic Dream with the pointer: a spawner gives stars, which carry the heroine from station to station.</summary>
public sealed class GalacticDreamGameplayTests
{
    /// <summary>
    /// The part after the underscore in an item's name is the level, so "4501_3" is a star of level
    /// 3.
    /// </summary>
    private const int StarSetId = 4501;
    /// <summary>
    /// PopupName reports the class name of the popup, so nameof keeps the two in step. The text key
    /// belongs to the running event, and its text must be gone once the event has ended.
    /// </summary>
    private const string MainPopupName = nameof(GalacticDreamMainPopup),
        TextKeyOfRunningEvent = "key_main_popup_sentence";

    /// <summary>
    /// The step number names the station still ahead and counts from 1, so two stations reached
    /// give 3.
    /// </summary>
    private const int StepNumberAfterSecondStation = 3;

    /// <summary>
    /// Two stations take 5 points together, so the second needs 3 more.
    /// </summary>
    private const int PointsToReachFirstStation = 2;

    /// <summary>
    /// Selects with the first tap and uses with the second. The cell is read once beforehand,
    /// because a star has left the board after its use. The last 3 seconds let the effect play out
    /// before the caller asserts.
    /// </summary>
    private static void SelectAndUseItem(HeadlessGame game, ItemController item)
    {
        var place = item.Entity.BoardIndex;
        game.Tap(game.GetCellScreenPosition(place.x, place.y));
        game.RunFor(0.2f);
        game.Tap(game.GetCellScreenPosition(place.x, place.y));
        game.RunFor(3);
    }

    /// <summary>The icon first scrolls into view if there is a reward to claim.</summary>
    private static void AddPointsAndOpenPopup(WeeklyEventTestGame game, int points)
    {
        // The points have to come before the tap, so that the popup finds new progress to show.
        // The two seconds leave time for the scrolling. The method does not wait for the popup
        // itself.
        game.AddEventPoints(points);
        game.RunFor(2);
        game.Tap("GalacticDreamIcon/PopupButton");
    }

    /// <summary>The star's level is fixed when the star becomes ready.</summary>
    [Theory]
    [InlineData(1)]
    [InlineData(4)]
    public void AStarIsSpawnedAtItsOwnLevelAndWithoutEnergy(int energyMultiplier)
    {
        const int StarLevel = 3;
        using var game = new WeeklyEventTestGame(WeeklyEventTestGame.GalacticDreamId).JoinEvent();
        CurrentGame.EnergyMultiplier.Entity!.Multiplier = energyMultiplier;
        // Proves that the multiplier is in force, with a cost of 1 or 4. Otherwise the second case
        // could pass without having tested anything.
        Assert.Equal(energyMultiplier, CurrentGame.EnergyMultiplier.GetEnergyCostOfSpawn(ItemSetIDs.MakeUpBag, isEventBoard: false));
        // Makes a star ready, so the next tap on a spawner gives a star.
        game.CallCheat("SetWaitingStar", $"level={StarLevel}");

        TapSpawnerWithoutCost();
        var star = Assert.Single(game.Board.Items, item => item.Entity.SetID == StarSetId);
        Assert.Equal(StarLevel, star.Entity.Level);

        void TapSpawnerWithoutCost()
        {
            // Skips bags that are shut in jelly, a bubble or a box, as the tap has to reach one
            // that can give an item.
            var spawner = game.Board.Items.First(item =>
                item.Entity.SetID == ItemSetIDs.MakeUpBag && !item.Entity.IsInJellyOrBubbleOrBox()
            );
            // Noted before the taps: a star takes the place of the ordinary item, so neither
            // energy nor a charge of the bag may be used up.
            var (energy, capacity) = (game.User.Energy, spawner.Entity.CurrentCapacity);
            SelectAndUseItem(game, spawner);
            Assert.Equal(energy, game.User.Energy);
            Assert.Equal(capacity, spawner.Entity.CurrentCapacity);
        }
    }

    [Fact]
    public void UsingAStarGivesThePointsInItsDescriptionAndAnimatesTheMoonOfTheEventIcon()
    {
        const int StarLevel = 3,
            PointsOfThirdLevel = 7;
        using var game = JoinEventWithStarOnBoard(StarLevel);
        // The energy multiplier must not multiply the points.
        CurrentGame.EnergyMultiplier.Entity!.Multiplier = 4;
        var star = Assert.Single(game.Board.Items, item => item.Entity.SetID == StarSetId);

        // A single tap only selects the star. That fills the info panel while the star is still on
        // the board, so the promised number can be read before it is paid out.
        game.TapNode(star.Node);
        var description = HeadlessEngine.FindVisibleNode("SelectedItemInfoPanel/NameText")!.GetComponent<Label>()!.Text;
        Assert.EndsWith($": {PointsOfThirdLevel}", description);

        ExchangeStarAndWatchMoon();
        // The multiplier of 4 would make 28 of the 7 points. They are more than the first station
        // needs, yet stay whole in the current step, because the popup has not been opened to
        // carry them on.
        Assert.Equal(PointsOfThirdLevel, game.Handler.Progress.PointsInCurrentStep);
        Assert.DoesNotContain(game.Board.Items, item => item.Entity.SetID == StarSetId);

        void ExchangeStarAndWatchMoon()
        {
            var moon = Node.Root.GetComponentInChildren<GalacticDreamIcon>()!.MoonFigure;
            HashSet<string?> moonAnimations = [];
            // Clips are gathered on every frame, because "TAP" may be over before the wait in
            // SelectAndUseItem ends. If the icon is destroyed meanwhile, null is noted instead of
            // asking the figure for its clip.
            game.FrameCompleted += () => moonAnimations.Add(moon.IsDestroyed ? null : moon.GetPlayback(1)?.ClipName);
            SelectAndUseItem(game, star);
            Assert.Contains("TAP", moonAnimations);
        }
    }

    /// <summary>Two of the sky's four pictures belong to its middle part.</summary>
    [Theory]
    [InlineData(4, 4)]
    [InlineData(0, 2)]
    public void ThePopupLeavesOutThePartOfTheSkyWithoutStations(int stationsInTheMiddle, int expectedPictures)
    {
        using var game = new WeeklyEventTestGame(WeeklyEventTestGame.GalacticDreamId).JoinEvent();
        ((GalacticDreamHandler)game.Handler).Content.StationMid.Stations = stationsInTheMiddle;
        // One point is short of the 2 for the first station, so the popup is opened without any
        // station reached.
        AddPointsAndOpenPopup(game, 1);
        game.RunUntil(() => game.PopupName == MainPopupName);
        // With 4 stations in the middle the 4 pictures stay. With 0, the two of the middle part go
        // and 2 remain.
        var picturesOfTheSky = Node.Root.GetComponentInChildren<GalacticDreamSky>()!.SkyPiecesParent.Children;
        Assert.Equal(expectedPictures, picturesOfTheSky.Count);
    }

    /// <summary>The rewards are granted and the progress counts as seen when the flight begins.</summary>
    [Fact]
    public void ACrashDuringTheFlightRepeatsNeitherTheFlightNorTheRewardsOfItsStations()
    {
        using var game = new WeeklyEventTestGame(WeeklyEventTestGame.GalacticDreamId).JoinEvent();
        const int PointsOfTwoStations = 5,
            EnergyOfTwoStations = 5;
        // Read before the points are added, so that the 5 energy of the two stations can be
        // measured against it.
        var energy = game.User.Energy;
        AddPointsAndOpenPopup(game, PointsOfTwoStations);
        RunUntilHeroineReachesFirstStation();
        // The crash comes half a second after the first tap on a station, with the second station
        // still ahead. The save made here must already hold the rewards of both.
        game.SaveThenCrashAndWaitForTaskStrip();

        Assert.False(((GalacticDreamHandler)game.Handler).HasUnseenProgress());
        game.RunFor(3);
        game.GoToBoard();
        game.Handler.OpenEventPopup();
        game.RunFor(2);
        game.WaitUntilIdle();
        // The bar belongs to the station that comes next, so exactly one may be active when the
        // popup is at rest.
        Assert.Single(Node.Root.GetComponentsInChildren<GalacticDreamStationView>(), station => station.ProgressBarArea.Active);
        game.PressKey(Key.Escape);
        game.RunFor(3);
        // Step 3 with nothing left over: the 5 points were spent as 2 and 3, and the crash neither
        // lost nor repeated them.
        Assert.Equal(StepNumberAfterSecondStation, game.Handler.Progress.CurrentStepNumber);
        Assert.Equal(0, game.Handler.Progress.PointsInCurrentStep);
        // One energy may have been refilled.
        Assert.InRange(game.User.Energy, energy + EnergyOfTwoStations, energy + EnergyOfTwoStations + 1);
        Assert.Equal("none", game.PopupName);
        Assert.True(game.AcceptsInput);
        AssertPopupOpensWithoutIntroduction(game);

        // Returns in the middle of the flight. The button leaving "idle" marks the arrival at the
        // first station, and "TAB" confirms that it is the heroine who taps. The extra half second
        // lets the tap take effect.
        void RunUntilHeroineReachesFirstStation()
        {
            game.RunUntil(() => game.PopupName == MainPopupName);
            var sky = Node.Root.GetComponentInChildren<GalacticDreamSky>()!;
            // The heroine taps the button of each station.
            game.RunUntil(() =>
                sky.StationsParent.GetComponentInChildren<GalacticDreamStationView>()!.ButtonFigure.GetPlayback()?.ClipName != "idle"
            );
            Assert.Equal("TAB", sky.SleepingHeroine.HeroineFigure.GetPlayback()!.ClipName);
            game.RunFor(0.5f);
        }
    }

    /// <summary>
    /// The short wait is part of the check: the running text has to be there after one second,
    /// which leaves no time for an introduction to play first.
    /// </summary>
    private static void AssertPopupOpensWithoutIntroduction(WeeklyEventTestGame game)
    {
        game.Handler.OpenEventPopup();
        game.RunFor(1);
        Assert.Equal(game.Handler.GetEventText(TextKeyOfRunningEvent), ((GalacticDreamMainPopup)game.EventPopup!).InformationText.Text);
    }

    [Fact]
    public void TheNextPopupOpensAfterTheRewardsHaveLanded()
    {
        using var game = new WeeklyEventTestGame(WeeklyEventTestGame.GalacticDreamId).JoinEvent();
        const int PointsOfTwoStations = 5;
        AddPointsAndOpenPopup(game, PointsOfTwoStations);
        game.RunUntil(() => game.PopupName == MainPopupName);
        // The flight is over but the popup stays open, so the notice queued next has to wait until
        // Escape closes it.
        game.WaitUntilIdle();
        PopupManager.OpenWhenIdle<NoticePopup>(popup => popup.Initialize("key_ok", "key_ok", "next"));
        game.PressKey(Key.Escape);
        // The rewards must be seen flying first. Without this step the last assertion would also
        // hold if they had never taken off.
        game.RunUntil(() => game.GameRoot.RewardFlights.AreRewardsFlying);
        game.RunUntil(() => game.PopupName == nameof(NoticePopup));
        Assert.False(game.GameRoot.RewardFlights.AreRewardsFlying);
    }

    [FactWithGameFonts]
    public void ReachingTheLastStationEndsTheEventAndExchangesTheRemainingStar()
    {
        using var game = JoinEventWithStarOnBoard();
        // One past the last step, since the number names the station ahead: 12 steps would give
        // 13.
        var stepNumberAfterLastStation = game.Handler.Progress.Steps.Count + 1;
        // The sum of NeededPoint is just enough for the whole way. The points are added inside the
        // recorded action, so that the flight and the ending belong to the snapshot.
        game.PerformActionAndCompareWithSnapshot(
            "all stations",
            () => AddPointsAndOpenPopup(game, game.Handler.Progress.Steps.Sum(step => step.NeededPoint)),
            "GalacticDream-won"
        );
        AssertEventHasEndedAndStarWasExchanged(game, stepNumberAfterLastStation, expectedTextKey: "key_finish_max_reached");
    }

    [Fact]
    public void ThePopupOpensAtHomeWithTheEndTextWhenTheEventTimeRunsOut()
    {
        using var game = JoinEventWithStarOnBoard();
        // The points are added without opening the popup, so it is the end of the event that has
        // to bring it up at home.
        game.AddEventPoints(PointsToReachFirstStation);
        game.RunFor(1);
        LetEventTimeRunOut(game);
        game.GoHome();
        game.RunUntil(() => game.PopupName == MainPopupName);
        // Looked at as soon as the popup is there, since it must open with the end text and not
        // change over to it later.
        Assert.False(IsTextVisible(game, TextKeyOfRunningEvent));
        // The star is worth enough points to reach the second station.
        AssertEventHasEndedAndStarWasExchanged(game, StepNumberAfterSecondStation, expectedTextKey: "key_finish_timeout");
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void TheOpenPopupShowsTheEndOfTheEventWhenTheEventTimeRunsOut(bool hasFlightEnded)
    {
        using var game = JoinEventWithStarOnBoard();
        AddPointsAndOpenPopup(game, PointsToReachFirstStation);
        game.RunFor(1);
        // Either the time runs out one second after the tap, with the flight still under way, or
        // it runs out with the popup at rest. Both have to come to the same end.
        if (hasFlightEnded)
            game.WaitUntilIdle();
        LetEventTimeRunOut(game);
        // The star is worth enough points to reach the second station.
        AssertEventHasEndedAndStarWasExchanged(game, StepNumberAfterSecondStation, expectedTextKey: "key_finish_timeout");
    }

    /// <summary>
    /// Hands over a joined game, which the caller has to dispose. Level 2 is chosen so that the
    /// star, added to the 2 points of the first station, carries her to the second but not the
    /// third.
    /// </summary>
    private static WeeklyEventTestGame JoinEventWithStarOnBoard(int starLevel = 2)
    {
        var game = new WeeklyEventTestGame(WeeklyEventTestGame.GalacticDreamId).JoinEvent();
        game.PutItem($"{StarSetId}_{starLevel}", 2, 7);
        return game;
    }

    private static void LetEventTimeRunOut(WeeklyEventTestGame game) =>
        game.CallCheat("SetEventTime", $"eventID={game.EventId}", "moment=End");

    /// <summary>
    /// Needs an open event popup. Hidden labels do not count, and the whole text has to match.
    /// </summary>
    private static bool IsTextVisible(WeeklyEventTestGame game, string textKey) =>
        game.EventPopup!.Node.GetComponentsInChildren<Label>(activeOnly: true)
            .Any(label => label.Text == game.Handler.GetEventText(textKey));

    /// <summary>
    /// Saved state, step and text are read while the popup is open and idle. Only then is it closed
    /// with its button, as the checks after that are about what the event leaves behind.
    /// </summary>
    private static void AssertEventHasEndedAndStarWasExchanged(WeeklyEventTestGame game, int expectedStepNumber, string expectedTextKey)
    {
        game.RunUntil(() => game.PopupName == MainPopupName);
        game.WaitUntilIdle();
        Assert.True(game.SavedEvent!.IsFinishedCompletely);
        Assert.Equal(expectedStepNumber, game.Handler.Progress.CurrentStepNumber);
        Assert.True(IsTextVisible(game, expectedTextKey));
        // Searches the saved cells instead of the board on the screen, because callers arrive from
        // home as well as from the board.
        Assert.DoesNotContain(game.GameRoot.PlayerSave.Positions, cell => cell.Item?.SetID == StarSetId);
        game.Tap($"{MainPopupName}/PlayButton");
        game.RunFor(5);
        // Without a view name there is no icon, so the finished event no longer offers itself at
        // home.
        Assert.Null(game.Handler.GetIconViewName(FeatureIconPosition.HomeLeft));
        Assert.True(game.AcceptsInput);
    }

    /// <summary>The heroine is still on her way when the player has all points.</summary>
    [Fact]
    public void ThePopupDoesNotAnnounceTheEndBeforeTheHeroineReachesTheLastStation()
    {
        using var game = new WeeklyEventTestGame(WeeklyEventTestGame.GalacticDreamId).JoinEvent();
        AddPointsAndOpenPopup(game, game.Handler.Progress.Steps.Sum(step => step.NeededPoint));
        // There is deliberately no WaitUntilIdle after this: by then she would have arrived, and
        // the end text would be right.
        game.RunUntil(() => game.PopupName == MainPopupName);
        Assert.Equal(game.Handler.GetEventText(TextKeyOfRunningEvent), ((GalacticDreamMainPopup)game.EventPopup!).InformationText.Text);
    }

    [FactWithGameFonts]
    public void TheTutorialLeadsThroughThePopupAndItsLastTapStartsTheEvent()
    {
        using var game = new WeeklyEventTestGame(WeeklyEventTestGame.GalacticDreamId, hasTutorials: true);
        // StartTime is the state of the invitation, a different popup from the main one that the
        // lesson opens later.
        game.RunUntil(() => game.EventPopup?.ShownEventState == RecurringEventState.StartTime && game.AcceptsInput);
        game.RunFor(1);
        game.Tap("GalacticDreamPopup/PlayButton");
        // The accepted invitation does not open again during the tutorial.
        Assert.Null(game.Handler.GetDuePopupRequest());
        const string AnyPlace = "px:560,1000";
        // Created after the invitation was accepted, so the snapshot holds the lesson and nothing
        // before it.
        var snapshot = new SnapshotRecorder(game);
        CompleteStep(TutorialStepId.FeatureIcon, "GalacticDreamHomeIcon/Button");
        CompleteStep(TutorialStepId.FeaturePurpose, AnyPlace);
        CompleteStep(TutorialStepId.FeaturePopupPart, $"{MainPopupName}/PlayButton");
        CompleteStep(TutorialStepId.FeatureInfoButton, $"{MainPopupName}/InfoButton");
        // The info button has opened a popup of its own, which Escape must close before the play
        // button can be reached.
        game.RunFor(2);
        game.PressKey(Key.Escape);
        CompleteStep(TutorialStepId.FeaturePlayButton, $"{MainPopupName}/PlayButton");
        // The tap in the last step is what makes the event active. Had the invitation already done
        // so, the lesson would prove nothing about its last tap.
        game.RunUntil(() => game.Handler.IsActive);
        Assert.True(game.Handler.IsTutorialCompleted);
        snapshot.CompareWithRecordedSnapshot("lesson dream");
        game.RunUntil(() => game.ScreenName == "board" && game.AcceptsInput);
        // The introduction was part of the tutorial.
        AssertPopupOpensWithoutIntroduction(game);

        // A tap before the step is active or while input is blocked would be lost, so both are
        // awaited. The entry is written before the tap, because it should show the step and not
        // what the tap brings about.
        void CompleteStep(TutorialStepId step, string place)
        {
            game.RunUntil(() => Tutorials.ActiveStepId == step && game.AcceptsInput);
            game.RunFor(1.5f);
            snapshot.AddEntry($"{step}");
            game.Tap(place);
        }
    }
}
