namespace Workbench;

public partial class PlayedGame
{
    /// <summary>Starts again as a player of that level who holds so many of every booster and has had their lessons.</summary>
    public PlayedGame Equip(int level, int boosters)
    {
        User.Level = level;
        User.CheckBoosterLockStatuses(level);
        User.Boosters.ForEach(booster => booster.BoosterCount = boosters);
        foreach (var step in Board.BoardData.BoosterItemList.SelectMany(booster => new[] { booster.ButtonStep, booster.TargetStep }))
            Master.BoardEntity.AddToCompletedTutorials(step);
        Reopen();
        return this;
    }
}
