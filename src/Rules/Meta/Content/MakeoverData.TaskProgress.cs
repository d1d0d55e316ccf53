namespace RibbonRoom;

// Finds the open tasks of the current character, and moves on to the next character after the last task.
public partial class MakeoverData
{
    /// <summary>
    /// Returns the open tasks of the first stage that is not completed. Each task is looked up in the save, because the task table may
    /// change in the middle of a makeover.
    /// </summary>
    public List<MakeoverTask> GetActiveTasks(MetaEntity metaEntity)
    {
        var openTasks = GetTasksOfCharacter(metaEntity.MetaLevel).FindAll(task => metaEntity.FindCompletedTask(task) == null);
        var stage = openTasks.Select(task => task.Precondition).DefaultIfEmpty().Min();
        return openTasks.FindAll(task => task.Precondition == stage);
    }

    public bool CanAffordTask(PlayerSave player) => GetActiveTasks(player.Meta).Exists(task => task.CoinAmount <= player.User.Coin);

    public MakeoverTask? FindNextTaskOrElseFinalTask(MetaEntity metaEntity) =>
        GetActiveTasks(metaEntity).MinBy(task => task.TaskNo) ?? GetTasksOfCharacter(metaEntity.MetaLevel).MaxBy(task => task.TaskNo);

    /// <summary>Returns the number of the character's last task, or -1 if she has no tasks.</summary>
    public int GetFinalTaskNumber(int characterLevel) =>
        GetTasksOfCharacter(characterLevel).Select(task => task.TaskNo).DefaultIfEmpty(-1).Max();

    /// <summary>Returns how many of a character's tasks are completed. Tasks that are no longer in the table don't count.</summary>
    public (int Done, int Total) GetCompletedAndTotalTaskCounts(MetaEntity metaEntity, int characterLevel)
    {
        var tasks = GetTasksOfCharacter(characterLevel);
        return (tasks.Count(task => metaEntity.FindCompletedTask(task) != null), tasks.Count);
    }

    public bool TryAdvanceToNextCharacter(MetaEntity metaEntity)
    {
        var (done, total) = GetCompletedAndTotalTaskCounts(metaEntity, metaEntity.MetaLevel);
        var areAllTasksCompleted = total > 0 && done == total;
        if (!areAllTasksCompleted)
            return false;
        if (!TaskVisuals.Exists(data => data.CharacterLevel > metaEntity.MetaLevel))
        {
            LogManager.Log("Game Over");
            return false;
        }

        metaEntity.SetCurrentCharacterLevel(metaEntity.MetaLevel + 1);
        return true;
    }
}
