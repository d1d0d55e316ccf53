namespace RibbonRoom;

public static class PackageContentsExtensions
{
    /// <summary>Returns the event that the package's event currency belongs to, even if the event is not initialized yet.</summary>
    public static RecurringEventHandlerBase? FindRecurringEvent(this PackageContents contents) =>
        CurrentGame.Features?.GetHandlerEvenIfUninitialized<RecurringEventHandlerBase>(contents.EventID);
}
