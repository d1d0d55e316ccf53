namespace RibbonRoom;

/// <summary>Opens when the player declines an offer, and asks for confirmation. The popup with the offer stays open below.</summary>
public sealed class DeclineOfferPopup : BasePopup
{
    public const string DefaultTitleKey = "key_last_chance_title";
    public const string DefaultDescriptionKey = "key_last_chance_desc";

    public Label DescriptionText = null!,
        DeclineButtonText = null!;

    private string _nameForAnalytics = "";
    private BasePopup? _offerPopup;

    /// <summary>The back key declines the offer only if the player can get it again later.</summary>
    public override Action EscapeOrOutsideClickAction =>
        _offerPopup is { IsOfferLostWhenDeclined: false } ? OnDeclineOfferClicked : OnKeepOfferClicked;

    public static void Open(
        string reportedName,
        BasePopup? offerPopup,
        string titleKey,
        string descriptionKey,
        string? declineButtonKey = null
    ) =>
        PopupManager.Open<DeclineOfferPopup>(popup =>
            popup.Initialize(reportedName, offerPopup, titleKey, descriptionKey, declineButtonKey)
        );

    public void Initialize(
        string reportedName,
        BasePopup? offerPopup,
        string titleKey,
        string descriptionKey,
        string? declineButtonKey = null
    )
    {
        _nameForAnalytics = reportedName;
        _offerPopup = offerPopup;
        TitleText?.Text = Localizer.GetText(titleKey);
        DescriptionText.Text = Localizer.GetText(descriptionKey);
        if (declineButtonKey != null)
            DeclineButtonText.Text = Localizer.GetText(declineButtonKey);
    }

    public override string GetNameForAnalytics() => _nameForAnalytics;

    /// <summary>Reports the same open reason as the popup with the offer.</summary>
    public override void SetOpenReason(bool isOpenedByPlayer, bool isBoardShown)
    {
        if (_offerPopup is not null)
            SetOpenReason(_offerPopup.GetOpenReason());
        else
            base.SetOpenReason(isOpenedByPlayer, isBoardShown);
    }

    /// <summary>Closes after any purchase, because the player may have bought the offer that this popup asks about.</summary>
    public override bool ClosesAfterPurchase() => true;

    public void OnKeepOfferClicked() => ReportAndClose("Rethink");

    public void OnDeclineOfferClicked()
    {
        ReportAndClose("Give up");
        _offerPopup?.OnOfferDeclined();
    }

    /// <summary>Closes this popup when the popup with the offer has closed.</summary>
    protected override void UpdateEveryFrame()
    {
        if (_offerPopup?.IsAlive() == false)
            Close();
    }

    private void ReportAndClose(string response)
    {
        PopupDetailForAnalytics = response;
        Close();
    }
}
