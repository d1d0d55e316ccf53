/// <summary>
/// The options of the debug panel. Each feature adds its group in a file of its own: a marked property is a value,
/// a marked method without parameters a button. Values last as long as the game runs.
/// </summary>
public sealed partial class DPOptions
{
    /// <summary>None before the start-up has come so far.</summary>
    public static DPOptions? Current { get; private set; }

    internal static void OnStartup() => Current = new();

    private static void Raise<T>(T request)
        where T : struct, IEvent => EventBus<T>.Raise(request);

    private static void Repeat(int count, Action step)
    {
        for (var i = 0; i < count; i++)
            step();
    }
}
