/// <summary>
/// The options of the debug panel. Each feature adds its group in a file of its own: a marked property is a value,
/// a marked method without parameters a button. Values last as long as the game runs.
/// </summary>
public sealed partial class DebugOptions
{
    private static long _restartFrame = -1;

    /// <summary>None before the start-up has come so far.</summary>
    public static DebugOptions? Current { get; private set; }

    internal static void OnStartup() => Current = new();

    private static void Raise<T>(T news)
        where T : struct, IEvent => EventBus<T>.Raise(news);

    /// <summary>For a cheat that changes the record behind the game's back.</summary>
    private static void RunWithRestart(Action cheat)
    {
        cheat();
        // A button may run several of them.
        if (_restartFrame == Time.Frame)
            return;
        _restartFrame = Time.Frame;
        MasterController.Instance.RestartApp();
    }

    private static void Repeat(int count, Action step)
    {
        for (var i = 0; i < count; i++)
            step();
    }
}
