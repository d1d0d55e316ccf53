namespace RibbonRoom;

/// <summary>Asks whether the player really gives up what the popup beneath it offers.</summary>
public sealed class CommonLastChancePopup : BasePopup
{
    public const string LastChanceTitle = "key_last_chance_title";
    public const string LastChanceDescription = "key_last_chance_desc";

    public Label DescriptionText = null!,
        QuitText = null!;

    private string _popupName = "";
    private BasePopup? _basePopup;

    /// <summary>Who presses the key once too often has given up nothing that doesn't come again.</summary>
    public override Action BackAction => _basePopup is { IsLostByGivingUp: false } ? ClickQuit : ClickBack;

    /// <param name="quitKey">What the button says that gives it up.</param>
    public static void Open(string popupName, BasePopup? offerPopup, string titleKey, string descKey, string? quitKey = null) =>
        PopupManager.Open<CommonLastChancePopup>(popup => popup.Initialize(popupName, offerPopup, titleKey, descKey, quitKey));

    public void Initialize(string popupName, BasePopup? basePopup, string titleKey, string descKey, string? quitKey = null)
    {
        (_popupName, _basePopup) = (popupName, basePopup);
        TitleText?.Text = Localizer.Text(titleKey);
        DescriptionText.Text = Localizer.Text(descKey);
        if (quitKey != null)
            QuitText.Text = Localizer.Text(quitKey);
    }

    public override string GetName() => _popupName;

    /// <summary>What led to the offer led here.</summary>
    public override void SetTrigger(bool isUserClick, bool isGameplay)
    {
        if (_basePopup is not null)
            SetTrigger(_basePopup.GetTrigger());
        else
            base.SetTrigger(isUserClick, isGameplay);
    }

    /// <summary>An order that arrives only now may have taken the offer away.</summary>
    public override bool ShouldDismissPopupWhenPurchaseSuccess() => true;

    public void ClickBack() => Answer("Rethink");

    public void ClickQuit()
    {
        Answer("Give up");
        _basePopup?.GiveUp();
    }

    /// <summary>What has ended can be neither kept nor given up.</summary>
    protected override void UpdateTick()
    {
        if (_basePopup?.IsAlive() == false)
            Close();
    }

    private void Answer(string detail)
    {
        Detail = detail;
        Close();
    }
}
