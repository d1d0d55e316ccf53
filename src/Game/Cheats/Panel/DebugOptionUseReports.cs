using RibbonRoom.AnalyticsEvents;

namespace RibbonRoom;

/// <summary>Reports each use of a debug option, so that testers can be distinguished from players.</summary>
internal sealed class DebugOptionUseReports : AnalyticsReportGroup
{
    public DebugOptionUseReports() =>
        AddReport<DebugOptionUsed>("dp_generic")
            .SendWhenServiceIsReady()
            .SendEvenWithoutPlayer()
            .AddText("category", e => e.Option.Attribute.Group)
            .AddText("name", e => e.Option.Name);
}
