namespace RibbonRoom;

/// <summary>Shows toasts at places in the world. Every call answers the toast, or nothing when none could be had.</summary>
public sealed class WarningTextFactory(ObjectPoolerBase objectPool, string warningTextPrefab)
{
    /// <summary>How far apart the middles of two toasts have to be for both to be read, in cells.</summary>
    private static readonly Vector2 Room = new(2.2f, 0.5f);

    private (WarningText? Toast, Vector2 Position) _latest;

    public WarningText? Throw(Vector2 targetPosition, string text) => ThrowWithOptions(targetPosition, text, new());

    public WarningText? ThrowWithOptions(Vector2 targetPosition, string text, WarningText.Options options) =>
        ThrowWithOptions(targetPosition, text, ServiceLocator.Instance.Find<HeightScaledPopupScreenController>()?.Node, options);

    public WarningText? ThrowWithOptions(Vector2 targetPosition, string text, Node? parent, WarningText.Options options)
    {
        if (parent is null || objectPool.Generate<WarningText>(warningTextPrefab, parent) is not { } toast)
            return null;
        (toast.Node.Scale, toast.Text.Enabled) = (Vector2.One, true);
        toast.ThrowWithOptions(targetPosition, text, options with { CallBack = options.CallBack + (() => PutAway(toast)) });

        // Taps in a row, or two finds side by side, would pile their toasts up until none can be read.
        // At the screen's edge toasts for different places meet, too.
        var (earlier, place) = (_latest, toast.WarningContainer.WorldPosition);
        var apart = Vector2.Abs(earlier.Position - place);
        if (earlier.Toast != toast && earlier.Toast.IsAlive() && apart.X < Room.X && apart.Y < Room.Y)
            earlier.Toast.Text.Enabled = false;
        _latest = (toast, place);
        return toast;
    }

    private void PutAway(WarningText toast)
    {
        // By its parents it would keep a screen in memory that has long been replaced.
        if (_latest.Toast == toast)
            _latest = default;
        objectPool.Restore(toast.Node);
    }

    /// <summary>For the loading screen: a toast of its own, destroyed when it is over.</summary>
    public WarningText ThrowWithOptionsCreate(Vector2 targetPosition, string text, Node parent, WarningText.Options options)
    {
        var toast = Views.Create<WarningText>(warningTextPrefab, parent);
        toast.ThrowSplash(targetPosition, text, options with { CallBack = options.CallBack + toast.Node.Destroy });
        return toast;
    }

    public WarningText? ThrowInternetWarning(Vector2 targetPosition) =>
        ThrowWithOptions(
            targetPosition,
            Localizer.Text(Device.IsOnline ? "key_loading_upper" : "key_no_internet"),
            new() { SortingData = new("Default", 100) }
        );

    public WarningText? ThrowNotReady(Vector2 targetPosition) => Throw(targetPosition, Localizer.Text("key_notready"));

    public WarningText? ThrowWarningBoard(ItemController.WarningType warningType, Vector2 targetPosition) =>
        ThrowWithOptions(targetPosition, WarningText.GetTextByWarningType(warningType), WarningText.GetOptionsByWarningType(warningType));
}
