namespace RibbonRoom;

// The makeovers at home.
public static partial class PlayerCheats
{
    private static MetaData Makeovers => CurrentGame.MainBoard.MetaData;

    [Cheat("So many tasks into that character's makeover, always with the first option taken", NeedsRestart = true)]
    public static void SkipMakeover(int character, int tasksDone)
    {
        Record.Meta.ResetMetaTaskEntity();
        CompleteMakeovers(task => task.Level < character || (task.Level == character && task.TaskNo <= tasksDone));
        GoToCharacter(character);
    }

    [Cheat("Goes on to a later character, with all makeovers before done", NeedsRestart = true)]
    public static void SkipToMetaLevel(int level)
    {
        if (Record.Meta.MetaLevel >= level)
            throw new CheatRefusedException("new level should be higher than previous levels");
        if (Makeovers.MetaCharacterList.Count < level)
            throw new CheatRefusedException("new level should be smaller than prefabs in MasterController");
        CompleteMakeovers(task => task.Level < level);
        GoToCharacter(level);
    }

    [Cheat("Does so many tasks of the present makeover, but never the last", NeedsRestart = true)]
    public static void CompleteMetaTasks(int count)
    {
        var tasks = Makeovers.GetMetaTaskItemsOfLevel(Record.Meta.MetaLevel);
        var done = tasks.Take(Math.Min(tasks.Count - 1, count)).ToList();
        CompleteMakeovers(done.Contains);
        User.SaveBoard();
    }

    private static void CompleteMakeovers(Func<MetaTaskItem, bool> isDone)
    {
        foreach (var task in Makeovers.MetaTaskData.MetaTasks.Where(isDone))
            if (Record.Meta.GetSelectedMetaTask(task) == null)
                Record.Meta.AddCompletedTaskWithoutClick(task);
    }

    private static void GoToCharacter(int character)
    {
        User.AvatarEntity.WaitingPortraitScreenShots.UnionWith(Enumerable.Range(1, character));
        Record.Meta.WaitingNewCharacter = false;
        Record.Meta.ChangeMetaLevel(character);
    }
}
