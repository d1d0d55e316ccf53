namespace RibbonRoom;

internal static class GalacticDreamCheats
{
    private static GalacticDreamHandler ActiveHandler =>
        CurrentGame.Features?.GetHandlerEvenIfUninitialized<GalacticDreamHandler>(FeatureIDs.GalacticDream) is { IsActive: true } dream
            ? dream
            : throw new CheatRefusedException("Nobody is dreaming");

    [Cheat("The next tap on one of the dream's spawners gives a star")]
    public static void SetWaitingStar(int level = 1)
    {
        if (level < 1 || level > ActiveHandler.GetCurrencyItemSet().Items.Count)
            throw new CheatRefusedException($"Stars have levels 1 to {ActiveHandler.GetCurrencyItemSet().Items.Count}");
        ActiveHandler.SetCurrencySpawnLevel(level);
        ActiveHandler.SetCurrencyReadyForSpawn(true);
        EventBusRaiser.SaveBoard();
    }
}
