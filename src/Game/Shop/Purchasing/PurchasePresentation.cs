namespace RibbonRoom;

/// <summary>Shows a granted purchase, and changes which popups open after it.</summary>
public static class PurchasePresentation
{
    /// <summary>Removes waiting popups that the player no longer needs. After a purchase of inventory slots, the inventory opens.</summary>
    public static void UpdateWaitingPopups(ShopPackage package, PackageContents grantedContents)
    {
        // Logs errors instead of throwing, because the purchase has already been granted.
        Log.RunAndLogErrors(() =>
        {
            if (package is ShopGemEnergyBoosterPackage or EnergyPopupOfferPackage or GemSafePackage)
                PopupManager.RemovePopupsWaitingToReopen();
            else if (package is ShopInventorySlotPackage && CurrentGame.IsBoardShown)
                PopupManager.OpenWhenIdle<InventoryPopup>(popup => popup.Initialize());
        });
        if (grantedContents.Energy > 0)
            Log.RunAndLogErrors(PopupManager.RemoveFromQueue<EnergyPopup>);
    }

    public static void ShowPurchase(ShopPackage package, PackageContents grantedContents, PendingPurchase pendingPurchase)
    {
        if (package is ShopSeasonPassPackage pass)
        {
            SeasonPassPurchaseSuccessPopup.ShowPurchaseResult(pass.Type, pendingPurchase.ProductID);
            return;
        }
        PopupManager.Close<ShopLoadingPopup>();
        PopupManager.Open<PurchaseCompletePopup>(popup => popup.Initialize(package, grantedContents, pendingPurchase));
    }
}
