/*
 * Checks that loading repairs fill the gaps of an old save but leave a new one as it is. The
 * helper MigrateSave runs both steps on the same save and changes it in place, and the tests then
 * read the repaired values from it.
 */
namespace RulesTests;

public sealed class OldSaveMigrationTests : RulesTestBase
{
    [Fact]
    public void TheSaveOfANewPlayerNeedsNoRepair()
    {
        var newSave = new PlayerSave(Board);
        // Comparing the JSON text finds a change in any serialized value, without a list of them
        // here.
        var jsonBefore = JsonConvert.SerializeObject(newSave);
        MigrateSave(newSave);
        Assert.Equal(jsonBefore, JsonConvert.SerializeObject(newSave));
    }

    [Fact]
    public void MissingAndNegativeValuesOfAnOldSaveAreRepaired()
    {
        var user = Player.User;
        (user.AvatarEntity, user.DailyReward, Player.Inventory.InventoryItems) = (null!, null!, null!);
        user.Boosters[0].BoosterCount = -2;
        MigrateSave(Player);
        Assert.NotNull(user.AvatarEntity);
        Assert.NotNull(user.DailyReward);
        Assert.Empty(Player.Inventory.InventoryItems);
        Assert.Equal(0, user.Boosters[0].BoosterCount);
    }

    [Fact]
    public void APendingLevelUpWithoutItsRewardStillLeadsToTheNextLevel()
    {
        // Only the flag is set, so the reward and the data of the next level must be filled in.
        Player.User.TempLevelUpPopupInfo = new() { Set = true };
        MigrateSave(Player);
        var pending = Player.User.TempLevelUpPopupInfo;
        Assert.True(pending is { Set: true, PrePopup: true, TempLevelUpReward: not null });
        Assert.Equal(2, pending.NewLevelData!.Level);
    }

    /// <summary>
    /// DamagedSaveRepair runs first, so the migration works on a save that has already been
    /// repaired.
    /// </summary>
    private void MigrateSave(PlayerSave save)
    {
        new DamagedSaveRepair(Board).RepairSave(save);
        new OldSaveMigration(save, Board, Board.GetPlayerOrEventLevelData()).MigrateSave(CurrentGame.ItemChains);
    }
}
