/*
 * Registers the endless_claim analytics report, which reads its own columns from an
 * EndlessTreasureStepClaimed event through the lambdas and adds player and season pass values to
 * them.
 */
using RibbonRoom.AnalyticsEvents;

namespace RibbonRoom;

internal sealed class EndlessTreasureReports : AnalyticsReportGroup
{
    public EndlessTreasureReports() =>
        AddReport<EndlessTreasureStepClaimed>("endless_claim")
            .AddWholeNumber("gift_rank", e => e.StepIndex)
            .AddWholeNumber("is_free", e => e.OneIfStepWasFree)
            .AddText("name", e => e.Reason)
            .AddPlayerValues(
                "level level_balance meta_task_max coin_balance gem_balance booster_balance item_task_max meta_level is_tester"
            )
            .AddSeasonPassValues();
}
