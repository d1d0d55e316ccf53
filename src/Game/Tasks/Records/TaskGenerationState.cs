namespace RibbonRoom;

/// <summary>A task slot that rests before its next task comes.</summary>
public class BoardTaskSlotCooldown
{
    public BoardTaskDifficultyType Difficulty;
    public int SlotIndex;
    public long StartTime;
    public long EndTime;
    public float GemMin;
    public float GemMax;
}

/// <summary>The tasks that introduce a level's new item sets and are still to be shown.</summary>
public class IntroTaskBatch
{
    public int Level;
    public List<BoardTaskItem>? Tasks;
    public List<int>? UnlockedItemSets;
}

/// <summary>The player's ratings in one rating group.</summary>
public class GroupRatingData
{
    public int GroupId;
    public int XpRating;
    public int TaskRating;

    public GroupRatingData() { }

    public GroupRatingData(int groupId, int xpRating, int taskRating) => (GroupId, XpRating, TaskRating) = (groupId, xpRating, taskRating);
}

/// <summary>The figures of one finished level, as the rating service receives them.</summary>
public class PendingRatingUpdate
{
    public int CompletedLevel;
    public float AverageTaskGemValue;
    public long BoardTimeSpentMs;
    public int TaskCount;
    public long CompletedTimestamp;
}
