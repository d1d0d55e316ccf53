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
        User.SaveBoard();
        Reopen();
        return this;
    }

    /// <summary>
    /// A player who is put on a level has not lived through the popups that introduce the multiplier and the discovery box.
    /// </summary>
    public void SkipIntroductions()
    {
        var multiplier = Board.EnergyMultiplierHandler;
        List<int> offered = [.. multiplier.Config?.MultiplierOptions.Select(option => option.Multiplier) ?? []];
        (multiplier.Entity!.LevelUnlockPopupShownMultipliers, multiplier.Entity.EnergyUnlockPopupShownMultipliers) = (
            [.. offered],
            offered
        );
        User.NewItemBoxEntity.FirstShow |= User.Level > DiscoveryStage.Config.StartLevel;
    }
}
