using static RibbonRoom.ReportEvent;

namespace RibbonRoom;

/// <summary>What testers use: their play is no player's.</summary>
internal sealed class CheatReports : ReportTable
{
    public CheatReports() =>
        Row<DebugOptionUsed>("dp_generic").Waits().OfNobody().Text("category", e => e.Option.Mark.Group).Text("name", e => e.Option.Name);
}
