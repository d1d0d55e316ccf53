/// <summary>
/// The options of the debug panel. Each feature adds a group in its own file: a property with an attribute is a value, a method without
/// parameters is a button.
/// </summary>
public sealed partial class DebugOptions
{
    internal readonly HashSet<string> ToggledGroupNames = [];
    internal string SearchText = "";
    internal Vector2 ScrollOffset;
    internal bool IsPanelOpen;

    public static DebugOptions Current => CurrentGame.ProgramSession.DebugOptions;

    private static void RaiseEvent<T>(T message)
        where T : struct, IBusEvent => EventBus<T>.Raise(message);

    /// <summary>Runs a cheat that changes the save data directly, and restarts the game.</summary>
    private static void RunCheatAndRestartApp(Action cheat)
    {
        cheat();
        GameRoot.Instance.GameRestart.RestartApp();
    }

    private static void RunRepeatedly(int count, Action action)
    {
        for (var i = 0; i < count; i++)
            action();
    }
}
