using static RibbonRoom.AnalyticsEvents;

namespace RibbonRoom;

internal sealed class ProgressReports : AnalyticsReportGroup
{
    public ProgressReports()
    {
        AddReport<PlayerLevelCompleted>("level_complete")
            .AddCommonPlayerValues()
            .AddWholeNumber("duration", e => (long)e.LevelAnalyticsEntity.TotalDuration)
            .AddWholeNumber("total_energy_spent", e => e.LevelAnalyticsEntity.TotalEnergySpent)
            .AddWholeNumber("session_count", e => e.LevelAnalyticsEntity.SessionCount)
            .AddWholeNumber("level_gem_spend", _ => CurrentGame.Player!.LevelGemSpend)
            .AddWholeNumber("level_gem_get", _ => CurrentGame.Player!.LevelGemGet)
            .AddWholeNumber("level_coin_spend", _ => CurrentGame.Player!.LevelCoinSpend)
            .AddWholeNumber("level_coin_get", _ => CurrentGame.Player!.LevelCoinGet)
            .AddSeasonValues()
            .CallAfterSending(_ => CurrentGame.Player!.ResetCurrencyTotalsOfLevel());
        AddReport<LevelWithGeneratedTasksCompleted>("level_complete_dynamic")
            .AllowMissingPlayer()
            .AddText("id", e => e.Id)
            .AddWholeNumber("level", e => e.Level)
            .AddWholeNumber("level_xp", e => e.LevelXp)
            .AddWholeNumber("task_version", e => e.TaskVersion)
            .AddRealNumber("duration", e => e.DurationSeconds)
            .AddRealNumber("gem_average", e => e.AverageTaskGemValue)
            .AddWholeNumber("xp_tier", e => e.XpTier)
            .AddWholeNumber("task_tier", e => e.TaskTier)
            .AddWholeNumber("xp_rating", e => e.XpRating)
            .AddWholeNumber("task_rating", e => e.TaskRating)
            .AddWholeNumber("current_level_k_value", e => e.CurrentLevelKFactor)
            .AddWholeNumber("next_level_k_value", e => e.NextLevelKFactor)
            .CallAfterSending(e =>
                LogManager.Log(
                    $"[TASK_ANALYTICS] LevelCompleteDynamic: Id={e.Id}, Level={e.Level}, TaskVersion={e.TaskVersion}, "
                        + $"XpRating={e.XpRating}, TaskRating={e.TaskRating}, CurrentK={e.CurrentLevelKFactor}, NextK={e.NextLevelKFactor}"
                )
            );
        AddReport<MakeoverTaskCompleted>("meta_task_done")
            .AddZeroOrOne("se_meta_level", e => e.EventIndex > 0)
            .AddWholeNumber("se_event_id", e => e.EventIndex)
            .AddWholeNumber("task_no", e => e.TaskNo)
            .AddText("selection", e => e.SelectedOption)
            .AddCommonPlayerValues()
            .AddZeroOrOne("is_rewarded", e => e.IsAdShown)
            .AddText("trigger", e => e.Reason)
            .AddSeasonValues();

        AddTutorialReport("tutorial_started", isActive: true);
        AddTutorialReport("tutorial_finished", isActive: false);
        AddReport<NotificationClicked>("notification_click")
            .SendWhenServiceIsReady()
            .AllowMissingPlayer()
            .AddWholeNumber("is_tester", _ => PlayerReportValues.TesterFlag)
            .AddText("name", e => e.ReminderData?.Name ?? "Unknown");

        const string profileValueNames = "level meta_level meta_task_max coin_balance gem_balance booster_balance energy_balance is_tester";
        AddReport<AvatarChanged>("pfp_change").AddPlayerValues(profileValueNames).AddText("pfp_pick", e => e.SelectedCharacterID);
        AddReport<AvatarUnlocked>("char_update_pfp_update").AddPlayerValues(profileValueNames).AddText("meta_char_id", e => e.CharacterID);
    }

    private void AddTutorialReport(string name, bool isActive) =>
        AddReport<TutorialStartedOrFinished>(name)
            .TakePlayerFromEvent(e => e.PlayerSave)
            .SendOnlyIf(e => e.IsTutorialActive == isActive)
            .AddText("trigger", e => e.Reason)
            .AddPlayerValues("level item_task_max is_tester")
            .AddText("feature_name", e => e.FeatureName);
}
