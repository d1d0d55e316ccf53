namespace RibbonRoom;

/// <summary>An offer: something to buy, and gifts that follow it, or a choice of things.</summary>
public sealed class SpecialOfferPopup : BasePopup
{
    public CountdownBackgroundController Clock = null!;
    public Label DescriptionText = null!;
    public Label? PacksLeftText,
        TopHeaderText,
        BuyAllText;
    public List<SpecialOfferRewardGroup> RewardGroups = [];

    private SpecialOfferConfig _offer = null!;
    private SpecialOfferEntity _record = null!;
    private SpecialOfferTrigger _openedBy;

    public override bool ShouldDismissPopupWhenPurchaseSuccess() => true;

    public override string GetName() => _offer is null ? "addressable_offer" : $"{_offer.Type}_{_offer.FeatureName}";

    public static void Open(SpecialOffer offer, SpecialOfferTrigger trigger) =>
        PopupManager.Open<SpecialOfferPopup>(
            popup => popup.Initialize(offer, trigger),
            offer.Config.GetPopupTemplate(),
            byItself: trigger is SpecialOfferTrigger.AutoPopup or SpecialOfferTrigger.None
        );

    public void Initialize(SpecialOffer offer, SpecialOfferTrigger trigger)
    {
        ((_offer, _record), _openedBy) = (offer, trigger);
        SpecialOfferHandler.Current!.MarkSeen(_offer);
        if (_offer.GetEndFromFirstShowing() is { } end)
            _record.PopupSeen(end);
        if (_offer.FindEvent() is { RecurringEventEntity: { } turn })
            turn.AddToOfferShownAtStep(turn.Step);
        (TitleText!.Text, DescriptionText.Text) = (
            _offer.Title?.GetLocalizedString() ?? Localizer.Text(_offer.GetTitleKey()),
            _offer.Description?.GetLocalizedString() ?? Localizer.Text(_offer.GetDescriptionKey())
        );
        Clock.Node.SetActive(_offer.ShowTimeLeft || _offer.GetPackageCount() > 1);
        TopHeaderText?.Text = _offer.GetSlogan();
        BuyAllText?.Text = _offer.GetPackageCount() == RewardGroups.Count ? Localizer.Text("key_buyall") : "";
        PacksLeftText?.Node.SetActive(_offer.ShowPacksLeft);
        PacksLeftText?.Text = Localizer.Text("key_offer_packs_left", _offer.ClaimLimit - _record.OfferClaimCount);
        foreach (var (index, group) in RewardGroups.Index())
        {
            group.Node.SetActive(index < _offer.GetPackageCount());
            if (group.Node.Active)
                group.Initialize(this, offer, index);
        }
    }

    public override void ClosePopupClick()
    {
        if (_offer.ShowLastChance)
        {
            CommonLastChancePopup.Open(
                $"offer_last_chance_{_offer.Type}_{_offer.FeatureName}",
                this,
                CommonLastChancePopup.LastChanceTitle,
                CommonLastChancePopup.LastChanceDescription
            );
        }
        else
            GiveUp();
    }

    public override void OnPopupClosed()
    {
        base.OnPopupClosed();
        if (_openedBy is SpecialOfferTrigger.AutoPopup or SpecialOfferTrigger.None)
            _record.PopupDismissedViaAutoPopup();
    }

    internal void Buy(SpecialOfferPackage package) =>
        IAPController.Instance?.Buy(
            new(package.PackageID, IsMeta: CurrentGame.IsHomeChosen, OfferItemPackage: package, Trigger: DescribeTrigger())
        );

    /// <summary>Hands over a gift, and makes way for its flight.</summary>
    internal void Give(int package)
    {
        SpecialOfferHandler.Current!.Claim(_offer, package);
        var payment = SpecialOfferHandler.PayGift(_record.ContentsOf(_offer, package), _offer.GetGiftTrigger(package));
        Close();
        payment.Fly();
    }

    protected override void UpdateTick()
    {
        Clock.SetCountdown(_record.GetRemainingTime());
        if (!_record.IsRunning())
            Close();
    }

    /// <summary>As reports tell where a purchase began.</summary>
    private string DescribeTrigger()
    {
        string opened = _openedBy switch
        {
            SpecialOfferTrigger.AutoPopup => "auto_meta",
            SpecialOfferTrigger.MetaIconClick => "click_meta",
            SpecialOfferTrigger.PopupIconClick => "RE_currency_icon_click",
            SpecialOfferTrigger.OutOfCurrencyAuto => "RE_currency_last_spend",
            SpecialOfferTrigger.OutOfCurrencyTap => "RE_currency_spend_attempt",
            SpecialOfferTrigger.PopupDismiss => $"RE_progress_step_{_offer.FindEvent()?.Step}",
            _ => "",
        };
        return $"{(CurrentGame.IsHomeChosen ? "meta" : "gameplay")}_{_offer.OfferID}_{_offer.FeatureName}_{_offer.FeatureID}_{opened}_packsleft_"
            + (_offer.ClaimLimit - _record.OfferClaimCount);
    }
}
