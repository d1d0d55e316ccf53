using Tests.RecurringEventsTests;

namespace Tests.RacesTests;

public sealed class NextRaceTests
{
    /// <summary>The unusual speed of the first rivals distinguishes them from new rivals.</summary>
    private const int SpeedOfPreviousRivals = 777,
        SpeedOfNewRivals = 1;

    /// <summary>The end popup of the previous race shows the rivals of that race.</summary>
    [Fact]
    public void TheNextRaceGetsNewRivalsOnlyAfterTheEndPopupOfThePreviousRace()
    {
        using var game = new TimedEventTestGame("PoolRace");
        JoinFirstRace(game);
        game.RestartAtNextEventRun();
        Assert.Equal(SpeedOfPreviousRivals, GetSpeedOfRivals(game));
        CloseEndPopupAndGoToBoard(game);
        Assert.True(IsInvitedToNextRaceAtHome(game));
        game.AcceptInvitation();
        Assert.Equal(SpeedOfNewRivals, GetSpeedOfRivals(game));
    }

    [Fact]
    public void AnUnplayableNextRaceHasNoInvitationAndLeavesTheOldRivals()
    {
        using var game = new TimedEventTestGame("PoolRace");
        JoinFirstRace(game);
        game.PublishConfig(PublishedConfigChange.Unplayable);
        game.RestartAtNextEventRun();
        Assert.Equal(SpeedOfPreviousRivals, GetSpeedOfRivals(game));
        CloseEndPopupAndGoToBoard(game);
        Assert.False(IsInvitedToNextRaceAtHome(game));
    }

    private static float GetSpeedOfRivals(TimedEventTestGame game) =>
        game.Master.PlayerSave.FeatureEntity!.PoolRaceExtraEntity!.Rivals!.Amplifier;

    private static void JoinFirstRace(TimedEventTestGame game)
    {
        game.AcceptInvitation();
        game.RunFor(1);
        game.PressKey(Key.Escape);
        game.RunFor(2);
        var race = game.Master.PlayerSave.FeatureEntity!.PoolRaceExtraEntity!;
        (race.Rivals = SaveCopier.CreateCopy(race.Rivals!)).Amplifier = SpeedOfPreviousRivals;
    }

    private static void CloseEndPopupAndGoToBoard(TimedEventTestGame game)
    {
        game.GoHomeAndClosePopupsUntil(() => false);
        game.Tap("PlayButtonView/PlayButton");
        game.RunUntil(() => game.ScreenName == "board" && game.AcceptsInput);
    }

    private static bool IsInvitedToNextRaceAtHome(TimedEventTestGame game) =>
        game.GoHomeAndClosePopupsUntil(() =>
            PopupManager.FindTopLayerPopup<RecurringEventPopup>()?.ShownEventState == EventState.StartTime
        );
}
