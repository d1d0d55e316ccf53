// Options for information that testers see in front of the game.
public sealed partial class DebugOptions
{
    private const string UtilityGroup = "22-Utility";

    [Option(UtilityGroup)]
    public bool ShowDebugLayers
    {
        get;
        set
        {
            field = value;
            RaiseEvent(new DebugEvents.DebugLayersToggled(value));
        }
    }

    [Option(UtilityGroup)]
    public void LogDpEntity() => LogManager.LogAlways(CurrentGame.Player!.GetTesterEntity().ToString());
}

public static partial class DebugEvents
{
    public record struct DebugLayersToggled(bool IsEnabled) : IEvent;
}
