namespace RibbonRoom;

/// <summary>A running offer's icon at home, with a badge while a gift waits.</summary>
public sealed class SpecialOfferIcon : BaseHomeIcon
{
    public CountdownText ClockText = null!;
    public Label? OfferTypeText;

    /// <summary>The label of the offer that looks like this.</summary>
    public string Offer = "";

    private SpecialOffer? Shown => SpecialOfferHandler.Current?.Find(offer => offer.Config.ContentLabel == Offer);

    protected override void OnCreate()
    {
        base.OnCreate();
        ButtonComponent!.Clicked += () =>
        {
            if (Shown is { } offer)
                SpecialOfferPopup.Open(offer, SpecialOfferTrigger.MetaIconClick);
        };
    }

    protected override void UpdateTick()
    {
        if (Shown is not var (config, record))
            return;
        OfferTypeText?.Text = config.GetSlogan();
        ClockText.Show(record.GetRemainingTime());
        ShowExclamationMark(record.IsGiftWaiting());
    }
}
