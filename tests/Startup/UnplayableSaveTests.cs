using Tests.ScreensTests;
using static Tests.ItemCodes;

namespace Tests.StartupTests;

/// <summary>Saves in which players of earlier versions could not continue.</summary>
public sealed class UnplayableSaveTests : ScreenTestBase
{
    private PlayerSave Player => Game.GameRoot.PlayerSave;

    [Fact]
    public void ALevelUpWithoutASavedChestStillCompletes()
    {
        RestartWithChangedSave(user => user.TempLevelUpPopupInfo = new() { Set = true, PrePopup = true });
        TapUntilPlayerLevelRises();
        WaitUntilIdle();
        Assert.Equal(2, User.Level);
        Assert.False(User.TempLevelUpPopupInfo.Set);
    }

    [Fact]
    public void AGeneratedTaskForAMissingItemIsRemoved()
    {
        const int MissingItemSet = 4711;
        var impossibleTask = new CustomerTask
        {
            TaskNo = 2_000_001,
            BoardTaskType = BoardTaskType.GemIndex,
            Goals = [new(MissingItemSet, 3, 1)],
        };
        var possibleTask = new CustomerTask
        {
            TaskNo = 2_000_002,
            BoardTaskType = BoardTaskType.GemIndex,
            Goals = [new(MakeupSetId, 3, 1)],
        };
        Player.BoardTask.ActiveTasks.AddRange([impossibleTask, possibleTask]);
        Player.BoardTask.PendingIntroBatches.Add(new() { Level = 40, Tasks = [impossibleTask, possibleTask] });
        RestartWithChangedSave();
        Assert.DoesNotContain(Player.BoardTask.ActiveTasks, task => task.TaskNo == impossibleTask.TaskNo);
        Assert.Contains(Player.BoardTask.ActiveTasks, task => task.TaskNo == possibleTask.TaskNo);
        Assert.DoesNotContain(Player.BoardTask.PendingIntroBatches.SelectMany(batch => batch.Tasks ?? []), task =>
            task.TaskNo == impossibleTask.TaskNo
        );
    }

    [Fact]
    public void MissingExperienceIsGrantedAndReported()
    {
        var (reportsOfMissingXp, reportsOfXp) = FixMissingXpAndGetReports(areTasksGenerated: false);
        Assert.True(User.TempLevelUpPopupInfo.Set);
        Assert.Single(reportsOfMissingXp);
        Assert.Single(reportsOfXp);
    }

    [Fact]
    public void OnlyTheTotalOfMissingExperienceIsCorrectedInGeneratedLevels()
    {
        var (reportsOfMissingXp, reportsOfXp) = FixMissingXpAndGetReports(areTasksGenerated: true);
        Assert.False(User.TempLevelUpPopupInfo.Set);
        Assert.Empty(reportsOfMissingXp);
        Assert.Empty(reportsOfXp);
    }

    private (
        RecordedBusEvents<AnalyticsEvents.XpRaisedToLevelMinimum> Fixes,
        RecordedBusEvents<AnalyticsEvents.XpReceived> Gains
    ) FixMissingXpAndGetReports(bool areTasksGenerated)
    {
        const int Level = 12,
            MissingXp = 7,
            XpUntilNextLevel = 5;
        RestartWithChangedSave(user => user.Level = Level);
        var levels = Game.GameRoot.MainBoardData.GetPlayerOrEventLevelData();
        (Player.BoardTask.DynamicTaskEnabled, Player.BoardTask.DynamicXpFromLevel) = (areTasksGenerated, 0);
        User.BalanceTestEntity!.RolloutUserXpFixed = true;
        var minTotalXp = levels.GetTotalXPAtLevelStartAndEnd(Level)[0];
        User.TotalXP = minTotalXp - MissingXp;
        // With the missing experience, the level is complete.
        User.LevelXP = levels.GetCurrentLevelRow(User).TotalXP - XpUntilNextLevel;

        var events = (new RecordedBusEvents<AnalyticsEvents.XpRaisedToLevelMinimum>(), new RecordedBusEvents<AnalyticsEvents.XpReceived>());
        Game.GameRoot.AdjustXpToBalanceTestGroup(Game.Board.DesignedTasks, levels, isScreenSwitch: true);
        Assert.Equal(minTotalXp, User.TotalXP);
        return events;
    }

    [Fact]
    public void RestartingForANewLanguageKeepsTheStoryItemsInChests()
    {
        const int StoryItemSet = 2010;
        for (var restarts = 0; restarts < 2; restarts++)
        {
            var chest = Game.GameRoot.MainBoardData.GetPlayerOrEventLevelData().GetCurrentLevelRow(User).LevelUpReward;
            Assert.Equal(StoryItemSet, chest.Rewards[0].ItemSet);
            Assert.Equal(1, chest.Rewards[0].ItemLevel);
            Assert.Single(chest.Rewards, reward => reward.ItemSet == StoryItemSet);
            Localizer.Instance.SelectLanguage("de");
            Game.GameRoot.RestartApp();
            WaitUntilIdle();
        }
    }

    [Fact]
    public void CollectingAStarAddsExperience()
    {
        RestartWithChangedSave();
        var (levelXpBefore, totalXpBefore) = (User.LevelXP, User.TotalXP);
        CollectXpStar();
        WaitUntilIdle();
        Assert.True(User.LevelXP > levelXpBefore);
        Assert.True(User.TotalXP > totalXpBefore);
    }

    [Fact]
    public void CollectingAStarCanRaiseTheLevel()
    {
        RestartWithChangedSave();
        // The star grants the last XP of the level.
        User.LevelXP = XpBars.GetCurrentLevelRow(User)!.TotalXP - 1;
        CollectXpStar();
        TapUntilPlayerLevelRises();
        WaitUntilIdle();
        Assert.Equal(2, User.Level);
    }

    private void CollectXpStar()
    {
        Game.PutItem(StarLevel1, 3, 4);
        // The first tap may only select the star.
        Game.Tap(MiddleCell);
        Game.RunFor(0.2f);
        if (Game.FindItem(3, 4) != null)
            Game.Tap(MiddleCell);
        Game.RunFor(0.5f);
    }
}
