using static RibbonRoom.ReportEvent;

namespace RibbonRoom;

/// <summary>What the player opens in an event, and how her races end.</summary>
internal sealed class RecurringEventReports : ReportTable
{
    public RecurringEventReports()
    {
        Row<RecurringEventFeaturePick>("feature_pick")
            .Player(PlayerReportValues.Balances)
            .Text("scrollable_feature_params", e => FeatureParams(e.ID))
            .Text("pick_type", e => e.PickType.ToLowerInvariant())
            .Text("pick_coordinates", e => e.PickCoordinates)
            .Season();
        Row<RecurringEventRaceComplete>("race_complete")
            .Player(PlayerReportValues.Balances)
            .Whole("ranking", e => e.Rank)
            .Whole("race_stage", e => e.SprintNumber)
            .Text("scrollable_feature_params", e => FeatureParams(e.ID))
            .Season();
    }
}
