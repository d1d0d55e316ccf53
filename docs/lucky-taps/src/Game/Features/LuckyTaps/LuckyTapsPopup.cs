namespace RibbonRoom;

public sealed class LuckyTapsPopup : BasePopup
{
    public Label MissingTapsText = null!;

    public override string GetNameForAnalytics() => "lucky_taps";

    public void Initialize() => MissingTapsText.Text = Localizer.GetText("key_lucky_taps_left", LuckyTapsHandler.MissingTaps);
}
