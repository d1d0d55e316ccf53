namespace RibbonRoom;

/// <summary>
/// A dialog that its owner shows and hides directly, because the popup queue does not exist yet, or because the dialog must not wait in it.
/// </summary>
public abstract class SplashDialog : GameComponent
{
    public Node PopupParent = null!;
    public Node Panel = null!;
    public Label TitleText = null!;
    public Label DescriptionText = null!;

    private bool _wasShown;

    public bool IsShown => PopupParent.Active;

    /// <summary>Called when the player clicks the close button or presses Escape.</summary>
    public abstract void OnCloseClicked();

    protected override void UpdateEveryFrame()
    {
        // One press must not also close another dialog that becomes visible when the first one closes.
        if (_wasShown && IsShown && Keyboard.WasPressed(Key.Escape, this))
            OnCloseClicked();
        _wasShown = IsShown;
    }

    protected void Show()
    {
        PopupParent.SetActive(true);
        // The game now waits for the player, so it need not run at full speed.
        App.RunsAtMaxSpeed = false;
        // Text from a server may have any length. If it is too long for the panel, it scrolls.
        if (DescriptionText.IsTooLargeForNode)
            DescriptionText.Node.Size = DescriptionText.PreferredSize with { X = DescriptionText.Node.Size.X };
        Panel.SetScale(0.7f);
        Panel.ScaleTo(1, 0.38f).SetEase(Ease.OutBack);
    }

    protected void Hide() => PopupParent.SetActive(false);

    protected static void ContinueStartup() => EventBus<ScreenEvents.OpenFirstScene>.Raise(new());
}
