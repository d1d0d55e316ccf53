/*
 * Handles the player's request to get a lasting purchase back, from the connection check to the
 * message on screen. RestorePurchases starts the work without waiting for it,
 * RefetchOwnedPurchases walks the store's ids one at a time, and RestoreOwnedNoAdsIfApplicable
 * drops those that do not end ads. Only that last step changes the user and requests a save.
 */
namespace RibbonRoom;

// Freedom from ads is bought for good, so it is switched on wherever the store says that it is owned. Nothing else is granted.
public sealed partial class IAPController
{
    public void RestorePurchases()
    {
        if (_isConnected && IsReachable)
        {
            RestoreOwned().Forget();
            return;
        }
        LogManager.Log("RestorePurchases FAIL. Not initialized.");
        MasterController.Instance.CommonFactoryService.WarningTextFactory.ThrowInternetWarning(ScreenUtils.GetScreenCenterPosition());
    }

    private async Task RestoreOwned()
    {
        LogManager.LogToAll("IAPController RestorePurchases started ...");
        bool isAnswered = await RefetchOwnedPurchases("restore");
        MasterController.Instance.CommonFactoryService.WarningTextFactory.Throw(
            ScreenUtils.GetScreenCenterPosition(),
            Localizer.Text(isAnswered ? "key_purchases_restored" : "key_default_error")
        );
    }

    /// <summary>Answers whether the store did.</summary>
    private async Task<bool> RefetchOwnedPurchases(string reason)
    {
        LogManager.Log($"IAPController FetchPurchases requested: {reason}");
        // Only null counts as failure. An empty list skips the loop and returns true, so a player
        // who owns nothing still sees the restored message.
        if (await Seller.Ask(store => store.FetchOwned()) is not { } owned)
            return false;
        foreach (string productId in owned)
        {
            LogManager.LogToAll($"IAPController owned purchase {productId}");
            await RestoreOwnedNoAdsIfApplicable(productId, "fetched purchases");
        }
        return true;
    }

    private async Task RestoreOwnedNoAdsIfApplicable(string productId, string source)
    {
        if (!IsNoAdsProduct(productId))
            return;
        // Player is read below without a null check, so this wait has to come first.
        await Async.Until(IsReadyToGrant, Life);
        // A user who already has NoAds stops here, so a repeated restore saves nothing.
        if (CurrentGame.Player!.User is not { NoAds: false } user)
            return;
        user.EnableNoAds();
        EventBusRaiser.SaveBoard();
        LogManager.LogToAll($"IAPController NoAds restored from {source}: {productId}");
    }
}
