/// <summary>Opens the debug panel for testers, and holds its options.</summary>
public sealed partial class DebugPanelController : Component
{
    private static readonly PerGame<DebugPanelController?> CurrentInstance = new(static () => null);

    /// <summary>
    /// Kept apart from the options found on DebugOptions, so that the combined list can be thrown
    /// away and built again.
    /// </summary>
    private readonly Dictionary<string, DebugOption> _addedOptionsByKey = [];
    private List<DebugOption>? _options;

    public DebugPanel Panel = null!;

    /// <summary>Null until the splash screen opens.</summary>
    public static DebugPanelController? Instance
    {
        get => CurrentInstance.Value;
        private set => CurrentInstance.Value = value;
    }

    /// <summary>
    /// Built on the first read and then reused until RefreshPanel discards it.
    /// </summary>
    public IReadOnlyList<DebugOption> Options =>
        _options ??= [.. DebugOption.SortOptions(DebugOption.FindOptions(DebugOptions.Current).Concat(_addedOptionsByKey.Values))];

    /// <summary>Does nothing if the key already exists.</summary>
    public void AddDebugOption(string optionKey, DebugOption option)
    {
        if (_addedOptionsByKey.TryAdd(optionKey, option))
            RefreshPanel();
    }

    public void RemoveDebugOption(string optionKey)
    {
        if (_addedOptionsByKey.Remove(optionKey))
            RefreshPanel();
    }

    /// <inheritdoc cref="DebugOption.Press"/>
    public static void PressOptionAndReportUse(DebugOption option)
    {
        // Raised before the press, so the use is reported even if the option throws.
        EventBus<AnalyticsEvents.DebugOptionUsed>.Raise(new(option));
        option.Press();
    }

    /// <summary>
    /// RebuildRows reads the options through Instance without a null check, so this must be set
    /// before the panel builds its rows.
    /// </summary>
    protected override void OnCreate() => Instance = this;

    protected override void OnStart() => Panel.Node.SetActive(DebugOptions.Current.IsPanelOpen);

    protected override void Update()
    {
        if (Installation.IsTester() && Keyboard.WasPressed(Key.F2, Panel))
            Panel.Toggle();
    }

    private void RefreshPanel()
    {
        // Cleared before the rebuild, which would otherwise read the old list. A hidden panel
        // ignores RebuildRows and picks up the new list when it opens.
        _options = null;
        Panel.RebuildRows();
    }
}
