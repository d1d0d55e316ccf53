namespace RibbonRoom;

/// <summary>The cooldown of a task slot: the time in which the slot stays empty before it gets its next task.</summary>
public class TaskSlotCooldown
{
    public TaskDifficulty Difficulty;
    public int SlotIndex;

    [SavedTime(SavedTimeKind.Timer)]
    public long StartTime;

    [SavedTime(SavedTimeKind.Timer)]
    public long EndTime;
    public float GemMin;
    public float GemMax;
}

/// <summary>The remaining tasks that introduce the new item sets of a level.</summary>
public class IntroTaskBatch
{
    public int Level;
    public List<CustomerTask>? Tasks;
    public List<int>? UnlockedItemSets;
}

/// <summary>The player's skill ratings in one rating group. The task config determines the group.</summary>
public class SkillRatingGroup
{
    public int GroupId;
    public int XpRating;
    public int TaskRating;

    public SkillRatingGroup() { }

    public SkillRatingGroup(int groupId, int xpRating, int taskRating) => (GroupId, XpRating, TaskRating) = (groupId, xpRating, taskRating);
}

/// <summary>The statistics of a completed level for the rating service.</summary>
public class LevelTaskStatistics
{
    public int CompletedLevel;
    public float AverageTaskGemValue;
    public long BoardTimeSpentMs;
    public int TaskCount;

    [SavedTime(SavedTimeKind.Date)]
    public long CompletedTimestamp;
}
