namespace RibbonRoom;

/// <summary>A dialog that its owner shows and hides directly, because there is no popup queue yet or it must not wait in one.</summary>
public abstract class SplashDialog : BaseSubscriber
{
    public Node PopupHolder = null!;
    public Node Panel = null!;
    public Label TitleText = null!;
    public Label DescriptionText = null!;

    private bool _wasShown;

    public bool IsShown => PopupHolder.Active;

    /// <summary>What its cross and Escape do.</summary>
    public abstract void CloseClicked();

    protected override void UpdateTick()
    {
        // One press closes one dialog, not also the one that comes back from under it.
        if (_wasShown && IsShown && Keyboard.WentDown(Key.Escape, this))
            CloseClicked();
        _wasShown = IsShown;
    }

    protected void Show()
    {
        PopupHolder.SetActive(true);
        // Now it is the player who is waited for.
        App.IsInHurry = false;
        // What a server wrote may be of any length: beyond the panel it scrolls.
        if (DescriptionText.Overflows)
            DescriptionText.Node.Size = DescriptionText.PreferredSize with { X = DescriptionText.Node.Size.X };
        Panel.SetScale(0.7f);
        Panel.ScaleTo(1, 0.38f).With(Ease.OutBack);
    }

    protected void Hide() => PopupHolder.SetActive(false);

    protected static void ContinueStart() => EventBus<CanvasEvent.OpenFirstScene>.Raise(new());
}
