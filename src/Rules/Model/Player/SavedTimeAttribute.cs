namespace RibbonRoom;

/// <summary>What happens to a saved time when the system clock was changed.</summary>
public enum SavedTimeKind
{
    /// <summary>The time stays. It is the same for all players, such as the end of an event, or a moment in the past.</summary>
    Date,

    /// <summary>
    /// The player waits for this time. If the clock was set back, it moves by the same amount, so that the wait does not become longer.
    /// </summary>
    Timer,

    /// <summary>
    /// Something ends at this time, and the player could miss it. The time moves even if the clock was set ahead, so that nothing ends too
    /// early.
    /// </summary>
    Expiry,

    /// <summary>Other code corrects the time: <see cref="IExpiring.EndsAtMs"/>, or the game's correction of the daily features.</summary>
    CorrectedByOwner,
}

/// <summary>Marks a time in the player's save. Every saved time needs this attribute.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class SavedTimeAttribute(SavedTimeKind kind) : Attribute
{
    public SavedTimeKind Kind => kind;
}
