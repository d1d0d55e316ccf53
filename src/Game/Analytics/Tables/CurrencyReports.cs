/*
 * Registers the reports on coins, gems, XP, energy, boosters and rewards, plus two button clicks.
 * The constructor does the whole job: an AddReport call ties an event type to a report name, and
 * the chained calls add values and sending conditions. The lambdas run later, with an event in
 * hand, so the tag of the shown board is read at that time and not when the table is built.
 */
using RibbonRoom.AnalyticsEvents;

namespace RibbonRoom;

internal sealed class CurrencyReports : AnalyticsReportGroup
{
    public CurrencyReports()
    {
        // Received amounts are added as real numbers, here and for gems, XP and energy, while
        // spent coins and gems are added as whole numbers. The two sides of one currency therefore
        // differ in number type.
        AddReport<CoinsReceived>("coin_get")
            .AddText("trigger", e => e.Reason)
            .AddRealNumber("amount", e => e.Amount)
            .AddPlayerLevelsAndCurrencies()
            .AddSeasonPassValues();
        AddReport<CoinsSpent>("coin_spend")
            .AddText("trigger", e => e.Reason)
            .AddWholeNumber("amount", e => e.Amount)
            .AddPlayerLevelsAndCurrencies()
            .AddSeasonPassValues();
        AddReport<GemsReceived>("gem_get")
            .AddText("trigger", e => e.Reason)
            .AddRealNumber("amount", e => e.Amount)
            .AddPlayerLevelsAndCurrencies()
            .AddSeasonPassValues();
        // A timed event tag of the shown board is appended to the reason: reason "refill" with tag
        // "ev3" is reported as "refill_ev3". Otherwise the bare reason is used. Coin spending gets
        // no such suffix.
        AddReport<GemsSpent>("gem_spend")
            .AddText("trigger", e => TimedEventTagOfShownBoard == "" ? e.Reason : $"{e.Reason}_{TimedEventTagOfShownBoard}")
            .AddWholeNumber("amount", e => e.Amount)
            .AddPlayerLevelsAndCurrencies()
            .AddSeasonPassValues();
        AddReport<XpReceived>("xp_get")
            .AddText("trigger", e => e.Reason)
            .AddRealNumber("amount", e => e.Amount)
            .AddPlayerLevelsAndCurrencies()
            .AddSeasonPassValues();
        AddReport<XpRaisedToLevelMinimum>("missing_xp_fix")
            .AddWholeNumber("xp_added", e => e.GrantedXp)
            .AddPlayerLevelsAndCurrencies()
            .AddSeasonPassValues();

        // Events that carry a BoardWeekEntity are filtered out, so this report does not cover all
        // received energy.
        AddReport<EnergyReceived>("energy_get")
            .SendOnlyIf(e => e.BoardWeekEntity is null)
            .AddText("trigger", e => e.Reason)
            .AddRealNumber("amount", e => e.Amount)
            .AddPlayerValues(PlayerReportValues.LevelAndCurrencyValueNamesWithEnergyTwice)
            .AddSeasonPassValues();
        // The name of this report is misleading: it is sent whenever the energy counter is refreshed although the energy has not changed.
        AddReport<CurrencyCounterEvents.UpdateEnergyCounter>("energy_finished")
            .SendOnlyIf(e => e.EnergyChange == 0 && CurrentGame.ShownBoard is not null)
            .AddPlayerValues(PlayerReportValues.LevelAndCurrencyValueNamesWithMakeoverLevelFirst)
            .AddText("energy_type", e => !e.IsEventEnergy ? "main_board"
                : TimedEventTagOfShownBoard == "" ? "event_name_error"
                : TimedEventTagOfShownBoard)
            .AddSeasonPassValues();

        // An event without booster data reports id -1, and one without a board item reports an
        // empty item text.
        AddReport<BoosterUsed>("booster_use")
            .AddWholeNumber("id", e => e.BoosterData?.ID ?? -1)
            .AddText("item", e => e.BoardItemData is { } item ? GetItemKeyInCurrentChainVersion(item) : "")
            .AddPlayerLevelsAndCurrencies()
            .AddSeasonPassValues();
        AddReport<BoosterReceived>("booster_get")
            .AddWholeNumber("id", e => e.BoosterId)
            .AddWholeNumber("amount", e => e.Amount)
            .AddPlayerValues("coin_balance energy_balance gem_balance booster_balance item_task_max")
            .AddPlayerValues("level level_balance meta_level meta_task_max total_level_balance")
            .AddText("trigger", e => e.Reason)
            .AddSeasonPassValues();

        AddReport<RewardTakenFromRewardsArea>("reward_get")
            .AddText("item", e => GetItemKeyInCurrentChainVersion(e.BoardItemData))
            .AddPlayerValues(PlayerReportValues.LevelAndCurrencyValueNamesWithMakeoverLevelFirst)
            .AddSeasonPassValues();
        // The filter keeps events without an item away from the item lambda, which passes the item
        // on unchecked. An amount of 0 is reported as 1, while an amount of 3 stays 3.
        AddReport<RewardAddedToRewardsArea>("reward_spawn")
            .SendWhenServiceIsReady()
            .SendOnlyIf(e => e.BoardItemData is not null)
            .AddText("trigger", e => e.Reason)
            .AddText("item", e => GetItemKeyInCurrentChainVersion(e.BoardItemData))
            .AddPlayerValues(PlayerReportValues.LevelAndCurrencyValueNamesWithMakeoverLevelFirst)
            .AddWholeNumber("amount", e => e.Amount == 0 ? 1 : e.Amount)
            .AddSeasonPassValues();

        AddReport<CharacterEditButtonClicked>("edit_click")
            .AddText("trigger", e => e.ScreenName)
            .AddPlayerValues("meta_level")
            .AddPlayerLevelsAndCurrencies()
            .AddSeasonPassValues();
        AddReport<SessionAndAdEvents.HomeButtonClicked>("home_click")
            .AddWholeNumber("active_meta_task", e => e.AvailableMakeoverTaskCount)
            .AddPlayerValues(PlayerReportValues.LevelAndCurrencyValueNamesWithMakeoverLevelFirst)
            .AddSeasonPassValues();
    }
}
