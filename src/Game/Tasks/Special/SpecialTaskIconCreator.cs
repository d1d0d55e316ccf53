namespace RibbonRoom;

/// <summary>Decides when the main board's strip offers the next special task.</summary>
public class SpecialTaskIconCreator(BoardEntity boardEntity, BoardData boardData, TaskStripController strip)
{
    public const int MinPlayerLevel = 5;

    public bool HasIcon { get; private set; }

    private SpecialTaskEntity StoryState => boardEntity.BoardTask.SpecialTaskEntity ??= new();

    private bool IsStoryCompleted => boardData.StoryData!.IsStoryCompleted(StoryState.ActiveTaskID);

    private bool IsSpecialTaskActive => boardEntity.BoardTask.HasActiveTask(BoardTaskType.Special);

    public void CreateIconOnBoardStart()
    {
        if (!IsSpecialTaskActive && boardEntity.User.Level >= MinPlayerLevel && !IsStoryCompleted)
            CreateIcon();
    }

    public void OnLevelUp(int newLevel)
    {
        if (!StoryState.IsShowIcon && !IsSpecialTaskActive)
            StoryState.IsShowIcon = !IsStoryCompleted && newLevel >= MinPlayerLevel;
    }

    public void CreateIconIfDue()
    {
        if (IsStoryCompleted || HasIcon || !StoryState.IsShowIcon || IsSpecialTaskActive)
            return;
        CreateIcon();
        EventBusRaiser.ReportElementShown(ReportEvents.ScreenElement.SpecialTaskIcon);
    }

    public void OnSpecialTaskDone()
    {
        HasIcon = false;
        StoryState.IsShowIcon = !IsStoryCompleted;
    }

    private void CreateIcon()
    {
        strip.AddSpecialTaskIcon(boardData.StoryData!.GetSpecialTaskData(StoryState.ActiveTaskID)!);
        HasIcon = true;
    }
}
