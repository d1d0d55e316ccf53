namespace RibbonRoom;

public sealed class NoAdsHomeIcon : BaseHomeIcon
{
    /// <summary>True if the player sees ads and can buy the package that removes them.</summary>
    public static bool CanBuyNoAds =>
        CurrentGame.Player is { User.NoAds: false } && AdsAndAnalyticsController.Instance?.AreInterstitialsDisabled() == false;

    /// <summary>Hides the icon once ads are removed. This can happen at any time, for example when the store restores a purchase.</summary>
    protected override void UpdateEveryFrame()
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
