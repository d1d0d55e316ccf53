using static RibbonRoom.ReportEvents;

namespace RibbonRoom;

/// <summary>What testers use: their play is no player's.</summary>
internal sealed class CheatReports : ReportTable
{
    public CheatReports() =>
        AddReport<DebugOptionUsed>("dp_generic")
            .WaitForService()
            .AllowMissingPlayer()
            .AddText("category", e => e.Option.Attribute.Group)
            .AddText("name", e => e.Option.Name);
}
