namespace RibbonRoom;

/// <summary>The levels of an event run.</summary>
public static class BoardWeekLevels
{
    extension(BoardWeekEntity eventRun)
    {
        /// <summary>
        /// Saves the rewards of all levels and the points that the current level needs, and copies them into the given table. They stay the
        /// same if the config changes during the event.
        /// </summary>
        public void ApplySavedRewardsToLevels(LevelData levels)
        {
            eventRun.ApplySavedChestsToLevels(levels.LevelItems);
            eventRun.ApplySavedRequiredPointsToLevel(levels.GetCurrentLevelRow(eventRun));
        }

        private void ApplySavedChestsToLevels(List<LevelTableRow> levelRows)
        {
            if (eventRun.Chests is not { Count: > 0 })
                eventRun.Chests = levelRows.ConvertAll(level => level.LevelUpReward);
            ResizeLevelTable(levelRows, eventRun.Chests.Count);
            foreach (var (level, chest) in levelRows.Zip(eventRun.Chests))
                level.LevelUpReward = chest;
        }

        private void ApplySavedRequiredPointsToLevel(LevelTableRow currentLevel)
        {
            if (eventRun.BegunStep != eventRun.Step)
            {
                eventRun.BegunStep = eventRun.Step;
                eventRun.BegunStepXP = currentLevel.TotalXP;
            }
            currentLevel.TotalXP = eventRun.BegunStepXP;
        }
    }

    /// <summary>Removes levels from the end of the table, or repeats its last one, to get the given number.</summary>
    private static void ResizeLevelTable(List<LevelTableRow> levelRows, int newCount)
    {
        while (levelRows.Count < newCount)
            levelRows.Add(levelRows[^1].ShallowCopy());
        levelRows.RemoveRange(newCount, levelRows.Count - newCount);
    }
}
