namespace RibbonRoom;

public sealed class PurchaseFailPopup : BasePopup
{
    public Label DescriptionText = null!;

    public override string GetReportedName() => "purchase_fail";

    /// <summary>Closes when a purchase succeeds, because its message would then be outdated.</summary>
    public override bool ClosesAfterPurchase() => true;

    public void Initialize(PurchaseFailureReason reason, string purchasePackageID)
    {
        var (title, description) = reason switch
        {
            PurchaseFailureReason.UserCancelled => ("key_canceled", "key_purchasecanceled"),
            PurchaseFailureReason.NotPaidYet => ("key_purchase_pending", "key_purchase_pending_description"),
            PurchaseFailureReason.PurchasingUnavailable => ("key_no_store", "key_no_store_description"),
            _ => ("key_purchasefailed_failed", "key_purchasefailed_description"),
        };
        ShowTexts(title, description, purchasePackageID);
    }

    public void Initialize(string purchasePackageID) =>
        ShowTexts("key_purchase_waits", "key_purchase_waits_description", purchasePackageID);

    private void ShowTexts(string title, string description, string purchasePackageID)
    {
        TitleText!.Text = Localizer.GetText(title);
        DescriptionText.Text = Localizer.GetText(description);
        ReportedDetail = purchasePackageID;
        if (IsTutorialActive())
            SortingLayerManager.SetLayerAndOrder(Node, SortingLayer.Default, 0);
    }

    public void OnContinueClicked() => OnCloseClicked();
}
