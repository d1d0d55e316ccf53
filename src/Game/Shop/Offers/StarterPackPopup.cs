namespace VevazAzovaz.Shop;

/// <summary>The one-time pack for new players. Its first showing starts its clock.</summary>
public sealed class StarterPackPopup : OfferPopup
{
    protected override long? RemainingTime => IAPPackageManager.GetShopEntity()?.GetStarterPackRemainingTime();

    public override string GetName() => "starter_pack_offer";

    public void Initialize()
    {
        if (IAPController.GetIAPConfig().GetStarterPackPackage() is not { } package)
        {
            PopupManager.DismissPopupPreventAutoPopup(this);
            return;
        }
        IAPPackageManager.GetShopEntity()!.SetStarterPackShown(Live.PlayerLevel);
        Show(package);
    }
}
