using static RibbonRoom.ReportEvent;

namespace RibbonRoom;

/// <summary>How far the player comes.</summary>
internal sealed class ProgressReports : ReportTable
{
    public ProgressReports()
    {
        Row<DefaultBoardLevelComplete>("level_complete")
            .Common()
            .Whole("duration", e => (long)e.LevelAnalyticsEntity.TotalDuration)
            .Whole("total_energy_spent", e => e.LevelAnalyticsEntity.TotalEnergySpent)
            .Whole("session_count", e => e.LevelAnalyticsEntity.SessionCount)
            .Whole("level_gem_spend", _ => CurrentGame.Player!.LevelGemSpend)
            .Whole("level_gem_get", _ => CurrentGame.Player!.LevelGemGet)
            .Whole("level_coin_spend", _ => CurrentGame.Player!.LevelCoinSpend)
            .Whole("level_coin_get", _ => CurrentGame.Player!.LevelCoinGet)
            .Season()
            .Then(_ => CurrentGame.Player!.ResetLevelGainAndSpends());
        Row<LevelCompleteDynamic>("level_complete_dynamic")
            .OfNobody()
            .Text("id", e => e.Id)
            .Whole("level", e => e.Level)
            .Whole("level_xp", e => e.LevelXp)
            .Whole("task_version", e => e.TaskVersion)
            .Real("duration", e => e.Duration)
            .Real("gem_average", e => e.GemAverage)
            .Whole("xp_tier", e => e.XpTier)
            .Whole("task_tier", e => e.TaskTier)
            .Whole("xp_rating", e => e.XpRating)
            .Whole("task_rating", e => e.TaskRating)
            .Whole("current_level_k_value", e => e.CurrentLevelKValue)
            .Whole("next_level_k_value", e => e.NextLevelKValue)
            .Then(e =>
                LogManager.Log(
                    $"[TASK_ANALYTICS] LevelCompleteDynamic: Id={e.Id}, Level={e.Level}, TaskVersion={e.TaskVersion}, "
                        + $"XpRating={e.XpRating}, TaskRating={e.TaskRating}, CurrentK={e.CurrentLevelKValue}, NextK={e.NextLevelKValue}"
                )
            );
        Row<MetaTaskCompletion>("meta_task_done")
            .Flag("se_meta_level", e => e.EventIndex > 0)
            .Whole("se_event_id", e => e.EventIndex)
            .Whole("task_no", e => e.TaskNo)
            .Text("selection", e => e.Selection)
            .Common()
            .Flag("is_rewarded", e => e.IsAdShown)
            .Text("trigger", e => e.Trigger)
            .Season();

        Lesson("tutorial_started", isActive: true);
        Lesson("tutorial_finished", isActive: false);
        Row<NotificationClick>("notification_click")
            .Waits()
            .OfNobody()
            .Whole("is_tester", _ => PlayerReportValues.IsTester)
            .Text("name", e => e.IntentData?.Name ?? "Unknown");

        const string portrait = "level meta_level meta_task_max coin_balance gem_balance booster_balance energy_balance is_tester";
        Row<ProfilePictureChange>("pfp_change").Player(portrait).Text("pfp_pick", e => e.SelectedCharacterID);
        Row<ProfilePictureIconUpdate>("char_update_pfp_update").Player(portrait).Text("meta_char_id", e => e.UpdatedCharacterID);
    }

    private void Lesson(string name, bool isActive) =>
        Row<TutorialStatusChange>(name)
            .Of(e => e.BoardEntity)
            .If(e => e.TutorialActive == isActive)
            .Text("trigger", e => e.Trigger)
            .Player("level item_task_max is_tester")
            .Text("feature_name", e => e.FeatureName);
}
