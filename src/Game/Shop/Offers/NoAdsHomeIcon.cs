namespace RibbonRoom;

/// <summary>The home icon of the offer that ends the ads.</summary>
public sealed class NoAdsHomeIcon : BaseHomeIcon
{
    /// <summary>Nobody is sold the end of ads that never come.</summary>
    public static bool CanBuyNoAds =>
        CurrentGame.Player is { User.NoAds: false } && SDKController.Instance?.AreInterstitialsDisabled() == false;

    /// <summary>They may be switched off at any time, also by a purchase that the store remembers.</summary>
    protected override void UpdateTick()
    {
        if (CurrentGame.Player is { User.NoAds: true })
            SetVisible(false);
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        Button!.Clicked += () =>
        {
            if (IAPController.GetPackagesConfig().GetNoAdsBundlePackage() is { } bundle)
                PopupManager.Open<PackageOfferPopup>(popup => popup.Initialize(bundle));
        };
    }
}
