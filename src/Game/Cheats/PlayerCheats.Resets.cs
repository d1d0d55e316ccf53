/*
 * Puts single parts of the save back to a starting state, and sets or releases the device score.
 * Each command changes the data in memory first and then calls SavePlayerData, which has to stay
 * last so that the change is part of what is saved. Some commands replace a whole entity, and so
 * lose everything else in it, while others set a single field.
 */
namespace RibbonRoom;

// Resets parts of the save data to those of a new player.
public static partial class PlayerCheats
{
    [Cheat("Empties the inventory and resets its size", NeedsRestart = true)]
    public static void ResetInventoryEntity()
    {
        Player.Inventory = new InventoryEntity(CurrentGame.MainBoardData);
        User.SavePlayerData();
    }

    [Cheat("Resets which offers the player has seen", NeedsRestart = true)]
    public static void ResetOfferEntity()
    {
        Player.PopupOffersEntity = new();
        User.SavePlayerData();
    }

    [Cheat("Restarts the makeovers from the first character", NeedsRestart = true)]
    public static void ResetMetaTaskEntity()
    {
        // SkipMakeover begins with the same reset, but then completes tasks again.
        Player.Meta.ResetMakeoverProgress();
        User.SavePlayerData();
    }

    [Cheat("Deletes the saved data of all board weeks", NeedsRestart = true)]
    public static void ResetEventEntity()
    {
        Player.BoardEventEntities = [];
        User.SavePlayerData();
    }

    [Cheat("Deletes a level-up whose popup was not shown yet")]
    public static void ResetLevelUpReward()
    {
        User.ClearPendingLevelUp();
        User.SavePlayerData();
    }

    [Cheat("Shows the popup about the new design again")]
    public static void ResetNewUIPopup()
    {
        Player.IsNewUIPopupShown440 = false;
        User.SavePlayerData();
    }

    [Cheat("Marks all portraits but the first as not yet seen")]
    public static void ResetLastShownAvatarIconLevel()
    {
        User.AvatarEntity.LastShownAvatarIconLevel = 1;
        User.SavePlayerData();
    }

    [Cheat("Resets the chosen portrait", NeedsRestart = true)]
    public static void ResetAvatarEntity()
    {
        // The whole entity is replaced, so LastShownAvatarIconLevel and WaitingPortraitScreenShots
        // start afresh too.
        User.AvatarEntity = new();
        User.SavePlayerData();
    }

    [Cheat("Resets the shop for the player's level", NeedsRestart = true)]
    public static void RemoveShopEntity()
    {
        // The shop is built from the level at this moment, so a test of another level's shop has
        // to set the level first.
        Player.Meta.ShopEntity = new ShopEntity(User.Level);
        User.SavePlayerData();
    }

    [Cheat("Sets the performance score of the device that the configuration sees, from the next start on")]
    public static void OverrideDeviceScore(int score)
    {
        User.DeviceScore = score;
        User.DeviceScoreOverridden = true;
        User.SavePlayerData();
    }

    [Cheat("Measures the device again at the next start")]
    public static void ForgetDeviceScore()
    {
        // Only the flag is cleared. The score set by OverrideDeviceScore stays in the save until
        // something overwrites it.
        User.DeviceScoreOverridden = false;
        User.SavePlayerData();
    }
}
