namespace RibbonRoom;

public static class PackageContentsExtensions
{
    /// <summary>Returns the event that the package's event currency belongs to, even between two event runs.</summary>
    public static RecurringEventHandlerBase? FindRecurringEvent(this PackageContents contents) =>
        CurrentGame.Features?.FindRecurringEvent<RecurringEventHandlerBase>(contents.EventID);
}
