/*
 * Creates the player's booster list from the board data, then changes counts and unlocks boosters
 * in it. CreateBoosters must run first, because ChangeBoosterCount finds a booster by its place in
 * that list and UnlockBoostersOfLevel searches it. The two methods that report counts also accept
 * a missing list.
 */
namespace RibbonRoom;

/// <summary>The boosters that the player has unlocked and received.</summary>
public static class PlayerBoosters
{
    extension(UserEntity user)
    {
        public void CreateBoosters(BoardData boardData) =>
            user.Boosters = boardData.BoosterItemList.ConvertAll(data => new BoosterEntity(
                data.ID,
                user.Level >= data.RequiredLevel,
                data.RequiredLevel
            ));

        public void ChangeBoosterCount(int boosterID, int change, string reason = "")
        {
            // IDs count from 1 in list order: ID 3 is read from index 2, so the board data must
            // list boosters in that order without gaps.
            if (user.Boosters.ElementAtOrDefault(boosterID - 1) is not { } booster)
            {
                LogManager.LogWarningAlways($"There is no booster {boosterID}; '{reason}' gave none");
                return;
            }

            // A count of 2 changed by -5 becomes 0, not -3.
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
            user.SavePlayerData();
        }

        /// <returns>The boosters that this level unlocked.</returns>
        public List<BoosterEntity> UnlockBoostersOfLevel(int newLevel)
        {
            // The comparison with <= also unlocks boosters of earlier levels that are still
            // locked.
            var unlocked = user.Boosters.FindAll(booster => !booster.IsUnlocked && booster.RequiredLevel <= newLevel);
            unlocked.ForEach(booster => booster.IsUnlocked = true);
            return unlocked;
        }

        public string GetBoosterCountsAsString() =>
            user.Boosters == null ? "0_0_0_0" : string.Join('_', user.Boosters.Select(booster => booster.BoosterCount));

        public int GetTotalBoosterCount() => user.Boosters?.Sum(booster => booster.BoosterCount) ?? 0;
    }
}
