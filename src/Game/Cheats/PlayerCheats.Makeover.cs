/*
 * Moves the player through the makeovers by recording tasks as completed with their first option.
 * A jump first lets CompleteMakeoverTasks fill in the tasks that a filter selects, and then
 * GoToCharacter sets the current character. CompleteMetaTasks takes only the first of these steps,
 * so the current character stays, and then saves.
 */
namespace RibbonRoom;

public static partial class PlayerCheats
{
    private static MakeoverData MakeoverData => CurrentGame.MainBoardData.MakeoverData;

    [Cheat("Jumps to a character after this number of makeover tasks, with the first option chosen in each", NeedsRestart = true)]
    public static void SkipMakeover(int character, int tasksDone)
    {
        Player.Meta.ResetMakeoverProgress();
        // With character 3 and tasksDone 2, this selects every task below level 3 and tasks 1 and
        // 2 of level 3. The reset has to come first, because completing only adds tasks: a jump
        // backwards would otherwise keep the later ones.
        CompleteMakeoverTasks(task => task.Level < character || (task.Level == character && task.TaskNo <= tasksDone));
        GoToCharacter(character);
    }

    [Cheat("Jumps to a later character, with all makeovers before it completed", NeedsRestart = true)]
    public static void SkipToMetaLevel(int level)
    {
        if (Player.Meta.MetaLevel >= level)
            throw new CheatRefusedException("new level should be higher than previous levels");
        if (MakeoverData.Characters.Count < level)
            throw new CheatRefusedException("new level should be smaller than prefabs in MasterController");
        CompleteMakeoverTasks(task => task.Level < level);
        GoToCharacter(level);
    }

    [Cheat("Completes this number of tasks of the current makeover, but never the last one", NeedsRestart = true)]
    public static void CompleteMetaTasks(int count)
    {
        var tasks = MakeoverData.GetTasksOfCharacter(Player.Meta.MetaLevel);
        // With 5 tasks and a count of 9, the minimum is 4, so the last task stays open. A count of
        // zero or less takes nothing.
        var done = tasks.Take(Math.Min(tasks.Count - 1, count)).ToList();
        CompleteMakeoverTasks(done.Contains);
        User.SavePlayerData();
    }

    private static void CompleteMakeoverTasks(Func<MakeoverTask, bool> shouldComplete)
    {
        // Tasks that are already completed are skipped, so the option the player chose for them is
        // kept.
        foreach (var task in MakeoverData.TaskTable.MetaTasks.Where(shouldComplete))
            if (Player.Meta.FindCompletedTask(task) == null)
                Player.Meta.AddCompletedTaskWithFirstOption(task);
    }

    private static void GoToCharacter(int characterLevel)
    {
        User.AvatarEntity.WaitingPortraitScreenShots.UnionWith(Enumerable.Range(1, characterLevel));
        Player.Meta.WaitingNewCharacter = false;
        Player.Meta.SetCurrentCharacterLevel(characterLevel);
    }
}
