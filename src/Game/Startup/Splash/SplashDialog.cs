namespace RibbonRoom;

/// <summary>A dialog that its owner shows and hides directly, because there is no popup queue yet or it must not wait in one.</summary>
public abstract class SplashDialog : GameComponent
{
    public Node PopupHolder = null!;
    public Node Panel = null!;
    public Label TitleText = null!;
    public Label DescriptionText = null!;

    private bool _wasShown;

    public bool IsShown => PopupHolder.Active;

    /// <summary>What its cross and Escape do.</summary>
    public abstract void OnCloseClicked();

    protected override void UpdateTick()
    {
        // One press closes one dialog, not also the one that comes back from under it.
        if (_wasShown && IsShown && Keyboard.WasPressed(Key.Escape, this))
            OnCloseClicked();
        _wasShown = IsShown;
    }

    protected void Show()
    {
        PopupHolder.SetActive(true);
        // Now it is the player who is waited for.
        App.RunsAtMaxSpeed = false;
        // What a server wrote may be of any length: beyond the panel it scrolls.
        if (DescriptionText.IsTooLargeForNode)
            DescriptionText.Node.Size = DescriptionText.PreferredSize with { X = DescriptionText.Node.Size.X };
        Panel.SetScale(0.7f);
        Panel.ScaleTo(1, 0.38f).SetEase(Ease.OutBack);
    }

    protected void Hide() => PopupHolder.SetActive(false);

    protected static void ContinueStartup() => EventBus<CanvasEvents.OpenFirstScene>.Raise(new());
}
