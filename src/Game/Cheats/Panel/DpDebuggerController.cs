/// <summary>Carries out what the options of the debug panel ask for; the work itself is in the cheats. Handlers lie beside their options.</summary>
public sealed partial class DpDebuggerController : BaseSubscriber
{
    private readonly Dictionary<string, DebugOption> _dpDynamicOptions = [];
    private List<DebugOption>? _options;
    private static long _restartFrame = -1;
    private bool _isListening;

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
        Instance?.Listen();
        option.Press();
        EventBus<FirebaseEvent.DPGenericEvent>.Raise(new(option));
    }

    /// <summary>For a cheat that changes the record behind the game's back.</summary>
    internal static void RunWithRestart(Action cheat)
    {
        cheat();
        // A button may run several of them.
        if (_restartFrame == Time.Frame)
            return;
        _restartFrame = Time.Frame;
        MasterController.Instance.RestartApp();
    }

    // Getting on so many buses takes a while, which a player's start-up is spared.
    protected override void OnCreate()
    {
        Instance = this;
        DPOptions.OnStartup();
    }

    protected override void OnDestroy()
    {
        if (_isListening)
            base.OnDestroy();
        if (Instance == this)
            Instance = null;
    }

    protected override void UpdateTick()
    {
        if (!VeskClient.IsTester())
            return;
        Listen();
        if (Keyboard.WentDown(Key.F2, Panel))
            Panel.Toggle();
    }

    private void Listen()
    {
        if (_isListening)
            return;
        _isListening = true;
        EventBus.Register(this);
    }

    private void ShowChangedList()
    {
        _options = null;
        Panel.Build();
    }
}
