namespace RibbonRoom;

/// <typeparam name="T">The type of the event's content.</typeparam>
public abstract class RecurringEventHandler<T>(PlayerSave playerSave, RecurringEventMainConfig config)
    : RecurringEventHandlerBase(playerSave, config)
    where T : RecurringEventContentBase
{
    public new T Content => (T)base.Content;

    protected override RecurringEventContentBase? ReadEventContent(string contentLabel) =>
        RecurringEventContentReader.LoadContent<T>(ID, contentLabel);
}
