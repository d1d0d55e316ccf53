/*
 * Gives testers two shortcuts for the art studio: earning coins, and replaying renovations that
 * were already claimed.
 */
namespace RibbonRoom;

internal static class ArtStudioCheats
{
    [Cheat("Adds coins that also count as points for the art studio")]
    public static void EarnCoins(int amount = 100)
    {
        if (amount < 1)
            throw new CheatRefusedException("The amount must be above 0");
        CurrentGame.Player!.Wallet.Add(CollectableType.Coin, amount, "cheat", updatesCounterNow: true);
    }

    [Cheat("Shows the last claimed steps in the popup of the art studio again")]
    public static void ReplayRenovation(int steps = 1)
    {
        var studio = (ArtStudioHandler)RecurringEventCheats.FindHandlerOfStartedEvent(FeatureIDs.ArtStudio);
        // At step 4, steps 1 to 3 are claimed, so 1 to 3 are accepted and 4 is refused.
        if (steps < 1 || steps >= studio.Progress.CurrentStepNumber)
            throw new CheatRefusedException($"Only {studio.Progress.CurrentStepNumber - 1} steps are claimed");
        studio.MarkStepsUnshown(steps);
        // Must count as automatic, because an opening by the player marks all steps as shown and
        // would cancel the replay.
        studio.OpenEventPopup(isAutomatic: true);
    }
}
