/*
 * Fills the free and premium column titles from the season's texts and passes a tap on the premium
 * title to the track popup, so Initialize has to run before any tap arrives.
 */
namespace RibbonRoom;

/// <summary>The titles above the two columns of rewards.</summary>
public sealed class SeasonPassHeaderRow : Component
{
    public Label FreeRewardsTitleText = null!;
    public Label? PaidRewardsTitleText;

    private SeasonPassTrackPopup _popup = null!;

    public void Initialize(SeasonPassTrackPopup popup)
    {
        _popup = popup;
        FreeRewardsTitleText.Text = popup.Season.GetSeasonText("season_pass_free");
        FreeRewardsTitleText.Color = popup.Theme.FreeTextColor;
        PaidRewardsTitleText?.Text = popup.Season.GetSeasonText("season_pass_premium");
    }

    public void OnPaidRewardsTitleClicked() => _popup.OnPassOfferClicked();
}
