namespace RibbonRoom;

internal static class ArtStudioCheats
{
    [Cheat("Earns coins, which also count for the art studio")]
    public static void EarnCoins(int amount = 100)
    {
        if (amount < 1)
            throw new CheatRefusedException("Only what is earned counts");
        Wallet.Add(CollectableType.Coin, amount, "cheat", updatesCounterNow: true);
    }

    [Cheat("The art studio's popup shows the last claimed steps once more")]
    public static void ReplayRenovation(int steps = 1)
    {
        var studio = (ArtStudioHandler)RecurringEventCheats.FindEventWithSave(FeatureIDs.ArtStudio);
        if (steps < 1 || steps >= studio.Step)
            throw new CheatRefusedException($"{studio.Step - 1} steps are claimed");
        studio.MarkStepsUnshown(steps);
        studio.OpenPopup(isAutomatic: true);
    }
}
