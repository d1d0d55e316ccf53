/*
 * Shows the taps left as a localized text, filled in once when Initialize runs.
 */
namespace RibbonRoom;

public sealed class LuckyTapsPopup : BasePopup
{
    public Label TapsUntilGemText = null!;

    public override string GetNameForAnalytics() => "lucky_taps";

    public void Initialize() => TapsUntilGemText.Text = Localizer.GetText("key_lucky_taps_left", LuckyTapsHandler.TapsUntilGem);
}
