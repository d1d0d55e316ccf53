namespace RibbonRoom;

// The level that the player has completed last, until the player closes its chest. The player's level only increases then.
public partial class UserEntity
{
    /// <summary>True if the player has completed a level, but has not closed its chest yet.</summary>
    public bool IsLevelUpPending() => TempLevelUpPopupInfo.Set;

    /// <summary>Returns the chest of the completed level until the player closes it, otherwise null.</summary>
    public LevelUpChest? FindPendingChest() => TempLevelUpPopupInfo.FindChest(isFromEventBoard: false);

    public void SavePendingLevelUp(LevelUpReward chest, List<LevelUpItemReward>? regularRewards, LevelTableRow newLevel)
    {
        TempLevelUpReward = chest;
        TempLevelUpPopupInfo = new()
        {
            TempLevelUpReward = chest,
            ExtraXp = LevelXP,
            RegularRewardsGained = regularRewards,
            NewLevelData = newLevel,
            Set = true,
            PrePopup = true,
        };
    }

    /// <summary>Adds XP that counts for the next level.</summary>
    public void AddXPToPendingLevelUp(int addedXP)
    {
        LevelXP += addedXP;
        TempLevelUpPopupInfo.ExtraXp = LevelXP;
    }

    public void MarkPendingChestOpened()
    {
        if (!TempLevelUpPopupInfo.PrePopup)
            return;
        TempLevelUpPopupInfo.PrePopup = false;
        SavePlayerData();
    }

    public void ClearPendingLevelUp()
    {
        TempLevelUpReward = TempLevelUpPopupInfo.TempLevelUpReward = null;
        TempLevelUpPopupInfo.Set = TempLevelUpPopupInfo.PrePopup = false;
    }

    /// <summary>
    /// Adds missing data to a pending level-up. Otherwise, its chest would never open, and no further level-up could follow.
    /// </summary>
    /// <returns>True if data was missing.</returns>
    public bool TryRepairPendingLevelUp(Func<LevelTableRow> getNextLevel)
    {
        ref var pending = ref TempLevelUpPopupInfo;
        if (!pending.Set || pending is { TempLevelUpReward: not null, NewLevelData: not null })
            return false;
        pending.TempLevelUpReward ??= TempLevelUpReward ?? new LevelUpReward();
        pending.NewLevelData ??= getNextLevel();
        pending.PrePopup = true;
        TempLevelUpReward ??= pending.TempLevelUpReward;
        return true;
    }
}
