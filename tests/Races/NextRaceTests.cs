using Tests.RecurringEventsTests;

namespace Tests.RacesTests;

public sealed class NextRaceTests
{
    /// <summary>New rivals have the amplifier 1, so this value marks the rivals of the first race.</summary>
    private const int OldAmplifier = 777;

    /// <summary>The end popup of the previous race shows the rivals of that race, so they are replaced only after it.</summary>
    [Fact]
    public void TheNextRaceGetsNewRivalsOnlyAfterTheEndPopupOfTheLastRace()
    {
        using var game = new TimedEvent("PoolRace");
        JoinRaceWithOldRivals(game);
        game.ComeForNextTurn();
        Assert.Equal(OldAmplifier, GetRivalAmplifier(game));
        CloseEndPopupAndGoToBoard(game);
        Assert.True(IsInvitedToNextRaceAtHome(game));
        game.Join();
        Assert.Equal(1, GetRivalAmplifier(game));
    }

    [Fact]
    public void AnUnplayableNextRaceLeavesTheOldRivalsForTheEndPopupAndInvitesNobody()
    {
        using var game = new TimedEvent("PoolRace");
        JoinRaceWithOldRivals(game);
        game.PublishConfig(ConfigChange.Unplayable);
        game.ComeForNextTurn();
        Assert.Equal(OldAmplifier, GetRivalAmplifier(game));
        CloseEndPopupAndGoToBoard(game);
        Assert.False(IsInvitedToNextRaceAtHome(game));
    }

    private static float GetRivalAmplifier(TimedEvent game) =>
        game.Master.BoardEntity.FeatureEntity!.PoolRaceExtraEntity!.Rivals!.Amplifier;

    private static void JoinRaceWithOldRivals(TimedEvent game)
    {
        game.Join();
        game.RunFor(1);
        game.PressKey(Key.Escape);
        game.RunFor(2);
        var race = game.Master.BoardEntity.FeatureEntity!.PoolRaceExtraEntity!;
        (race.Rivals = SaveSnapshot.Create(race.Rivals!)).Amplifier = OldAmplifier;
    }

    private static void CloseEndPopupAndGoToBoard(TimedEvent game)
    {
        game.GoHomeAndClosePopupsUntil(() => false);
        game.Tap("PlayButtonView/PlayButton");
        game.RunUntil(() => game.ScreenName == "board" && game.AcceptsInput);
    }

    private static bool IsInvitedToNextRaceAtHome(TimedEvent game) =>
        game.GoHomeAndClosePopupsUntil(() => PopupManager.FindTopLayerPopup<RecurringEventPopup>()?.State == EventState.StartTime);
}
