/*
 * Builds the strings and events that analytics receives about the event, and supplies the texts
 * and times of its reminders. GetScrollableFeatureParams describes a gain by combining
 * GetStepProgress and GetSupStepInfo, which an event can override. For reminders,
 * IsNotificationAvailable tells whether the event may have any, and the same index then selects
 * the title, the text and the time.
 */
using System.Globalization;

namespace RibbonRoom;

// What analytics hears of the event, and the reminders while the game is closed.
public abstract partial class RecurringEventHandlerBase : INotificationHandler, IReportHandler
{
    private const long Hour = FeatureCalendarResolver.MsPerHour;

    public string GetReportName() => Content.CodeName;

    public virtual string GetMainRewardTrigger() => $"{Content.CodeName}_{Step}";

    public virtual string GetSupRewardTrigger(int supRewardNumber) => $"{Content.CodeName}_{Step}_{supRewardNumber}";

    public void SendFeatureCurrencyGetEvent(int progress, string trigger) =>
        EventBus<ReportEvent.FeatureCurrencyGet>.Raise(new(ID, progress, trigger));

    public virtual void ReportScrollableItem() =>
        EventBusRaiser.ReportElementShown(new(ReportEvent.ElementShownObjects.ScrollableKey, Content.CodeName));

    /// <summary>The points of a gain and where the player stands after it: code name, points, left over, missing, step, and the
    /// numbers of the smaller rewards.</summary>
    public virtual string GetScrollableFeatureParams(int point)
    {
        var (step, left) = GetStepProgress();
        // With 20 points left over in a step that needs 50, 30 are missing. If GetReward returns
        // null past the last step, the result is 0 - 20, and the next line flips its sign to
        // report 20.
        var missing = (GetReward(step)?.NeededPoint ?? 0) - left;
        var (first, second, third) = GetSupStepInfo();
        return string.Join("_", Content.CodeName, point, left, step > Rewards.Count ? -missing : missing, step, first, second, third);
    }

    /// <summary>
    /// Unless an event overrides this, its report ends in 0_0_0.
    /// </summary>
    public virtual (int, int, int) GetSupStepInfo() => default;

    public virtual (int Step, int Progress) GetStepProgress() => CalculateClaimableStepProgress();

    /// <summary>
    /// For a time-limited task, only the prefix remains if there is no player or no such task.
    /// </summary>
    public static string GetTaskClaimTriggerParameter(BoardTaskItem task) =>
        task.BoardTaskType switch
        {
            BoardTaskType.Short or BoardTaskType.Sweeper => $"dynamic_item_task_{task.TaskNo}",
            BoardTaskType.TimeLimited => "time_limited_task_" + CurrentGame.Player?.BoardTask.TimeLimitedTaskEntity?.GetEventIdInfo(),
            _ => $"item_task_{task.TaskNo}",
        };

    public void SendEventTaskRewardSpawnEvent(BoardTaskItem task, int setId, int points) =>
        EventBus<ReportEvent.RewardSpawn>.Raise(
            new(boardEntity, CurrentGame.ShownBoardData.GetExactItemData(setId, 1), GetTaskClaimTriggerParameter(task), points)
        );

    /// <summary>
    /// A completely finished record allows reminders only in BeforeTeaser, when the next turn is
    /// still ahead.
    /// </summary>
    public bool IsNotificationAvailable() =>
        _recurringEventEntity is { } record
        && (!record.IsFinishedCompletely || EventState == EventState.BeforeTeaser)
        && EventState is not (EventState.NonEligible or EventState.Finished)
        && _content != null;

    /// <summary>
    /// Must match the indexes 0 to 2 in GetDateScheduledSeconds, where a further one would get the
    /// time 0.
    /// </summary>
    public int GetNotificationCount() => 3;

    public string GetTitleKey(int index) => string.Create(CultureInfo.InvariantCulture, $"key_notif_title_{index}");

    public string GetDescKey(int index) => string.Create(CultureInfo.InvariantCulture, $"key_notif_desc_{index}");

    public string GetTitle(int index) => Text(GetTitleKey(index));

    public string GetDesc(int index) => Text(GetDescKey(index));

    public string GetTag() => Content.CodeName;

    public bool IsUseUTC() => false;

    /// <summary>As the turn begins, a day before its end, and some hours before, which the event's last text names.</summary>
    public long GetDateScheduledSeconds(int index)
    {
        // Delays all three reminders alike. For MiniBoardProgression, the last one comes at the
        // end + 2 - 4 hours, so two hours before the end instead of four.
        var offset = ID switch
        {
            FeatureIDs.PinataParty or FeatureIDs.DateNight or FeatureIDs.GalacticDream or FeatureIDs.HatTrick => Hour,
            FeatureIDs.MiniBoardProgression => 2 * Hour,
            _ => 0,
        };
        // The switch yields milliseconds, and the division after it turns whichever time was
        // chosen into seconds.
        return index switch
            {
                0 => Config.StartTime + offset,
                1 => Config.EndTime + offset - 24 * Hour,
                2 => Config.EndTime + offset - 4 * Hour,
                _ => 0,
            } / 1000;
    }
}
