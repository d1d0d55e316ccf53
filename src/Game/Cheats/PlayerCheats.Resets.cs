namespace RibbonRoom;

// Resets parts of the save data to those of a new player.
public static partial class PlayerCheats
{
    [Cheat("Empties the bag and its shelves, and gives it its first size", NeedsRestart = true)]
    public static void ResetInventoryEntity()
    {
        Player.Inventory = new InventoryEntity(CurrentGame.MainBoardData);
        User.SaveBoard();
    }

    [Cheat("Forgets which offers the player has seen", NeedsRestart = true)]
    public static void ResetOfferEntity()
    {
        Player.PopupOffersEntity = new();
        User.SaveBoard();
    }

    [Cheat("Begins the makeovers anew", NeedsRestart = true)]
    public static void ResetMetaTaskEntity()
    {
        Player.Meta.ResetMakeoverProgress();
        User.SaveBoard();
    }

    [Cheat("Forgets every board week, with its board", NeedsRestart = true)]
    public static void ResetEventEntity()
    {
        Player.BoardEventEntities = [];
        User.SaveBoard();
    }

    [Cheat("Forgets a level-up that still waits for its popup")]
    public static void ResetLevelUpReward()
    {
        User.ClearPendingLevelUp();
        User.SaveBoard();
    }

    [Cheat("Shows the notice of the new look again")]
    public static void ResetNewUIPopup()
    {
        Player.IsNewUIPopupShown440 = false;
        User.SaveBoard();
    }

    [Cheat("Marks all portraits but the first as not yet seen")]
    public static void ResetLastShownAvatarIconLevel()
    {
        User.AvatarEntity.LastShownAvatarIconLevel = 1;
        User.SaveBoard();
    }

    [Cheat("Forgets the chosen portrait", NeedsRestart = true)]
    public static void ResetAvatarEntity()
    {
        User.AvatarEntity = new();
        User.SaveBoard();
    }

    [Cheat("Begins the shop anew for the player's level", NeedsRestart = true)]
    public static void RemoveShopEntity()
    {
        Player.Meta.ShopEntity = new ShopEntity(User.Level);
        User.SaveBoard();
    }

    [Cheat("Lets the configuration take the device for a better or worse one, from the next start on")]
    public static void OverrideDeviceScore(int score)
    {
        User.DeviceScore = score;
        User.DeviceScoreOverridden = true;
        User.SaveBoard();
    }

    [Cheat("Measures the device again at the next start")]
    public static void ForgetDeviceScore()
    {
        User.DeviceScoreOverridden = false;
        User.SaveBoard();
    }
}
