namespace RibbonRoom;

public sealed class NoAdsHomeIcon : BaseHomeIcon
{
    /// <summary>True if the player sees ads and can buy the package that removes them.</summary>
    public static bool CanBuyNoAds =>
        CurrentGame.Player is { User.NoAds: false } && AdsAndAnalyticsController.Instance?.AreInterstitialsDisabled() == false;

    /// <summary>Returns the bundle that removes ads and contains gems.</summary>
    public static ShopPackage? FindNoAdsBundleForPlayer() =>
        CurrentGame.Player?.Meta.FindOfferForPlayer(IAPController.GetPackagesConfig().GetNoAdsBundlePackage());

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
            if (FindNoAdsBundleForPlayer() is { } bundle)
                PopupManager.Open<PackageOfferPopup>(popup => popup.Initialize(bundle));
        };
    }
}
