namespace RibbonRoom;

/// <summary>Asks whether the player really gives up what the popup beneath it offers.</summary>
public sealed class LastChancePopup : BasePopup
{
    public const string DefaultTitleKey = "key_last_chance_title";
    public const string DefaultDescriptionKey = "key_last_chance_desc";

    public Label DescriptionText = null!,
        DeclineButtonText = null!;

    private string _reportedName = "";
    private BasePopup? _offerPopup;

    /// <summary>Who presses the key once too often has given up nothing that doesn't come again.</summary>
    public override Action OnBackPressed => _offerPopup is { IsOfferLostWhenDeclined: false } ? OnDeclineOfferClicked : OnKeepOfferClicked;

    /// <param name="declineButtonKey">What the button says that gives it up.</param>
    public static void Open(
        string reportedName,
        BasePopup? offerPopup,
        string titleKey,
        string descriptionKey,
        string? declineButtonKey = null
    ) =>
        PopupManager.Open<LastChancePopup>(popup => popup.Initialize(reportedName, offerPopup, titleKey, descriptionKey, declineButtonKey));

    public void Initialize(
        string reportedName,
        BasePopup? offerPopup,
        string titleKey,
        string descriptionKey,
        string? declineButtonKey = null
    )
    {
        (_reportedName, _offerPopup) = (reportedName, offerPopup);
        TitleText?.Text = Localizer.GetText(titleKey);
        DescriptionText.Text = Localizer.GetText(descriptionKey);
        if (declineButtonKey != null)
            DeclineButtonText.Text = Localizer.GetText(declineButtonKey);
    }

    public override string GetReportedName() => _reportedName;

    /// <summary>What led to the offer led here.</summary>
    public override void SetOpenReason(bool isOpenedByPlayer, bool isBoardShown)
    {
        if (_offerPopup is not null)
            SetOpenReason(_offerPopup.GetOpenReason());
        else
            base.SetOpenReason(isOpenedByPlayer, isBoardShown);
    }

    /// <summary>An order that arrives only now may have taken the offer away.</summary>
    public override bool ClosesAfterPurchase() => true;

    public void OnKeepOfferClicked() => ReportAndClose("Rethink");

    public void OnDeclineOfferClicked()
    {
        ReportAndClose("Give up");
        _offerPopup?.OnOfferDeclined();
    }

    /// <summary>What has ended can be neither kept nor given up.</summary>
    protected override void UpdateTick()
    {
        if (_offerPopup?.IsAlive() == false)
            Close();
    }

    private void ReportAndClose(string response)
    {
        ReportDetail = response;
        Close();
    }
}
