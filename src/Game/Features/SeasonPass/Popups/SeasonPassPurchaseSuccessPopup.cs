namespace RibbonRoom;

/// <summary>Thanks the player for buying a pass, and then opens the track.</summary>
public sealed class SeasonPassPurchaseSuccessPopup : BasePopup, ISeasonPopup
{
    public Picture PassImage = null!;
    public Label PassNameText = null!;
    public Label DescriptionText = null!;

    public List<Node> NodesShownOneByOne = [];

    private Season _season = null!;
    private SeasonPassType _passType;

    private bool IsSuperPass => _passType is SeasonPassType.SuperPass or SeasonPassType.Upgrade;

    public override string GetNameForAnalytics() =>
        $"seasonpass_purchase_success_{(IsSuperPass ? "superpass" : "goldpass")}_{(CurrentGame.IsBoardShown ? "board" : "meta")}";

    public override bool IgnoresBackgroundClicks() => false;

    /// <summary>
    /// Thanks the player for a pass, or explains that it could not be activated yet. After a last-chance purchase, the popup that sold the
    /// pass shows the result itself, unless another season is already active.
    /// </summary>
    public static void ShowPurchaseResult(SeasonPassType passType, string productId)
    {
        if (SeasonPassHandler.PurchasedPassesToActivate.Contains(passType))
            PopupManager.Open<PurchaseFailPopup>(popup => popup.Initialize(productId));
        else if (passType == SeasonPassType.LastChance && CurrentGame.Season is { HasSeasonEnded: true })
            EventBus<ScreenEvents.SeasonPassBoughtAfterSeasonEnd>.Raise(new());
        else
            PopupManager.Open<SeasonPassPurchaseSuccessPopup>(popup => popup.Initialize(CurrentGame.Season!, passType));
    }

    public void Initialize(Season season, SeasonPassType packageType)
    {
        _season = season;
        _passType = packageType;
        PopupManager.Close<SeasonPassPopupBase>(withoutSound: true);
        PopupManager.Close<SeasonPassTrackPopup>(withoutSound: true);
        PassImage.Sprite = SeasonThemeLoader.GetSeasonPassSprite(IsSuperPass);
        PassNameText.Text = season.GetSeasonText(IsSuperPass ? "season_pass_super_pass" : "season_pass_gold_pass");
        DescriptionText.Text = season.GetSeasonText("season_pass_goldpass_success");
        RevealContentWithConfetti().FireAndForget();
    }

    public override void OnCloseClicked()
    {
        // If the season has ended while this popup was open, the season's end popups grant the unlocked rewards.
        if (_season.HasSeasonEnded && CurrentGame.IsHomeScreenSelected)
            PopupManager.OpenWhenIdle<SeasonPassPopupBase>(() => SeasonPassHandler.Current?.OpenTrackOrSeasonEndPopup());
        Close();
        if (!_season.HasSeasonEnded)
            SeasonPassTrackPopup.OpenTrackPopup(_season);
    }

    private async Task RevealContentWithConfetti()
    {
        await ShowPartsOneByOne(NodesShownOneByOne);
        VisualEffects.Play("ConfettiRain", Node.WorldPosition);
    }
}
