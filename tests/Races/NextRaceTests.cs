using Tests.RecurringEventsTests;

namespace Tests.RacesTests;

public sealed class NextRaceTests
{
    /// <summary>Who comes back during the next race hears the last one's farewell first.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void TheNextRaceHasItsOwnRivals(bool isUnplayable)
    {
        using var game = new TimedEvent("PoolRace");
        game.Join();
        game.RunFor(1);
        game.PressKey(Key.Escape);
        game.RunFor(2);
        var begun = game.Master.BoardEntity.FeatureEntity!.PoolRaceExtraEntity!;
        (begun.Rivals = SaveSnapshot.Create(begun.Rivals!)).Amplifier = 777;
        if (isUnplayable)
            game.Deliver(Plan.Unplayable);
        game.ComeForNextTurn();
        Assert.Equal(777, game.Master.BoardEntity.FeatureEntity!.PoolRaceExtraEntity!.Rivals!.Amplifier);
        game.ComeHomeTo(() => false);
        game.Tap("PlayButtonView/PlayButton");
        game.RunUntil(() => game.ScreenName == "board" && game.AcceptsInput);
        var isInvited = game.ComeHomeTo(() => PopupManager.FindTopLayerPopup<RecurringEventPopup>()?.State == EventState.StartTime);
        Assert.Equal(!isUnplayable, isInvited);
        if (!isInvited)
            return;
        game.Join();
        Assert.Equal(1, game.Master.BoardEntity.FeatureEntity!.PoolRaceExtraEntity!.Rivals!.Amplifier);
    }
}
