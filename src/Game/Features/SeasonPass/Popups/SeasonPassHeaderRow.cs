namespace RibbonRoom;

/// <summary>The titles over the two columns of presents.</summary>
public sealed class SeasonPassHeaderRow : Component
{
    public Label FreeText = null!;
    public Label? PremiumText;

    private SeasonPassUIController _popup = null!;

    public void Initialize(SeasonPassUIController popup)
    {
        _popup = popup;
        (FreeText.Text, FreeText.Color) = (popup.Season.Text("season_pass_free"), popup.Look.FreeTextColor);
        PremiumText?.Text = popup.Season.Text("season_pass_premium");
    }

    public void PremiumClicked() => _popup.GoldPassActivateClicked();
}
