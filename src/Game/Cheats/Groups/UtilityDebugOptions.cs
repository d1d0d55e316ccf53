// Options for information that testers see in front of the game.
public sealed partial class DebugOptions
{
    private const string UtilityMenuGroup = "22-Utility";

    [Option(UtilityMenuGroup)]
    public bool ShowDebugLayers
    {
        get;
        set
        {
            // The field is set before the event goes out, so a receiver that reads the property
            // sees the new value.
            field = value;
            RaiseEvent(new DebugEvents.DebugOverlayToggled(value));
        }
    }

    [Option(UtilityMenuGroup)]
    public void LogDpEntity() => LogManager.LogAlways(CurrentGame.Player!.GetTesterCountersEntity().ToString());
}

public static partial class DebugEvents
{
    /// <summary>
    /// DebugOnlyText reads the switch once when created and afterwards follows this event.
    /// </summary>
    public record struct DebugOverlayToggled(bool IsOverlayShown) : IBusEvent;
}
