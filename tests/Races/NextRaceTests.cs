/*
 * Checks when a race that follows another replaces its rivals. The first race's rivals are marked
 * with a speed factor that new rivals do not have, and the game is restarted at the next run of
 * the event. Reading the factor from the save then tells which rivals are there. The helpers need
 * this order: join, mark, restart, close the end popup, and then look for the invitation at home.
 */
using Tests.RecurringEventsTests;

namespace Tests.RacesTests;

public sealed class NextRaceTests
{
    private const int SpeedFactorOfPreviousRivals = 777,
        SpeedFactorOfNewRivals = 1;

    /// <summary>The end popup of the previous race shows its rivals.</summary>
    [Fact]
    public void TheNextRaceGetsNewRivalsOnlyAfterTheEndPopupOfThePreviousRace()
    {
        using var game = new RecurringEventTestGame("PoolRace");
        JoinFirstRace(game);
        GiveRivalsRecognizableSpeed(game);
        game.RestartAtNextEventRun();
        // The old rivals must survive the restart, because the end popup has not been shown yet.
        Assert.Equal(SpeedFactorOfPreviousRivals, GetSpeedFactorOfRivals(game));
        CloseEndPopupAndGoToBoard(game);
        Assert.True(DoesNextRaceInvitationOpenAtHome(game));
        game.AcceptInvitation();
        Assert.Equal(SpeedFactorOfNewRivals, GetSpeedFactorOfRivals(game));
    }

    [Fact]
    public void AnUnplayableNextRaceHasNoInvitationAndLeavesTheOldRivals()
    {
        using var game = new RecurringEventTestGame("PoolRace");
        JoinFirstRace(game);
        // The speed shows whether the race still has the previous rivals.
        GiveRivalsRecognizableSpeed(game);
        // Published before the restart, so that the next run starts with the changed config.
        game.PublishConfigChange(EventConfigChangeKind.Unplayable);
        game.RestartAtNextEventRun();
        Assert.Equal(SpeedFactorOfPreviousRivals, GetSpeedFactorOfRivals(game));
        CloseEndPopupAndGoToBoard(game);
        Assert.False(DoesNextRaceInvitationOpenAtHome(game));
    }

    private static float GetSpeedFactorOfRivals(RecurringEventTestGame game) =>
        game.GameRoot.PlayerSave.FeatureEntity!.PoolRaceExtraEntity!.Rivals!.Amplifier;

    private static void JoinFirstRace(RecurringEventTestGame game)
    {
        game.AcceptInvitation();
        game.RunFor(1);
        game.PressKey(Key.Escape);
        game.RunFor(2);
    }

    private static void GiveRivalsRecognizableSpeed(RecurringEventTestGame game)
    {
        // A copy replaces the saved rivals before its speed is changed, so the object that was
        // there before keeps its own factor.
        var race = game.GameRoot.PlayerSave.FeatureEntity!.PoolRaceExtraEntity!;
        (race.Rivals = InMemorySaveCopier.CreateCopy(race.Rivals!)).Amplifier = SpeedFactorOfPreviousRivals;
    }

    private static void CloseEndPopupAndGoToBoard(RecurringEventTestGame game)
    {
        // The condition never holds, so no popup ends the walk home early.
        game.GoHomeAndClosePopupsUntil(() => false);
        game.Tap("PlayButtonView/PlayButton");
        game.RunUntil(() => game.ScreenName == "board" && game.AcceptsInput);
    }

    /// <summary>
    /// True if the invitation turns up while popups are being closed at home, and false if home is
    /// reached without it.
    /// </summary>
    private static bool DoesNextRaceInvitationOpenAtHome(RecurringEventTestGame game) =>
        game.GoHomeAndClosePopupsUntil(() =>
            PopupManager.FindPopupInTopLayer<RecurringEventPopup>()?.ShownEventState == RecurringEventState.StartTime
        );
}
