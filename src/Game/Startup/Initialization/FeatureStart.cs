namespace RibbonRoom;

/// <summary>Starts the features and the shop with the player's save.</summary>
public sealed class FeatureStart(SaveStore saveStore, FeatureManager features, IAPController shop, ContentDownloader contentDownloader)
{
    /// <summary>If a step fails, the others still run.</summary>
    public void StartFeatures()
    {
        Guarded("1/InitializeHandlers", () => features.InitializeHandlers(saveStore.PlayerSave));
        Guarded("3/IAP", shop.ShopOfferManager.Initialize);
        shop.PurchaseProcess.GrantPurchasesOfPreviousSave().FireAndForget();
        Guarded("4/AddressableSplash", contentDownloader.StartDownloadingStartupContent);
        Guarded("5/InstallAppTracker", InstalledAppsReporter.ReportInstalledApps);
        if (Installation.IsTester())
            Guarded("6/DpSession", () => saveStore.PlayerSave?.GetTesterCountersEntity().StartSessionCounters());
        if (!RestartTransition.Current.IsProgramSessionContinued)
            Guarded("7/RewardConvert", InactiveFeatureItemReplacer.ReplaceItemsInAllRewards);

        static void Guarded(string name, Action step)
        {
            try
            {
                step();
            }
            catch (Exception e)
            {
                LogManager.LogFailedAction($"FinalizeMasterInit[{name}]", e);
            }
        }
    }

    /// <summary>
    /// Creates the save of a new player, and starts the features with it. This happens after the other steps, because a new player has
    /// nothing that they must schedule, download or grant.
    /// </summary>
    public void CreateSaveOfNewPlayer()
    {
        saveStore.CreateSaveOfNewPlayer(CurrentGame.MainBoardData);
        features.InitializeHandlers(saveStore.PlayerSave);
    }
}
