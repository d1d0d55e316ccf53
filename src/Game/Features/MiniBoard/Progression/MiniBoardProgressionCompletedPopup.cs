/*
 * Shows the closing congratulation for the furniture line and lets its caller wait for the player.
 * The static Show opens the popup and completes once no popup of this type is active. Opening runs
 * Initialize, which stores the handler that GetReportedName needs, fills in the texts and starts
 * the private Show for the staged reveal.
 */
namespace RibbonRoom;

/// <summary>Congratulates the player on the last piece of furniture. The player can keep playing in the last room.</summary>
public sealed class MiniBoardProgressionCompletedPopup : BasePopup
{
    public Picture LastPiecePicture = null!;
    public Label MaxLevelInfoText = null!;
    public Label KeepPlayingInfoText = null!;
    public Label TapToContinueText = null!;
    public List<Node> NodesToReveal = [];
    public Button ContinueButton = null!;

    private MiniBoardProgressionHandler _handler = null!;

    public override bool FillsScreen => true;

    public override Action OnBackPressed => DoNothing;

    public override PopupBackgroundAlphaType GetBackgroundAlphaType() => PopupBackgroundAlphaType.Custom_09;

    public override string GetReportedName() => "feature_boardcongrats_" + _handler.GetReportName();

    /// <summary>Opens the popup and waits until the player closes it.</summary>
    public static Task Show(MiniBoardProgressionHandler handler, CancellationToken destroyToken)
    {
        PopupManager.Open<MiniBoardProgressionCompletedPopup>(popup => popup.Initialize(handler), isAutomatic: true);
        // Completion depends on the popup being gone, not on the reveal, whose task is separate.
        return Async.WaitUntil(() => !PopupManager.IsPopupActive<MiniBoardProgressionCompletedPopup>(), destroyToken);
    }

    public void Initialize(MiniBoardProgressionHandler handler)
    {
        _handler = handler;
        TitleText?.Text = Localizer.GetText("key_congratulations");
        MaxLevelInfoText.Text = handler.GetText("key_congrats_popup_max_level_info");
        KeepPlayingInfoText.Text = handler.GetText("key_congrats_popup_keep_playing_info");
        // Takes the last entry of FurnitureItems, which therefore must not be empty.
        LastPiecePicture.Sprite = handler.FurnitureItems[^1].Image;
        Show().FireAndForget();
    }

    /// <summary>Reveals the parts one after another. The button works once all are visible.</summary>
    private async Task Show()
    {
        ContinueButton.Interactable = false;
        // Parts are shrunk to nothing before the first delay, so that none is seen ahead of its
        // turn.
        NodesToReveal.ForEach(part => part.SetScale(0));
        await Async.Delay(0.5f, DestroyToken);
        VisualEffects.Play("Confetti", LastPiecePicture.Node.WorldPosition, Node);
        VisualEffects.Play("ConfettiRain", Node.WorldPosition, Node);
        foreach (var part in NodesToReveal)
        {
            _ = part.ScaleTo(1, 0.35f).SetEase(Ease.OutBack);
            // Each part has finished its 0.35 seconds of growth before the next starts. Four parts
            // enable the button after about 2.3 seconds, and an empty list after 0.5.
            await Async.Delay(0.45f, DestroyToken);
        }
        ContinueButton.Interactable = true;
    }
}
