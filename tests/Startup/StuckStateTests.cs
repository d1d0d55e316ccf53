using Tests.ScreensTests;

namespace Tests.StartupTests;

/// <summary>Saved states that once stopped a player for good.</summary>
public sealed class StuckStateTests : ScreenTest
{
    private BoardEntity Player => Game.Master.BoardEntity;

    [Fact]
    public void ALevelUpThatLostItsChestIsStillCelebrated()
    {
        Arrange(user => user.TempLevelUpPopupInfo = new() { Set = true, PrePopup = true });
        TapUntilLevelRises();
        Settle();
        Assert.Equal((2, false), (User.Level, User.TempLevelUpPopupInfo.Set));
    }

    [Fact]
    public void AGeneratedTaskForAnItemThatIsGoneFreesItsSlot()
    {
        var lost = new BoardTaskItem
        {
            TaskNo = 2_000_001,
            BoardTaskType = BoardTaskType.GemIndex,
            Goals = [new(4711, 3, 1)],
        };
        var held = new BoardTaskItem
        {
            TaskNo = 2_000_002,
            BoardTaskType = BoardTaskType.GemIndex,
            Goals = [new(11, 3, 1)],
        };
        Player.BoardTask.ActiveTasks.AddRange([lost, held]);
        Player.BoardTask.PendingIntroBatches.Add(new() { Level = 40, Tasks = [lost, held] });
        Arrange();
        Assert.DoesNotContain(Player.BoardTask.ActiveTasks, task => task.TaskNo == lost.TaskNo);
        Assert.Contains(Player.BoardTask.ActiveTasks, task => task.TaskNo == held.TaskNo);
        Assert.DoesNotContain(Player.BoardTask.PendingIntroBatches.SelectMany(batch => batch.Tasks ?? []), task =>
            task.TaskNo == lost.TaskNo
        );
    }

    [Theory]
    [InlineData(true, 0)]
    [InlineData(false, 7)]
    public void CheaperGeneratedLevelsAreNoLostExperience(bool isGenerated, int gain)
    {
        Arrange(user => user.Level = 12);
        var levels = Game.Master.MainBoardData.GetLevelData();
        (Player.BoardTask.DynamicTaskEnabled, Player.BoardTask.DynamicXpFromLevel) = (isGenerated, 0);
        User.BalanceTestEntity!.RolloutUserXpFixed = true;
        (User.LevelXP, User.TotalXP) = (levels.GetCurrentLevelData(User).TotalXP - 5, levels.GetTotalXPRangeOfLevel(12)[0] - 7);
        var (fixes, gains) = (new Heard<ReportEvents.MissingXpGranted>(), new Heard<ReportEvents.XpReceived>());
        Game.Master.FixMissingXp(Game.Board.BoardTaskData, levels, isCameraChange: true);
        Assert.Equal(levels.GetTotalXPRangeOfLevel(12)[0], User.TotalXP);
        Assert.Equal(gain > 0, User.TempLevelUpPopupInfo.Set);
        Assert.Equal(gain > 0 ? (1, 1) : (0, 0), (fixes.Count, gains.Count));
    }

    [Fact]
    public void AChangeOfLanguageKeepsTheStorysPiecesInTheChests()
    {
        for (var restarts = 0; restarts < 2; restarts++)
        {
            var chest = Game.Master.MainBoardData.GetLevelData().GetCurrentLevelData(User).LevelUpReward;
            Assert.Equal((2010, 1), (chest.Rewards[0].ItemSet, chest.Rewards[0].ItemLevel));
            Assert.Single(chest.Rewards, reward => reward.ItemSet == 2010);
            Localizer.Instance.SelectLanguage("de");
            Game.Master.RestartApp();
            Settle();
        }
    }

    [Fact]
    public void CollectedStarsArePaidAndCanFillALevel()
    {
        Arrange();
        var needed = XpBars.GetCurrentLevel(User)!.TotalXP;
        User.LevelXP = needed - 1;
        Collect();
        TapUntilLevelRises();
        Settle();
        Assert.Equal(2, User.Level);

        var (before, total) = (User.LevelXP, User.TotalXP);
        if (Game.ScreenName == "home")
            Tap("PlayButton");
        Collect();
        Settle();
        Assert.True(User.LevelXP > before && User.TotalXP > total);

        void Collect()
        {
            Game.PutItem("64_1", 3, 4);
            Game.Tap(Middle);
            Game.RunFor(0.2f);
            if (Game.FindItem(3, 4) != null)
                Game.Tap(Middle);
            Game.RunFor(0.5f);
        }
    }
}
