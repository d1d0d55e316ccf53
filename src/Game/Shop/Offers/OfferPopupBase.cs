namespace RibbonRoom;

/// <summary>A popup that sells one package and closes when the offer ends.</summary>
public abstract class OfferPopupBase : BasePopup
{
    public ShopPackageView OfferedPackageView = null!;
    public FeatureCountdownView CountdownView = null!;
    public Label DescriptionText = null!;

    /// <summary>
    /// The remaining time of the offer in milliseconds, or null if the offer does not end. The popup closes when the time is negative.
    /// </summary>
    protected abstract long? MsUntilOfferEnd { get; }

    /// <summary>The reported reason for the purchase. If empty, the current screen is reported.</summary>
    protected virtual string PurchaseReasonForAnalytics => "";

    public override bool ClosesAfterPurchase() => true;

    protected void ShowPackage(ShopPackage package)
    {
        TitleText!.Text = Localizer.GetText(package.Name);
        DescriptionText.Text = package.Description == "" ? "" : Localizer.GetText(package.Description);
        PopupDetailForAnalytics = package.GetProductId();
        OfferedPackageView.Initialize(package, bought => PurchaseButton.StartPurchase(bought, PurchaseReasonForAnalytics));
        CountdownView.Node.SetActive(MsUntilOfferEnd != null);
    }

    protected override void UpdateEveryFrame()
    {
        if (MsUntilOfferEnd is not { } remaining)
            return;
        if (remaining < 0)
            Close();
        else
            CountdownView.UpdateCountdownText(remaining);
    }
}
