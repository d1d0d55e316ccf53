/*
 * Follows a new player from the air race's first lesson to the chest of the first sprint.
 * TutorialFollower plays until the race is active, coins are then added at home, and the popups
 * are awaited in turn: race, reward, next sprint. Sky sets up the event with lessons and finds its
 * handler.
 */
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
        game.RunFor(1);
        game.PressPlay();
        var pupil = new TutorialFollower(game);
        pupil.PlayUntil(() => game.Race.IsActive, timeoutSeconds: 120);
        Assert.Equal([1001, 1002, 1008, 1003], pupil.SeenSteps);

        game.RunUntil(() => game.ScreenName == "board" && game.AcceptsInput);
        game.GoHome();
        game.User.ChangeCoin(300);
        game.Tap("RaceHomeIcon/Button");
        game.RunUntil(() => game.PopupName == nameof(AirRaceMainPopup));
        Assert.Equal("0", Node.Root.GetComponentsInChildren<AirRacePlaneView>().Single(plane => plane.Racer.ID == 0).PointsText.Text);
        game.RunUntil(() => game.PopupName == nameof(RewardsShowPopup));
        game.SeeShow();
        game.RunUntil(() => game.PopupName == nameof(RaceNextSprintPopup));
        // Step 2 with progress 0 shows that the 300 coins finished the first sprint and that none
        // were carried over.
        Assert.Equal((2, 0), (game.Race.Step, game.Race.Progress));
    }

    private sealed class Sky() : EnergyEventPlay("AirRace", FeatureIDs.AirRace, 147, 1_721_400, lessons: true)
    {
        public AirRaceHandler Race => Master.MasterFeatureHandler.GetHandlerEvenIfUninitialized<AirRaceHandler>(FeatureIDs.AirRace)!;
    }
}
