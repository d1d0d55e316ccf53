/*
 * Congratulates the player on the last piece of furniture and holds the caller until the popup has
 * gone. The static Show opens the popup, whose Initialize fills in the texts and picture and then
 * starts the private Show, which reveals the parts in turn. Until that has finished,
 * ContinueButton cannot be pressed.
 */
namespace RibbonRoom;

/// <summary>The last piece of all stands in the house. The player may stay as long as she likes.</summary>
public sealed class MiniBoardProgressionBoardCongratsPopup : BasePopup
{
    public Picture Piece = null!;
    public Label MaxLevelInfoText = null!;
    public Label KeepPlayingInfoText = null!;
    public Label TapToContinueText = null!;
    public List<Node> ComingParts = [];
    public Button ContinueButton = null!;

    private MiniBoardProgressionHandler _handler = null!;

    public override bool FillsScreen => true;

    public override Action BackAction => StayOpen;

    public override PopupBackgroundAlphaType GetPopupAlphaType() => PopupBackgroundAlphaType.Custom_09;

    public override string GetName() => "feature_boardcongrats_" + _handler.GetReportName();

    /// <summary>Ends when the player goes on.</summary>
    public static Task Show(MiniBoardProgressionHandler handler, CancellationToken life)
    {
        PopupManager.Open<MiniBoardProgressionBoardCongratsPopup>(popup => popup.Initialize(handler), byItself: true);
        // The wait watches whether a popup of this type is active, so it needs no result from the
        // popup itself.
        return Async.Until(() => !PopupManager.IsPopupActive<MiniBoardProgressionBoardCongratsPopup>(), life);
    }

    public void Initialize(MiniBoardProgressionHandler handler)
    {
        _handler = handler;
        TitleText?.Text = Localizer.Text("key_congratulations");
        MaxLevelInfoText.Text = handler.Text("key_congrats_popup_max_level_info");
        KeepPlayingInfoText.Text = handler.Text("key_congrats_popup_keep_playing_info");
        // MainItems must not be empty; its last entry is taken as the finest piece.
        Piece.Sprite = handler.MainItems[^1].Image;
        // The reveal runs on by itself, so that Initialize can return and the popup can open.
        Show().Forget();
    }

    /// <summary>One thing after another; the tap counts when all has been said.</summary>
    private async Task Show()
    {
        ContinueButton.Interactable = false;
        ComingParts.ForEach(part => part.SetScale(0));
        await Async.Delay(0.5f, Life);
        Effects.Play("Confetti", Piece.Node.WorldPosition, Node);
        Effects.Play("ConfettiRain", Node.WorldPosition, Node);
        foreach (var part in ComingParts)
        {
            // The growth is not awaited: it takes 0.35 seconds and the next part follows after
            // 0.45. With three parts the button works after about 1.85 seconds.
            _ = part.ScaleTo(1, 0.35f).With(Ease.OutBack);
            await Async.Delay(0.45f, Life);
        }
        ContinueButton.Interactable = true;
    }
}
