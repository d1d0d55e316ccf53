namespace RibbonRoom;

/// <summary>Decides when the main board's strip offers the next story chapter.</summary>
public class SpecialTaskIconCreator(BoardEntity boardEntity, BoardData boardData, BoardScrollableAreaController strip)
{
    public const int SpecialTaskStartLevel = 5;

    public bool IsPresent { get; private set; }

    private SpecialTaskEntity Story => boardEntity.BoardTask.SpecialTaskEntity ??= new();

    private bool IsMaxedOut => boardData.StoryData!.IsSpecialTaskMaxOut(Story.ActiveTaskID);

    private bool IsChapterActive => boardEntity.BoardTask.HasActiveTask(BoardTaskType.Special);

    public void InitCreation()
    {
        if (!IsChapterActive && boardEntity.User.Level >= SpecialTaskStartLevel && !IsMaxedOut)
            CreateIcon();
    }

    public void ProcessLevelUp(int newLevel)
    {
        if (!Story.IsShowIcon && !IsChapterActive)
            Story.IsShowIcon = !IsMaxedOut && newLevel >= SpecialTaskStartLevel;
    }

    public void ProcessSpecialTaskIconCreation()
    {
        if (IsMaxedOut || IsPresent || !Story.IsShowIcon || IsChapterActive)
            return;
        CreateIcon();
        EventBusRaiser.ReportElementShown(ReportEvent.ElementShownObjects.SpecialTaskIcon);
    }

    public void ProcessSpecialTaskDone()
    {
        IsPresent = false;
        Story.IsShowIcon = !IsMaxedOut;
    }

    private void CreateIcon()
    {
        strip.AddStoryIcon(boardData.StoryData!.GetSpecialTaskData(Story.ActiveTaskID)!);
        IsPresent = true;
    }
}
