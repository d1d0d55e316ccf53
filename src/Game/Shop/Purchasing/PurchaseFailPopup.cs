/*
 * Tells the player why a purchase did not go through, or that it is still waiting. Both Initialize
 * overloads only choose text keys and pass them to ShowTexts, which fills the labels and keeps the
 * product id for analytics. One of them has to be called on a new popup, as nothing else here sets
 * its texts.
 */
namespace RibbonRoom;

public sealed class PurchaseFailPopup : BasePopup
{
    public Label DescriptionText = null!;

    public override string GetNameForAnalytics() => "purchase_fail";

    /// <summary>Closes when a purchase succeeds, because its message would then be outdated.</summary>
    public override bool ClosesAfterPurchase() => true;

    public void Initialize(PurchaseFailureReason reason, string productId)
    {
        // Reasons without their own texts, such as ProductUnavailable or DuplicateTransaction, get
        // the general failure message, and so does a newly added reason until it has a case here.
        var (title, description) = reason switch
        {
            PurchaseFailureReason.UserCancelled => ("key_canceled", "key_purchasecanceled"),
            PurchaseFailureReason.NotPaidYet => ("key_purchase_pending", "key_purchase_pending_description"),
            PurchaseFailureReason.PurchasingUnavailable => ("key_no_store", "key_no_store_description"),
            _ => ("key_purchasefailed_failed", "key_purchasefailed_description"),
        };
        ShowTexts(title, description, productId);
    }

    public void Initialize(string productId) => ShowTexts("key_purchase_waits", "key_purchase_waits_description", productId);

    private void ShowTexts(string title, string description, string productId)
    {
        TitleText!.Text = Localizer.GetText(title);
        DescriptionText.Text = Localizer.GetText(description);
        PopupDetailForAnalytics = productId;
        if (Tutorials.IsTutorialActive)
            SortingLayerManager.SetLayerAndOrder(Node, SortingLayer.Default, 0);
    }

    public void OnContinueClicked() => OnCloseClicked();
}
