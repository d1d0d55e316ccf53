// What testers see on top of the game.
public sealed partial class DebugOptions
{
    private const string Utility = "22-Utility";

    /// <summary>For what is made while the labels are on.</summary>
    public static bool DebugLayersVisible { get; private set; }

    [Option(Utility)]
    public bool ShowDebugLayers
    {
        get => DebugLayersVisible;
        set => Raise(new DebugEvent.ShowDebugLayers(DebugLayersVisible = value));
    }

    [Option(Utility)]
    public void LogDpEntity() => LogManager.LogToAll(Live.Player!.GetTesterEntity().ToString());
}

public static partial class DebugEvent
{
    public record struct ShowDebugLayers(bool IsEnabled) : IEvent;
}
