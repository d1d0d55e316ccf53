namespace RibbonRoom;

/// <summary>Short cuts through the dream.</summary>
internal static class GalacticDreamCheats
{
    private static GalacticDreamHandler Dream =>
        CurrentGame.Features?.GetHandlerWithoutCheck<GalacticDreamHandler>(FeatureIDs.GalacticDream) is { IsActive: true } dream
            ? dream
            : throw new CheatRefusedException("Nobody is dreaming");

    [Cheat("The next tap on one of the dream's spawners gives a star")]
    public static void SetWaitingStar(int level = 1)
    {
        if (level < 1 || level > Dream.GetCurrencySet().Items.Count)
            throw new CheatRefusedException($"Stars have levels 1 to {Dream.GetCurrencySet().Items.Count}");
        Dream.SetCurrencySpawnLevel(level);
        Dream.SetCurrencyReadyForSpawn(true);
        EventBusRaiser.SaveBoard();
    }
}
