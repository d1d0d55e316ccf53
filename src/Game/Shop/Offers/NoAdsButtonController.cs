namespace RibbonRoom;

/// <summary>The home icon of the offer that ends the ads.</summary>
public sealed class NoAdsButtonController : BaseHomeIcon
{
    /// <summary>Nobody is sold the end of ads that never come.</summary>
    public static bool IsOffered => CurrentGame.Player is { User.NoAds: false } && SDKController.Instance?.IsInterstitialDisabled() == false;

    /// <summary>They may be switched off at any time, also by a purchase that the store remembers.</summary>
    protected override void UpdateTick()
    {
        if (CurrentGame.Player is { User.NoAds: true })
            SetShown(false);
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        ButtonComponent!.Clicked += () =>
        {
            if (IAPController.GetIAPConfig().GetNoAdsBundlePackage() is { } bundle)
                PopupManager.Open<SpecialOfferBundlePopup>(popup => popup.Initialize(bundle));
        };
    }
}
