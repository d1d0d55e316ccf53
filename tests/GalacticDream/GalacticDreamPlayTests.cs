using Tests.DiariesTests;
using Tests.RecurringEventsTests;
using Tests.TasksTests;

namespace Tests.GalacticDreamTests;

/// <summary>From the bag to the last station, by pointer.</summary>
public sealed class GalacticDreamPlayTests
{
    private const string Popup = nameof(GalacticDreamMainPopup);

    private static void TapTwice(HeadlessGame game, ItemController item)
    {
        var place = item.Entity.BoardIndex;
        game.Tap(game.Cell(place.x, place.y));
        game.Step(0.2f);
        game.Tap(game.Cell(place.x, place.y));
        game.Step(3);
    }

    /// <summary>The icon comes into view when it has something to claim.</summary>
    private static void OpenWith(EventWeek game, int points)
    {
        game.Points(points);
        game.Step(2);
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
        Assert.Equal(multiplier, game.Board.EnergyMultiplierHandler.GetEnergyConsumeAmount(10, isBoardEvent: false));
        game.CallCheat("SetWaitingStar", "level=3");
        var bag = game.Board.Items.First(item => item.Entity.SetID == 10 && !item.Entity.IsInactiveItem());
        var before = (game.User.Energy, bag.Entity.CurrentCapacity);
        TapTwice(game, bag);
        Assert.Equal(before, (game.User.Energy, bag.Entity.CurrentCapacity));
        var star = Assert.Single(game.Board.Items, item => item.Entity.SetID == 4501);
        Assert.Equal(3, star.Entity.Level);

        var moon = Node.Root.GetInChildren<GalacticDreamIcon>()!.Moon;
        HashSet<string?> starts = [];
        game.AfterFrame += () => starts.Add(moon.IsDestroyed ? null : moon.Current(1)?.Name);
        game.TapOn(star.Node);
        var promise = HeadlessEngine.Visible("ActiveItemInfo/ItemDescription")!.Get<Label>()!.Text;
        TapTwice(game, star);
        // The moon starts up as it flies in.
        Assert.Contains("TAP", starts);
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
        OpenWith(game, 1);
        game.StepUntil(() => game.PopupName == Popup);
        Assert.Equal(pieces, Node.Root.GetInChildren<GalacticDreamSky>()!.Pieces.Children.Count);
    }

    [Fact]
    public void AKillInMidFlightPaysTheStationsOnce()
    {
        using var game = new EventWeek(EventWeek.GalacticDream).Join();
        var energy = game.User.Energy;
        OpenWith(game, 5);
        game.StepUntil(() => game.PopupName == Popup);
        var sky = Node.Root.GetInChildren<GalacticDreamSky>()!;
        // The button goes down under her hand.
        game.StepUntil(() => sky.Stations.GetInChildren<GalacticDreamStation>()!.Button.Current()?.Name != "idle");
        Assert.Equal("TAB", sky.Sleeper.Heroine.Current()!.Name);
        game.Step(0.5f);
        game.CrashAndStart();
        game.Step(3);
        game.GoToBoard();
        game.Handler.ShowGenericPopup();
        game.Step(2);
        game.Rest();
        // Only the station that comes next has a bar.
        Assert.Single(Node.Root.GetAllInChildren<GalacticDreamStation>(), station => station.ProgressArea.Active);
        game.PressKey(Key.Escape);
        game.Step(3);
        Assert.Equal((3, 0), (game.Handler.Step, game.Handler.Progress));
        Assert.InRange(game.User.Energy, energy + 5, energy + 6);
        Assert.Equal(("none", true), (game.PopupName, game.TakesInput));
        // She sleeps on, and need not fall asleep again.
        game.Handler.ShowGenericPopup();
        game.Step(1);
        Assert.Equal(game.Handler.Text("key_main_popup_sentence"), ((GalacticDreamMainPopup)game.Popup!).InformationText.Text);
    }

    [Fact]
    public void WhatComesNextLetsThePrizesLand()
    {
        using var game = new EventWeek(EventWeek.GalacticDream).Join();
        OpenWith(game, 5);
        game.StepUntil(() => game.PopupName == Popup);
        game.Rest();
        PopupManager.OpenLater<NoticePopup>(popup => popup.Initialize("key_ok", "key_ok", "next"));
        game.PressKey(Key.Escape);
        game.StepUntil(() => game.Master.Flights.Animating);
        game.StepUntil(() => game.PopupName == nameof(NoticePopup));
        Assert.False(game.Master.Flights.Animating);
    }

    [Theory]
    [NeedsFonts]
    [InlineData("the last station from the board")]
    [InlineData("time runs out at home")]
    [InlineData("time runs out in mid-flight")]
    [InlineData("time runs out in the open popup")]
    public void TheEndTakesEveryStarAlongAndSaysFarewell(string end)
    {
        using var game = new EventWeek(EventWeek.GalacticDream).Join();
        game.Put("4501_2", 2, 7);
        var isWon = end.StartsWith("the last");
        if (isWon)
            game.Watch("all stations", () => OpenWith(game, game.Handler.Rewards.Sum(step => step.NeededPoint)), "GalacticDream-won");
        else if (end == "time runs out at home")
            game.Points(2);
        else
            OpenWith(game, 2);
        if (!isWon)
        {
            game.Step(1);
            if (end == "time runs out in the open popup")
                game.Rest();
            game.CallCheat("SetEventTime", $"eventID={game.ID}", "moment=End");
        }
        if (end == "time runs out at home")
        {
            game.GoHome();
            game.StepUntil(() => game.PopupName == Popup);
            Assert.False(Says("key_main_popup_sentence"));
        }
        game.StepUntil(() => game.PopupName == Popup);
        game.Rest();
        Assert.True(game.Record!.IsFinishedCompletely);
        Assert.Equal(isWon ? 13 : 3, game.Handler.Step);
        Assert.True(Says(isWon ? "key_finish_max_reached" : "key_finish_timeout"));
        Assert.DoesNotContain(game.Master.BoardEntity.Positions, cell => cell.Item?.SetID == 4501);
        game.Tap($"{Popup}/PlayButton");
        game.Step(5);
        Assert.Null(game.Handler.GetIconView(FeatureIconPosition.HomeLeft));
        Assert.True(game.TakesInput);

        bool Says(string key) =>
            game.Popup!.Node.GetAllInChildren<Label>(activeOnly: true).Any(label => label.Text == game.Handler.Text(key));
    }

    [Fact]
    public void OnHerWayToTheGownNoAlarmClockRings()
    {
        using var game = new EventWeek(EventWeek.GalacticDream).Join();
        OpenWith(game, game.Handler.Rewards.Sum(step => step.NeededPoint));
        game.StepUntil(() => game.PopupName == Popup);
        Assert.Equal(game.Handler.Text("key_main_popup_sentence"), ((GalacticDreamMainPopup)game.Popup!).InformationText.Text);
    }

    [Fact]
    [NeedsFonts]
    public void TheLessonSendsHerToSleepByThePlayersHand()
    {
        using var game = new EventWeek(EventWeek.GalacticDream, lessons: true);
        game.StepUntil(() => game.Popup?.State == EventState.StartTime && game.TakesInput);
        game.Step(1);
        game.Tap("GalacticDreamPopup/PlayButton");
        Assert.Null(game.Handler.GetPopup());
        var diary = new Diary(game);
        Learn(TutorialIndex.FeatureIcon, "GalacticDreamHomeIcon/ButtonComponent");
        Learn(TutorialIndex.FeaturePurpose, "px:560,1000");
        Learn(TutorialIndex.FeaturePopupPart, $"{Popup}/PlayButton");
        Learn(TutorialIndex.FeatureInfoButton, $"{Popup}/InfoButton");
        game.Step(2);
        game.PressKey(Key.Escape);
        Learn(TutorialIndex.FeaturePlayButton, $"{Popup}/PlayButton");
        game.StepUntil(() => game.Handler.IsActive);
        Assert.True(game.Handler.IsTutorialCompleted);
        diary.Compare("lesson dream");
        // She falls asleep only once.
        game.StepUntil(() => game.ScreenName == "board" && game.TakesInput);
        game.Handler.ShowGenericPopup();
        game.Step(1);
        Assert.Equal(game.Handler.Text("key_main_popup_sentence"), ((GalacticDreamMainPopup)game.Popup!).InformationText.Text);

        void Learn(TutorialIndex step, string place)
        {
            game.StepUntil(() => TutorialController.Instance.ActiveIndex == step && game.TakesInput);
            game.Step(1.5f);
            diary.Write($"{step}");
            game.Tap(place);
        }
    }
}
