/*
 * Taps at random through four events and checks that none blocks input for too long. Each test
 * hands a game to TapAbout, which joins, sets the limit and then taps, feeds the event now and
 * then through Feed, and finds its way back to the event popup. The run must also get past the
 * first step or end the event.
 */
namespace Tests.RecurringEventsTests;

/// <summary>Somebody taps about in the events' own popups for minutes, wherever her finger lands.</summary>
public sealed class RestlessEventTests
{
    private const int Minutes = 6,
        MostMinutes = 30;

    [Fact]
    public void HatTrickGivesTheInputBackWithinTenSeconds() => TapAbout(new HatTrickTests.HatShow(), FeatureIDs.HatTrick);

    [Fact]
    public void GuessWhoGivesTheInputBackWithinTenSeconds() => TapAbout(new GuessWhoTests.CaseGame(), FeatureIDs.GuessWho);

    [Fact]
    public void ThePoolRaceGivesTheInputBackWithinTenSeconds() =>
        TapAbout(new RaceGame("PoolRace", FeatureIDs.PoolRace, 135, 511_400), FeatureIDs.PoolRace);

    [Fact]
    public void TheAirRaceGivesTheInputBackWithinTenSeconds() =>
        TapAbout(new RaceGame("AirRace", FeatureIDs.AirRace, 147, 1_721_400), FeatureIDs.AirRace);

    private static void TapAbout(EnergyEventPlay game, int eventID)
    {
        using var _ = game;
        // The fixed seed gives the same sequence of random numbers in each run, so a failure can
        // be repeated.
        var whim = new Random(5);
        var icon = game is RaceGame ? "RaceHomeIcon" : "RecurringEventHomeIcon";
        game.Join();
        game.LimitInputBlocks(10);
        var handler = game.Master.MasterFeatureHandler.GetHandlerEvenIfUninitialized<RecurringEventHandlerBase>(eventID)!;
        var start = Time.GameSeconds;
        // Evaluated again on each pass, so the time limit can drop from 30 to 6 minutes midway. If
        // the first step is passed at minute 10, the loop ends at its next check.
        bool HasComeFar() => handler.Step > 1 || !handler.IsActive;
        // Somebody without luck taps on for a while.
        for (; Time.GameSeconds < start + (HasComeFar() ? Minutes : MostMinutes) * 60; game.RunFrames(whim.Next(1, 12), 0.1f))
        {
            if (handler.IsActive && whim.Next(20) == 0)
                Feed(game, handler);
            if (game.PopupName != "none" || !handler.IsActive)
                game.Tap(new Vector2(whim.Next(1125), whim.Next(2436)));
            else if (game.ScreenName == "home" && HeadlessEngine.FindVisibleNode(icon) is not null)
                game.Tap($"{icon}/Button");
            else if (game.ScreenName == "board")
                game.Tap("HomeButton");
        }
        Assert.True(HasComeFar());
    }

    /// <summary>
    /// Currency events get two units. The others must be races: they get coins, and one interval
    /// passes if a race is running.
    /// </summary>
    private static void Feed(HeadlessGame game, RecurringEventHandlerBase handler)
    {
        if (handler is IEventCurrencyHandler currency)
        {
            currency.AddEventCurrency(2, "test");
            return;
        }
        game.User.ChangeCoin(60);
        if (((RaceHandler)handler).Race!.IsActive)
            game.CallCheat("PassRaceIntervals", $"eventID={handler.ID}", "count=1");
    }

    private sealed class RaceGame(string feature, int eventID, int mainLesson, double secondsLater)
        : EnergyEventPlay(feature, eventID, mainLesson, secondsLater, lessons: false);
}
