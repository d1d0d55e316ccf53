/*
 * Keeps the player's boosters: how many she has of each and which her level has unlocked. The list
 * follows the order of the board's booster table, and changes find a booster by its place in it,
 * not by its saved ID. Changes to a count save the board, whereas building the list and unlocking
 * leave saving to the caller.
 */
namespace RibbonRoom;

public partial class UserEntity
{
    /// <summary>
    /// Replaces the whole list with counts of 0, so Level must be set before and counts worth
    /// keeping must be copied over afterwards, as SaveRepair does.
    /// </summary>
    public void InitBoosters(BoardData boardData) =>
        Boosters = boardData.BoosterItemList.ConvertAll(data => new BoosterEntity(
            data.ID,
            Level >= data.RequiredLevel,
            data.RequiredLevel
        ));

    public void ChangeBooster(int boosterID, int quantity, string trigger = "")
    {
        // IDs count from 1: booster 3 is at index 2. An ID of 0 or beyond the list finds null and
        // changes nothing.
        if (Boosters.ElementAtOrDefault(boosterID - 1) is not { } booster)
        {
            LogManager.LogWarningToAll($"There is no booster {boosterID}; '{trigger}' gave none");
            return;
        }

        booster.BoosterCount = Math.Max(0, booster.BoosterCount + quantity);
        if (quantity > 0 && !string.IsNullOrEmpty(trigger))
            EventBus<ReportEvent.BoosterGet>.Raise(
                new()
                {
                    Id = boosterID,
                    Amount = quantity,
                    Trigger = trigger,
                }
            );
        SaveBoard();
    }

    /// <returns>The boosters that this level unlocked.</returns>
    public List<BoosterEntity> CheckBoosterLockStatuses(int newLevel)
    {
        // Collected before the flags change, so a second call with the same level returns an empty
        // list.
        var unlocked = Boosters.FindAll(booster => !booster.IsUnlocked && booster.RequiredLevel <= newLevel);
        unlocked.ForEach(booster => booster.IsUnlocked = true);
        return unlocked;
    }

    public string GetBoosterCountsAsString() =>
        Boosters == null ? "0_0_0_0" : string.Join('_', Boosters.Select(booster => booster.BoosterCount));

    public int GetTotalBoosterCount() => Boosters?.Sum(booster => booster.BoosterCount) ?? 0;
}

/// <summary>The saved state of one booster.</summary>
public class BoosterEntity
{
    public int ID;
    public int BoosterCount;
    public bool IsUnlocked;
    public int RequiredLevel;
    public int TotalUseCount;
    public int TotalPurchaseCount;

    public BoosterEntity() { }

    public BoosterEntity(int id, bool isUnlocked, int requiredLevel) => (ID, IsUnlocked, RequiredLevel) = (id, isUnlocked, requiredLevel);

    public void DecreaseBoosterCount()
    {
        // With none left, neither the task progress nor the use count moves.
        if (BoosterCount < 1)
            return;
        CurrentGame.Features?.Tell<ITaskProgressHandler>(nameof(ITaskProgressHandler.UseBooster), feature => feature.UseBooster(1));
        TotalUseCount++;
        BoosterCount--;
        EventBusRaiser.SaveBoard();
    }
}
