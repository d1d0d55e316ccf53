/*
 * Draws the bonus bank row of the season's track. Initialize keeps the popup, sets the fixed
 * texts, sprites and colours, and ends with UpdateBankRow, which derives the description, gem
 * count and lock from the saved progress. Nothing here listens for changes, so the row stays as
 * drawn until UpdateBankRow is called again or PlayUnlockAnimation ends with it.
 */
namespace RibbonRoom;

/// <summary>The last row of the season's track: the bonus bank, which collects gems for pass holders after the last phase.</summary>
public sealed class SeasonPassBonusBankRow : Component
{
    public Picture BonusBankImage = null!;
    public Picture BankBackground = null!;
    public Label BankTitleText = null!;
    public Label BankDescriptionText = null!;
    public Label BankGemsText = null!;
    public Label MaxBankGemsText = null!;
    public Figure LockFigure = null!;

    private SeasonPassTrackPopup _popup = null!;

    public void Initialize(SeasonPassTrackPopup popup)
    {
        _popup = popup;
        var theme = popup.Theme;
        BonusBankImage.Sprite = theme.BonusBankIcon;
        BankBackground.Sprite = theme.PaidPhaseBackground;
        BankTitleText.Text = popup.Season.GetSeasonText("season_pass_bank_title");
        BankTitleText.Color = theme.BankTitleTextColor;
        MaxBankGemsText.Text = popup
            .Season.GetSeasonText("season_pass_max_gem_desc")
            .Replace("[1]", NumberFormatter.Format(popup.TrackConfig.BonusBankTotalGem));
        MaxBankGemsText.Color = theme.BankMaxTextColor;
        BankDescriptionText.Color = theme.BankDescriptionColor;
        BankGemsText.Color = theme.BankGemCountColor;
        UpdateBankRow();
    }

    public void UpdateBankRow()
    {
        int points = _popup.SavedSeasonProgress.Point;
        // The points choose the base key and the pass adds "_paid" to it, so each of the four
        // combinations needs its own season text.
        string key = _popup.TrackConfig.AreAllPhasesCompleted(points) ? "season_pass_bank_desc_enabled" : "season_pass_bank_desc";
        BankDescriptionText.Text = _popup
            .Season.GetSeasonText(_popup.SavedSeasonProgress.IsPaid ? key + "_paid" : key)
            .Replace("[2]", NumberFormatter.Format(_popup.TrackConfig.BonusBankPerPhasePoint))
            .Replace("[3]", NumberFormatter.Format(_popup.TrackConfig.BonusBankPhaseGainedGem));
        BankGemsText.Text = NumberFormatter.Format(_popup.TrackConfig.GetBonusBankGems(points));
        // Shown without a pass, and also with one while the paid rewards are held back for their
        // animation; otherwise the lock would vanish before it could open.
        LockFigure.Node.SetActive(!_popup.SavedSeasonProgress.IsPaid || _popup.ArePaidRewardsLockedUntilAnimation);
    }

    public void OnBankClicked()
    {
        // Without a pass the tap leads to the offer, and the sound and the explanation below are
        // skipped.
        if (!_popup.SavedSeasonProgress.IsPaid)
        {
            _popup.OnPassOfferClicked();
            return;
        }
        SoundEffects.PlaySoundOfButtonPress();
        CurrentGame.WarningTexts.Show(BonusBankImage.Node.WorldPosition, _popup.Season.GetSeasonText("season_pass_bonus_bank_dialog"));
    }

    public async Task PlayUnlockAnimation()
    {
        await LockFigure.PlayClipToEnd("open");
        // Runs after the clip, since hiding the lock earlier would cut it short. The popup must
        // have lifted its animation lock by now, or the figure stays visible.
        UpdateBankRow();
    }
}
