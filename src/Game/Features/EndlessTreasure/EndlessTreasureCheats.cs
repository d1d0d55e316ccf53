/*
 * Puts the player back at the first step by clearing the trail's purchases and progress, then
 * requests a save.
 */
namespace RibbonRoom;

internal static class EndlessTreasureCheats
{
    [Cheat("Restarts the treasure trail, as if the player had bought nothing")]
    public static void ResetTrail()
    {
        var player = CurrentGame.Player!;
        var packages = IAPController.GetPackagesConfig().GetEndlessTreasurePackages();
        player.Meta.PurchasedItemEntities?.RemoveAll(purchase => packages.Exists(package => package.ID == purchase.ID));
        player.User.EndlessTreasureIndex = 0;
        player.User.EndlessTreasureFashionIndex = 0;
        player.User.EndlessTreasureSteps = null;
        player.User.EndlessTreasureGifts = [];
        player.User.EndlessTreasureBought = 0;
        // Even in a running cycle this drops the cached steps, so they are rebuilt from the
        // progress cleared above.
        EndlessTreasureHandler.Current?.StartNewTrailIfDue();
        EventRaiser.RequestPlayerDataSave();
    }
}
