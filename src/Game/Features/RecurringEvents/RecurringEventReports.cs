using static RibbonRoom.ReportEvents;

namespace RibbonRoom;

/// <summary>Reports what the player opens in an event, and the results of races.</summary>
internal sealed class RecurringEventReports : ReportTable
{
    public RecurringEventReports()
    {
        AddReport<EventItemPicked>("feature_pick")
            .AddPlayerValues(PlayerReportValues.CommonFeatureValueNames)
            .AddText("scrollable_feature_params", e => GetReportedFeatureProgress(e.EventId))
            .AddText("pick_type", e => e.PickType.ToLowerInvariant())
            .AddText("pick_coordinates", e => e.PickCoordinates)
            .AddSeasonValues();
        AddReport<RaceSprintCompleted>("race_complete")
            .AddPlayerValues(PlayerReportValues.CommonFeatureValueNames)
            .AddWholeNumber("ranking", e => e.Rank)
            .AddWholeNumber("race_stage", e => e.SprintNumber)
            .AddText("scrollable_feature_params", e => GetReportedFeatureProgress(e.EventId))
            .AddSeasonValues();
    }
}
