/*
 * Lets testers change the wall and the hammer count of the started Guess Who event, whose handler
 * both cheats get from GetHandler.
 */
namespace RibbonRoom;

internal static class GuessWhoCheats
{
    [Cheat("Jumps to a wall of Guess Who, with all its tiles", NeedsRestart = true)]
    public static void SetWall(int wall = 1)
    {
        var handler = GetHandler();
        if (wall < 1 || wall > handler.Progress.Steps.Count)
            throw new CheatRefusedException($"There are walls 1 to {handler.Progress.Steps.Count}");
        // A new entity drops the state of the old wall's tiles before the jump.
        handler.SavedGuessWho.TileAreaEntity = new();
        handler.Progress.JumpToStep(wall, handler.Progress.PointsInCurrentStep);
        EventRaiser.RequestPlayerDataSave();
    }

    /// <summary>
    /// The handler takes a change, not a total: with 7 hammers and a count of 3, it gets -4.
    /// </summary>
    [Cheat("Sets the player's hammers")]
    public static void SetHammers(int count) =>
        GetHandler().AddEventCurrency(count - GetHandler().GetEventCurrencyAmount(), PlayerCheats.CheatReasonForAnalytics);

    private static GuessWhoHandler GetHandler() => (GuessWhoHandler)RecurringEventCheats.FindHandlerOfStartedEvent(FeatureIDs.GuessWho);
}
