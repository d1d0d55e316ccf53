namespace RibbonRoom;

/// <summary>The titles above the two columns of rewards.</summary>
public sealed class SeasonPassHeaderRow : Component
{
    public Label FreeText = null!;
    public Label? PremiumText;

    private SeasonPassTrackPopup _popup = null!;

    public void Initialize(SeasonPassTrackPopup popup)
    {
        _popup = popup;
        FreeText.Text = popup.Season.GetText("season_pass_free");
        FreeText.Color = popup.Theme.FreeTextColor;
        PremiumText?.Text = popup.Season.GetText("season_pass_premium");
    }

    public void OnPremiumClicked() => _popup.OnPassClicked();
}
