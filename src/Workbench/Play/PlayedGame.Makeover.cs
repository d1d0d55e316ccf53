namespace Workbench;

public partial class PlayedGame
{
    /// <summary>Restarts as a player who is so many tasks into that character's makeover, and has always taken the first option.</summary>
    public void SkipMakeoverTo(int level, int tasksDone)
    {
        var meta = Master.BoardEntity.Meta;
        meta.ResetMetaTaskEntity();
        foreach (var task in Master.MainBoardData.MetaData.MetaTaskData.MetaTasks)
            if (task.Level < level || (task.Level == level && task.TaskNo <= tasksDone))
                meta.AddCompletedTaskWithoutClick(task, 0, false);
        User.AvatarEntity!.WaitingPortraitScreenShots.UnionWith(Enumerable.Range(1, level));
        meta.ChangeMetaLevel(level);
        Reopen();
    }
}
