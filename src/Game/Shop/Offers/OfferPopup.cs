namespace RibbonRoom;

/// <summary>A popup that sells one package, and leaves when the offer's time is up.</summary>
public abstract class OfferPopup : BasePopup
{
    public PackageView BundleView = null!;
    public FeatureCountdownView Clock = null!;
    public Label Description = null!;

    /// <summary>In milliseconds; none for an offer without an end.</summary>
    protected abstract long? RemainingMs { get; }

    /// <summary>What led to the offer, as reports name it; empty for the screen.</summary>
    protected virtual string PurchaseReason => "";

    public override bool ClosesAfterPurchase() => true;

    protected void ShowPackage(ShopBasePackage package)
    {
        TitleText!.Text = Localizer.GetText(package.Name);
        Description.Text = package.Description == "" ? "" : Localizer.GetText(package.Description);
        ReportDetail = package.GetProductId();
        BundleView.Initialize(package, bought => PurchaseButton.StartPurchase(bought, PurchaseReason));
        Clock.Node.SetActive(RemainingMs != null);
    }

    protected override void UpdateTick()
    {
        if (RemainingMs is not { } remaining)
            return;
        if (remaining < 0)
            Close();
        else
            Clock.SetRemainingTime(remaining);
    }
}
