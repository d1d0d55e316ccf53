namespace RibbonRoom;

/// <summary>A running offer's icon at home, with a badge while a gift waits.</summary>
public sealed class SpecialOfferIcon : BaseHomeIcon
{
    public CountdownText CountdownText = null!;
    public Label? OfferTypeText;

    /// <summary>The label of the offer that looks like this.</summary>
    public string OfferContentLabel = "";

    private SpecialOffer? DisplayedOffer => SpecialOfferHandler.Current?.Find(offer => offer.Config.ContentLabel == OfferContentLabel);

    protected override void OnCreate()
    {
        base.OnCreate();
        Button!.Clicked += () =>
        {
            if (DisplayedOffer is { } offer)
                SpecialOfferPopup.Open(offer, SpecialOfferOpenReason.MetaIconClick);
        };
    }

    protected override void UpdateTick()
    {
        if (DisplayedOffer is not var (config, savedOffer))
            return;
        OfferTypeText?.Text = config.GetOfferTypeText();
        CountdownText.ShowTimeLeft(savedOffer.GetRemainingMs());
        SetExclamationMarkVisible(savedOffer.HasClaimableGift());
    }
}
