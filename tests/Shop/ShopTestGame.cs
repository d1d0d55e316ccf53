/*
 * Lets shop tests play a headless game by taps, key presses and waits, and compare what the shop
 * saves with what it shows. StartAtLevel comes first: it writes the wanted values into the save
 * and restarts the game with them. TapEach, PressEscape and WaitForPopup all end in WaitUntilIdle,
 * so the next step meets a game that takes input again.
 */
namespace Tests.ShopTests;

/// <summary>With developer rights, purchases go to the demo store.</summary>
public sealed class ShopTestGame(bool developer = false) : HeadlessGame(isDeveloper: developer)
{
    public const int InitialGems = 50;

    /// <summary>The smallest gem pack costs $1.99.</summary>
    public const string SmallestGemPackId = "gems_1";
    public const int GemsInSmallestPack = 80;

    public static DailySuppliesHandler DailySupplies => DailySuppliesHandler.Current!;
    public static HotSalesHandler HotSales => HotSalesHandler.Current!;
    public static IAPPackagesConfig PackageCatalogue => IAPController.GetPackagesConfig();

    public static Sprite? SpriteOfRewardInRewardsArea => Node.Root.GetComponentInChildren<RewardsAreaController>()!.RewardImage.Sprite;

    public ShopEntity ShopState => GameRoot.PlayerSave.GetShopEntity();
    public int DisplayedGems => int.Parse(TopBarController.CurrentTopBar!.GemText.Text);

    public ShopTestGame StartAtLevel(int playerLevel, int gems = InitialGems, bool isStarterPackOffered = false)
    {
        Start();
        (User.Level, User.Gem, ShopState.StarterPackEntity.StarterPackDisabled) = (playerLevel, gems, !isStarterPackOffered);
        SkipIntroductionPopups();
        // The values must be in the save before the restart, because the restarted game is the one
        // the test goes on with.
        User.SavePlayerData();
        Restart();
        WaitUntilIdle();
        if (ScreenName == "home" && PopupName == "none")
            TapEach("PlayButton");
        return this;
    }

    public void TapEach(params string[] targets)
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

    public void WaitUntilIdle()
    {
        // Counts successive free checks; one busy check sets it back to 0. After 45 free checks
        // and a busy one, 46 more are needed, so a short gap between two animations does not count
        // as idle.
        int freeFrames = 0;
        RunUntil(() => (freeFrames = AcceptsInput && !GameRoot.RewardFlights.AreRewardsFlying ? freeFrames + 1 : 0) > 45);
    }

    public void WaitForPopup(string popupName)
    {
        RunUntil(() => PopupName == popupName);
        WaitUntilIdle();
    }

    public void CloseRewardsPopup()
    {
        // Gives the popup time to open; without it the loop could end before the first popup
        // shows.
        RunFor(2);
        while (PopupName == nameof(RewardPresentationPopup))
            TapEach("px:560,2000");
    }

    public int CountItemsInRewardsArea(ItemInfo item) => User.ActiveRewards.Count(reward => reward.ToItemInfo() == item);
}
