/*
 * Sends the analytics report "jackpot_enter" for a PrizeWheelSpun event, with the spin index,
 * counted from 0, as "sort".
 */
using RibbonRoom.AnalyticsEvents;

namespace RibbonRoom;

internal sealed class PrizeWheelReports : AnalyticsReportGroup
{
    public PrizeWheelReports() =>
        AddReport<PrizeWheelSpun>("jackpot_enter")
            .AddWholeNumber("sort", e => e.SpinIndex)
            .AddText("reward", e => e.RewardName)
            .AddPlayerLevelsAndCurrencies()
            .AddSeasonPassValues();
}
