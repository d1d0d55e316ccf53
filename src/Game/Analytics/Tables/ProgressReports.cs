/*
 * Registers the reports on completed levels, makeover tasks, tutorials, notification clicks and
 * avatars. The constructor ties event types to report names, and AddTutorialReport builds the two
 * tutorial reports that share one event type. Both level reports also act after sending:
 * level_complete resets the player's currency totals, and level_complete_dynamic writes a log
 * line.
 */
using RibbonRoom.AnalyticsEvents;

namespace RibbonRoom;

internal sealed class ProgressReports : AnalyticsReportGroup
{
    public ProgressReports()
    {
        // The four level_gem and level_coin values are running totals read from the current
        // player, so a player must exist here. The reset belongs after sending: done earlier, it
        // would wipe the totals before they are read, and without it the amounts of level 7 would
        // also count in the report of level 8.
        AddReport<PlayerLevelCompleted>("level_complete")
            .AddPlayerLevelsAndCurrencies()
            .AddWholeNumber("duration", e => (long)e.LevelAnalyticsEntity.TotalDuration)
            .AddWholeNumber("total_energy_spent", e => e.LevelAnalyticsEntity.TotalEnergySpent)
            .AddWholeNumber("session_count", e => e.LevelAnalyticsEntity.SessionCount)
            .AddWholeNumber("level_gem_spend", _ => CurrentGame.Player!.LevelGemSpend)
            .AddWholeNumber("level_gem_get", _ => CurrentGame.Player!.LevelGemGet)
            .AddWholeNumber("level_coin_spend", _ => CurrentGame.Player!.LevelCoinSpend)
            .AddWholeNumber("level_coin_get", _ => CurrentGame.Player!.LevelCoinGet)
            .AddSeasonPassValues()
            .CallAfterSending(_ => CurrentGame.Player!.ResetCurrencyTotalsOfPlayerLevel());
        // This report may go out without a player, so its values all come from the event and none
        // from CurrentGame.
        AddReport<LevelWithGeneratedTasksCompleted>("level_complete_dynamic")
            .SendEvenWithoutPlayer()
            .AddText("id", e => e.PlayerLevelText)
            .AddWholeNumber("level", e => e.PlayerLevel)
            .AddWholeNumber("level_xp", e => e.RequiredXp)
            .AddWholeNumber("task_version", e => e.TaskSlotChecksum)
            .AddRealNumber("duration", e => e.DurationSeconds)
            .AddRealNumber("gem_average", e => e.AverageTaskGemValue)
            .AddWholeNumber("xp_tier", e => e.SkillRatingTierForLevelXp)
            .AddWholeNumber("task_tier", e => e.SkillRatingTierForTasks)
            .AddWholeNumber("xp_rating", e => e.SkillRatingForLevelXp)
            .AddWholeNumber("task_rating", e => e.SkillRatingForTasks)
            .AddWholeNumber("current_level_k_value", e => e.SkillRatingChangeFactorOfCompletedLevel)
            .AddWholeNumber("next_level_k_value", e => e.SkillRatingChangeFactorOfNextLevel)
            .CallAfterSending(e =>
                LogManager.Log(
                    $"[TASK_ANALYTICS] LevelCompleteDynamic: Id={e.PlayerLevelText}, Level={e.PlayerLevel}, TaskVersion={e.TaskSlotChecksum}, "
                        + $"XpRating={e.SkillRatingForLevelXp}, TaskRating={e.SkillRatingForTasks}, CurrentK={e.SkillRatingChangeFactorOfCompletedLevel}, NextK={e.SkillRatingChangeFactorOfNextLevel}"
                )
            );
        // A TimedEventId above 0 marks a task of a timed event: id 12 gives se_meta_level 1, id 0
        // gives 0.
        AddReport<MakeoverTaskCompleted>("meta_task_done")
            .AddBoolAsZeroOrOne("se_meta_level", e => e.TimedEventId > 0)
            .AddWholeNumber("se_event_id", e => e.TimedEventId)
            .AddWholeNumber("task_no", e => e.TaskNumber)
            .AddText("selection", e => e.SelectedOption)
            .AddPlayerLevelsAndCurrencies()
            .AddBoolAsZeroOrOne("is_rewarded", e => e.IsAdShown)
            .AddText("trigger", e => e.PaymentScreenName)
            .AddSeasonPassValues();

        AddTutorialReport("tutorial_started", isActive: true);
        AddTutorialReport("tutorial_finished", isActive: false);
        // The tester flag is read from PlayerReportValues because no player is required. A click
        // without reminder data, or with reminder data that has no name, is reported as "Unknown".
        AddReport<NotificationClicked>("notification_click")
            .SendWhenServiceIsReady()
            .SendEvenWithoutPlayer()
            .AddWholeNumber("is_tester", _ => PlayerReportValues.IsTesterAsNumber)
            .AddText("name", e => e.ReminderData?.Name ?? "Unknown");

        // Both avatar reports share this space-separated list, so a name changed here changes in
        // both.
        const string profileValueNames = "level meta_level meta_task_max coin_balance gem_balance booster_balance energy_balance is_tester";
        AddReport<AvatarChanged>("pfp_change").AddPlayerValues(profileValueNames).AddText("pfp_pick", e => e.SelectedCharacterID);
        AddReport<AvatarUnlocked>("char_update_pfp_update").AddPlayerValues(profileValueNames).AddText("meta_char_id", e => e.CharacterID);
    }

    /// <summary>
    /// Registers one half of a pair. Each half compares IsTutorialActive with its own isActive, so
    /// an event passes exactly one of the two filters: true gives tutorial_started only, false
    /// gives tutorial_finished only.
    /// </summary>
    private void AddTutorialReport(string name, bool isActive) =>
        AddReport<TutorialStartedOrFinished>(name)
            .SendOnlyIf(e => e.IsTutorialActive == isActive)
            .AddText("trigger", e => e.Reason)
            .AddPlayerValues("level item_task_max is_tester")
            .AddText("feature_name", e => e.FeatureName);
}
