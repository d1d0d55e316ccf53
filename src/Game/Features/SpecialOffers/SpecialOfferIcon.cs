namespace RibbonRoom;

/// <summary>A running offer's icon at home, with a badge while a gift waits.</summary>
public sealed class SpecialOfferIcon : BaseHomeIcon
{
    private const float LookSeconds = 0.5f;

    public Label ClockText = null!;
    public Label? OfferTypeText;

    /// <summary>The label of the offer that looks like this.</summary>
    public string Offer = "";

    private float _secondsSinceLook = LookSeconds;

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
        if ((_secondsSinceLook += Time.Delta) < LookSeconds)
            return;
        _secondsSinceLook = 0;
        if (Shown is not var (config, record))
            return;
        OfferTypeText?.Text = config.GetSlogan();
        ClockText.Text = TimeTexts.GetCountdownText(record.GetRemainingTime());
        ShowExclamationMark(record.IsGiftWaiting());
    }
}
