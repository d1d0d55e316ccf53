/*
 * Defines the two reports on rating popups, each filled from its event when that is raised.
 */
using RibbonRoom.AnalyticsEvents;

namespace RibbonRoom;

internal sealed class GameRatingReports : AnalyticsReportGroup
{
    public GameRatingReports()
    {
        AddReport<DoYouLikeItPopupClosed>("rate_us_prepopup_shown")
            .AddWholeNumber("answer", e => e.SelectedAnswer)
            .AddWholeNumber("task_no", e => e.CompletedTaskCount)
            .AddPlayerLevelsAndCurrencies()
            .AddSeasonPassValues();
        // GameRatingHandler raises this event after each answer to the like question, yes or no.
        AddReport<RateUsPopupShown>("rate_us_shown")
            .AddWholeNumber("task_no", e => e.CompletedTaskCount)
            .AddPlayerLevelsAndCurrencies()
            .AddSeasonPassValues();
    }
}
