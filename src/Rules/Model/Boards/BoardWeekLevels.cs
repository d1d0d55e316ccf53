namespace RibbonRoom;

/// <summary>
/// The levels of one event run. Their chests stay as they were when the player joined the event, and the current level needs as many points
/// as it did when the player reached it, even if the config changes. The save contains these values, and the config is never changed.
/// </summary>
public static class BoardWeekLevels
{
    extension(LevelData configuredLevels)
    {
        public LevelTableRow GetCurrentLevelRow(BoardWeekEntity eventRun) =>
            GetLevelRow(configuredLevels.CreateLevelsOfEventRun(eventRun), eventRun.Step);

        public LevelTableRow GetNextLevelRow(BoardWeekEntity eventRun) =>
            GetLevelRow(configuredLevels.CreateLevelsOfEventRun(eventRun), eventRun.Step + 1);

        /// <summary>Returns copies of all levels, with the chests and the required points from the save.</summary>
        public List<LevelTableRow> CreateLevelsOfEventRun(BoardWeekEntity eventRun)
        {
            var levels = configuredLevels.LevelItems.ConvertAll(level => level.ShallowCopy());
            if (levels is [])
                return levels;
            if (eventRun.Chests is { Count: > 0 } savedChests)
            {
                ResizeLevelTable(levels, savedChests.Count);
                foreach (var (level, chest) in levels.Zip(savedChests))
                    level.LevelUpReward = chest;
            }
            if (eventRun.BegunStep == eventRun.Step)
                GetLevelRow(levels, eventRun.Step).TotalXP = eventRun.BegunStepXP;
            return levels;
        }
    }

    /// <summary>
    /// Saves the chests of all levels when the player joins the event, and the points that a level needs when the player reaches it.
    /// </summary>
    public static void SaveChestsAndRequiredPoints(this BoardWeekEntity eventRun, LevelData configuredLevels)
    {
        if (eventRun.Chests is not { Count: > 0 })
            eventRun.Chests = configuredLevels.LevelItems.ConvertAll(level => level.LevelUpReward);
        if (eventRun.BegunStep == eventRun.Step)
            return;
        eventRun.BegunStepXP = configuredLevels.GetCurrentLevelRow(eventRun).TotalXP;
        eventRun.BegunStep = eventRun.Step;
    }

    private static LevelTableRow GetLevelRow(List<LevelTableRow> levels, int eventLevel) =>
        levels[Math.Clamp(eventLevel, 1, levels.Count) - 1];

    /// <summary>Removes levels from the end of the table, or repeats its last one, to get the given number.</summary>
    private static void ResizeLevelTable(List<LevelTableRow> levelRows, int newCount)
    {
        while (levelRows.Count < newCount)
            levelRows.Add(levelRows[^1].ShallowCopy());
        levelRows.RemoveRange(newCount, levelRows.Count - newCount);
    }
}
