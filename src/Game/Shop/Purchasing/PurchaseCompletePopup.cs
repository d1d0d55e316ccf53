namespace VevazAzovaz.Shop;

/// <summary>Thanks the player and shows what was bought; when it closes, the goods fly to their places.</summary>
public sealed class PurchaseCompletePopup : BasePopup
{
    public PackageView Package = null!;

    private ShopBasePackage _package = null!;
    private bool _isShopPopup;

    public override Action CloseAction => ContinueClicked;

    public override string GetName() => "purchase_success";

    public void Initialize(ShopBasePackage package, bool meta, string purchasePackageID, bool isShopPopup)
    {
        (_package, _isShopPopup, Detail) = (package, isShopPopup, purchasePackageID);
        Package.Initialize(package);
        if (IsTutorialActive())
            SortingLayerManager.SetObjectSortingData(Node, SortingLayer.Default, 0);
        EventBus<CanvasEvent.OpenedPurchaseSuccessPopup>.Raise(
            new(
                meta,
                package.GetPlatformBasedPackageID(),
                IAPController.IsDailyJackpotPackage(purchasePackageID),
                purchasePackageID,
                isShopPopup
            )
        );
    }

    public void ContinueClicked()
    {
        PopupManager.DismissPopupPreventAutoPopup(this);
        if (_package.Contents.ToRewards().Count == 0)
            return;

        // The end of the flight brings them back.
        EventBus<CanvasEvent.SetActiveAllPopups>.Raise(new(false));
        string id = _package.GetPlatformBasedPackageID();
        if (Live.IsHomeShown)
            EventBus<MetaEvent.SendOutMetaPurchaseRewards>.Raise(new(id));
        else
            EventBus<BoardEvent.SendOutPopupPurchaseRewards>.Raise(new(id, _isShopPopup));
    }
}
