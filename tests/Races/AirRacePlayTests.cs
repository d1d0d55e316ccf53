using Tests.RecurringEventsTests;
using Tests.TasksTests;

namespace Tests.RacesTests;

/// <summary>From the first lesson to a trophy, by pointer.</summary>
public sealed class AirRacePlayTests
{
    [Fact]
    public void ThePupilTakesOffAndWinsATrophy()
    {
        using var game = new Sky();
        game.Step(1);
        game.PressPlay();
        var pupil = new TutorialFollower(game);
        pupil.PlayUntil(() => game.Race.IsActive, limit: 120);
        Assert.Equal([1001, 1002, 1008, 1003], pupil.Seen);

        game.StepUntil(() => game.ScreenName == "board" && game.TakesInput);
        game.GoHome();
        game.User.ChangeCoin(300);
        game.Tap("RaceHomeIcon/ButtonComponent");
        game.StepUntil(() => game.PopupName == nameof(AirRaceMainPopup));
        Assert.Equal("0", Node.Root.GetAllInChildren<AirRacePlaneView>().Single(plane => plane.PlaneInfo.ID == 0).ProgressText.Text);
        game.StepUntil(() => game.PopupName == nameof(RewardsShowAreaPopup));
        game.SeeShow();
        game.StepUntil(() => game.PopupName == nameof(RaceNewRacePopup));
        Assert.Equal((2, 0), (game.Race.Step, game.Race.Progress));
    }

    private sealed class Sky() : EnergyEventPlay("AirRace", FeatureIDs.AirRace, 147, 1_721_400, lessons: true)
    {
        public AirRaceHandler Race => Master.MasterFeatureHandler.GetHandlerWithoutCheck<AirRaceHandler>(FeatureIDs.AirRace)!;
    }
}
