namespace RibbonRoom;

/// <summary>Shows toasts at places in the world. Every call answers the toast, or nothing when none could be had.</summary>
public sealed class WarningTextFactory(ObjectPoolerBase objectPool, string warningTextPrefab)
{
    /// <summary>How far apart the middles of two toasts have to be for both to be read, in cells.</summary>
    private static readonly Vector2 MinWarningDistance = new(2.2f, 0.5f);

    private (WarningText? Toast, Vector2 Position) _latestWarning;

    public WarningText? Show(Vector2 position, string text) => ShowWithOptions(position, text, new());

    public WarningText? ShowWithOptions(Vector2 position, string text, WarningText.Options options) =>
        ShowWithOptions(position, text, ServiceLocator.Instance.Find<HeightScaledPopupScreen>()?.Node, options);

    public WarningText? ShowWithOptions(Vector2 position, string text, Node? parent, WarningText.Options options)
    {
        var toast = parent is null ? null : objectPool.TakeCopy<WarningText>(warningTextPrefab, parent);
        if (toast is null)
            return null;
        toast.Node.Scale = Vector2.One;
        toast.Text.Enabled = true;
        toast.Show(position, text, options with { OnFinished = options.OnFinished + (() => ReturnToPool(toast)) });

        // Taps in a row, or two finds side by side, would pile their toasts up until none can be read.
        // At the screen's edge toasts for different places meet, too.
        var (previousToast, previousPosition) = _latestWarning;
        var newPosition = toast.Container.WorldPosition;
        var distance = Vector2.Abs(previousPosition - newPosition);
        bool isOverlapping = distance.X < MinWarningDistance.X && distance.Y < MinWarningDistance.Y;
        if (isOverlapping && previousToast != toast && previousToast.IsAlive())
            previousToast.Text.Enabled = false;
        _latestWarning = (toast, newPosition);
        return toast;
    }

    private void ReturnToPool(WarningText warning)
    {
        // By its parents it would keep a screen in memory that has long been replaced.
        if (_latestWarning.Toast == warning)
            _latestWarning = default;
        objectPool.ReturnCopy(warning.Node);
    }

    /// <summary>For the loading screen: a toast of its own, destroyed when it is over.</summary>
    public WarningText ShowOnLoadingScreen(Vector2 position, string text, Node parent, WarningText.Options options)
    {
        var toast = Views.Create<WarningText>(warningTextPrefab, parent);
        toast.ShowOnLoadingScreen(position, text, options with { OnFinished = options.OnFinished + toast.Node.Destroy });
        return toast;
    }

    public WarningText? ShowConnectionWarning(Vector2 position) =>
        ShowWithOptions(
            position,
            Localizer.GetText(Device.IsOnline ? "key_loading_upper" : "key_no_internet"),
            new() { SortingData = new("Default", 100) }
        );

    public WarningText? ShowNotReadyWarning(Vector2 position) => Show(position, Localizer.GetText("key_notready"));

    public WarningText? ShowBoardWarning(ItemController.WarningType warningType, Vector2 position) =>
        ShowWithOptions(position, WarningText.GetWarningText(warningType), WarningText.GetOptions(warningType));
}
