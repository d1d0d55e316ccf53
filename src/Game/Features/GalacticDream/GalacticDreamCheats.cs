/*
 * Forces a star in Galactic Dream by setting its level and the ready flag on the handler, then
 * requests a save; it is refused while the event is inactive.
 */
namespace RibbonRoom;

internal static class GalacticDreamCheats
{
    private static GalacticDreamHandler ActiveHandler =>
        CurrentGame.Features?.GetHandler<GalacticDreamHandler>() is { IsActive: true } dream
            ? dream
            : throw new CheatRefusedException("Galactic Dream is not active now");

    [Cheat("Makes the next tap on a spawner of Galactic Dream give a star")]
    public static void SetWaitingStar(int level = 1)
    {
        // With five items in the set, levels 0 and 6 are refused.
        if (level < 1 || level > ActiveHandler.GetCurrencyItemSet().Items.Count)
            throw new CheatRefusedException($"Stars have levels 1 to {ActiveHandler.GetCurrencyItemSet().Items.Count}");
        ActiveHandler.SetNextCurrencyItemLevel(level);
        ActiveHandler.SetCurrencyReadyToSpawn(true);
        EventRaiser.RequestPlayerDataSave();
    }
}
