// What testers see on top of the game.
public sealed partial class DebugOptions
{
    private const string Utility = "22-Utility";

    [Option(Utility)]
    public bool ShowDebugLayers
    {
        get;
        // The inner assignment runs first, so the property already holds the new value when
        // receivers are called.
        set => Raise(new DebugEvent.ShowDebugLayers(field = value));
    }

    [Option(Utility)]
    public void LogDpEntity() => LogManager.LogToAll(CurrentGame.Player!.GetTesterEntity().ToString());
}

public static partial class DebugEvent
{
    /// <summary>
    /// Keeps existing DebugLayer labels in step after they have read the switch on creation.
    /// </summary>
    public record struct ShowDebugLayers(bool IsEnabled) : IEvent;
}
