/*
 * Checks that saves with missing or outdated contents can still be played, and that experience is
 * counted correctly. Most tests change the save, restart through RestartWithChangedSave and then
 * look at the loaded player. The two tests of missing XP share a helper that prepares the numbers,
 * calls the correction directly and returns the recorded reports. The tests with a star put one on
 * the board and collect it by tapping.
 */
using Tests.ScreensTests;
using static Tests.ItemCodes;

namespace Tests.StartupTests;

public sealed class UnplayableSaveTests : ScreenTestBase
{
    private PlayerSave Player => Game.GameRoot.PlayerSave;

    [Fact]
    public void ALevelUpWithoutASavedChestStillCompletes()
    {
        // The level-up was saved before the player saw its popup.
        RestartWithChangedSave(user =>
            user.TempLevelUpPopupInfo = new()
            {
                Set = true,
                PrePopup = true,
                TempLevelUpReward = null,
            }
        );
        // Without a saved reward the popup must still react to taps, or the level would never
        // rise.
        TapUntilPlayerLevelRises();
        WaitUntilIdle();
        Assert.Equal(2, User.Level);
        Assert.False(User.TempLevelUpPopupInfo.Set);
    }

    [Fact]
    public void OnlyTasksForItemsThatNoLongerExistAreRemoved()
    {
        const int IdOfRemovedItemSet = 4711;
        // The two tasks differ only in their number and item set, so the item set alone must
        // decide which one is removed.
        var impossibleTask = new CustomerTask
        {
            TaskNo = 2_000_001,
            BoardTaskType = BoardTaskType.GemIndex,
            Goals = [new(IdOfRemovedItemSet, 3, 1)],
        };
        var possibleTask = new CustomerTask
        {
            TaskNo = 2_000_002,
            BoardTaskType = BoardTaskType.GemIndex,
            Goals = [new(MakeupSetId, 3, 1)],
        };
        // Both tasks are put into the active list and into a batch that is still waiting, because
        // the removal has to cover both places.
        Player.BoardTask.ActiveTasks.AddRange([impossibleTask, possibleTask]);
        Player.BoardTask.PendingIntroBatches.Add(new() { Level = 40, Tasks = [impossibleTask, possibleTask] });
        RestartWithChangedSave();
        // Compared by number, because loading the save creates new task objects.
        Assert.DoesNotContain(Player.BoardTask.ActiveTasks, task => task.TaskNo == impossibleTask.TaskNo);
        Assert.Contains(Player.BoardTask.ActiveTasks, task => task.TaskNo == possibleTask.TaskNo);
        Assert.DoesNotContain(Player.BoardTask.PendingIntroBatches.SelectMany(batch => batch.Tasks ?? []), task =>
            task.TaskNo == impossibleTask.TaskNo
        );
    }

    [Fact]
    public void MissingXpIsGrantedAndReported()
    {
        var (reportsOfMissingXp, reportsOfXp) = FixMissingXpAndGetReports(areTasksGenerated: false);
        // The total was 7 below the minimum and is raised exactly to it, not beyond.
        Assert.Equal(MinTotalXp, User.TotalXP);
        // The missing XP completes the current level.
        Assert.True(User.TempLevelUpPopupInfo.Set);
        Assert.Single(reportsOfMissingXp);
        Assert.Single(reportsOfXp);
    }

    /// <summary>
    /// Here the same 7 XP are added silently: the total rises, but there is neither a level-up nor
    /// a report.
    /// </summary>
    [Fact]
    public void InLevelsWithGeneratedTasksMissingXpIsAddedOnlyToTheTotalXp()
    {
        var (reportsOfMissingXp, reportsOfXp) = FixMissingXpAndGetReports(areTasksGenerated: true);
        Assert.Equal(MinTotalXp, User.TotalXP);
        // The missing XP would complete the current level if it counted for it.
        Assert.False(User.TempLevelUpPopupInfo.Set);
        Assert.Empty(reportsOfMissingXp);
        Assert.Empty(reportsOfXp);
    }

    private const int LevelWithMissingXp = 12;

    private LevelData Levels => CurrentGame.MainBoardData.GetPlayerOrEventLevelData();

    /// <summary>
    /// The first of the two values is the total XP at which the level begins, the least a player of
    /// this level can have.
    /// </summary>
    private int MinTotalXp => Levels.GetTotalXPAtLevelStartAndEnd(LevelWithMissingXp)[0];

    /// <summary>
    /// Sets the player to level 12 with 7 XP too few in total and 5 XP short of the next level,
    /// then runs the correction. As 7 is more than 5, the level is completed exactly when the
    /// missing XP also counts for the level.
    /// </summary>
    private (
        RecordedBusEvents<AnalyticsEvents.XpRaisedToLevelMinimum> Fixes,
        RecordedBusEvents<AnalyticsEvents.XpReceived> Gains
    ) FixMissingXpAndGetReports(bool areTasksGenerated)
    {
        const int MissingXp = 7,
            XpUntilNextLevel = 5;
        // The restart comes first and the XP is lowered afterwards, so that the call below has to
        // make the correction and not the start.
        RestartWithChangedSave(user => user.Level = LevelWithMissingXp);
        (Player.BoardTask.DynamicTaskEnabled, Player.BoardTask.DynamicXpFromLevel) = (areTasksGenerated, 0);
        User.BalanceTestEntity!.RolloutUserXpFixed = true;
        User.TotalXP = MinTotalXp - MissingXp;
        // With the missing XP, the level is complete.
        User.LevelXP = Levels.GetCurrentLevelRow(User).TotalXP - XpUntilNextLevel;

        // Created right before the correction, so that reports from the restart are not counted.
        var events = (new RecordedBusEvents<AnalyticsEvents.XpRaisedToLevelMinimum>(), new RecordedBusEvents<AnalyticsEvents.XpReceived>());
        Game.GameRoot.BalanceGroupChange.AdjustXpToBalanceTestGroup(Game.Board.Session.DesignedTasks, Levels, isScreenSwitch: true);
        return events;
    }

    /// <summary>
    /// Restarts twice within the same test, in German and then in English. A story item that was
    /// lost or added again at a restart would show up in the count.
    /// </summary>
    [Fact]
    public void RestartingForANewLanguageKeepsTheStoryItemsInChests()
    {
        AssertChestOfCurrentLevelHasOneStoryItem();
        foreach (var language in (string[])["de", "en"])
        {
            Localizer.Instance.SelectLanguage(language);
            Game.GameRoot.GameRestart.RestartApp();
            WaitUntilIdle();
            AssertChestOfCurrentLevelHasOneStoryItem();
        }

        void AssertChestOfCurrentLevelHasOneStoryItem()
        {
            const int StoryItemSet = 2010;
            // Read again on each call, so that the check sees the level data in use after the
            // restart.
            var chest = Levels.GetCurrentLevelRow(User).LevelUpReward;
            Assert.Equal(StoryItemSet, chest.Rewards[0].ItemSet);
            Assert.Equal(1, chest.Rewards[0].ItemLevel);
            Assert.Single(chest.Rewards, reward => reward.ItemSet == StoryItemSet);
        }
    }

    [Fact]
    public void CollectingAStarAddsExperience()
    {
        SkipIntroduction();
        var (levelXpBefore, totalXpBefore) = (User.LevelXP, User.TotalXP);
        CollectXpStar();
        WaitUntilIdle();
        Assert.True(User.LevelXP > levelXpBefore);
        Assert.True(User.TotalXP > totalXpBefore);
    }

    [Fact]
    public void CollectingAStarCanRaiseTheLevel()
    {
        SkipIntroduction();
        // One XP is missing, so even the smallest gain from the star completes the level.
        User.LevelXP = XpBars.GetCurrentLevelRow(User)!.TotalXP - 1;
        CollectXpStar();
        TapUntilPlayerLevelRises();
        WaitUntilIdle();
        Assert.Equal(2, User.Level);
    }

    /// <summary>
    /// Only restarts, without changing anything in the save itself.
    /// </summary>
    private void SkipIntroduction() => RestartWithChangedSave();

    /// <summary>
    /// Puts the star on cell 3,4 and taps the middle cell, so the two must be the same place.
    /// </summary>
    private void CollectXpStar()
    {
        Game.PutItem(StarLevel1, 3, 4);
        // The first tap may only select the star.
        Game.Tap(MiddleCell);
        Game.RunFor(0.2f);
        // Taps again only if the star is still there, since after a successful first tap the cell
        // is empty.
        if (Game.FindItem(3, 4) != null)
            Game.Tap(MiddleCell);
        Game.RunFor(0.5f);
    }
}
