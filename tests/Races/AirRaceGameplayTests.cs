/*
 * Plays the air race from its tutorial to the announcement of the second sprint. The test lets an
 * automatic player follow the tutorial until the race is active, gives the coins for the sprint at
 * home, and then waits for the popups in the order in which the player sees them. AirRaceTestGame
 * supplies the event's settings and access to its handler.
 */
using Tests.RecurringEventsTests;
using Tests.TasksTests;

namespace Tests.RacesTests;

public sealed class AirRaceGameplayTests
{
    [Fact]
    public void APlayerWhoStartsTheRaceInTheTutorialCanWinTheFirstSprint()
    {
        using var game = new AirRaceTestGame();
        StartRaceWithTutorial();
        EarnEnoughCoinsForSprintAtHome();

        game.Tap("RaceHomeIcon/Button");
        game.RunUntil(() => game.PopupName == nameof(AirRaceMainPopup));
        // The popup first shows the player's plane at the start.
        var playersPlane = Node.Root.GetComponentsInChildren<AirRacePlaneView>().Single(plane => plane.ShownRacer.ID == 0);
        // The coins are already earned, yet the plane must open with its old points, so this is
        // read before the wait for the reward.
        Assert.Equal("0", playersPlane.PointsText.Text);
        game.RunUntil(() => game.PopupName == nameof(RewardPresentationPopup));
        game.CloseRewardPresentation();
        game.RunUntil(() => game.PopupName == nameof(RaceNextSprintPopup));
        Assert.Equal(2, game.Race.Progress.CurrentStepNumber);
        Assert.Equal(0, game.Race.Progress.PointsInCurrentStep);

        void StartRaceWithTutorial()
        {
            game.RunFor(1);
            game.PressPlayButton();
            var follower = new TutorialAutoPlayer(game);
            follower.PlayUntil(() => game.Race.IsActive, timeoutSeconds: 120);
            Assert.Equal(WeeklyEventTestGame.EventTutorialSteps, follower.SeenSteps);
        }

        void EarnEnoughCoinsForSprintAtHome()
        {
            // The tutorial ends as soon as the race is active, so the board may not accept input
            // yet.
            game.RunUntil(() => game.ScreenName == "board" && game.AcceptsInput);
            game.GoHome();
            const int MoreCoinsThanTheSprintNeeds = 300;
            game.User.ChangeCoins(MoreCoinsThanTheSprintNeeds);
        }
    }

    private sealed class AirRaceTestGame()
        : EventPopupTestGame("AirRace", FeatureIDs.AirRace, (int)TutorialStepId.AirRace, secondsUntilEvent: 1_721_400, hasTutorials: true)
    {
        public AirRaceHandler Race => GameRoot.FeatureManager.FindRecurringEvent<AirRaceHandler>(FeatureIDs.AirRace)!;
    }
}
