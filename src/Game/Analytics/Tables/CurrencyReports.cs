using static RibbonRoom.AnalyticsEvents;

namespace RibbonRoom;

internal sealed class CurrencyReports : AnalyticsReportGroup
{
    public CurrencyReports()
    {
        AddReport<CoinsReceived>("coin_get")
            .TakePlayerFromEvent(e => e.PlayerSave)
            .AddText("trigger", e => e.Reason)
            .AddRealNumber("amount", e => e.Amount)
            .AddCommonPlayerValues()
            .AddSeasonValues();
        AddReport<CoinsSpent>("coin_spend")
            .TakePlayerFromEvent(e => e.PlayerSave)
            .AddText("trigger", e => e.Reason)
            .AddWholeNumber("amount", e => e.Amount)
            .AddCommonPlayerValues()
            .AddSeasonValues();
        AddReport<GemsReceived>("gem_get")
            .TakePlayerFromEvent(e => e.PlayerSave)
            .AddText("trigger", e => e.Reason)
            .AddRealNumber("amount", e => e.Amount)
            .AddCommonPlayerValues()
            .AddSeasonValues();
        AddReport<GemsSpent>("gem_spend")
            .TakePlayerFromEvent(e => e.PlayerSave)
            .AddText("trigger", e => EventTagOfShownBoard == "" ? e.Reason : $"{e.Reason}_{EventTagOfShownBoard}")
            .AddWholeNumber("amount", e => e.Amount)
            .AddCommonPlayerValues()
            .AddSeasonValues();
        AddReport<XpReceived>("xp_get")
            .TakePlayerFromEvent(e => e.PlayerSave)
            .AddText("trigger", e => e.Reason)
            .AddRealNumber("amount", e => e.Amount)
            .AddCommonPlayerValues()
            .AddSeasonValues();
        AddReport<MissingXpGranted>("missing_xp_fix")
            .TakePlayerFromEvent(e => e.PlayerSave)
            .AddWholeNumber("xp_added", e => e.GrantedXp)
            .AddCommonPlayerValues()
            .AddSeasonValues();

        AddReport<EnergyReceived>("energy_get")
            .TakePlayerFromEvent(e => e.PlayerSave)
            .SendOnlyIf(e => e.BoardWeekEntity is null)
            .AddText("trigger", e => e.Reason)
            .AddRealNumber("amount", e => e.Amount)
            .AddPlayerValues(PlayerReportValues.CommonValueNamesWithEnergyFirst)
            .AddSeasonValues();
        // The name of this report is misleading: it is sent whenever the energy counter is refreshed although the energy has not changed.
        AddReport<PlayerDataEvents.UpdateEnergyCounter>("energy_finished")
            .SendOnlyIf(e => e.EnergyChange == 0 && CurrentGame.ShownBoard is not null)
            .AddPlayerValues(PlayerReportValues.CommonValueNamesWithMetaLevelFirst)
            .AddText("energy_type", e => !e.IsEventEnergy ? "main_board"
                : EventTagOfShownBoard == "" ? "event_name_error"
                : EventTagOfShownBoard)
            .AddSeasonValues();

        AddReport<BoosterUsed>("booster_use")
            .TakePlayerFromEvent(e => e.PlayerSave)
            .AddWholeNumber("id", e => e.BoosterData?.ID ?? -1)
            .AddText("item", e => e.BoardItemData is { } item ? GetItemKeyInCurrentGeneration(item) : "")
            .AddCommonPlayerValues()
            .AddSeasonValues();
        AddReport<BoosterReceived>("booster_get")
            .AddWholeNumber("id", e => e.BoosterId)
            .AddWholeNumber("amount", e => e.Amount)
            .AddPlayerValues("coin_balance energy_balance gem_balance booster_balance item_task_max")
            .AddPlayerValues("level level_balance meta_level meta_task_max total_level_balance")
            .AddText("trigger", e => e.Reason)
            .AddSeasonValues();

        AddReport<RewardPlacedOnBoard>("reward_get")
            .TakePlayerFromEvent(e => e.PlayerSave)
            .AddText("item", e => GetItemKeyInCurrentGeneration(e.BoardItemData))
            .AddPlayerValues(PlayerReportValues.CommonValueNamesWithMetaLevelFirst)
            .AddSeasonValues();
        AddReport<RewardAddedToRewardsArea>("reward_spawn")
            .SendWhenServiceIsReady()
            .TakePlayerFromEvent(e => e.PlayerSave)
            .SendOnlyIf(e => e.BoardItemData is not null)
            .AddText("trigger", e => e.Reason)
            .AddText("item", e => GetItemKeyInCurrentGeneration(e.BoardItemData))
            .AddPlayerValues(PlayerReportValues.CommonValueNamesWithMetaLevelFirst)
            .AddWholeNumber("amount", e => e.Amount == 0 ? 1 : e.Amount)
            .AddSeasonValues();

        AddReport<CharacterEditClicked>("edit_click")
            .TakePlayerFromEvent(e => e.PlayerSave)
            .AddText("trigger", e => e.Reason)
            .AddPlayerValues("meta_level")
            .AddCommonPlayerValues()
            .AddSeasonValues();
        AddReport<SessionAndAdEvents.HomeButtonClicked>("home_click")
            .TakePlayerFromEvent(e => e.PlayerSave)
            .AddWholeNumber("active_meta_task", e => e.AvailableMakeoverTaskCount)
            .AddPlayerValues(PlayerReportValues.CommonValueNamesWithMetaLevelFirst)
            .AddSeasonValues();
    }
}
