/// <summary>Opens the debug panel for whoever may test, and knows its options.</summary>
public sealed partial class DpDebuggerController : Component
{
    private readonly Dictionary<string, DebugOption> _dpDynamicOptions = [];
    private List<DebugOption>? _options;

    public DebugPanel Panel = null!;

    /// <summary>Exists from the splash scene on.</summary>
    public static DpDebuggerController? Instance { get; private set; }

    /// <summary>In the order of the panel.</summary>
    public IReadOnlyList<DebugOption> Options =>
        _options ??= [.. DebugOption.Sorted(DebugOption.Of(DPOptions.Current!).Concat(_dpDynamicOptions.Values))];

    /// <summary>Adds an option while the game runs; a second one of the same key changes nothing.</summary>
    public void AddDPOption(string key, DebugOption option)
    {
        if (_dpDynamicOptions.TryAdd(key, option))
            ShowChangedList();
    }

    public void RemoveDPOption(string key)
    {
        if (_dpDynamicOptions.Remove(key))
            ShowChangedList();
    }

    /// <inheritdoc cref="DebugOption.Press"/>
    public static void Press(DebugOption option)
    {
        EventBus<FirebaseEvent.DPGenericEvent>.Raise(new(option));
        option.Press();
    }

    protected override void OnCreate()
    {
        Instance = this;
        DPOptions.OnStartup();
    }

    protected override void OnDestroy()
    {
        if (Instance == this)
            Instance = null;
    }

    protected override void Update()
    {
        if (VeskClient.IsTester() && Keyboard.WentDown(Key.F2, Panel))
            Panel.Toggle();
    }

    private void ShowChangedList()
    {
        _options = null;
        Panel.Build();
    }
}
