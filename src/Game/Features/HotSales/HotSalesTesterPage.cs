namespace RibbonRoom;

/// <summary>Shows how the items on sale were picked, with the result at the top.</summary>
public sealed class HotSalesTesterPage : TesterLogPage
{
    protected override IEnumerable<TesterLogEntry> LogEntries =>
        HotSalesTesterLog
            .Instance.GetLogEntries()
            .DefaultIfEmpty(
                new("This shelf was chosen in an earlier run", "Press Refresh in the debug panel to see how a new one comes about.")
            )
            .Reverse();
}
