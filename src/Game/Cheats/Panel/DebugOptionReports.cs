using static RibbonRoom.AnalyticsEvents;

namespace RibbonRoom;

/// <summary>Reports the use of debug options, which tells testers from players.</summary>
internal sealed class DebugOptionReports : AnalyticsReportGroup
{
    public DebugOptionReports() =>
        AddReport<DebugOptionUsed>("dp_generic")
            .SendWhenServiceIsReady()
            .SendEvenWithoutPlayer()
            .AddText("category", e => e.Option.Attribute.Group)
            .AddText("name", e => e.Option.Name);
}
