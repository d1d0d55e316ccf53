namespace RibbonRoom;

/// <summary>The icon of an active offer on the home screen. It has a badge while a gift can be taken.</summary>
public sealed class SpecialOfferHomeIcon : BaseHomeIcon
{
    public CountdownText CountdownText = null!;
    public Label? PackageAndGiftCountText;

    /// <summary>The content label of the offer that this icon belongs to.</summary>
    public string OfferContentLabel = "";

    private SpecialOffer? DisplayedOffer => SpecialOfferHandler.Current?.FindOffer(offer => offer.Config.ContentLabel == OfferContentLabel);

    protected override void OnCreate()
    {
        base.OnCreate();
        Button!.Clicked += () =>
        {
            if (DisplayedOffer is { } offer)
                SpecialOfferPopup.Open(offer, SpecialOfferOpenReason.MetaIconClick);
        };
    }

    protected override void UpdateEveryFrame()
    {
        if (DisplayedOffer is not var (config, savedOffer))
            return;
        PackageAndGiftCountText?.Text = config.GetPackageAndGiftCountText();
        CountdownText.ShowTimeLeft(savedOffer.GetRemainingMs());
        SetExclamationMarkVisible(savedOffer.HasClaimableGift());
    }
}
