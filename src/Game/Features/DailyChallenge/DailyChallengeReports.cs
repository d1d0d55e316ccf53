using static RibbonRoom.ReportEvent;

namespace RibbonRoom;

/// <summary>What the parties and their weeks ask for, and how far the player comes.</summary>
internal sealed class DailyChallengeReports : ReportTable
{
    public DailyChallengeReports()
    {
        Last(First(Row<DailyChallengeTaskShown>("daily_challenge_task_shown"), e => e.Goal), e => e.Goal);
        Last(First(Row<DailyChallengeTaskReady>("daily_challenge_task_ready"), e => e.Goal), e => e.Goal);
        Last(First(Row<DailyChallengeTaskDone>("daily_challenge_task_done"), e => e.Goal), e => e.Goal, e => e.WeekPoints);
        Last(First(Row<DailyChallengeTaskProgress>("daily_challenge_task_progress"), e => e.Goal).Whole("progress", e => e.Progress), e =>
            e.Goal
        );
    }

    /// <summary>In English, whatever the player reads. The words are those that the reports' readers know.</summary>
    public static string TaskText(FeatureTaskType type, int points) =>
        type switch
        {
            FeatureTaskType.CollectCoin => $"Collect {points}coin",
            FeatureTaskType.SpendEnergy => $"Spend {points}energy",
            FeatureTaskType.SpendGem => $"Spend {points}gem",
            FeatureTaskType.DezovItem => $"Dezov {points} Items",
            FeatureTaskType.CompleteTask => $"Complete {points} Tasks",
            FeatureTaskType.SpinJackpot => $"Spin Jackpot {points} Time(s)",
            FeatureTaskType.BuyBubble => $"Buy {points} Bubble(s)",
            FeatureTaskType.UseBooster => $"Use Booster {points} Time(s)",
            _ => "",
        };

    /// <summary>The first of each kind, without its amount.</summary>
    public static string RewardText(DailyChallengeRewardData? reward)
    {
        if (reward == null)
            return "";
        var chest = reward.RangeBasedItems.FirstOrDefault();
        return JsonConvert.SerializeObject(
            new[]
            {
                Item(reward.Items.FirstOrDefault(), inChest: false),
                Currency(reward.Collectables.FirstOrDefault(), inChest: false),
                Booster(reward.Boosters.FirstOrDefault(), inChest: false),
                Item(chest?.Items.FirstOrDefault(), inChest: true),
                Currency(chest?.Collectables.FirstOrDefault(), inChest: true),
                Booster(chest?.Boosters.FirstOrDefault(), inChest: true),
                reward.RewardBoxItems.FirstOrDefault() is { } box ? new ItemData($"{box.SetId}", $"{box.Level}") : null,
            }.OfType<ItemData>()
        );
    }

    private static ItemData? Item(ChallengeItemReward? item, bool inChest) =>
        item == null ? null : new($"{item.SetId}", $"{item.Level}", IsRangeBaseChest: inChest);

    private static ItemData? Currency(ChallengeCollectableReward? currency, bool inChest) =>
        currency == null ? null : new($"{currency.Id}", IsCollectable: true, IsRangeBaseChest: inChest);

    private static ItemData? Booster(ChallengeBoosterReward? booster, bool inChest) =>
        booster == null ? null : new($"{booster.Id}", IsBooster: true, IsRangeBaseChest: inChest);

    private static Report<T> First<T>(Report<T> row, Func<T, DailyChallengeGoal> goal)
        where T : struct, IEvent =>
        row.Player(PlayerReportValues.Balances)
            .Text("task_id", e => $"{NameOf(goal(e))}_{goal(e).NeededPoint}")
            .Text("task_text", e => TaskOf(goal(e)) is null ? "" : TaskText(goal(e).DailyTaskType, goal(e).NeededPoint))
            .Text("task_type", e => TypeOf(goal(e)))
            .Text("task_rewards", e => RewardText(RewardOf(goal(e))))
            .Text("daily_challenge_type", e => goal(e).Day?.Concept.CodeName)
            .Text("daily_challenge_date", _ => $"{DateUtils.ReturnCurrentDate():yyyyMMdd}");

    private static void Last<T>(Report<T> row, Func<T, DailyChallengeGoal> goal, Func<T, int?>? weekPoints = null)
        where T : struct, IEvent =>
        row.Text("wcc_amount", e => $"{TaskOf(goal(e))?.WeeklyPoint ?? 0}")
            .Whole("wcc_balance", e => weekPoints?.Invoke(e) ?? goal(e).Day?.Week?.Entity.Progress ?? 0);

    private static string NameOf(DailyChallengeGoal goal) =>
        goal.IsDailyBigReward ? "daily_total"
        : goal.IsDaily ? $"{goal.DailyTaskType}"
        : goal.WeeklyTaskType;

    private static string TypeOf(DailyChallengeGoal goal) =>
        !goal.IsDaily ? goal.WeeklyTaskType
        : goal.IsDailyBigReward ? "daily_total"
        : TaskOf(goal) is not { } task ? ""
        : task.IsExtraTask ? "daily_golden"
        : "daily";

    private static DailyChallengeTaskConfig? TaskOf(DailyChallengeGoal goal) =>
        goal.TaskID < 1 ? null : goal.Day?.Config.GetAllTasks().FirstOrDefault(task => task.TaskID == goal.TaskID);

    private static DailyChallengeRewardData? RewardOf(DailyChallengeGoal goal)
    {
        if (goal.Day is not { Week: { } week } day)
            return null;
        return goal.IsDailyBigReward ? day.Config.BigReward
            : goal.IsDaily ? TaskOf(goal)?.RewardData
            : week.Rewards[Math.Clamp(goal.WeekStepID, 1, week.Rewards.Count) - 1];
    }

    private sealed record ItemData(
        string SetID,
        string Level = "",
        bool IsCollectable = false,
        bool IsBooster = false,
        bool IsRangeBaseChest = false
    );
}
