using static RibbonRoom.ReportEvents;

namespace RibbonRoom;

/// <summary>Where the player came from, and the kinds of player that advertisers ask about.</summary>
internal sealed class AttributionReports : ReportTable
{
    private const int MaxErrorLength = 99;

    public AttributionReports()
    {
        AddReport<ConversionDataReceived>("af_conversion_data")
            .WaitForService()
            .AllowMissingPlayer()
            .AddText("is_success", e => e.IsSuccess ? "1" : "0")
            .AddText("error", e => e.Error.Length > MaxErrorLength ? e.Error[..MaxErrorLength] : e.Error)
            .AddWholeNumber("duration", e => e.ConversionSuccessTime)
            // "1" says that no time ran out, and none ever does.
            .AddText("timer_timeout", _ => "1")
            .AddText("is_before_vesk_targeting", e => e.IsTargeted ? "1" : "0")
            .AddValueList("text", e => e.ConversionData.Select(entry => new ReportController.EventParam(entry.Key, entry.Value)));
        foreach (string segment in AttributionController.SegmentNames)
            AddReport<PlayerSegmentReached>(segment)
                .SendOnlyIf(e => e.SegmentName == segment)
                .AddText("interval", e => $"{e.HoursSinceFirstSession}")
                .AddText("is_first_session", e => e.FirstSessionFlag);
    }
}
