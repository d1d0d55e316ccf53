namespace Tests.ShopTests;

/// <summary>A game with helpers for tests of the shop. With developer rights, purchases go to the demo store.</summary>
public sealed class ShopTestGame(bool developer = false) : HeadlessGame(isDeveloper: developer)
{
    /// <summary>The number of gems that a new player has.</summary>
    public const int StartGems = 50;

    /// <summary>The product id and the contents of the smallest gem pack, which costs $1.99.</summary>
    public const string SmallestGemPackId = "gems_1";
    public const int GemsInSmallestPack = 80;

    public static DailySuppliesHandler DailySupplies => DailySuppliesHandler.Current!;
    public static HotSalesHandler HotSales => HotSalesHandler.Current!;
    public static IAPPackagesConfig PackageCatalogue => IAPController.GetPackagesConfig();

    /// <summary>The picture of the newest won item in the rewards area.</summary>
    public static Sprite? NewestWonItemSprite => Node.Root.GetComponentInChildren<RewardsAreaController>()!.RewardImage.Sprite;

    public ShopEntity ShopState => Master.PlayerSave.GetShopEntity();
    public int DisplayedGems => int.Parse(TopBarController.CurrentTopBar!.GemText.Text);

    /// <summary>Starts on the board as a player of the given level.</summary>
    public ShopTestGame StartAtLevel(int level, int gems = StartGems, bool isStarterPackOffered = false)
    {
        Start();
        (User.Level, User.Gem, ShopState.StarterPackEntity.StarterPackDisabled) = (level, gems, !isStarterPackOffered);
        SkipIntroductions();
        User.SavePlayerData();
        Restart();
        WaitUntilIdle();
        if (ScreenName == "home" && PopupName == "none")
            TapInOrder("PlayButton");
        return this;
    }

    public void TapInOrder(params string[] targets)
    {
        foreach (string place in targets)
        {
            Tap(place);
            WaitUntilIdle();
        }
    }

    public void PressEscape()
    {
        PressKey(Key.Escape);
        WaitUntilIdle();
    }

    /// <summary>Waits until the game has accepted input for some frames and no rewards are flying.</summary>
    public void WaitUntilIdle()
    {
        int freeFrames = 0;
        RunUntil(() => (freeFrames = AcceptsInput && !Master.AreRewardsFlying() ? freeFrames + 1 : 0) > 45);
    }

    public void WaitForPopup(string popupName)
    {
        RunUntil(() => PopupName == popupName);
        WaitUntilIdle();
    }

    /// <summary>Taps until the popup that shows won items is closed.</summary>
    public void CloseRewardsPopup()
    {
        RunFor(2);
        while (PopupName == nameof(RewardPresentationPopup))
            TapInOrder("px:560,2000");
    }

    /// <summary>Returns how many of these items are among the won items.</summary>
    public int CountWonItems(ItemInfo item) => User.ActiveRewards.Count(reward => reward.ToItemInfo() == item);
}
