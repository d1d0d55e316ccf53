/*
 * Registers the report on the answer of the attribution service, and one report for each player
 * segment. All segment reports listen to the same event type, so each needs a filter that picks
 * out its own segment.
 */
using RibbonRoom.AnalyticsEvents;

namespace RibbonRoom;

internal sealed class AttributionReports : AnalyticsReportGroup
{
    /// <summary>
    /// Longer error texts are cut to their first 99 characters; a text of exactly 99 stays whole.
    /// </summary>
    private const int MaxErrorLength = 99;

    public AttributionReports()
    {
        AddReport<AttributionDataReceived>("af_conversion_data")
            .SendWhenServiceIsReady()
            .SendEvenWithoutPlayer()
            .AddText("is_success", e => e.IsSuccess ? "1" : "0")
            .AddText("error", e => e.Error.Length > MaxErrorLength ? e.Error[..MaxErrorLength] : e.Error)
            .AddWholeNumber("duration", e => e.ResponseDurationMs)
            // "1" means that the request did not time out. This is always reported, because the game has no such timeout.
            .AddText("timer_timeout", _ => "1")
            .AddText("is_before_vesk_targeting", e => e.HasSavedAttribution ? "1" : "0")
            .AddNamedValuesFromEvent("text", e =>
                e.AttributionData.Select(entry => new AnalyticsController.ReportValue(entry.Key, entry.Value))
            );
        // Without the condition, one PlayerSegmentReached would be sent under each segment's name.
        // The loop variable is new in each round, so every lambda keeps its own segment. An event
        // whose SegmentName is not in the list is not reported here.
        foreach (string segment in AdAttributionController.PlayerSegmentNames)
            AddReport<PlayerSegmentReached>(segment)
                .SendOnlyIf(e => e.SegmentName == segment)
                .AddText("interval", e => $"{e.MaxHoursSinceFirstSession}")
                .AddText("is_first_session", e => e.IsFirstSessionAsText);
    }
}
