/*
 * Developer commands that edit the player's season state in place and then request a save, so that
 * the change is kept. Adding points and unclaiming go through CurrentSeason, which refuses the
 * command when no season is active; the reset works on the saved seasons instead.
 */
namespace RibbonRoom;

internal static class SeasonPassCheats
{
    private static Season CurrentSeason => CurrentGame.Season ?? throw new CheatRefusedException("No season is active now");

    [Cheat("Adds season points, as if they came from tasks")]
    public static void AddSeasonPoints(int amount = 30)
    {
        CurrentSeason.AddSeasonPoints(amount);
        EventRaiser.RequestPlayerDataSave();
    }

    [Cheat("Resets all seasons: no points, no passes, nothing claimed")]
    public static void ResetSeasonPass()
    {
        var player = CurrentGame.Player!;
        player.User.SeasonPassEntity.Seasons.ForEach(season => season.ResetSeasonProgress());
        var packages = IAPController.Instance?.IAPPackagesConfig.GetSeasonPassPackages() ?? [];
        // Pass purchases are matched by package ID. Without an IAP controller the package list is
        // empty, so no purchase is removed.
        player.Meta.PurchasedItemEntities?.RemoveAll(purchase => packages.Exists(package => package.ID == purchase.ID));
        EventBus<HomeScreenEvents.ActiveSeasonChanged>.Raise(new());
        EventRaiser.RequestPlayerDataSave();
    }

    [Cheat("Makes the rewards of a phase claimable again; 0 is the free phase")]
    public static void UnclaimSeasonPhase(int phase = 1)
    {
        var savedProgress = CurrentSeason.SavedSeasonProgress;
        // Removing a phase that was never claimed changes nothing.
        savedProgress.ClaimedPaidPhases?.Remove(phase);
        savedProgress.ClaimedRegularPhases?.Remove(phase);
        EventRaiser.RequestPlayerDataSave();
    }
}
