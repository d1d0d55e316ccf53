/*
 * Identifies a completed task by Level and TaskNo together, and keeps the current option apart
 * from the one chosen first.
 */
namespace RibbonRoom;

/// <summary>A saved makeover task and its selected option.</summary>
public class CompletedMakeoverTaskEntity
{
    public int TaskNo;
    public int Level;
    public int SelectedOptionIndex;
    public int FirstSelectedOptionIndex;
    public bool IsOptional;
    public bool FirstSelectedOptionSet;
    public bool IsAdShown;

    public CompletedMakeoverTaskEntity() { }

    public CompletedMakeoverTaskEntity(MakeoverTask task, int selectedOptionIndex)
    {
        TaskNo = task.TaskNo;
        Level = task.Level;
        SelectedOptionIndex = selectedOptionIndex;
    }

    public CompletedMakeoverTaskEntity(MakeoverTask task, int selectedOptionIndex, int firstSelectedOptionIndex, bool isOptional)
        : this(task, selectedOptionIndex)
    {
        FirstSelectedOptionIndex = firstSelectedOptionIndex;
        IsOptional = isOptional;
        // Tells a first choice of option 0 from the default 0 that FirstSelectedOptionIndex keeps
        // when the shorter constructor is used.
        FirstSelectedOptionSet = true;
    }
}
