/*
 * Converts the coins of a task to season points, using the season's configured value if it is
 * positive and otherwise the square root of the coins.
 */
namespace RibbonRoom;

/// <summary>Calculates the season points that a task grants.</summary>
internal static class TaskSeasonPoints
{
    public static int CalculateForCoins(int coins)
    {
        var season = CurrentGame.Season?.Config;
        int configuredPoints = season?.GetSeasonPointsForCoins(coins) ?? 0;
        if (configuredPoints > 0)
        {
            LogManager.Log($"[CreateTaskItem] SeasonPoint from config: {configuredPoints} for Coin={coins} (Season {season!.ID})");
            return configuredPoints;
        }
        // These cases differ only in the log message; all go on to the fallback, even without a
        // season.
        if (season is null)
            LogManager.Log("[CreateTaskItem] ActiveSeasonData is null");
        else if (season.CoinToSeasonPointMap is { Count: 0 })
            LogManager.LogWarning($"[CreateTaskItem] CoinToSeasonPointMap is null or empty for season {season.ID}");
        else
            LogManager.LogWarning($"[CreateTaskItem] GetSeasonPointsForCoin returned 0 for Coin={coins}");
        // Rounded up, so 10 coins (root 3.16) give 4 points and 0 coins give 0.
        int points = (int)Math.Ceiling(Math.Sqrt(coins));
        LogManager.Log($"[CreateTaskItem] SeasonPoint fallback (sqrt): {points} for Coin={coins}");
        return points;
    }
}
