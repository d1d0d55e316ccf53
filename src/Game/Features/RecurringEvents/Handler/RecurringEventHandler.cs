namespace RibbonRoom;

/// <typeparam name="T">The type of the event's content.</typeparam>
/// <param name="playerSave">The player's save.</param>
/// <param name="config">The event's configuration.</param>
/// <param name="canClaimSteps">False if the event itself completes its steps. Otherwise, the player claims them with points.</param>
public abstract class RecurringEventHandler<T>(PlayerSave playerSave, RecurringEventMainConfig config, bool canClaimSteps = true)
    : RecurringEventHandlerBase(playerSave, config, canClaimSteps)
    where T : RecurringEventContentBase
{
    public new T Content => (T)base.Content;

    protected override RecurringEventContentBase? ReadEventContent(string contentLabel) =>
        RecurringEventContentReader.LoadContent<T>(ID, contentLabel);
}
