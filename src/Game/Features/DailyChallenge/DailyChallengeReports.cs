/*
 * Defines four analytics reports for daily challenge goals, one for each event: shown, completed,
 * claimed and progressed. The constructor passes each report through two generic helpers, which
 * add the shared columns and take a selector that finds the goal in the event. The column
 * functions work out their values from that goal and from the live day and week handlers it points
 * to, so a value can reflect changes made before the column is read. Helpers below them turn a
 * goal into its name, type, task config and reward.
 */
using RibbonRoom.AnalyticsEvents;

namespace RibbonRoom;

internal sealed class DailyChallengeReports : AnalyticsReportGroup
{
    public DailyChallengeReports()
    {
        AddWeekPointColumns(AddPlayerAndGoalColumns(AddReport<DailyChallengeTaskShown>("daily_challenge_task_shown"), e => e.Goal), e =>
            e.Goal
        );
        // A completed task has reached its points but still waits for the player to claim it,
        // hence "ready". The claim is what is reported as "done".
        AddWeekPointColumns(AddPlayerAndGoalColumns(AddReport<DailyChallengeTaskCompleted>("daily_challenge_task_ready"), e => e.Goal), e =>
            e.Goal
        );
        // The day handler adds the task's points to the week before it raises this event, so the
        // saved progress is already too new. The event therefore brings the balance from before
        // the claim.
        AddWeekPointColumns(
            AddPlayerAndGoalColumns(AddReport<DailyChallengeRewardClaimed>("daily_challenge_task_done"), e => e.Goal),
            e => e.Goal,
            e => e.WeekPointsBeforeClaim
        );
        AddWeekPointColumns(
            AddPlayerAndGoalColumns(AddReport<DailyChallengeTaskProgressed>("daily_challenge_task_progress"), e => e.Goal)
                .AddWholeNumber("progress", e => e.ReachedPercentage),
            e => e.Goal
        );
    }

    /// <summary>Returns the text of a task, always in English.</summary>
    public static string GetEnglishTaskText(DailyChallengeTaskType type, int points) =>
        type switch
        {
            DailyChallengeTaskType.CollectCoin => $"Collect {points}coin",
            DailyChallengeTaskType.SpendEnergy => $"Spend {points}energy",
            DailyChallengeTaskType.SpendGem => $"Spend {points}gem",
            DailyChallengeTaskType.DezovItem => $"Dezov {points} Items",
            DailyChallengeTaskType.CompleteTask => $"Complete {points} Tasks",
            DailyChallengeTaskType.SpinJackpot => $"Spin Jackpot {points} Time(s)",
            DailyChallengeTaskType.BuyBubble => $"Buy {points} Bubble(s)",
            DailyChallengeTaskType.UseBooster => $"Use Booster {points} Time(s)",
            _ => "",
        };

    /// <summary>Returns the first reward of each kind, without its amount.</summary>
    public static string GetRewardText(DailyChallengeRewardData? reward)
    {
        if (reward == null)
            return "";
        var chest = reward.RangeBasedItems.FirstOrDefault();
        // The array has a fixed order and holds null for each kind that the reward lacks; OfType
        // drops those. A reward without entries gives "[]", while a missing reward gives an empty
        // text.
        return JsonConvert.SerializeObject(
            new[]
            {
                CreateReportedItemReward(reward.Items.FirstOrDefault(), isInChest: false),
                CreateReportedCurrencyReward(reward.Collectables.FirstOrDefault(), isInChest: false),
                CreateReportedBoosterReward(reward.Boosters.FirstOrDefault(), isInChest: false),
                CreateReportedItemReward(chest?.Items.FirstOrDefault(), isInChest: true),
                CreateReportedCurrencyReward(chest?.Collectables.FirstOrDefault(), isInChest: true),
                CreateReportedBoosterReward(chest?.Boosters.FirstOrDefault(), isInChest: true),
                reward.RewardBoxItems.FirstOrDefault() is { } box ? new ReportedReward($"{box.SetId}", $"{box.Level}") : null,
            }.OfType<ReportedReward>()
        );
    }

    private static ReportedReward? CreateReportedItemReward(DailyChallengeItemReward? item, bool isInChest) =>
        item == null ? null : new($"{item.SetId}", $"{item.Level}", IsRangeBaseChest: isInChest);

    private static ReportedReward? CreateReportedCurrencyReward(DailyChallengeCollectableReward? currency, bool isInChest) =>
        currency == null ? null : new($"{currency.Id}", IsCollectable: true, IsRangeBaseChest: isInChest);

    private static ReportedReward? CreateReportedBoosterReward(DailyChallengeBoosterReward? booster, bool isInChest) =>
        booster == null ? null : new($"{booster.Id}", IsBooster: true, IsRangeBaseChest: isInChest);

    /// <summary>
    /// A task to spend 50 energy gets the task_id "SpendEnergy_50". The text stays empty for goals
    /// without a task config, such as the big reward. The date is the current UTC date, not the day
    /// of the challenge, so the two can differ after midnight.
    /// </summary>
    private static AnalyticsReport<T> AddPlayerAndGoalColumns<T>(AnalyticsReport<T> row, Func<T, ReportedDailyChallengeGoal> getGoal)
        where T : struct, IBusEvent =>
        row.AddPlayerValues(PlayerReportValues.FeatureReportValueNames)
            .AddText("task_id", e => $"{GetGoalName(getGoal(e))}_{getGoal(e).RequiredPoints}")
            .AddText("task_text", e =>
                FindTaskConfig(getGoal(e)) is null ? "" : GetEnglishTaskText(getGoal(e).DailyTaskType, getGoal(e).RequiredPoints)
            )
            .AddText("task_type", e => GetGoalType(getGoal(e)))
            .AddText("task_rewards", e => GetRewardText(FindRewardIfGoalBelongsToWeek(getGoal(e))))
            .AddText("daily_challenge_type", e => getGoal(e).Day?.Content.CodeName)
            .AddText("daily_challenge_date", _ => $"{DateUtils.GetUtcNow():yyyyMMdd}");

    /// <summary>
    /// The balance comes from getWeekPoints if it gives a value, then from the saved week, then 0.
    /// The amount is 0 for goals that have no task config.
    /// </summary>
    private static void AddWeekPointColumns<T>(
        AnalyticsReport<T> row,
        Func<T, ReportedDailyChallengeGoal> getGoal,
        Func<T, int?>? getWeekPoints = null
    )
        where T : struct, IBusEvent =>
        row.AddText("wcc_amount", e => $"{FindTaskConfig(getGoal(e))?.WeeklyPoint ?? 0}")
            .AddWholeNumber("wcc_balance", e => getWeekPoints?.Invoke(e) ?? getGoal(e).Day?.WeekHandler?.SavedWeek.Progress ?? 0);

    /// <summary>
    /// The big reward must be tested first, because IsGoalOfDay is true by default and is also true
    /// for that goal.
    /// </summary>
    private static string GetGoalName(ReportedDailyChallengeGoal goal) =>
        goal.IsForBigRewardOfDay ? "daily_total"
        : goal.IsGoalOfDay ? $"{goal.DailyTaskType}"
        : goal.WeeklyTaskType;

    private static string GetGoalType(ReportedDailyChallengeGoal goal)
    {
        if (!goal.IsGoalOfDay)
            return goal.WeeklyTaskType;
        // Must come before the task lookup: the big reward has no task id, so the lookup would
        // find nothing and give an empty type.
        if (goal.IsForBigRewardOfDay)
            return "daily_total";
        var task = FindTaskConfig(goal);
        if (task == null)
            return "";
        return task.IsExtraTask ? "daily_golden" : "daily";
    }

    /// <summary>
    /// Ids below 1 mean that the goal is not a task; 0 is the default. The result is also null if
    /// the goal has no day or the config lacks the id.
    /// </summary>
    private static DailyChallengeTaskConfig? FindTaskConfig(ReportedDailyChallengeGoal goal) =>
        goal.TaskID < 1 ? null : goal.Day?.DayConfig.GetAllTasks().FirstOrDefault(task => task.TaskID == goal.TaskID);

    /// <summary>
    /// Without a week handler the result is null for goals of the day too, which leaves
    /// task_rewards empty.
    /// </summary>
    private static DailyChallengeRewardData? FindRewardIfGoalBelongsToWeek(ReportedDailyChallengeGoal goal)
    {
        var week = goal.Day?.WeekHandler;
        if (week == null)
            return null;
        if (goal.IsForBigRewardOfDay)
            return goal.Day!.DayConfig.BigReward;
        if (goal.IsGoalOfDay)
            return FindTaskConfig(goal)?.RewardData;
        // Reward numbers start at 1 and list indexes at 0. With three rewards, 0 becomes 1 and
        // reads index 0, and 5 becomes 3 and reads index 2. The list must not be empty, or Clamp
        // throws because its maximum is below its minimum.
        var stepNumber = Math.Clamp(goal.WeekRewardId, 1, week.Rewards.Count);
        return week.Rewards[stepNumber - 1];
    }

    /// <summary>
    /// The property names become the keys of the JSON text, so renaming one changes the reported
    /// data.
    /// </summary>
    private sealed record ReportedReward(
        string SetID,
        string Level = "",
        bool IsCollectable = false,
        bool IsBooster = false,
        bool IsRangeBaseChest = false
    );
}
