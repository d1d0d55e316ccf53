namespace RibbonRoom;

/// <summary>A popup that sells one package, and leaves when the offer's time is up.</summary>
public abstract class OfferPopup : BasePopup
{
    public PackageView BundleView = null!;
    public CountdownBackgroundController Clock = null!;
    public Label Description = null!;

    /// <summary>In milliseconds; none for an offer without an end.</summary>
    protected abstract long? RemainingTime { get; }

    /// <summary>What led to the offer, as reports name it; empty for the screen.</summary>
    protected virtual string PurchaseTrigger => "";

    public override bool ShouldDismissPopupWhenPurchaseSuccess() => true;

    protected void Show(ShopBasePackage package)
    {
        TitleText!.Text = Localizer.Text(package.Name);
        Description.Text = package.Description == "" ? "" : Localizer.Text(package.Description);
        Detail = package.GetPlatformBasedPackageID();
        BundleView.Initialize(package, bought => PurchaseButton.Buy(bought, PurchaseTrigger));
        Clock.Node.SetActive(RemainingTime != null);
    }

    protected override void UpdateTick()
    {
        if (RemainingTime is not { } remaining)
            return;
        if (remaining < 0)
            Close();
        else
            Clock.SetCountdown(remaining);
    }
}
