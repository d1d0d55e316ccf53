/// <summary>
/// The options of the debug panel. Each feature adds its group in a file of its own: a marked property is a value,
/// a marked method without parameters a button. Values, and how the panel stands, last as long as the session.
/// </summary>
public sealed partial class DebugOptions
{
    internal readonly HashSet<string> OpenGroups = [];
    internal string SearchText = "";
    internal Vector2 ScrollOffset;
    internal bool IsPanelOpen;

    public static DebugOptions Current => CurrentGame.Session.DebugOptions;

    private static void RaiseEvent<T>(T message)
        where T : struct, IEvent => EventBus<T>.Raise(message);

    /// <summary>For a cheat that changes the record behind the game's back.</summary>
    private static void RunWithRestart(Action cheat)
    {
        cheat();
        MasterController.Instance.RestartApp();
    }

    private static void Repeat(int count, Action step)
    {
        for (var i = 0; i < count; i++)
            step();
    }
}
