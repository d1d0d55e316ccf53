/*
 * Asks the store for owned products and turns ads off for the player when one of them covers that.
 * Two paths lead here: the player's own request, which ends with a message, and ConnectToStore,
 * which calls FetchAndRestorePurchases silently after the products are fetched. Both go through
 * RestoreNoAdsPurchase for each id in turn, so running them more than once does no harm to a
 * player whose ads are already off.
 */
namespace RibbonRoom;

// Restores the removal of ads if the store reports that the player owns it. No other purchases are restored.
public sealed partial class IAPController
{
    public void RestorePurchases()
    {
        if (_isConnectedToStore && IsStoreReachable)
        {
            RestorePurchasesAndShowResult().FireAndForget();
            return;
        }
        LogManager.Log("RestorePurchases FAIL. Not initialized.");
        CurrentGame.WarningTexts.ShowConnectionWarning(ScreenUtils.GetScreenCenterPosition());
    }

    private async Task RestorePurchasesAndShowResult()
    {
        LogManager.LogAlways("IAPController RestorePurchases started ...");
        bool isAnswered = await FetchAndRestorePurchases("restore");
        CurrentGame.WarningTexts.Show(
            ScreenUtils.GetScreenCenterPosition(),
            Localizer.GetText(isAnswered ? "key_purchases_restored" : "key_default_error")
        );
    }

    /// <summary>Asks the store which products the player owns. Returns true if the store responded.</summary>
    internal async Task<bool> FetchAndRestorePurchases(string reason)
    {
        LogManager.Log($"IAPController FetchPurchases requested: {reason}");
        var ownedProductIds = await PaymentStore.CallPluginAndLogErrors(store => store.FetchOwnedProductIds());
        // Null means that the store did not respond. An empty list is a valid response and returns
        // true.
        if (ownedProductIds is null)
            return false;
        foreach (string productId in ownedProductIds)
        {
            LogManager.LogAlways($"IAPController owned purchase {productId}");
            await RestoreNoAdsPurchase(productId, "fetched purchases");
        }
        return true;
    }

    internal async Task RestoreNoAdsPurchase(string productId, string source)
    {
        if (!IAPPackagesConfig.IsNoAdsProduct(productId))
            return;
        // This wait also holds up the loop in FetchAndRestorePurchases, and with it the result
        // message. It must precede the next line, which reads Player without a null check.
        await Async.WaitUntil(PurchaseProcess.CanGrantPurchases, DestroyToken);
        if (CurrentGame.Player!.User is not { NoAds: false } user)
            return;
        user.DisableAds();
        EventRaiser.RequestPlayerDataSave();
        LogManager.LogAlways($"IAPController NoAds restored from {source}: {productId}");
    }
}
