/*
 * Creates the player's boosters from the board data, changes their counts and unlocks them as the
 * level rises. CreateBoosters must run first on a new save, since the other methods work on the
 * Boosters list that it fills.
 */
namespace RibbonRoom;

public partial class UserEntity
{
    public void CreateBoosters(BoardData boardData) =>
        Boosters = boardData.BoosterItemList.ConvertAll(data => new BoosterEntity(
            data.ID,
            Level >= data.RequiredLevel,
            data.RequiredLevel
        ));

    public void ChangeBoosterCount(int boosterID, int change, string reason = "")
    {
        // IDs start at 1, so booster 1 is at index 0, and the list must stay in ID order. An ID of
        // 0 or one past the end yields null and only logs a warning.
        if (Boosters.ElementAtOrDefault(boosterID - 1) is not { } booster)
        {
            LogManager.LogWarningAlways($"There is no booster {boosterID}; '{reason}' gave none");
            return;
        }

        // The count stops at 0: with 2 boosters, a change of -5 leaves 0.
        booster.BoosterCount = Math.Max(0, booster.BoosterCount + change);
        if (change > 0 && !string.IsNullOrEmpty(reason))
            EventBus<AnalyticsEvents.BoosterReceived>.Raise(
                new()
                {
                    BoosterId = boosterID,
                    Amount = change,
                    Reason = reason,
                }
            );
        SavePlayerData();
    }

    /// <returns>The boosters that this level unlocked.</returns>
    public List<BoosterEntity> UnlockBoostersOfLevel(int newLevel)
    {
        // Comparing with <= also catches boosters of levels that were skipped.
        var unlocked = Boosters.FindAll(booster => !booster.IsUnlocked && booster.RequiredLevel <= newLevel);
        unlocked.ForEach(booster => booster.IsUnlocked = true);
        return unlocked;
    }

    public string GetBoosterCountsAsString() =>
        Boosters == null ? "0_0_0_0" : string.Join('_', Boosters.Select(booster => booster.BoosterCount));

    public int GetTotalBoosterCount() => Boosters?.Sum(booster => booster.BoosterCount) ?? 0;
}
