/*
 * Fills its texts and the picture of the last furniture piece in Initialize, then reveals its
 * nodes one after another with confetti. The continue button stays locked until the reveal is
 * over, and clicks outside or the escape key do nothing.
 */
namespace RibbonRoom;

/// <summary>Congratulates the player on the last piece of furniture.</summary>
public sealed class MiniBoardProgressionCompletedPopup : BasePopup
{
    public Picture FinalFurniturePicture = null!;
    public Label MaxFurnitureLevelInfoText = null!;
    public Label KeepPlayingInfoText = null!;
    public Label TapToContinueText = null!;
    public List<Node> NodesToReveal = [];
    public Button ContinueButton = null!;

    private MiniBoardProgressionHandler _handler = null!;

    public override bool FillsScreen => true;

    public override Action EscapeOrOutsideClickAction => DoNothing;

    public override PopupBackgroundDarkness GetBackgroundDarkness() => PopupBackgroundDarkness.Custom_09;

    /// <summary>
    /// Needs the handler, so Initialize must have run.
    /// </summary>
    public override string GetNameForAnalytics() => "feature_boardcongrats_" + _handler.GetFeatureNameForAnalytics();

    public void Initialize(MiniBoardProgressionHandler handler)
    {
        _handler = handler;
        TitleText?.Text = Localizer.GetText("key_congratulations");
        MaxFurnitureLevelInfoText.Text = handler.GetEventText("key_congrats_popup_max_level_info");
        KeepPlayingInfoText.Text = handler.GetEventText("key_congrats_popup_keep_playing_info");
        // Takes the last entry, so the list must not be empty.
        FinalFurniturePicture.Sprite = handler.FurnitureItems[^1].Image;
        RunOrClose(PlayRevealAnimation());
    }

    private async Task PlayRevealAnimation()
    {
        ContinueButton.Interactable = false;
        // All parts are hidden before the first delay; otherwise they would be visible and then
        // pop in again.
        NodesToReveal.ForEach(part => part.SetScale(0));
        await Async.Delay(0.5f, DestroyToken);
        VisualEffects.Play("Confetti", FinalFurniturePicture.Node.WorldPosition, Node);
        VisualEffects.Play("ConfettiRain", Node.WorldPosition, Node);
        foreach (var part in NodesToReveal)
        {
            // Not awaited: the delay below sets the pace. Each part grows for 0.35 seconds and the
            // next starts after 0.45, so three parts unlock the button after about 0.5 + 3 * 0.45
            // = 1.85 seconds.
            _ = part.ScaleTo(1, 0.35f).SetEase(Ease.OutBack);
            await Async.Delay(0.45f, DestroyToken);
        }
        ContinueButton.Interactable = true;
    }
}
