/*
 * Puts a running game into a state that once blocked the player, or could cost him something, and
 * checks that play goes on properly. Most tests change the saved record, directly or through the
 * callback of RestartWith, restart so that it is loaded again, and then wait or tap until the game
 * is idle. The experience test calls the repair itself instead, and the last test plays a level-up
 * from a collected star. Game, User and the helpers for tapping and waiting are inherited.
 */
using Tests.ScreensTests;

namespace Tests.StartupTests;

/// <summary>Saved states in which a player of an earlier version could not continue.</summary>
public sealed class StuckStateTests : ScreenTest
{
    /// <summary>
    /// Read anew at each use, because a restart brings another record into play. A reference kept
    /// from before would show the old one.
    /// </summary>
    private BoardEntity Save => Game.Master.BoardEntity;

    [Fact]
    public void ALevelUpWithoutASavedChestStillCompletes()
    {
        // The record says that a level-up is pending, but the new object names no chest for it.
        RestartWith(user => user.TempLevelUpPopupInfo = new() { Set = true, PrePopup = true });
        TapUntilLevelRises();
        WaitUntilIdle();
        Assert.Equal(2, User.Level);
        // If the mark stayed, the level-up would still count as pending after it was completed.
        Assert.False(User.TempLevelUpPopupInfo.Set);
    }

    [Fact]
    public void AGeneratedTaskForAMissingItemIsRemoved()
    {
        const int MissingItemSet = 4711,
            MakeUpSet = 11;
        // Apart from their numbers the two tasks differ only in the item set, so that alone
        // decides which one survives.
        var impossibleTask = new BoardTaskItem
        {
            TaskNo = 2_000_001,
            BoardTaskType = BoardTaskType.GemIndex,
            Goals = [new(MissingItemSet, 3, 1)],
        };
        var possibleTask = new BoardTaskItem
        {
            TaskNo = 2_000_002,
            BoardTaskType = BoardTaskType.GemIndex,
            Goals = [new(MakeUpSet, 3, 1)],
        };
        Save.BoardTask.ActiveTasks.AddRange([impossibleTask, possibleTask]);
        // The same tasks also wait in a batch that has not been introduced yet. Cleaning only the
        // active list would let the impossible one come back from there.
        Save.BoardTask.PendingIntroBatches.Add(new() { Level = 40, Tasks = [impossibleTask, possibleTask] });
        RestartWith();
        Assert.DoesNotContain(Save.BoardTask.ActiveTasks, task => task.TaskNo == impossibleTask.TaskNo);
        Assert.Contains(Save.BoardTask.ActiveTasks, task => task.TaskNo == possibleTask.TaskNo);
        Assert.DoesNotContain(Save.BoardTask.PendingIntroBatches.SelectMany(batch => batch.Tasks ?? []), task =>
            task.TaskNo == impossibleTask.TaskNo
        );
    }

    [Theory]
    [InlineData(true, false)]
    [InlineData(false, true)]
    public void MissingExperienceIsGrantedOnlyIfLevelsAreNotGenerated(bool isGenerated, bool isGranted)
    {
        RestartWith(user => user.Level = 12);
        var levels = Game.Master.MainBoardData.GetLevelData();
        (Save.BoardTask.DynamicTaskEnabled, Save.BoardTask.DynamicXpFromLevel) = (isGenerated, 0);
        User.BalanceTestEntity!.RolloutUserXpFixed = true;
        // The total experience is 7 less than a player of level 12 must have.
        var minTotalXp = levels.GetTotalXPRangeOfLevel(12)[0];
        (User.LevelXP, User.TotalXP) = (levels.GetCurrentLevelData(User).TotalXP - 5, minTotalXp - 7);
        // Created right before the call, so only what the repair itself reports is counted.
        var (fixes, gains) = (new RecordedEvents<ReportEvents.MissingXpGranted>(), new RecordedEvents<ReportEvents.XpReceived>());
        Game.Master.FixMissingXp(Game.Board.BoardTaskData, levels, isCameraChange: true);
        // The total is raised to the minimum in both cases, and only the grant differs. The level
        // lacks 5 and the grant is 7, so granted experience completes the level with 2 to spare.
        Assert.Equal(minTotalXp, User.TotalXP);
        // Granted experience completes the level and is reported.
        Assert.Equal(isGranted, User.TempLevelUpPopupInfo.Set);
        Assert.Equal(isGranted ? 1 : 0, fixes.Count);
        Assert.Equal(isGranted ? 1 : 0, gains.Count);
    }

    [Fact]
    public void RestartingForANewLanguageKeepsTheStoryItemsInChests()
    {
        const int StoryItemSet = 2010;
        // The first round checks the chest as it is before a restart, the second as it is after
        // one.
        for (var restarts = 0; restarts < 2; restarts++)
        {
            var chest = Game.Master.MainBoardData.GetLevelData().GetCurrentLevelData(User).LevelUpReward;
            Assert.Equal((StoryItemSet, 1), (chest.Rewards[0].ItemSet, chest.Rewards[0].ItemLevel));
            // The story item must be there once only, so a restart may neither lose it nor add it
            // again.
            Assert.Single(chest.Rewards, reward => reward.ItemSet == StoryItemSet);
            Localizer.Instance.SelectLanguage("de");
            Game.Master.RestartApp();
            WaitUntilIdle();
        }
    }

    [Fact]
    public void CollectingAStarAddsExperienceAndCanRaiseTheLevel()
    {
        RestartWith();
        var needed = XpBars.GetCurrentLevel(User)!.TotalXP;
        // One point short of the level, so whatever the star is worth is enough to complete it.
        User.LevelXP = needed - 1;
        CollectStar();
        TapUntilLevelRises();
        WaitUntilIdle();
        Assert.Equal(2, User.Level);

        // Taken after the level-up, since the second star is measured from here.
        var (before, total) = (User.LevelXP, User.TotalXP);
        // The level-up may have led home, and a star can only be collected on the board.
        if (Game.ScreenName == "home")
            Tap("PlayButton");
        CollectStar();
        WaitUntilIdle();
        Assert.True(User.LevelXP > before);
        Assert.True(User.TotalXP > total);

        void CollectStar()
        {
            const string LittleStar = "64_1";
            Game.PutItem(LittleStar, 3, 4);
            // The first tap may only select the star.
            Game.Tap(MiddleCell);
            Game.RunFor(0.2f);
            // If the first tap already collected the star, the cell is empty and needs no second
            // one.
            if (Game.FindItem(3, 4) != null)
                Game.Tap(MiddleCell);
            Game.RunFor(0.5f);
        }
    }
}
