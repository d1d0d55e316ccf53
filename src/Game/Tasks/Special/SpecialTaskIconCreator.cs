/*
 * Offers the next chapter in two steps: OnLevelUp and OnSpecialTaskCompleted store in IsShowIcon
 * whether an icon is due, and CreateIconIfDue later adds it to the strip. CreateIconOnBoardStart
 * goes by the player's level instead of that flag. HasIcon stops CreateIconIfDue from adding a
 * second icon.
 */
namespace RibbonRoom;

/// <summary>Decides when the main board's strip offers the next special task.</summary>
public class SpecialTaskIconCreator(PlayerSave playerSave, BoardData boardData, TaskStripController strip)
{
    public const int MinPlayerLevelForSpecialTasks = 5;

    public bool HasIcon { get; private set; }

    private SpecialTaskEntity SpecialTaskEntity => playerSave.BoardTask.SpecialTaskEntity ??= new();

    private bool IsStoryCompleted => boardData.StoryData!.IsStoryCompleted(SpecialTaskEntity.ActiveTaskID);

    private bool IsSpecialTaskActive => playerSave.BoardTask.HasActiveTaskOfType(BoardTaskType.Special);

    public void CreateIconOnBoardStart()
    {
        if (!IsSpecialTaskActive && playerSave.User.Level >= MinPlayerLevelForSpecialTasks && !IsStoryCompleted)
            CreateIcon();
    }

    public void OnLevelUp(int newLevel)
    {
        // A flag already set is left alone. Reaching level 5 with a chapter left and none active
        // sets it; level 4 leaves it false.
        if (!SpecialTaskEntity.IsShowIcon && !IsSpecialTaskActive)
            SpecialTaskEntity.IsShowIcon = !IsStoryCompleted && newLevel >= MinPlayerLevelForSpecialTasks;
    }

    public void CreateIconIfDue()
    {
        if (IsStoryCompleted || HasIcon || !SpecialTaskEntity.IsShowIcon || IsSpecialTaskActive)
            return;
        CreateIcon();
        EventRaiser.ReportScreenElementShown(AnalyticsEvents.ScreenElement.SpecialTaskIcon);
    }

    public void OnSpecialTaskCompleted()
    {
        // ActiveTaskID must already be the next chapter's here, since IsStoryCompleted looks that
        // one up.
        HasIcon = false;
        SpecialTaskEntity.IsShowIcon = !IsStoryCompleted;
    }

    private void CreateIcon()
    {
        strip.Icons.AddSpecialTaskIcon(boardData.StoryData!.GetSpecialTaskData(SpecialTaskEntity.ActiveTaskID)!);
        HasIcon = true;
    }
}
