/*
 * Plays four events with random taps and fails if the input stays blocked for ten seconds or the
 * player gets nowhere. The tests differ in the game and event ID they pass to
 * AssertRandomTapsNeverBlockInputForTenSeconds. That method joins the event, grants currency now
 * and then, and steers back to the event popup, where the random taps take place.
 */
namespace Tests.RecurringEventsTests;

/// <summary>Random taps must never block the input for more than ten seconds.</summary>
public sealed class RandomTapsDuringEventsTests
{
    /// <summary>
    /// Play ends after 6 minutes if there is progress by then. Otherwise it goes on until the first
    /// progress, or for 30 minutes.
    /// </summary>
    private const int MinPlayMinutes = 6,
        MaxPlayMinutes = 30;

    /// <summary>
    /// These are about 5.9 and 19.9 days, passed to the test game as the time until the race.
    /// </summary>
    private const int SecondsUntilPoolRace = 511_400,
        SecondsUntilAirRace = 1_721_400;

    [Fact]
    public void HatTrickNeverBlocksTheInputForMoreThanTenSeconds() =>
        AssertRandomTapsNeverBlockInputForTenSeconds(new HatTrickTests.HatTrickTestGame(), FeatureIDs.HatTrick);

    [Fact]
    public void GuessWhoNeverBlocksTheInputForMoreThanTenSeconds() =>
        AssertRandomTapsNeverBlockInputForTenSeconds(new GuessWhoTests.GuessWhoTestGame(), FeatureIDs.GuessWho);

    [Fact]
    public void ThePoolRaceNeverBlocksTheInputForMoreThanTenSeconds() =>
        AssertRandomTapsNeverBlockInputForTenSeconds(
            new RaceTestGame("PoolRace", FeatureIDs.PoolRace, (int)TutorialStepId.PoolRace, SecondsUntilPoolRace),
            FeatureIDs.PoolRace
        );

    [Fact]
    public void TheAirRaceNeverBlocksTheInputForMoreThanTenSeconds() =>
        AssertRandomTapsNeverBlockInputForTenSeconds(
            new RaceTestGame("AirRace", FeatureIDs.AirRace, (int)TutorialStepId.AirRace, SecondsUntilAirRace),
            FeatureIDs.AirRace
        );

    private static void AssertRandomTapsNeverBlockInputForTenSeconds(EventPopupTestGame game, int eventID)
    {
        // Disposes the game that the caller created, even when an assertion fails.
        using var _ = game;
        var random = new Random(5);
        var icon = game is RaceTestGame ? "RaceHomeIcon" : "RecurringEventHomeIcon";
        game.JoinEvent();
        game.ThrowOnLongInputBlocks(10);
        var handler = game.GameRoot.FeatureManager.FindRecurringEvent<RecurringEventHandlerBase>(eventID)!;
        var start = Time.GameSeconds;
        // An event that is over counts as progress too, because the step number alone would not
        // show it. The loop evaluates this again before each turn, so progress in minute 10 ends
        // the loop at once.
        bool HasMadeProgress() => handler.Progress.CurrentStepNumber > 1 || !handler.IsActive;
        // An unlucky player needs longer to make progress.
        for (
            ;
            Time.GameSeconds < start + (HasMadeProgress() ? MinPlayMinutes : MaxPlayMinutes) * 60;
            game.RunFrames(random.Next(1, 12), 0.1f)
        )
        {
            if (handler.IsActive && random.Next(20) == 0)
                GiveEventCurrency(game, handler);
            if (game.PopupName != "none" || !handler.IsActive)
                game.Tap(new Vector2(random.Next(1125), random.Next(2436)));
            else if (game.ScreenName == "home" && HeadlessEngine.FindVisibleNode(icon) is not null)
                game.Tap($"{icon}/Button");
            else if (game.ScreenName == "board")
                game.Tap("HomeButton");
        }
        Assert.True(HasMadeProgress());
    }

    /// <summary>
    /// Events without their own currency must be races, or the cast below throws. They get coins,
    /// and a running race is also moved on by one interval.
    /// </summary>
    private static void GiveEventCurrency(HeadlessGame game, RecurringEventHandlerBase handler)
    {
        if (handler is IEventWithOwnCurrency currency)
        {
            currency.AddEventCurrency(2, "test");
            return;
        }
        game.User.ChangeCoins(60);
        if (((RaceHandler)handler).Race!.IsActive)
            game.CallCheat("PassRaceIntervals", $"eventID={handler.ID}", "count=1");
    }

    private sealed class RaceTestGame(string feature, int eventID, int mainTutorialStepId, double secondsUntilEvent)
        : EventPopupTestGame(feature, eventID, mainTutorialStepId, secondsUntilEvent, hasTutorials: false);
}
