namespace RibbonRoom;

/// <summary>Decides when the starter pack, the daily bundles and the out-of-energy pack are offered.</summary>
public sealed partial class ShopOfferManager
    : GameComponent,
        IEventReceiver<BoardEvents.BoardInitialized>,
        IEventReceiver<CustomerTaskEvents.PlayerOrEventLevelUpFinished>
{
    public const int DefaultMinPlayerLevelForDailyBundles = 4;

    /// <summary>
    /// The day and the shop data of the last update of the daily bundles. The bundles are updated again if another save replaces the shop
    /// data.
    /// </summary>
    private (long Day, ShopEntity? Shop) _lastDailyBundlesUpdate;

    public StarterPackConfig? StarterPackConfig { get; private set; }

    private static ShopPackagesConfig ShopPackagesConfig => CurrentGame.Balance.ShopPackagesConfig;
    private static IAPPackagesConfig Catalogue => IAPController.GetPackagesConfig();

    public static ShopEntity? GetShopEntity() => CurrentGame.Player?.GetShopEntity();

    public void Initialize()
    {
        StarterPackConfig = RemoteFeatures.StarterPack.Value;
    }

    public void OnEvent(BoardEvents.BoardInitialized e)
    {
        if (!CurrentGame.ProgramSession.PlayerSession.WasBoardOpened && AreDailyBundlesActive())
        {
            var shop = e.PlayerSave.GetShopEntity();
            _lastDailyBundlesUpdate = (DaysSinceUnixEpoch, shop);
            shop.CountSessionOfToday(e.PlayerSave, GetTierIncrementsByBundleId());
        }

        CurrentGame.ProgramSession.PlayerSession.WasBoardOpened = true;
        DisableStarterPackIfNewShopIsOff();
    }

    public void OnEvent(CustomerTaskEvents.PlayerOrEventLevelUpFinished e)
    {
        if (!e.IsOnEventBoard)
            DisableStarterPackIfNewShopIsOff();
    }

    protected override void UpdateEveryFrame() => StartNewDayOfDailyBundles();
}
