using static RibbonRoom.ReportEvent;

namespace RibbonRoom;

/// <summary>When players are asked for their opinion, and whether they like the game.</summary>
internal sealed class RatingReports : ReportTable
{
    public RatingReports()
    {
        Row<RateUsPrePopupShown>("rate_us_prepopup_shown").Whole("answer", e => e.Answer).Whole("task_no", e => e.TaskNo).Common().Season();
        Row<RateUsPopupShown>("rate_us_shown").Whole("task_no", e => e.TaskNo).Common().Season();
    }
}
