/*
 * Registers two analytics reports in the constructor, one for a picked hat or tile and one for a
 * completed race sprint. Both look up the progress text through the event id that the raised event
 * carries.
 */
using RibbonRoom.AnalyticsEvents;

namespace RibbonRoom;

internal sealed class RecurringEventReports : AnalyticsReportGroup
{
    public RecurringEventReports()
    {
        // The pick type is lowercased independently of the device language.
        AddReport<HatOrTilePicked>("feature_pick")
            .AddPlayerValues(PlayerReportValues.FeatureReportValueNames)
            .AddText("scrollable_feature_params", e => GetFeatureProgressText(e.EventId))
            .AddText("pick_type", e => e.PickResult.ToLowerInvariant())
            .AddText("pick_coordinates", e => e.PickedCoordinatesText)
            .AddSeasonPassValues();
        AddReport<RaceSprintCompleted>("race_complete")
            .AddPlayerValues(PlayerReportValues.FeatureReportValueNames)
            .AddWholeNumber("ranking", e => e.Rank)
            .AddWholeNumber("race_stage", e => e.SprintNumber)
            .AddText("scrollable_feature_params", e => GetFeatureProgressText(e.EventId))
            .AddSeasonPassValues();
    }
}
