namespace RibbonRoom;

/// <summary>
/// A dialog that its owner shows and hides directly, without the popup queue. During startup, the queue does not exist yet.
/// </summary>
public abstract class SplashDialog : GameComponent
{
    public Node PopupParent = null!;
    public Node Panel = null!;
    public Label TitleText = null!;
    public Label DescriptionText = null!;

    private bool _wasShownLastFrame;

    public bool IsShown => PopupParent.Active;

    /// <summary>Called when the player clicks the close button or presses Escape.</summary>
    public abstract void OnCloseClicked();

    protected override void UpdateEveryFrame()
    {
        // Ignores Escape in the frame in which the dialog appears. Otherwise the key press that has closed another dialog would also close
        // this one.
        if (_wasShownLastFrame && IsShown && Keyboard.WasPressed(Key.Escape, this))
            OnCloseClicked();
        _wasShownLastFrame = IsShown;
    }

    protected void Show()
    {
        PopupParent.SetActive(true);
        // The game no longer needs its maximum speed, because it now waits for the player.
        App.RunsAtMaxSpeed = false;
        // Text from a server scrolls if it is too long for the panel.
        if (DescriptionText.IsTooLargeForNode)
            DescriptionText.Node.Size = DescriptionText.TextSizeWithoutShrinking with { X = DescriptionText.Node.Size.X };
        Panel.SetScale(0.7f);
        Panel.ScaleTo(1, 0.38f).SetEase(Ease.OutBack);
    }

    protected void Hide() => PopupParent.SetActive(false);

    protected void ContinueStartup() => Node.GetComponentInParents<StartupController>()!.ContinueStartup();
}
