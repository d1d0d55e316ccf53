/*
 * Plays the star event by pointer in an EventWeek game and reads the outcome from Handler.Step and
 * Handler.Progress. Points come from a star or straight from Points, a tap on the icon opens the
 * main popup, and the flight shown there turns points into reached stations. From there the tests
 * branch off: a crash on the way, another popup waiting its turn, four ways to finish, and the
 * lesson. Rest is called where the flight has to be over before a check, and left out where the
 * moment before her arrival matters.
 */
using Tests.DiariesTests;
using Tests.RecurringEventsTests;
using Tests.TasksTests;

namespace Tests.GalacticDreamTests;

/// <summary>From the bag to the last station, by pointer.</summary>
public sealed class GalacticDreamPlayTests
{
    private const string Popup = nameof(GalacticDreamMainPopup);

    /// <summary>
    /// Both taps go to the cell read at the start, since the second one may take the item off the
    /// board. The pause of 0.2 seconds separates selecting from using, and the final 3 seconds let
    /// the effect finish.
    /// </summary>
    private static void TapTwice(HeadlessGame game, ItemController item)
    {
        var place = item.Entity.BoardIndex;
        game.Tap(game.GetCellScreenPosition(place.x, place.y));
        game.RunFor(0.2f);
        game.Tap(game.GetCellScreenPosition(place.x, place.y));
        game.RunFor(3);
    }

    /// <summary>The icon comes into view when it has something to claim.</summary>
    private static void OpenWith(EventWeek game, int points)
    {
        // Ends with the tap on the icon. Whoever needs the popup has to wait for it.
        game.Points(points);
        game.RunFor(2);
        game.Tap("GalacticDreamIcon/PopupButton");
    }

    /// <summary>Its level holds the energy of the taps that brought it, so a multiplier makes it no finer.</summary>
    [Theory]
    [InlineData(1)]
    [InlineData(4)]
    public void AWaitingStarCostsNothingAndIsCashedInByADoubleTap(int multiplier)
    {
        using var game = new EventWeek(EventWeek.GalacticDream).Join();
        game.Board.EnergyMultiplierHandler.Entity!.Multiplier = multiplier;
        // Shows that an ordinary spawn would now cost 1 or 4, so the unchanged energy further down
        // means something in both cases.
        Assert.Equal(multiplier, game.Board.EnergyMultiplierHandler.GetEnergyCost(10, isEventBoard: false));
        game.CallCheat("SetWaitingStar", "level=3");
        var bag = game.Board.Items.First(item => item.Entity.SetID == 10 && !item.Entity.IsInactiveItem());
        // Energy and capacity are compared as a pair, so a star that used up either of them fails.
        var before = (game.User.Energy, bag.Entity.CurrentCapacity);
        TapTwice(game, bag);
        Assert.Equal(before, (game.User.Energy, bag.Entity.CurrentCapacity));
        var star = Assert.Single(game.Board.Items, item => item.Entity.SetID == 4501);
        Assert.Equal(3, star.Entity.Level);

        var moon = Node.Root.GetComponentInChildren<GalacticDreamIcon>()!.MoonFigure;
        HashSet<string?> starts = [];
        // Listening begins before the star is touched and goes on frame by frame, since the clip
        // may have ended when TapTwice returns.
        game.FrameCompleted += () => starts.Add(moon.IsDestroyed ? null : moon.GetPlayback(1)?.Name);
        game.TapOn(star.Node);
        // Read while the star is merely selected, because the next taps use it up.
        var promise = HeadlessEngine.FindVisibleNode("SelectedItemInfo/NameText")!.GetComponent<Label>()!.Text;
        TapTwice(game, star);
        // The moon starts up as it flies in.
        Assert.Contains("TAP", starts);
        // Level 3 is worth 7 points under either multiplier, where four times as much would be 28.
        // The promise read earlier must end in the same number.
        Assert.Equal(7, game.Handler.Progress);
        Assert.EndsWith($": {game.Handler.Progress}", promise);
        Assert.DoesNotContain(game.Board.Items, item => item.Entity.SetID == 4501);
    }

    [Theory]
    [InlineData(4, 4)]
    [InlineData(0, 2)]
    public void APieceOfTheSkyThatCarriesNoStationIsLeftOut(int inTheMiddle, int pieces)
    {
        using var game = new EventWeek(EventWeek.GalacticDream).Join();
        ((GalacticDreamHandler)game.Handler).Content.StationMid.Stations = inTheMiddle;
        // One point reaches no station, so the count of pictures depends only on where stations
        // stand.
        OpenWith(game, 1);
        game.RunUntil(() => game.PopupName == Popup);
        // The middle part has two of the four pictures: with 4 stations there it keeps them, with
        // none it leaves 2.
        Assert.Equal(pieces, Node.Root.GetComponentInChildren<GalacticDreamSky>()!.SkyPieces.Children.Count);
    }

    [Fact]
    public void AKillInMidFlightPaysTheStationsOnce()
    {
        using var game = new EventWeek(EventWeek.GalacticDream).Join();
        var energy = game.User.Energy;
        // Five points are enough for two stations, 2 for the first and 3 for the second.
        OpenWith(game, 5);
        game.RunUntil(() => game.PopupName == Popup);
        var sky = Node.Root.GetComponentInChildren<GalacticDreamSky>()!;
        // The button goes down under her hand.
        game.RunUntil(() => sky.StationsParent.GetComponentInChildren<GalacticDreamStation>()!.Button.GetPlayback()?.Name != "idle");
        Assert.Equal("TAB", sky.SleepingHeroine.HeroineFigure.GetPlayback()!.Name);
        game.RunFor(0.5f);
        // She has tapped only the first button by now. Both stations must be paid nevertheless,
        // and not once more after the start.
        game.CrashAndStart();
        game.RunFor(3);
        game.GoToBoard();
        game.Handler.OpenPopup();
        game.RunFor(2);
        game.Rest();
        // Only the station that comes next has a bar.
        Assert.Single(Node.Root.GetComponentsInChildren<GalacticDreamStation>(), station => station.ProgressArea.Active);
        game.PressKey(Key.Escape);
        game.RunFor(3);
        Assert.Equal((3, 0), (game.Handler.Step, game.Handler.Progress));
        // The 5 energy of two stations, and one more that may have refilled with time. Paying
        // twice would give at least 10.
        Assert.InRange(game.User.Energy, energy + 5, energy + 6);
        Assert.Equal(("none", true), (game.PopupName, game.AcceptsInput));
        // She sleeps on, and need not fall asleep again.
        game.Handler.OpenPopup();
        game.RunFor(1);
        Assert.Equal(game.Handler.GetText("key_main_popup_sentence"), ((GalacticDreamMainPopup)game.Popup!).InformationText.Text);
    }

    [Fact]
    public void WhatComesNextLetsThePrizesLand()
    {
        using var game = new EventWeek(EventWeek.GalacticDream).Join();
        OpenWith(game, 5);
        game.RunUntil(() => game.PopupName == Popup);
        // At rest the popup is still open, which keeps the notice waiting until Escape.
        game.Rest();
        PopupManager.OpenWhenIdle<NoticePopup>(popup => popup.Initialize("key_ok", "key_ok", "next"));
        game.PressKey(Key.Escape);
        // The flight of the prizes has to be seen first, or the last check would also pass if
        // nothing had flown.
        game.RunUntil(() => game.Master.RewardFlights.IsAnimating);
        game.RunUntil(() => game.PopupName == nameof(NoticePopup));
        Assert.False(game.Master.RewardFlights.IsAnimating);
    }

    /// <summary>
    /// The text chooses the way to the end. From the board, the points for the whole way win the
    /// event. In the other cases 2 points reach the first station and the time then runs out: at
    /// home with the popup unopened, a second after the tap on the icon, or after Rest with the
    /// flight finished.
    /// </summary>
    [Theory]
    [NeedsFonts]
    [InlineData("the last station from the board")]
    [InlineData("time runs out at home")]
    [InlineData("time runs out in mid-flight")]
    [InlineData("time runs out in the open popup")]
    public void TheEndTakesEveryStarAlongAndSaysFarewell(string end)
    {
        using var game = new EventWeek(EventWeek.GalacticDream).Join();
        game.PutItem("4501_2", 2, 7);
        var isWon = end.StartsWith("the last");
        if (isWon)
            game.Watch("all stations", () => OpenWith(game, game.Handler.Rewards.Sum(step => step.NeededPoint)), "GalacticDream-won");
        else if (end == "time runs out at home")
            game.Points(2);
        else
            OpenWith(game, 2);
        if (!isWon)
        {
            game.RunFor(1);
            if (end == "time runs out in the open popup")
                game.Rest();
            // The won event skips this, since reaching the last station has to end it without help
            // from the clock.
            game.CallCheat("SetEventTime", $"eventID={game.ID}", "moment=End");
        }
        if (end == "time runs out at home")
        {
            game.GoHome();
            game.RunUntil(() => game.PopupName == Popup);
            // The popup must come up with the farewell already in place, so this is asked before
            // any Rest.
            Assert.False(Says("key_main_popup_sentence"));
        }
        game.RunUntil(() => game.PopupName == Popup);
        game.Rest();
        Assert.True(game.Record!.IsFinishedCompletely);
        // The step names the station ahead. Out of time, the 2 points reach the first station and
        // the star of level 2 pays for the second, which makes 3. Won, it lies one past the last
        // station.
        Assert.Equal(isWon ? 13 : 3, game.Handler.Step);
        Assert.True(Says(isWon ? "key_finish_max_reached" : "key_finish_timeout"));
        // Searches the stored board, as one of the cases ends at home.
        Assert.DoesNotContain(game.Master.BoardEntity.Positions, cell => cell.Item?.SetID == 4501);
        game.Tap($"{Popup}/PlayButton");
        game.RunFor(5);
        Assert.Null(game.Handler.GetIconViewName(FeatureIconPosition.HomeLeft));
        Assert.True(game.AcceptsInput);

        // Hidden labels are passed over, so a farewell that is present but not shown does not
        // count.
        bool Says(string key) =>
            game.Popup!.Node.GetComponentsInChildren<Label>(activeOnly: true).Any(label => label.Text == game.Handler.GetText(key));
    }

    [Fact]
    public void OnHerWayToTheGownNoAlarmClockRings()
    {
        using var game = new EventWeek(EventWeek.GalacticDream).Join();
        OpenWith(game, game.Handler.Rewards.Sum(step => step.NeededPoint));
        // Rest is left out on purpose: the points are complete, but she is still flying, and the
        // running text must stand until she arrives.
        game.RunUntil(() => game.PopupName == Popup);
        Assert.Equal(game.Handler.GetText("key_main_popup_sentence"), ((GalacticDreamMainPopup)game.Popup!).InformationText.Text);
    }

    [Fact]
    [NeedsFonts]
    public void TheLessonSendsHerToSleepByThePlayersHand()
    {
        using var game = new EventWeek(EventWeek.GalacticDream, lessons: true);
        game.RunUntil(() => game.Popup?.State == EventState.StartTime && game.AcceptsInput);
        game.RunFor(1);
        game.Tap("GalacticDreamPopup/PlayButton");
        // The invitation has been accepted and must not fall due again in the middle of the
        // lesson.
        Assert.Null(game.Handler.GetDuePopup());
        // Begun after the invitation, so the diary tells of the lesson alone.
        var diary = new Diary(game);
        Learn(TutorialStepId.FeatureIcon, "GalacticDreamHomeIcon/Button");
        Learn(TutorialStepId.FeaturePurpose, "px:560,1000");
        Learn(TutorialStepId.FeaturePopupPart, $"{Popup}/PlayButton");
        Learn(TutorialStepId.FeatureInfoButton, $"{Popup}/InfoButton");
        game.RunFor(2);
        // Closes what the info button opened, so that the play button underneath can be tapped in
        // the next step.
        game.PressKey(Key.Escape);
        Learn(TutorialStepId.FeaturePlayButton, $"{Popup}/PlayButton");
        game.RunUntil(() => game.Handler.IsActive);
        Assert.True(game.Handler.IsTutorialCompleted);
        diary.Compare("lesson dream");
        // She falls asleep only once.
        game.RunUntil(() => game.ScreenName == "board" && game.AcceptsInput);
        game.Handler.OpenPopup();
        game.RunFor(1);
        Assert.Equal(game.Handler.GetText("key_main_popup_sentence"), ((GalacticDreamMainPopup)game.Popup!).InformationText.Text);

        // Waits for the step and for input, since a tap that comes too early would be lost. The
        // diary is written before the tap, so the entry shows the step itself.
        void Learn(TutorialStepId step, string place)
        {
            game.RunUntil(() => TutorialController.Instance.ActiveTutorialStepId == step && game.AcceptsInput);
            game.RunFor(1.5f);
            diary.Write($"{step}");
            game.Tap(place);
        }
    }
}
