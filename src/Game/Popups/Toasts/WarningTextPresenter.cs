namespace RibbonRoom;

/// <summary>Shows toasts at world positions. All methods return the toast, or null if none could be created.</summary>
public sealed class WarningTextPresenter(ViewPool objectPool, string warningTextPrefab)
{
    /// <summary>Two toasts overlap if the distance between their centers is smaller than this on both axes.</summary>
    private static readonly Vector2 MinDistanceBetweenWarnings = new(2.2f, 0.5f);

    private (WarningText? Toast, Vector2 Position) _latestWarning;

    public WarningText? Show(Vector2 position, string text) => ShowWithOptions(position, text, new());

    public WarningText? ShowWithOptions(Vector2 position, string text, WarningText.Options options) =>
        ShowWithOptions(position, text, PopupManager.FindPopupContainers()?.HeightScaledPopupContainer.Node, options);

    public WarningText? ShowWithOptions(Vector2 position, string text, Node? parent, WarningText.Options options)
    {
        var toast = parent is null ? null : objectPool.TakeViewCopy<WarningText>(warningTextPrefab, parent);
        if (toast is null)
            return null;
        toast.Node.Scale = Vector2.One;
        toast.Text.Enabled = true;
        toast.Show(position, text, options with { OnFinished = options.OnFinished + (() => ReturnToPool(toast)) });

        HidePreviousWarningIfOverlapping(toast);
        _latestWarning = (toast, toast.Container.WorldPosition);
        return toast;
    }

    // Hides the previous toast if the new one would overlap it.
    private void HidePreviousWarningIfOverlapping(WarningText newWarning)
    {
        var (previousToast, previousPosition) = _latestWarning;
        var distance = Vector2.Abs(previousPosition - newWarning.Container.WorldPosition);
        bool isOverlapping = distance.X < MinDistanceBetweenWarnings.X && distance.Y < MinDistanceBetweenWarnings.Y;
        if (isOverlapping && previousToast != newWarning && previousToast.IsAlive())
            previousToast.HideBehindNextToast();
    }

    private void ReturnToPool(WarningText warning)
    {
        // Removes the reference to the finished toast, because it would keep an old screen in memory.
        if (_latestWarning.Toast == warning)
            _latestWarning = default;
        objectPool.ReturnViewCopy(warning.Node);
    }

    /// <summary>Shows a toast on the loading screen. It is not pooled and is destroyed when it ends.</summary>
    public WarningText ShowOnLoadingScreen(Vector2 position, string text, Node parent, WarningText.Options options)
    {
        var toast = ViewFactory.Create<WarningText>(warningTextPrefab, parent);
        toast.ShowOnLoadingScreen(position, text, options with { OnFinished = options.OnFinished + toast.Node.Destroy });
        return toast;
    }

    public WarningText? ShowConnectionWarning(Vector2 position) =>
        ShowWithOptions(
            position,
            Localizer.GetText(Device.IsOnline ? "key_loading_upper" : "key_no_internet"),
            new() { SortingLayerAndOrder = new(SortingLayer.Default, 100) }
        );

    public WarningText? ShowAdNotReadyWarning(Vector2 position) => Show(position, Localizer.GetText("key_notready"));

    public WarningText? ShowWarningOfType(BoardWarningType warningType, Vector2 position) =>
        ShowWithOptions(position, WarningText.GetWarningText(warningType), WarningText.GetOptions(warningType));
}
