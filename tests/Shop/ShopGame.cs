namespace Tests.ShopTests;

/// <summary>A game with the short cuts that the shop's tests share. The demo store sells in a developer's game.</summary>
public sealed class ShopGame(bool developer = false) : HeadlessGame(isDeveloper: developer)
{
    public static DailySuppliesHandler Supplies => DailySuppliesHandler.Current!;
    public static HotSalesHandler Sales => HotSalesHandler.Current!;
    public static IAPPackagesConfig Catalogue => IAPController.GetPackagesConfig();

    /// <summary>The won item that lies on top, as the board shows it.</summary>
    public static Sprite? Tray => Node.Root.GetComponentInChildren<RewardsAreaController>()!.RewardImage.Sprite;

    public ShopEntity Record => Master.BoardEntity.GetShopEntity();
    public int ShownGems => int.Parse(TopBarController.CurrentTopBar!.GemText.Text);

    /// <summary>Starts on the board as a player of that level.</summary>
    public ShopGame At(int level, int gems = 50, bool starterPack = false)
    {
        Start();
        (User.Level, User.Gem, Record.StarterPackEntity.StarterPackDisabled) = (level, gems, !starterPack);
        SkipIntroductions();
        User.SaveBoard();
        Restart();
        Settle();
        if (ScreenName == "home" && PopupName == "none")
            Click("PlayButton");
        return this;
    }

    public void Click(params string[] places)
    {
        foreach (string place in places)
        {
            Tap(place);
            Settle();
        }
    }

    public void Escape()
    {
        PressKey(Key.Escape);
        Settle();
    }

    public void Settle()
    {
        int freeFrames = 0;
        RunUntil(() => (freeFrames = AcceptsInput && !Master.AreRewardsFlying() ? freeFrames + 1 : 0) > 45);
    }

    public void WaitFor(string popup)
    {
        RunUntil(() => PopupName == popup);
        Settle();
    }

    /// <summary>Taps through the show of something just won.</summary>
    public void Collect()
    {
        RunFor(2);
        while (PopupName == nameof(RewardsShowPopup))
            Click("px:560,2000");
    }

    public int Won(ItemInfo item) => User.ActiveRewards.Count(reward => reward.ToItemInfo() == item);
}
