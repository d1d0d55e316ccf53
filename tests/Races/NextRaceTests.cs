using Tests.RecurringEventsTests;

namespace Tests.RacesTests;

public sealed class NextRaceTests
{
    /// <summary>The end popup of the last race comes first, and needs the rivals of that race.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void TheNextRaceGetsNewRivalsOnlyAfterTheEndPopupOfTheLastRace(bool isUnplayable)
    {
        using var game = new TimedEvent("PoolRace");
        game.Join();
        game.RunFor(1);
        game.PressKey(Key.Escape);
        game.RunFor(2);
        const int OldAmplifier = 777;
        var oldRace = game.Master.BoardEntity.FeatureEntity!.PoolRaceExtraEntity!;
        (oldRace.Rivals = SaveSnapshot.Create(oldRace.Rivals!)).Amplifier = OldAmplifier;
        if (isUnplayable)
            game.PublishConfig(ConfigChange.Unplayable);
        game.ComeForNextTurn();
        Assert.Equal(OldAmplifier, game.Master.BoardEntity.FeatureEntity!.PoolRaceExtraEntity!.Rivals!.Amplifier);
        game.GoHomeAndClosePopupsUntil(() => false);
        game.Tap("PlayButtonView/PlayButton");
        game.RunUntil(() => game.ScreenName == "board" && game.AcceptsInput);
        var isInvited = game.GoHomeAndClosePopupsUntil(() =>
            PopupManager.FindTopLayerPopup<RecurringEventPopup>()?.State == EventState.StartTime
        );
        Assert.Equal(!isUnplayable, isInvited);
        if (!isInvited)
            return;
        game.Join();
        Assert.Equal(1, game.Master.BoardEntity.FeatureEntity!.PoolRaceExtraEntity!.Rivals!.Amplifier);
    }
}
