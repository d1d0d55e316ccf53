using static RibbonRoom.ReportEvent;

namespace RibbonRoom;

/// <summary>Where the player came from, and the kinds of player that advertisers ask about.</summary>
internal sealed class AttributionReports : ReportTable
{
    private const int LongestError = 99;

    public AttributionReports()
    {
        Row<ConversionDataEvent>("af_conversion_data")
            .Waits()
            .OfNobody()
            .Text("is_success", e => e.IsSuccess ? "1" : "0")
            .Text("error", e => e.Error.Length > LongestError ? e.Error[..LongestError] : e.Error)
            .Whole("duration", e => e.ConversionSuccessTime)
            // "1" says that no time ran out, and none ever does.
            .Text("timer_timeout", _ => "1")
            .Text("is_before_vesk_targeting", e => e.IsTargeted ? "1" : "0")
            .Each("text", e => e.ConversionData.Select(entry => new ReportController.EventParam(entry.Key, entry.Value)));
        foreach (string segment in AttributionController.SegmentNames)
            Row<SegmentEvent>(segment)
                .If(e => e.EventName == segment)
                .Text("interval", e => $"{e.Interval}")
                .Text("is_first_session", e => e.IsFirstSession);
    }
}
